// The shared part of the baker: jobs that turn sources in content/ into files the game reads.
//
// Each kind of content (sprites, fonts, sounds ...) has a source file of its own with one plan function. A plan looks
// at the sources and adds jobs; a job runs only when its inputs, its recipe or the baker itself have changed. The same
// input gives the same bytes, whatever the machine's language, time or number of cores.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace bake {

using Path = std::filesystem::path;

// A mistake in a source, shown as "content/sprites/x.svg:12: expected ...". Line 0 means the file as a whole.
class SourceError : public std::runtime_error {
public:
    SourceError(const Path& file, int line, const std::string& expected);
};

struct Job {
    std::string name;           // its own, such as "sheet ui_01"
    std::vector<Path> inputs;   // absolute; a job runs again when one of them changes
    std::vector<Path> outputs;  // below the output folder; all of them, so that stale ones can be removed
    std::string recipe;         // what else the outputs depend on, if anything does
    std::function<void()> run;  // writes the outputs; may run beside other jobs; throws SourceError
};

class Plan {
public:
    Plan(Path sourceDir, Path outputDir) : sourceDir(std::move(sourceDir)), outputDir(std::move(outputDir)) {}

    const Path sourceDir;  // content/
    const Path outputDir;  // the resource folder; paths in it are the ones the game uses, plus an ending
    std::vector<Job> jobs;

    void add(Job job) { jobs.push_back(std::move(job)); }
};

// The files below a folder with one of the endings, in a fixed order; none when the folder is missing.
std::vector<Path> filesBelow(const Path& folder, std::initializer_list<std::string_view> endings);

std::string readFile(const Path& file);
// Creates the folders on the way; the file is there whole or not at all.
void writeFile(const Path& file, std::string_view content);

uint64_t fingerprint(std::string_view bytes, uint64_t seed = 0);
// Line (from 1) of an offset into a text, for messages.
int lineAt(std::string_view text, std::ptrdiff_t offset);

// One function for each kind of content; main.cpp calls them all.
void planSprites(Plan& plan);       // sprites/<sheet>/*.svg -> spritesheets/<sheet>{,@2x}.{xml,png}
void planTextures(Plan& plan);      // textures/**.svg -> textures/**.png
void planFonts(Plan& plan);         // fonts/*.xml -> bitmapFonts/<font>.{xml,png}, fonts/<font>*
void planSounds(Plan& plan);        // sounds/, music/ -> Sound/, Music/
void planVoices(Plan& plan);        // voices/ -> hero_voices/<class>/<type>/
void planMissions(Plan& plan);      // missions/ and balance.xml -> missions/<map>_<type>.xml
void planTowers(Plan& plan);        // towers.xml and balance.xml -> data/gamedata.xml
void planEncyclopedia(Plan& plan);  // checks Encyclopedia/, which is copied with the other documents
void planDocuments(Plan& plan);     // XML and texts that are checked for form and copied as they are

}  // namespace bake
