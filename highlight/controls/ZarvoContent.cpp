// The slot's settings, and its sprite.

#include "highlight/controls/ZarvoContent.h"

#include "highlight/controls/ZarvoSegment.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "scene/FindNode.h"

#include "core/threads/Timer.h"

namespace morvik::zarvo {

using namespace tilano;

namespace {

const fx::TypeRegistration<ZarvoContent> registration;

}

Ref<ZarvoContent> ZarvoContent::CreateInstance(fx::FxObject* parent) {
    return CreateControl<ZarvoContent>(parent);
}

ZarvoContent::~ZarvoContent() {
    // The sharper photo's callback and the video's state event are both bound to this slot, so
    // both are let go here, before the members are.
    ForgetPhoto();
    SetMedia(nullptr);
}

// ---- From the scene file

bool ZarvoContent::OnLoad(const fx::ControlAttributes& attributes) {
    if (const String* name = attributes.Find(kImageName)) {
        m_imageName = *name;
    }
    fx::controls::LoadPictureFit(attributes, m_scaleType, m_horizontalAlignment, m_verticalAlignment);
    m_antiAliasing =
        fx::controls::AntiAliasSettings::Load(attributes, /*defaultLevel=*/1,
                                              "ZarvoContent::OnLoad can NOT getZarvoContent_ANTIALIAS_LEVEL_NAME, "
                                              "m_enableAntialias: %d, m_levelAntialias: %d\n");
    return FxTimelineControl::OnLoad(attributes);
}

void ZarvoContent::PostLoad() {
    // A slot that fails here stays in the scene: the failure is only traced, and the base still
    // gets its call.
    if (!PostLoadInitialize(FindNode<Sprite>(GetNode(), m_imageName))) {
        Debug::Trace(TraceLevel::Error, "ZarvoContent failed post-load initialize.\n");
    }
    FxTimelineControl::PostLoad();
}

// The sprite is stored and fitted before the segment is looked for. A slot outside a segment thus
// returns false but can still show photos, while one without a sprite shows nothing.
bool ZarvoContent::PostLoadInitialize(const Ref<Sprite>& sprite) {
    if (!sprite) {
        Debug::Trace(TraceLevel::Error, "ZarvoContent::PostLoadInitialize(); Bogus sprite!\n");
        return false;
    }
    m_antiAliasing.SoftenEdges(*sprite);
    m_sprite = sprite;
    if (!sprite->HasTexture()) {
        sprite->SetColor(Color::Black);
    }
    ApplyFit(/*updateGeometry=*/true);

    const Ref<Timeline> segment = GetSegmentTimeline();
    if (!segment) {
        Debug::Trace(TraceLevel::Error,
                     "ZarvoContent::PostLoadInitialize(); ZarvoContent is not contained in a Segment timeline!\n");
        return false;
    }
    if (m_scaleType == ScaleType::Fit) {
        segment->SetFadesAsOne(true);  // or what lies behind the picture shows through it in a cross-fade
    }
    return true;
}

Ref<Timeline> ZarvoContent::GetSegmentTimeline() const {
    const Ref<ZarvoSegment> segment = GetAncestorByType_HostLocked<ZarvoSegment>(/*skip=*/1);
    return segment ? segment->GetTimeline() : nullptr;
}

// ---- The sprite

void ZarvoContent::SetLoadedImage(int width, int height, TextureFormat format, const void* pixels, int length) {
    SetLoadedImage(Texture::CreateTexture(width, height, format, pixels, length));
}

void ZarvoContent::SetLoadedImage(const Ref<const IImage>& image) {
    SetLoadedImage(image ? image->GetTexture() : nullptr);
}

void ZarvoContent::SetLoadedImage_Inner(const Ref<Texture>& texture) {
    PostWhileHeld(fx::Rule::Timeline, this, [this, texture] {
        NukeAnyAttachedMedia();
        // Show() sets m_photo before it comes here with that load's texture, so the photo on show
        // is kept. Any other picture drops it, together with the sharper load that was to replace
        // it.
        if (m_photo && m_photo->texture != texture) {
            ForgetPhoto();
        }
        // A hidden sprite is handled as if the picture were null: it goes back to its default and
        // does not get the texture.
        if (texture && IsSpriteVisible()) {
            ApplyFit(/*updateGeometry=*/false);
            m_sprite->SetTexture(texture);
        } else {
            RestoreDefaultTexture();
        }
        Dirty::SetDirty();
    });
}

void ZarvoContent::RestoreDefaultTexture() {
    if (m_sprite) {
        m_sprite->SetTexture(nullptr);
        ApplyFit(/*updateGeometry=*/true);
    }
}

void ZarvoContent::ForgetPhoto() {
    // First the sharper load, or its callback could still put a picture into the slot after the
    // photo is forgotten.
    GiveUpSharperPhoto();
    m_photo.reset();
}

// Needs a sprite. Only the last of the three setters may update the geometry, so that one call
// asks for one update at most.
void ZarvoContent::ApplyFit(bool updateGeometry) {
    m_sprite->SetScaleType(m_scaleType, false);
    m_sprite->SetTextureHorizontalAlignment(m_horizontalAlignment, false);
    m_sprite->SetTextureVerticalAlignment(m_verticalAlignment, updateGeometry);
}

ScaleType::Enum ZarvoContent::GetScaleType() const {
    return CallAndWait(fx::Rule::HostLock, [this] { return m_scaleType; });
}

SizeF ZarvoContent::GetSize() const {
    return IsSpriteVisible() ? ToSizeF(m_sprite->Size.Value()) : SizeF();
}

void ZarvoContent::Reset() {
    Debug::Trace(TraceLevel::Debug, "MP: %p %llu ZarvoContent::Reset();\n", this,
                 Timer::HighPerformanceClock::GetTime());
    // Emptied before the cancel. A FinishAssetLoading whose handler has called this then sees that
    // m_pendingLoad is no longer its load, and returns false without reporting a failure.
    if (const Ref<ContentData> load = std::exchange(m_pendingLoad, nullptr)) {
        load->operation->Cancel();
    }
    ForgetPhoto();
    NukeAnyAttachedMedia();
    FxTimelineControl::Reset();
    RestoreDefaultTexture();
}

void ZarvoContent::Emit(MemoryTracer* tracer) {
    FxTimelineControl::Emit(tracer);
    // Only the bytes that this class adds to its base, which has had its own Emit just above.
    tracer->EmitAllocation(sizeof(ZarvoContent) - sizeof(FxTimelineControl), MemoryType::Control);
    tracer->EmitAllocation(m_imageName, MemoryType::Control);
}

}
