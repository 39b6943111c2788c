/*
 * Puts in a log sink that appends to a shared list under a mutex, and puts the earlier sink back
 * at the end. Captures that overlap must therefore end in the reverse order of their start.
 */
#include "testing/LogCapture.h"

#include <mutex>

namespace morvik::test {

struct LogCapture::Collected {
    std::mutex mutex;
    std::vector<Message> messages;
};

LogCapture::LogCapture() : m_collected(std::make_shared<Collected>()) {
    m_earlierSink =
        platform::SetLogSink([collected = m_collected](int priority, std::string_view tag, std::string_view text) {
            std::lock_guard lock(collected->mutex);
            collected->messages.push_back({priority, std::string(tag), std::string(text)});
        });
}

LogCapture::~LogCapture() {
    platform::SetLogSink(m_earlierSink);
}

std::vector<LogCapture::Message> LogCapture::Messages() const {
    std::lock_guard lock(m_collected->mutex);
    return m_collected->messages;
}

std::string LogCapture::Text(int lowestPriority) const {
    std::string text;
    // Messages returns a copy, so the mutex is free again while the texts are joined.
    for (const Message& message : Messages()) {
        if (message.priority >= lowestPriority) {
            text += message.text;
        }
    }
    return text;
}

}
