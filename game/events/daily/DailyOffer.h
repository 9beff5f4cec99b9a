#pragma once

#include <chrono>

/// What the poster of the daily challenge offers just now.
struct DailyOffer {
    enum class Start {
        Free,
        ByVideo,    // today's match has been won before
        Tomorrow,   // nothing more today
        Over,       // nor on any later day
    };
    Start start = Start::Free;
    int videosLeft = 0;           // of today; counted only while the flag sets a limit
    std::chrono::sys_days date;   // of the match
    bool isPast = false;

    /// `playedDay`: of the match that is set up. Gives a new day its videos.
    static DailyOffer For(int playedDay);
    /// For one more start, which is his until he wins.
    void PayByVideo() const;
};
