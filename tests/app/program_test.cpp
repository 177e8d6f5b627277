/*
 * Starts the built program as a process of its own and judges it by its exit code and by what it
 * prints, errors included. One test also reads back the picture it has drawn. The runs need
 * neither a window nor a display, and the test that is about the display takes it away itself.
 */
#include <set>

#include "app/ProgramTest.h"
#include "engine/render/Image.h"

using testing::HasSubstr;

namespace {

TEST_F(ProgramTest, RefusesWhatItDoesNotKnow) {
    const std::pair<const char*, const char*> mistakes[] = {
        {"--windowed", "there is no option '--windowed'; --help lists all options"},
        {"--frames", "--frames needs N after it"},
        {"--frames soon", "--frames needs N, not 'soon'"},
        {"--size 800", "--size needs WxH, not '800'"},
        {"--headless --touches nowhere.txt", "nowhere.txt"},
        {"--headless --capture picture.png", "--headless draws nothing to capture"},
    };
    for (const auto& [options, message] : mistakes) {
        const Ending ending = game(options);
        EXPECT_NE(ending.code, 0) << options;
        EXPECT_THAT(ending.output, HasSubstr(message)) << options;
    }
    EXPECT_THAT(game("--help").output, HasSubstr("--fixed-step"));
}

TEST_F(ProgramTest, SaysWhatToDoWithoutADisplay) {
    // The variables are set for this one process, so the test gives the same result on a machine
    // that has a display.
    const Ending ending = game("--frames 1", "DISPLAY= SDL_VIDEODRIVER=x11");
    EXPECT_NE(ending.code, 0);
    EXPECT_THAT(ending.output, HasSubstr("There is no display"));
}

TEST_F(ProgramTest, DrawsAPictureWithoutAWindow) {
    const std::filesystem::path file = folder / "picture.png";
    const Ending ending =
        game("--offscreen --fixed-step --seed 1 --frames 10 --size 400x300 --capture " + file.string());
    ASSERT_EQ(ending.code, 0) << ending.output;
    const std::optional<Image> picture = readPng(file);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 400);
    EXPECT_EQ(picture->height, 300);
    // Counts the different bytes over all channels. A single plain colour would give at most one
    // for each channel.
    std::set<uint8_t> shades(picture->pixels.begin(), picture->pixels.end());
    EXPECT_GT(shades.size(), 20u);  // more than a blank screen
}

TEST_F(ProgramTest, PlaysWithoutGraphicsUntilTheTouchListQuits) {
    // No number of frames is given, so only the quit at frame 40 ends the run. If it were ignored,
    // game() would go on waiting for the output to end.
    std::ofstream(folder / "touches.txt") << "40 quit\n";
    const Ending ending =
        game("--headless --fixed-step --data " + folder.string() + " --touches " + (folder / "touches.txt").string());
    EXPECT_EQ(ending.code, 0) << ending.output;
}

}  // namespace
