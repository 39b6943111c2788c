/*
 * Connects the Java class ExporterWrapper with the native exporter, in both directions. Calls from
 * Java open a NativeCall, look up the exporter behind the Java object and act on it, while
 * ExporterListener passes the exporter's events back to a Java listener. An export is started in a
 * fixed order: claim the exporter, initialize it, check that it is still there, start it.
 */
#include "highlight/export/ZarvoExporter.h"
#include "highlight/jni/JavaAdapter.h"

#include "core/diagnostics/Trace.h"

namespace morvik {

using zarvo::ZarvoExporter;

class JNIExporter : public zarvo::ZarvoNative<ZarvoExporter, "Exporter"> {
public:
    using ZarvoNative::ZarvoNative;

protected:
    // When Java gives up its object, the exporter is told to abandon its work, so an export does
    // not go on for an owner that is gone.
    void OnJavaLetGo() override { getNative()->Abandon(); }
};

// Names JNIExporter as the wrapper for a ZarvoExporter. It has to stand before the functions
// below, whose use of the type would otherwise settle on the general template.
template <>
struct jni::Owner<ZarvoExporter> : jni::WrappedIn<JNIExporter> {};

namespace {

// The name given to Tell or CallJava selects the Java method, so it must match the Java interface
// letter for letter, and the arguments must match in type and order. The compiler checks neither.
class ExporterListener final : public zarvoapi::IExporterListener, public JavaAdapter<jni::zarvo::IExporterListener> {
public:
    using JavaAdapter::JavaAdapter;

    void onExportStarted(const std::string& outputPath) override { Tell("onExportStarted", outputPath); }
    void onExportPaused() override { Tell("onExportPaused"); }
    void onExportResumed() override { Tell("onExportResumed"); }
    void onExportComplete() override { Tell("onExportComplete"); }
    // Goes to Java without a trace line, unlike the other events, as progress comes often and
    // would fill the log.
    void onProgressUpdate(float percentage) override { CallJava("onProgressUpdate", percentage); }
    void onError(zarvoapi::ExportError error, const std::string& message) override { Tell("onError", error, message); }

private:
    template <class... Args>
    void Tell(const char* method, const Args&... arguments) const {
        // Traces the method only; paths and messages stay out of this line.
        Debug::Trace(TraceLevel::Debug, "ExporterListener::%s()\n", method);
        CallJava(method, arguments...);
    }
};

}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ExporterWrapper_New(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return call.Return(ZarvoExporter::New());
}

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_brevan_engine_ExporterWrapper_nativeSetExporterListener(JNIEnv* env, jobject self, jobject listener) {
    jni::NativeCall call(env);
    // Without an exporter behind the Java object the call does nothing, and the listener is not
    // wrapped.
    if (const auto exporter = call.Object<ZarvoExporter>(self)) {
        exporter->setExporterListener(Adapt<ExporterListener>(listener));
    }
}

// A missing script ends the export as any other failure does, with the listener's onError.
extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_ExporterWrapper_nativeStartExport(
    JNIEnv* env, jobject self, jobject script, jboolean highQuality, jstring path) {
    jni::NativeCall call(env);
    const auto exporter = call.Object<ZarvoExporter>(self);
    if (!exporter) {
        return;
    }
    // Claiming comes before initialize, so a second start cannot replace the script or path of an
    // export that is running. The exception is raised in Java once this function returns, hence
    // the return right after it.
    if (!exporter->Claim()) {
        jni::Throw(jni::kIllegalStateException, "An export is under way.");
        return;
    }
    exporter->initialize(call.As<JNIScript::Native>(script), call.As<std::string>(path),
                         highQuality ? zarvoapi::HIGH : zarvoapi::DEFAULT);
    // Looks the object up again instead of relying on the first result: an exporter abandoned
    // during initialize must not be started afterwards.
    if (call.Object<ZarvoExporter>(self)) {  // it may have been closed meanwhile
        exporter->startExport();
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_ExporterWrapper_nativePauseExport(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    // Pausing, resuming and cancelling do not claim the exporter, since they are meant for an
    // export that already holds the claim. What they do when none is running is up to the
    // exporter.
    call.Forward(self, &ZarvoExporter::pauseExport);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_ExporterWrapper_nativeResumeExport(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoExporter::resumeExport);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_ExporterWrapper_nativeCancelExport(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoExporter::cancelExport);
}

}
