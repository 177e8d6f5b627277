/*
 * Lets a finger that comes down on an area turn a model about its upright axis. turnWithFinger
 * adds a ModelTurner to the area's object and passes the area's interactions to feel, which notes
 * the finger. onStep then follows that finger through Input, so the turning goes on outside the
 * area.
 */
#include "framework/widgets/FingerTurns.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"

namespace {

constexpr float degreesPerUnit = 1.0f;  // a fifth of a phone turns a model around

// Goes with the area.
class ModelTurner : public Component {
public:
    Ref<SceneObject> model;

    void feel(const RVUIInteraction& interaction) {
        if (interaction.currentPhase == interactionPhase::down) finger = interaction.touchID;
    }
    void onStep() override {
        const auto isOurs = [this](const Touch& touch) { return touch.finger == finger; };
        const auto touch = std::ranges::find_if(Input::touches(), isOurs);
        const bool isDown = touch != Input::touches().end() && touch->phase != TouchPhase::Ended &&
                            touch->phase != TouchPhase::Cancelled;
        if (!isDown || !model) {
            // Forgotten once lifted, so a later touch with the same number turns nothing unless
            // it, too, comes down on the area.
            finger = none;
            return;
        }
        // Dividing by the scale turns pixels into interface units: 90 units to the right give -90
        // degrees.
        const float angle = -touch->movement.x / UI_MenuSystem::UIScale() * degreesPerUnit;
        model->setLocalRotation(model->localRotation() * glm::angleAxis(angle * radiansPerDegree, Vec3(0, 1, 0)));
    }

private:
    static constexpr int none = -1;
    int finger = none;
};

}  // namespace

void turnWithFinger(RVBaseObject& area, SceneObject& model) {
    auto& turner = area.object().add<ModelTurner>();
    turner.model = model;
    // The callback holds the turner by reference, so it must not be called after the area's object
    // has lost that component.
    area.uiScreen()->setObjectInteraction(area, [&turner](RVUIInteraction& interaction) { turner.feel(interaction); });
}
