/*
 * Moves men and ball by one frame and tells what the ball touched. MoveBodies steers the men by
 * their intents and then parts those who overlap; MoveBall follows and uses their new places for a
 * held ball, for bounces off bodies and for planned contacts. A contact ends the action in the
 * intent and starts a pause in which that man does not deflect the ball.
 */
#include "football/Setup.h"
#include "football/State.h"

/// Stand-in for the moving half: men glide without legs, the ball flies and bounces off them.
namespace football {
namespace {

constexpr float ManRadius = 0.25f;

// Rests on the order of the Action values: those between None and Stumble play the ball, so a new
// one has to go on the right side of Stumble.
bool TouchesBall(Action action) {
    return action > Action::None && action < Action::Stumble;
}

bool Busy(const Player& player, int frame) {
    return TouchesBall(player.intent.action) && player.intent.contactFrame >= frame;
}

void Glide(Player& player, const Setup& setup, int index, int frame) {
    const Intent& intent = player.intent;
    Vec2 place = player.position.Flat(), velocity = player.velocity.Flat(), change;
    const float acceleration = 4 + 4 * setup.Level(index, Property::Acceleration);
    const int left = intent.contactFrame - frame;
    if (intent.action == Action::Fall && frame < intent.upFrame) {
        change = -velocity * 0.05f;
    } else if (TouchesBall(intent.action) && left >= 0 && left < 25 && intent.action != Action::Dive) {
        const float seconds = (left + 1) * FrameTime;
        const Vec2 target = intent.contact.Flat() - Unit(intent.aim.Flat()) * 0.25f;
        // An acceleration that fades evenly to zero on arrival covers a third of a0 * t * t, hence
        // the 3. With 0.5 s left and 0.3 m still missing at the present velocity it is 3 * 0.3 /
        // 0.25 = 3.6 m/s².
        change = Limit((target - place - velocity * seconds) * (3 / (seconds * seconds)), 9) * FrameTime;
    } else {
        const Vec2 way = intent.point.Flat() - place;
        const float distance = Length(way);
        // Highest speed from which braking at 5 m/s² still stops at the point: 2.5 m away allows 5
        // m/s.
        const float speed =
            intent.arrives ? std::min(intent.speed, std::sqrt(2 * 5 * distance)) : intent.speed;
        const Vec2 wanted = distance > 0.05f ? way / distance * speed : Vec2{};
        const float limit = Dot(wanted - velocity, velocity) < 0 ? 8 : acceleration;
        change = Limit(wanted - velocity, limit * FrameTime);
    }
    velocity += change;
    player.velocity = Raise(velocity, 0);
    player.position += player.velocity * FrameTime;

    float facing = player.facing;
    if (TouchesBall(intent.action) && left >= 0 && left < 25)
        facing = FacingAngle(intent.aim.Flat());
    else if (intent.faces)
        facing = intent.facing;
    else if (Length(velocity) > 0.5f)
        facing = FacingAngle(velocity);
    // Takes the shorter way round: from 170 to -170 the difference of -340 becomes 20, of which
    // this frame turns 5.
    const float turn = std::remainder(facing - player.facing, 360.0f);
    player.facing = std::remainder(player.facing + std::clamp(turn, -5.0f, 5.0f), 360.0f);
}

void KeepApart(State& state) {
    // Parting one pair can push a man into a third, so the pairs are gone through again.
    for (int round = 0; round < 3; ++round)
        for (int a = 0; a < state.Count(); ++a)
            for (int b = a + 1; b < state.Count(); ++b) {
                Player &one = state.players[a], &two = state.players[b];
                const Vec2 way = (two.position - one.position).Flat();
                if (Dot(way, way) >= 0.25f) continue;
                const Vec2 normal = Unit(way);
                const Vec3 push = Raise(normal * ((0.5f - Length(way)) / 2), 0);
                one.position -= push;
                two.position += push;
                // Men already separating keep their speed; otherwise both end with the same speed
                // along the normal, 3 and 1 m/s becoming 2 and 2.
                const float closing = Dot((one.velocity - two.velocity).Flat(), normal);
                if (closing <= 0) continue;
                one.velocity -= Raise(normal * (closing / 2), 0);
                two.velocity += Raise(normal * (closing / 2), 0);
            }
}

/// The ball bounces off men who are not about to play it.
void HitBodies(State& state, const Vec3& from) {
    Ball& ball = state.ball;
    const Vec2 way = (ball.position - from).Flat();
    for (int i = 0; i < state.Count(); ++i) {
        const Player& player = state.players[i];
        if (Busy(player, state.frame) || ball.position.z > 1.8f || state.frame < player.body.clipFrame + 15)
            continue;
        const Vec2 off = from.Flat() - player.position.Flat();
        const float reach = ManRadius + 0.11f;
        // a, b and c belong to the quadratic for where the ball's way crosses the circle, with b
        // halved. From 1 m straight ahead and a step of 0.8 m, share is 0.8: the ball touches 0.36
        // m from his centre.
        const float a = Dot(way, way), b = Dot(off, way), c = Dot(off, off) - reach * reach;
        // Leaves out a ball that starts inside the circle, moves away, hardly moves or passes by;
        // it also keeps the root and the division valid.
        if (c <= 0 || b >= 0 || a < 1e-8f || b * b - a * c < 0) continue;
        const float share = (-b - std::sqrt(b * b - a * c)) / a;
        if (share > 1) continue;
        const Vec2 touch = from.Flat() + way * share;
        const Vec2 normal = Unit(touch - player.position.Flat());
        const float speed = -Dot(ball.velocity.Flat() - player.velocity.Flat(), normal);
        if (speed <= 0) continue;
        ball.position = Raise(touch, ball.position.z);
        // Taking away 1.4 times the approach speed turns 10 m/s against a standing man into 4 m/s
        // back, and the loss below leaves 2.8.
        ball.velocity += Raise(normal * (1.4f * speed), 0);
        ball.velocity *= 0.7f;
        state.Tell({Event::BodyHit, static_cast<int8_t>(i), -1, speed, 0, ball.position});
        return;
    }
}

}   // namespace

void PlaceWorld(State& state, const Setup& setup) {
    for (int i = 0; i < state.Count(); ++i) {
        state.players[i].position = setup.players[i].start;
        state.players[i].facing = setup.players[i].facing;
    }
    state.ball.position = setup.ballPosition;
    state.ball.velocity = setup.ballVelocity;
    state.officials[0].position = setup.ballPosition + Vec3{-6, 9, 0};
    state.officials[1].position = {30, -36.5f, 0};
    state.officials[2].position = {-30, 36.5f, 0};
}

void MoveBodies(State& state, const Setup& setup) {
    for (int i = 0; i < state.Count(); ++i) Glide(state.players[i], setup, i, state.frame);
    KeepApart(state);
}

void MoveBall(State& state, const Setup& setup) {
    Ball& ball = state.ball;
    if (state.inHands >= 0) {
        const Player& holder = state.players[state.inHands];
        ball.position = holder.position + Raise(FacingDirection(holder.facing) * 0.35f, 1.1f);
        ball.velocity = holder.velocity;
        ball.spin = {};
    } else {
        const Vec3 from = ball.position;
        const BallStep step = MoveBall(ball, setup.ballRules);
        HitBodies(state, from);
        if (step.landing > 0.5f) state.Tell({Event::Bounce, -1, -1, step.landing, 0, ball.position});
        if (step.woodwork > 0) state.Tell({Event::Woodwork, -1, -1, step.woodwork, 0, ball.position});
        if (step.net)
            state.Tell(
                {Event::Net, -1, static_cast<int16_t>(ball.position.x > 0 ? 0 : 1), 0, 0, ball.position});
    }
    for (int i = 0; i < state.Count(); ++i) {
        Player& player = state.players[i];
        Intent& intent = player.intent;
        if (!TouchesBall(intent.action) || intent.contactFrame != state.frame) continue;
        const float gap = Distance(ball.position.Flat(), player.position.Flat());
        const float reach = intent.action == Action::Dive            ? 3.5f
                            : intent.action == Action::SlidingTackle ? 1.6f
                                                                     : 0.75f;
        // Tells by how much he missed: a dive 4 m from the ball gives 0.5, anything within reach
        // 0.
        state.Tell({Event::Contact, static_cast<int8_t>(i), -1, Length(ball.velocity),
                    std::max(0.0f, gap - reach), ball.position});
        player.body.clipFrame = state.frame;
        intent.action = Action::None;
    }
}

}   // namespace football
