// bake SOURCES OUTPUT: brings the resource folder up to date with content/.
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "Bake.h"

namespace {

using namespace bake;

constexpr std::string_view ledgerName = ".baked";

// What the last run made: a job's fingerprint, and every file it wrote.
struct Ledger {
    std::map<std::string, uint64_t> fingerprints;
    std::set<std::string> files;
};

Ledger readLedger(const Path& file) {
    Ledger ledger;
    if (!std::filesystem::exists(file)) return ledger;
    std::istringstream lines(readFile(file));
    for (std::string kind, value; lines >> kind && std::getline(lines >> std::ws, value);) {
        if (kind == "file")
            ledger.files.insert(value);
        else
            ledger.fingerprints[value] = std::stoull(kind, nullptr, 16);
    }
    return ledger;
}

void writeLedger(const Path& file, const Ledger& ledger) {
    std::string text;
    for (const auto& [job, hash] : ledger.fingerprints) text += fmt::format("{:016x} {}\n", hash, job);
    for (const std::string& name : ledger.files) text += fmt::format("file {}\n", name);
    writeFile(file, text);
}

uint64_t fingerprintOf(const Job& job) {
    uint64_t hash = fingerprint(job.recipe);
    for (const Path& input : job.inputs)
        hash = fingerprint(readFile(input), fingerprint(input.filename().string(), hash));
    return hash;
}

bool isUpToDate(const Job& job, uint64_t hash, const Ledger& before) {
    const auto known = before.fingerprints.find(job.name);
    return known != before.fingerprints.end() && known->second == hash &&
           std::ranges::all_of(job.outputs, [](const Path& output) { return std::filesystem::exists(output); });
}

int bakeAll(const Path& sources, const Path& output) {
    Plan plan(std::filesystem::absolute(sources), std::filesystem::absolute(output));
    planSprites(plan);
    planTextures(plan);
    planFonts(plan);
    planSounds(plan);
    planVoices(plan);
    planMissions(plan);
    planTowers(plan);
    planDocuments(plan);

    const Ledger before = readLedger(plan.outputDir / ledgerName);
    Ledger after;
    std::mutex guard;  // of `after` and of the console
    std::atomic<size_t> next = 0;
    std::atomic<int> made = 0, failed = 0;
    const auto work = [&] {
        for (size_t index; (index = next++) < plan.jobs.size();) {
            const Job& job = plan.jobs[index];
            try {
                const uint64_t hash = fingerprintOf(job);
                if (!isUpToDate(job, hash, before)) {
                    job.run();
                    ++made;
                }
                const std::scoped_lock lock(guard);
                after.fingerprints[job.name] = hash;
            } catch (const std::exception& error) {
                const std::scoped_lock lock(guard);
                std::cerr << error.what() << '\n';
                ++failed;
            }
        }
    };
    {
        std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
        for (std::jthread& worker : workers) worker = std::jthread(work);
    }

    for (const Job& job : plan.jobs)
        for (const Path& file : job.outputs)
            after.files.insert(std::filesystem::relative(file, plan.outputDir).string());
    for (const std::string& file : before.files)
        if (!after.files.contains(file)) std::filesystem::remove(plan.outputDir / file);
    writeLedger(plan.outputDir / ledgerName, after);

    std::cout << fmt::format("content: {} baked, {} up to date\n", made.load(),
                             plan.jobs.size() - static_cast<size_t>(made + failed));
    return failed == 0 ? 0 : 1;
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
