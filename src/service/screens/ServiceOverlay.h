// The root system of the service's screens. They lie over the game, before cameras of their own, and only the one that
// opened last can be touched.
//
// Its place in the world is far beside the menus', so that both can use the same layers and never see each other.
#pragma once

#include <utility>
#include <vector>

#include "engine/input/Input.h"
#include "framework/screens/RVCoreSystem.h"

class HubScreen;

class ServiceOverlay : public RVCoreSystem {
public:
    static ServiceOverlay* instance() { return theOne.get(); }

    // The screen comes to the front of all that are shown, and leaves again.
    void raise(HubScreen& screen);
    void drop(const HubScreen& screen);

    // What the player does in this frame, which the overlay keeps from the game; nothing for screens behind the first.
    struct Heard {
        std::vector<Touch> touches;
        float wheel = 0.0f;
    };
    const Heard& heardBy(const HubScreen& screen) const;

    static constexpr int stepOrder = -2;  // before the game's driver, which doesn't see what is used here
    void onCreate() override;
    void onStep() override;

private:
    bool hearsTouches() const override { return true; }
    bool isCovered() const override { return false; }

    void followScreenSize();
    void hearPlayer();

    inline static Ref<ServiceOverlay> theOne;

    std::vector<Ref<HubScreen>> shown;  // the last one lies in front
    Heard heard;
    std::pair<int, int> laidOutFor;  // width and height in pixels
    bool keepsInput = false;         // until all fingers and the back key are let go
};
