// The player's progress, in three save slots on top of the device's preferences.
//
// A value of slot 1 named "heroCoins" lies under the key "1heroCoins"; global values lie under their own names. Each
// slot keeps a list of the names written in it, so that it can be deleted and copied as a whole.
#pragma once

#include <string>
#include <string_view>
#include <vector>

enum class Difficulty { Easy, Normal, Hardcore };

class RVLocalStorage {
public:
    static constexpr int slotCount = 3;
    static constexpr int noSlot = -1;
    static constexpr std::string_view difficultyKey = "difficulty";

    enum class eTypeData { Int, String, Float, Bool, Unknown };  // of a stored value; nothing is ever stored as Bool

    static void setSaveSlot(int slot) { _saveSlot = slot; }
    static int getCurrentSaveSlot() { return _saveSlot; }

    // values of the current slot; without one, writes are dropped and reads give the default, each with an error
    static void setInt(std::string_view key, int value);
    static void setFloat(std::string_view key, float value);
    static void setString(std::string_view key, std::string_view value);
    static int getInt(std::string_view key, int defaultValue = 0);
    static float getFloat(std::string_view key);
    static std::string getString(std::string_view key);

    // values of the whole game
    static void setGlobalInt(std::string_view key, int value);
    static void setGlobalFloat(std::string_view key, float value);
    static void setGlobalString(std::string_view key, std::string_view value);
    static int getGlobalInt(std::string_view key, int defaultValue = 0);
    static float getGlobalFloat(std::string_view key, float defaultValue = 0.0f);
    static std::string getGlobalString(std::string_view key, std::string_view defaultValue = "");

    static void deleteCurrentSlot();
    static void deleteAll();  // global values too
    static void saveAll();    // to the device's storage, now

    static void SetDifficulty(Difficulty difficulty);
    static Difficulty getDifficulty() {
        return Difficulty::Hardcore;
    }  // the game is played one way, whatever is stored

    // for the copy in the cloud
    static std::string slotKey(int slot, std::string_view name);  // of the device
    static eTypeData FindLocalType(std::string_view deviceKey);
    static std::vector<std::string> listedKeys(int slot);  // names written in the slot, in order of first write
    static void setListedKeys(int slot, const std::vector<std::string>& names);

    static void reset();  // for tests: as at the start of the program

private:
    static bool hasSlot();
    static void addKeyEntry(std::string_view key);

    inline static int _saveSlot = noSlot;
};

// The current slot for as long as this lives; then again the one before.
class SaveSlotScope {
public:
    explicit SaveSlotScope(int slot) : before(RVLocalStorage::getCurrentSaveSlot()) {
        RVLocalStorage::setSaveSlot(slot);
    }
    ~SaveSlotScope() { RVLocalStorage::setSaveSlot(before); }
    SaveSlotScope(const SaveSlotScope&) = delete;
    SaveSlotScope& operator=(const SaveSlotScope&) = delete;

private:
    int before;
};

std::vector<std::string> splitText(std::string_view text, char separator);  // an empty text has no pieces
std::string joinTexts(const std::vector<std::string>& pieces, char separator);
