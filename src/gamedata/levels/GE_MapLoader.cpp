/*
 * Turns the "object" elements of an XML map into a flat list of GE_MapItem, in the order in which
 * the document gives them. Only a type is compulsory: an element without one is reported and left
 * out, and the rest of the map still loads.
 */
#include "gamedata/levels/GE_MapLoader.h"

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"

std::vector<GE_MapItem> GE_MapLoader::loadMap(std::string_view mapPath) {
    std::vector<GE_MapItem> items;
    const std::optional<XmlElement> document = Resources::xml(mapPath);
    if (!document) {
        logError("failed to find level: {}", mapPath);
        return items;
    }
    for (const XmlElement* node : document->all("object")) {
        const auto type = node->attribute("type");
        if (!type) {
            logError("bad node in level data (@type field no found), skipping --");
            continue;
        }
        // An attribute that is missing or can't be read as a number gives 0, without a message.
        const auto number = [&](std::string_view name) { return parseFloat(node->attribute(name, "")).value_or(0.0f); };
        GE_MapItem& item = items.emplace_back(GE_MapItem{.objName = std::string(*type),
                                                         .groupName = std::string(node->attribute("group", "")),
                                                         .x = number("x"),
                                                         .y = number("y"),
                                                         .r = number("r"),
                                                         .s = number("s")});
        // Children without a name are passed over. If a name comes twice, the first value stays,
        // since emplace doesn't overwrite.
        for (const XmlElement& property : node->children)
            if (const auto name = property.attribute("name"))
                item.properties.emplace(*name, property.attribute("val", ""));
    }
    return items;
}
