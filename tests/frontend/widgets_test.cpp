/*
 * Puts three interface widgets on a running game's save slot screen and reads back what they show.
 * Each test creates its widget there, feeds it values and compares the strings below it, the
 * colour of a mesh or its width.
 */
#include <gmock/gmock.h>

#include "frontend/PlayedGame.h"
#include "frontend/widgets/UIO_CurrencyClip.h"
#include "frontend/widgets/UIO_PrimaryStatFrame.h"
#include "frontend/widgets/UIO_SkillTreeNode.h"
#include "gamedata/GE_GameData.h"

using testing::ElementsAre;

namespace {

// On the save slot screen, which has the sprites.
struct WidgetTest : testing::Test {
    // The second wait matters, because create hangs its widget on whatever screen is current.
    WidgetTest() {
        game.waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
        UI_MenuSystem::instance()->openUIScreen("saveSlot");
        game.waitFor("saveSlot");
    }
    template <class Widget>
    Widget& create() {
        return *UI_MenuSystem::instance()->getCurrentScreen()->createCustomObject<Widget>("widget");
    }
    // Texts come in the order in which getAllBelow finds them, and ElementsAre relies on that
    // order.
    static std::vector<std::string> textsOn(const RVBaseObject& widget) {
        std::vector<std::string> texts;
        for (const RVSpriteString* text : widget.object().getAllBelow<RVSpriteString>())
            texts.push_back(text->currentString());
        return texts;
    }
    PlayedGame game;
};

TEST_F(WidgetTest, AUnitsStatsAreUnknownUntilItIsMet) {
    auto& frame = create<RVBaseObject>();
    frame.setW(500.0f);
    auto& met = create<UIO_PrimaryStatFrame>();
    // A resistance is what the multiplier leaves off: 0.875 gives 12.5, shown as 12%, and 1.25
    // gives -25%. A multiplier of 0 shows 99%, not 100%.
    met.InitFrame(frame, UIO_PrimaryStatFrame::Unit{.dps = 12.5f,
                                                    .physicalDamage = 3.0f,
                                                    .healsInsteadOfDamaging = true,
                                                    .phys_dmg_multiplyer = 0.875f,
                                                    .energy_dmg_multiplyer = 0.0f,
                                                    .fire_dmg_multiplyer = 1.25f});
    EXPECT_THAT(textsOn(met),
                ElementsAre("HEALING", "12.5%", "RESIST IMPACT", "12%", "RESIST ENERGY", "99%", "RESIST FIRE", "-25%"));
    EXPECT_TRUE(met.object().find("gameSprite_gHealthIcon"));
    EXPECT_NEAR(met.w(), 500.0f - 14.0f, 1.1f);

    auto& unknown = create<UIO_PrimaryStatFrame>();
    unknown.InitFrame(frame, std::nullopt);
    EXPECT_THAT(textsOn(unknown),
                ElementsAre("DAMAGE", "???", "RESIST IMPACT", "???%", "RESIST ENERGY", "???%", "RESIST FIRE", "???%"));
}

TEST_F(WidgetTest, PricesAreRedWhereThePlayerIsShort) {
    GE_GameData::setHeroCoins(1499);
    GE_GameData::setGems(20);
    auto& price = create<UIO_CurrencyClip>();
    // With 1499 coins the player is one short of 1500, while 20 gems are just enough for 20, so
    // the coins alone turn red.
    price.setCurrencyDisplay(1500, 20, true, true);
    price.setCurrencyDisplay(1, 2, true, true);  // it is there already
    EXPECT_THAT(textsOn(price), testing::UnorderedElementsAre("1,500", "20"));
    // The first vertex of the figure's mesh stands for its whole colour.
    const auto colorOf = [&](std::string_view figure) {
        return price.object().find(figure)->getBelow<MeshRenderer>()->mesh->colors().front();
    };
    EXPECT_EQ(colorOf("customObj_currencyClip_Coins"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(colorOf("customObj_currencyClip_Gems"), Color());
}

TEST_F(WidgetTest, SkillNodesAreAsLargeAsTheirFrame) {
    auto& node = create<UIO_SkillTreeNode>();
    // Without a frame the width is 1, not a failure on the null reference.
    EXPECT_EQ(node.w(), 1.0f);
    node.nodeFrame = create<RVBaseObject>();
    node.nodeFrame->setW(124.0f);
    EXPECT_EQ(node.w(), 124.0f);
}

}  // namespace
