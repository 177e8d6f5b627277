// What earlier runs made: the fingerprint of every finished job, and every file that the baker wrote.
#pragma once

#include <map>
#include <set>
#include <string>

#include "Bake.h"

namespace bake {

struct Ledger {
    std::map<std::string, uint64_t> fingerprints;  // by job
    std::set<std::string> files;                   // below the output folder

    bool knows(const Job& job, uint64_t fingerprint) const;  // and its files are still there
};

Ledger readLedger(const Path& outputDir);  // an empty one before the first run
void writeLedger(const Path& outputDir, const Ledger& ledger);

}  // namespace bake
