// Who speaks, and who waits.
#include <gtest/gtest.h>

#include "Battle.h"
#include "framework/sounds/RVSoundManager.h"

namespace {

TEST(Voices, SpeakOneAtATime) {
    Battle battle;
    battle.hire(ENUM_HeroClass::assault);
    battle.begin("blundercliff", 2);
    ASSERT_TRUE(battle.waitFor([&] { return battle.units().getHeroes().size() == 2; }, 5.0f));
    GE_BaseHero &first = *battle.units().getHero(0), &second = *battle.units().getHero(1);

    const RVSoundObj* speech = first.voice.triggerVictorySound();
    ASSERT_TRUE(speech);
    const auto isHeard = [&] { return speech->aSource->isPlaying(); };
    EXPECT_FALSE(second.voice.triggerIdleSound());
    second.voice.triggerHurtSound();
    EXPECT_TRUE(isHeard()) << "a groan is no reason to interrupt";
    second.voice.triggerDeathSound();
    EXPECT_FALSE(isHeard()) << "last words are";
    bool answers = false;
    EXPECT_TRUE(battle.waitFor([&] { return answers = answers || first.voice.triggerIdleSound(); }, 10.0f));
}

}  // namespace
