/*
 * Lists the players by raw pointer and tells them when rendering is delayed; the calls go through
 * owning copies, so a listener may release its player meanwhile.
 */
#include "highlight/player/ZarvoPlayerList.h"

#include "highlight/player/ZarvoPlayer.h"

namespace morvik::zarvo {

ZarvoPlayerList& ZarvoPlayerList::Instance() {
    static ZarvoPlayerList& PlayerList = *new ZarvoPlayerList;
    return PlayerList;
}

std::vector<std::shared_ptr<ZarvoPlayer>> ZarvoPlayerList::GetPlayers() const {
    std::vector<std::shared_ptr<ZarvoPlayer>> players;
    for (ZarvoPlayer* player : m_players) {
        if (std::shared_ptr<ZarvoPlayer> held = player->weak_from_this().lock()) {
            players.push_back(std::move(held));
        }
    }
    return players;
}

void ZarvoPlayerList::DelayRendering(bool delay) {
    // Set first, so that whoever asks during the calls gets the new value.
    m_delayed = delay;
    for (const std::shared_ptr<ZarvoPlayer>& player : GetPlayers()) {
        player->OnPlaybackDelayed(delay);
    }
}

}
