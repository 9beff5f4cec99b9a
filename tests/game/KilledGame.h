#pragma once

#include <string>

#include "tests/TestGame.h"

// For tests that kill a game of their own with `EXPECT_EXIT`, and go on with the save that it has left.

/// In the game that will be killed: tells the other where its folders are.
void TellFolders(const TestGame& dying);
/// In the other: takes that save over and removes what was left. False when there is none. `told`: all that
/// the killed game has printed.
[[nodiscard]] bool TakeSaveOfTheDead(const std::string& told);
