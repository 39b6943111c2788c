#pragma once

#include "core/memory/Referenced.h"

#include <memory>

namespace morvik::zarvo {

class ZarvoPlayer;

// Lets a view call its player each frame without keeping the player alive.
class Trampoline : public Referenced {
public:
    explicit Trampoline(std::weak_ptr<ZarvoPlayer> player) : m_player(std::move(player)) {}

    bool PreRender();
    void Process();

private:
    const std::weak_ptr<ZarvoPlayer> m_player;
};

}
