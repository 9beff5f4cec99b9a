#pragma once

#include <map>
#include <utility>
#include <vector>

/// Half an hour of friends on the server's own code, on a clock that moves by hand. Each taps "Find a duel"
/// a while after each result, and plays every duel to its end.
struct DuelEvening {
    /// From when he sees his result to his next tap, and when he comes: seconds.
    struct Pause {
        float shortest, longest, comesAt = 0;
        bool chats = false;   // one time in four, for 30 to 90 s
    };

    /// One friend for each pause.
    DuelEvening(const std::vector<Pause>& pauses, int seed);

    int mostInARow = 0;                            // duels with the computer, of the friend who had most
    std::vector<int> withComputer;                 // of each friend
    std::map<std::pair<int, int>, int> meetings;   // of each two, the earlier friend first
    std::vector<double> waits;                     // for an opponent; seconds, one for each duel of a friend
};
