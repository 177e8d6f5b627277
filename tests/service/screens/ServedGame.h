// The whole game with the service over it, and a stand-in on this machine.
#pragma once

#include <string_view>
#include <thread>

#include "frontend/PlayedGame.h"
#include "service/StandIn.h"
#include "service/TemporaryFolder.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/ServiceClasses.h"
#include "service/screens/mainMenu.h"

class ServedGame : public PlayedGame {
public:
    ServedGame(const StandIn& service, const std::filesystem::path& dataFolder, Display display = Display::Headless)
        : PlayedGame(dataFolder, CONTENT_DIR, display) {
        ServiceSettings::useFile(service.settings());
        registerServiceClasses();
        Scene::load(0);
        run(2);
    }
    ~ServedGame() { ServiceSettings::useFile({}); }

    template <class Condition>
    bool waitUntil(const Condition& isMet) {  // about as fast as a player waits, for the stand-in has a clock
        for (int frame = 0; frame < 3000 && !isMet(); ++frame) {
            run(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(millisecondsPerFrame));
        }
        return isMet();
    }
    bool waitForTitle() {
        return waitUntil([this] { return UI_MenuSystem::instance() && screen() == "mainMenu"; }) && run(100);
    }

    int millisecondsPerFrame = 1;
};
