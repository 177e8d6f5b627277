/*
 * Checks which pieces of music sound, how loudly and from which position, by letting set times
 * pass and then asking the stage. The fixture writes three recordings of four seconds, describes
 * pieces and playlists that use them, and makes one player. A test hands a playlist or a cue to
 * that player through start(), moves time on with run(), and reads the outcome from heard(),
 * volumeOf() or the current source. Times add up within a test, so changing one run() shifts the
 * checks after it.
 */
#include "SoundStage.h"
#include "audio/MusicPlayerController.h"
#include "engine/time/Time.h"

namespace {

struct Music : SoundStage {
    Music() {
        for (const char* name : {"one", "two", "three"}) recordings.write(name, 4.0);
        // The positions checked below put 8000 samples at one second, so "two" starts at 1.0 s at
        // first and at 2.0 s later.
        describe(R"(<music name="one" clip="one" volume="0.8"/>
                    <music name="two" clip="two" firstStart="8000" laterStarts="16000"/>
                    <music name="three" clip="three" loop="true"/>
                    <music name="short" clip="a"/>
                    <playlist name="once" fadeInTime="1" fadeOutTime="1" tracks="one, two"/>
                    <playlist name="round" fadeInTime="1" fadeOutTime="1" crossfade="false" loopType="LoopPlaylist"
                              tracks="one, two, three"/>
                    <playlist name="together" fadeInTime="1" fadeOutTime="1" transitionType="SynchroniseClips"
                              loopType="LoopPlaylist" tracks="one, three, short"/>
                    <playlist name="mixed" fadeOutTime="0" playOrder="Shuffled" loopType="LoopPlaylist"
                              tracks="one, two, three"/>
                    <playlist name="shorts" fadeOutTime="3" loopType="LoopPlaylist" tracks="short"/>)");
        player = SceneObject::create("music").add<MusicPlayer>();
    }

    bool start(std::string_view list) { return player->Play(*MusicPlaylist::named(list), 1.0f, 1.0f, true); }
    bool start(std::string_view cue, float fade, PlayBehaviour behaviour = PlayBehaviour::ReplacePlaylist) {
        return player->Play(MusicCue::named(cue), fade, fade, true, behaviour);
    }
    // Zero means either that no source has the clip or that its source is at volume zero. Where
    // the difference matters, ask heard() instead.
    float volumeOf(std::string_view clip) const {
        for (const AudioSource* source : sources())
            if (source->clip()->name() == clip) return source->volume;
        return 0.0f;
    }

    Ref<MusicPlayer> player;
};

TEST_F(Music, FollowsAPlaylistToItsEnd) {
    EXPECT_TRUE(start("once"));
    EXPECT_EQ(volumeOf("one"), 0.0f);
    run(2.0f);
    EXPECT_FLOAT_EQ(volumeOf("one"), 0.8f);
    // The change begins one fade before the end, at 3.0 s of 4. At 3.5 s "one" is halfway down,
    // 0.8 * 0.5 = 0.4, and "two" is halfway up at 0.5.
    run(1.5f);
    EXPECT_NEAR(volumeOf("one"), 0.4f, 0.05f) << "both are heard while one follows the other";
    EXPECT_NEAR(volumeOf("two"), 0.5f, 0.05f);
    run(1.0f);
    EXPECT_EQ(heard(), "two");
    // "two" came in at 3.0 s and it is now 4.5 s, so its position is 1.0 + 1.5 = 2.5.
    EXPECT_NEAR(player->CurrentMusicSource()->position(), 2.5, 0.1) << "it began at its first start point";
    run(1.2f);
    EXPECT_TRUE(player->IsPlaying()) << "nothing follows, so it plays to its end";
    player->StopPlayback(0.0f);
    EXPECT_EQ(heard(), "");
}

TEST_F(Music, WaitsForTheLastPieceWithoutCrossfade) {
    start("round");
    run(3.5f);
    EXPECT_NEAR(volumeOf("one"), 0.4f, 0.05f);
    EXPECT_EQ(volumeOf("two"), 0.0f);
    // "two" waits until "one" has ended at 4.0 s, so at 4.5 s it is halfway through its own fade
    // of one second.
    run(1.0f);
    EXPECT_EQ(heard(), "two");
    EXPECT_NEAR(volumeOf("two"), 0.5f, 0.1f);
    run(3.0f);
    EXPECT_EQ(heard(), "three");
    // The list loops when it plays on by itself, but a request for the next track does not wrap
    // round.
    EXPECT_FALSE(player->PlayNextTrack()) << "there is no fourth";
    // "three" runs from 7.0 s to 11.0 s. Its own loop flag must not hold the list there, so at
    // 12.0 s "one" is back.
    run(4.5f);
    EXPECT_EQ(heard(), "one");
}

TEST_F(Music, CanGoOnWhereTheLastPieceWas) {
    start("together");
    run(1.5f);
    EXPECT_TRUE(player->PlayNextTrack());
    // The next piece takes over the position of the last one instead of starting at zero.
    EXPECT_NEAR(player->CurrentMusicSource()->position(), 1.5, 0.05);
    run(0.2f);
    EXPECT_TRUE(player->PlayNextTrack());
    // The shared position is 1.7 s and the clip lasts 0.5 s, so 1.7 - 3 * 0.5 = 0.2.
    EXPECT_NEAR(player->CurrentMusicSource()->position(), 0.2, 0.05) << "a short piece has gone round three times";
    start("two", 0.0f);
    start("one", 0.0f);
    start("two", 0.0f);
    EXPECT_NEAR(player->CurrentMusicSource()->position(), 2.0, 0.05) << "later plays have start points of their own";
}

TEST_F(Music, ShufflesEveryPieceIn) {
    start("mixed");
    std::set<std::string> names;
    for (int piece = 0; piece < 3; ++piece) {
        names.insert(player->CurrentMusicSource()->clip()->name());
        player->PlayNextTrack();
    }
    // A set drops duplicates, so three names prove that no piece came twice in the first round.
    EXPECT_EQ(names.size(), 3u);
    start("short", 0.0f, PlayBehaviour::AddToPlaylistStart);
    start("short", 0.0f, PlayBehaviour::AddToPlaylistEnd);
    // One piece added at each end makes five of the three, so 0 to 4 are the valid indexes.
    for (int index = 0; index < 5; ++index) EXPECT_TRUE(player->PlayTrack(index));
    EXPECT_FALSE(player->PlayTrack(5));
    EXPECT_FALSE(player->PlayTrack(-2));
}

TEST_F(Music, PlaysASingleCueOnceOrForever) {
    EXPECT_FALSE(player->PlayPreviousTrack()) << "nothing to play yet";
    start("one", 0.0f);
    run(1.0f);
    EXPECT_TRUE(start("one", 0.0f)) << "it plays already";
    // Asking for the piece that already plays succeeds without starting it again.
    EXPECT_NEAR(player->CurrentMusicSource()->position(), 1.0, 0.05);
    run(3.2f);
    EXPECT_EQ(heard(), "");

    start("three", 0.0f);
    run(10.0f);
    EXPECT_EQ(heard(), "three");
    player->StopPlayback(1.0f);
    run(0.5f);
    EXPECT_TRUE(start("three", 0.0f)) << "asked for again while it fades out";
    // Two seconds outlast the fade of one second, so the old stop must not silence the renewed
    // piece.
    run(2.0f);
    EXPECT_EQ(heard(), "three");
}

TEST_F(Music, HasOnePlayer) {
    Ref<SceneObject> second = SceneObject::create("second player");
    second->add<MusicPlayer>();
    // The reference turns empty at once, without a frame: adding a second player destroys its
    // object, and the first stays the instance.
    EXPECT_FALSE(second);
    EXPECT_EQ(MusicPlayer::Instance(), player.get());
}

TEST_F(Music, StopsAsAWhole) {
    start("one", 0.0f);
    run(0.5f);
    start("two", 2.0f);
    run(0.5f);
    // Both sound because "two" is only a quarter of the way through its fade of two seconds. The
    // stop has to reach the outgoing piece as well.
    EXPECT_EQ(heard(), "one two");
    player->StopPlayback(0.5f);
    run(0.6f);
    EXPECT_EQ(heard(), "");
}

TEST_F(Music, OutlivesPausesAndTheShortestPieces) {
    start("once");
    run(1.0f);
    player->PauseMusic(true);
    run(5.0f);
    EXPECT_EQ(heard(), "");
    player->PauseMusic(false);
    // Only 2.0 s of music have passed. Had the five seconds of pause counted, "one" would be over.
    run(1.0f);
    EXPECT_EQ(heard(), "one");
    {
        TimeScaleFactor pause("pause");  // of the game; music goes on
        pause.set(0.0f);
        run(3.0f);
    }
    run(0.1f);
    EXPECT_EQ(heard(), "two");

    // The fade of 3 s is longer than the clip of 0.5 s, so the change would be due before the
    // piece begins. The list must still keep going.
    start("shorts");
    run(2.0f);
    EXPECT_TRUE(player->IsPlaying());
}

TEST_F(Music, ObeysControllersInTheScene) {
    write("templates/skip.xml", R"(<object><MusicPlayerController changeOnStart="PlayNextTrack"
                                           changeOnDestroy="StopPlayback"/></object>)");
    start("round");
    run(0.1f);
    SceneObject& skip = Template::named("templates/skip").copy();
    run(2.0f);
    // Left alone, "one" would last until 4.0 s, so hearing "two" at 2.1 s is the controller's
    // doing.
    EXPECT_EQ(heard(), "two");
    skip.destroy();
    run(0.1f);
    EXPECT_EQ(heard(), "");
}

}  // namespace
