// Sounds of a test's own, and a pool of sources to play them on. Every recording lasts half a second, but for "long":
// ten.
#pragma once

#include <algorithm>
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "audio/AudioClasses.h"
#include "audio/AudioManager.h"
#include "audio/ISound.h"
#include "audio/SoundTable.h"
#include "engine/audio/Recordings.h"
#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

struct SoundStage : testing::Test {
    SoundStage() {
        for (const char* name : {"a", "b", "c"}) recordings.write(name, 0.5);
        recordings.write("long", 10.0);
        registerAudioClasses();
        SoundTable::forgetAll();
        pool = SceneObject::create("sounds").add<AudioManager>();
    }
    ~SoundStage() override { SoundTable::forgetAll(); }

    void write(const std::string& path, std::string_view text) const {
        std::filesystem::create_directories((recordings.folder / path).parent_path());
        std::ofstream(recordings.folder / path) << text;
    }
    void describe(std::string_view sounds) const { write("data/cues.xml", fmt::format("<cues>{}</cues>", sounds)); }

    std::shared_ptr<SoundPlaybackContext> play(std::string_view name) const {
        ISound* sound = ISound::named(name);
        return sound ? sound->Play(pool.get(), {}) : nullptr;
    }

    void run(float seconds) {
        for (int frames = static_cast<int>(std::lround(seconds * 60.0f)); frames > 0; --frames) engine.runFrame();
    }

    // What plays now, in the order of the sources.
    std::vector<const AudioSource*> sources() const {
        std::vector<const AudioSource*> found;
        for (const AudioSource* source : Scene::findAll<AudioSource>())
            if (source->isPlaying()) found.push_back(source);
        return found;
    }
    std::string heard() const {  // in alphabetical order
        std::vector<std::string> names;
        for (const AudioSource* source : sources()) names.push_back(source->clip()->name());
        std::ranges::sort(names);
        return fmt::format("{}", fmt::join(names, " "));
    }

    // The clips that follow each other when a sound is played again and again.
    std::string sequence(std::string_view name, int plays) {
        std::string names;
        for (int play = 0; play < plays; ++play) {
            this->play(name);
            names += heard() + " ";
            run(0.6f);
        }
        return names;
    }

    Recordings recordings;
    Engine engine{{.contentFolder = recordings.folder, .fixedStep = true}};
    Ref<AudioManager> pool;
};
