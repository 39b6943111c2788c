/*
 * Reads from the scene file which media a segment accepts, giving up at the first attribute that
 * is refused, and gathers its content slots when they are first asked for.
 */
#include "highlight/controls/ZarvoSegment.h"

#include "highlight/controls/ZarvoContent.h"
#include "object/TypeRegistry.h"

namespace morvik::zarvo {

namespace {

const fx::TypeRegistration<ZarvoSegment> registration;

}

Ref<ZarvoSegment> ZarvoSegment::CreateInstance(fx::FxObject* parent) {
    return CreateControl<ZarvoSegment>(parent);
}

ZarvoSegment::ZarvoSegment(fx::FxObject* parent) : FxType(parent) {}

ZarvoSegment::~ZarvoSegment() = default;

bool ZarvoSegment::OnLoad(const fx::ControlAttributes& attributes) {
    return ReadChoice<SupportedMediaType>(attributes, m_mediaType) &&
           ReadChoice<SupportedMediaFormat>(attributes, m_mediaFormat) && ZarvoBase::OnLoad(attributes);
}

const List<Ref<ZarvoContent>>& ZarvoSegment::GetZarvoContents() {
    EnsureZarvoContents();
    return m_contents;
}

size_t ZarvoSegment::GetContentSlotCount() {
    return GetZarvoContents().size();
}

void ZarvoSegment::EnsureZarvoContents() {
    // A list with slots in it is kept, so slots added later are not seen. An empty one is searched
    // for and traced anew at each call.
    if (m_contents.empty()) {
        m_contents = GetChildrenByType_HostLocked<ZarvoContent>(kWholeSubtree);
    }
    if (m_contents.empty()) {
        Debug::Trace(TraceLevel::Error,
                     "ZarvoSegment::EnsureZarvoContents(); Did not find any ZarvoContent children!\n");
    }
}

}
