/*
 * Keeps the ledger between runs as a text file in the output folder, one entry per line: a
 * fingerprint in hex or the word "file", then a name.
 */
#include "Ledger.h"

#include <algorithm>
#include <fmt/format.h>
#include <sstream>

namespace bake {
namespace {

constexpr std::string_view fileName = ".baked";

}  // namespace

bool Ledger::knows(const Job& job, uint64_t fingerprint) const {
    const auto known = fingerprints.find(job.name);
    // A matching fingerprint isn't enough: if an output was deleted, the job counts as unknown.
    return known != fingerprints.end() && known->second == fingerprint &&
           std::ranges::all_of(job.outputs, [](const Path& output) { return std::filesystem::exists(output); });
}

Ledger readLedger(const Path& outputDir) {
    Ledger ledger;
    if (!std::filesystem::exists(outputDir / fileName)) return ledger;
    std::istringstream lines(readFile(outputDir / fileName));
    // The name is the rest of the line, so it may contain spaces.
    for (std::string kind, value; lines >> kind && std::getline(lines >> std::ws, value);) {
        if (kind == "file")
            ledger.files.insert(value);
        else
            ledger.fingerprints[value] = std::stoull(kind, nullptr, 16);
    }
    return ledger;
}

void writeLedger(const Path& outputDir, const Ledger& ledger) {
    std::string text;
    for (const auto& [job, fingerprint] : ledger.fingerprints) text += fmt::format("{:016x} {}\n", fingerprint, job);
    for (const std::string& name : ledger.files) text += fmt::format("file {}\n", name);
    writeFile(outputDir / fileName, text);
}

}  // namespace bake
