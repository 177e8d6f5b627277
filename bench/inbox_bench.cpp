// The inbox while a finger throws its list about, beside a list of empty rows: build-folder/bench/inbox_bench
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/log/Log.h"
#include "engine/render/DrawList.h"
#include "framework/widgets/UIO_VerticalItemList.h"
#include "service/screens/InboxMessageCard.h"
#include "service/screens/InboxMessageList.h"
#include "service/screens/InboxStage.h"

namespace {

// Compares whole frames of two scrolling lists, the inbox with its messages and a list of plain
// rows as high as a card, so that the difference is what the cards' content costs. Both benchmarks
// build a stage, fill and show their list, let ten frames pass and then hand the list's scroll to
// one shared loop. That loop moves the scroll, runs a frame of the engine and prepares the draw
// list, so both sides are timed over the same steps.
constexpr float speed = 25.0f;  // units a frame: the whole window goes by in half a second

struct BareList : HubScreen {
    void createScreenArrangement() override {
        list = createCustomObject<UIO_VerticalItemList>("list");
        list->build(700.0f, 630.0f);
        for (int number = 0; number < rows; ++number) {
            auto* row = createCustomObject<UIO_ListItem>("row");
            row->buildPanel("", 700.0f, InboxMessageCard::height, Palette::gcol_btnBlue);
            list->addItem(*row);
        }
    }
    // Read while the list is filled, so it must be set before the screen is arranged; at 0 the
    // list gets no rows.
    int rows = 0;
    Ref<UIO_VerticalItemList> list;
};

void throwAbout(benchmark::State& state, InboxStage& stage, ListScroll& scroll) {
    DrawList drawn;
    View view;
    view.eye = {0.0f, 20000.0f, -8000.0f};
    float step = speed;
    const AllocationsShown allocations(state);
    for (auto _ : state) {
        // The turn comes before the move, so the offset doesn't run past an end: in a list 1000
        // long at offset 990, 990 + 25 is too far, the step becomes -25 and the next offset is
        // 965.
        if (scroll.offset() + step > scroll.length() || scroll.offset() + step < 0.0f) step = -step;
        scroll.jumpTo(scroll.offset() + step);
        stage.engine.runFrame();
        Drawables::instance().refresh();
        drawn.prepare(view);
    }
}

void scrollPosts(benchmark::State& state) {
    const LogCapture log;
    InboxStage stage({.width = 1920, .height = 1080}, static_cast<int>(state.range(0)));
    stage.service.ShowRichInbox();
    // Opening the screen takes place in these frames, outside the timed loop.
    stage.run(10);
    throwAbout(state, stage, stage.seen<InboxMessageList>()->scroll);
}
BENCHMARK(scrollPosts)->Arg(10)->Arg(200)->Unit(benchmark::kMicrosecond);

void scrollBareList(benchmark::State& state) {
    const LogCapture log;
    InboxStage stage({.width = 1920, .height = 1080});
    auto* bare = ServiceOverlay::instance()->addUIScreen<BareList>("bare");
    // Set between adding and showing the screen, because the number of rows differs from run to
    // run.
    bare->rows = static_cast<int>(state.range(0));
    bare->show();
    stage.run(10);
    throwAbout(state, stage, bare->list->scroll);
}
BENCHMARK(scrollBareList)->Arg(10)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace
