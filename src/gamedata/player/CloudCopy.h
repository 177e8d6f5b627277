// The player's three games in the cloud. They go there and come back as a whole; nothing is merged.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class CloudCopy {
public:
    static void rememberInstallDate();  // at each start; the first one counts, and travels with the copy

    static bool SaveToCloud(std::string_view cloudSaveId);  // false: the cloud still has the old copy, if any

    // Replaces all three games, or, if the copy is unusable, changes nothing. The call comes either way.
    static bool LoadFromCloud(const std::function<void()>& onDone = {});

    // A slot's list of names, completed with those that the device holds a value for.
    static std::vector<std::string> FindLostKeys(int slot, const std::vector<std::string>& storedKeys);
    static std::vector<std::string> GetAllKeys();  // of all slots, as the device has them

    static std::vector<std::string> GetAllWeaponNames();  // of the heroes, as players read them
};
