// bake SOURCES OUTPUT: brings the resource folder up to date with content/.
#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <fmt/format.h>
#include <iostream>
#include <mutex>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

#include "Bake.h"
#include "Ledger.h"

namespace {

using namespace bake;

// One bake at a time in a folder: a second one waits, and then finds everything done.
class FolderLock {
public:
    explicit FolderLock(const Path& folder) {
        std::filesystem::create_directories(folder);
        handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (handle < 0 || flock(handle, LOCK_EX) != 0) throw std::runtime_error("cannot lock " + folder.string());
    }
    FolderLock(const FolderLock&) = delete;
    ~FolderLock() { close(handle); }

private:
    int handle;
};

// All mistakes are told at the end, in the same order every time. Two jobs that read one source find the same ones.
class Mistakes {
public:
    void findIn(const std::string& what, const auto& work) {
        try {
            work();
        } catch (const std::runtime_error& error) {
            add(error.what());
        } catch (const std::exception& error) {  // not foreseen, such as no memory for an absurd number
            add(fmt::format("{}: {}", what, error.what()));
        }
    }
    const std::set<std::string>& all() const { return texts; }

private:
    void add(std::string text) {
        const std::scoped_lock lock(guard);
        texts.insert(std::move(text));
    }

    std::mutex guard;
    std::set<std::string> texts;
};

void onAllCores(size_t count, const auto& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& worker : workers)
        worker = std::jthread([&] {
            for (size_t index; (index = next++) < count;) work(index);
        });
}

// A changed baker may make other files of the same sources, so it counts as one of them.
uint64_t fingerprintOf(const Job& job, uint64_t baker) {
    uint64_t hash = fingerprint(job.recipe, baker);
    for (const Path& input : job.inputs)
        hash = fingerprint(readFile(input), fingerprint(input.filename().string(), hash));
    return hash;
}

std::set<std::string> filesOf(const Plan& plan) {
    std::set<std::string> files;
    for (const Job& job : plan.jobs)
        for (const Path& output : job.outputs) {
            const std::string file = output.lexically_relative(plan.outputDir).string();
            if (!files.insert(file).second)
                throw std::runtime_error(fmt::format("{}: something else is called {}, too", job.name, file));
        }
    return files;
}

int bakeAll(const Path& sources, const Path& output) {
    if (!std::filesystem::is_directory(sources)) throw std::runtime_error("there is no folder " + sources.string());
    const FolderLock lock(output);
    Plan plan(std::filesystem::absolute(sources), std::filesystem::absolute(output));
    Mistakes mistakes;
    for (const auto planKind : {planSprites, planTextures, planFonts, planSounds, planVoices, planMissions, planTowers,
                                planEncyclopedia, planDocuments})
        mistakes.findIn("content", [&] { planKind(plan); });
    const std::set<std::string> files = filesOf(plan);

    const Ledger before = readLedger(plan.outputDir);
    Ledger after{.fingerprints = {}, .files = before.files};
    after.files.insert(files.begin(), files.end());
    std::mutex guard;  // of `after` and `changed`
    std::vector<std::pair<const Job*, uint64_t>> changed;
    const uint64_t baker = fingerprint(readFile("/proc/self/exe"));
    onAllCores(plan.jobs.size(), [&](size_t index) {
        const Job& job = plan.jobs[index];
        mistakes.findIn(job.name, [&] {
            const uint64_t hash = fingerprintOf(job, baker);
            const std::scoped_lock held(guard);
            if (before.knows(job, hash))
                after.fingerprints[job.name] = hash;
            else
                changed.emplace_back(&job, hash);
        });
    });
    const size_t upToDate = after.fingerprints.size();

    // Written before the work as well, or what an interrupted run has half done would pass for finished.
    if (!changed.empty()) writeLedger(plan.outputDir, after);
    onAllCores(changed.size(), [&](size_t index) {
        const auto& [job, hash] = changed[index];
        mistakes.findIn(job->name, [&] {
            job->run();
            const std::scoped_lock held(guard);
            after.fingerprints[job->name] = hash;
        });
    });

    // After a mistake the game can still be played with what was there before.
    if (mistakes.all().empty()) {
        for (const std::string& file : before.files)
            if (!files.contains(file)) std::filesystem::remove(plan.outputDir / file);
        after.files = files;
    }
    writeLedger(plan.outputDir, after);

    for (const std::string& mistake : mistakes.all()) std::cerr << mistake << '\n';
    std::cout << fmt::format("content: {} baked, {} up to date{}\n", after.fingerprints.size() - upToDate, upToDate,
                             mistakes.all().empty() ? "" : "; the rest stays as it was until the mistakes are mended");
    return mistakes.all().empty() ? 0 : 1;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount != 3) {
        std::cerr << "usage: bake SOURCES OUTPUT\n";
        return 2;
    }
    try {
        return bakeAll(arguments[1], arguments[2]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
