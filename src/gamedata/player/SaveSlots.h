// Beginning, continuing and deleting games.
#pragma once

class SaveSlots {
public:
    struct SlotSummary {
        bool hasData;
        int heroCoins, gems, campaignStars, endlessStars, heroes;
    };
    static SlotSummary summariseSlot(int slot);
    static bool hasAnyGame();
    static void chooseSlot(int slot);   // loads its game, or begins a new one
    static void deleteSlot(int slot);   // leaves it chosen, and empty
    static void deleteOutdatedSlots();  // whose version the game can no longer read
    static void loadSlot();             // the current one's progress, in place of what is in memory
    static void clearListsAndDictionaries();
};
