// How long a player has played each of the maker's games; the social server keeps it with his account.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "service/social/Payloads.h"

class DataGames {
public:
    struct Game {
        std::string game_name;
        int time_played = 0;  // seconds
        void fields(auto& f) {
            f("game_name", game_name);
            f("time_played", time_played);
        }
    };

    DataGames() = default;
    explicit DataGames(std::string_view metadata);  // empty if it holds no games

    bool AddTimePlayed(int seconds);  // to this game; false if it has no entry
    bool CheckNewInstalledGames(const std::vector<std::string>& installedGames);  // true: there was a new one
    std::vector<Game>& GetInstalledGames() { return games; }
    const std::vector<Game>& GetInstalledGames() const { return games; }
    CorvellPlus::UserMetadata ToRequest(const std::string& userId) const;

    void fields(auto& f) { f("games", games); }

private:
    std::vector<Game> games;
};
