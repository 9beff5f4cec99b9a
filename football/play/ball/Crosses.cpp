/*
 * Works on the open flight in state.play, which Strike replaces at every kick, so a duel's result
 * lasts for one ball. SettleAirDuel needs both teams' chasers and stores the winning team in
 * airWinner; LoseAirDuel reads that and steers the loser through his intent. TryAcrobatics starts
 * from a planned header, asks FinishesFirstTime, then looks for a meeting at another height and
 * hands it to ThrowHimself.
 */
#include "football/play/ball/Crosses.h"

#include "football/play/Team.h"
#include "football/play/ball/Touches.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr int SameMoment = 10;   // frames
constexpr int LeapNotice = 36;
constexpr float DivesIn = 0.25f, GoesOverIn = 0.2f;   // share of the balls that invite it

float InTheAir(const Setup& setup, int man) {
    return (setup.Level(man, Property::Header) + setup.Level(man, Property::Balance)) / 2;
}

// aim is a unit vector towards the goal. A diver heads for a spot 1.2 m short of the ball, as his
// body still travels forward; for the bicycle kick he goes right under it. The speed brings him
// there 10 frames before the contact, so the meeting must lie further ahead than that.
bool ThrowHimself(const State& state, Player& player, Action action, const Meeting& meeting, Vec2 aim) {
    const Vec2 place = meeting.ball.Flat() - aim * (action == Action::DivingHeader ? 1.2f : 0);
    player.intent.point = Raise(place, 0);
    player.intent.speed =
        Distance(place, player.position.Flat()) / ((meeting.frame - state.frame - 10) * FrameTime);
    player.mind.touch = {.kind = Touch::Control, .finishes = true};
    Act(player, action, meeting.frame, meeting.ball, aim);
    return true;
}

}   // namespace

void SettleAirDuel(State& state, const Setup& setup) {
    Flight& flight = state.play.flight;
    if (!flight.open || !flight.cross || flight.airWinner >= 0) return;
    const int team = state.TeamOf(flight.from);
    const TeamPlan &attack = state.play.teams[team], &defence = state.play.teams[1 - team];
    if (attack.chaser < 0 || defence.chaser < 0) return;
    // Settled from 92 frames before the contact, 12 ahead of AcrobatNotice.
    if (attack.chaserFrame > state.frame + AcrobatNotice + 12) return;   // too early to tell
    if (std::abs(attack.chaserFrame - defence.chaserFrame) > SameMoment) return;
    const Vec2 ball = BallAt(state, setup, attack.chaserFrame).Flat();
    const auto way = [&](int man) { return Distance(state.players[man].position.Flat(), ball); };
    const float nearer = std::clamp(way(defence.chaser) - way(attack.chaser), -3.0f, 3.0f);
    const float stronger = Edge(InTheAir(setup, attack.chaser), InTheAir(setup, defence.chaser));
    // Three metres nearer is worth 0.12 at most; the clamp leaves either side a chance.
    const float chance = std::clamp(0.5f + 0.04f * nearer + 0.85f * stronger, 0.1f, 0.95f);
    flight.airWinner = static_cast<int8_t>(Chance(state.random) < chance ? team : 1 - team);
}

bool LoseAirDuel(State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    // An undecided duel, -1, matches neither team and ends here too.
    if (!play.flight.open || play.flight.airWinner != 1 - state.TeamOf(man)) return false;
    const int winner = play.teams[play.flight.airWinner].chaser;
    if (winner < 0 || state.frame > play.flight.arrives + SameMoment) return false;
    const Player& rival = state.players[winner];
    // Once the rival has begun his action its contact frame counts, not the team's plan.
    const int frame =
        IsActing(state, rival) ? rival.intent.contactFrame : play.teams[play.flight.airWinner].chaserFrame;
    const Vec3 ball = BallAt(state, setup, frame);
    Player& player = state.players[man];
    // beside the ball's way, on his own side of it
    constexpr float Beside = 1.2f;   // m
    const Vec2 across = LeftOf(Unit(state.ball.velocity.Flat()));
    const Vec2 spot =
        ball.Flat() + across * (Dot(player.position.Flat() - ball.Flat(), across) > 0 ? Beside : -Beside);
    const float way = Distance(spot, player.position.Flat());
    player.intent.point = Raise(spot, 0);
    // With 2 m to go and 0.5 s left he runs at 5.2 m/s. The floor of 0.2 s keeps the divisor
    // positive when the frame is due or past.
    player.intent.speed =
        std::min(1.3f * way / std::max((frame - state.frame) * FrameTime, 0.2f), TopSpeed(state, setup, man));
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle((state.ball.position - player.position).Flat());
    const int left = frame - state.frame;
    // He may take off from 36 down to 29 frames before the contact; later he stays down.
    if (left <= LeapNotice && left > LeapNotice - 8 && way < 2 && ball.z > 1.6f)
        Act(player, Action::Leap, frame + 4, ball, -state.ball.velocity.Flat());
    return true;
}

bool FinishesFirstTime(const State& state, const Setup& setup, int man, Vec3 ball) {
    const Flight& flight = state.play.flight;
    // A cross counts as high even where it comes down low, so TryAcrobatics tests the height
    // itself.
    const bool high = flight.cross || IsHeader(ball.z);
    return high && PasserTo(state, man) >= 0 && setup.keys.goal_shootable && !(flight.offside >> man & 1) &&
           IsAsked(state, setup, man) && IsHeadingRange(setup, 0, ball.Flat());
}

bool TryAcrobatics(State& state, const Setup& setup, int man, const Meeting& header) {
    if (!IsHeader(header.ball.z) || !FinishesFirstTime(state, setup, man, header.ball)) return false;
    Player& player = state.players[man];
    const Vec2 toGoal = Unit(GoalOf(setup, 0) - header.ball.Flat());
    // Volley scales the odds: a draw of 0.3 gives 0.3 at level 0.5, too much for a dive, but 0.21
    // at 0.9, enough.
    const float urge = Chance(state.random) / (0.5f + setup.Level(man, Property::Volley));
    const auto between = [&](float lowest, float highest, float stretch) {
        const Meeting meeting = MeetBall(
            state, setup, man, header.frame - 4,
            {.stretch = stretch, .heads = true, .airStretch = stretch, .lowest = lowest, .highest = highest});
        // Frame 0 means no meeting; then nothing of the player has changed and the header stands.
        const bool fits = meeting.frame && meeting.ball.z >= lowest && meeting.frame < header.frame + 25;
        return fits && PassSense(state, setup, 0).Gap(meeting.ball.Flat()) > 1.2f ? meeting : Meeting{};
    };
    // with the ball before him he dives at it, with the ball behind him he goes over backwards
    if (Dot(header.ball.Flat() - player.position.Flat(), toGoal) > 0.3f) {
        const Meeting low = urge < DivesIn ? between(0.7f, 1.1f, 0.4f) : Meeting{};
        return low.frame && ThrowHimself(state, player, Action::DivingHeader, low, toGoal);
    }
    const Meeting high = urge < GoesOverIn ? between(1.45f, 1.75f, 0.2f) : Meeting{};
    return high.frame && ThrowHimself(state, player, Action::BicycleKick, high, toGoal);
}

}   // namespace football
