/*
 * Reads mission documents into waves with their events, or into endless paths with their units.
 * Both loaders go through readMission, take the values for the whole mission from its first
 * "mission" element into the loader's own members, and then build the list they return. The
 * helpers work downwards, from wave to event to payload or from path to unit, and fetch compulsory
 * attributes through the three public getters. A bad attribute is logged and becomes 0 or empty,
 * so one mistake doesn't stop the reading.
 */
#include "gamedata/missions/GE_MissionLoader.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

using Loader = GE_MissionLoader;

// Compared letter by letter: "true" or "1" counts as no.
constexpr std::string_view yes = "TRUE";

// What all three kinds of attributes share; none after a message.
std::optional<std::string_view> required(const XmlElement& node, std::string_view name, std::string_view reader) {
    // Only a missing attribute is reported here. One that is there but empty passes, and then
    // fails as a number but not as a string.
    const auto text = node.attribute(name);
    if (!text) logError("{} > could not find attribute: {} on {}", reader, name, node.name);
    return text;
}

// Gets the text only for its message; the parsing is done by the caller, whose optional also
// decides the type. So "abc" for a whole number is logged with its line and gives 0.
template <class Number>
Number numberOr0(const XmlElement& node, std::string_view name, std::string_view text, std::optional<Number> number) {
    if (!number) logError("line {}: {} of {} is \"{}\", which is no number", node.line, name, node.name, text);
    return number.value_or(Number());
}

void readScripted(const XmlElement& node, GE_WaveEvent& event) {
    event.initialDelay = Loader::getFloatAttribute(node, "initialDelay");
    event.duration = Loader::getFloatAttribute(node, "duration");
    // Optional, unlike the two above: without it the events that follow don't wait, and nothing is
    // logged.
    event.waitBeforeProceed = node.attribute("waitBeforeProceed", "") == yes;
}

void readSpawn(const XmlElement& node, GE_WaveEvent& event) {
    event.path = Loader::getIntAttribute(node, "path");
    event.unitCount = Loader::getIntAttribute(node, "unitCount");
    event.initialDelay = Loader::getFloatAttribute(node, "initialDelay");
    event.emitEvery = Loader::getFloatAttribute(node, "emitEvery");
    event.cluster = Loader::getIntAttribute(node, "cluster");
    event.clusterGap = Loader::getFloatAttribute(node, "clusterGap");
    event.unitSpawnGroup = Loader::getIntAttribute(node, "spawnGroup");
    event.mood = {.towerAggression = Loader::getFloatAttribute(node, "tAgg"),
                  .heroAggression = Loader::getFloatAttribute(node, "hAgg"),
                  .temper = Loader::getFloatAttribute(node, "temper")};
    // Comes last, when the event has all its values from the document.
    event.initSpawn();
}

// Puts the part after the colon into the member that belongs to the event's kind, then reads the
// attributes which that kind needs. eventType must be set before.
void readPayload(const XmlElement& node, const std::string& value, GE_WaveEvent& event) {
    using enum GE_WaveEvent::ENUM_EventType;
    switch (event.eventType) {
        case spawn: event.unitType = value; return readSpawn(node, event);
        case msg: event.eventMSG = value; return readScripted(node, event);
        case engineEvent: event.engineEvent = value; return readScripted(node, event);
        case customDeploy: event.customDeploy = value; return readScripted(node, event);
        case waitCondition:
            event.waitCondition = value;
            // A condition holds up the events behind it, whatever the document says.
            event.waitBeforeProceed = true;
            event.lesson = node.attribute("lesson", "");
            // Here the duration is how long the lesson is shown at a time. Without a lesson it
            // isn't asked for, so its absence causes no message.
            if (!event.lesson.empty()) event.duration = Loader::getFloatAttribute(node, "duration");
            return;
        case clearMessages: return;
        case BruntModeSetter:
            event.BruntEnableDisable = value == yes;
            // The profile is asked for only when the mode is switched on; a node that switches it
            // off needs none.
            if (value == yes) event.BruntSpawnerProfile = Loader::getStringAttribute(node, "BruntSpawnerProfile");
    }
}

// Its type reads "kind:value"; the value may hold further colons.
std::optional<GE_WaveEvent> readEvent(const XmlElement& node) {
    const std::string type = Loader::getStringAttribute(node, "type");
    // Splits at the first colon, so "msg:Wait: more to come" is of kind "msg" with the value
    // "Wait: more to come". The colon is needed even by a kind that ignores its value, such as
    // "clearMessages:"; without it the event is dropped.
    const size_t colon = type.find(':');
    if (colon == std::string::npos) return std::nullopt;
    const std::string kind = type.substr(0, colon);
    const auto eventType = valueNamed<GE_WaveEvent::ENUM_EventType>(kind);
    if (!eventType) {
        logError("> problem parsing mission data - unknown event type {}", kind);
        return std::nullopt;
    }
    GE_WaveEvent event;
    event.eventType = *eventType;
    readPayload(node, type.substr(colon + 1), event);
    return event;
}

GE_MissionWave readWave(const XmlElement& node, int number) {
    GE_MissionWave wave;
    wave.initialDelay = Loader::getFloatAttribute(node, "initialDelay");
    wave.leadOut = Loader::getFloatAttribute(node, "leadOut");
    wave.tag = Loader::getStringAttribute(node, "tag");
    wave.waveNum = number;
    // Events keep the order of the document, which matters when one of them holds up the rest. A
    // child that gives no event is left out, and the wave goes on without it.
    for (const XmlElement& child : node.children)
        if (auto event = readEvent(child)) wave.addEvent(std::move(*event));
    return wave;
}

// All attributes are compulsory. One that is missing leaves 0 in the unit and not the default from
// its declaration, so a unit without a cost gets 0 instead of 1.
GE_EndlessUnit readUnit(const XmlElement& node) {
    GE_EndlessUnit unit;
    unit.unitName = Loader::getStringAttribute(node, "type");
    unit.cost = Loader::getIntAttribute(node, "cost");
    unit.minWave = Loader::getIntAttribute(node, "minWave");
    unit.maxPerWave = Loader::getFloatAttribute(node, "maxPerWave");
    unit.maxPerWaveInc = Loader::getFloatAttribute(node, "maxPerWaveInc");
    unit.waveMod = Loader::getIntAttribute(node, "waveMod");
    unit.waveModOffset = Loader::getIntAttribute(node, "waveModOffset");
    unit.cluster = Loader::getIntAttribute(node, "cluster");
    unit.clusterGap = Loader::getFloatAttribute(node, "clusterGap");
    unit.clusterInc = Loader::getFloatAttribute(node, "clusterInc");
    unit.spawnEvery = Loader::getFloatAttribute(node, "spawnEvery");
    return unit;
}

GE_EndlessPath readPath(const XmlElement& node) {
    GE_EndlessPath path;
    path.pathID = Loader::getIntAttribute(node, "pathID");
    path.baseBudget = Loader::getIntAttribute(node, "baseBudget");
    path.budgetIncrement = Loader::getIntAttribute(node, "budgetIncrement");
    path.budgetExponent = Loader::getFloatAttribute(node, "budgetExponent");
    path.maxUnitCost = Loader::getIntAttribute(node, "maxUnitCost");
    path.maxUnitCostInc = Loader::getIntAttribute(node, "maxUnitCostInc");
    path.pathTag = Loader::getStringAttribute(node, "tag");
    // Each child counts as a unit, whatever its element is called. Only the name is stored here:
    // the template and strengths stay null until GE_EndlessPath::init is called.
    for (const XmlElement& child : node.children) path.endlessUnits.push_back(readUnit(child));
    return path;
}

// The document of a mission; none, with a message, if it is missing or has no element that says how it begins.
std::optional<XmlElement> readMission(std::string_view missionPath) {
    auto document = Resources::xml(missionPath);
    if (!document)
        logError("failed to find level: {}", missionPath);
    else if (document->all("mission").empty())
        logError("{}: expected <mission>", missionPath);
    else
        return document;
    return std::nullopt;
}

}  // namespace

std::vector<GE_MissionWave> GE_MissionLoader::loadMission(std::string_view missionPath) {
    std::vector<GE_MissionWave> waves;
    const std::optional<XmlElement> document = readMission(missionPath);
    if (!document) return waves;
    // Set before the waves are checked, so it changes even if the mission is then refused. If the
    // document can't be read, the value of the mission loaded before stays.
    startingCash = getIntAttribute(*document->all("mission").front(), "startingCash");
    for (const XmlElement* node : document->all("wave"))
        waves.push_back(readWave(*node, static_cast<int>(waves.size()) + 1));
    // This is also true of an empty list, so a document without waves ends here as well. Clearing
    // the list gives the caller one sign for each failure: no waves.
    if (std::ranges::all_of(waves, &GE_MissionWave::allEnemiesKilled)) {
        logError("{}: nothing happens in this mission", missionPath);
        waves.clear();
    }
    return waves;
}

std::vector<GE_EndlessPath> GE_MissionLoader::loadEndlessMission(std::string_view missionPath) {
    logInfo("loadEndlessMission > missionPath: {}", missionPath);
    std::vector<GE_EndlessPath> paths;
    const std::optional<XmlElement> document = readMission(missionPath);
    if (!document) return paths;
    const XmlElement& mission = *document->all("mission").front();
    startingCash = getIntAttribute(mission, "startingCash");
    maxEndlessWaveDuration = getFloatAttribute(mission, "maxWaveDuration");
    maxEndlessWaveDurationInc = getFloatAttribute(mission, "maxWaveDurationInc");
    // The paths come back without their enemy kinds looked up; whoever uses them has to call init
    // on each first.
    for (const XmlElement* node : document->all("path")) paths.push_back(readPath(*node));
    if (paths.empty()) logError("{}: nobody comes in this mission", missionPath);
    return paths;
}

int GE_MissionLoader::getIntAttribute(const XmlElement& node, std::string_view name) {
    const auto text = required(node, name, "getIntAttribute");
    // A missing attribute has been reported by then, so it skips numberOr0 and isn't logged a
    // second time.
    return text ? numberOr0(node, name, *text, parseInt(*text)) : 0;
}

float GE_MissionLoader::getFloatAttribute(const XmlElement& node, std::string_view name) {
    const auto text = required(node, name, "getFloatAttribute");
    return text ? numberOr0(node, name, *text, parseFloat(*text)) : 0.0f;
}

std::string GE_MissionLoader::getStringAttribute(const XmlElement& node, std::string_view name) {
    return std::string(required(node, name, "getStringAttribute").value_or(""));
}
