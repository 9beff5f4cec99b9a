/*
 * Keeps the hero's burst as a small state machine in play.burst: -1 while there is none, else his
 * index, with burstEnd as its last limit. A call either ends a burst or looks for a new one, so
 * the two can't happen in the same frame.
 */
#include "football/play/HeroBurst.h"

namespace football {
namespace {

constexpr int LongestBurst = 300;

// Indexes players with setup.hero, so the caller must have checked it first.
bool Begins(const State& state, const Setup& setup) {
    const Play& play = state.play;
    const Keys& keys = setup.keys;
    const float way = Distance(state.players[setup.hero].position.Flat(), state.ball.position.Flat());
    const bool cameBack = play.shooter >= 0 || (play.lastToucher >= 0 && state.TeamOf(play.lastToucher) == 1);
    const bool rebound = cameBack && play.owner < 0 && !play.flight.open && state.inHands < 0;
    if (rebound) return way < keys.ai_skill_followup_shoot_radius;
    const bool opponent = play.owner >= 0 && state.TeamOf(play.owner) == 1 && state.inHands < 0;
    return opponent && way < keys.ai_skill_hero_tackle_radius;
}

}   // namespace

void LookForHeroBurst(State& state, const Setup& setup) {
    Play& play = state.play;
    if (play.burst >= 0) {
        // burstEnd less the length is the frame it began: with an end at 1300, a touch in frame
        // 1000 counts, one in 999 doesn't.
        const bool touched =
            play.lastToucher == play.burst && play.touchFrame >= play.burstEnd - LongestBurst;
        if (!touched && state.frame < play.burstEnd && !play.endFrame) return;
        play.burst = -1;
        play.Tell(Op::HeroBurstEnds);
        return;
    }
    const bool may = setup.keys.hero_burst_enabled && setup.hero >= 0 && setup.hero < state.playerCount[0];
    if (!may || play.endFrame || play.answers == 0 || !Begins(state, setup)) return;
    play.burst = static_cast<int8_t>(setup.hero);
    play.burstEnd = state.frame + LongestBurst;
    state.players[setup.hero].mind.restsUntil = 0;
    play.Tell(Op::HeroBurstBegins, {setup.hero});
}

}   // namespace football
