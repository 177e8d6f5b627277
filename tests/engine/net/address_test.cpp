#include <gtest/gtest.h>

#include "engine/net/WebAddress.h"

namespace {

TEST(WebAddress, KeepsWhatNobodyChanged) {
    const std::string text = "https://ann:b@example.org:8080/a%20b/c?game=keep&text=a%20%26+b&flag&x=1&x=2#top";
    std::optional<WebAddress> link = WebAddress::parse(text);
    ASSERT_TRUE(link);
    EXPECT_EQ(link->text(), text);
    EXPECT_EQ(link->host, "example.org");
    EXPECT_EQ(link->query.value("text"), "a & b");
    EXPECT_EQ(link->query.find("flag"), "");
    EXPECT_EQ(link->query.find("none"), std::nullopt);

    link->query.set("x", "7&8=9#");
    link->query.set("vendorId", "é");
    EXPECT_EQ(
        link->text(),
        "https://ann:b@example.org:8080/a%20b/c?game=keep&text=a%20%26+b&flag&x=7%268%3D9%23&vendorId=%C3%A9#top");
}

TEST(WebAddress, KnowsOtherSchemesAndRefusesNonsense) {
    EXPECT_EQ(WebAddress::parse("bruntkeep://open?shop=1").value().query.value("shop"), "1");
    for (const char* text : {"", "example", "/path?x=1", "https://", "https://exa mple.org/", "http://x:99999/"})
        EXPECT_FALSE(WebAddress::parse(text)) << text;
}

TEST(WebQuery, ReadsWhateverStandsThere) {
    EXPECT_EQ(WebQuery("?a=1&&=2&b=%zz&c=%41%00%42").text(), "a=1&=2&b=%zz&c=%41%00%42");
    EXPECT_EQ(WebQuery("?a=1&&=2&b=%zz").value("b"), "%zz");
    EXPECT_EQ(WebQuery("").text(), "");
    EXPECT_EQ(unescapeFromWeb(escapeForWeb("a+b c/ü")), "a+b c/ü");
}

}  // namespace
