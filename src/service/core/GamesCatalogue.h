// The maker's games, and how often the player has played this one.
#pragma once
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "service/backend/StoredKeys.h"

// A game that the service's quiz asks about, with what its store pages look like.
struct ShownGame {
    struct Scene {
        std::string name, subtitle, picture, storeLink;
    };
    std::string title, picture;  // texts are terms or texts, pictures are sprites
    std::vector<Scene> scenes;
};

class GamesCatalogue {
public:
    static constexpr std::string_view PREF_PLAYED_GAMES = storedKeys.playedGames;

    static int GetPlayedGames();  // missions, won or lost
    static void SetPlayedGames(int count);
    static int AddPlayedGames();  // returns how many there are now

    using Games = std::map<std::string, std::string, std::less<>>;  // names by id; the service's own app has none
    static const Games& GetAvailableGames();                        // content/data/serviceGames.xml
    static const std::vector<ShownGame>& GetShownGames();           // those with a title

    // for hosts
    static bool IsGameInCVPlus(std::string_view a_gameId);
    static std::string GetGameNameFromId(std::string_view a_gameId);  // an unknown id stands for itself

    static std::set<std::string> gamesOnThisDevice();  // their ids
    static bool IsAppInstalled(std::string_view packageName);
    static void WriteInstalled(std::string_view packageName);  // for the maker's other games on this device
};
