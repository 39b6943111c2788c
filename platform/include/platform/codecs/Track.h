#pragma once

#include "platform/Export.h"

#include <atomic>
#include <memory>
#include <mutex>

namespace morvik::platform {

class StreamDecoder;

// The pictures or the sound of a clip. Each track reads the file by itself, so neither waits for the other.
// Times are in seconds from the clip's first picture, or from its first sample if it has no pictures.
// Any thread may use it; only reading and starting wait for one another.
class MORVIK_PLATFORM_API Track {
public:
    enum class Status { Ready, Active, Done, Failed };

    virtual ~Track();

    // Active from each start up to the read that finds nothing more.
    Status GetStatus() const { return m_isClosed ? Status::Done : m_status.load(); }
    // Measured by the first call where the file does not tell, which may take reading all of it.
    double Duration() const;

    // Gives back the decoder's memory and threads, until the next start.
    virtual void Rest();
    // Ends the track for good, and cuts short a read that is under way.
    void Close();

protected:
    explicit Track(std::unique_ptr<StreamDecoder> decoder);

    bool IsClosed() const { return m_isClosed; }
    void End();

    std::mutex m_mutex;
    const std::unique_ptr<StreamDecoder> m_decoder;
    std::atomic<Status> m_status = Status::Ready;

private:
    std::atomic<bool> m_isClosed = false;
};

}
