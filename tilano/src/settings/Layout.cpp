/*
 * Overlays alignment and highlight settings from an XML file on a node tree that already exists.
 * LoadLayout derives the file's path from the timeline's, reads the text from disk or, when no
 * such file exists, from the assets, and hands it to ApplyDocument, which checks the outer
 * elements and starts ValidateAndLoad at the single root. That function walks nodes and elements
 * in step, pairing them by position and checking each pair before it writes. Nodes written before
 * a mismatch keep their new values, so a false result can leave the tree partly updated.
 */
#include "settings/Layout.h"

#include "content/StreamReader.h"
#include "core/diagnostics/Trace.h"
#include "core/io/FileUtilities.h"
#include "core/io/Path.h"
#include "scene/timeline/Timeline.h"
#include "settings/PropertyManager.h"

namespace morvik::tilano {

namespace {

// `end` is the axis's word for its far side; the near side is what any unknown word means.
Alignment::Enum ParseAlignment(std::optional<std::string_view> word, std::string_view end) {
    // A missing attribute is an empty optional, which equals none of the words and so ends as
    // Start.
    if (word == "center") {
        return Alignment::Center;
    }
    if (word == end) {
        return Alignment::End;
    }
    return word == "stretch" ? Alignment::Stretch : Alignment::Start;
}

bool Matches(const Node& node, XmlElement element) {
    const auto name = element.Attribute("name");
    if (!name) {
        Debug::Trace(TraceLevel::Error, "Could not find name attribute for xml node %s\n", element.Name());
        return false;
    }
    if (*name != node.Name.Value().ToStdString()) {
        Debug::Trace(TraceLevel::Error, "Name %s in xml node does not match name %s of tilano node\n", *name,
                     node.Name.Value());
        return false;
    }
    if (!node.IsType(ClassFactory::Instance().GetRegisteredTypeByName(element.Name()))) {
        Debug::Trace(TraceLevel::Error, "Type mismatch for xml node named %s, type %s to tilano node\n", *name,
                     element.Name());
        return false;
    }
    return true;
}

void Apply(Node& node, XmlElement element) {
    // Assigned as a whole, so an element with neither attribute puts the node back to Start on
    // both axes.
    node.LayoutAlignment = Alignment{.x = ParseAlignment(element.Attribute("halign"), "right"),
                                     .y = ParseAlignment(element.Attribute("valign"), "bottom")};
    const String highlight = element.Attribute("highlight").value_or("");
    // Unlike the alignment, the highlight keeps its earlier value when the attribute is absent or
    // empty.
    if (auto* transformNode = tilano_cast<TransformNode>(&node); transformNode && !highlight.empty()) {
        transformNode->Highlight.Set(Color::FromHtmlString(highlight.View()));
    }
}

bool ApplyDocument(std::string_view document, Timeline& timeline) {
    XmlDocument xml;
    xml.Parse(document);
    const std::vector<XmlElement> topLevel = xml.Top().Children();
    if (topLevel.empty() || topLevel.front().Name() != "layout") {
        Debug::Trace(TraceLevel::Error, "LoadLayout: Invalid layout xml file.\n");
        return false;
    }
    const std::vector<XmlElement> roots = topLevel.front().Children();
    if (roots.size() != 1) {
        Debug::Trace(TraceLevel::Error, "LoadLayout: Missing or wrong number of root Timelines.\n");
        return false;
    }
    return ValidateAndLoad(&timeline, roots.front());
}

String AsAssetPath(const String& path) {
    // "//a/b" has its first other character at index 2 and becomes "a/b". For a path of slashes
    // alone the search gives npos, which the clamp turns into the size, leaving an empty string.
    return path.SubAfter(static_cast<int>(std::min(path.View().find_first_not_of(u'/'), path.size())));
}

}

String GetLayoutPath(const String& timelinePath) {
    Debug::Trace(TraceLevel::Debug, "In GetLayoutPath, strTilanoPath is '%s'.\n", timelinePath);
    Debug::Trace(TraceLevel::Debug, "In GetLayoutPath, PropertyManager::LAYOUT_FILE_LOCATION is '%s'.\n",
                 PropertyManager::LAYOUT_FILE_LOCATION);
    const String folder = PropertyManager::GetPropertyManager()->GetProperty(PropertyManager::LAYOUT_FILE_LOCATION,
                                                                             GetFilePath(timelinePath));
    Debug::Trace(TraceLevel::Debug, "In GetLayoutPath, strPath is '%s'.\n", folder);
    return ConcatenatePaths(folder, GetFileNameLessExtension(timelinePath) + u".tlnlayout");
}

bool LoadLayout(const AssetManagerObject& assetManager, const String& timelinePath, Timeline* timeline) {
    if (!timeline) {
        return false;
    }
    const String path = GetLayoutPath(timelinePath);
    StreamReader reader;
    // A file that exists but cannot be read ends the load; the assets are tried only when there is
    // no file.
    if (FileExists(path)) {
        if (!reader.ReadFile(path)) {
            Debug::Trace(TraceLevel::Error, "LoadLayout: Failed to read buffer for file %s\n", path);
            return false;
        }
    } else if (!assetManager || !reader.ReadAsset(assetManager, AsAssetPath(path))) {
        Debug::Trace(TraceLevel::Debug, "LoadLayout: Failed to open XML file %s\n", path);
        const String layoutName = GetFileName(path);
        // Retries once with the timeline's file name in lower case and its folder unchanged: after
        // "Main.tlnlayout" comes "main.tlnlayout". That name equals its own lower-case form, so
        // the recursion stops there.
        return layoutName != layoutName.ToLower() &&
               LoadLayout(assetManager, GetFilePath(timelinePath) + GetFileName(timelinePath).ToLower(), timeline);
    }
    return ApplyDocument(reader.GetText(), *timeline);
}

bool ValidateAndLoad(Node* node, XmlElement element) {
    if (!node || !element || !Matches(*node, element)) {
        return false;
    }
    Apply(*node, element);
    const List<Ref<Node>>& children = node->GetChildren();
    const std::vector<XmlElement> childElements = element.Children();
    // Surplus on either side is ignored: with three children and two elements, the third child is
    // neither checked nor changed.
    for (size_t index = 0; index < std::min(children.size(), childElements.size()); ++index) {
        if (!ValidateAndLoad(children[index], childElements[index])) {
            return false;
        }
    }
    return true;
}

}
