#include "service/core/GamesCatalogue.h"

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/storage/Preferences.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/corvellPlusSystem.h"

int GamesCatalogue::GetPlayedGames() {
    if (!Preferences::has(PREF_PLAYED_GAMES)) SetPlayedGames(0);
    return parseInt(Preferences::getText(PREF_PLAYED_GAMES)).value_or(0);
}

void GamesCatalogue::SetPlayedGames(int count) {
    const std::string text = std::to_string(count);
    FirebaseAnalyticsManager::Instance().SetUserProperty(PREF_PLAYED_GAMES, text);
    Preferences::setText(PREF_PLAYED_GAMES, text);
    Preferences::flush();
}

int GamesCatalogue::AddPlayedGames() {
    const int count = GetPlayedGames() + 1;
    SetPlayedGames(count);
    return count;
}

const GamesCatalogue::Games& GamesCatalogue::GetAvailableGames() {
    static const Games games = [] {
        Games read;
        const std::optional<XmlElement> file = Resources::xml("data/serviceGames");
        if (!file) logError("data/serviceGames: there is no catalogue of games");
        if (file)
            for (const XmlElement& game : file->children)
                read.emplace(game.attribute("id", ""), game.attribute("name", ""));
        return read;
    }();
    return games;
}

const std::vector<ShownGame>& GamesCatalogue::GetShownGames() {
    static const std::vector<ShownGame> shown = [] {
        std::vector<ShownGame> read;
        const std::optional<XmlElement> file = Resources::xml("data/serviceGames");
        for (const XmlElement& game : file ? file->children : std::vector<XmlElement>()) {
            if (!game.attribute("title")) continue;
            const auto text = [](const XmlElement& element, std::string_view key) {
                return std::string(element.attribute(key, ""));
            };
            ShownGame& entry = read.emplace_back(ShownGame{text(game, "title"), text(game, "picture"), {}});
            for (const XmlElement& scene : game.children)
                entry.scenes.push_back(
                    {text(scene, "name"), text(scene, "subtitle"), text(scene, "picture"), text(scene, "store")});
        }
        return read;
    }();
    return shown;
}

bool GamesCatalogue::IsGameInCVPlus(std::string_view a_gameId) { return GetAvailableGames().contains(a_gameId); }

std::string GamesCatalogue::GetGameNameFromId(std::string_view a_gameId) {
    const auto game = GetAvailableGames().find(a_gameId);
    return game == GetAvailableGames().end() ? std::string(a_gameId) : game->second;
}

std::set<std::string> GamesCatalogue::gamesOnThisDevice() {
    std::set<std::string> found;
    for (const auto& [id, name] : GetAvailableGames())
        if (IsAppInstalled(id)) found.insert(id);
    return found;
}
bool GamesCatalogue::IsAppInstalled(std::string_view packageName) {
    return theService().backend().device->isInstalled(packageName);
}
void GamesCatalogue::WriteInstalled(std::string_view packageName) {
    theService().backend().device->writeInstalled(packageName);
}
