/*
 * Keeps the count of played games and answers questions about the maker's games from a table in
 * the resources. The table is read at the first question and split into names, Android packages
 * and the games to be shown; later questions use that one copy. The count lives in Preferences as
 * text, and each change goes to the analytics as a user property, too. Whether a game is installed
 * is asked of the device anew each time.
 */
#include "service/core/GamesCatalogue.h"

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/storage/Preferences.h"
#include "framework/tools/TableRows.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/ServiceBase.h"

namespace {

struct Catalogue {
    GamesCatalogue::Games names, packages;  // by id
    std::vector<ShownGame> shown;
};

// Without the file the catalogue is empty, and stays so until the program ends, because
// catalogue() reads just once. Callers then see no games instead of an error.
Catalogue readCatalogue() {
    Catalogue all;
    const std::optional<XmlElement> file = Resources::xml("data/serviceGames");
    if (!file) {
        logError("data/serviceGames: there is no catalogue of games");
        return all;
    }
    checkRows(*file, "data/serviceGames",
              {{"game",
                {"id", "name?", "android?", "title?", "picture?"},
                {{"scene", {"name", "subtitle", "picture", "store"}}}}});
    const auto text = [](const XmlElement& element, std::string_view key) {
        return std::string(element.attribute(key, ""));
    };
    for (const XmlElement& game : file->children) {
        // emplace keeps the first entry when an id comes twice. A game without a name gets an
        // empty one, so its id is still known.
        all.names.emplace(text(game, "id"), text(game, "name"));
        if (game.attribute("android")) all.packages.emplace(text(game, "id"), text(game, "android"));
        if (!game.attribute("title")) continue;
        // The reference holds while the scenes are added, since they go into the game's own list;
        // the next emplace_back on all.shown may make it invalid.
        ShownGame& shown = all.shown.emplace_back(ShownGame{text(game, "title"), text(game, "picture"), {}});
        for (const XmlElement& scene : game.children)
            shown.scenes.push_back(
                {text(scene, "name"), text(scene, "subtitle"), text(scene, "picture"), text(scene, "store")});
    }
    return all;
}

const Catalogue& catalogue() {
    // A local static is built at the first call, so the resources must be ready by then.
    // References handed out from it stay valid while the program runs.
    static const Catalogue all = readCatalogue();
    return all;
}

}  // namespace

int GamesCatalogue::GetPlayedGames() {
    // The first question writes a 0, which gives the analytics a value even before the first game
    // is played. Text that is no number counts as 0 as well.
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
    // Goes through both methods, so a stored "4" becomes "5" in Preferences and in the user
    // property, and 5 is returned.
    const int count = GetPlayedGames() + 1;
    SetPlayedGames(count);
    return count;
}

const GamesCatalogue::Games& GamesCatalogue::GetAvailableGames() { return catalogue().names; }
const std::vector<ShownGame>& GamesCatalogue::GetShownGames() { return catalogue().shown; }
bool GamesCatalogue::IsGameInCVPlus(std::string_view a_gameId) { return GetAvailableGames().contains(a_gameId); }

std::string GamesCatalogue::GetGameNameFromId(std::string_view a_gameId) {
    const auto game = GetAvailableGames().find(a_gameId);
    // A known game without a name gives an empty text; only an unknown id is returned itself.
    return game == GetAvailableGames().end() ? std::string(a_gameId) : game->second;
}

std::set<std::string> GamesCatalogue::gamesOnThisDevice() {
    std::set<std::string> found;
    // Looks through packages, not names, so games without an Android package are left out.
    for (const auto& [id, packageName] : catalogue().packages)
        if (IsAppInstalled(packageName)) found.insert(id);
    return found;
}
bool GamesCatalogue::IsAppInstalled(std::string_view packageName) {
    return serviceBase().backend().device->isInstalled(packageName);
}
void GamesCatalogue::WriteInstalled(std::string_view packageName) {
    serviceBase().backend().device->writeInstalled(packageName);
}
