#pragma once

#include "core/memory/Referenced.h"

namespace morvik::tilano {

// Names what a view is drawn into. The graphics context makes its surface from it.
class WindowHandle : public Referenced {
public:
    enum class Kind : int {
        Invalid = 0,
        Surface = 1,     // a SurfaceWindow
        OffScreen = 3,   // an OffScreenWindow
        MediaCodec = 4,  // a MediaCodecWindow
    };

    explicit WindowHandle(Kind kind = Kind::Invalid) : m_kind(kind) {}

    Kind GetKind() const { return m_kind; }
    bool IsValid() const { return m_kind != Kind::Invalid; }
    // Whether what is drawn goes anywhere.
    virtual bool HasTarget() const { return IsValid(); }

    // Whether both name the same surface. `other` may be null.
    virtual bool IsEqual(const WindowHandle* other) const { return other == this; }

private:
    const Kind m_kind;
};

}
