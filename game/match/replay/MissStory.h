#pragma once

#include <span>
#include <vector>

#include "game/match/replay/ReplayManager.h"

/// What has become of a kick that lost the ball. Men are counted as frames count them.
struct MissStory {
    int kicker = -1;             // none when nobody has touched the ball
    EngineFrame kick, end;       // the frames in which it was struck, and in which it ended
    std::vector<rt::Vec3> way;   // of the ball between them
    /// The opponents who have turned it on its way, and whoever had it at the end.
    std::vector<int> takers;
    bool isHeld = false;   // by the last of them; else it was out or at the frame

    /// `asked`: who was to kick; -1 when the level was lost before a decision. `end`: the frame in which the
    /// ball was out, at the frame, in the keeper's hands or with a man offside; 0: the first opponent who
    /// touched it has ended it.
    static MissStory Read(std::span<const EngineFrame> frames, std::span<const ReplayManager::Touch> touches,
                          int asked, int end);
};
