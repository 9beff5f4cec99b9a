/*
 * Plays small WAV files, built in memory by Sound, through an AudioSource and checks how long they
 * last and how loud they are. Time moves only with game.Step, so the lengths can be compared
 * exactly. Some tests use the null driver of OpenAL Soft, others record the mixed samples and
 * compare the loudness before and after a stop. The file also defines its own alcOpenDevice, with
 * which a test can hold back the sound device.
 */
#include "runtime/audio/Audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <atomic>

#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "tests/TestGame.h"

static std::atomic<bool> isServerSilent = false;

/// The sound server is there, but answers only when a test wants it. The output finds this one first.
extern "C" ALCdevice* alcOpenDevice(const char* name) {
    // Blocks while the flag is true and returns at once when it is false, so the other tests do
    // not notice it.
    isServerSilent.wait(true);
    // RTLD_NEXT finds the library's own function behind this one. A plain call by name would come
    // back here.
    static const auto open = reinterpret_cast<ALCdevice* (*)(const char*)>(dlsym(RTLD_NEXT, "alcOpenDevice"));
    return open(name);
}

namespace {

/// The same value for so many seconds, as a WAV file with 1,000 values a second.
std::string Sound(double seconds, int16_t value, const std::string& comment = "") {
    // Lowest byte first, as WAV wants it: number(1000, 2) gives the bytes E8 03.
    const auto number = [](uint32_t value, int bytes) {
        std::string text;
        for (int place = 0; place < bytes; ++place) text += static_cast<char>(value >> (8 * place));
        return text;
    };
    // A value takes two bytes, so a second takes 2,000: two seconds are 4,000 bytes with 2,000
    // values.
    const auto length = static_cast<uint32_t>(seconds * 2000);
    std::string samples, note;
    for (uint32_t place = 0; place < length; place += 2) samples += number(static_cast<uint16_t>(value), 2);
    if (!comment.empty()) {
        // The chunk's size is fixed at 2, so a comment may have at most two characters. ">" is
        // filled up with one zero byte.
        note = "INFOICMT" + number(2, 4) + comment + std::string(2 - comment.size(), '\0');
        note = "LIST" + number(static_cast<uint32_t>(note.size()), 4) + note;
    }
    // 36 is what follows the size field before the samples: 4 for "WAVE", 24 for the format chunk
    // and 8 for the head of the data chunk. The format is PCM with one channel and 16 bits.
    return "RIFF" + number(36 + length + static_cast<uint32_t>(note.size()), 4) + "WAVEfmt " + number(16, 4) +
           number(1, 2) + number(1, 2) + number(1000, 4) + number(2000, 4) + number(2, 2) + number(16, 2) +
           note + "data" + number(length, 4) + samples;
}
std::string Silence(double seconds) {
    return Sound(seconds, 0);
}

}   // namespace

TEST(Audio, AClipLastsItsLengthWithoutASoundCard) {
    struct Case {
        const char* what;
        bool loop;
        float pitch;
        double playsUntil;
    };
    // Double pitch plays two seconds in one. The loop's 100 stands for no end, as the check cuts
    // it to the 3 seconds the test waits.
    const Case cases[] = {{"plain", false, 1, 2}, {"an octave higher", false, 2, 1}, {"loop", true, 1, 100}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        TestGame game;
        auto& source = game.Add<rt::AudioSource>();
        source.SetClip(rt::AudioClip::Decode(Silence(2), "test.wav"));
        source.loop = each.loop;
        source.pitch = each.pitch;
        source.Play();
        double passed = 0;
        // 0.125 has an exact binary form, so 16 steps add up to exactly 2 and the comparison needs
        // no tolerance.
        for (; source.IsPlaying() && passed < 3; passed += 0.125) game.Step(1, 0.125);
        EXPECT_EQ(passed, std::min(each.playsUntil, 3.0));
        source.Play();
        source.Stop();
        EXPECT_FALSE(source.IsPlaying());
    }
}

TEST(Audio, ABrokenFileIsNoClip) {
    TestGame game;
    EXPECT_THROW(rt::AudioClip::Decode("RIFF....", "cut.wav"), rt::DataError);
    EXPECT_THROW(rt::AudioClip::Decode("", "empty.wav"), rt::DataError);
}

TEST(Audio, ALongSoundWhoseFileIsGoneIsSilentAndTakesItsTime) {
    setenv("ALSOFT_DRIVERS", "null", 1);   // a sound card that nobody hears
    TestGame game;
    game.ExpectError("does not ship");
    rt::Folders::SetData(game.Folder());
    ASSERT_TRUE(rt::Audio::UseSoundCard());
    ASSERT_TRUE(rt::Files::Write(game.Folder() + "/long.wav", Silence(140)));
    auto& source = game.Add<rt::AudioSource>();
    source.SetClip(rt::Assets::Load<rt::AudioClip>("long.wav"));
    // The file goes after loading but before playing. The expected error shows that a sound of
    // this length still needs its file then.
    ASSERT_TRUE(rt::Files::Delete(game.Folder() + "/long.wav"));
    source.Play();
    game.Step();
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
}

TEST(Audio, TheGameGoesOnBesideASilentServerAndIsHeardWhenItAnswers) {
    setenv("ALSOFT_DRIVERS", "null", 1);
    TestGame game;
    isServerSilent = true;
    // This has to return although the device is still being opened, or the test would hang here.
    EXPECT_TRUE(rt::Audio::UseSoundCard());
    auto& source = game.Add<rt::AudioSource>();
    source.SetClip(rt::AudioClip::Decode(Silence(2), "test.wav"));
    source.loop = true;
    source.Play();
    game.Step();
    // OpenAL Soft numbers its sources from 1, so this is the first one the output makes once it
    // has a device.
    constexpr ALuint first = 1;
    EXPECT_FALSE(alIsSource(first));
    isServerSilent = false;
    // A thread that waits on an atomic may sleep on after the value has changed until it is
    // notified.
    isServerSilent.notify_all();
    while (!alIsSource(first)) game.Step();
    ALint state = 0;
    alGetSourcei(first, AL_SOURCE_STATE, &state);
    EXPECT_EQ(state, AL_PLAYING);
}

TEST(Audio, WhatIsStoppedFadesAsItsMakerWants) {
    struct Case {
        const char* comment;
        float heardAfterASecond;
    };
    // Without a comment the sound is gone a second after the stop. With ">" about 0.6 of the
    // loudness is left.
    for (const auto& [comment, heard] : {Case{"", 0}, {">", 0.6f}}) {
        SCOPED_TRACE(comment);
        TestGame game;
        float loudness = 0;
        ASSERT_TRUE(
            rt::Audio::Record([&](const rt::Audio::Heard& frame) { loudness = frame.samples.back(); }));
        auto& source = game.Add<rt::AudioSource>();
        source.SetClip(rt::AudioClip::Decode(Sound(10, 8000, comment), "test.wav"));
        source.Play();
        game.Step(30, 1.0 / 30);
        // Comparing with the loudness before the stop keeps the check free of the absolute volume.
        const float before = loudness;
        EXPECT_GT(before, 0.1f);
        source.Stop();
        game.Step(30, 1.0 / 30);
        EXPECT_NEAR(loudness / before, heard, 0.05f);
    }
}

TEST(Audio, MusicGoesOnWhereItWasStopped) {
    struct Case {
        const char* what;
        bool isMusic;
        bool isLouder;
    };
    for (const auto& [what, isMusic, isLouder] :
         {Case{"a tune", true, true}, {"a loop in play", false, false}}) {
        SCOPED_TRACE(what);
        TestGame game;
        float loudness = 0;
        ASSERT_TRUE(
            rt::Audio::Record([&](const rt::Audio::Heard& frame) { loudness = frame.samples.back(); }));
        auto& source = game.Add<rt::AudioSource>();
        // The samples start here: the 36 bytes counted in Sound and the 8 of "RIFF" and its size.
        constexpr size_t head = 44;
        std::string tune = Sound(24, 8000);   // soft for its first four seconds
        // Swaps 8,000 bytes, four seconds, for as many of half the value. The length stays the
        // same, so the sizes in the head still hold.
        tune.replace(head, 8000, Sound(4, 4000), head);
        source.SetClip(rt::AudioClip::Decode(tune, "test.wav"));
        source.isMusic = isMusic;
        source.loop = true;
        source.Play();
        // Six seconds lead into the loud part. After the stop, music goes on there and keeps its
        // loudness, while the other loop starts again in the soft part and has half.
        game.Step(60, 0.1);
        const float before = loudness;
        source.Stop();
        game.Step(30, 0.1);
        EXPECT_EQ(loudness, 0);
        source.Play();
        game.Step(10, 0.1);
        EXPECT_NEAR(loudness / before, isLouder ? 1 : 0.5f, 0.05f);
    }
}
