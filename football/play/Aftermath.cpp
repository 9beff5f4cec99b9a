/*
 * Leads the players once an attack or the level is decided. IsOverFor says for whom play has
 * ended, and ThinkAfterwards then gives one man his intent: celebrate, join the scorer, cheer on
 * the spot or walk off. The game may choose the celebration through ChooseCelebration;
 * play.celebration is negative until an answer comes or the waiting time is over. The scorer picks
 * a direction to the camera once and stores it in the play, where his mates read it to keep out of
 * the way.
 */
#include "football/play/Aftermath.h"

#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr int AnswerTime = 6;   // frames in which the game says how to celebrate
// The highest celebration the game can ask for; it also brings the end of the level closer.
constexpr int Hasty = 3;
// Frames a hasty celebration still gets after the goal.
constexpr int ShortestShow = 130;
constexpr int Turned = 60;        // frames after the goal: by then he looks into the camera
constexpr int Seen = 200;         // frames after the goal: until then a camera looks into his face
constexpr int LongestRun = 280;   // ... to his mates
constexpr float Embrace = 2.2f;   // m

void Stand(Player& player) {
    player.intent.speed = 0;
    player.intent.point = player.position;
}

void Go(Player& player, Vec2 place, float speed) {
    player.intent.point = Raise(place, 0);
    player.intent.speed = speed;
    player.intent.arrives = true;
    player.intent.faces = false;
}

/// One gesture, once.
void Show(State& state, Player& player, Action action) {
    // The mark is set once and also tells CelebrateScorer that the running is over. Unlike
    // KeepShowing, this replaces a gesture that is already under way.
    if (player.mind.shown) return;
    player.mind.shown = true;
    player.intent.action = action;
    player.intent.contactFrame = state.frame + 1;
}

/// That gesture whenever he is in none.
void KeepShowing(State& state, Player& player, Action action) {
    // Waits until the last gesture has ended and he is on his feet, so calling it every frame does
    // not restart anything.
    if (player.intent.action == Action::None && player.onFeet) Act(player, action, state.frame + 1, {}, {});
}

/// Who comes to him first; with no mates he turns to the middle of the pitch.
Vec2 NearestMate(const State& state, const Setup& setup, int man) {
    const Vec2 place = state.players[man].position.Flat();
    // This point, half a pitch length towards -x, is also the limit: a mate further away than that
    // does not count.
    Vec2 nearest = place - Vec2{setup.keys.pitchHalfW, 0};
    for (int mate = state.First(0); mate < state.End(0); ++mate) {
        const Vec2 other = state.players[mate].position.Flat();
        if (mate != man && !setup.IsKeeper(mate) && Distance(other, place) < Distance(nearest, place))
            nearest = other;
    }
    return nearest;
}

/// How far the boards are, looking that way.
float WayToBoards(const Setup& setup, Vec2 from, Vec2 way) {
    // The boards are taken to stand 5 m outside the lines.
    const Vec2 boards{setup.keys.pitchHalfW + 5, setup.keys.pitchHalfH + 5};
    // With boards at x = 60, from x = 40 it is 20 m towards +x and 100 m towards -x. A direction
    // almost along a wall never reaches it, and 1000 avoids dividing by nearly 0. `way` must have
    // length 1 for the result to be metres.
    const float x = std::abs(way.x) < 0.01f ? 1000 : (std::copysign(boards.x, way.x) - from.x) / way.x;
    const float y = std::abs(way.y) < 0.01f ? 1000 : (std::copysign(boards.y, way.y) - from.y) / way.y;
    return std::min(x, y);
}

/// He has the boards close behind him, and nobody between him and whoever looks at him.
Vec2 WayToCamera(const State& state, const Setup& setup, int man) {
    constexpr float away = 12;   // m
    const Player& scorer = state.players[man];
    const Vec2 place = scorer.position.Flat();
    Vec2 best{-1, 0};
    float most = -1000;
    // Tries 24 directions, 15 degrees apart, and keeps the one worth most. If the camera would be
    // off the pitch in all of them, the default towards -x remains.
    for (int turn = 0; turn < 24; ++turn) {
        const Vec2 way = Turn({1, 0}, Radians(15) * turn), eye = place + way * away;
        if (std::abs(eye.x) > setup.keys.pitchHalfW - 1 || std::abs(eye.y) > setup.keys.pitchHalfH) continue;
        // Boards right behind him are worth 2, boards 12 m behind him 1. Going on in the direction
        // he already runs adds up to 0.3.
        float worth = 2 * away / (away + WayToBoards(setup, place, way * -1)) +
                      0.3f * Dot(Unit(scorer.velocity.Flat()), way);
        // A place chosen by the game counts up to 3, more than boards and running direction
        // together.
        if (state.play.celebration > 0) worth += 3 * Dot(Unit(state.play.celebrationPlace - place), way);
        float nearest = 30;
        for (int mate = state.First(0); mate < state.End(0); ++mate) {
            const Vec2 to = state.players[mate].position.Flat() - place;
            const float along = Dot(to, way);
            // A mate in a cone that widens with distance hides the scorer. One at 6 m costs 0.5,
            // and nearer ones cost more.
            if (mate != man && along > 0 && std::abs(Cross(way, to)) < 1.5f + 0.4f * along)
                worth -= 6 / (6 + along);
            if (mate != man) nearest = std::min(nearest, Length(to - way * 6));   // who comes to him
        }
        // The mate nearest to a point 6 m ahead counts, so the scorer prefers to run where company
        // is close.
        worth -= 0.5f * nearest;
        if (worth > most) most = worth, best = way;
    }
    return best;
}

/// Of one goal always the same.
Action CheerOnTheRun(const Play& play) {
    constexpr std::array cheers{Action::CheerRun, Action::CheerStand, Action::CheerWave};
    // The frame of the goal does not change any more, so the choice cannot flicker from one frame
    // to the next: 100 % 3 = 1 gives CheerStand.
    return play.celebration == 2 ? Action::CheerWave : cheers[play.goalFrame % cheers.size()];
}

void CelebrateScorer(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    Player& player = state.players[man];
    const bool unexcited = play.celebration == 2;
    // A zero vector means not chosen yet. Choosing anew every frame would make him swerve as the
    // others move.
    if (play.toCamera == Vec2{}) play.toCamera = WayToCamera(state, setup, man);
    if (state.frame < play.goalFrame + Seen) {
        const bool strolls = unexcited && state.frame > play.goalFrame + Turned;
        // The goal lies 4 m ahead of wherever he is now, so he does not arrive and keeps facing
        // the camera.
        Go(player, player.position.Flat() + play.toCamera * 4, strolls ? 1.6f : 4.5f);
        return KeepShowing(state, player, CheerOnTheRun(play));
    }
    const Vec2 mate = NearestMate(state, setup, man);
    // Without a choice by the game he runs to his mates, until one is within 2.2 m or 280 frames
    // have passed.
    if (play.celebration == 0 && state.frame < play.goalFrame + LongestRun && !player.mind.shown &&
        Distance(mate, player.position.Flat()) > Embrace) {
        Go(player, mate, 6.5f);
        return KeepShowing(state, player, CheerOnTheRun(play));
    }
    // With a choice he goes to the given place and stops within 1.2 m of it, with no limit of
    // time.
    if (play.celebration > 0 && !player.mind.shown &&
        Distance(player.position.Flat(), play.celebrationPlace) > 1.2f) {
        Go(player, play.celebrationPlace, unexcited ? 3.0f : 0.8f * TopSpeed(state, setup, man));
        return KeepShowing(state, player, CheerOnTheRun(play));
    }
    Stand(player);
    const bool slides = play.celebration == 1 && play.goalFrame % 4 == 0;
    // Show sets `shown`, which shuts both running branches above, so he stays here even if his
    // mates move off. The line below repeats the standing cheer when this gesture has ended.
    Show(state, player, slides ? Action::CheerKnees : Action::CheerStand);
    KeepShowing(state, player, Action::CheerStand);
}

/// Mates meet him on his way and stop one to two metres around him, each on his own side.
void JoinScorer(State& state, const Setup& setup, int man, int scorer) {
    Player& player = state.players[man];
    const Player& hero = state.players[scorer];
    // Aims at where the scorer will be: 9 m away means looking 0.6 s ahead, and never more than
    // 1.2 s.
    const float seconds = std::min(Distance(hero.position, player.position) / 15, 1.2f);   // both run
    const Vec2 centre = (hero.position + hero.velocity * seconds).Flat();
    Vec2 side = Unit(player.position.Flat() - centre, {0, 1});
    // Removes a little more than the part that points to the camera, leaving -0.2, so he ends up
    // beside the scorer and slightly behind. Before toCamera is chosen it is zero and this does
    // nothing.
    if (const float ahead = Dot(side, state.play.toCamera); ahead > 0.2f)   // not before his face
        side = Unit(side - state.play.toCamera * (ahead + 0.2f), {0, 1});
    // Angle and distance depend on his number, which spreads the group: man 7 is not turned and
    // stands 1.75 m away.
    const Vec2 spot = centre + Turn(side, 0.25f * (man % 5 - 2)) * (1.3f + 0.15f * (man % 4));
    const float way = Distance(spot, player.position.Flat());
    // He slows down on the last metres: 2 m away he runs 5 m/s, unless his top speed is lower.
    if (way > 0.5f) return Go(player, spot, std::clamp(2.5f * way, 1.2f, TopSpeed(state, setup, man)));
    Stand(player);
    Show(state, player, Action::CheerStand);
}

/// Opponents and everybody after a lost level: heads down, then slowly back to the middle.
void WalkOff(State& state, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const Play& play = state.play;
    const int since = state.frame - play.decidedFrame;
    // They give up one after another, 25 to 60 frames after the decision, and until then just run
    // out slowly.
    if (since < 25 + 7 * (man % 6)) return Go(player, player.position.Flat() + player.velocity.Flat(), 1.5f);
    // True for team 0 when the level is not won and for team 1 when it is.
    const bool loses = play.won == (state.TeamOf(man) == 1);
    const bool near = Distance(player.position.Flat(), state.ball.position.Flat()) < 20;
    if (loses && near && man % 3 == 0) Show(state, player, Action::Dejected);
    // Picked once, as the zero vector means none yet: from (40, 10) he walks to (24.1, 6). The 0.1
    // keeps a man at the exact centre from getting that empty value.
    if (mind.target == Vec2{}) mind.target = player.position.Flat() * 0.6f + Vec2{0.1f, 0};
    Go(player, mind.target, 1.3f);
    RunRound(state, man);   // not through the celebration
}

}   // namespace

bool IsOverFor(const State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    // These end play for everybody. An endFrame alone, below, stops just the outfield men of team
    // 0.
    if (play.goalFrame || play.phase == Phase::Over || play.ballOut || play.inNet || play.result.offside)
        return true;
    return play.endFrame && state.TeamOf(man) == 0 && !setup.IsKeeper(man);   // the others play it safe
}

void ThinkAfterwards(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    Player& player = state.players[man];
    Mind& mind = player.mind;
    // Done once for each man. WalkOff relies on the cleared target to pick its own, and a keeper
    // in the middle of a dive is allowed to finish it.
    if (!mind.afterwards) {   // whatever he was about is over
        mind.afterwards = true;
        mind.job = Job::Rest;
        mind.touch.kind = Touch::None;
        mind.target = {};
        player.intent.stance = Stance::Free;
        if (player.intent.action != Action::Dive) player.intent.action = Action::None;
    }
    // Without an answer in time the celebration is the plain one, 0. A later answer can still
    // replace it.
    if (play.goalFrame && play.celebration < 0 && state.frame > play.goalFrame + AnswerTime)
        play.celebration = 0;
    if (!play.goalFrame || state.TeamOf(man) == 1 || setup.IsKeeper(man)) return WalkOff(state, man);
    if (play.celebration < 0) return Go(player, player.position.Flat() + player.velocity.Flat(), 4);
    if (man == play.scorer) return CelebrateScorer(state, setup, man);
    // With no known scorer man 0 stands in, so that the index and the shift below stay valid.
    const int scorer = std::max<int>(play.scorer, 0);
    // The scorer's own bit does not count: if he alone was named, all his mates join him as if
    // nobody had been.
    const bool named = play.celebrating & ~(1u << scorer);   // the game has said who takes part
    if (!named || play.celebrating >> man & 1) return JoinScorer(state, setup, man, scorer);
    Stand(player);
    // Those not named cheer where they stand, starting 10 to 40 frames after the goal so that they
    // do not move as one.
    if (state.frame > play.goalFrame + 10 + 5 * (man % 7)) Show(state, player, Action::CheerStand);
}

void ChooseCelebration(State& state, std::span<const float> numbers) {
    Play& play = state.play;
    // A celebration above 0 is final, while the default 0 may still be replaced.
    if (!play.goalFrame || play.celebration > 0 || numbers.size() < 2) return;
    play.celebration = std::clamp(static_cast<int>(numbers[1]), 0, Hasty);
    if (numbers.size() >= 4) play.celebrationPlace = {numbers[2], numbers[3]};
    play.celebrating = 0;
    // From the sixth number on come the men who take part, and the first of them becomes the
    // scorer. Numbers outside team 0 are skipped, so a bad sixth number leaves the scorer as he
    // was.
    for (std::size_t i = 5; i < numbers.size(); ++i) {
        const int man = static_cast<int>(numbers[i]);
        if (man < 0 || man >= state.playerCount[0]) continue;
        if (i == 5) play.scorer = static_cast<int8_t>(man);
        play.celebrating |= 1u << man;
    }
    if (play.celebration == Hasty && play.phase == Phase::Playing)
        play.endFrame =
            std::max(play.goalFrame + ShortestShow, std::min(play.endFrame, play.goalFrame + 200));
}

}   // namespace football
