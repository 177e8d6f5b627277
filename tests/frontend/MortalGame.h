// A game on a device of its own, which can end it at any moment without a word, as devices do.
#pragma once

#include <optional>

#include "framework/Stage.h"
#include "frontend/PlayedGame.h"

class MortalGame {
public:
    ~MortalGame() { game.reset(); }

    PlayedGame* operator->() { return &*game; }
    PlayedGame& operator*() { return *game; }

    bool start() {
        game.emplace(device());
        return game->waitFor("mainMenu");
    }
    void kill() {
        const std::filesystem::path asItWas = content.folder() / "copy";
        std::filesystem::copy(device(), asItWas, std::filesystem::copy_options::recursive);
        game.reset();  // which may still write
        std::filesystem::remove_all(device());
        std::filesystem::rename(asItWas, device());
    }

private:
    std::filesystem::path device() const { return content.folder() / "device"; }

    TestContent content;
    std::optional<PlayedGame> game;
};
