// Runs the game as its players do, each time with a folder of its own.
#pragma once

#include <cstdio>
#include <fstream>
#include <gmock/gmock.h>
#include <string>

#include "service/TemporaryFolder.h"

struct Ending {
    int code;
    std::string output;
};

inline Ending game(const std::string& options, const std::string& environment = "") {
    std::string output;
    std::FILE* pipe = popen((environment + " " GAME_PROGRAM " " + options + " 2>&1").c_str(), "r");
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) output += static_cast<char>(letter);
    return {pclose(pipe), output};
}

struct ProgramTest : testing::Test, TemporaryFolder {};
