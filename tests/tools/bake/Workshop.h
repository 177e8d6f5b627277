// A small content folder of its own for one test, and what the baker makes of it.
#pragma once

#include <cstdio>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

#include "bake/Bake.h"

class Workshop {
public:
    Workshop() {
        std::string pattern = std::filesystem::temp_directory_path() / "workshop-XXXXXX";
        root = mkdtemp(pattern.data());
    }
    Workshop(const Workshop&) = delete;
    ~Workshop() { std::filesystem::remove_all(root); }

    bake::Path sources() const { return root / "content"; }
    bake::Path output() const { return root / "baked"; }
    void write(const std::string& name, const std::string& text) const { bake::writeFile(sources() / name, text); }

    // One kind of content, here and now. The result is the first mistake found, without the folder's name.
    std::string bakeKind(void (*planKind)(bake::Plan&)) const {
        try {
            bake::Plan plan(sources(), output());
            planKind(plan);
            for (const bake::Job& job : plan.jobs) job.run();
            return "";
        } catch (const bake::SourceError& error) {
            const std::string message = error.what(), folder = sources().string() + "/";
            return message.starts_with(folder) ? message.substr(folder.size()) : message;
        }
    }

    // Everything, by the program itself. The result is what it says, and "failed" if the build would.
    std::string bakeAll() const {
        const std::string command = BAKE_PROGRAM " " + sources().string() + " " + output().string() + " 2>&1";
        std::string said;
        FILE* program = popen(command.c_str(), "r");
        for (int letter; (letter = fgetc(program)) != EOF;) said += static_cast<char>(letter);
        return pclose(program) == 0 ? said : said + "failed";
    }

private:
    bake::Path root;
};
