/*
 * Plays back one value per frame from a start frame on, kept either as single samples or as
 * chunks, which are runs of frames sharing a value. Load leaves values of a fixed width in the
 * deserializer's bytes; others are held in m_chunks. GetValue goes through ValueAt and FindSample
 * to SampleAt or ChunkAt, which hide where a record lies. m_recordCount counts samples or chunks,
 * as m_chunked says, while m_frameCount counts frames, so these must change together. Serialize
 * compresses first and may thereby change the form in memory.
 */
#include "scene/properties/SampleController.h"

#include "scene/Blend.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

#include "core/io/ByteReader.h"

#include <algorithm>

// A "Controller" element holds "StartFrame", "Size" and the samples. Values of a fixed width are packed into the
// attribute "Samples", singly or as chunks; texts and binaries have an element "Samples" for each chunk.
namespace morvik::tilano {

namespace {

// Set in "Size" when that counts chunks.
constexpr uint32_t kChunkedBit = 0x80000000;

// In a packed chunk the start and the count come before the value.
constexpr size_t kChunkHeadSize = 2 * sizeof(uint32_t);

// How far apart the packed records lie; 0 when the bytes are too few for them.
template <PlainValue T>
size_t FindStride(size_t bytes, uint64_t recordCount, bool chunked) {
    const size_t packed = chunked ? kChunkHeadSize + sizeof(T) : sizeof(T);
    // Some writers store a chunk as it lies in memory, which pads that of a bool.
    const size_t padded = chunked ? sizeof(SampleChunk<T>) : packed;
    // The padded layout goes first because its bytes would pass the packed check too. Four bool
    // chunks take 48 bytes at 12 each or 36 at 9 each; 30 bytes fit neither and give 0.
    if (bytes >= recordCount * padded) {
        return padded;
    }
    return bytes >= recordCount * packed ? packed : 0;
}

template <PlainValue T>
void Append(List<std::byte>& bytes, const T& value) {
    for (const std::byte byte : std::as_bytes(std::span(&value, 1))) {
        bytes.push_back(byte);
    }
}

// Reads one element "Samples": a chunk, or the value of the single frame that follows the chunks so far.
template <class T>
bool LoadChunkElement(Deserializer& in, List<SampleChunk<T>>& chunks) {
    // After a chunk that starts at 0 and covers 3 frames, a bare value gets start 3 and count 1.
    SampleChunk<T> chunk{.start = chunks.empty() ? 0 : chunks.back().start + chunks.back().count, .count = 1};
    // Without a "chunk" inside, "item" is read from "Samples" itself and the start and count set
    // above remain.
    const auto element = in.Enter("chunk");
    if (element && !(in.Read("StartFrame", chunk.start) && in.Read("numberOfFrames", chunk.count))) {
        return false;
    }
    return in.Read("item", chunk.value) && chunks.push_back(std::move(chunk));
}

template <class T>
bool WriteChunkElement(Serializer& out, const SampleChunk<T>& chunk) {
    const auto writeFields = [&] {
        return out.Write("StartFrame", chunk.start) && out.Write("numberOfFrames", chunk.count) &&
               out.Write("item", chunk.value);
    };
    return out.WriteElement("Samples", [&] { return out.WriteElement("chunk", writeFields); });
}

}

template <class T>
SampleController<T>::SampleController() = default;

// Initialisers run in the order of declaration, so m_frameCount must be declared before
// m_recordCount, which copies it, and before m_samples, which empties the list.
template <class T>
SampleController<T>::SampleController(uint32_t startFrame, List<T> samples)
    : m_startFrame(startFrame),
      m_frameCount(static_cast<uint32_t>(samples.size())),
      m_recordCount(m_frameCount),
      m_samples(std::move(samples)) {}

template <class T>
SampleController<T>::~SampleController() = default;

template <class T>
bool SampleController<T>::GetValue(RealFloat /*dt*/, RealFloat frame, T& value) {
    // Without frames, as after a failed Load, the value stays untouched; ValueAt needs at least
    // one frame.
    if (m_frameCount == 0) {
        return false;
    }
    T next = ValueAt(frame);
    // The property fires its change event by this result, so a value that holds still disturbs no
    // subscriber.
    const bool changed = !(next == value);
    value = std::move(next);
    return changed;
}

template <class T>
T SampleController<T>::ValueAt(RealFloat frame) const {
    const uint32_t whole = SaturatingCast<uint32_t>(frame);
    // For loaded samples CountFrames has made sure that this fits into 32 bits.
    const uint32_t last = m_startFrame + (m_frameCount - 1);
    if constexpr (Blendable<T>) {
        const RealFloat fraction = frame - static_cast<RealFloat>(whole);
        // With start 10 and 5 frames, last is 14. Frame 12.25 blends samples 12 and 13 by 0.25,
        // while 3.5 and 14.5 go on to the clamp and get samples 10 and 14.
        if (fraction > 0 && m_startFrame <= whole && whole < last) {
            return Blend(FindSample(whole), FindSample(whole + 1), fraction);
        }
    }
    return FindSample(std::clamp(whole, m_startFrame, last));
}

template <class T>
T SampleController<T>::FindSample(uint32_t frame) const {
    // The starts of chunks count from m_startFrame, hence the search by offset.
    const uint32_t offset = frame - m_startFrame;
    if (!m_chunked) {
        return SampleAt(offset);
    }
    uint32_t low = 0;
    uint32_t high = m_recordCount;
    // Take chunks at 0, 3 and 4 with counts 3, 1 and 6. Offset 7 meets the middle one first; 7 - 3
    // is not below 1, so low becomes 2, and there 7 - 4 is below 6. Subtracting the start avoids a
    // sum of start and count that could overflow.
    while (low < high) {
        const uint32_t middle = low + (high - low) / 2;
        SampleChunk<T> chunk = ChunkAt(middle);
        if (offset < chunk.start) {
            high = middle;
        } else if (offset - chunk.start >= chunk.count) {
            low = middle + 1;
        } else {
            return std::move(chunk.value);
        }
    }
    // Reached when the offset lies in a gap between chunks.
    return ChunkAt(m_recordCount - 1).value;
}

template <class T>
T SampleController<T>::SampleAt(uint32_t index) const {
    if constexpr (PlainValue<T>) {
        if (m_file) {
            return ByteReader(m_fileRecords.subspan(index * m_fileStride)).template Read<T>();
        }
    }
    return m_samples[index];
}

template <class T>
SampleChunk<T> SampleController<T>::ChunkAt(uint32_t index) const {
    if constexpr (PlainValue<T>) {
        if (m_file) {
            ByteReader in(m_fileRecords.subspan(index * m_fileStride));
            // A braced list is evaluated from left to right, so the fields are read in the order
            // they were packed.
            return {.start = in.Read<uint32_t>(), .count = in.Read<uint32_t>(), .value = in.Read<T>()};
        }
    }
    return m_chunks[index];
}

template <class T>
bool SampleController<T>::Compress() {
    if (m_chunked || m_frameCount == 0) {
        return m_chunked;
    }
    List<SampleChunk<T>> chunks;
    for (uint32_t index = 0; index < m_frameCount; ++index) {
        T sample = SampleAt(index);
        if (!chunks.empty() && chunks.back().value == sample) {
            ++chunks.back().count;
        } else if (!chunks.push_back({.start = index, .count = 1, .value = std::move(sample)})) {
            return false;
        }
    }
    // Plain values are chunked only if that saves space. Ten floats take 40 bytes: 3 chunks of 12
    // make 36 and are kept, 4 make 48 and are not. Other types skip this test, as WriteSamples
    // knows them only as chunks.
    if (PlainValue<T> && chunks.size() * (kChunkHeadSize + sizeof(T)) >= m_frameCount * sizeof(T)) {
        return false;
    }

    // SampleAt read from the old storage up to here, so it may be dropped only now; every earlier
    // return leaves the controller as it was.
    m_chunks = std::move(chunks);
    m_recordCount = static_cast<uint32_t>(m_chunks.size());
    m_chunked = true;
    m_samples.clear();
    m_fileRecords = {};
    m_file = nullptr;
    return true;
}

template <class T>
bool SampleController<T>::Load(Deserializer& in) {
    uint32_t size = 0;
    // Cleared first, so that a load that fails leaves a controller without frames.
    m_frameCount = 0;
    if (!in.Read("StartFrame", m_startFrame) || !in.Read("Size", size)) {
        return false;
    }
    // A size of 0x80000003 means three chunks, a plain 3 means three single samples.
    m_chunked = (size & kChunkedBit) != 0;
    m_recordCount = size & ~kChunkedBit;
    return LoadSamples(in) && CountFrames();
}

template <class T>
bool SampleController<T>::LoadSamples(Deserializer& in) {
    if constexpr (PlainValue<T>) {
        const auto bytes = in.ReadBytes("Samples");
        if (!bytes) {
            return false;
        }
        // The records are a view into the deserializer's bytes, so both members are set together
        // here and dropped together in Compress.
        m_file = &in;
        m_fileRecords = *bytes;
        m_fileStride = FindStride<T>(bytes->size(), m_recordCount, m_chunked);
        return m_fileStride != 0;
    } else {
        // Bare values become chunks of one frame, so this form is chunked whatever "Size" says.
        // Elements beyond that number are accepted but not played.
        m_chunked = true;
        m_chunks.clear();
        return in.ForEachNode("Samples", [&] { return LoadChunkElement(in, m_chunks); }) && !m_chunks.empty() &&
               m_chunks.size() >= m_recordCount;
    }
}

// False when the chunks are out of order, or when the last frame has no number.
template <class T>
bool SampleController<T>::CountFrames() {
    // With 64 bits the sum of the 32-bit counts cannot wrap before it is checked.
    uint64_t frames = m_chunked ? 0 : m_recordCount;
    uint32_t lastStart = 0;
    for (uint32_t index = 0; m_chunked && index < m_recordCount; ++index) {
        const SampleChunk<T> chunk = ChunkAt(index);
        // The binary search in FindSample relies on ascending starts.
        if (chunk.start < lastStart) {
            return false;
        }
        lastStart = chunk.start;
        frames += chunk.count;
    }
    // A start of 0xFFFFFFF0, for instance, leaves room for 15 frames.
    if (frames > UINT32_MAX - m_startFrame) {
        return false;
    }
    m_frameCount = static_cast<uint32_t>(frames);
    return true;
}

template <class T>
bool SampleController<T>::Serialize(Serializer& out) {
    // The result is not needed, since m_chunked tells which form came out.
    Compress();
    return out.WriteElement("Controller", NameHash("Sample"), [&] {
        const uint32_t size = m_chunked ? m_recordCount | kChunkedBit : m_recordCount;
        return out.Write("StartFrame", m_startFrame) && out.Write("Size", size) && WriteSamples(out);
    });
}

template <class T>
bool SampleController<T>::WriteSamples(Serializer& out) const {
    if constexpr (PlainValue<T>) {
        // Nothing is padded here: four bool chunks make 36 bytes, for which FindStride finds a
        // stride of 9.
        List<std::byte> bytes;
        for (uint32_t index = 0; index < m_recordCount; ++index) {
            if (m_chunked) {
                const SampleChunk<T> chunk = ChunkAt(index);
                Append(bytes, chunk.start);
                Append(bytes, chunk.count);
                Append(bytes, chunk.value);
            } else {
                Append(bytes, SampleAt(index));
            }
        }
        return out.Write("Samples", bytes);
    } else {
        return std::ranges::all_of(m_chunks, [&](const auto& chunk) { return WriteChunkElement(out, chunk); });
    }
}

template <class T>
void SampleController<T>::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"SampleController");
    tracer->EmitAllocation(sizeof(*this) + m_fileRecords.size());
    tracer->EmitListAllocation(m_samples);
    tracer->EmitListAllocation(m_chunks);
}

#define MORVIK_DEFINE(T) template class SampleController<T>;
MORVIK_FOR_EACH_ANIMATED_TYPE(MORVIK_DEFINE)

}
