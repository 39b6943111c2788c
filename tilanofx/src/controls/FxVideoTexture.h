#pragma once

#include "drawables/Sprite.h"
#include "object/FxNodeControl.h"

namespace morvik::fx::controls {

// A sprite that shows the frames which a Java player writes into a surface texture, and nothing before that. On a node
// that is no sprite it answers null and false.
//
// Any thread may call it, and waits for the render thread, except for the last group.
class FxVideoTexture : public FxType<FxVideoTexture, FxNodeControl> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxVideoTexture, u"morvik::fx::FxVideoTexture"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/controls/FxVideoTexture"> s_javaWrapperClass{};

    static Ref<FxVideoTexture> CreateInstance(FxObject* parent);

    // The first call after loading, or after a Reset, makes one of the sprite's size.
    Ref<tilano::Texture> GetTexture();
    // A new one, which takes the place of the last. It is made after the next frame; null when that does not come
    // within a second, as when no view renders.
    tilano::JavaSurfaceTexture GetSurfaceTexture();
    // False when there is none.
    bool ReleaseSurfaceTexture();

    // ---- Under the host lock

    void PostLoad() override;
    void Reset() override;

protected:
    explicit FxVideoTexture(FxObject* parent = nullptr) : FxType(parent) {}

private:
    Ref<tilano::Sprite> GetSprite() const { return tilano::tilano_cast<tilano::Sprite>(GetNode()); }
    void Clean();
};

}
