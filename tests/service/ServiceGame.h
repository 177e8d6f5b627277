// A game without a window, and the stand-in for the games service beside it.
#pragma once

#include <chrono>
#include <gmock/gmock.h>
#include <thread>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "service/StandIn.h"
#include "service/backend/Backend.h"
#include "service/backend/ServiceSettings.h"

class ServiceGame {
public:
    explicit ServiceGame(std::filesystem::path dataFolder = {})
        : engine({.contentFolder = CONTENT_DIR, .dataFolder = std::move(dataFolder), .fixedStep = true}) {
        ServiceSettings::useFile(service.settings());
    }
    ~ServiceGame() { ServiceSettings::useFile({}); }
    ServiceGame(const ServiceGame&) = delete;
    ServiceGame& operator=(const ServiceGame&) = delete;

    // Its back end starts with what it knew when the last one ended.
    Backend& start() {
        if (backend) backend->object().destroy();
        engine.runFrame();
        return *(backend = SceneObject::create("service").add<Backend>());
    }

    template <class Condition>
    void runUntil(const Condition& isMet) {
        // The steady clock ignores Time::setCalendar, so a test that shifts the hour doesn't
        // shorten these 20 seconds. On a timeout the expectation fails but the test goes on, and
        // wait() then returns a task that is still running.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!isMet() && std::chrono::steady_clock::now() < end) {
            engine.runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(isMet());
    }
    template <class Value>
    Task<Value> wait(Task<Value> task) {
        runUntil([&] { return !task.isRunning(); });
        return task;
    }

    StandIn service{SOURCE_DIR "/tools/service/sample"};
    Engine engine;
    Ref<Backend> backend;
};
