/*
 * Forwards the view's frame calls to the player, which is held until each call returns; once it is
 * gone, PreRender answers false.
 */
#include "highlight/player/Trampoline.h"

#include "highlight/player/ZarvoPlayer.h"

#include "core/diagnostics/Trace.h"

namespace morvik::zarvo {

bool Trampoline::PreRender() {
    const std::shared_ptr<ZarvoPlayer> player = m_player.lock();
    return player && player->PreRender();
}

void Trampoline::Process() {
    if (const std::shared_ptr<ZarvoPlayer> player = m_player.lock()) {
        player->Process();
    } else {
        Debug::Trace(TraceLevel::Debug, "Trampoline::Process() - NULL\n");
    }
}

}
