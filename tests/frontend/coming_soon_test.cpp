// What is there, though no menu leads to it yet.
#include <gmock/gmock.h>

#include "engine/scene/Classes.h"
#include "engine/scene/Template.h"
#include "framework/MenuStage.h"
#include "framework/Stage.h"
#include "frontend/levels/UIO_WorldMap.h"
#include "frontend/levels/UI_Screen_ResearchLab.h"

using testing::SizeIs;

TEST(ResearchLab, IsAnEmptyScreen) {
    MenuStage stage({}, {MenuStage::entry<UI_Screen_ResearchLab>("researchLab")});
    RVUIScreenBase& lab = stage.open("researchLab");
    lab.goBackHandler();
    static_cast<UI_Screen_ResearchLab&>(lab).proceed();
    stage.run(10);
    EXPECT_EQ(UI_MenuSystem::instance()->getCurrentScreen(), &lab);
    EXPECT_THAT(lab.object().getAllBelow<RVBaseObject>(), SizeIs(0));
}

TEST(WorldMap, KnowsItsPinsAndWhichOneOpensTheNext) {
    const TestContent content;
    content.write("templates/map.xml", R"(<object name="map">
        <UIO_WorldMap mapMarkers="beach, woods"/>
        <object name="beach"><UIO_WorldMapLevelMarker mapName="tutorial" unlocked="true"/></object>
        <object name="woods"><UIO_WorldMapLevelMarker mapName="theWoods" pinCoordinate="40 12 0" techUnlock="2"
                                                      unlockedBy="beach"/></object>
        </object>)");
    const Engine engine({.contentFolder = content.folder(), .fixedStep = true});
    Classes::add<UIO_WorldMap>("UIO_WorldMap");
    Classes::add<UIO_WorldMapLevelMarker>("UIO_WorldMapLevelMarker");
    const auto& pins = Template::named("templates/map").copy().get<UIO_WorldMap>()->mapMarkers;
    ASSERT_THAT(pins, SizeIs(2));
    EXPECT_TRUE(pins[0]->unlocked);
    EXPECT_EQ(pins[1]->pinCoordinate, Vec3(40, 12, 0));
    EXPECT_EQ(pins[1]->unlockedBy, &pins[0]->object());
}
