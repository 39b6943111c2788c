#pragma once

#include "core/math/Vector3.h"
#include "host/ids/NativeWeakIdReferencedBase.h"
#include "jni/Object.h"
#include "scene/Node.h"

namespace morvik::fx {

// Access to the two offsets that layout adds to the position and the size of one node, which it keeps alive. They
// stay when the session ends.
//
// Any thread may call it. Setters return at once; getters wait for the render thread, and so for the setters.
class FxLayoutSession : public NativeWeakIdReferencedBase {
public:
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxLayoutSession"> s_javaWrapperClass{};

    static Ref<FxLayoutSession> CreateInstance(const Ref<tilano::Node>& node);
    static String GetTypeNameStatic() { return u"FxLayoutSession"; }

    Vector3 GetDeltaPosition() const;
    void SetDeltaPosition(const Vector3& offset);

    Vector3 GetDeltaSize() const;
    // The node's children follow as their alignments ask.
    void SetDeltaSize(const Vector3& offset);

protected:
    explicit FxLayoutSession(const Ref<tilano::Node>& node) : m_node(node) {}

private:
    const Ref<tilano::Node> m_node;
};

}
