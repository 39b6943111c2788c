#include "text/fonts/FontLibrary.h"

#include "text/layout/ICUFontInterface.h"

#include "core/registry/ClassFactory.h"

namespace morvik::tilano {

FontLibrary::FontLibrary() : Library("FontLibrary") {}

FontLibrary::~FontLibrary() = default;

// ---- Finding

Ref<Font> FontLibrary::FindFont(const FontIdAttributes& attributes) {
    const AutoMutex lock(GetLock());
    if (const auto found = std::ranges::find(m_findCache, attributes, &Found::request); found != m_findCache.end()) {
        return found->font;
    }
    // Without a face name nothing in the collection is compared, and the request goes straight to
    // a font made on demand, provided its height is positive.
    Ref<Font> font = attributes.m_faceName.empty() ? nullptr : FindLastMatch(attributes);
    if (!font && attributes.m_height > 0) {
        font = CreateFont(attributes);
    }
    // A null result is cached as well, so a request that failed is not tried again until the cache
    // is cleared.
    m_findCache.push_back({attributes, font});
    return font;
}

Ref<Font> FontLibrary::FindLastMatch(FontIdAttributes attributes) const {
    // Fonts are matched by whole heights, so a request for 12.7 finds a font of 12. The search
    // runs from the back, so of several equal fonts the last in the collection wins.
    attributes.m_height = std::trunc(attributes.m_height);
    const List<Ref<Font>>& fonts = GetCollection();
    const auto found = std::ranges::find(fonts.rbegin(), fonts.rend(), attributes, &Font::GetAttributes);
    return found == fonts.rend() ? nullptr : *found;
}

Ref<Font> FontLibrary::CreateFont(const FontIdAttributes& attributes) {
    const Ref<Font> font = ClassFactory::Instance().Create<Font>(NameHash("Font"));
    if (!font) {
        return nullptr;
    }
    font->SetAttributes(attributes);
    font->GenerateID();
    return AddOnDemand(font) ? font : nullptr;
}

// Calls the base class directly, because the Add of this class would clear the find cache.
// Validity is read after the add, which was asked to prepare the font.
bool FontLibrary::AddOnDemand(const Ref<Font>& font) {
    if (!Library::Add(font, /*prepare=*/true)) {
        return false;
    }
    if (!font->IsLayoutInfoValid()) {
        m_standInIds.push_back(font->GetID());
    }
    return true;
}

GlyphIndex FontLibrary::GetGlyphIndex(CodePoint character, const Ref<Font>& font) {
    if (!font) {
        return kNoGlyph;
    }
    const AutoMutex lock(GetLock());
    auto adapter = std::ranges::find(m_layoutCache, font.get(), &ICUFontInterface::GetFont);
    if (adapter == m_layoutCache.end()) {
        adapter = m_layoutCache.insert(adapter, std::make_unique<ICUFontInterface>(font, Color::Black));
    }
    return (*adapter)->mapCharToGlyph(character);
}

// ---- Changing

bool FontLibrary::Add(const Ref<Font>& font, bool prepare) {
    if (!font) {
        return false;
    }
    const AutoMutex lock(GetLock());
    if (m_standInIds.Contains(font->GetID())) {
        Remove(font->GetID());
    }
    const Ref<Font> present = FindInternal(font->GetID());
    if (!present) {
        m_findCache.clear();  // it may be the better answer
        return Library::Add(font, prepare);
    }
    // A second font under a known ID is not added, but if it lacks the missing glyph its index
    // translations are appended to those of the present font. The same object is excluded, since
    // it would grow the list that the loop is reading.
    if (present != font && !font->GetGlyph(kMissingGlyph)) {
        for (const uint32_t entry : font->GlyphIndexTranslation.Value()) {
            present->GlyphIndexTranslation.Reference().push_back(entry);
        }
    }
    return false;
}

bool FontLibrary::PrepareEntry(Font& font) {
    font.Initialize();
    return true;
}

void FontLibrary::Remove(const String& id) {
    const AutoMutex lock(GetLock());
    ClearCaches();
    Library::Remove(id);
    m_standInIds.Remove(id);
}

// The content may bring the faces that the stand-ins lack, or better fonts under their IDs. Texts that name a stand-in
// hold it, and must find it again.
bool FontLibrary::Load(Deserializer& in, bool prepare, bool reload) {
    const AutoMutex lock(GetLock());
    ClearCaches();
    List<Ref<Font>> standIns;
    for (const String& id : std::exchange(m_standInIds, {})) {
        standIns.push_back(FindInternal(id));
        Library::Remove(id);
    }
    const bool loaded = Library::Load(in, prepare, reload);
    for (const Ref<Font>& standIn : standIns) {
        if (standIn && !standIn->IsUniquelyReferenced()) {
            AddOnDemand(standIn);
        }
    }
    return loaded;
}

void FontLibrary::Clear() {
    const AutoMutex lock(GetLock());
    ClearCaches();
    m_standInIds.clear();
    Library::Clear();
}

void FontLibrary::GarbageCollection(bool collectSources) {
    const AutoMutex lock(GetLock());
    ClearCaches();
    Library::GarbageCollection(collectSources);
    // Runs after the collection, to forget the IDs whose fonts it took away.
    m_standInIds.RemoveIf([this](const String& id) { return !FindInternal(id); });
}

void FontLibrary::ClearLayoutCache() {
    const AutoMutex lock(GetLock());
    m_layoutCache.clear();
}

void FontLibrary::ClearCaches() {
    m_findCache.clear();
    ClearLayoutCache();
}

void FontLibrary::Emit(MemoryTracer* tracer) {
    const AutoMutex lock(GetLock());
    tracer->EmitTag(u"FontLibrary");
    for (const Ref<Font>& font : GetCollection()) {
        tracer->EmitObject(font);
    }
}

}
