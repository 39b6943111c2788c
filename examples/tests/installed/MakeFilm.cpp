// An application in C++, built against the installed headers and libraries alone: it plays photos, takes a snapshot of
// that, and writes film.mp4. Arguments: the folder of the installation, then the photos.
//
// It is compiled as C++20, with include/morvik and the JDK's headers on its include path, and linked to libzarvojni.so
// and libjvm.so, and to libmorvikplatform.so if it reads a snapshot's pixels.

#include <highlight/api/IExporter.h>
#include <highlight/api/IGenerator.h>
#include <highlight/api/IPlayer.h>
#include <jni/Method.h>

#include <iostream>

namespace {

struct Photo final : zarvoapi::IMediaItem {
    explicit Photo(std::string file) : path(std::move(file)) {}

    korvi::MediaItemType::Enum getMediaItemType() const override {
        return morvik::zarvo::getMediaItemType(morvik::StringUTF8(path));
    }
    zarvoapi::MediaItemFormat::Enum getMediaItemFormat() const override { return zarvoapi::MediaItemFormat::LANDSCAPE; }
    std::string getFilename() const override { return path; }
    uint32_t getDurationMs() const override { return 0; }
    std::string getId() const override { return path; }
    uint32_t getTrimmedOffsetMs() const override { return 0; }

    std::string path;
};

struct Listener final : zarvoapi::IExporterListener {
    void onExportStarted(const std::string&) override {}
    void onExportPaused() override {}
    void onExportResumed() override {}
    void onExportComplete() override { isComplete = true; }
    void onProgressUpdate(float) override {}
    void onError(zarvoapi::ExportError, const std::string& message) override { std::cerr << message << '\n'; }

    bool isComplete = false;
};

// The engine reads media through Java, so it gets the JVM first. The JVM's end tells it that the process ends: whoever
// releases a player after that waits for ever.
class Jvm {
public:
    explicit Jvm(const std::string& installation) {
        std::string classPath = "-Djava.class.path=" + installation + "/lib/morvik.jar";
        std::string libraryPath = "-Djava.library.path=" + installation + "/lib";
        JavaVMOption options[] = {{classPath.data(), nullptr}, {libraryPath.data(), nullptr}};
        JavaVMInitArgs arguments{JNI_VERSION_1_8, std::size(options), options, JNI_FALSE};
        void* env = nullptr;
        JNI_CreateJavaVM(&m_vm, &env, &arguments);
        morvik::jni::VM::Set(m_vm);
    }
    ~Jvm() { m_vm->DestroyJavaVM(); }

private:
    JavaVM* m_vm = nullptr;
};

int TakeSnapshotWidth(const std::shared_ptr<zarvoapi::IScript>& script) {
    const auto player = zarvoapi::IPlayer::New();
    player->setOffscreenSurface(zarvoapi::WindowFormat::RGB888, 320, 180);
    player->setScript(script);
    player->startPlayback();
    zarvoapi::IPlayer::Bitmap bitmap;
    return player->getSnapshot(&bitmap) ? bitmap.Call<int>("getWidth") : 0;
}

}

int main(int count, char** arguments) {
    const std::string installation = arguments[1];
    const Jvm jvm(installation);

    const auto themes = zarvoapi::IThemeManager::New(installation + "/share/morvik/content");
    const auto generator = zarvoapi::IGenerator::New(themes);
    generator->useTheme(themes->findTheme("brevan:theme:drift"));
    zarvoapi::MediaList photos;
    for (int i = 2; i < count; ++i) {
        photos.push_back(std::make_shared<Photo>(arguments[i]));
    }
    generator->setMediaList(photos);
    const auto script = generator->renderToScript();
    std::cout << "A snapshot of " << TakeSnapshotWidth(script) << " pixels\n";

    const auto exporter = zarvoapi::IExporter::New();
    const auto listener = std::make_shared<Listener>();
    exporter->setExporterListener(listener);
    exporter->initialize(script, "film.mp4", zarvoapi::DEFAULT);
    exporter->startExport();
    return listener->isComplete ? 0 : 1;
}
