/*
 * Replays a recorded scene with state.frame as its clock. DirectCutscene turns the entry that
 * falls due into an intent, FollowTrack moves a man along a smooth curve through his entries, and
 * ReplayTouches overwrites the ball, tells the sounds and ends the game. Motions, touches and
 * sounds start on an exact match of frame and tick, so a frame that is skipped loses them, while
 * places are worked out afresh from the tick. The entries of a track must be in order of time.
 */
#include "football/play/Cutscene.h"

#include "football/bodies/ActKinds.h"

namespace football {
namespace {

using Cue = std::array<float, 6>;   // clip, tick, x, y, z, facing

constexpr float TouchReach = 2.5f;   // m; the touch that belongs to a kick is that near

int ClipOf(const Cue& cue) {
    return static_cast<int>(cue[0]);
}
float TickOf(const Cue& cue) {
    return cue[1];
}
Vec2 PlaceOf(const Cue& cue) {
    return {cue[2], cue[3]};
}

/// The action that a clip shows; none for gaits.
Action ActionOf(int number) {
    // A mirrored clip is looked up by the clip it mirrors, since names are compared with the table
    // of kinds. The search starts at 1 to pass over None.
    const Motions& motions = CurrentMotions();
    const Clip* clip = motions.Get(number);
    if (clip && clip->isMirror) clip = motions.Get(clip->mirror);
    for (int i = 1; clip && i <= int(Action::Leap); ++i) {
        const char* name = KindOf(static_cast<Action>(i)).clip;
        if (name && clip->name == name) return static_cast<Action>(i);
    }
    return Action::None;
}

/// A kick is told when he begins to prepare it; the ball knows when his foot was there.
const CutsceneBall* FindTouch(const Setup& setup, const Cue& cue) {
    for (const CutsceneBall& touch : setup.cutsceneBall) {
        const float since = static_cast<float>(touch.tick) - TickOf(cue);
        // The reach grows with the wait, as he may run on before he kicks: 25 ticks after the
        // entry it is 2.5 + 2 = 4.5 m. The first touch in the list that fits wins, not the
        // nearest.
        if (since >= 0 && since < 70 &&
            Distance(touch.position.Flat(), PlaceOf(cue)) < TouchReach + 0.08f * since)
            return &touch;
    }
    return nullptr;
}

void BeginMotion(Player& player, const Setup& setup, const Cue& cue, int frame) {
    Intent& intent = player.intent;
    intent.action = ActionOf(ClipOf(cue));
    // A gait clears the action and leaves the rest of the intent as it was.
    if (intent.action == Action::None) return;
    const Vec2 ahead = FacingDirection(player.facing);
    intent.contactFrame = frame;
    intent.aim = Raise(ahead, 0);
    intent.contact = player.position + Raise(ahead * 0.4f, 0.11f);
    intent.upFrame = frame + 60;
    if (KindOf(intent.action).part == Part::None) return;
    const CutsceneBall* touch = FindTouch(setup, cue);
    // Without a recorded touch the contact stays just ahead of him, 25 frames on.
    intent.contactFrame = touch ? touch->tick : frame + 25;
    if (!touch) return;
    intent.contact = touch->position;
    intent.aim = Raise(Unit(touch->velocity.Flat(), ahead), 0);
}

/// m a tick from an entry to the next.
Vec2 PaceAfter(const std::vector<Cue>& track, std::size_t i) {
    // At least one tick, so that two entries with the same tick don't divide by zero.
    return (PlaceOf(track[i + 1]) - PlaceOf(track[i])) /
           std::max(TickOf(track[i + 1]) - TickOf(track[i]), 1.0f);
}

/// At an entry; of its two neighbours the one nearer in time counts more.
Vec2 PaceAt(const std::vector<Cue>& track, std::size_t i) {
    if (track.size() < 2) return {};
    if (i == 0) return PaceAfter(track, 0);
    if (i + 1 == track.size()) return PaceAfter(track, i - 1);
    const float before = TickOf(track[i]) - TickOf(track[i - 1]),
                after = TickOf(track[i + 1]) - TickOf(track[i]);
    // With 10 ticks before and 30 after, the share is 0.25: the pace before counts three quarters.
    return Mix(PaceAfter(track, i - 1), PaceAfter(track, i), before / std::max(before + after, 1.0f));
}

/// Smooth through all entries. Behind the last one he runs on for half a second.
Vec2 OnTrack(const std::vector<Cue>& track, std::size_t next, float tick) {
    if (next == 0) return PlaceOf(track[0]);
    const Cue& a = track[next - 1];
    const float since = tick - TickOf(a);
    if (next == track.size()) return PlaceOf(a) + PaceAt(track, next - 1) * std::min(since, 50.0f);
    const Cue& b = track[next];
    const float length = std::max(TickOf(b) - TickOf(a), 1.0f), t = since / length, t2 = t * t, t3 = t2 * t;
    // Cubic Hermite curve: it meets a at t = 0 and b at t = 1. Paces are per tick, hence the
    // factor length. Halfway the places weigh 0.5 each and the paces 0.125 and -0.125 of length.
    return PlaceOf(a) * (2 * t3 - 3 * t2 + 1) + PaceAt(track, next - 1) * (length * (t3 - 2 * t2 + t)) +
           PlaceOf(b) * (3 * t2 - 2 * t3) + PaceAt(track, next) * (length * (t3 - t2));
}

}   // namespace

void DirectCutscene(State& state, const Setup& setup) {
    // If two entries of a man fall in one frame, the later one in the track overwrites the intent
    // of the first.
    for (int man = 0; man < state.Count(); ++man)
        for (const Cue& cue : setup.players[man].cutscene)
            if (static_cast<int>(TickOf(cue)) == state.frame)
                BeginMotion(state.players[man], setup, cue, state.frame);
}

bool FollowTrack(Player& player, const std::vector<Cue>& track, int frame) {
    const ActionProgress& act = player.body.act;
    // The landing frame still belongs to the flight; the track takes him back in the frame after.
    const bool flies = act.landing > 0 && frame > act.leaves && frame <= act.landing;
    if (track.empty() || !player.onFeet || flies || act.action == Action::Dive) return false;
    const float tick = static_cast<float>(frame);
    std::size_t next = 0;
    while (next < track.size() && TickOf(track[next]) <= tick) ++next;
    const Cue& now = track[next > 0 ? next - 1 : 0];
    const bool between = next > 0 && next < track.size();
    const Vec2 place = OnTrack(track, next, tick);
    const float share =
        between ? (tick - TickOf(now)) / std::max(TickOf(track[next]) - TickOf(now), 1.0f) : 0;
    // Wrapping the difference turns him the short way: from 170 to -170 it is 20 degrees, not
    // -340.
    const float facing = now[5] + (between ? WrapDegrees(track[next][5] - now[5]) * share : 0);

    // from wherever he is, softly: he may have landed elsewhere, or start beside his track
    const Vec2 step = Limit(place - player.position.Flat(), 0.1f);
    const Vec2 velocity = step / FrameTime;
    // Needs the velocity of the frame before, so it must come ahead of the next assignment.
    player.body.stride.push = Limit((velocity - player.velocity.Flat()) / FrameTime, 8);
    player.velocity = Raise(velocity, 0);
    player.position = Raise(player.position.Flat() + step, 0);
    const float turn = std::clamp(WrapDegrees(facing - player.facing), -5.0f, 5.0f);
    player.body.turnRate = Radians(turn) / FrameTime;
    player.facing = WrapDegrees(player.facing + turn);
    return true;
}

void ReplayTouches(State& state, const Setup& setup) {
    Ball& ball = state.ball;
    for (const CutsceneBall& touch : setup.cutsceneBall) {
        if (touch.tick != state.frame) continue;
        ball.position = touch.position;
        ball.velocity = touch.velocity;
        // A bias of 0 keeps the spin the ball has, 1 takes the recorded one.
        ball.spin = Mix(ball.spin, touch.spin, Clamp01(touch.bias));
        ball.net = NetSide::Outside;
    }
    Play& play = state.play;
    for (const auto& [tick, op] : setup.cutsceneSounds)   // recorded failures hold other numbers there, too
        if (tick == state.frame && op >= int(Op::SoundHeader) && op <= int(Op::SoundClosedGoal))
            play.Tell(static_cast<Op>(op));
    // The phase also serves as a latch: GameOver is told once, however long the frames run on.
    if (state.frame < setup.cutsceneFrames || play.phase == Phase::Over) return;
    play.result = {};
    play.result.won = true;
    play.phase = Phase::Over;
    play.Tell(Op::GameOver);
}

}   // namespace football
