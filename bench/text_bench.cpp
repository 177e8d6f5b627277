// A page of text: laying it out, letting it go, recolouring it and drawing it.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/frame/Engine.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Scene.h"
#include "framework/screens/RVCoreSystem.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/sprites/RVBitmapFontLoader.h"

namespace {

// Times the life of one page of 2000 letters: laying it out alone, replacing it in each frame,
// changing its colour, and running frames in which it stays as it is. All benchmarks build a Page,
// which holds the engine, the text object, the draw list and two different texts. Its show() puts
// one of the texts in place, and its runFrame() runs the engine and then prepares the draw list.
constexpr int letterCount = 2000;

std::string pageOfText(int start) {
    std::string text;
    for (int letters = 0; letters < letterCount; ++letters) {
        // A space before every seventh letter gives lines places to break. From start 0 the text
        // begins "afkpuz ejotydi"; steps of 5 reach all 26 letters before they repeat.
        if (letters % 7 == 6) text += ' ';
        text += static_cast<char>('a' + (start + letters * 5) % 26);
    }
    return text;
}

struct Page {
    Page() {
        RVBitmapFontLoader::reset();
        RVBitmapFontLoader::loadSheet("bitmapFonts/", "font_Bruntkeep_body");
        root.init();
        text.lineWidth = 1000.0f;
        show(0);
    }
    void runFrame() {
        engine.runFrame();
        View view;
        view.eye = {0, 0, -1000};
        Drawables::instance().refresh();
        drawn.prepare(view);
    }
    // Takes a running number, even for the first text and odd for the second, so a caller can
    // simply count up.
    void show(int page) { text.setString(pages[page % 2], "font_Bruntkeep_body", {}); }

    // Members are made in this order, and the engine has to come first: the root and the text are
    // created in its scene, and all of them exist before the constructor's body runs.
    Engine engine{{.contentFolder = CONTENT_DIR, .fixedStep = true}};
    RVCoreSystem& root = SceneObject::create("root").add<RVCoreSystem>();
    RVSpriteString& text = *root.createCustomObject<RVSpriteString>("page");
    DrawList drawn;
    std::string pages[2] = {pageOfText(0), pageOfText(3)};
};

void layOutPage(benchmark::State& state) {
    Page page;
    const AllocationsShown allocations(state);
    for (auto _ : state) {
        // Clearing and the frame after it aren't timed, so each round lays out the page from an
        // empty string.
        state.PauseTiming();
        page.text.clearString();
        page.runFrame();
        state.ResumeTiming();
        page.show(0);
    }
}
BENCHMARK(layOutPage)->Unit(benchmark::kMicrosecond);

// With the whole frame.
void replacePageEachFrame(benchmark::State& state) {
    Page page;
    page.show(1);
    // Page 1 is on show, so the first round goes on to 2, which is the other text; each round thus
    // brings a real change.
    int shown = 1;
    const AllocationsShown allocations(state);
    for (auto _ : state) {
        page.show(++shown);
        page.runFrame();
    }
}
BENCHMARK(replacePageEachFrame)->Unit(benchmark::kMicrosecond);

void recolorPage(benchmark::State& state) {
    Page page;
    float alpha = 0.0f;
    // The alpha moves on with each call, so that the text isn't given the colour it already has.
    for (auto _ : state) page.text.setColor({1.0f, 1.0f, 1.0f, alpha += 0.001f});
}
BENCHMARK(recolorPage)->Unit(benchmark::kMicrosecond);

// Up to the calls to the graphics device.
void frameWithPage(benchmark::State& state) {
    Page page;
    // The first frame with the new page is left out, and the loop sees only frames in which
    // nothing changes.
    page.runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) page.runFrame();
    }
    state.counters["draw calls"] = static_cast<double>(page.drawn.batches().size());
}
BENCHMARK(frameWithPage)->Unit(benchmark::kMicrosecond);

}  // namespace
