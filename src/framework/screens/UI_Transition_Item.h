// Animates one element of a screen when the screen opens: slides and fades it in, flashes it, or pulses it for as long
// as it exists. Screens put items on their elements with the templates below; the root system triggers them all.
#pragma once

#include <optional>
#include <vector>

#include "engine/render/MeshRenderer.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"

enum class eTriggerType { intro, outro };
enum class eDir { up, dn, lt, rt };  // the direction in which content moves in

struct UI_Transition_Item_Instructions {
    enum class eType { fadeMove, flash, pulse };

    eType type = eType::fadeMove;
    Vec3 positionReset;         // the element's place at rest
    Vec2 positionOffset;        // it starts this far back
    Vec3 scaleReset{1.0f};      // its scale at rest
    float timeOffset = 0.0f;    // seconds before it begins
    float timeDuration = 0.0f;  // of a slide
    int countFlashes = 1;
    float timeTrue = 0.2f;       // of the growing half of a flash or pulse
    float timeFalse = 0.2f;      // of the shrinking half of a flash, or the pause between pulses
    float scale = 1.0f;          // at the start of a slide, at the peak of the others
    bool useVertexAlpha = true;  // colours and transparency take part
};

class UI_Transition_Item : public Component {
public:
    // one element
    void SetFadeMove(float timeOffset, Vec2 positionOffset, float scale, float timeDuration);
    void SetFadeMove(float timeOffset = 0.0f);  // from the nearest edge of the screen
    void SetFlash(float timeOffset, int countFlashes, float scale, float timeTrue, float timeFalse);
    void SetPulse(float timeOffset, float scale, float timeTrue, float timeFalse, bool useVertexColor);
    float Trigger(eTriggerType type);  // returns how long it takes
    void Destroy();                    // and puts the element to rest

    void onDisable() override;  // an element that is hidden on its way is all there when it is shown again

    // every element on or below an object, as far as it is active
    static void Trigger(const SceneObject& container, eTriggerType type);
    static void Destroy(const SceneObject& container);

    // Groups: the elements follow one another from the top or from the left, whichever way the group is longer.
    using Elements = std::vector<SceneObject*>;
    static void SetGroupFadeMove(Elements group, float timeOffset, float timeOffsetItem, Vec2 positionOffset,
                                 float scale, float timeDuration);
    static void SetGroupPulse(Elements group, float timeOffset, float timeOffsetItem, float scale, float timeTrue,
                              float timeFalse);

    // ready-made
    static void TemplateTextSlide(const SceneObject& container, float itemOffset = 0.01f, float delay = 0.05f);
    static void TemplatePanel(Elements elements, float timeOffset = 0.2f);
    static void TemplatePanelPopup(Elements elements);
    static void TemplatePanelContent(eDir direction, const Elements& elements);
    static void TemplateButton(SceneObject& element, bool isMajor, float timeOffset);
    static void SetPulseAnimation(Elements elements, float timeOffset, float scale);

    inline static bool triggerTransitions = true;  // off, no trigger starts anything

private:
    using Instructions = UI_Transition_Item_Instructions;

    void putToRest();
    Instructions atRest() const;  // an instruction that knows the element's place and scale
    void add(const Instructions& instruction, bool withSubchildren);
    Routine fadeMoveIn(Instructions instruction);
    Routine fadeMoveOut(Instructions instruction, float timeFactor);
    Routine flash(Instructions instruction);
    Routine pulse(Instructions instruction);

    void ColorSave(bool forceSubchildren);
    void ColorSet();
    void ColorSet(Color color);
    void ColorSetAlpha(float alpha);
    void ColorTweenToWhite(float duration);
    void ColorTweenAlpha(float from, float to, float duration) const;

    struct SavedColor {
        Ref<MeshRenderer> renderer;
        Color color;
    };
    std::vector<SavedColor> meshFilterColors;
    std::vector<Instructions> instructions;
    std::vector<RoutineRef> routines;
    RoutineRef pulsing;                                     // does not end by itself
    std::optional<Instructions> lastTransitionInstruction;  // the one between its start and its last step
};
