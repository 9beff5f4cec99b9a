/*
 * Saves settings, then plays a restart by destroying all statics and pointing the folders at the
 * same root, so that later reads must come from the files. Values count as saved only after a
 * flush, which is why each test flushes before it restarts. The last test does this with a real
 * second process that is killed while writing, and compares two values that belong together.
 */
#include "runtime/assets/Settings.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <random>

#include "runtime/assets/Files.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "tests/TestGame.h"

namespace {

/// What the next start of the game finds.
void Restart(const std::string& folder) {
    // Without this the values would still be in memory, and the tests would pass without any file.
    rt::Statics::DestroyAll();
    rt::Folders::UseRoot(folder);
}

}   // namespace

TEST(Settings, ComeBackAfterARestartWithTheirKinds) {
    TestGame game;
    rt::Settings::SetInt("volume", 7);
    rt::Settings::SetString("name", "Zoë \"9\"\n");
    rt::Settings::SetInt("gone", 1);
    rt::Settings::Delete("gone");
    rt::Settings::Flush();
    rt::Settings::SetInt("soon", 1);
    rt::Settings::FlushSoon();
    // FlushSoon may still be at work when it returns. Settling lets it finish, so "soon" is on
    // disk before the restart.
    rt::LockStep::Settle();
    rt::Settings::SetInt("late", 1);   // never flushed

    Restart(game.Folder());

    EXPECT_EQ(rt::Settings::GetInt("volume"), 7);
    EXPECT_TRUE(rt::Settings::Has("soon"));
    EXPECT_EQ(rt::Settings::GetString("name"), "Zoë \"9\"\n");
    EXPECT_EQ(rt::Settings::GetInt("name", 3), 3);   // a text is no number
    EXPECT_FALSE(rt::Settings::Has("gone") || rt::Settings::Has("late"));
}

TEST(Settings, DeletingAllKeepsTheDeviceAndTheSecret) {
    TestGame game;
    const std::string device = rt::Profile::DeviceId();
    rt::ProtectedStore::Set("secret", "s");
    rt::Settings::SetInt("volume", 7);
    rt::Settings::Flush();

    rt::Settings::DeleteAll();
    rt::Settings::Flush();
    Restart(game.Folder());

    EXPECT_FALSE(rt::Settings::Has("volume"));
    EXPECT_EQ(rt::ProtectedStore::Get("secret"), "s");
    EXPECT_EQ(rt::Profile::DeviceId(), device);
    struct stat info {};
    ASSERT_EQ(stat((rt::Folders::Config() + "/protected.json").c_str(), &info), 0);
    // Only the owner may read and write the file that holds the secret.
    EXPECT_EQ(info.st_mode & 0777, 0600u);
}

TEST(Settings, AFileSpoiledByHandIsKeptBesideTheNewOne) {
    TestGame game;
    game.ExpectError("cannot be understood");
    const std::string file = rt::Folders::Config() + "/settings.json";
    ASSERT_TRUE(rt::Files::Write(file, "{\"volume\": 7,,}"));

    rt::Settings::SetInt("music", 1);
    rt::Settings::Flush();

    EXPECT_EQ(rt::Files::Read(file + ".broken"), "{\"volume\": 7,,}");
}

// Every kill finds the writer at another place. GOALRUSH_KILLS=300 runs the long form.
TEST(Settings, HaveTheirOldOrNewContentAfterAKill) {
    TestGame game;
    const char* wanted = std::getenv("GOALRUSH_KILLS");
    // The fixed seed gives the same row of delays in each run.
    std::mt19937 chance(1);
    int last = 0;
    for (int kill = 0; kill < (wanted ? std::atoi(wanted) : 10); ++kill) {
        int hasWritten[2];
        ASSERT_EQ(pipe(hasWritten), 0);
        // The child inherits the parent's settings and never leaves its loop; only the kill ends
        // it.
        const pid_t writer = fork();
        if (writer == 0) {
            for (int number = last + 1;; ++number) {
                rt::Settings::SetInt("number", number);
                // The letter follows from the number, so a mix of old and new content shows.
                // Number 27 goes with 20,000 times 'b', as 27 % 26 is 1.
                rt::Settings::SetString("text", std::string(20000, char('a' + number % 26)));
                rt::Settings::Flush();
                // Closing the pipe after the first flush tells the parent that at least last + 1
                // is on disk.
                if (number == last + 1) close(hasWritten[1]);
            }
        }
        // The parent's own copy of the writing end must go first, or the read below would never
        // see the end of the pipe.
        close(hasWritten[1]);
        char nothing;
        ASSERT_EQ(read(hasWritten[0], &nothing, 1), 0);   // until the writer has closed its end
        close(hasWritten[0]);
        // Waits 500 to 12,499 microseconds, so the kill can fall into any part of a later flush.
        usleep(500 + chance() % 12000);
        ::kill(writer, SIGKILL);
        // Makes sure the writer is gone before its file is read, and leaves no zombie behind.
        waitpid(writer, nullptr, 0);

        Restart(game.Folder());
        const int number = rt::Settings::GetInt("number");
        ASSERT_GT(number, last);
        ASSERT_EQ(rt::Settings::GetString("text"), number ? std::string(20000, char('a' + number % 26)) : "");
        last = number;
    }
}
