// A folder for one test. Declare it before the game, which may write until it has ended.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>

struct TemporaryFolder {
    TemporaryFolder() {
        std::string name = testing::TempDir() + "serviceXXXXXX";
        folder = mkdtemp(name.data());
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path folder;
};
