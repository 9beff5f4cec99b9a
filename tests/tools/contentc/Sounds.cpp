/*
 * Synthesizes short recipes in memory and measures the samples: pitch by counting zero crossings,
 * loudness with the tool's own meter, rhythm by looking for samples that are not silent. Play
 * turns texts into a wave for the tests of single sounds, while the song test calls PlaySong
 * itself. The last test renders nothing and compares the clips read from the source folder with
 * the sounds that the game can name.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Error.h"
#include "tools/contentc/sounds/Clips.h"
#include "tools/contentc/sounds/Song.h"

using namespace content;

namespace {

Wave Play(const std::string& recipe, const std::string& instruments = "") {
    const Instruments known = ReadInstruments(instruments);
    return Synth(known, "test").Play(ReadLayers(recipe, known), {});
}

/// Turns from below zero to above within one second.
int Frequency(const Wave& wave) {
    // A period crosses zero upwards once, so the turns in one second are the frequency in Hz. The
    // loop reads sampleRate samples whatever the wave's length, so the recipe must last at least a
    // second.
    int turns = 0;
    for (size_t place = 1; place < sampleRate; ++place)
        turns += wave.left[place - 1] < 0 && wave.left[place] >= 0;
    return turns;
}

}   // namespace

TEST(Sounds, PitchesAreHeardAsWritten) {
    struct Case {
        const char* recipe;
        int frequency;
    };
    // horn doubles its pitch, so A4 at 440 Hz is heard at 880; fixed brings its own 300 Hz, of
    // which *1.5 makes 450.
    const Case cases[] = {
        {"sine 300 h1000", 300}, {"sine A4 h1000", 440},    {"horn A4 h1000", 880},
        {"horn *2 h1000", 2349}, {"fixed *1.5 h1000", 450}, {"sine 900>200/1 h1000", 200},
        {"horn A4/1000", 880},
    };
    for (const Case& each : cases)
        EXPECT_NEAR(Frequency(Play(each.recipe, "horn = sine *2 h1200\nfixed = sine 300 h1200")),
                    each.frequency, 3)
            << each.recipe;
}

TEST(Sounds, LayersAreEquallyLoudBeforeTheirLevel) {
    const double alone = Loudness(Play("sine 1000 h500"));
    EXPECT_NEAR(Loudness(Play("noise h500")), alone, 0.1);
    EXPECT_NEAR(Loudness(Play("sine 1000 h500 -6")), alone - 6, 0.1);
}

TEST(Sounds, MasteringReachesTheLoudnessBelowTheLimit) {
    Wave wave = Play("noise h30 x20/100");
    Master(wave, -12);
    EXPECT_NEAR(Loudness(wave), -12, 0.2);
    // 0.892 is about -1 dB of full scale.
    for (const float value : wave.left) ASSERT_LE(std::abs(value), 0.892f);
}

TEST(Sounds, WhatMakesNoSenseIsNamed) {
    for (const char* recipe : {"trumpet", "sine loud", "sine 200>", "noise q3", "noise x5~", "bell H4,A4/80"})
        EXPECT_THROW(Play(recipe, "bell = bar *1 d900"), rt::Error) << recipe;
}

TEST(Songs, BarsFillTheirSectionsInTime) {
    const Instruments instruments = ReadInstruments("pip = sine *1 h40 d10\nkit = pip");
    size_t length = 0;
    // 120 beats: a bar lasts 2 s. One hit in the second half of every bar of B only.
    const Wave song = PlaySong("120 D AB", {" kit: B .P"}, instruments, "test", length);
    // 16 s at 2 s a bar are 8 bars, 4 for each section, so B begins with bar 4.
    EXPECT_EQ(length, size_t(16 * sampleRate));
    const auto isHeard = [&](double second) {
        float loudest = 0;
        for (size_t place = 0; place < 1000; ++place)
            loudest = std::max(loudest, std::abs(song.left[size_t(second * sampleRate) + place]));
        return loudest > 0.02f;
    };
    for (int bar = 0; bar < 8; ++bar) {
        EXPECT_FALSE(isHeard(2 * bar)) << bar;
        EXPECT_EQ(isHeard(2 * bar + 1), bar >= 4) << bar;
    }
}

TEST(Sounds, EverySoundThatTheGameNamesHasARecipe) {
    const std::string source = SOURCE_DIR, output;
    Job sources(source, output);
    std::set<std::string> written;
    for (const Clip& clip : ReadClips(sources)) EXPECT_TRUE(written.insert(clip.Path()).second) << clip.name;
    // erase returns 0 for a sound without a recipe, and also for the second of two sounds that
    // share a path. What remains in the set is a recipe that no sound uses.
    for (int id = 0; id < soundCount; ++id)
        EXPECT_EQ(
            written.erase(SoundEffect::SoundDir(SoundID(id)) + std::string(NameOf(SoundID(id))) + ".wav"), 1u)
            << NameOf(SoundID(id));
    EXPECT_TRUE(written.empty()) << *written.begin();
}
