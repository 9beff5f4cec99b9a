#pragma once

#include <string>
#include <vector>

#include "game/app/DirectMatch.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "tests/game/OpenedGame.h"

/// The whole game in a match of the career, with the real engine and an ear on all that it is sent.
///
///     PlayedMatch game({.scene = 12, .levels = {11000}});
///     ASSERT_TRUE(game.ReachDecision());
///     game.SwipeTo({55, 1, 2.5f});
class PlayedMatch : public OpenedGame {
public:
    /// Nothing has run yet: set flags after `ReachMatch`, or before it by `Script`.
    explicit PlayedMatch(const DirectMatch& which = {}, const Device& device = {});
    ~PlayedMatch();

    // Each steps until it is there, and skips the cutscenes on the way.
    [[nodiscard]] bool ReachMatch();      // the scene has its driver
    [[nodiscard]] bool ReachPlay();       // frames are shown
    [[nodiscard]] bool ReachDecision();   // a swipe is awaited, and the camera has come to rest

    PZ::Match& Match() const { return *PZ::Match::GetMatch(); }
    PZ::RemoteMatch& Driver() const { return *Match().remoteMatch; }

    /// Straight from the ball to where this place is seen.
    void SwipeTo(rt::Vec3 place);

    // ---- The engine's side ----

    /// The bodies of one op, in order, since the start or `ForgetSent`.
    static std::vector<std::string> Sent(OpCode op);
    static void ForgetSent();
    /// From now on the engine gets nothing, and the level stands at its start with empty buffers: the test
    /// speaks for the engine.
    void TakeOverEngine();
    /// Reaches the game at once, as if the engine had sent it.
    static void Tell(OpCode op, const std::string& body = {});
    /// Frames without men, in which the ball lies at x = number / 10 and so many metres aside.
    static void TellFrames(int first, int last, OpCode op = OpCode::FrameDetail, float aside = 0);
};

/// The same frame for those who need no game.
EngineFrame FrameOfBall(int number);
