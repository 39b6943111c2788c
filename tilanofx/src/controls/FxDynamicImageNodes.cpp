// The nodes of a dynamic image: the stub, its twin of the other kind, and the shadow. All under the host lock.

#include "controls/FxDynamicImage.h"

#include "core/diagnostics/Trace.h"
#include "core/registry/ClassFactory.h"
#include "scene/FindNode.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

// The visible flag is the only record of which of the two image nodes is in use. A missing node
// counts as hidden.
bool IsShown(const TransformNode* node) {
    return node && node->Visible.Value();
}

// A node of the other kind that looks and moves as this one does, and lies right behind it.
template <class Twin, class Original>
Ref<Twin> AddTwin(Original& original) {
    const Ref<Twin> twin = ClassFactory::Instance().Create<Twin>(Twin::s_ClassNameHash);
    twin->CopyRenderable(original);
    twin->Size = original.Size.Value();
    twin->CopyTransform(original);
    // Without a parent the twin is not attached anywhere, and only the caller's reference holds
    // it.
    if (Node* parent = original.GetParent()) {
        parent->AttachAfter(&original, twin);
    }
    return twin;
}

// Takes `to` by reference so that a new twin ends up in the member. The twin is made while `from`
// is still visible, and only the first swap makes one; later swaps just flip the two flags. If
// `from` is null there is nothing to copy, and `to` is merely made visible.
template <class From, class To>
void ShowInstead(const Ref<From>& from, Ref<To>& to) {
    if (from) {
        if (!to) {
            to = AddTwin<To>(*from);
        }
        from->SetVisible(false);
    }
    if (to) {
        to->SetVisible(true);
    }
}

// A copy of the values, because SetNinePatchInfo later gives the same node the cuts of other
// images.
Ref<NinePatchInfo> CutsOf(const NinePatchSprite& sprite) {
    const auto cuts = MakeRef<NinePatchInfo>();
    cuts->NinePatchPairX = sprite.NinePatchPairX.Value();
    cuts->NinePatchPairY = sprite.NinePatchPairY.Value();
    cuts->ContentMargin = sprite.ContentMargin.Value();
    return cuts;
}

// A shadow is larger than its image by its blur.
void ShowCentered(Sprite& sprite, const Ref<Texture>& texture) {
    sprite.SetTexture(texture);
    sprite.SetScaleType(ScaleType::Center, /*update=*/true);
}

}

// ---- Finding them

bool FxDynamicImage::BindStub() {
    // A sprite of that name wins; a nine-patch is looked for only without one. Exactly one of the
    // two members is set when this returns true.
    m_sprite = FindNode<Sprite>(GetNode(), m_settings.stubName);
    if (m_sprite) {
        PostLoadInitialize(*m_sprite);
        FitSprite();
        return true;
    }
    m_ninePatchSprite = FindNode<NinePatchSprite>(GetNode(), m_settings.stubName);
    if (m_ninePatchSprite) {
        PostLoadInitialize(*m_ninePatchSprite);
        // Besides keeping the cuts, this marks the stub as a nine-patch, which
        // RestoreDefaultTexture goes by.
        m_defaultCuts = CutsOf(*m_ninePatchSprite);
    }
    return m_ninePatchSprite != nullptr;
}

template <class Stub>
void FxDynamicImage::PostLoadInitialize(Stub& stub) {
    // Has to be read before the first image replaces it, as this is what RestoreDefaultTexture
    // puts back.
    m_defaultTexture = stub.GetTexture();
    m_settings.antialias.SoftenEdges(stub);
}

void FxDynamicImage::BindShadowStub() {
    // A nine-patch stub gets no shadow. Its sprite twin, made later, casts none either, because
    // m_shadowSprite stays null.
    if (!m_settings.shadow.enabled || !m_sprite) {
        return;
    }
    m_shadowSprite = FindNode<Sprite>(GetNode(), m_settings.shadow.stubName);
    if (!m_shadowSprite) {
        Debug::Trace(TraceLevel::Error, "FxDynamicImage failed post-load. DropShadow sprite NULL.\n");
        return;
    }
    m_shadowSprite->SetScaleType(ScaleType::Center, /*update=*/true);
    // Kept before AttachDropShadow changes the material, so that RestoreShadow can put the stub's
    // own look back.
    m_shadowStubMaterial.Set(m_shadowSprite->MaterialInstance);
    m_sprite->OnLayoutSizeOffset().connect(this, &FxDynamicImage::OnLaidOut);
}

FxDynamicImage::~FxDynamicImage() {
    // The scene may hold the sprite longer than this object lives, and its layout signal must not
    // call an object that is gone.
    LetGoOfNodes();
}

void FxDynamicImage::LetGoOfNodes() {
    // Comes first, since the signal can be reached only while m_sprite is still set.
    if (m_sprite) {
        m_sprite->OnLayoutSizeOffset().disconnect(this, &FxDynamicImage::OnLaidOut);
    }
    m_sprite = nullptr;
    m_ninePatchSprite = nullptr;
    m_defaultTexture = nullptr;
    m_defaultCuts = nullptr;
    m_shadowSprite = nullptr;
    m_shadowStubMaterial.Reset();
    m_shadowCaster = nullptr;
}

// ---- What they show

bool FxDynamicImage::IsNinePatch(const FxImage* image) {
    // An image whose cuts are missing or not valid is shown as a plain one, by the sprite.
    return image && image->IsValid() && image->GetNinePatchInfo() && image->GetNinePatchInfo()->IsValid();
}

void FxDynamicImage::SwapImageNode(bool toNinePatch) {
    if (toNinePatch) {
        ShowInstead(m_sprite, m_ninePatchSprite);
    } else {
        ShowInstead(m_ninePatchSprite, m_sprite);
    }
}

// False when there is nothing to show, or no node to show it.
bool FxDynamicImage::ShowImage(FxImage& image) {
    // Returns before any texture is touched, so the caller can fall back to the stub.
    if (!image.IsValid() || !image.GetTexture()) {
        return false;
    }
    if (IsShown(m_sprite)) {
        m_sprite->SetTexture(image.GetTexture());
        FitSprite();
        // The hidden node lets go of its texture, so it does not keep an earlier image in memory.
        if (m_ninePatchSprite) {
            m_ninePatchSprite->SetTexture(nullptr);
        }
        // After FitSprite, because the shadow is made from the picture as it is fitted into the
        // sprite.
        CastShadow(&image);
        return true;
    }
    if (IsShown(m_ninePatchSprite)) {
        m_ninePatchSprite->SetTexture(image.GetTexture());
        m_ninePatchSprite->SetNinePatchInfo(image.GetNinePatchInfo());
        if (m_sprite) {
            m_sprite->SetTexture(nullptr);
        }
        // Shadows are made for the sprite only. This also clears the caster, so the layout of the
        // hidden sprite makes no new one.
        RestoreShadow();
        return true;
    }
    return false;
}

// Only the last call asks for an update, when all three values are in place.
void FxDynamicImage::FitSprite() {
    m_sprite->SetScaleType(m_settings.scaleType, /*update=*/false);
    m_sprite->SetTextureHorizontalAlignment(m_settings.horizontalAlignment, /*update=*/false);
    m_sprite->SetTextureVerticalAlignment(m_settings.verticalAlignment, /*update=*/true);
}

// Of the image as the sprite shows it.
void FxDynamicImage::CastShadow(const Ref<FxImage>& image) {
    if (!m_shadowSprite) {
        return;
    }
    const DynamicImageSettings::Shadow& settings = m_settings.shadow;
    // Remembered even if no shadow comes of it, as OnLaidOut compares the next layout with it.
    m_shadowedPicture = m_sprite->GetTextureFit().GetShownPicture();
    if (!m_shadowedPicture.HasArea()) {
        // RestoreShadow clears m_shadowCaster, so the caster has to be set after it. With the two
        // swapped, an image without room would never get its shadow.
        RestoreShadow();
        m_shadowCaster = image;  // layout may give it room again
    } else if (const Ref<Texture> shadow =
                   image->GetDropShadow(m_shadowedPicture, settings.softness, settings.opacity)) {
        AttachDropShadow(shadow);
        m_shadowCaster = image;
    } else {
        // This leaves no caster, so later layouts do not try again for an image that gave no
        // shadow.
        RestoreShadow();
    }
}

void FxDynamicImage::OnLaidOut(const Vector3& /*growth*/) {
    // A layout that leaves the picture looking the same costs no new shadow. A caster is set only
    // while m_sprite exists, and LetGoOfNodes clears both, so the sprite needs no check of its
    // own.
    if (m_shadowCaster && !m_sprite->GetTextureFit().GetShownPicture().LooksLike(m_shadowedPicture)) {
        CastShadow(Ref(m_shadowCaster));  // a copy, as it sets that anew
    }
}

void FxDynamicImage::AttachDropShadow(const Ref<Texture>& shadow) {
    m_shadowSprite->MaterialInstance.SetMaterial(materials::kDropShadow);
    // GetDropShadow is given softness and opacity but no colour; the colour comes in here, through
    // the material.
    m_shadowSprite->MaterialInstance.SetFragmentParameter(blocks::kDropShadowColor, m_settings.shadow.color);
    ShowCentered(*m_shadowSprite, shadow);
}

// False when there is no node.
bool FxDynamicImage::RestoreDefaultTexture() {
    // With a nine-patch stub m_defaultCuts is set and the sprite is the twin; otherwise it is the
    // other way round. If the twin shows, the swap brings the stub forward again.
    if (m_defaultCuts ? IsShown(m_sprite) : IsShown(m_ninePatchSprite)) {  // the twin
        SwapImageNode(/*toNinePatch=*/m_defaultCuts != nullptr);
    }
    if (m_sprite) {
        m_sprite->SetTexture(m_defaultTexture);
        FitSprite();
    }
    if (m_ninePatchSprite) {
        m_ninePatchSprite->SetTexture(m_defaultTexture);
    }
    // An image shown by this node has replaced its cuts, and the stub's texture needs its own.
    // Cuts exist only if BindStub found the nine-patch, so the node is there.
    if (m_defaultCuts && m_defaultTexture) {
        m_ninePatchSprite->SetNinePatchInfo(m_defaultCuts);
    }
    RestoreShadow();
    return m_sprite || m_ninePatchSprite;
}

void FxDynamicImage::RestoreShadow() {
    m_shadowCaster = nullptr;
    if (m_shadowSprite) {
        m_shadowSprite->MaterialInstance.Set(m_shadowStubMaterial);
        ShowCentered(*m_shadowSprite, m_shadowStubMaterial.GetTexture(blocks::kDiffuseMap));
    }
}

SizeF FxDynamicImage::GetSize() const {
    // Reads the nodes in the same kind of call that changes them, so it never catches a swap
    // halfway, with both hidden.
    const SizeI size = CallAndWait(Rule::Timeline, [this] {
        if (IsShown(m_sprite)) {
            return m_sprite->Size.Value();
        }
        return IsShown(m_ninePatchSprite) ? m_ninePatchSprite->Size.Value() : SizeI();
    });
    return ToSizeF(size);
}

}
