// What a player feels of a server that means harm: the whole game, each time with another kind of nonsense from a
// stand-in for the games service. Tells the longest frame from the title on, how much of a frame was the game's own
// work (the rest is waiting, also for a busy machine), and how much memory was needed beyond the title's:
// build-folder/bench/harm_bench [PART OF A NAME]
#include <algorithm>
#include <chrono>
#include <cstdio>  // jpeglib.h needs it before
#include <ctime>
#include <fstream>
#include <functional>
#include <jpeglib.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "engine/frame/Engine.h"
#include "engine/resources/JsonRecord.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Files.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "frontend/GameStart.h"
#include "service/StandIn.h"
#include "service/backend/ServiceSettings.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/HubScreen.h"
#include "service/screens/InboxPostSheet.h"
#include "service/screens/ServiceClasses.h"
#include "service/screens/ServiceOverlay.h"

namespace {

using std::chrono::steady_clock;
constexpr size_t megabyte = 1'000'000;

// Whole copies only, never more than the given bytes: "{}," within 500,000 gives 166,666 copies,
// 499,998 bytes. The text must not be empty, or the loop would not end.
std::string repeated(std::string_view text, size_t bytes) {
    std::string many;
    while (many.size() + text.size() <= bytes) many += text;
    return many;
}

// Twelve megapixels, as a phone's camera makes them.
std::string photograph(int number) {
    constexpr unsigned width = 4000, height = 3000;
    jpeg_compress_struct writer{};
    jpeg_error_mgr errors{};
    writer.err = jpeg_std_error(&errors);
    jpeg_create_compress(&writer);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&writer, &bytes, &size);
    writer.image_width = width;
    writer.image_height = height;
    writer.input_components = 3;
    writer.in_color_space = JCS_RGB;
    jpeg_set_defaults(&writer);
    // Odd numbers become progressive files, for which a decoder has to keep the whole picture's
    // coefficients before it can finish.
    if (number % 2 == 1) jpeg_simple_progression(&writer);
    jpeg_start_compress(&writer, TRUE);
    std::vector<unsigned char> row(size_t{3} * width);
    for (unsigned y = 0; y < height; ++y) {
        // A pattern that changes from byte to byte, so that the file doesn't shrink to almost
        // nothing as one plain colour would. At x = 100 and y = 977 it is 100 + 11 = 111.
        for (unsigned x = 0; x < row.size(); ++x) row[x] = static_cast<unsigned char>((x * y / 977 + x / 9) % 251);
        unsigned char* start = row.data();
        jpeg_write_scanlines(&writer, &start, 1);
    }
    jpeg_finish_compress(&writer);
    jpeg_destroy_compress(&writer);
    // The library allocates the buffer as it grows, and sets address and size for good only in
    // jpeg_finish_compress(). Destroying the writer leaves the buffer to the caller, who has to
    // free it.
    std::string file(reinterpret_cast<char*>(bytes), size);
    free(bytes);
    return file;
}

// What the server has: the sample, and on top of its posts one that a case may change.
struct Offer {
    // Gives the post its one translation, which body() and some of the cases rely on being there.
    explicit Offer(std::filesystem::path place) : folder(std::move(place)) {
        PostTranslation& text = post.translations.emplace_back();
        text.languageCode = "en";
        text.subject = "Harm";
        text.body = "<p>Nothing</p>";
    }

    std::filesystem::path folder;
    Json values;
    // Runs from second 1 to the largest time that 32 bits with a sign can hold, so the date never
    // keeps it from being shown.
    RichInboxPost post{.id = "harm",
                       .group = "harm",
                       .version = 1,
                       .status = "live",
                       .startDatetime = 1,
                       .endDatetime = 2147483647,
                       .sortOrder = 1000};

    std::string& body() { return post.translations.front().body; }
};

// spoil is called when the sample has been copied and its values read, but before the post and the
// values are written. It can therefore change both in memory, and add files to the folder.
struct Case {
    const char* name;
    std::function<void(Offer& offer)> spoil;
};

// A new case needs only an entry here. The name is printed in a column of 42 characters, and is
// what a word on the command line is looked for in.
const Case cases[] = {
    {"none: the sample", [](Offer&) {}},
    {"an index of empty posts",
     [](Offer& offer) { offer.values.set("qvxp_index", "{\"posts\":[" + repeated("{},", megabyte / 2) + "{}]}"); }},
    {"an index of thousands of posts",
     [](Offer& offer) {
         Json index = offer.values["qvxp_index"];
         // All entries name the same file, and they take the place of the sample's posts instead
         // of joining them.
         Json::List posts(3000, Json::Map{{"filename", "harm.json"}, {"version", 1}});
         index.set("posts", std::move(posts));
         offer.values.set("qvxp_index", std::move(index));
     }},
    {"endless rules for journeys",
     [](Offer& offer) {
         // Eleven characters a rule make 45,454 of them, and an empty one closes the list without
         // a comma too many.
         offer.values.set("user_journeys", "{\"userJourneys\":[" + repeated("{\"id\":\"a\"},", megabyte / 2) + "{}]}");
     }},
    {"a remote value of a megabyte", [](Offer& offer) { offer.values.set("x", repeated("\\\"", megabyte - 50'000)); }},
    {"a letter of a megabyte", [](Offer& offer) { offer.body() = repeated("words and words ", megabyte - 5000); }},
    {"one endless word", [](Offer& offer) { offer.body() = repeated("x", megabyte - 5000); }},
    {"thousands of paragraphs", [](Offer& offer) { offer.body() = repeated("<p>x</p>", megabyte - 5000); }},
    {"thousands of pictures", [](Offer& offer) { offer.body() = repeated("<img src='a'>x", megabyte - 5000); }},
    {"thousands of buttons", [](Offer& offer) { offer.body() = repeated("<a href='b'>x</a>", megabyte - 5000); }},
    {"thousands of links", [](Offer& offer) { offer.body() = repeated("<link=a>x</link> ", megabyte - 5000); }},
    {"thousands of marks", [](Offer& offer) { offer.body() = repeated("<b>x</b><size=400%>y</size>", megabyte / 2); }},
    {"long values, put in thousands of times",
     [](Offer& offer) {
         // The value has 500,000 characters and the body 18,518 pairs of placeholders. If each
         // were filled in, the text would come to more than 9 GB.
         offer.values.set("user_journeys", Json::Map{{"experiment_variant", repeated("long ", megabyte / 2)}});
         offer.body() = repeated("{experiment_variant}{token}", megabyte / 2);
     }},
    {"a subject of a megabyte",
     [](Offer& offer) { offer.post.translations.front().subject = repeated("words ", megabyte - 5000); }},
    {"twenty letters of a megabyte",
     [](Offer& offer) {
         // Works on a copy of the index, which has to be set again at the end. The sample's posts
         // and harm.json stay in it.
         Json index = offer.values["qvxp_index"];
         Json::List posts = index["posts"].list();
         offer.body() = repeated("words and words ", megabyte - 5000);
         // Writes 60 files with the same post of almost a megabyte, under names of their own, so
         // that each has to be fetched by itself.
         for (int number = 0; number < 60; ++number) {
             const std::string file = std::to_string(number) + ".json";
             writeFile(offer.folder / "web/posts" / file, writeRecord(offer.post));
             posts.push_back(Json::Map{{"filename", file}, {"version", 1}});
         }
         index.set("posts", std::move(posts));
         offer.values.set("qvxp_index", std::move(index));
     }},
    {"ten photographs of 12 megapixels",
     [](Offer& offer) {
         // Only pictures are wanted, without the paragraph that the post starts with.
         offer.body().clear();
         for (int number = 0; number < 10; ++number) {
             const std::string name = "photograph" + std::to_string(number) + ".jpg";
             writeFile(offer.folder / "web/pictures" / name, photograph(number));
             // Each picture takes 36 MB when unpacked to three bytes a pixel, so all ten would
             // need 360 MB at once. Five of them are progressive.
             offer.body() += "<img src='{server}/pictures/" + name + "'>";
         }
     }},
};

// ---- the game

double memory(std::string_view what) {  // in megabytes
    // Finds the line that starts with the given word and reads the number after the colon; atof
    // skips the blanks and stops at the unit. "VmRSS: 51200 kB" gives 50. Without such a line it
    // is 0.
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(what)) return std::atof(line.substr(line.find(':') + 1).c_str()) / 1024.0;
    return 0.0;
}

// Counts only the processor time of the thread that asks. Sleeping, waiting for the machine and
// the work of other threads are not in it.
double workOfThread() {  // in milliseconds
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

class Game {
public:
    explicit Game(const std::filesystem::path& player)
        : engine({.display = Display::Offscreen,
                  .width = 2400,
                  .height = 1080,
                  .density = 400.0f,
                  .contentFolder = CONTENT_DIR,
                  .dataFolder = player}) {
        connectGame();
        registerServiceClasses();
        Scene::load(0);
    }

    // Runs frames until the condition holds or the time is up, and tells which it was. The
    // condition is asked before each frame, so if it holds already, no frame is run.
    template <class Condition>
    bool runUntil(const Condition& isMet, double seconds) {
        const auto end = steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!isMet() && steady_clock::now() < end) {
            const auto start = steady_clock::now();
            const double workBefore = workOfThread();
            engine.runFrame();
            const std::chrono::duration<double, std::milli> frame = steady_clock::now() - start;
            // Taken before the sleep below, so the pause between frames doesn't count.
            longestFrame = std::max(longestFrame, frame.count());
            mostWork = std::max(mostWork, workOfThread() - workBefore);
            // Keeps to 60 frames a second. After a frame that took longer it returns at once, and
            // lost time isn't made up by shorter pauses.
            std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
        }
        return isMet();
    }
    void run(double seconds) {
        runUntil([] { return false; }, seconds);
    }

    Engine engine;
    // The highest of any single frame, not sums. They may come from different frames.
    double longestFrame = 0.0, mostWork = 0.0;  // milliseconds
};

// Waits at the title for what comes, looks at the list, and reads the first post to its end.
void play(const std::filesystem::path& player, int report) {
    Game game(player);
    // In the first frames there may be neither a menu system nor a screen yet.
    const auto isAtTitle = [] {
        const UI_MenuSystem* menus = UI_MenuSystem::instance();
        return menus && menus->getCurrentScreen() && menus->getCurrentScreen()->screenKey == "mainMenu";
    };
    game.runUntil(isAtTitle, 20.0);
    game.run(0.5);
    // Forgets the frames in which the game was loaded, so that only those from the title on are
    // reported.
    game.longestFrame = game.mostWork = 0.0;
    const double before = memory("VmRSS");
    // Sets VmHWM, the peak, back to what is in use now. Otherwise a higher peak from loading would
    // hide what the posts need. The file is closed at the end of this statement, so the order
    // takes effect before the next frame.
    std::ofstream("/proc/self/clear_refs") << "5";  // the peak starts anew

    const auto hasPosts = [] { return !QuivexManager::Instance()->posts().empty(); };
    // Goes on after 12 seconds even if no post has come; then only the list is shown and measured.
    game.runUntil(hasPosts, 12.0);
    theService().ShowRichInbox();
    game.run(1.0);
    if (hasPosts()) theService().ShowRichInbox(QuivexManager::Instance()->posts().front());
    // Looked up anew each time and never kept, since the sheet may close while frames run.
    const auto sheet = [] { return ServiceOverlay::instance()->object().getBelow<InboxPostSheet>(); };
    if (game.runUntil([&] { return sheet() != nullptr; }, 10.0)) {
        game.run(1.0);
        // Goes from top to bottom in 61 steps, about three seconds in all; step 30 is the middle.
        // The length is asked for at each step, so a sheet that grows meanwhile is still read to
        // its end.
        for (int step = 0; step <= 60 && sheet(); ++step) {
            sheet()->scroll()->jumpTo(sheet()->scroll()->length() * static_cast<float>(step) / 60.0f);
            game.run(0.05);
        }
        game.run(1.0);
    }
    // Goes straight to the descriptor that measure() kept, as standard output leads nowhere by
    // now. Nothing is buffered either, which matters because _exit() flushes no streams.
    dprintf(report, "%10.0f %10.0f %12.0f\n", game.longestFrame, game.mostWork, memory("VmHWM") - before);
    _exit(0);  // the bench looks at the game while it plays, not at its end
}

void measure(const Case& one) {
    // mkdtemp() writes the folder's real name over the six X, so it needs a string that can be
    // changed.
    std::string name = std::filesystem::temp_directory_path() / "harmXXXXXX";
    Offer offer(mkdtemp(name.data()));
    // Each case spoils a fresh copy, so neither the sample nor the next case is touched.
    std::filesystem::copy(SOURCE_DIR "/tools/service/sample", offer.folder, std::filesystem::copy_options::recursive);
    offer.values = Json::parse(readFile(offer.folder / "values.json").value_or("")).value_or(Json());
    Json index = offer.values["qvxp_index"];
    Json::List posts = index["posts"].list();
    // Joins the sample's own posts before the case has its turn, so a case may still replace the
    // whole index.
    posts.push_back(Json::Map{{"filename", "harm.json"}, {"version", 1}});
    index.set("posts", std::move(posts));
    offer.values.set("qvxp_index", std::move(index));
    offer.values.set("required_app_version", "");
    one.spoil(offer);
    writeFile(offer.folder / "web/posts/harm.json", writeRecord(offer.post));
    writeFile(offer.folder / "values.json", offer.values.write());

    // The game has a process of its own, so that the server's memory is not its own. It starts before the server, for
    // a process with threads can't be doubled.
    std::printf("%-42s", one.name);
    // Before the fork: a name still in the buffer would be copied into the child and printed a
    // second time when it reopens stdout.
    std::fflush(stdout);
    // Brings the server's settings to the game, which is started before there are any.
    int line[2];
    if (pipe(line) != 0) return;
    const pid_t game = fork();
    if (game == 0) {
        char settings[4096] = "";
        // Waits here until the server is up and has sent its settings. One byte is left over, so
        // that the text ends with a zero.
        if (read(line[0], settings, sizeof settings - 1) <= 0) _exit(1);
        ServiceSettings::useFile(settings);
        // Keeps the way to the real output before the game's own messages are sent to nowhere.
        // Only the line of results goes through it.
        const int report = dup(STDOUT_FILENO);
        if (!std::freopen("/dev/null", "w", stdout) || !std::freopen("/dev/null", "w", stderr)) _exit(1);
        // Never returns, so the child doesn't reach the server's part below.
        play(offer.folder / "player", report);
    }
    {
        StandIn server(offer.folder);
        server.setManners({.secondsLate = 2.0f, .toWhom = "firebase:fetch"});  // while the title is there
        const std::string settings = server.settings();
        if (write(line[1], settings.data(), settings.size()) < 0) return;
        // The server has to live as long as the game plays, and ends with this block, before its
        // folder is removed.
        waitpid(game, nullptr, 0);
    }
    close(line[0]);
    close(line[1]);
    std::filesystem::remove_all(offer.folder);
}

}  // namespace

int main(int count, char** words) {
    // The widths are those that measure() and play() print with, so that the columns stand below
    // their titles.
    std::printf("%-42s%10s %10s %12s\n", "harm", "frame, ms", "work, ms", "memory, MB");
    // Without a word all cases run; otherwise those whose name contains it. "letter" runs two: the
    // single letter of a megabyte and the twenty.
    for (const Case& one : cases)
        if (count < 2 || std::string_view(one.name).find(words[1]) != std::string_view::npos) measure(one);
}
