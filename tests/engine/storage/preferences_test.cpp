/*
 * Checks that preferences survive being written and opened again, and that trouble with the files
 * costs as little as possible. Each test gets its own temporary folder, sets values, flushes them
 * and opens the folder again to see what was really stored. Besides preferences.json there is
 * preferences-last.json, a copy that open() makes and falls back on when the main file is broken.
 * Broken files are moved to numbered names. Further tests put a full disk, another game or an
 * obstacle in the way.
 */
#include "engine/storage/Preferences.h"

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <unistd.h>

#include "engine/log/Log.h"

using testing::SizeIs;

namespace {

// As long as this lives, no file can grow.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit drops to 0; the hard one stays, as a process without privileges
        // could not raise it again.
        const rlimit none{.rlim_cur = 0, .rlim_max = before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() {
        // The limit goes up before the old handler returns, or a write in between could raise the
        // signal and end the process.
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }

private:
    rlimit before{};
    // Initialised before the constructor's body lowers the limit. By default this signal ends the
    // process.
    void (*const handler)(int) = std::signal(SIGXFSZ, SIG_IGN);  // writing then fails, as on a full disk
};

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() { Preferences::open(folder); }
    ~PreferencesTest() override {
        // Lets go of the folder before it is deleted.
        Preferences::openInMemory();
        std::filesystem::remove_all(folder);
    }

    static std::filesystem::path makeFolder() {
        std::string name = testing::TempDir() + "preferencesXXXXXX";
        // mkdtemp() writes the final name over the six X, so it needs a buffer that can be
        // changed.
        return mkdtemp(name.data());
    }

    // Declared before file, which is built from it.
    const std::filesystem::path folder = makeFolder();
    const std::filesystem::path file = folder / "preferences.json";
};

TEST_F(PreferencesTest, ValuesComeBackWithTheirTypes) {
    Preferences::setInt("coins", -7);
    Preferences::setFloat("volume", 0.1f);
    Preferences::setFloat("whole", 2.0f);
    // JSON has no number for infinity, yet the flush must succeed.
    Preferences::setFloat("endless", std::numeric_limits<float>::infinity());
    Preferences::setText("name", "Zoë \"the\" hero\n");
    ASSERT_TRUE(Preferences::flush());
    Preferences::setInt("coins", -8);
    ASSERT_TRUE(Preferences::flush());

    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), -8);
    EXPECT_EQ(Preferences::getFloat("volume"), 0.1f);
    EXPECT_EQ(Preferences::getFloat("whole"), 2.0f);
    // 2.0 has no fraction but must come back as a float, so asking for an int gives the default.
    EXPECT_EQ(Preferences::getInt("whole", 5), 5);  // of another type
    EXPECT_EQ(Preferences::getFloat("coins", 5.0f), 5.0f);
    EXPECT_EQ(Preferences::getText("name"), "Zoë \"the\" hero\n");
    EXPECT_EQ(Preferences::getText("nothing", "default"), "default");
}

TEST_F(PreferencesTest, ABrokenFileIsKeptAsideAndReported) {
    // Cut short, an array, empty and a bare number: none is a JSON object. No good file was opened
    // before, so there is no copy to fall back on.
    for (const char* content : {"{\"coins\": 12", "[1, 2]", "", "12"}) {
        std::ofstream(file) << content;
        const LogCapture log;
        Preferences::open(folder);
        EXPECT_FALSE(Preferences::has("coins")) << content;
        EXPECT_THAT(log.texts(LogLevel::Error), SizeIs(1)) << content;
        EXPECT_FALSE(std::filesystem::exists(file));
    }
    // The numbers count up, so the first broken file is not overwritten by the three that follow.
    std::ifstream first(folder / "preferences-broken-1.json");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(first), {}), "{\"coins\": 12");
    EXPECT_TRUE(std::filesystem::exists(folder / "preferences-broken-4.json"));
}

TEST_F(PreferencesTest, WhatWasKnownAtTheLastStartReplacesABrokenFile) {
    Preferences::setInt("coins", 12);
    ASSERT_TRUE(Preferences::flush());
    // Opening the sound file makes the copy that the loop relies on.
    Preferences::open(folder);
    // The second round shows that the first recovery did not spoil the copy.
    for (int start = 0; start < 2; ++start) {
        std::ofstream(file) << "";  // as after a power cut
        const LogCapture log;
        Preferences::open(folder);
        EXPECT_EQ(Preferences::getInt("coins"), 12);
        EXPECT_TRUE(Preferences::flush());
        EXPECT_TRUE(std::filesystem::exists(file));
    }
}

TEST_F(PreferencesTest, WhatIsStoredForGoodOutlastsAPowerCut) {
    // Nothing is opened between these writes and the damage, so flushForGood() must have renewed
    // the copy itself, the second time as well.
    for (const int coins : {12, 13}) {
        Preferences::setInt("coins", coins);
        Preferences::flushForGood();
    }
    std::ofstream(file) << "";
    const LogCapture log;
    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), 13);
}

// Another game that runs on the folder until this ends.
struct OtherGame {
    // flock() locks belong to the open file description, so this descriptor shuts out others even
    // within one process. LOCK_NB fails at once instead of waiting.
    explicit OtherGame(const std::filesystem::path& folder) : descriptor(::open(folder.c_str(), O_RDONLY)) {
        EXPECT_EQ(::flock(descriptor, LOCK_EX | LOCK_NB), 0);
    }
    ~OtherGame() { ::close(descriptor); }
    const int descriptor;
};

TEST_F(PreferencesTest, ASecondGameOnTheFolderWritesOnceTheFirstHasEnded) {
    Preferences::setInt("coins", 12);
    ASSERT_TRUE(Preferences::flush());
    // Gives up the lock on the folder, which OtherGame could not take otherwise.
    Preferences::openInMemory();
    const LogCapture log;
    {
        const OtherGame first(folder);
        Preferences::open(folder);
        EXPECT_TRUE(log.has("Another game runs on"));
        EXPECT_EQ(Preferences::getInt("coins"), 12);
        Preferences::setInt("coins", 13);
        EXPECT_FALSE(Preferences::flush());
    }
    // The value refused above was kept and is written now that the lock is free.
    EXPECT_TRUE(Preferences::flush());
    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), 13);
}

TEST_F(PreferencesTest, ASecondGameLeavesWhatTheFirstHasStored) {
    Preferences::openInMemory();
    const LogCapture log;
    {
        const OtherGame first(folder);
        Preferences::open(folder);
        // Written after open() has read the folder, so a flush would overwrite coins this game has
        // never seen.
        std::ofstream(file) << "{\"coins\": 50}";
    }
    Preferences::setInt("coins", 1);
    EXPECT_FALSE(Preferences::flush());
    // The refusal must not wear off after the first attempt.
    EXPECT_FALSE(Preferences::flush());
    EXPECT_TRUE(log.has("Another game has changed"));
    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), 50);
}

TEST_F(PreferencesTest, OnlyThePlayerCanReadHisFiles) {
    // Created with ordinary permissions, which the next flush must not take over.
    std::ofstream(folder / "preferences.json.new") << "left by a crash";
    Preferences::setText("session", "secret");
    ASSERT_TRUE(Preferences::flush());
    Preferences::open(folder);  // copies it
    int files = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        using enum std::filesystem::perms;
        EXPECT_EQ(entry.status().permissions(), owner_read | owner_write) << entry.path();
        ++files;
    }
    // The main file and its copy; the leftover is gone.
    EXPECT_EQ(files, 2);
}

TEST_F(PreferencesTest, AFullDiskTakesNeitherFile) {
    Preferences::setInt("coins", 12);
    ASSERT_TRUE(Preferences::flush());
    // Makes the copy while there is still room, so that both files have something to lose.
    Preferences::open(folder);
    {
        const FullDisk disk;
        const LogCapture log;
        Preferences::open(folder);
        EXPECT_TRUE(log.has("preferences-last.json cannot be written"));
        Preferences::setInt("coins", 13);
        EXPECT_FALSE(Preferences::flush());
    }
    for (const char* name : {"preferences.json", "preferences-last.json"}) {
        std::ifstream stream(folder / name);
        EXPECT_EQ(std::string(std::istreambuf_iterator<char>(stream), {}), "{\n \"coins\": 12\n}\n") << name;
    }
}

TEST_F(PreferencesTest, AFileThatCannotBeOpenedStays) {
    std::filesystem::create_symlink(file, file);  // leads nowhere, even for an administrator
    const LogCapture log;
    Preferences::open(folder);
    Preferences::setInt("coins", 2);
    // What could not be read must not be replaced either, as it may hold values.
    EXPECT_FALSE(Preferences::flush());
    EXPECT_TRUE(std::filesystem::is_symlink(file));
    EXPECT_THAT(log.texts(LogLevel::Error), SizeIs(1));
}

TEST_F(PreferencesTest, AValueOfAnUnexpectedTypeTakesNothingElseAlong) {
    // The last three are numbers out of range: 99999999999 exceeds a 32-bit int, 1e300 a float,
    // and 18446744073709551615 is 2^64 - 1.
    for (const char* odd : {"{}", "[1]", "true", "99999999999", "1e300", "18446744073709551615"}) {
        std::ofstream(file) << "{\"coins\": 12, \"gems\": " << odd << ", \"name\": \"Zoë\"}";
        const LogCapture log;
        Preferences::open(folder);
        EXPECT_EQ(Preferences::getInt("coins"), 12) << odd;
        EXPECT_EQ(Preferences::getText("name"), "Zoë") << odd;
        EXPECT_FALSE(Preferences::has("gems")) << odd;
        EXPECT_TRUE(log.has("gems is forgotten")) << odd;
    }
}

TEST_F(PreferencesTest, WhatCannotBeWrittenLeavesTheOldFile) {
    Preferences::setInt("coins", 1);
    ASSERT_TRUE(Preferences::flush());
    std::filesystem::create_directory(folder / "preferences.json.new");  // in the way of the new file
    Preferences::setInt("coins", 2);
    {
        const LogCapture log;
        EXPECT_FALSE(Preferences::flush());
        EXPECT_TRUE(log.has("cannot be written"));
    }
    std::filesystem::remove(folder / "preferences.json.new");

    // Opening drops the unsaved 2 and reads the file, which still holds 1.
    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), 1);
}

TEST_F(PreferencesTest, ChangesAreKeptForTheNextFlushWhenOneFails) {
    std::filesystem::remove_all(folder);
    Preferences::setInt("coins", 2);
    {
        const LogCapture log;
        EXPECT_FALSE(Preferences::flush());
    }
    std::filesystem::create_directory(folder);
    // Nothing was set since the failure, so this writes the change kept from before.
    EXPECT_TRUE(Preferences::flush());
    Preferences::open(folder);
    EXPECT_EQ(Preferences::getInt("coins"), 2);
}

}  // namespace
