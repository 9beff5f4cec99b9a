#pragma once

#include <vector>

/// Half an hour of friends on the server's own code, on a clock that moves by hand. Each taps "Find a duel"
/// 8 seconds after each result or later, and plays every duel to its end.
struct DuelEvening {
    DuelEvening(int friends, float longestPause, int seed);

    int mostInARow = 0;          // duels with the computer, of the friend who had most
    int withComputer = 0;        // of all friends
    std::vector<double> waits;   // for an opponent; seconds, one for each duel of a friend
};
