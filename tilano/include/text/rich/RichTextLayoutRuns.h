#pragma once

#include "core/math/Color.h"
#include "graphics/Texture.h"
#include "text/fonts/Font.h"

namespace morvik::tilano {

// Rich text made flat for the layout: its characters, and runs that cover them without a gap. Soft hyphens are none of
// them, and so change neither fonts nor shapes.
class RichTextLayoutRuns final : public Referenced {
public:
    struct Run {
        int End() const { return start + length; }

        int start = 0;  // in code units
        int length = 0;
        Ref<Font> font;  // null for an image, and for characters that no font has
        Color color = Color::White;
        Ref<Texture> image;
        RealFloat imageDescent = 0;      // by how much the image is raised
        RealFloat imageAscentExtra = 0;  // what its line needs beyond its height
    };

    // Continues the last run if that looks the same.
    void Append(TextView text, const Ref<Font>& font, const Color& color);

    // It stands in the text as one U+FFFC.
    void AppendImage(const Ref<Texture>& image, RealFloat descent, RealFloat ascentExtra);

    void AppendSoftHyphen() { m_softHyphens.push_back(m_text.Length()); }

    const String& GetText() const { return m_text; }
    const List<Run>& GetRuns() const { return m_runs; }
    // Each by the character that it stands before, in ascending order.
    const List<int>& GetSoftHyphens() const { return m_softHyphens; }

private:
    String m_text = u"";
    List<Run> m_runs;
    List<int> m_softHyphens;
};

}
