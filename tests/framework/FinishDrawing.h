// Runs frames until every text and picture below an object is there: those of the net, and texts of any script, are
// made in the background, and frames don't wait for them.
#pragma once

#include <algorithm>
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "engine/frame/Engine.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_WebPicture.h"

inline void finishDrawing(Engine& engine, const SceneObject& all) {
    const auto isWaiting = [](const auto& widgets) {
        return std::ranges::any_of(widgets, [](const auto* widget) { return widget->isBeingDrawn(); });
    };
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    engine.runFrame();
    while (isWaiting(all.getAllBelow<UIO_RichText>()) || isWaiting(all.getAllBelow<UIO_WebPicture>())) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        engine.runFrame();
        ASSERT_LT(std::chrono::steady_clock::now(), end) << "something is never drawn";
    }
}
