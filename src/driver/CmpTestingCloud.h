// Tries out a platform's cloud by hand: puts values into the copy, sends it, and keeps a list of what it did.
#pragma once

#include <fmt/format.h>

#include "engine/scene/Component.h"
#include "gamedata/player/TRV_Cloud.h"
#include "platform/TRV_ScoresAndAchievements.h"

// The four typed setters all end in set(), which changes the value, saves at once and notes the
// call. They differ only in the type's name and in how the value is turned into text.
class CmpTestingCloud : public Component {
public:
    void TestLoad() { TRV_Cloud::Load(nullptr); }
    void TestNewLoad() { TRV_Cloud::NewLoad(); }
    void TestSave() { TRV_Cloud::Save(); }
    void TestLogin() { TRV_ScoresAndAchievements::Initialize(); }

    void TemplateSetBool(std::string_view key, bool value) { set(key, value, "bool", value ? "True" : "False"); }
    void TemplateSetInt(std::string_view key, int value) { set(key, value, "int", fmt::to_string(value)); }
    void TemplateSetFloat(std::string_view key, float value) { set(key, value, "float", fmt::to_string(value)); }
    void TemplateSetString(std::string_view key, const std::string& value) { set(key, value, "string", value); }

    // Puts the new message in front; the first one goes in without a line break, so the list never
    // ends in an empty line.
    void PrintMessage(const std::string& message) { buffer = buffer.empty() ? message : message + "\n" + buffer; }

    std::string buffer;  // the newest line first

    void onEnable() override { TestLogin(); }

private:
    // Every change is saved on its own, not gathered. Setting the int "gold" to 5 adds the line
    // TRV_Cloud.Set<int>("gold", 5); to the buffer.
    template <CloudValue Value>
    void set(std::string_view key, const Value& value, std::string_view type, std::string_view text) {
        TRV_Cloud::Set(key, value);
        TRV_Cloud::Save();
        PrintMessage(fmt::format("TRV_Cloud.Set<{}>(\"{}\", {});", type, key, text));
    }
};
