#pragma once

#include "highlight/controls/ZarvoBase.h"
#include "highlight/theme/ISegment.h"

namespace morvik::zarvo {

class ZarvoContent;

// A stretch of a theme that shows one of the user's photos or videos, in one content slot or several.
// Under the host lock.
class ZarvoSegment : public fx::FxType<ZarvoSegment, ZarvoBase>, public ISegment {
public:
    static constexpr fx::TypeIdentity kIdentity{fx::typeids::kZarvoSegment, u"morvik::zarvo::ZarvoSegment"};

    static Ref<ZarvoSegment> CreateInstance(fx::FxObject* parent);
    ~ZarvoSegment() override;

    // At any depth, parents before their children. The order in which they are filled.
    const List<Ref<ZarvoContent>>& GetZarvoContents();

    std::string GetScriptName() const override { return GetName().ToStdString(); }
    SupportedMediaType::Enum GetSupportedMediaType() const override { return m_mediaType; }
    SupportedMediaFormat::Enum GetSupportedMediaFormat() const override { return m_mediaFormat; }
    size_t GetContentSlotCount() override;

    bool OnLoad(const fx::ControlAttributes& attributes) override;

protected:
    explicit ZarvoSegment(fx::FxObject* parent);

private:
    void EnsureZarvoContents();

    List<Ref<ZarvoContent>> m_contents;
    SupportedMediaType::Enum m_mediaType = SupportedMediaType::Either;
    SupportedMediaFormat::Enum m_mediaFormat = SupportedMediaFormat::Either;
};

}
