#pragma once

#include <list>
#include <memory>
#include <vector>

namespace morvik::zarvo {

class ZarvoPlayer;

// The players of the process, which it does not keep alive. Under the host lock.
class ZarvoPlayerList {
public:
    static ZarvoPlayerList& Instance();

    void Add(ZarvoPlayer* player) { m_players.push_back(player); }
    void Remove(ZarvoPlayer* player) { m_players.remove(player); }

    // In the order they came, without those whose destructor has begun.
    std::vector<std::shared_ptr<ZarvoPlayer>> GetPlayers() const;

    // Tells every player whether an export has the host.
    void DelayRendering(bool delay);
    bool IsRenderingDelayed() const { return m_delayed; }

private:
    std::list<ZarvoPlayer*> m_players;
    bool m_delayed = false;
};

}
