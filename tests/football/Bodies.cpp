#include <gmock/gmock.h>

#include "football/Match.h"
#include "tests/football/Levels.h"
#include "tools/common/BodyCheck.h"
#include "tools/football_bench/Bot.h"

namespace football {
namespace {

/// A level of each open-play situation, played by the bot: nobody jumps, slides, overlaps or kicks thin air.
TEST(Bodies, MoveLikeBodiesInPlay) {
    UseMotions(TestMotions());
    BodyCheck check;
    for (int sample = 0; sample < OpenPlaySamples; ++sample) {
        Match match;
        match.Start(MakeSample(Samples()[sample], 1));
        for (int frame = 0; frame < 900 && match.Now().play.phase != Phase::Over; ++frame) {
            if (match.Now().play.phase == Phase::Halted) match.Answer(BotReply(match));
            if (match.Step()) check.Look(match.Now(), match.Settings());
        }
    }
    EXPECT_LT(check.steps.Bad(), 0.00002) << check.steps.worst << check.steps.where;
    EXPECT_LT(check.steps.worst, 0.2f) << check.steps.where;
    EXPECT_LT(check.turns.Bad(), 0.002) << check.turns.worst << check.turns.where;
    EXPECT_LT(check.stances.Bad(), 0.01) << check.stances.worst << check.stances.where;
    EXPECT_EQ(check.gaps.bad, 0) << check.gaps.worst << check.gaps.where;
    EXPECT_EQ(check.deep.bad, 0) << check.deep.worst << check.deep.where;
    EXPECT_LT(check.jumps.worst, 0.03f) << check.jumps.where;
    long touches = 0, missed = 0;
    for (const auto& [action, shares] : check.touches) {
        if (action == Action::Dive || action == Action::StandingTackle) continue;   // some are meant to fail
        touches += shares.count;
        missed += shares.bad;
    }
    EXPECT_GT(touches, 50);
    EXPECT_LT(missed, touches / 5);
}

}   // namespace
}   // namespace football
