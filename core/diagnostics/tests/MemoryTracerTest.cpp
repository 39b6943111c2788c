/*
 * Tests the memory report with small objects whose Emit tells whatever a test put into their
 * fields, and compares the whole text.
 */
#include "core/diagnostics/MemoryTracer.h"

#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <regex>

namespace morvik::tilano {
namespace {

struct Thing : ITraceable {
    Thing(String name, size_t bytes, List<Thing*> held = {}) : name(name), bytes(bytes), held(held) {}

    void Emit(MemoryTracer* tracer) override {
        if (!name.empty()) {
            tracer->EmitTag(name);
        }
        if (!note.empty()) {
            tracer->EmitTag(note, 3);
        }
        tracer->EmitType(type);
        // Comes before the held objects, because only children emitted after it go to the
        // substitute. A null partOf is never in the map and has no effect.
        tracer->EmitSubstitutionObject(partOf);
        tracer->EmitAllocation(bytes);
        for (Thing* thing : held) {
            tracer->EmitObject(thing);
        }
    }

    String name;
    size_t bytes;
    List<Thing*> held;
    String note;
    MemoryType::Enum type = MemoryType::Unknown;
    Thing* partOf = nullptr;
};

std::string ReportOf(Thing& root, bool xml = false) {
    test::TemporaryFolder folder;
    MemoryTracer tracer;
    tracer.Trace(&root);
    tracer.Output(xml, (folder / "report").string());
    // Addresses differ from run to run, so each becomes "@".
    return std::regex_replace(folder.Read("report"), std::regex("0x[0-9a-f]+"), "@");
}

// Shared is first reached through Atlas and takes its Font type, which it keeps under Root as
// well. The nameless object hides its 5 bytes and its own link to Shared, and the null entry is
// skipped.
TEST(MemoryTracer, showsASharedObjectUnderEachHolderAndHidesNamelessOnes) {
    Thing shared(u"Shared", 1024);
    Thing atlas(u"Atlas", 1 << 20, {&shared});
    atlas.type = MemoryType::Font;
    Thing nameless(u"", 5, {&shared});
    Thing root(u"Root", 1023, {&atlas, &nameless, nullptr, &shared});
    EXPECT_EQ(ReportOf(root),
              "@ Root - Node: 1023(0)\n"
              "\t@ Atlas - Font: 1.00mb(0)\n"
              "\t\t@ Shared - Font: 1.00k(0)\n"
              "\t@ Shared - Font: 1.00k(0)\n");
}

// Part is held twice but adds its 2 bytes once, so Root has 1 + 2 = 3. Part's link to Root moves
// to Root, which becomes its own child and is shown twice before the walk ends.
TEST(MemoryTracer, foldsAnObjectIntoItsSubstituteAndEndsOnCycles) {
    Thing root(u"Root", 1);
    Thing part(u"Part", 2, {&root});
    part.partOf = &root;
    root.held = {&part, &part};
    EXPECT_EQ(ReportOf(root), "@ Root(Part) - Node: 3(0)\n\t@ Root(Part) - Node: 3(0)\n");
}

TEST(MemoryTracer, escapesXmlAndSaturates) {
    // 2^33 bytes do not fit the 32-bit counter, which stops at 4294967295.
    Thing root(u"Root", size_t{1} << 33);
    root.note = u"a<\"&";
    EXPECT_EQ(ReportOf(root, true),
              "<Root address=\"@\">\n"
              "\t<Tag 3=\"a&lt;&quot;&amp;\"/>\n"
              "\t<Memory Name=\"Node\" Total=\"4294967295\" Shared=\"0\"/>\n"
              "</Root>\n");
}

TEST(MemoryTracer, tracesAFileThatCannotBeWritten) {
    test::CapturedTraces traces;
    MemoryTracer().Output(false, u"/no/such/folder/report");
    EXPECT_TRUE(traces.Contains("Unable to output file"));
}

}
}
