// What is still there after the game was closed and started again.
#include <filesystem>
#include <gmock/gmock.h>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "framework/ResetFramework.h"
#include "framework/storage/GE_Settings.h"
#include "framework/storage/RVLocalStorage.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Storage : public testing::Test {
protected:
    Storage() { start(); }
    ~Storage() override {
        engine.reset();
        std::filesystem::remove_all(folder);
    }
    void start() {
        engine.reset();
        resetFramework();
        engine.emplace(EngineOptions{.dataFolder = folder});
    }

    std::string name = testing::TempDir() + "storageXXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    std::optional<Engine> engine;
};

TEST_F(Storage, EachSlotKeepsItsOwnValues) {
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
        RVLocalStorage::setSaveSlot(slot);
        RVLocalStorage::setInt("heroCoins", 100 + slot);
        RVLocalStorage::setFloat("share", 0.1f * static_cast<float>(slot));
        RVLocalStorage::setString("heroTeam_slot0", "Zoë," + std::to_string(slot));
    }
    RVLocalStorage::setGlobalInt("enemy_found_crab", 7);
    start();

    EXPECT_EQ(RVLocalStorage::getCurrentSaveSlot(), RVLocalStorage::noSlot);
    EXPECT_EQ(RVLocalStorage::getGlobalInt("enemy_found_crab"), 7);
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
        const SaveSlotScope chosen(slot);
        EXPECT_EQ(RVLocalStorage::getInt("heroCoins"), 100 + slot);
        EXPECT_EQ(RVLocalStorage::getFloat("share"), 0.1f * static_cast<float>(slot));
        EXPECT_EQ(RVLocalStorage::getString("heroTeam_slot0"), "Zoë," + std::to_string(slot));
    }
    EXPECT_EQ(RVLocalStorage::getCurrentSaveSlot(), RVLocalStorage::noSlot);
}

TEST_F(Storage, SlotsListTheirNamesAndGoWithThem) {
    RVLocalStorage::setSaveSlot(1);
    RVLocalStorage::setInt("heroCoins", 5);
    start();
    RVLocalStorage::setSaveSlot(1);
    RVLocalStorage::setInt("heroCoins", 6);
    RVLocalStorage::setInt("gems", 1);
    EXPECT_EQ(Preferences::getInt("1heroCoins"), 6);
    EXPECT_EQ(Preferences::getText("1slotEntryKeys"), "heroCoins,gems");

    RVLocalStorage::setSaveSlot(2);
    RVLocalStorage::setInt("gems", 2);
    RVLocalStorage::setGlobalFloat("gems", 3);
    RVLocalStorage::setSaveSlot(1);
    RVLocalStorage::deleteCurrentSlot();
    EXPECT_FALSE(Preferences::has("1heroCoins"));
    EXPECT_EQ(Preferences::getText("1slotEntryKeys", "none"), "");
    EXPECT_EQ(Preferences::getInt("2gems"), 2);
    EXPECT_EQ(RVLocalStorage::getGlobalFloat("gems"), 3);

    RVLocalStorage::setInt("gems", 4);  // listed anew
    EXPECT_THAT(RVLocalStorage::listedKeys(1), ElementsAre("gems"));
    RVLocalStorage::deleteAll();
    EXPECT_FALSE(Preferences::has("gems"));
    RVLocalStorage::setInt("gems", 4);
    EXPECT_THAT(RVLocalStorage::listedKeys(1), ElementsAre("gems"));
}

TEST_F(Storage, WithoutASlotNothingIsWritten) {
    const LogCapture log;
    RVLocalStorage::setInt("heroCoins", 5);
    EXPECT_EQ(RVLocalStorage::getInt("heroCoins", 7), 7);
    RVLocalStorage::deleteCurrentSlot();
    EXPECT_THAT(log.texts(LogLevel::Error), testing::Each("> no save slot set"));
    EXPECT_FALSE(Preferences::has("-1heroCoins"));
}

TEST_F(Storage, TellsWhatLiesUnderAKey) {
    using enum RVLocalStorage::eTypeData;
    Preferences::setInt("int", 0);
    Preferences::setFloat("float", 0);
    Preferences::setText("text", "");
    EXPECT_EQ(RVLocalStorage::FindLocalType("int"), Int);
    EXPECT_EQ(RVLocalStorage::FindLocalType("float"), Float);
    EXPECT_EQ(RVLocalStorage::FindLocalType("text"), String);
    EXPECT_EQ(RVLocalStorage::FindLocalType("nothing"), Unknown);
}

TEST_F(Storage, TheGameIsAlwaysHardcore) {
    RVLocalStorage::setSaveSlot(0);
    RVLocalStorage::SetDifficulty(Difficulty::Easy);
    EXPECT_EQ(RVLocalStorage::getInt("difficulty", -1), 0);
    EXPECT_EQ(RVLocalStorage::getDifficulty(), Difficulty::Hardcore);
}

TEST_F(Storage, OptionsAreAReadableText) {
    GE_Settings::MusicVolume = 0.335f;
    GE_Settings::SoundEffects = GE_Settings::useTM = false;
    GE_Settings::GoreAmount = 1;
    GE_Settings::LightingQuality = 0;
    GE_Settings::SaveData();
    EXPECT_EQ(RVLocalStorage::getGlobalString("ExtraSettings"),
              "--AUDIO SETTINGS--\nMusicVolume 33\nSoundEffects False\n\n"
              "--GAME SETTINGS--\nGoreAmount 1\nRightClickMove True\n\n"
              "--QUALITY SETTINGS--\nLightingQuality 0\n\n"
              "--OTHER SETTINGS--\nuseTM False");
    start();
    EXPECT_EQ(GE_Settings::GoreAmount, 3);
    GE_Settings::LoadData();
    EXPECT_FLOAT_EQ(GE_Settings::MusicVolume, 0.33f);
    EXPECT_FALSE(GE_Settings::SoundEffects);
    EXPECT_FALSE(GE_Settings::useTM);
    EXPECT_FALSE(GE_Settings::RightClick);
    EXPECT_EQ(GE_Settings::GoreAmount, 1);
    EXPECT_EQ(GE_Settings::LightingQuality, 0);
}

TEST_F(Storage, EveryStepOfTheVolumeComesBack) {
    for (int percent = 0; percent <= 100; ++percent) {
        GE_Settings::MusicVolume = static_cast<float>(percent) / 100.0f;
        GE_Settings::SaveData();
        GE_Settings::LoadData();
        GE_Settings::SaveData();
        GE_Settings::LoadData();
        EXPECT_NEAR(GE_Settings::MusicVolume * 100.0f, percent, 0.001f);
    }
}

TEST_F(Storage, StrangeOptionsAreTamed) {
    RVLocalStorage::setGlobalString("ExtraSettings",
                                    "useTM\nLightingQuality 7\nsomething new\n\nGoreAmount -2\nSoundEffects fALSE\n"
                                    "MusicVolume 150\nRightClickMove true\nMusicVolume loud");
    GE_Settings::LoadData();
    EXPECT_TRUE(GE_Settings::useTM);
    EXPECT_EQ(GE_Settings::LightingQuality, 3);
    EXPECT_EQ(GE_Settings::GoreAmount, 0);
    EXPECT_FALSE(GE_Settings::SoundEffects);
    EXPECT_EQ(GE_Settings::MusicVolume, 1.0f);
    EXPECT_FALSE(GE_Settings::RightClick);
}

}  // namespace
