/*
 * Checks what a started game takes from the system and from a file in its configuration folder.
 * Restart drops the statics and asks for the profile anew while the TestGame keeps its folder, so
 * a file written beforehand counts from that start on. Values named in the file replace the
 * built-in ones singly.
 */
#include "runtime/device/Profile.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "runtime/assets/Files.h"
#include "runtime/core/Statics.h"
#include "tests/TestGame.h"

namespace {

/// As the next start of the game finds it, with the system's own language.
rt::Profile& Restart(const TestGame& game, const char* language = "en_GB.UTF-8") {
    setenv("LC_ALL", language, 1);
    rt::Statics::DestroyAll();
    rt::Folders::UseRoot(game.Folder());
    // The first call after DestroyAll builds the profile, so the language must still be set here
    // and may be unset only afterwards.
    rt::Profile& profile = rt::Profile::Current();
    unsetenv("LC_ALL");
    return profile;
}

}   // namespace

TEST(Profile, SpeaksTheSystemsLanguage) {
    struct Case {
        const char* system;
        const char* tag;
        const char* name;
    };
    const Case cases[] = {
        {"pt_BR.UTF-8", "pt-BR", "pt"}, {"de_DE@euro", "de-DE", "de"}, {"fr", "fr", "fr"},
        {"C.UTF-8", "en", "en"},        {"POSIX", "en", "en"},
    };
    TestGame game;
    for (const Case& each : cases) {
        const rt::Profile& profile = Restart(game, each.system);
        EXPECT_EQ(profile.languageTag, each.tag);
        EXPECT_EQ(profile.languageName, each.name);
    }
}

TEST(Profile, AFileChangesSingleValues) {
    TestGame game;
    game.ExpectError("a whole number expected");
    const std::string file = rt::Folders::Config() + "/device.json";
    ASSERT_TRUE(rt::Files::Write(file, R"({"memoryMB": 2500, "isMobile": false, "network": "None"})"));
    EXPECT_EQ(Restart(game).memoryMB, 2500);
    EXPECT_FALSE(rt::Profile::Current().isMobile);
    EXPECT_EQ(rt::Profile::NetworkNow(), rt::Profile::Network::None);
    EXPECT_EQ(rt::Profile::Current().platform, "Android");

    ASSERT_TRUE(rt::Files::Write(file, R"({"memoryMB": "much"})"));
    // The refused text leaves the built-in 6144, not the 2500 of the start before.
    EXPECT_EQ(Restart(game).memoryMB, 6144);
    EXPECT_EQ(game.Log().Count("device.json"), 1);
}
