#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/particles/ParticleEmitter.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

class Particles : public testing::Test {
protected:
    Particles() {
        std::filesystem::create_directories(folder / "particles");
        std::ofstream(folder / "particles/test.xml") << R"(<particles>
            <emitter name="bang" material="none" burst="20" life="0.5 1"/>
            <emitter name="tap" material="none" rate="10" seconds="1" life="0.25"/>
            <emitter name="flood" material="none" rate="99999999999" life="nan"/>
            <emitter name="nothing" material="none" sizes="" colors=""/>
          </particles>)";
        Resources::setFolder(folder);
        EmitterKind::forgetAll();
    }
    ~Particles() override {
        Scene::reset();
        EmitterKind::forgetAll();
        std::filesystem::remove_all(folder);
    }

    static ParticleEmitter& start(std::string_view kind) {
        ParticleEmitter& emitter = SceneObject::create("effect").add<ParticleEmitter>();
        emitter.setKind(kind);
        emitter.object().setActive(false);
        emitter.object().setActive(true);
        return emitter;
    }
    static void run(float seconds) {
        for (float passed = 0.0f; passed < seconds; passed += 0.05f) {
            Time::advance(0.05);
            Scene::step();
        }
    }

    LogCapture log;  // there is no material here
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "particles_test";
};

TEST_F(Particles, ABurstEndsAndAPooledEffectPlaysAgain) {
    ParticleEmitter& bang = start("bang");
    EXPECT_FALSE(bang.isOver());
    for (int round = 0; round < 2; ++round) {
        run(0.05f);
        EXPECT_EQ(bang.particleCount(), 20);
        run(1.1f);
        EXPECT_TRUE(bang.isOver());
        bang.object().setActive(false);
        bang.object().setActive(true);
    }
}

TEST_F(Particles, ATapRunsForItsTime) {
    ParticleEmitter& tap = start("tap");
    run(0.6f);
    EXPECT_NEAR(tap.particleCount(), 2, 1);
    run(0.9f);
    EXPECT_TRUE(tap.isOver());
}

TEST_F(Particles, OddNumbersAreReportedAndFlyAllTheSame) {
    ParticleEmitter& flood = start("flood");
    start("nothing");
    run(0.1f);
    EXPECT_TRUE(log.has("particles/test:4: life of emitter is \"nan\"; expected a number"));
    EXPECT_TRUE(log.has("particles/test:5: emitter 'nothing' needs at least one of sizes, colors and alphas"));
    EXPECT_LE(flood.particleCount(), 10000);
}

TEST_F(Particles, TheGamesChanceIsLeftAlone) {
    Random::seed(7);
    const float first = Random::uniform();
    Random::seed(7);
    start("bang");
    run(0.3f);
    EXPECT_EQ(Random::uniform(), first);
}

}  // namespace
