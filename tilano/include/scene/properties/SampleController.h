#pragma once

#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "scene/properties/AnimatedTypes.h"
#include "scene/properties/Controller.h"

#include <span>

namespace morvik::tilano {

// A run of frames with one value.
template <class T>
struct SampleChunk {
    uint32_t start = 0;  // counted from the controller's start frame
    uint32_t count = 0;
    T value{};
};

// The animation that files hold: a value for every frame, listed one by one or as runs of equal values.
// Before its first frame and after its last it keeps their values. Loaded samples stay in the file's bytes.
template <class T>
class SampleController final : public Controller<T> {
public:
    SampleController();
    SampleController(uint32_t startFrame, List<T> samples);
    ~SampleController() override;

    bool GetValue(RealFloat dt, RealFloat frame, T& value) override;

    // `frame` is one of the frames covered.
    T FindSample(uint32_t frame) const;

    // Turns the samples into chunks if that makes them smaller, and tells whether they are chunks now.
    bool Compress();

    bool HasStoredForm() const override { return m_frameCount > 0; }
    // Reads the current "Controller" element, and refuses one whose counts do not fit its samples.
    bool Load(Deserializer& in) override;
    bool Serialize(Serializer& out) override;
    void Emit(MemoryTracer* tracer) override;

private:
    T SampleAt(uint32_t index) const;
    SampleChunk<T> ChunkAt(uint32_t index) const;
    T ValueAt(RealFloat frame) const;

    bool LoadSamples(Deserializer& in);
    bool CountFrames();
    bool WriteSamples(Serializer& out) const;

    uint32_t m_startFrame = 0;
    uint32_t m_frameCount = 0;
    bool m_chunked = false;
    uint32_t m_recordCount = 0;  // of samples, or of chunks

    // The records are in the file while there is one, and else in one of the lists.
    Ref<Deserializer> m_file;
    std::span<const std::byte> m_fileRecords;
    size_t m_fileStride = 0;
    List<T> m_samples;
    List<SampleChunk<T>> m_chunks;
};

#define MORVIK_DECLARE(T) extern template class SampleController<T>;
MORVIK_FOR_EACH_ANIMATED_TYPE(MORVIK_DECLARE)
#undef MORVIK_DECLARE

}
