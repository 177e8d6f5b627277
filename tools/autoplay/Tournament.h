// Many battles at once, as many as the machine has processors. Each has a process of its own, so that none can disturb
// another.
#pragma once

#include <functional>
#include <vector>

#include "Match.h"

// The call comes once for each battle, in their order. One that crashed has that among its errors.
void playAll(const std::vector<MatchOrder>& battles,
             const std::function<void(const MatchOrder&, const MatchResult&)>& whenOver);
