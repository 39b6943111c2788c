#pragma once

#include <span>
#include <utility>

namespace morvik::zarvo {

// `draw(count)` gives a number below the count. Unlike std::shuffle, it is fixed which draws give which order.
template <class Element, class Draw>
void Shuffle(std::span<Element> elements, Draw draw) {
    for (size_t index = 1; index < elements.size(); ++index) {
        std::swap(elements[index], elements[draw(index + 1)]);
    }
}

}
