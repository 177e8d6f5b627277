// Texts that the company changes without a new version of the game.
//
// Fetched values are put aside until they are activated. The activated ones hold at the next start as well, before
// anything is fetched.
#pragma once

#include <ctime>
#include <string>
#include <string_view>

#include "engine/routines/Task.h"

struct RemoteValue {
    enum class Source { Static, Default, Remote };

    std::string text;  // empty unless it is remote
    Source source = Source::Static;
};

struct RemoteFetch {
    enum class Status { Success, Failure, Pending };  // pending: none has ended yet

    Status status = Status::Pending;
    std::time_t time = 0;  // of the last success
};

class RemoteValues {
public:
    virtual ~RemoteValues() = default;

    virtual Task<void> fetch() = 0;  // always ends, within some seconds
    virtual RemoteFetch lastFetch() const = 0;
    virtual Task<void> activate() = 0;
    virtual RemoteValue value(std::string_view key) const = 0;
};
