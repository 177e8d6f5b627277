#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "engine/text/TextLayout.h"

namespace {

void addLetters(std::string& text, int first, int last) {
    for (int letter = first; letter <= last; ++letter) {
        const auto rest = [=](int shift) { return static_cast<char>(0x80 | (letter >> shift & 0x3f)); };
        if (letter < 0x800)
            text += {static_cast<char>(0xc0 | letter >> 6), rest(0)};
        else
            text += {static_cast<char>(0xe0 | letter >> 12), rest(6), rest(0)};
    }
}

// More letters than the libraries keep in mind: they forget some of one text while another one needs them.
void makeTexts(int thread) {
    std::string text;
    addLetters(text, 0xc0, 0x24f);     // Latin ones with all their marks
    addLetters(text, 0x370, 0x481);    // Greek, Cyrillic
    addLetters(text, 0x1e00, 0x1eff);  // more Latin ones
    addLetters(text, 0x2190, 0x2bff);  // signs
    for (int turn = 0; turn < 15; ++turn)
        TextLayout::of(text, {.size = 10.0f + static_cast<float>(turn * 6 + thread) * 0.1f, .width = 600.0f});
}

// In a process of its own, which can be ended while its threads stand still.
TEST(TextLayoutDeathTest, ManyThreadsAtOnceComeToAnEnd) {
    const auto work = [] {
        constexpr unsigned secondsAtMost = 60;
        alarm(secondsAtMost);
        std::vector<std::thread> threads;
        for (int number = 0; number < 6; ++number) threads.emplace_back(makeTexts, number);
        for (std::thread& thread : threads) thread.join();
        _exit(0);
    };
    EXPECT_EXIT(work(), testing::ExitedWithCode(0), "");
}

}  // namespace
