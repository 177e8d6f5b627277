// The game's content, as the build baked it: files below one folder, named by path without ending
// ("missions/tutorial_normal").
#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/Xml.h"

namespace Resources {

void setFolder(std::filesystem::path folder);
const std::filesystem::path& folder();

// The file itself, with one of the endings, first match first; empty when there is none.
std::filesystem::path find(std::string_view path, std::initializer_list<std::string_view> endings);

// All of these give nothing for a missing file, silently: each caller has its own message for that.
std::optional<std::string> text(std::string_view path);  // .xml, .txt or .json
std::optional<std::vector<std::byte>> bytes(const std::filesystem::path& file);
std::optional<XmlElement> xml(std::string_view path);  // a file that is not XML is reported

// Paths (without ending) of the files directly in a folder, in alphabetical order.
std::vector<std::string> list(std::string_view folderPath);

// What is made of the content goes with its last user. While a level is played it stays: the next crab of a kind that
// has died out should not have to be modelled again.
void keepAll(bool on);  // false: lets go of what was kept
void keep(const std::shared_ptr<const void>& made);

}  // namespace Resources
