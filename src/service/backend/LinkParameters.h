// What a link's query says. Names count whatever their letters' case; texts that are no links say nothing.
#pragma once

#include <string>
#include <string_view>

std::string GetURLParam(const std::string& url, std::string_view paramKey);  // decoded; empty for an unknown one
std::string SetURLParam(const std::string& url, std::string_view key, std::string_view value);  // the link with it
