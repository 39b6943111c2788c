/*
 * Follows the shader cache file through stops and restarts of the device. Drawing puts programs
 * into the library, stopping the device leaves a file, and the next start should restore from it
 * without compiling. Traces and the number of attached shaders tell whether a program was compiled
 * or restored. The tests then damage the file, change it behind the device's back or remove its
 * folder, and drawing has to work all the same.
 */
#include "gl2/graphics/tests/Quads.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/material/ShaderLibrary.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"

namespace morvik::tilano {
namespace {

constexpr char kFile[] = "morvikshadercache";
// The trace that stands for a compilation: the tests look for it to learn whether the file was of
// use.
constexpr char kCompiled[] = "Shader not found in cache";

struct ShaderCacheTest : ::testing::Test {
    void ExpectToDraw() {
        const auto draw = [&] { engine.Device().DebugRect(kSurface, {}, engine.PixelsToClipSpace(), kRedColor); };
        EXPECT_TRUE(engine.Draw(draw).Shows(5, 5, kRed));
    }

    // What was restored from its binary has no shaders.
    static int CountShadersOfCurrentProgram() {
        // Starts at -1 so that a failed query cannot pass for a program with no shaders.
        GLint shaders = -1;
        glGetProgramiv(gl::GetInteger(GL_CURRENT_PROGRAM), GL_ATTACHED_SHADERS, &shaders);
        return shaders;
    }

    // A program that the library has not had yet.
    static void AddProgram(uint32_t id) {
        const auto program = MakeRef<ShaderProgramGL2>();
        program->ID = id;
        program->SetSource(ShaderType::Vertex, u"void main() { gl_Position = vec4(0.0); }");
        program->SetSource(ShaderType::Fragment, u"void main() { gl_FragColor = vec4(1.0); }");
        ASSERT_TRUE(ShaderLibrary::Instance().Add(program, true));
    }

    // The order matters: the engine needs the folder's path to start, and being destroyed first it
    // can still write there and be traced while it shuts down.
    test::CapturedTraces traces;
    test::TemporaryFolder folder;
    test::GraphicsEngine engine{64, 48, DeviceFormat::RGBA8888, folder.Path().string()};
};

TEST_F(ShaderCacheTest, aSecondStartCompilesAndWritesNothing) {
    ExpectToDraw();
    EXPECT_TRUE(traces.Contains(kCompiled));
    engine.StopDevice();
    using std::filesystem::perms;
    EXPECT_EQ(status(folder / kFile).permissions(),
              perms::owner_read | perms::owner_write | perms::group_read | perms::group_write);

    // Forgets the compilation of the first start, so that the checks below speak of the second
    // alone.
    traces.Clear();
    engine.StartDevice();
    ExpectToDraw();
    EXPECT_EQ(CountShadersOfCurrentProgram(), 0);
    // Stopped before the traces are read, so that a save during shutdown would be noticed as well.
    engine.StopDevice();
    EXPECT_FALSE(traces.Contains(kCompiled));
    EXPECT_FALSE(traces.Contains("Saved shader cache"));
}

TEST_F(ShaderCacheTest, aDamagedFileIsPassedOver) {
    ExpectToDraw();
    engine.StopDevice();
    const std::string intact = folder.Read(kFile);
    std::string spoiltBinary = intact;
    // Overwrites 64 bytes in place and keeps the length, so the file is not merely cut short.
    spoiltBinary.replace(200, 64, 64, 'x');
    std::string spoiltText = intact;
    spoiltText[spoiltText.size() - 20] ^= 1;

    for (const auto& [what, bytes] : {std::pair<const char*, std::string>{"empty", ""},
                                      {"no content file", "something else altogether"},
                                      {"cut short", intact.substr(0, intact.size() / 2)},
                                      {"a binary that GL refuses", spoiltBinary},
                                      {"a flipped bit in the last program's text", spoiltText}}) {
        SCOPED_TRACE(what);
        // The first start has to cope with the damage and leave a good file behind. The second
        // start proves that it did, by restoring everything from it.
        folder.Write(kFile, bytes);
        engine.StartDevice();
        ExpectToDraw();
        engine.StopDevice();

        traces.Clear();
        engine.StartDevice();
        ExpectToDraw();
        EXPECT_EQ(CountShadersOfCurrentProgram(), 0) << "the file stays useless";
        engine.StopDevice();
        EXPECT_FALSE(traces.Contains(kCompiled)) << "the file stays useless";
    }
}

TEST_F(ShaderCacheTest, savesAgainAndAgainButNotOverAnotherWritersFile) {
    AddProgram(1);
    // The restart leaves a file with program 1, which later serves as the one that somebody else
    // wrote.
    engine.RestartDevice();
    const std::string othersFile = folder.Read(kFile);
    for (const uint32_t id : {2, 3}) {
        AddProgram(id);
        engine.Device().SaveShaderCache();
        EXPECT_FALSE(ShaderLibrary::Instance().IsDirty());
    }

    // The file is now no longer the one that this device saved last. The next save must leave it
    // alone, and the library stays dirty because program 4 is in no file.
    folder.Write(kFile, othersFile);
    AddProgram(4);
    engine.Device().SaveShaderCache();
    EXPECT_EQ(folder.Read(kFile), othersFile);
    EXPECT_TRUE(ShaderLibrary::Instance().IsDirty());
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Error saving the shader cache"));
}

TEST_F(ShaderCacheTest, aFolderThatIsGoneOnlyCostsTheCache) {
    // The engine is already running, so the loss of the folder first matters when the cache is to
    // be saved.
    std::filesystem::remove_all(folder.Path());
    ExpectToDraw();
    engine.RestartDevice();
    ExpectToDraw();
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Unable to create cache file"));
}

}
}
