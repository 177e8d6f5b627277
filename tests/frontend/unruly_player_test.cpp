/*
 * Plays the game by chance, a hundred steps for each of three seeds, and checks after each step
 * that the game is on a sensible screen and has logged no error. act() rolls the dice and leaves
 * the step to a touch, a key, a resize, a loss of focus or a sudden death of the game; after a
 * death the belongings are compared with those from before. Touches, back presses and deaths are
 * written to doing, which explains a failure.
 */
#include <gmock/gmock.h>
#include <random>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "frontend/MortalGame.h"
#include "gamedata/GE_GameData.h"

namespace {

// Touches whatever he can reach, with two fingers and between the screens, pulls at the window and looks away, and his
// device dies now and then.
class UnrulyPlayer {
public:
    explicit UnrulyPlayer(unsigned seed) : dice(seed) {
        // The game's own chance and the player's dice start from the same number, before the game
        // does, so that a seed stands for one course of events.
        Random::seed(seed);
        game.start();
        GE_GameData::chooseSlot(0);
        // One hero of each class, with gear, experience and later plenty of coins, gives the shops
        // and skill pages something to sell.
        for (const HeroClass& kind : heroClasses()) {
            const HeroRecord hero = GE_GameData::createNewHero(kind.id);
            GE_GameData::createDefaultWeaponForHero(*hero);
            GE_GameData::createDefaultArmourForHero(*hero);
            hero->giveXP(20000);
            GE_GameData::addHeroToTeam(hero);
        }
        GE_GameData::dataSave_heroTeam();
        GE_GameData::giveHeroCoins(50000);
        RVLocalStorage::setInt("hasplayedIntro", 1);
        UI_MenuSystem::instance()->openUIScreen("levelSelect");
        game->waitFor("levelSelect");
    }

    void act() {
        // Half of the steps are touches with one finger and a fifth with two. A death needs case 3
        // and then a 0 out of 4, so it comes about once in 40 steps.
        switch (below(10)) {
            case 0: press(Key::Back); break;
            case 1: Window::resize(below(2) ? 1024 : 1365, 768); break;
            case 2: lookAway(); break;
            case 3:
                if (below(4) == 0) dieAndStart();
                break;
            case 4:
            case 5: touch({place(), place()}); break;
            default: touch({place()});
        }
        // The short pauses let the next step fall into a change of screens, the long one lets
        // things settle.
        constexpr int pauses[] = {0, 1, 2, 10, 90};
        game->run(pauses[below(5)]);
    }

    // The game is somewhere, and knows where.
    bool isLost() {
        // A change of screens may take up to 600 frames; one that lasts longer counts as lost.
        for (int frame = 0; UI_MenuSystem::instance()->Loading(); ++frame, game->run(1))
            if (frame == 600) return true;
        // A mission in progress and the gameplay screen belong together, and one without the other
        // is an error in either direction.
        return game->screen() == "none" || GE_Main::instance()->missionInProgress() != (game->screen() == "gameplay");
    }
    std::string doing;

private:
    // Gives 0 to end - 1. The end must be above 0, which is why place() returns early when it
    // finds no control.
    int below(int end) { return static_cast<int>(dice() % static_cast<unsigned>(end)); }

    Vec2 place() {
        std::vector<const BoxCollider*> controls;
        for (const BoxCollider* box : Scene::findAll<BoxCollider>())
            if (box->name.starts_with("uiCollider") && box->cubeToWorld()) controls.push_back(box);
        if (controls.empty()) return {below(Device::width()), below(Device::height())};
        const BoxCollider& control = *controls[static_cast<size_t>(below(static_cast<int>(controls.size())))];
        doing += fmt::format(" {} on {},", control.name, game->screen());
        return Vec2(UI_MenuSystem::instance()->uiCam->toScreen(control.cubeToWorld()->origin));
    }
    void touch(const std::vector<Vec2>& places) {
        // All fingers go down before the first is lifted, with one to three frames after each
        // phase.
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            for (int finger = 0; finger < std::ssize(places); ++finger)
                Input::reportTouch(finger, places[static_cast<size_t>(finger)], phase);
            game->run(1 + below(3));
        }
    }
    void press(Key key) {
        doing += " back,";
        for (const bool isDown : {true, false}) {
            Input::reportKey(key, isDown);
            game->run(1);
        }
    }
    void lookAway() {
        // The finger goes down before the focus is lost and is lifted after it has returned, so
        // the game gets the end of a touch that it may have dropped.
        Input::reportTouch(0, place(), TouchPhase::Began);
        for (const bool hasFocus : {false, true}) {
            Window::changeFocus(hasFocus);
            game->run(below(20));
        }
        Input::reportTouch(0, {}, TouchPhase::Ended);
    }
    void dieAndStart() {
        // Asked before the kill, while the old game can still answer. In a mission, or without a
        // team, the belongings may differ afterwards and are not compared.
        const bool mayLoseSome = GE_Main::instance()->missionInProgress() || GE_GameData::getHeroTeam().empty();
        const int slot = RVLocalStorage::getCurrentSaveSlot();
        const std::string before = belongings();
        doing += " killed,";
        game.kill();
        game.start();
        GE_GameData::chooseSlot(slot);
        if (!mayLoseSome) {
            EXPECT_EQ(belongings(), before) << doing;
        }
        UI_MenuSystem::instance()->openUIScreen(below(2) ? "levelSelect" : "manageTeam");
    }
    static std::string belongings() {
        std::string all = fmt::format("{} coins, {} gems", GE_GameData::getNumHeroCoins(), GE_GameData::getNumGems());
        for (const auto& [number, hero] : GE_GameData::getHeroTeam())
            all += fmt::format(", {} with {}, {} and {} skill points", hero->heroName(), hero->getWeaponPrefabName(),
                               hero->getArmourPrefabName(), hero->getNumUnspentSkillPoints());
        return all;
    }

    MortalGame game;
    std::mt19937 dice;
};

TEST(UnrulyPlayer, NeitherStopsTheGameNorLosesAnything) {
    for (const unsigned seed : {1u, 2u, 3u}) {
        // Made before the player, so that errors during his start are caught as well.
        const LogCapture log;
        UnrulyPlayer player(seed);
        for (int times = 0; times < 100; ++times) {
            player.act();
            ASSERT_FALSE(player.isLost()) << player.doing;
            ASSERT_THAT(log.texts(LogLevel::Error), testing::IsEmpty()) << player.doing;
        }
    }
}

}  // namespace
