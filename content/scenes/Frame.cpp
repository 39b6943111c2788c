/*
 * Draws a border as up to four plain panels along the edges of the screen.
 */
#include "content/scenes/Frame.h"

#include "content/scenes/Nodes.h"

namespace morvik::content {

Vector2 Frame::Window() const {
    return kScreen - width * 2;
}

void Frame::AddTo(tilano::Timeline& parent, bool antiAliased) const {
    // A bar's middle lies half its width inside the edge: with 40 at the sides it is 940 from the
    // centre, and the bar covers 920 to 960.
    const Vector2 reach = (kScreen - width) / 2;
    for (const float side : {-1.0f, 1.0f}) {
        if (width.y > 0) {
            AddPanel(parent, kMiddle + Vector2{0, side * reach.y}, {kScreen.x, width.y}, color).AntiAliased =
                antiAliased;
        }
        if (width.x > 0) {
            AddPanel(parent, kMiddle + Vector2{side * reach.x, 0}, {width.x, kScreen.y}, color).AntiAliased =
                antiAliased;
        }
    }
}

}
