/*
 * Aborts in a child process and expects its error output to name the running test, followed by the
 * logged line.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/TestGame.h"

TEST(Death, TellsTheTestAndWhatTheGameHadLogged) {
    TestGame game;
    rt::Log::Info("the last step");
    EXPECT_DEATH(std::abort(), "died in Death.TellsTheTestAndWhatTheGameHadLogged(.|\n)*the last step");
}
