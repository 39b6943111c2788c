#pragma once

namespace morvik::tilano {

// The pixel format of a window surface.
enum class DeviceFormat {
    Invalid = -1,
    RGB565 = 0,
    RGB888 = 1,
    RGBX8888 = 2,  // the fourth byte is ignored
    RGBA8888 = 3,
};

// The order in which a scene's draws are played.
enum class DeviceDrawMode {
    BackToFront = 0,  // one pass, in the order of set-up
    FrontToBack = 1,  // the opaque draws nearest first, then the transparent ones; needs a depth buffer
};

// What a walk over the scene is for.
enum class RenderMode {
    Render = 0,
    Selection = 1,  // nodes test themselves against the selection point and draw nothing
    ShadowMap = 2,
    Listing = 3,  // nodes are listed in the order in which they would be drawn
};

// Whether a mask starts or stops clipping.
enum class MaskDrawType {
    Push = 0,
    Pop = 1,
};

// The order of the rows that are read back from a render target.
enum class ReadPixelsMode {
    TopDown = 0,
    BottomUp = 1,  // as GL keeps them
    None = 2,      // for a snapshot that stays on the GPU, as the texture it was drawn into
};

// How much of the work that waits for the render thread is done.
enum class PendingRenderingMode {
    SnapshotsOnly = 0,  // what somebody waits for
    All = 1,            // also freeze frames, texture effects, mip levels and shadow maps
};

}
