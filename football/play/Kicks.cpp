/*
 * Turns a Reply into the velocity and spin of the ball and records the resulting flight. Strike is
 * the centre: it picks a feint, a shot or a pass, takes a Plan from PlanShot or PlanPass, fills
 * play.flight, and clears the owner, the set piece and the answering man after the planning that
 * reads them. TouchBall is the last step that a kick and a dribble share. The planners draw their
 * errors from state.random, so the order of these draws belongs to the result. DecideAlone gets a
 * Reply from OwnChoice for a man who decides himself and passes it to PrepareKick instead of
 * striking at once.
 */
#include "football/play/Keeper.h"
#include "football/play/OnBall.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr int FeintCarry = 110;   // frames that he carries the ball past a beaten man

/// Deviation of a pass in metres, by its length, for a property of 0.6: 0.25, 0.6 and 1.1 m at 10, 20, 30 m.
float PassSpread(float distance, float level) {
    const float far = distance / 10;
    const float spread = 0.25f * std::pow(far, 1.35f);
    // Two straight lines that meet at 1 for a level of 0.6: a level of 0 doubles the spread, a
    // level of 1 leaves 0.4 of it. At 20 m that is about 1.27 m and 0.25 m.
    const float skill = level < 0.6f ? 2 - level / 0.6f : 1 - 1.5f * (level - 0.6f);
    return spread * skill;
}

/// Deviation of a shot sideways; upwards it is half of it.
float ShotSpread(float distance, float level) {
    // At 20 m this gives 0.9 m for a level of 0 and 0.15 m for a level of 1, growing in proportion
    // to the distance.
    return (0.9f - 0.75f * level) * distance / 20;
}

/// Haste with an opponent within 1.5 m.
float Pressure(const State& state, const Setup& setup, int man) {
    // The first opponent found settles it, since the factor does not grow with their number. It
    // runs from 1.8 at a Calmness of 0 down to 1 at a Calmness of 1, where haste costs nothing.
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other)
        if (Distance(state.players[other].position.Flat(), place) < 1.5f)
            return 1.8f - 0.8f * setup.Level(man, Property::Calmness);
    return 1;
}

/// The aim lies on the grass behind a man on the screen: slides it towards the camera until it meets him.
Vec3 MeetNearestMate(const State& state, const Reply& reply, int man) {
    // The lower bound keeps the division by climb finite when the camera looks almost level. With
    // a climb of 0.5, the point 1.8 m above the grass lies 3.6 along the ray.
    const float climb = std::max(reply.toCamera.z, 0.05f);
    // A mate farther than 1.5 m from the ray does not attract the aim; if there is none nearer, it
    // stays where it was given.
    float least = 1.5f;
    Vec3 aim = reply.aim;
    for (int mate = state.First(0); mate < state.End(0); ++mate) {
        // The loop runs over team 0, so for a man of the other team each mate is skipped and the
        // aim comes back unchanged.
        if (mate == man || state.TeamOf(man) != 0) continue;
        for (float height = 0; height <= 1.8f; height += 0.3f) {
            const Vec3 point = reply.aim + reply.toCamera * (height / climb);
            const float off = Distance(point.Flat(), state.players[mate].position.Flat());
            // The new aim is the spot on the grass below the ray, not the place of the mate, so an
            // aim slightly to his side stays there.
            if (off < least) least = off, aim = Raise(point.Flat(), 0);
        }
    }
    return aim;
}

// One bit for each man, at his index in state.players, so the indices must stay below 32.
uint32_t OffsideMates(const State& state, const Setup& setup, int man) {
    uint32_t mates = 0;
    const int team = state.TeamOf(man);
    for (int mate = state.First(team); mate < state.End(team); ++mate)
        if (mate != man && IsOffsidePlace(state, setup, mate)) mates |= 1u << mate;
    return mates;
}

// Goal kicks, throw-ins and corners are exempt just for the kick that starts them. Strike must
// therefore ask before it clears play.setPiece.
bool HasOffside(const State& state, const Setup& setup) {
    const bool without = setup.start == Setup::Start::GoalKick || setup.start == Setup::Start::ThrowIn ||
                         setup.start == Setup::Start::Corner;
    return !(without && state.play.setPiece);
}

// What the planners hand to Strike. The aim already contains the error, and velocity and spin are
// worked out for that shifted aim.
struct Plan {
    Vec3 aim;
    Vec3 velocity, spin;
    bool shot = false, lofted = false;
};

/// Haste, and playing it first time, cost precision.
float Disturbance(const State& state, const Setup& setup, int man) {
    // The question may be about another man, so the first-time factor also needs man to be the one
    // answering. Both factors multiply: with Calmness and Volley at 0 the spread grows to 1.8 *
    // 1.5 = 2.7 times.
    const bool firstTime = state.play.question.firstTime && man == state.play.answering;
    return Pressure(state, setup, man) *
           (firstTime ? 1.5f - 0.5f * setup.Level(man, Property::Volley) : 1.0f);
}

Plan PlanShot(State& state, const Setup& setup, int man, const Reply& reply) {
    Plan plan;
    plan.shot = true;
    const Vec3 ball = state.ball.position;
    const int team = state.TeamOf(man);
    const Keys& keys = setup.keys;
    plan.aim = reply.aim;
    if (reply.forceShot) {   // any aim becomes a shot: the nearest point of the goal mouth
        // A forced aim keeps 0.25 m from the posts, so that a small error afterwards does not at
        // once carry it outside.
        const float half = keys.goalHalfWidth - 0.25f;
        plan.aim.x = GoalOf(setup, team).x;
        plan.aim.y = std::clamp(plan.aim.y, -half, half);
        plan.aim.z = std::clamp(plan.aim.z, 0.15f, keys.goalHeight - 0.2f);
    }
    // The aim is for the centre of the ball, which cannot lie lower than its radius above the
    // grass. The error in height can push it down again, hence the same bound after it.
    plan.aim.z = std::max(plan.aim.z, setup.ballRules.radius);
    const float distance = Distance(ball, plan.aim);
    const bool header = IsHeader(ball.z);
    float spread = ShotSpread(distance, setup.Level(man, header ? Property::Header : Property::Shot));
    // A forced shot keeps a third of the error, on top of the narrowed goal mouth.
    spread *= Disturbance(state, setup, man) * (reply.forceShot ? 1 / 3.0f : 1.0f);
    // The number is drawn even if fix_shot_direction multiplies it by zero, so the switch does not
    // shift the draws that follow. The error in height is not affected by it.
    const float sideways = Spread(state.random) * spread * (setup.keys.fix_shot_direction ? 0.0f : 1.0f);
    const Vec2 across = Turn(Unit((plan.aim - ball).Flat()), Pi / 2);
    plan.aim += Raise(across * sideways, Spread(state.random) * spread / 2);
    plan.aim.z = std::max(plan.aim.z, setup.ballRules.radius);
    float speed =
        Mix(keys.pz_min_shot_momentum, keys.pz_max_shot_momentum, setup.Level(man, Property::ShotPower));
    if (header) speed *= 0.7f;
    if (reply.forceShot) speed *= 1.2f;
    // SolveKick wants a flight time, so the speed is turned into one: 20 m at 25 m/s take 0.8 s.
    // At least 1 m is counted, which keeps the time above zero for an aim right at the ball.
    const Kick kick = SolveKick(ball, plan.aim, std::max(distance, 1.0f) / speed,
                                {0, 0, -58.3f * reply.curve}, setup.ballRules);
    plan.velocity = kick.velocity;
    plan.spin = kick.spin;
    return plan;
}

/// Where he wants the ball to be, and whether it has to go through the air.
PassView ChooseAim(const State& state, const Setup& setup, int man, const Reply& reply) {
    const Vec2 ball = state.ball.position.Flat();
    const PassSense sense(state, setup, state.TeamOf(man));
    // A negative target means that no receiver is named. The aim, first drawn to a mate near the
    // line of sight, then guides the search.
    if (reply.target < 0) return sense.Best(ball, MeetNearestMate(state, reply, man).Flat(), -1);
    PassView view = sense.To(ball, reply.target);
    // who does not see the whole run passes a little behind it
    const float sees = 0.8f + 0.2f * setup.Level(man, Property::Vision);
    // With a Vision of 0 the aim covers 0.8 of the way from the mate to the meeting point: if that
    // is 5 m ahead of him, the ball goes 1 m short of it. With a Vision of 1 it is the meeting
    // point itself.
    view.aim = Mix(state.players[reply.target].position.Flat(), view.aim, sees);
    return view;
}

/// Kicked like the passes of the table, which everybody has judged it by.
void KickByTable(const State& state, const Setup& setup, int man, Plan& plan) {
    const Vec3 ball = state.ball.position;
    const Vec2 way = (plan.aim - ball).Flat(), direction = Unit(way);
    // The table is read by horizontal length alone and knows nothing of the height of the ball,
    // which is why PlanPass keeps headers and throws away from here.
    const PassKick kick = plan.lofted ? setup.passes->Lofted(Length(way)) : setup.passes->Ground(Length(way));
    plan.velocity =
        Raise(direction * (kick.speed * std::cos(kick.upwards)), kick.speed * std::sin(kick.upwards));
    if (!plan.lofted) return;
    plan.spin = Raise(Turn(direction, -Pi / 2) * PassTable::Backspin, 0);
    // The answering man's pass keeps the table's flight; the bend is for the others, and just for
    // lofted balls.
    if (!setup.keys.ai_curveball || man == state.play.answering) return;
    const Vec3 bend{0, 0, way.y > 0 ? 25.0f : -25.0f};
    // Side spin would carry the ball away from the aim at the table's velocity, so the kick is
    // solved again with the same flight time and both spins together.
    const Kick bent = SolveKick(ball, plan.aim, kick.seconds, plan.spin + bend, setup.ballRules);
    plan.velocity = bent.velocity;
    plan.spin = bent.spin;
}

Plan PlanPass(State& state, const Setup& setup, int man, const Reply& reply) {
    Plan plan;
    const Vec3 ball = state.ball.position;
    const PassView view = ChooseAim(state, setup, man, reply);
    const bool thrown = state.inHands == man;
    // A throw reaches 25 m; a kick reaches 35 to 60 m with HighPass. An aim beyond that is drawn
    // back along the same line: with HighPass at 0, one 50 m away becomes one at 35 m.
    const float longest = thrown ? 25 : 35 + 25 * setup.Level(man, Property::HighPass);
    const float distance = std::min(Distance(ball.Flat(), view.aim), longest);
    const bool corner = IsCornerKick(state, setup) && distance > 12;
    // A PassBack is not lifted on account of the view, though a chip, a throw, a corner or a
    // distance above 34 m still lifts it.
    const bool blocked = reply.kind != Reply::PassBack && view.lofted;
    plan.lofted = reply.chip || thrown || corner || blocked || distance > 34;

    const auto skill = plan.lofted ? Property::HighPass : Property::ShortPass;
    // The skill follows the kind of pass, so lofted must be settled before this. A named receiver
    // halves the error.
    const float spread = PassSpread(distance, setup.Level(man, skill)) * Disturbance(state, setup, man) *
                         (reply.target >= 0 ? 0.5f : 1.0f);
    const Vec2 aim = ball.Flat() + Unit(view.aim - ball.Flat()) * distance +
                     Vec2{Spread(state.random), Spread(state.random)} * spread;
    plan.aim = Raise(aim, setup.ballRules.radius);
    if (!reply.chip && !thrown && !IsHeader(ball.z)) {
        KickByTable(state, setup, man, plan);
        return plan;
    }
    const float length = Distance(aim, ball.Flat());
    // The time comes from the length including the error. Over 16 m a chip takes 0.45 * 4 = 1.8 s
    // and a throw 0.3 + 1 = 1.3 s; a header of 15 m takes 1.3 s as well.
    const float seconds = reply.chip ? 0.45f * std::sqrt(length) : 0.3f + length / (thrown ? 16 : 15);
    plan.velocity = SolveKick(ball, plan.aim, seconds, {}, setup.ballRules).velocity;
    return plan;
}

// The order of the cases matters: a headed shot sounds like a header, not like a shot.
void TellKick(State& state, bool header, const Plan& plan) {
    state.play.Tell(header        ? Op::SoundHeader
                    : plan.shot   ? Op::SoundShot
                    : plan.lofted ? Op::SoundHighPass
                                  : Op::SoundGroundPass);
}

/// Headers go no more than 60 degrees beside where he looks.
void LimitHeader(const Player& player, Vec3& velocity) {
    const Vec2 ahead = FacingDirection(player.facing), way = velocity.Flat();
    // The signed angle from his facing to the flight, so both sides are limited alike. At 90
    // degrees the clamp gives 60 and the flight is turned back by 30; the horizontal speed and the
    // climb stay as they were.
    const float angle = std::atan2(Cross(ahead, way), Dot(ahead, way));
    const float most = Radians(60);
    if (std::fabs(angle) > most)
        velocity = Raise(Turn(way, std::clamp(angle, -most, most) - angle), velocity.z);
}

}   // namespace

// Sets the ball going for a strike or a dribble. It leaves play.owner alone: Strike clears it
// beforehand, while after DribblePast the man keeps the ball.
void TouchBall(State& state, const Setup&, int man, Vec3 velocity, Vec3 spin) {
    Play& play = state.play;
    state.ball.velocity = velocity;
    state.ball.spin = spin;
    if (state.inHands == man) state.inHands = -1;
    state.players[man].ballPassesUntil = state.frame + 25;
    play.touchFrame = state.frame;
    if (play.firstKick == 0) play.firstKick = state.frame;
    // The path was predicted from the old velocity and no longer holds.
    ForgetPath(state);
}

void Strike(State& state, const Setup& setup, int man, const Reply& reply) {
    Play& play = state.play;
    // A feint ends here without a flight record, and the man remains the owner.
    if (reply.feint && state.TeamOf(man) == 0) {   // a new question follows
        play.answering = -1;
        return DribblePast(state, setup, man, Unit(reply.aim.Flat() - state.ball.position.Flat()));
    }
    // A ball held in the hands may be as high as a header, so the hands are checked too. TouchBall
    // resets inHands, therefore both flags are taken before it.
    const bool header = IsHeader(state.ball.position.z) && state.inHands != man;
    const bool thrown = state.inHands == man;
    // A throw cannot be a shot, not even with forceShot.
    const bool shot = !thrown && (reply.kind == Reply::Shot || reply.forceShot);
    Plan plan = shot ? PlanShot(state, setup, man, reply) : PlanPass(state, setup, man, reply);
    if (header && setup.keys.heading_ball_direction_limit) LimitHeader(state.players[man], plan.velocity);
    // Judged by the aim with its error, not by following the flight. The turn that LimitHeader
    // gives the velocity is not considered.
    play.shotOnTarget =
        shot && std::fabs(plan.aim.y) < setup.keys.goalHalfWidth && plan.aim.z < setup.keys.goalHeight;

    play.flight = {};
    play.flight.open = true;
    play.flight.shot = shot;
    play.flight.lofted = plan.lofted;
    play.flight.header = header;
    // Needs play.answering as it was before the kick; it is cleared further down.
    play.flight.answered = man == play.answering;
    play.flight.chosen = reply.target >= 0 && play.flight.answered;
    play.flight.from = static_cast<int8_t>(man);
    play.flight.to = static_cast<int8_t>(shot ? -1 : reply.target);
    play.flight.frame = state.frame;
    play.flight.start = state.ball.position;
    play.flight.aim = plan.aim;
    // Offside is fixed by the places at the moment of the kick, so the bits are stored with the
    // flight for later use.
    if (HasOffside(state, setup)) play.flight.offside = OffsideMates(state, setup, man);
    play.owner = -1;
    play.setPiece = false;
    if (man == play.answering) play.answering = -1;
    TouchBall(state, setup, man, plan.velocity, plan.spin);
    state.players[man].mind.triesAgain = state.frame + 60;
    state.players[man].mind.job = Job::Place;
    // Opponents within 2 m let a forced shot through for 20 frames.
    if (reply.forceShot)
        for (int other = state.First(1); other < state.End(1); ++other)
            if (Distance(state.players[other].position, state.players[man].position) < 2)
                state.players[other].ballPassesUntil = state.frame + 20;
    TellKick(state, header, plan);
    const int own = state.TeamOf(man);
    for (int team : {own, 1 - own}) PlanTeam(state, setup, team);   // the others react to the receiver
    // A ball without a named receiver goes to the chaser of his team. This has to follow PlanTeam,
    // so that the chaser fits the new flight.
    if (play.flight.to < 0 && !shot) play.flight.to = play.teams[state.TeamOf(man)].chaser;
}

// Expects a heading of unit length, since it is multiplied directly by the speed.
void DribblePast(State& state, const Setup& setup, int man, Vec2 heading) {
    Player& player = state.players[man];
    const int rivals = 1 - state.TeamOf(man);
    int nearest = -1;
    // Only an outfield opponent closer than 6 m can be beaten; otherwise nobody stumbles and the
    // man simply runs on with the ball.
    float least = 6;
    for (int other = state.First(rivals); other < state.End(rivals); ++other) {
        const float way = Distance(state.players[other].position.Flat(), player.position.Flat());
        if (!setup.IsKeeper(other) && way < least) least = way, nearest = other;
    }
    Mind& mind = player.mind;
    mind.beats = static_cast<int8_t>(std::max(nearest, 0));
    mind.heading = heading;
    mind.goesUntil = state.frame + FeintCarry;
    state.play.asked = false;
    state.play.ownedSince = state.frame;
    if (nearest >= 0) {
        Player& beaten = state.players[nearest];
        // While restsUntil lies ahead, ThinkMan returns early for the beaten man, so he neither
        // tackles nor chases for 70 frames.
        beaten.mind.restsUntil = beaten.ballPassesUntil = state.frame + 70;
        beaten.intent.action = Action::Stumble;
        beaten.intent.contactFrame = state.frame + 1;
        state.play.Tell(Op::DribblePast, {man, nearest});
    }
    const float radius = setup.ballRules.radius;
    const Vec2 velocity = heading * 6.5f;
    // The spin of a ball that rolls without sliding: speed divided by radius, about an axis across
    // the way. With a radius of 0.11 m, 6.5 m/s along x give about 59 rad/s about y.
    TouchBall(state, setup, man, Raise(velocity, 0), {-velocity.y / radius, velocity.x / radius, 0});
}

Reply OwnChoice(State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const PassSense sense(state, setup, team);
    const Vec2 ball = state.ball.position.Flat();
    Reply reply;
    PassView best;
    for (int mate = state.First(team); mate < state.End(team); ++mate) {
        if (mate == man || setup.IsKeeper(mate) || IsOffsidePlace(state, setup, mate)) continue;
        PassView view = sense.To(ball, mate);
        // Misjudgement: with a Vision of 0 the worth shifts by 0.3 times the random number, with a
        // Vision of 1 not at all. Skipped mates use up no draw.
        view.worth *= 1 + 0.3f * (1 - setup.Level(man, Property::Vision)) * Spread(state.random);
        if (view.worth > best.worth) best = view, reply.target = mate;
    }
    reply.aim = Raise(best.aim, 0);
    const float distance = Distance(ball, GoalOf(setup, team));
    // He shoots from less than 25 m if that promises more than his best pass and at most one man
    // stands before the goal.
    if (distance < 25 && GoalChance(setup, team, ball) > best.worth && sense.MenBeforeGoal(ball) < 2) {
        reply.kind = Reply::Shot;
        reply.target = -1;
        const float corner = setup.keys.goalHalfWidth - 0.8f;
        // The far corner, 0.8 m inside the post and 1 m high: from y = 5 with a half width of 3.66
        // m he aims at y = -2.86.
        reply.aim = {GoalOf(setup, team).x, ball.y > 0 ? -corner : corner, 1};
        if (setup.keys.ai_curveball) reply.curve = ball.y > 0 ? 0.6f : -0.6f;
    }
    return reply;
}

void DecideAlone(State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    const Touch::Kind touch = state.players[man].mind.touch.kind;
    // At a set piece the wait counts from the start of the level, otherwise from the moment he got
    // the ball.
    if (play.setPiece ? state.frame < 60 : state.frame < play.ownedSince + 25) return;
    // A kick or clearance already under way must not be replaced by a new choice.
    if (touch == Touch::Kick || touch == Touch::Clear || play.ballOut) return;
    const int team = state.TeamOf(man);
    const bool walks =
        team == 1 && play.answers == 0 && !play.setPiece;   // until team 0 takes the ball off him
    if (walks) return;
    const PassSense sense(state, setup, team);
    const Vec2 place = state.players[man].position.Flat();
    const float gap = sense.Gap(place);
    const Reply reply = OwnChoice(state, setup, man);
    if (reply.kind == Reply::Shot || play.setPiece) return PrepareKick(state, setup, man, reply);
    // Without a receiver the target is negative and must not be used as an index, so the chance
    // counts as 0.
    const float chance = reply.target >= 0 ? sense.To(place, reply.target).chance : 0;
    const bool waited = state.frame > play.ownedSince + 120;
    // At first he wants a chance above 0.75 and an opponent within 4 m before he gives the ball
    // away. After 120 frames a chance above 0.5 will do, with or without pressure.
    if (chance > (waited ? 0.5f : 0.75f) && (gap < 4 || waited)) return PrepareKick(state, setup, man, reply);
    if (gap > 2 || Distance(place, GoalOf(setup, 1 - team)) > 35) return;
    Reply clearance;   // nobody free, and the own goal is near
    // 35 m forward and 12 m towards the touchline on his own side of the pitch, away from the
    // middle.
    clearance.aim = Raise(place + Vec2{35 * Side(team), place.y < 0 ? -12.0f : 12.0f}, 0);
    PrepareKick(state, setup, man, clearance);
}

}   // namespace football
