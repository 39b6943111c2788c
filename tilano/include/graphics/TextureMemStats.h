#pragma once

#include <atomic>
#include <cstdint>

namespace morvik::tilano {

// A process-wide total of texture bytes for whoever wants to keep one; the engine adds nothing to it. Any thread.
class TextureMemStats {
public:
    static TextureMemStats& Instance() {
        static TextureMemStats stats;
        return stats;
    }

    void IncrementTotalLoadedTextureMem(uint32_t bytes) { m_total += bytes; }
    void DecrementTotalLoadedTextureMem(uint32_t bytes) { m_total -= bytes; }
    uint32_t GetTotalLoadedTextureMem() const { return m_total; }

private:
    std::atomic<uint32_t> m_total = 0;
};

}
