/*
 * Reads a player's games from stored text, adds play time and missing games to them, and builds
 * the request that saves them, finding entries by name.
 */
#include "service/social/DataGames.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "service/backend/CorvellPlusSystemOptions.h"

DataGames::DataGames(std::string_view metadata) {
    try {
        if (auto record = readRecord<DataGames>(metadata)) *this = std::move(*record);
    } catch (const std::exception& error) {
        logWarning("[Nakama]-a player's games can't be read: {}", error.what());
    }
}

// It never adds an entry, so this game must have been listed before, for instance through
// CheckNewInstalledGames.
bool DataGames::AddTimePlayed(int seconds) {
    const auto own = std::ranges::find(games, CorvellPlusSystemOptions::Instance().GameName(), &Game::game_name);
    if (own == games.end()) return false;
    own->time_played += seconds;
    return true;
}

bool DataGames::CheckNewInstalledGames(const std::vector<std::string>& installedGames) {
    const size_t before = games.size();
    for (const std::string& id : installedGames) {
        const std::string name = id == "vandrel" ? "cvplus" : id;  // the service's own app has two names
        // Each search sees what was just added, so "vandrel" followed by "cvplus" gives a single
        // entry.
        if (std::ranges::find(games, name, &Game::game_name) == games.end()) games.push_back({.game_name = name});
    }
    return games.size() > before;
}

CorvellPlus::UserMetadata DataGames::ToRequest(const std::string& userId) const {
    CorvellPlus::UserMetadata request{
        .UserId = userId, .Games = std::vector<CorvellPlus::GameMetadata>(), .CorvellPlus = true};
    for (const Game& game : games)
        request.Games->push_back({.GameName = game.game_name, .TimePlayed = static_cast<float>(game.time_played)});
    return request;
}
