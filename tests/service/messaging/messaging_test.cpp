/*
 * Fetches posts from a local server into a cache on disk and checks what arrives, in what order
 * and with how many requests. publish writes posts where the server finds them, index makes the
 * list that names them, and ask or fetch hands that list to FetchMessages and collects the ids.
 * Answers come only while frames run. The server's folder and the player's cache both lie in a
 * temporary folder, so publishing again changes the server but not the cache.
 */
#include <gmock/gmock.h>
#include <thread>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/resources/JsonRecord.h"
#include "engine/scene/SceneObject.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "service/StandIn.h"
#include "service/TemporaryFolder.h"
#include "service/messaging/LiveopsMessaging.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Host : Component {};

// The folder is a base class listed first, so it exists before the members that use its path and
// goes after them.
class MessagingTest : private TemporaryFolder, public testing::Test {
protected:
    MessagingTest() { Preferences::open(player); }
    // Moves the preferences to memory before the folder with their file is removed.
    ~MessagingTest() override { Preferences::openInMemory(); }

    // Posts on the server, the first one on top.
    void publish(const std::vector<std::string>& ids, int version = 1) {
        // Falls by one per post: three ids get 3, 2 and 1, so the order of ids is the order on
        // show.
        int order = static_cast<int>(ids.size());
        for (const std::string& id : ids) {
            RichInboxPost post{.id = id,
                               .group = "g",
                               .version = version,
                               .status = "live",
                               .startDatetime = 1,
                               .endDatetime = 2147483647,
                               .sortOrder = order--};
            if (id.starts_with("feature")) post.categories = {"Feature"};
            post.translations.emplace_back().body = "<p>Hello</p>";
            write(id, writeRecord(post));
        }
    }
    // The assertion leaves only this function when writing fails; the test goes on.
    void write(const std::string& id, std::string_view json) const {
        std::filesystem::create_directories(folder / "web/posts");
        ASSERT_TRUE(writeFile(folder / "web/posts" / (id + ".json"), json));
    }
    // Names posts without looking whether they are on the server, so a test can ask for missing
    // ones or for another version than was published.
    RichInboxIndex index(const std::vector<std::string>& ids, int version = 1) const {
        RichInboxIndex made{.baseUrl = server.address() + "/posts/", .posts = std::vector<RichInboxIndexEntry>()};
        for (const std::string& id : ids)
            made.posts->push_back({.group = "g", .version = version, .status = "live", .filename = id + ".json"});
        return made;
    }

    // What came, or "timed out".
    using Answer = std::vector<std::string>;
    // Starts a fetch and returns at once; the list fills in later frames. It is shared with both
    // callbacks, as either may come after the test has let go of it.
    std::shared_ptr<Answer> ask(const RichInboxIndex& wanted, float timeout = 30.0f) {
        const auto answer = std::make_shared<Answer>();
        RichInboxFetchOptions options{.Timeout = timeout, .OnTimeout = [answer] { answer->push_back("timed out"); }};
        const auto onResults = [this, answer](const Posts& came) {
            // Kept in the fixture so that tests can look at the posts themselves. A later answer
            // replaces them.
            posts = came;
            // An empty list needs an entry of its own, or wait couldn't tell it from no answer
            // yet.
            if (came.empty()) answer->push_back("nothing");
            for (const auto& post : came) answer->push_back(post->id);
        };
        messaging.FetchMessages(onResults, wanted, std::move(options));
        return answer;
    }
    Answer fetch(const RichInboxIndex& wanted, float timeout = 30.0f) {
        const auto answer = ask(wanted, timeout);
        wait(*answer);
        return *answer;
    }
    void wait(const Answer& answer) {
        // Ends quietly when nothing comes in 5000 frames. The answer is then empty, and the
        // comparison in the test fails.
        for (int frame = 0; frame < 5000 && answer.empty(); ++frame) {
            engine.runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    const std::filesystem::path player = folder / "player";
    StandIn server{folder};
    Engine engine{{}};
    LogCapture log;
    Host& host = SceneObject::create("host").add<Host>();
    // Declared after the server, the engine and the host, and so destroyed before them.
    LiveopsMessaging messaging{host, Conditions({})};
    Posts posts;
};

TEST_F(MessagingTest, APostIsDownloadedOnce) {
    publish({"b", "a"});
    // The order comes from the posts, not from the index: b was published first and has the higher
    // sort order.
    EXPECT_THAT(fetch(index({"a", "b"})), ElementsAre("b", "a"));
    EXPECT_THAT(fetch(index({"a", "b"})), ElementsAre("b", "a"));
    // Two files for two fetches, so the second was served from the cache.
    EXPECT_EQ(server.requests().size(), 2u);

    publish({"b"}, 2);
    EXPECT_THAT(fetch(index({"a"})), ElementsAre("a"));
    // The index names version 2 while version 1 is cached, so the file is fetched anew. It is the
    // only further request, making three.
    EXPECT_THAT(fetch(index({"b"}, 2)), ElementsAre("b"));
    EXPECT_EQ(posts.front()->version, 2);
    EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(MessagingTest, WhoeverAsksMeanwhileGetsTheSamePosts) {
    publish({"a", "b"});
    // All three ask before a frame has run. The second joins the fetch under way and gets a,
    // although its own index names b. The third has no time to wait and is told just that.
    const auto first = ask(index({"a"})), second = ask(index({"b"})), impatient = ask(index({"a"}), 0.0f);
    wait(*second);
    EXPECT_THAT(*first, ElementsAre("a"));
    EXPECT_THAT(*second, ElementsAre("a"));
    EXPECT_THAT(*impatient, ElementsAre("timed out"));
}

TEST_F(MessagingTest, WhatCanBeHadIsShownAndTheNextTryBringsTheRest) {
    publish({"a", "b", "c", "d"});
    // Two files get through before the server begins to fail.
    server.setManners({.fails = true, .goodAnswers = 2});
    EXPECT_EQ(fetch(index({"a", "b", "c", "d"})).size(), 2u);
    // Again two, now from the cache, as the server gives no more.
    EXPECT_EQ(fetch(index({"a", "b", "c", "d"})).size(), 2u);
    server.setManners({});
    EXPECT_THAT(fetch(index({"a", "b", "c", "d"})), ElementsAre("a", "b", "c", "d"));
    server.setManners({.keepsSilent = true});
    publish({"late"});
    // One post is cached and the other never comes. When time runs out, the cached one is
    // delivered instead of the timeout.
    EXPECT_THAT(fetch(index({"a", "late"}), 6.0f), ElementsAre("a"));  // rather than nothing
}

TEST_F(MessagingTest, PostsOfNonsenseAreLeftOut) {
    publish({"sound", "draft"});
    write("broken", "{\"id\": ");
    write("empty", "");
    write("list", "[1, 2, 3]");
    write("incomplete", R"({"id": "incomplete", "group": "g", "version": 0})");
    // Cut off, empty, a list instead of an object, without the needed parts, or not on the server:
    // each is left out alone, without spoiling the sound one. The draft is published but not in
    // the index, so it isn't asked for.
    EXPECT_THAT(fetch(index({"broken", "empty", "list", "incomplete", "missing", "sound"})), ElementsAre("sound"));
    EXPECT_THAT(fetch({}), ElementsAre("nothing"));
}

TEST_F(MessagingTest, FileNamesStayInTheirFolder) {
    RichInboxIndex wanted = index({"a"});
    // Names that climb, start at the root, are hidden, are empty, or contain a separator or a line
    // break. Any of them could put a file somewhere unexpected if used as a path.
    for (const char* name : {"../../outside.json", "/tmp/outside.json", "..", "", ".hidden", "a/b.json", "a\\b", "a\n"})
        wanted.posts->push_back({.version = 1, .filename = name});
    publish({"a"});
    EXPECT_THAT(fetch(wanted), ElementsAre("a"));
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(player / "LiveopsMessaging"))
        if (entry.is_regular_file()) files.push_back(std::filesystem::relative(entry, player));
    // Looks through all folders of the cache: only the sound name has left a file.
    EXPECT_THAT(files, ElementsAre("LiveopsMessaging/Posts/a.json"));
}

TEST_F(MessagingTest, FilesMayHaveAnyName) {
    // These have to be escaped in the address: a bare ? would begin the query, and % an escape.
    // The same names must also work as files in the cache.
    publish({"plus+1", "summer sale", "50% off?", "Grüße & more"});
    EXPECT_EQ(fetch(index({"plus+1", "summer sale", "50% off?", "Grüße & more"})).size(), 4u);
}

TEST_F(MessagingTest, OfAnEndlessInboxSomeCount) {
    publish({"a"});
    RichInboxIndex wanted = index({"a"});
    // Five thousand entries for the same file, so the limit is on the length of the index and not
    // on distinct posts.
    wanted.posts->resize(5000, wanted.posts->front());
    EXPECT_LT(fetch(wanted).size(), 1000u);
    EXPECT_TRUE(log.has("of 5000 posts only the first"));
}

TEST_F(MessagingTest, UnreadPostsAreCounted) {
    std::vector<int> counts;
    messaging.OnUnreadCountChanged = [&](int count) { counts.push_back(count); };
    publish({"feature1", "feature2", "a", "b"});
    const RichInboxIndex all = index({"feature1", "feature2", "a", "b"});
    // Counts from the index alone, before a post is loaded: 4, with both featured ones.
    messaging.SetUnreadMessageCount(all);
    fetch(all);
    messaging.MarkMessageAsRead(*posts.back());
    // Reading the same post twice must not lower the count twice or store its id twice.
    messaging.MarkMessageAsRead(*posts.back());
    EXPECT_EQ(Preferences::getText("qvxplus_read_messages"), "b");
    fetch(all);
    // The mark is stored apart from the post, so a fetched post gets it again.
    EXPECT_TRUE(posts.back()->isRead);
    messaging.SetUnreadMessageCount(all);
    // The fetch brings 4 down to 3, reading b makes it 2, and the last 3 is again counted from the
    // index: four entries less the read one.
    EXPECT_THAT(counts, ElementsAre(4, 3, 2, 2, 3));  // of the featured ones, only the first is ever on show
}

TEST_F(MessagingTest, ConditionsChooseBetweenForms) {
    publish({"old", "new", "other"});
    const auto form = [&](const std::string& id, int client, std::vector<Condition> conditions) {
        RichInboxIndexEntry entry{.clientVersion = client, .version = 1, .filename = id + ".json"};
        return ConditionalValue{std::move(entry), std::move(conditions)};
    };
    // A percentile is a remainder of division by 100 and so at most 99; 500 is out of reach for
    // any device.
    const Condition never{.constant_int = 500,
                          .type = Condition::Type::compare_greater_equal,
                          .value = Condition::Value::random_percentile};
    // The plain list is there but empty, so whatever arrives comes from posts2.
    RichInboxIndex wanted = index({});
    wanted.posts2 = {{{form("new", 2, {never}), form("old", 1, {never}), form("other", 1, {})}}};
    EXPECT_THAT(fetch(wanted), ElementsAre("old"));
}

TEST_F(MessagingTest, TheCacheForgetsWhatNobodyReads) {
    publish({"a", "b"});
    fetch(index({"a", "b"}));
    const auto file = [this](const char* name) { return player / "LiveopsMessaging/Posts" / name; };
    const auto daysAgo = [](int days) {
        return std::filesystem::file_time_type::clock::now() - std::chrono::hours(24 * days);
    };
    // The age is taken from the time of last writing, so setting it back stands in for waiting.
    // The limit lies between 6 and 8 days.
    std::filesystem::last_write_time(file("a.json"), daysAgo(8));
    std::filesystem::last_write_time(file("b.json"), daysAgo(6));
    // Old files go while frames run, not at a call, so the test runs frames until the old one has
    // gone and then looks whether the newer was spared.
    for (int frame = 0; frame < 5000 && std::filesystem::exists(file("a.json")); ++frame) {
        engine.runFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(std::filesystem::exists(file("a.json")));
    EXPECT_TRUE(std::filesystem::exists(file("b.json")));
}

}  // namespace
