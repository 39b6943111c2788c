#pragma once

// What a text hands to its shader policy when the material system is switched off.

namespace morvik::tilano {

class Text;
struct TextRenderObject;

// For each layout: makes the items anew, with the shadow that the text has now.
void BuildRenderItems(const Text& text, TextRenderObject& object);

// For each draw: an atlas may have got its texture since.
void RefreshRenderItemTextures(const Text& text, TextRenderObject& object);

}
