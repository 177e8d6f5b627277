/*
 * Bakes one encyclopedia page after another and checks that misspelt elements and attributes,
 * unknown values and references to missing pages or drawings are all reported with their line. Two
 * correct pages must go through without a message.
 */
#include <gmock/gmock.h>

#include "Workshop.h"

namespace {

TEST(Encyclopedia, NothingOnAPageIsIgnored) {
    // Each page comes with the beginning of the message it must cause, or with an empty text if it
    // is correct.
    const std::pair<const char*, const char*> pages[] = {
        {R"(<MenuList><MenuItem name="Crabs" icon="gCrab"/></MenuList><ContentList content="Towers"/>)", ""},
        {R"(<Content><Element type="text" text="Crabs!" case="all caps"/><Element type="space" space="9"/></Content>)",
         ""},
        {R"(<MenuList><MenuItem name="Prawns"/></MenuList>)", "there is no page "},
        {R"(<MenuList><MenuItem name="Crabs" icon="gPrawn"/></MenuList>)",
         "there is no drawing gPrawn.svg in sprites/"},
        {R"(<Content><Element type="image" name="gPrawn"/></Content>)", "there is no drawing gPrawn.svg in sprites/"},
        {R"(<ContentList content="Crabs"/>)", "expected Heroes, Towers, "},
        {R"(<Content><Element type="txt" text="Crabs!"/></Content>)", "expected text, image or space in type=\"txt\""},
        {R"(<Content><Element type="text" text="Crabs!" colour="red"/></Content>)",
         "<Element> has no attribute \"colour\""},
        {R"(<Content><Elemnt type="text" text="Crabs!"/></Content>)",
         "nothing called <Elemnt> is expected in <Content>"},
    };
    const Workshop workshop;
    // These are the one drawing and the one page below Sea that the correct entries refer to.
    // Everything called Prawn is missing.
    workshop.write("sprites/ui/gCrab.svg", "");
    workshop.write("Encyclopedia/Sea/Crabs.xml", "<encyclopedia/>");
    for (const auto& [page, mistake] : pages) {
        workshop.write("Encyclopedia/Sea.xml", std::string("<encyclopedia>\n") + page + "</encyclopedia>");
        const std::string said = workshop.bakeKind(bake::planEncyclopedia);
        // An empty text means that no mistake is expected. Otherwise only the beginning is
        // compared, since a message may go on to list what would have been accepted.
        if (*mistake)
            EXPECT_THAT(said, testing::StartsWith(std::string("Encyclopedia/Sea.xml:2: ") + mistake));
        else
            EXPECT_EQ(said, "") << page;
    }
}

}  // namespace
