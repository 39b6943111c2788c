/*
 * Keeps traces in a list that LogContent appends to and the queries read, under m_linesMutex. An
 * append also wakes WaitFor, so a test can wait for a trace that another thread writes.
 */
#include "testing/CapturedTraces.h"

#include "core/threads/Timeout.h"

#include <algorithm>

namespace morvik::test {

CapturedTraces::CapturedTraces() {
    Initialize(TraceLevel::Verbose);
    Subscribe();
}

CapturedTraces::~CapturedTraces() {
    Unsubscribe();
}

std::vector<std::string> CapturedTraces::Texts(TraceLevel::Enum minimumLevel) const {
    std::lock_guard lock(m_linesMutex);
    std::vector<std::string> texts;
    for (const auto& [level, text] : m_lines) {
        if (level >= minimumLevel) {
            texts.push_back(text);
        }
    }
    return texts;
}

size_t CapturedTraces::Count(std::string_view fragment) const {
    std::lock_guard lock(m_linesMutex);
    return Count_Locked(fragment);
}

// Matches that level exactly, unlike Texts, which also takes the levels above it.
bool CapturedTraces::Contains(TraceLevel::Enum level, std::string_view fragment) const {
    std::lock_guard lock(m_linesMutex);
    return std::ranges::any_of(m_lines, [&](const Line& line) { return line.level == level && line.Has(fragment); });
}

bool CapturedTraces::WaitFor(std::string_view fragment) const {
    constexpr uint32_t kPatienceMs = 30'000;
    std::unique_lock lock(m_linesMutex);
    // Looks at all the lines kept so far, so a trace from before the call counts too; Clear first
    // to wait for a new one.
    return WaitUntilReady(m_lineAdded, lock, kPatienceMs, [&] { return Count_Locked(fragment) > 0; });
}

void CapturedTraces::Clear() {
    std::lock_guard lock(m_linesMutex);
    m_lines.clear();
}

bool CapturedTraces::LogContent(TraceLevel::Enum level, const char* text) {
    std::lock_guard lock(m_linesMutex);
    m_lines.push_back({level, text});
    m_lineAdded.notify_all();
    return true;
}

// Takes no lock itself: its callers hold m_linesMutex, which is not recursive, so locking again
// here would hang.
size_t CapturedTraces::Count_Locked(std::string_view fragment) const {
    return static_cast<size_t>(std::ranges::count_if(m_lines, [&](const Line& line) { return line.Has(fragment); }));
}

}
