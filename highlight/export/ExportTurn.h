#pragma once

#include "core/threads/Event.h"

#include <memory>

namespace morvik::zarvo {

// While it lives, the host belongs to one export: the players on screen stand aside, and frames come only by steps.
// A step moves every view of the host on, so exports take turns.
class ExportTurn {
public:
    // Waits until no other export runs. Null as soon as `cancelled` is signalled. Not under the host lock.
    static std::unique_ptr<ExportTurn> Take(Event& cancelled);
    // Such a thread would wait for itself.
    static bool IsHeldByCurrentThread();

    // On the thread that took it.
    ~ExportTurn();
    ExportTurn(const ExportTurn&) = delete;
    ExportTurn& operator=(const ExportTurn&) = delete;

private:
    ExportTurn();

    const bool m_hostWasPaused;
};

}
