// The player's stored values: whole numbers, floats and texts under text keys.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Preferences {

// Reads the file. Only values that are neither number nor text are lost. A corrupt file is kept aside, and what was
// last stored for good takes its place. Nothing is written while another game uses the folder, nor after it has changed
// the file, nor if the file can't be opened. Each of these is reported.
void open(std::filesystem::path folder);
void openInMemory();  // for tests: nothing is read or written

// A key that holds another type gives the default, as a missing one does.
int getInt(std::string_view key, int otherwise = 0);
float getFloat(std::string_view key, float otherwise = 0.0f);
std::string getText(std::string_view key, std::string_view otherwise = "");
bool has(std::string_view key);

void setInt(std::string_view key, int value);
void setFloat(std::string_view key, float value);
void setText(std::string_view key, std::string_view value);
void remove(std::string_view key);
void removeAll();

// Writes what changed, in less than a millisecond; a crash or a full disk never loses the old file. False if it cannot.
bool flush();

// The same, and from now on a power cut loses nothing of it, either. It waits for the disk: for moments in which nobody
// looks. Each start does it, too.
void flushForGood();

const std::filesystem::path& folder();  // for files of the game's own; empty when in memory

}  // namespace Preferences
