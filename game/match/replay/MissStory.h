#pragma once

#include <span>
#include <vector>

#include "game/match/replay/ReplayManager.h"

/// What has become of a kick that lost the ball. Men are counted as frames count them.
struct MissStory {
    enum class End { Taken, Out, Woodwork, Offside };

    int kicker = -1;     // none when nobody has touched the ball
    EngineFrame kick;    // the frame in which it was struck
    EngineFrame still;   // in which all but kicker and takers are shown: where it ended, or was offside
    std::vector<rt::Vec3> way;   // of the ball between them
    size_t turned = 0;           // place on the way where an opponent or the goal's frame has turned it
    std::vector<rt::Vec3> run;   // of a man offside: where he stood, and where he met it

    /// The opponents who have turned it on its way, and whoever had it at the end.
    struct Taker {
        int man = 0;
        EngineFrame then;   // when he touched it
    };
    std::vector<Taker> takers;
    bool isHeld = false;   // by the last of them; else it was out or at the frame
    End how = End::Taken;

    /// `asked`: who was to kick; -1 when the level was lost before a decision. `end`: the frame in which the
    /// ball was out, at the frame, in the keeper's hands or with a man offside; 0: the first opponent who
    /// touched it has ended it.
    static MissStory Read(std::span<const EngineFrame> frames, std::span<const ReplayManager::Touch> touches,
                          int asked, int end, End how = End::Taken);
};
