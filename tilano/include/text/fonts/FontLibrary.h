#pragma once

#include "content/Library.h"
#include "text/fonts/Font.h"

#include <memory>
#include <vector>

namespace morvik::tilano {

class ICUFontInterface;

// The fonts that content has brought, and those that were made on demand. May be used from any thread.
class FontLibrary final : public Library<Font, String> {
public:
    using Reference = LockedLibrary<FontLibrary>;

    FontLibrary();
    ~FontLibrary() override;

    // The last font with these attributes, or else a new one if the height is positive; otherwise null.
    // For a face that is nowhere to be found the new one is a stand-in, without metrics and glyphs.
    Ref<Font> FindFont(const FontIdAttributes& attributes);

    // kMissingGlyph when the font lacks the character, kNoGlyph when it is null or has no character map.
    GlyphIndex GetGlyphIndex(CodePoint character, const Ref<Font>& font);
    void ClearLayoutCache();

    // A font is added even when its face cannot be opened. Only a stand-in gives up its ID to it.
    bool Add(const Ref<Font>& font, bool prepare) override;
    void Remove(const String& id) override;
    bool Load(Deserializer& in, bool prepare, bool reload) override;
    void Clear() override;
    void GarbageCollection(bool collectSources) override;
    void Emit(MemoryTracer* tracer) override;

private:
    struct Found {
        FontIdAttributes request;
        Ref<Font> font;
    };

    bool PrepareEntry(Font& font) override;

    Ref<Font> FindLastMatch(FontIdAttributes attributes) const;
    Ref<Font> CreateFont(const FontIdAttributes& attributes);
    // False when its ID is taken. It is a stand-in for as long as its face is missing.
    bool AddOnDemand(const Ref<Font>& font);
    void ClearCaches();

    std::vector<Found> m_findCache;
    std::vector<std::unique_ptr<ICUFontInterface>> m_layoutCache;
    List<String> m_standInIds;
};

}
