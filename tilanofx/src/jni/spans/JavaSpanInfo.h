#pragma once

#include "jni/spans/JavaSpan.h"

namespace morvik::tilano {
class RichTextImage;
class RichTextSpan;
class RichTextTags;
}

namespace morvik::jni {

// A rich-text tree as Java wants it: one text, and new Java spans over ranges of that.
class JavaSpanInfo {
public:
    struct Entry {
        ObjectBase span;
        int32_t start;  // in UTF-16 units
        int32_t end;
    };

    // Inner spans come before those around them.
    static JavaSpanInfo GetJavaSpanInfo(const tilano::IRichTextNode* node);

    const String& GetText() const { return m_text; }
    const List<Entry>& GetEntries() const { return m_entries; }

private:
    void Append(const tilano::IRichTextNode* node);
    void AppendImage(const tilano::RichTextImage& image);
    void AppendSpan(const tilano::RichTextSpan& span);
    void AppendTags(const tilano::RichTextTags& tags);
    // From `start` to the end of the text so far.
    void AddEntry(const ObjectBase& span, int32_t start);

    String m_text = u"";
    List<Entry> m_entries;
};

}
