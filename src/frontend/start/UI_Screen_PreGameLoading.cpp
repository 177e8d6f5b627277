#include "frontend/start/UI_Screen_PreGameLoading.h"

#include "driver/GE_Main.h"
#include "engine/platform/Device.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"

void UI_Screen_PreGameLoading::createScreenArrangement() {
    GEmainLoading = startRoutine(*this, GE_Main::instance()->LoadData());

    RVBaseObject* logo = createSpriteNamed("gLoadingLogo");
    logo->object().setLocalScale(1.75f);
    logo->setLy(25.0f);

    loadingBar = createSpriteNamed("gBox");
    RVMeshUtil::setMeshColorOnGameObject(loadingBar->object(), Palette::gcol_btnBlue);
    barW = loadingBar->w();
    showProgress(0.0f);
    loadingBar->setLy(bottomBorder() + 25.0f + loadingBar->h2());
}

void UI_Screen_PreGameLoading::closeScreen() {
    UI_MenuSystem::instance()->setShowCustomCursor(true);
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_PreGameLoading::onStep() {
    if (!loadingBar) return;  // it failed
    showProgress(static_cast<float>(GEmainLoading.progress()) / 100.0f);
    if (GE_Main::instance()->loadFinished)
        UI_MenuSystem::instance()->openUIScreen("mainMenu");
    else if (!GEmainLoading.isRunning())
        showFailure(GEmainLoading.failure());
}

void UI_Screen_PreGameLoading::showProgress(float share) {
    constexpr float margin = 25.0f;
    loadingBar->object().setLocalScale({share * (width() - 2.0f * margin) / barW, 0.5f, 1.0f});
    loadingBar->setLx(leftBorder() + margin + loadingBar->w2());
}

void UI_Screen_PreGameLoading::showFailure(std::string_view reason) {
    loadingBar->destruct();
    RVBitmapFontLoader::reset();  // it may have gone wrong before the fonts came
    RVBitmapFontLoader::loadSheet("bitmapFonts/", Palette::font_subHeading);
    auto* message = createCustomObject<RVSpriteString>("failure");
    message->alignment = stringAlignment::center;
    message->lineWidth = width() * 0.9f;
    message->setString("The game cannot start: " + std::string(reason), Palette::font_subHeading,
                       Palette::gcol_btnOrange);
    message->setLy(bottomBorder() + 25.0f + message->fieldHeight());
}

void UI_Screen_PreGameLoading::goBackHandler() {
    if (!loadingBar) Device::quit();
}
