/*
 * Stores what an element shall do as instructions, and plays them as coroutines that start tweens
 * of place, scale and mesh colour. The Set methods record the element's place, scale and colours
 * as they are at that moment, so it must be laid out before they are called. Trigger then starts
 * the routines that suit an intro or an outro. While one is under way, lastTransitionInstruction
 * holds what putToRest needs to bring the element back when it is hidden or its item destroyed.
 * The group functions and templates give each element an item of its own, with staggered delays.
 */
#include "framework/screens/UI_Transition_Item.h"

#include <algorithm>
#include <array>

#include "engine/log/Log.h"
#include "engine/tweens/Tween.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVDeviceData.h"

namespace {

// An element near an edge of the screen comes in from there.
Vec2 offsetFromNearestEdge(Vec3 position, float length) {
    const float halfWidth = RVDeviceData::ratioAdjustedHalfWidth(), halfHeight = 384.0f;
    const struct {
        Vec2 edge, offset;
    } edges[] = {{{0, -halfHeight}, {0, length}},
                 {{0, halfHeight}, {0, -length}},
                 {{-halfWidth, 0}, {-length, 0}},
                 {{halfWidth, 0}, {length, 0}}};
    // Distances go to the middle of each edge, not to its nearest point. With a half width of 512,
    // an element at (300, -300) is about 312 from the lower middle and 367 from the right one, so
    // it takes the lower offset: for a length of 24 that is (0, 24), and its slide starts at y =
    // -324.
    return std::ranges::min_element(edges, {},
                                    [&](const auto& side) { return glm::distance(Vec2(position), side.edge); })
        ->offset;
}

// Only the positions count, not the sizes of the elements. Positions (0, 0), (10, -50) and (0,
// -100) span 10 by 100, so they are sorted by height, the topmost first because y is negated. A
// square box is sorted by height too, and equal positions keep the order they were given in.
void sortByLongerSide(UI_Transition_Item::Elements& group) {
    Bounds box;
    for (const SceneObject* element : group) box.add(element->position());
    if (box.size().x > box.size().y)
        std::ranges::stable_sort(group, {}, [](const SceneObject* element) { return element->position().x; });
    else
        std::ranges::stable_sort(group, {}, [](const SceneObject* element) { return -element->position().y; });
}

}  // namespace

// The values are taken when the instruction is set, not when it is triggered: an element that is
// moved in between slides to its former place.
UI_Transition_Item::Instructions UI_Transition_Item::atRest() const {
    return {.positionReset = object().localPosition(), .scaleReset = object().localScale()};
}

void UI_Transition_Item::add(const Instructions& instruction, bool withSubchildren) {
    instructions.push_back(instruction);
    // The saved colours are shared by all instructions of the item, so the last one added decides
    // whether children with items of their own are included.
    ColorSave(withSubchildren);
}

void UI_Transition_Item::SetFadeMove(float timeOffset, Vec2 positionOffset, float scale, float timeDuration) {
    Instructions instruction = atRest();
    instruction.type = Instructions::eType::fadeMove;
    instruction.timeOffset = timeOffset;
    instruction.positionOffset = positionOffset;
    instruction.scale = scale;
    instruction.timeDuration = timeDuration;
    add(instruction, true);
}

void UI_Transition_Item::SetFadeMove(float timeOffset) {
    SetFadeMove(timeOffset, offsetFromNearestEdge(object().position(), 24.0f), 0.8f, 0.5f);
}

void UI_Transition_Item::SetFlash(float timeOffset, int countFlashes, float scale, float timeTrue, float timeFalse) {
    Instructions instruction = atRest();
    instruction.type = Instructions::eType::flash;
    instruction.timeOffset = timeOffset;
    instruction.countFlashes = countFlashes;
    instruction.scale = scale;
    instruction.timeTrue = timeTrue;
    instruction.timeFalse = timeFalse;
    // Children that have their own items are left out, so this flash does not paint them.
    // timeDuration stays 0, so Trigger counts only the delay of a flash, and the same holds for a
    // pulse.
    add(instruction, false);
}

void UI_Transition_Item::SetPulse(float timeOffset, float scale, float timeTrue, float timeFalse, bool useVertexColor) {
    Instructions instruction = atRest();
    instruction.type = Instructions::eType::pulse;
    instruction.scaleReset = Vec3(1.0f);  // pulses go about the natural size, whatever the element's scale is now
    instruction.timeOffset = timeOffset;
    instruction.scale = scale;
    instruction.timeTrue = timeTrue;
    instruction.timeFalse = timeFalse;
    instruction.useVertexAlpha = useVertexColor;
    add(instruction, true);
}

float UI_Transition_Item::Trigger(eTriggerType type) {
    if (!triggerTransitions) return 0.0f;
    // Routines that have ended are dropped here, or the list would grow with each trigger.
    std::erase_if(routines, [](const RoutineRef& routine) { return !routine.isRunning(); });
    constexpr float outroTimeFactor = 0.5f;
    using eType = Instructions::eType;
    float longest = 0.0f;
    // A slide runs both ways, while flashes and pulses start only in an intro. A pulse that is
    // still running is not started a second time, so of several pulses in one item only the first
    // plays.
    for (const Instructions& instruction : instructions) {
        longest = std::max(longest, instruction.timeOffset + instruction.timeDuration);
        if (instruction.type == eType::fadeMove)
            routines.push_back(startRoutine(*this, type == eTriggerType::intro
                                                       ? fadeMoveIn(instruction)
                                                       : fadeMoveOut(instruction, outroTimeFactor)));
        else if (type == eTriggerType::intro && instruction.type == eType::flash)
            routines.push_back(startRoutine(*this, flash(instruction)));
        else if (type == eTriggerType::intro && !pulsing.isRunning())
            pulsing = startRoutine(*this, pulse(instruction));
    }
    // A slide with a delay of 0.2 and a duration of 0.5 gives 0.7 seconds for an intro. For an
    // outro it gives min(0.7, 0.5) * 0.5 = 0.25, which is also the most that an outro can return.
    return type == eTriggerType::intro ? longest : std::min(longest, 0.5f) * outroTimeFactor;
}

void UI_Transition_Item::Destroy() {
    if (lastTransitionInstruction) logInfo("Destroy Transitions on {}", object().name());
    // Must happen before the item goes, since the place, scale and colours to return to are stored
    // in it.
    putToRest();
    destroy();
}

void UI_Transition_Item::onDisable() { putToRest(); }

void UI_Transition_Item::putToRest() {
    // The routines stop first, or one that is waiting could start new tweens after the element has
    // been put back.
    for (RoutineRef& routine : routines) routine.stop();
    pulsing.stop();
    // Also empty once a slide has handed over to its tweens; those are not stopped here.
    if (!lastTransitionInstruction) return;
    // The others never moved the element, but somebody else may have.
    if (lastTransitionInstruction->type == Instructions::eType::fadeMove)
        object().setLocalPosition(lastTransitionInstruction->positionReset);
    object().setLocalScale(lastTransitionInstruction->scaleReset);
    tweenScale(object(), lastTransitionInstruction->scaleReset, {.duration = 0.0f});  // ends one that is under way
    ColorSet();
    lastTransitionInstruction.reset();
}

Routine UI_Transition_Item::fadeMoveIn(Instructions instruction) {
    // Noted before the delay, so that an element hidden while it waits is put back as well. The
    // instruction is passed by value because the coroutine outlives the call, and a reference into
    // the vector would dangle if another Set call made it grow.
    lastTransitionInstruction = instruction;
    if (instruction.useVertexAlpha) ColorSetAlpha(0.0f);
    // The offset is subtracted, so it points the way the element will move: with (0, 42) it waits
    // 42 units below its place and rises.
    object().setLocalPosition(instruction.positionReset - Vec3(instruction.positionOffset, 0.0f));
    object().setLocalScale(instruction.scaleReset * instruction.scale);
    co_await realSeconds(instruction.timeOffset);
    tweenPosition(object(), instruction.positionReset, {.duration = instruction.timeDuration});
    tweenScale(object(), instruction.scaleReset, {.duration = instruction.timeDuration});
    if (instruction.useVertexAlpha) ColorTweenAlpha(0.0f, 1.0f, instruction.timeDuration);
    lastTransitionInstruction.reset();
}

Routine UI_Transition_Item::fadeMoveOut(Instructions instruction, float timeFactor) {
    lastTransitionInstruction = instruction;
    if (instruction.useVertexAlpha) ColorSetAlpha(1.0f);
    // Starts from rest and ends where fadeMoveIn begins. With a factor of 0.5, a delay of 0.2 and
    // a duration of 0.5 become 0.1 and 0.25 seconds.
    object().setLocalPosition(instruction.positionReset);
    object().setLocalScale(instruction.scaleReset);
    co_await realSeconds(instruction.timeOffset * timeFactor);
    const float duration = instruction.timeDuration * timeFactor;
    tweenPosition(object(), instruction.positionReset - Vec3(instruction.positionOffset, 0.0f), {.duration = duration});
    tweenScale(object(), instruction.scaleReset * instruction.scale, {.duration = duration});
    if (instruction.useVertexAlpha) ColorTweenAlpha(1.0f, 0.0f, duration);
    lastTransitionInstruction.reset();
}

Routine UI_Transition_Item::flash(Instructions instruction) {
    lastTransitionInstruction = instruction;
    ColorSet();
    co_await realSeconds(instruction.timeOffset);
    for (int flashes = 0; flashes < instruction.countFlashes; ++flashes) {
        // The colour jumps to white and back, while the scale glides both ways; each wait lasts as
        // long as the tween before it, so the next one starts from a finished scale.
        if (instruction.useVertexAlpha) ColorSet(Palette::white);
        tweenScale(object(), instruction.scaleReset * instruction.scale, {.duration = instruction.timeTrue});
        co_await realSeconds(instruction.timeTrue);
        if (instruction.useVertexAlpha) ColorSet();
        tweenScale(object(), instruction.scaleReset, {.duration = instruction.timeFalse});
        co_await realSeconds(instruction.timeFalse);
    }
    ColorSet();
    lastTransitionInstruction.reset();
}

Routine UI_Transition_Item::pulse(Instructions instruction) {
    constexpr float growingShare = 0.7f, shrinkingShare = 0.3f;
    co_await realSeconds(instruction.timeOffset);
    while (true) {
        // A slide or flash of the same item clears this when it ends, so each round sets it again;
        // otherwise putToRest would leave the element at a scale between two pulses.
        lastTransitionInstruction = instruction;
        co_await realSeconds(instruction.timeFalse);
        // Each round begins with the pause. With timeTrue 0.2 and timeFalse 1.0 the element rests
        // for 1 second, grows for 0.14 and shrinks for 0.06.
        const float growing = instruction.timeTrue * growingShare, shrinking = instruction.timeTrue * shrinkingShare;
        if (instruction.useVertexAlpha) ColorTweenToWhite(growing);
        tweenScale(object(), instruction.scaleReset * instruction.scale, {.duration = growing});
        co_await realSeconds(growing);
        if (instruction.useVertexAlpha) ColorSet();
        tweenScale(object(), instruction.scaleReset, {.duration = shrinking});
        co_await realSeconds(shrinking);
    }
}

void UI_Transition_Item::ColorSave(bool forceSubchildren) {
    // Starts afresh, or a second instruction would list the same renderers twice.
    meshFilterColors.clear();
    for (MeshRenderer* renderer : object().getAllBelow<MeshRenderer>()) {
        if (!renderer->mesh || !renderer->mesh->hasColors()) continue;
        const bool hasItsOwn = &renderer->object() != &object() && renderer->object().get<UI_Transition_Item>();
        if (hasItsOwn && !forceSubchildren) continue;
        // The first vertex stands for the whole mesh. Its alpha is set to 1, so that an element
        // saved while it is faded out still comes back opaque.
        Color color = renderer->mesh->colors().front();
        color.a = 1.0f;
        meshFilterColors.push_back({renderer, color});
    }
}

void UI_Transition_Item::ColorSet() {
    // A renderer may have been destroyed since its colour was saved, so each reference is checked
    // before use, here and in the methods below.
    for (const auto& [renderer, color] : meshFilterColors)
        if (renderer) RVMeshUtil::setMeshColor(*renderer, color);
}

void UI_Transition_Item::ColorSet(Color color) {
    for (const SavedColor& saved : meshFilterColors)
        if (saved.renderer) RVMeshUtil::setMeshColor(*saved.renderer, color);
}

void UI_Transition_Item::ColorSetAlpha(float alpha) {
    for (const SavedColor& saved : meshFilterColors)
        if (saved.renderer) RVMeshUtil::ownMesh(*saved.renderer).setAlpha(alpha);
}

void UI_Transition_Item::ColorTweenToWhite(float duration) {
    tweenNumber(*this, 0.0f, 1.0f,
                [this](float share) {
                    // The list is read anew at each step of the tween, so a renderer that
                    // disappears on the way is skipped.
                    for (const auto& [renderer, color] : meshFilterColors)
                        if (renderer) RVMeshUtil::setMeshColor(*renderer, mix(color, Palette::white, share));
                },
                {.duration = duration});
}

// Goes on when the item is destroyed, as the movement does: an element must not stay half there.
void UI_Transition_Item::ColorTweenAlpha(float from, float to, float duration) const {
    for (const SavedColor& saved : meshFilterColors) {
        if (!saved.renderer) continue;
        // The tween belongs to the renderer and captures nothing of the item, so it does not
        // depend on the item's life.
        tweenNumber(*saved.renderer, from, to,
                    [renderer = saved.renderer](float alpha) { RVMeshUtil::ownMesh(*renderer).setAlpha(alpha); },
                    {.duration = duration});
    }
}

void UI_Transition_Item::Trigger(const SceneObject& container, eTriggerType type) {
    for (UI_Transition_Item* item : container.getAllBelow<UI_Transition_Item>()) item->Trigger(type);
}

void UI_Transition_Item::Destroy(const SceneObject& container) {
    for (UI_Transition_Item* item : container.getAllBelow<UI_Transition_Item>()) item->Destroy();
}

void UI_Transition_Item::SetGroupFadeMove(Elements group, float timeOffset, float timeOffsetItem, Vec2 positionOffset,
                                          float scale, float timeDuration) {
    // Sorts a copy, so the caller's list keeps its order. The elements must not be null.
    sortByLongerSide(group);
    for (SceneObject* element : group) {
        element->add<UI_Transition_Item>().SetFadeMove(timeOffset, positionOffset, scale, timeDuration);
        timeOffset += timeOffsetItem;
    }
}

void UI_Transition_Item::SetGroupPulse(Elements group, float timeOffset, float timeOffsetItem, float scale,
                                       float timeTrue, float timeFalse) {
    sortByLongerSide(group);
    for (SceneObject* element : group) {
        element->add<UI_Transition_Item>().SetPulse(timeOffset, scale, timeTrue, timeFalse, true);
        timeOffset += timeOffsetItem;
    }
}

void UI_Transition_Item::TemplateTextSlide(const SceneObject& container, float itemOffset, float delay) {
    // Texts start 8 units to the left of their places. With the default times the tenth child
    // begins after 0.05 + 9 * 0.01 = 0.14 seconds and arrives at 0.34.
    SetGroupFadeMove(container.children(), delay, itemOffset, {8.0f, 0.0f}, 0.8f, 0.2f);
}

void UI_Transition_Item::TemplatePanel(Elements elements, float timeOffset) {
    // The scale of 0 lets panels grow from nothing. With the default offset of 0.2 they begin
    // after 0.14, 0.22, 0.30 seconds and so on.
    SetGroupFadeMove(std::move(elements), timeOffset * 0.7f, 0.08f, {0.0f, 42.0f}, 0.0f, 0.21f);
}

void UI_Transition_Item::TemplatePanelPopup(Elements elements) { TemplatePanel(std::move(elements), 0.01f); }

void UI_Transition_Item::TemplatePanelContent(eDir direction, const Elements& elements) {
    // In the order of eDir, whose value is the index: a new direction needs an entry here. All
    // elements move together, without a stagger.
    static constexpr std::array<Vec2, 4> offsets{Vec2(0, 40), Vec2(0, -40), Vec2(-40, 0), Vec2(40, 0)};
    for (SceneObject* element : elements)
        element->add<UI_Transition_Item>().SetFadeMove(0.1f, offsets[static_cast<size_t>(direction)], 0.9f, 0.7f);
}

void UI_Transition_Item::TemplateButton(SceneObject& element, bool isMajor, float timeOffset) {
    // A major button swells to 1.05 in 0.15 seconds and returns in 0.1; others swell to 1.02 in
    // 0.1.
    element.add<UI_Transition_Item>().SetFlash(timeOffset, 1, isMajor ? 1.05f : 1.02f, isMajor ? 0.15f : 0.1f, 0.1f);
}

void UI_Transition_Item::SetPulseAnimation(Elements elements, float timeOffset, float scale) {
    // For an offset of 0.3 the first element's delay is 0.5 * 0.7 = 0.35 seconds, but as a pulse
    // starts with its pause of 1 second, it first grows after 1.35.
    SetGroupPulse(std::move(elements), (timeOffset + 0.2f) * 0.7f, 0.056f, scale, 0.2f, 1.0f);
}
