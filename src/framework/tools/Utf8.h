// Texts as characters: our strings hold UTF-8, fonts know letters by code point.
#pragma once

#include <string>
#include <string_view>

// Takes the first character off a text that has one. A broken byte counts as U+FFFD.
int takeCodePoint(std::string_view& text);

std::string_view firstCharacters(std::string_view text, int count);     // all of a shorter text
std::string_view wholeCharacters(std::string_view text, size_t bytes);  // as many as have room in so many bytes

std::string toUtf8(int codePoint);
