// What comes from the net may be anything: damaged indexes, posts and pictures do no harm.
#include <gtest/gtest.h>
#include <random>
#include <span>

#include "engine/log/Log.h"
#include "engine/pictures/Decoder.h"
#include "engine/resources/JsonRecord.h"
#include "engine/storage/Files.h"
#include "service/messaging/Conditions.h"
#include "service/messaging/PostFilter.h"

namespace {

// SOURCE_DIR has to be a quoted literal, as it is joined with the text behind it.
const std::filesystem::path samples = SOURCE_DIR "/tools/service/sample";

// Bytes change, go, come twice or grow wild in some places.
std::string damaged(std::string text, std::mt19937& chance) {
    // Both ends are included, so upTo(3) has four outcomes.
    const auto upTo = [&](size_t most) { return std::uniform_int_distribution<size_t>(0, most)(chance); };
    constexpr std::string_view weeds[] = {
        "\"",       "{",       "[",      "]}", "null", "-1e999", "99999999999999999999", "\\u0000", "<p style=':;:'>",
        "<a><img>", "</size>", "<size=", "{}", "\xff", ","};
    // One to six wounds. An erasure may leave nothing, and then the loop has to stop, because
    // size() - 1 would wrap around to a huge place.
    for (size_t wounds = 1 + upTo(5); wounds > 0 && !text.empty(); --wounds) {
        // The length is cut at the end of the text: at place 95 of 100 bytes it is at most 5. It
        // may be 0, and then erasing or doubling changes nothing.
        const size_t place = upTo(text.size() - 1), length = std::min(upTo(20), text.size() - place);
        switch (upTo(3)) {
            case 0: text[place] = static_cast<char>(upTo(255)); break;
            case 1: text.erase(place, length); break;
            case 2: text.insert(place, text.substr(place, length)); break;
            default: text.insert(place, weeds[upTo(std::size(weeds) - 1)]);
        }
    }
    return text;
}

// Takes an index the way from text to evaluated conditions. The answers are dropped, since only
// getting through matters.
void readIndex(const std::string& json) {
    // The callbacks for custom values and played games stay unset, so conditions that ask for
    // these have to cope without them.
    Conditions conditions({.GetPlayedDay = [] { return 1; }, .GetVendorId = [] { return "device"; }});
    const auto index = readRecord<RichInboxIndex>(json, JsonKeys::AnyCase);
    if (!index || !index->posts2) return;
    for (const ConditionalPosts& group : *index->posts2)
        for (const ConditionalValue& value : group.conditionalValues)
            conditions.CheckConditions(value.conditions, nullptr, {});
}

// Takes a post through filtering, splitting into blocks and making markup. The filter gets a copy,
// and its result isn't used, so the blocks are read even from posts that it would leave out.
void readPost(const std::string& json) {
    const auto post = readRecord<RichInboxPost>(json);
    if (!post) return;
    filterPosts({std::make_shared<RichInboxPost>(*post)}, {.AppVersion = "1.2.3"});
    for (const PostTranslation& translation : post->translations)
        for (const RichInboxPostBlock& block : translation.Blocks())
            if (const auto* text = std::get_if<RichTextBlock>(&block))
                text->MarkupText([](const std::string& key) { return key; });
}

// The span only looks at the bytes, which outlive the call.
void readPicture(const std::string& bytes) { decodePicture(std::as_bytes(std::span(bytes))); }

TEST(DamagedPosts, DoNoHarm) {
    const struct {
        const char* file;
        void (*read)(const std::string&);
        unsigned times;
    } kinds[] = {{"values.json", readIndex, 4900},
                 {"web/posts/welcome.json", readPost, 4900},
                 {"web/pictures/crab.jpg", readPicture, 100},
                 {"web/pictures/nightmare.png", readPicture, 100}};
    const LogCapture log;
    for (const auto& kind : kinds) {
        // A missing sample reads as empty. Without the check below, nothing would be damaged and
        // the test would pass without having tried anything.
        const std::string sound = readFile(samples / kind.file).value_or("");
        ASSERT_FALSE(sound.empty()) << kind.file;
        for (unsigned seed = 0; seed < kind.times; ++seed) {
            SCOPED_TRACE(fmt::format("{} with seed {}", kind.file, seed));
            // The seed alone decides the damage, so a failure can be repeated from the seed in the
            // trace, as long as the standard library stays the same: its distributions may differ
            // from another's.
            std::mt19937 chance(seed);
            try {
                // Only runtime errors are an accepted answer. Others, such as std::out_of_range or
                // std::bad_optional_access, leave the loop and fail the test.
                kind.read(damaged(sound, chance));
            } catch (const std::runtime_error&) {  // says what is wrong with the text
            }
        }
    }
}

}  // namespace
