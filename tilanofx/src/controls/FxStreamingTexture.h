#pragma once

#include "drawables/Sprite.h"
#include "object/FxNodeControl.h"

namespace morvik::fx::controls {

// A sprite whose picture Java draws, into a surface texture. On a node that is no sprite it does nothing, and answers
// null.
//
// Any thread may call it, except for the last group. What answers waits for the render thread; the rest returns at
// once, and keeps its order.
class FxStreamingTexture : public FxType<FxStreamingTexture, FxNodeControl> {
public:
    using FrameCallback = function<void(bool shown)>;

    static constexpr TypeIdentity kIdentity{typeids::kFxStreamingTexture, u"morvik::fx::FxStreamingTexture"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxStreamingTexture"> s_javaWrapperClass{};

    static Ref<FxStreamingTexture> CreateInstance(FxObject* parent);

    Ref<tilano::Texture> GetTexture() const;
    // A new one, which takes the place of the last. Null also while there is no graphics device.
    tilano::JavaSurfaceTexture GetSurfaceTexture();
    // Leaves the sprite as the scene has it.
    void ReleaseSurfaceTexture();

    // A new, blank bitmap of the sprite's size.
    tilano::JavaBitmap GetBackbuffer() const;
    // On the render thread, both get true when the present frame is on screen, and false when it will not be.
    // Either may be empty.
    void Swap(const FrameCallback& first, const FrameCallback& second);

    // Each of these also ends the animation of its property.
    void SetSize(const SizeI& size);
    void SetPosition(const Vector3& position) override;
    void SetPivotPosition(const Vector3& position);

    // ---- Under the host lock

    Ref<tilano::Sprite> GetSprite() const { return tilano::tilano_cast<tilano::Sprite>(GetNode()); }

    void PostLoad() override;
    void OnUnload() override;

protected:
    explicit FxStreamingTexture(FxObject* parent = nullptr) : FxType(parent) {}

private:
    template <class Change>
    void ChangeSprite(Rule rule, Change change);

    Ref<tilano::Texture> m_stubTexture;  // the sprite's own, which may be null
};

}
