// Which posts a player sees, and in which order.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "service/messaging/RichInboxFetchOptions.h"
#include "service/messaging/RichInboxPost.h"

using Posts = std::vector<std::shared_ptr<RichInboxPost>>;

// Each post that is left out is logged with the reason.
Posts filterPosts(const Posts& posts, const RichInboxFetchOptions& player);

// By sortOrder, then the latest first, then by id: always the same order.
void sortPosts(Posts& posts);

// ">=1.2.0" and "<1.2.0" name the versions of the game that may show a post; all else lets every version pass.
bool passesVersionFilter(std::string_view filter, std::string_view appVersion);
