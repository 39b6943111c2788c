#pragma once

#include "android/log.h"
#include "platform/LogSink.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace morvik::test {

// Collects what any thread writes to the platform's log, of every priority, for as long as it lives.
class LogCapture {
public:
    struct Message {
        int priority;
        std::string tag;
        std::string text;
    };

    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<Message> Messages() const;

    // The texts of the messages of at least that priority, one after the other.
    std::string Text(int lowestPriority = ANDROID_LOG_VERBOSE) const;

    bool Contains(std::string_view text) const { return Text().find(text) != std::string::npos; }

private:
    struct Collected;

    std::shared_ptr<Collected> m_collected;  // shared with the sink, which a thread may still be inside at our end
    platform::LogSink m_earlierSink;
};

}
