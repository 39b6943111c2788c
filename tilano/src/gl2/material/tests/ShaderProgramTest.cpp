/*
 * Checks how a shader program gets its ID, attribute locations and texture units, and when the
 * shader library takes one in or counts as changed. MakeProgram supplies an uncompiled program,
 * which a test compiles itself or hands to the library's Add. Results are read back from GL's own
 * state and from the captured traces. The library is one shared instance, so tests look at its
 * size and dirty flag right after the calls they examine.
 */
#include "gl2/material/ShaderLibrary.h"

#include "gl2/graphics/GLQueries.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/GraphicsEngine.h"

namespace morvik::tilano {
namespace {

// The varying v links the two stages: it is written here and read by kFragment. The link failure
// below comes from a vertex shader without it.
constexpr char16_t kVertex[] =
    u"attribute vec4 place; attribute vec2 uv; varying vec2 v;"
    u"void main() { v = uv; gl_Position = place; }";
constexpr char16_t kFragment[] =
    u"precision mediump float; varying vec2 v; uniform sampler2D a, b;"
    u"void main() { gl_FragColor = texture2D(a, v) + texture2D(b, v); }";

struct ShaderProgramTest : ::testing::Test {
    static Ref<ShaderProgramGL2> MakeProgram(const String& vertex = kVertex, const String& fragment = kFragment) {
        const auto program = MakeRef<ShaderProgramGL2>();
        program->ID = ShaderProgramGL2::GenerateID(vertex, fragment);
        program->SetSource(ShaderType::Vertex, vertex);
        program->SetSource(ShaderType::Fragment, fragment);
        // Locations have to be chosen before linking, which fixes them. Index 1 stays unused, so
        // an array enabled by mistake would show up in the gap.
        program->SetVertexAttributeIndex(u"place", 0);
        program->SetVertexAttributeIndex(u"uv", 2);
        return program;
    }

    // Gives one character for each of the locations 0 to 2: with 0 and 2 enabled the text is
    // "#.#".
    static std::string EnabledArrays() {
        std::string arrays;
        for (GLuint location = 0; location < 3; ++location) {
            GLint enabled = 0;
            glGetVertexAttribiv(location, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
            arrays += enabled ? '#' : '.';
        }
        return arrays;
    }

    // Declared before the engine, so the capture starts before the engine is built and ends after
    // it is destroyed.
    test::CapturedTraces traces;
    test::GraphicsEngine engine;
};

TEST_F(ShaderProgramTest, itsIdIsTheHashOfBothTextsAroundAColon) {
    EXPECT_EQ(ShaderProgramGL2::GenerateID(u"v", u"f"), NameHash("v:f"));
    EXPECT_EQ(ShaderProgramGL2::GenerateID({}, {}), NameHash(":"));
}

TEST_F(ShaderProgramTest, onlyItsNamedAttributesAreEnabledAndOnlyWhileItIsActive) {
    const Ref<ShaderProgramGL2> program = MakeProgram();
    ASSERT_TRUE(program->Compile());
    engine.Device().SetActiveShader(program);
    EXPECT_EQ(glGetAttribLocation(gl::GetInteger(GL_CURRENT_PROGRAM), "uv"), 2);
    EXPECT_EQ(EnabledArrays(), "#.#");
    engine.Device().SetActiveShader(nullptr);
    EXPECT_EQ(EnabledArrays(), "...");
}

TEST_F(ShaderProgramTest, eachSamplerKeepsItsTextureUnit) {
    const Ref<ShaderProgramGL2> program = MakeProgram();
    ASSERT_TRUE(program->Compile());
    engine.Device().SetActiveShader(program);
    // Units are handed out in order of first use: b gets 0 and keeps it when set again. The
    // program has no sampler "unused", which must not use up a unit, so a still gets 1.
    for (const auto& [sampler, unit] : {std::pair{u"b", 0}, {u"unused", 1}, {u"a", 1}, {u"b", 0}}) {
        const GLint location = program->GetUniformLocation(sampler);
        program->SetSampler(location, 0, GL_TEXTURE_2D, TextureWrapMode::Clamp, TextureWrapMode::Repeat);
        EXPECT_EQ(gl::GetInteger(GL_ACTIVE_TEXTURE), GL_TEXTURE0 + unit);
    }
    GLint unitOfA = -1;
    glGetUniformiv(gl::GetInteger(GL_CURRENT_PROGRAM), program->GetUniformLocation(u"a"), &unitOfA);
    EXPECT_EQ(unitOfA, 1);
}

TEST_F(ShaderProgramTest, aProgramThatFailsIsTracedAndStaysOutOfTheLibrary) {
    struct Case {
        const char* trace;
        String vertex, fragment;
    };
    // In the first case both texts are bad, yet one error is expected: the vertex failure ends the
    // attempt. In the last, both shaders compile alone, but v has no writer, so linking fails.
    for (const auto& [trace, vertex, fragment] : std::initializer_list<Case>{
             {"Compiling vertex shader failed:\n", u"nonsense", u"nonsense"},
             {"Compiling fragment shader failed:\n", kVertex, u"nonsense"},
             {"glLinkProgram failed:\n", u"void main() { gl_Position = vec4(0.0); }", kFragment}}) {
        traces.Clear();
        EXPECT_FALSE(ShaderLibrary::Instance().Add(MakeProgram(vertex, fragment), true));
        ASSERT_EQ(traces.Texts(TraceLevel::Error).size(), 1u) << trace;
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, trace));
    }
    EXPECT_EQ(ShaderLibrary::Instance().Size(), 0u);
    EXPECT_FALSE(ShaderLibrary::Instance().IsDirty());
}

TEST_F(ShaderProgramTest, aBinaryOfAnotherDriverGivesWayToTheSources) {
    const Ref<ShaderProgramGL2> program = MakeProgram();
    const Binary foreign("foreign", 7);
    // The driver cannot load these seven bytes, so Compile has to succeed from the sources and
    // replace the stored binary.
    program->SetBinary(foreign);
    program->ShaderFormat = 1;
    EXPECT_TRUE(program->Compile());
    EXPECT_NE(program->CompiledShader.Value(), foreign);
}

TEST_F(ShaderProgramTest, theLibraryIsDirtyWhenItsFileWouldDiffer) {
    ShaderLibrary& library = ShaderLibrary::Instance();
    const auto dirties = [&](const std::function<void()>& change) {
        library.ClearDirty();
        change();
        return library.IsDirty();
    };
    const Ref<ShaderProgramGL2> program = MakeProgram();
    EXPECT_TRUE(dirties([&] { library.Add(program, true); }));
    // Equal sources give an equal ID, so this second program adds nothing. The first one stays
    // tied to the library, as the next check shows.
    EXPECT_FALSE(dirties([&] { library.Add(MakeProgram(), true); }));
    EXPECT_TRUE(dirties([&] { program->SetBinary({}); }));
    EXPECT_TRUE(dirties([&] { library.Remove(program->GetID()); }));
    EXPECT_FALSE(dirties([&] { library.Remove(program->GetID()); }));
    // Once removed, the program no longer affects the library's flag.
    EXPECT_FALSE(dirties([&] { program->SetBinary({}); }));
}

}
}
