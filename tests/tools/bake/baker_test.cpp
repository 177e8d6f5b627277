/*
 * Runs the baker as a program on small content folders and checks both what it reports and which
 * files it leaves. The tests go through repeated builds, a build with a mistake in it, several
 * builds at once and two sources that claim the same output. Most of them compare the counts of
 * baked and up-to-date jobs, so a change in how work is split into jobs changes the expected
 * texts.
 */
#include <array>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>

#include "Workshop.h"

using namespace bake;
using testing::HasSubstr;

namespace {

// Both drawings have the same size and differ only in their ink, so exchanging one for the other
// has to show in the sheet's pixels.
const std::string ball = "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='30'><circle r='8'/></svg>";
const std::string nothing = "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='30'/>";

TEST(Baker, MakesOnlyWhatChangedAndTheSameBytesEveryTime) {
    const Workshop workshop;
    for (const std::string name : {"one/a", "one/b", "two/c"}) workshop.write("sprites/" + name + ".svg", ball);
    // Two folders with two jobs each make 4, however many drawings a folder holds. That is why a
    // change to one/b bakes 2 again and leaves the 2 of the other folder alone.
    EXPECT_EQ(workshop.bakeAll(), "content: 4 baked, 0 up to date\n");
    EXPECT_EQ(workshop.bakeAll(), "content: 0 baked, 4 up to date\n");
    const Path texture = workshop.output() / "spritesheets/one@2x.png";
    const std::string before = readFile(texture);

    workshop.write("sprites/one/b.svg", nothing);
    EXPECT_EQ(workshop.bakeAll(), "content: 2 baked, 2 up to date\n");
    EXPECT_NE(readFile(texture), before);
    // Now b has the text it began with. It is baked again because it differs from the last build,
    // and the bytes must come out as they were in the first.
    workshop.write("sprites/one/b.svg", readFile(workshop.sources() / "sprites/one/a.svg"));
    EXPECT_EQ(workshop.bakeAll(), "content: 2 baked, 2 up to date\n");
    EXPECT_EQ(readFile(texture), before);

    std::filesystem::remove_all(workshop.sources() / "sprites/one");
    EXPECT_EQ(workshop.bakeAll(), "content: 0 baked, 2 up to date\n");
    EXPECT_FALSE(std::filesystem::exists(texture)) << "a sheet without sources is removed";
}

TEST(Baker, AfterAMistakeTheOldFilesStillServe) {
    const Workshop workshop;
    workshop.write("data/crabs.xml", "<crabs/>");
    EXPECT_EQ(workshop.bakeAll(), "content: 1 baked, 0 up to date\n");

    std::filesystem::remove(workshop.sources() / "data/crabs.xml");  // renamed, and broken on the way
    workshop.write("data/lobsters.xml", "<lobsters>\n</lobster>");
    workshop.write("data/prawns.xml", "<prawns/>");
    const std::string said = workshop.bakeAll();
    EXPECT_THAT(said, HasSubstr("lobsters.xml:2: another element is still open here\ncontent: 1 baked"));
    EXPECT_THAT(said, HasSubstr("failed"));
    // The source of this file is gone, but nothing is cleared away while a mistake stands. The
    // next build without one removes it.
    EXPECT_TRUE(exists(workshop.output() / "data/crabs.xml"));
    EXPECT_TRUE(exists(workshop.output() / "data/prawns.xml"));

    workshop.write("data/lobsters.xml", "<lobsters/>");
    // The prawns were baked in the failed build and count as up to date now, so work done beside a
    // mistake isn't lost.
    EXPECT_EQ(workshop.bakeAll(), "content: 1 baked, 1 up to date\n");
    EXPECT_FALSE(exists(workshop.output() / "data/crabs.xml"));
    EXPECT_TRUE(exists(workshop.output() / "data/lobsters.xml"));
}

TEST(Baker, TwoAtOnceTakeTurns) {
    const Workshop workshop;
    for (int number = 0; number < 200; ++number) workshop.write(fmt::format("data/{}.xml", number), "<crab/>");
    std::array<std::string, 3> said;
    {
        // The threads are joined at the end of this block, so every text is complete before it is
        // compared. Each thread writes to its own string.
        std::vector<std::jthread> bakers;
        for (std::string& text : said) bakers.emplace_back([&] { text = workshop.bakeAll(); });
    }
    const std::string idle = "content: 0 baked, 200 up to date\n";
    // Whichever comes first bakes all 200, and the other two wait and then find nothing to do.
    // Which one that is depends on chance, hence the unordered comparison.
    EXPECT_THAT(said, testing::UnorderedElementsAre("content: 200 baked, 0 up to date\n", idle, idle));
}

TEST(Baker, TwoSourcesOfOneFileAreAMistake) {
    const Workshop workshop;
    for (const std::string file : {"one", "two"})
        workshop.write("sounds/" + file + ".xml", "<sounds><sound name='pop'><noise decay='0.01'/></sound></sounds>");
    // The output is named after the sound and not after its file, so two files with a "pop" in
    // each collide.
    EXPECT_THAT(workshop.bakeAll(), HasSubstr("sound pop: something else is called Sound/pop.wav, too"));
}

}  // namespace
