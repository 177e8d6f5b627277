/*
 * Checks that JSON text survives parsing and writing unchanged, that lookups fall back to a
 * default or to null, and that malformed or oversized input gives no value at all.
 */
#include "engine/resources/Json.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

TEST(Json, WritesAndReadsTheSame) {
    // The whole number is -(2^53 + 1), which a double would round to ...992, so integers must not
    // pass through one. Key "b" before "a" shows that maps keep their order.
    const std::string text =
        R"({"z":null,"a":true,"whole":-9007199254740993,"part":0.5,"text":"\"ü\"\n","list":[1,[],{}],"map":{"b":1,"a":2}})";
    const std::optional<Json> read = Json::parse(text);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->write(), text);
    EXPECT_EQ(Json(Json::Map{{"email", std::optional<std::string>()}, {"code", 7}, {"name", "x"}}).write(),
              R"({"email":null,"code":7,"name":"x"})");
    EXPECT_EQ(Json(Json::List{std::numeric_limits<double>::infinity(), "\xff"}).write(), "[null,\"\xEF\xBF\xBD\"]");
}

TEST(Json, GivesADefaultForWhatIsNotThere) {
    Json answer = Json::parse(R"({"code":200.0,"big":5000000000,"half":7.5,"text":"7","code2":1,"code2":2})").value();
    EXPECT_EQ(answer["code"].integer(), 200);
    // 5000000000 is beyond a 32-bit int, so the default comes back instead of a truncated number.
    // Likewise 7.5 isn't rounded and the text "7" isn't converted, while 200.0 counts as whole.
    EXPECT_EQ(answer["big"].integer(-1), -1);
    EXPECT_EQ(answer["big"].longInteger(), 5000000000);
    EXPECT_EQ(answer["half"].integer(-1), -1);
    EXPECT_EQ(answer["text"].integer(-1), -1);
    EXPECT_EQ(answer["code"].text("none"), "none");
    EXPECT_EQ(answer["code2"].integer(), 2);
    answer.set("code2", 3);
    EXPECT_EQ(answer["code2"].integer(), 3);
    EXPECT_TRUE(answer["user"]["name"]["first"].isNull());
}

TEST(Json, RefusesWhatIsBrokenOrTooDeep) {
    const auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    // Bytes that are not UTF-8 are refused here, though the writer replaces them. Nesting may go
    // 100 deep.
    for (const std::string& text : {std::string(), std::string("{"), std::string("[1,]"), std::string("{} x"),
                                    std::string("\"\xff\""), nested(101), nested(1000000)})
        EXPECT_FALSE(Json::parse(text)) << text.substr(0, 10);
    EXPECT_TRUE(Json::parse(nested(100)));
    std::string list = "[0";
    for (int count = 0; count < 30'000; ++count) list += ",0";
    EXPECT_FALSE(Json::parse(list + "]"));
}

}  // namespace
