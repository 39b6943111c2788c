#pragma once

// A layout file adjusts a loaded scene without a new export. It mirrors the tree, child for child:
//
//     <layout><Timeline name="Root"><Sprite name="Logo" halign="center" valign="bottom" highlight="FF8000"/>...

#include "content/AssetFile.h"
#include "content/XmlDocument.h"

namespace morvik::tilano {

class Node;
class Timeline;

// Main.tlnlayout for Main.tln: beside it, or in the folder that the setting "LayoutFileLocation" names.
String GetLayoutPath(const String& timelinePath);

// Looks for the layout as a file, then as an asset, then for both in lower case. Most scenes have none.
bool LoadLayout(const AssetManagerObject& assetManager, const String& timelinePath, Timeline* timeline);

// Applies the element and its descendants. At the first that does not match its node in name and type it stops with
// false, and what was changed stays.
bool ValidateAndLoad(Node* node, XmlElement element);

}
