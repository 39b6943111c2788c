/*
 * Checks that a reader picks the most specific file for a locale, and that it copes with a file
 * that changes while it is being read.
 */
#include "content/StreamReader.h"

#include "testing/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

TEST(StreamReader, readsTheFileThatFitsTheLocaleBest) {
    const test::TemporaryFolder folder;
    LocaleFilenameGenerator names;
    names.Initialize((folder / "a.xml").string(), u"fr", u"CA", u".xml");
    StreamReader reader;
    EXPECT_FALSE(reader.ReadFromFile(names));

    folder.Write("a.fr-CA.xml", "");  // an empty file counts as missing
    // The files appear from the most general to the most specific, so each new one has to win over
    // those before it.
    for (const std::string name : {"a.xml", "a.fr.xml", "a.fr-CA.xml"}) {
        folder.Write(name, name);
        ASSERT_TRUE(reader.ReadFromFile(names));
        const Ref<StreamReader::Content> content = reader.GetContent();
        EXPECT_EQ(std::string(content->Pointer(), content->Pointer() + content->Length()), name + '\0');
    }
}

TEST(StreamReader, survivesAFileThatIsRewrittenMeanwhile) {
    const test::TemporaryFolder folder;
    const std::string text(100'000, 'x');
    const String path = folder.Write("a.xml", text).string();
    // Declared after the folder, the thread is stopped and joined before the folder goes.
    const std::jthread writer([&](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            folder.Write("a.xml", text);
        }
    });
    StreamReader reader;
    for (int read = 0; read < 3000; ++read) {
        reader.ReadFile(path);
        // A read may catch the file half written, so a shorter run of x is fine, but foreign
        // characters are not.
        ASSERT_TRUE(text.starts_with(reader.GetText().substr(0, reader.GetText().find('\0'))));
    }
}

}
}
