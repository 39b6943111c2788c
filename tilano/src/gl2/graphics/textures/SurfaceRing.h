#pragma once

#include "gl2/graphics/textures/TilanoGLImageHelper.h"

#include "core/containers/List.h"

namespace morvik::tilano {

class FenceSyncGL2;

// The surfaces of a promoted texture, which the CPU fills in turn while GL shows the one filled last.
// Fences tell when GL has finished with the one to be filled next. Render thread.
class SurfaceRing {
public:
    explicit SurfaceRing(List<Ref<TilanoGLImageHelper>> surfaces);
    ~SurfaceRing();

    int Count() const { return static_cast<int>(m_surfaces.size()); }
    int CurrentIndex() const { return m_current; }
    TilanoGLImageHelper& At(int index) const { return *m_surfaces[index]; }
    TilanoGLImageHelper& Current() const { return At(m_current); }
    TilanoGLImageHelper& LastFilled() const { return At((m_current + Count() - 1) % Count()); }
    bool WasSwapped() const { return m_swapped; }

    // The current surface is filled: the next becomes current, with the fence of the draws that showed it.
    void Advance();
    bool IsCurrentFree();
    void* LockCurrent();

    // Around the draws that show the last filled surface.
    void BeginDraw();
    void EndDraw();

private:
    List<Ref<TilanoGLImageHelper>> m_surfaces;
    int m_current = 0;
    bool m_swapped = false;
    Ref<FenceSyncGL2> m_shownFence;
    Ref<FenceSyncGL2> m_currentFence;
};

}
