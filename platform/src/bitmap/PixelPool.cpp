/*
 * Hands out pixel buffers and takes them back for reuse. Acquire gets a buffer of the right size
 * from the shelf or creates one, and the deleter of the pointer it returns puts the buffer back
 * when its last holder lets go.
 */
#include "platform/PixelPool.h"

#include <mutex>
#include <vector>

namespace morvik::platform {

// The buffers that nobody holds.
struct PixelPool::Shelf {
    static constexpr size_t capacity = 16;  // more than the encoder's queue holds

    std::mutex mutex;
    std::vector<std::unique_ptr<Pixels>> buffers;

    // Buffers of another size are freed on the way: their producer has changed its size.
    std::unique_ptr<Pixels> Take(int width, int height) {
        std::lock_guard lock(mutex);
        while (!buffers.empty()) {
            auto buffer = std::move(buffers.back());
            buffers.pop_back();
            if (buffer->Width() == width && buffer->Height() == height) {
                return buffer;
            }
        }
        return nullptr;
    }

    void PutBack(std::unique_ptr<Pixels> buffer) {
        std::lock_guard lock(mutex);
        // When the shelf is full, the buffer is freed on return.
        if (buffers.size() < capacity) {
            buffers.push_back(std::move(buffer));
        }
    }
};

PixelPool::PixelPool() : m_shelf(std::make_shared<Shelf>()) {}

// Null when no buffer can be made. A reused buffer is not cleared and still holds its former
// picture.
std::shared_ptr<Pixels> PixelPool::Acquire(int width, int height) {
    auto buffer = m_shelf->Take(width, height);
    if (!buffer) {
        buffer = Pixels::Create(width, height);
    }
    if (!buffer) {
        return nullptr;
    }
    // The reference is weak because a buffer may outlive the pool; then it is simply freed.
    return {buffer.release(), [home = std::weak_ptr(m_shelf)](Pixels* pixels) {
                std::unique_ptr<Pixels> returned(pixels);
                if (const auto shelf = home.lock()) {
                    shelf->PutBack(std::move(returned));
                }
            }};
}

}
