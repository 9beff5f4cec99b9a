#include "football/play/Keeper.h"
#include "football/play/Sense.h"
#include "football/play/SetPiece.h"
#include "football/play/Team.h"
#include "football/play/ball/Blocks.h"
#include "football/play/ball/OnBall.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr int LongestFeint = 150;       // frames that he carries the ball past a man
constexpr int BeatenFor = 200;          // frames that the man is out of it
constexpr int OnlookersRest = 100;      // ... and others near them
constexpr float OnlookersWithin = 8;    // m
constexpr int KeeperHolds = 200;        // frames
constexpr float PressedWithin = 4.5f;   // m
constexpr float FullBend = -58.3f;      // rad/s about the upright for a curve of 1
constexpr float SureShot = 25;          // m; from farther off the aim is ever less certain
constexpr float SureBend = 16;          // m within which bend costs no precision
constexpr float LongestCarry = 48;      // m that a shot stays in the air
constexpr float Dip = 40;               // rad/s of topspin on a free kick

/// Deviation of a pass in metres, by its length, for a property of 0.6: 0.25, 0.6 and 1.1 m at 10, 20, 30 m.
float PassSpread(float distance, float level) {
    const float far = distance / 10;
    const float spread = 0.25f * std::pow(far, 1.35f);
    const float skill = level < 0.6f ? 2 - level / 0.6f : 1 - 1.5f * (level - 0.6f);
    return spread * skill;
}

/// Deviation of a shot sideways; upwards it is half of it.
float ShotSpread(float distance, float level) {
    return (0.65f - 0.54f * level) * distance / 20 * (1 + std::max(distance - SureShot, 0.0f) / 10);
}

/// So long in the air, a ball clears a man three metres away.
float ChipSeconds(float distance) {
    return 0.45f * std::sqrt(distance);
}

/// 0 to 1: how much the opponents near him make him rush a kick. A calm man hardly minds a poor defender.
float Pressure(const State& state, const Setup& setup, int man) {
    if (state.play.setPiece || state.players[man].mind.beats >= 0) return 0;
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    float pressure = 0;
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other) {
        const float near =
            Clamp01((PressedWithin - Distance(state.players[other].position.Flat(), place)) / 2.5f);
        if (near <= 0 || setup.IsKeeper(other)) continue;
        const float edge =
            Edge(setup.Level(other, Property::StandingTackle), setup.Level(man, Property::Calmness));
        pressure = std::max(pressure, near * Clamp01((edge - 0.4f) / 0.55f));
    }
    return pressure;
}

struct Plan {
    Vec3 aim;
    Vec3 velocity, spin;
    float seconds = 0;   // to the aim
    bool shot = false, lofted = false, cross = false;
    float chance = 1;   // that a pass arrives
};

/// Haste, and playing it first time, cost precision.
float Disturbance(const State& state, const Setup& setup, int man) {
    const bool firstTime = state.play.question.firstTime && man == state.play.answering;
    return Mix(1, 1.5f, Pressure(state, setup, man)) *
           (firstTime ? 1.5f - 0.5f * setup.Level(man, Property::Volley) : 1.0f);
}

bool IsHeading(const Player& player) {
    const Action action = player.body.act.action;
    return action == Action::Header || action == Action::DivingHeader;
}

/// The aim with his error. Whoever cuts across the ball from afar or meets it in the air hits it less
/// cleanly.
Vec3 Scatter(State& state, const Setup& setup, int man, const Reply& reply, Vec3 aim) {
    const Vec3 ball = state.ball.position;
    const bool header = IsHeading(state.players[man]);
    float spread =
        ShotSpread(Distance(ball, aim), setup.Level(man, header ? Property::Header : Property::Shot));
    spread *= Disturbance(state, setup, man) * (reply.forceShot ? 1 / 3.0f : 1.0f);
    const float beyond = std::max(Distance(ball, aim) - SureBend, 0.0f);
    spread *= IsHeader(ball.z) || header ? 1.3f : 1 + std::min(std::fabs(reply.curve), 1.0f) * beyond / 12;
    const float sideways = Spread(state.random) * spread * (setup.keys.fix_shot_direction ? 0.0f : 1.0f);
    aim += Raise(LeftOf(Unit((aim - ball).Flat())) * sideways, Spread(state.random) * spread / 2);
    return Raise(aim.Flat(), std::max(aim.z, setup.ballRules.radius));
}

Plan PlanShot(State& state, const Setup& setup, int man, const Reply& reply) {
    Plan plan;
    plan.shot = true;
    const Vec3 ball = state.ball.position;
    const int team = state.TeamOf(man);
    const Keys& keys = setup.keys;
    plan.aim = reply.aim;
    if (reply.forceShot) {   // any aim becomes a shot: the nearest point of the goal mouth
        const float half = keys.goalHalfWidth - 0.25f;
        plan.aim.x = GoalOf(setup, team).x;
        plan.aim.y = std::clamp(plan.aim.y, -half, half);
        plan.aim.z = std::clamp(plan.aim.z, 0.15f, keys.goalHeight - 0.2f);
    }
    plan.aim.z = std::max(plan.aim.z, setup.ballRules.radius);
    plan.aim = Scatter(state, setup, man, reply, plan.aim);
    const bool header = IsHeading(state.players[man]);
    float speed =
        Mix(keys.pz_min_shot_momentum, keys.pz_max_shot_momentum, setup.Level(man, Property::ShotPower));
    speed *= Mix(1, 0.82f, Pressure(state, setup, man));
    if (header) speed *= 0.8f;
    if (reply.forceShot) speed *= 1.2f;

    const Vec2 way = (plan.aim - ball).Flat();
    const float carry = header ? LongestCarry / 3 : LongestCarry;
    const Vec3 end =
        Length(way) > carry ? Raise(ball.Flat() + Limit(way, carry), setup.ballRules.radius) : plan.aim;
    const float distance = std::max(Distance(ball, end), 1.0f);
    plan.seconds = distance / speed;
    Vec3 spin{0, 0, header ? 0 : FullBend * reply.curve};
    if (reply.chip && !header)
        plan.seconds = std::max(plan.seconds, ChipSeconds(distance));
    else if (state.play.setPiece && setup.start == Setup::Start::FreeKick)
        spin += Raise(LeftOf(Unit(way)) * Dip, 0);   // up over the wall and down again
    const Kick kick = SolveKick(ball, end, plan.seconds, spin, setup.ballRules);
    plan.velocity = kick.velocity;
    plan.spin = kick.spin;
    return plan;
}

/// A swipe on the man of the hint.
bool IsHinted(const State& state, const Reply& reply) {
    return reply.meant >= 0 && reply.meant == state.play.question.target;
}

/// The player has picked his mate by a boost, who knows it.
bool IsPicked(const State& state, int man, const Reply& reply) {
    return reply.target >= 0 && man == state.play.answering;
}

/// Where he wants the ball to be, and whether it has to go through the air.
PassView ChooseAim(const State& state, const Setup& setup, int man, const Reply& reply) {
    const Vec2 ball = state.ball.position.Flat();
    const PassSense sense(state, setup, state.TeamOf(man));
    const Question& question = state.play.question;
    if (IsHinted(state, reply))   // he is on his way to where the hint wants the ball
        return sense.Best(ball, (question.ball + question.suggestion).Flat(), reply.meant);
    if (reply.target < 0 && reply.meant >= 0) {   // into his run, or he lets it come to his feet
        const PassView run = sense.To(ball, reply.meant),
                       feet = sense.Best(ball, state.players[reply.meant].position.Flat(), reply.meant);
        return feet.chance > run.chance ? feet : run;
    }
    if (reply.target < 0) return sense.Best(ball, reply.aim.Flat(), -1);
    PassView view = sense.To(ball, reply.target);
    // who does not see the whole run passes a little behind it
    const float sees = 0.8f + 0.2f * setup.Level(man, Property::Vision);
    view.aim = Mix(state.players[reply.target].position.Flat(), view.aim, sees);
    return view;
}

/// Side spin soon dies on the grass, so no flight has to be solved: he starts the ball as far beside the aim
/// as it will curl.
void CurlAlongGround(const Setup& setup, Vec3 from, Plan& plan) {
    Ball ball{.position = from, .velocity = plan.velocity, .spin = plan.spin};
    for (int frame = 0; frame < plan.seconds * FramesPerSecond; ++frame) FlyBall(ball, setup.ballRules);
    const Vec2 gone = (ball.position - from).Flat(), wanted = (plan.aim - from).Flat();
    const float off = AngleOf(Cross(gone, wanted), Dot(gone, wanted));
    plan.velocity = Raise(Turn(plan.velocity.Flat(), off), plan.velocity.z);
}

/// Kicked like the passes of the table, which everybody has judged it by.
void KickByTable(const Setup& setup, Vec3 ball, float curve, Plan& plan) {
    const Vec2 way = (plan.aim - ball).Flat(), direction = Unit(way);
    const PassKick kick = plan.cross    ? setup.passes->Cross(Length(way))
                          : plan.lofted ? setup.passes->Lofted(Length(way))
                                        : setup.passes->Ground(Length(way));
    plan.seconds = kick.seconds;
    plan.velocity =
        Raise(direction * (kick.speed * std::cos(kick.upwards)), kick.speed * std::sin(kick.upwards));
    if (plan.cross) plan.aim.z = PassTable::CrossHeight;
    if (plan.lofted && !plan.cross) plan.spin = Raise(LeftOf(direction) * -PassTable::Backspin, 0);
    if (curve == 0) return;
    plan.spin.z = FullBend * curve * (plan.lofted ? 0.7f : 2);
    if (!plan.lofted) return CurlAlongGround(setup, ball, plan);
    const Kick bent = SolveKick(ball, plan.aim, kick.seconds, plan.spin, setup.ballRules);
    plan.velocity = bent.velocity;
    plan.spin = bent.spin;
}

/// An opponent stands where the ball would roll.
bool IsLineBlocked(const State& state, int man, Vec2 from, Vec2 aim) {
    constexpr float Beside = 1.5f;   // m
    const Vec2 way = aim - from, direction = Unit(way);
    const int rivals = 1 - state.TeamOf(man);
    for (int other = state.First(rivals); other < state.End(rivals); ++other) {
        const Vec2 place = state.players[other].position.Flat() - from;
        const float along = Dot(place, direction);
        if (along > 0 && along < Length(way) && std::fabs(Cross(direction, place)) < Beside) return true;
    }
    return false;
}

/// A lob hangs in the air for so long that opponents from far around get under it.
float ChanceUnder(const State& state, const Setup& setup, int team, Vec2 from, Vec2 aim) {
    constexpr float Sprint = 8;   // m/s
    return Clamp01(PassSense(state, setup, team).Gap(aim) / (Sprint * ChipSeconds(Distance(from, aim))));
}

Plan PlanPass(State& state, const Setup& setup, int man, const Reply& reply) {
    Plan plan;
    const Vec3 ball = state.ball.position;
    const PassView view = ChooseAim(state, setup, man, reply);
    const bool thrown = state.inHands == man, header = IsHeading(state.players[man]);
    const float distance =
        std::min(Distance(ball.Flat(), view.aim), header ? 20 : LongestPass(state, setup, man));
    const bool fromTable = !reply.chip && !thrown && !header && !IsHeader(ball.z);
    const bool blocked = reply.kind != Reply::PassBack && view.lofted;
    plan.cross = fromTable && view.cross;
    const bool picked = IsPicked(state, man, reply);
    plan.chance =
        IsHinted(state, reply) || picked ? Mix(view.chance, 1, 0.55f) : view.chance;   // he comes for it
    plan.lofted = !fromTable || plan.cross || blocked || distance > 34 ||
                  (picked && IsLineBlocked(state, man, ball.Flat(), view.aim));
    if (reply.chip) plan.chance *= ChanceUnder(state, setup, state.TeamOf(man), ball.Flat(), view.aim);

    const auto skill = plan.lofted ? Property::HighPass : Property::ShortPass;
    const float spread = PassSpread(distance, setup.Level(man, skill)) * Disturbance(state, setup, man) *
                         (reply.target >= 0 ? 0.5f : 1.0f);
    const Vec2 aim = ball.Flat() + Unit(view.aim - ball.Flat()) * distance +
                     Vec2{Spread(state.random), Spread(state.random)} * spread;
    plan.aim = Raise(aim, setup.ballRules.radius);
    const bool showsOff = setup.keys.ai_curveball && man != state.play.answering && plan.lofted;
    const float curve = thrown || header ? 0 : showsOff ? (aim.y > ball.y ? -0.6f : 0.6f) : reply.curve;
    if (fromTable) {
        KickByTable(setup, ball, curve, plan);
        return plan;
    }
    const float length = Distance(aim, ball.Flat());
    plan.seconds = reply.chip ? ChipSeconds(length) : 0.3f + length / (thrown ? 16 : 15);
    const Kick kick =
        SolveKick(ball, plan.aim, plan.seconds, {0, 0, 0.7f * FullBend * curve}, setup.ballRules);
    plan.velocity = kick.velocity;
    plan.spin = kick.spin;
    return plan;
}

/// Whoever passes where opponents wait for the ball loses it, the more surely the better they read him.
/// Settled at the kick, by one draw, so that the reader can set off with the ball.
int ReaderOf(State& state, const Setup& setup, int man, const Plan& plan) {
    const Vec2 from = state.ball.position.Flat(), aim = plan.aim.Flat();
    const float way = Distance(from, aim);
    const int reader =
        PassSense(state, setup, state.TeamOf(man))
            .Interceptor(from, aim, plan.lofted ? setup.passes->Lofted(way) : setup.passes->Ground(way));
    if (reader < 0) return -1;
    const float reads =
        Edge(setup.Level(reader, Property::DefensivePositioning), setup.Level(man, Property::Vision));
    const float risk = 1 - plan.chance;
    return Chance(state.random) < 1.5f * risk * risk * Mix(0.85f, 1, reads) ? reader : -1;
}

void TellKick(State& state, bool header, const Plan& plan) {
    state.play.Tell(header        ? Op::SoundHeader
                    : plan.shot   ? Op::SoundShot
                    : plan.lofted ? Op::SoundHighPass
                                  : Op::SoundGroundPass);
}

/// Headers go no more than 60 degrees beside where he looks.
void LimitHeader(const Player& player, Vec3& velocity) {
    const Vec2 ahead = FacingDirection(player.facing), way = velocity.Flat();
    const float angle = std::atan2(Cross(ahead, way), Dot(ahead, way));
    const float most = Radians(60);
    if (std::fabs(angle) > most)
        velocity = Raise(Turn(way, std::clamp(angle, -most, most) - angle), velocity.z);
}

}   // namespace

int MateUnder(const State& state, const Reply& reply, int man) {
    constexpr float AtBall = 0.5f;   // m
    const float climb = std::max(reply.toCamera.z, 0.05f);
    float least = 0.6f;
    int meant = -1;
    for (int mate = state.First(0); mate < state.End(0); ++mate) {
        if (mate == man || Distance(state.players[mate].position.Flat(), state.ball.position.Flat()) < AtBall)
            continue;
        for (float height = 0; height <= 1.8f; height += 0.3f) {
            const Vec3 point = reply.aim + reply.toCamera * (height / climb);
            const float off = Distance(point.Flat(), state.players[mate].position.Flat());
            if (off < least) least = off, meant = mate;
        }
    }
    return meant;
}

void TouchBall(State& state, const Setup&, int man, Vec3 velocity, Vec3 spin) {
    Play& play = state.play;
    state.ball.velocity = velocity;
    state.ball.spin = spin;
    if (state.inHands == man) state.inHands = -1;
    state.players[man].touchFrame = state.frame;
    play.touchFrame = state.frame;
    if (play.firstKick == 0) play.firstKick = state.frame;
    ForgetPath(state);
}

void Strike(State& state, const Setup& setup, int man, const Reply& reply) {
    Play& play = state.play;
    if (reply.feint && state.TeamOf(man) == 0) {   // a new question follows
        play.answering = -1;
        return DribblePast(state, setup, man, Unit(reply.aim.Flat() - state.ball.position.Flat()),
                           play.question.toBeat);
    }
    const bool header = IsHeading(state.players[man]);
    const bool thrown = state.inHands == man;
    const bool shot = !thrown && (reply.kind == Reply::Shot || reply.forceShot);
    Plan plan = shot ? PlanShot(state, setup, man, reply) : PlanPass(state, setup, man, reply);
    if (header && setup.keys.heading_ball_direction_limit) LimitHeader(state.players[man], plan.velocity);
    play.shotOnTarget =
        shot && std::fabs(plan.aim.y) < setup.keys.goalHalfWidth && plan.aim.z < setup.keys.goalHeight;

    if (play.owner != man) play.assist = static_cast<int8_t>(PasserTo(state, man));   // first time
    play.flight = {};
    play.flight.open = true;
    play.flight.cross = plan.cross;
    play.flight.arrives = state.frame + static_cast<int>(plan.seconds * FramesPerSecond);
    play.flight.shot = shot;
    play.flight.lofted = plan.lofted;
    play.flight.header = header;
    play.flight.answered = man == play.answering;
    play.flight.chosen = reply.target >= 0 && play.flight.answered;
    play.flight.from = static_cast<int8_t>(man);
    play.flight.to = static_cast<int8_t>(shot ? -1 : reply.target);
    play.flight.frame = state.frame;
    play.flight.start = state.ball.position;
    play.flight.aim = plan.aim;
    play.flight.offside = OffsideMates(state, setup, man);
    play.flight.offsideLine = play.teams[state.TeamOf(man)].offsideLine;
    if (play.flight.answered && !shot && !plan.cross && !setup.training)
        play.flight.reader = static_cast<int8_t>(ReaderOf(state, setup, man, plan));
    // the player judges by the frozen picture: who was onside there stays so
    if (play.flight.answered) play.flight.offside &= play.question.offside;
    if (play.setPiece)
        JumpInWall(state, plan.velocity);
    else if (shot)
        WrongFootBlockers(state, setup);
    play.owner = -1;
    play.setPiece = false;
    if (man == play.answering) play.answering = -1;
    state.players[man].intent.stance = Stance::Free;
    TouchBall(state, setup, man, plan.velocity, plan.spin);
    state.players[man].mind.triesAgain = state.frame + 35;
    state.players[man].mind.beats = -1;
    state.players[man].mind.job = Job::Place;
    if (reply.forceShot)
        for (int other = state.First(1); other < state.End(1); ++other)
            if (Distance(state.players[other].position, state.players[man].position) < 2)
                state.players[other].ballPassesUntil = state.frame + 20;
    TellKick(state, header, plan);
    const int own = state.TeamOf(man);
    for (int team : {own, 1 - own}) PlanTeam(state, setup, team);   // the others react to the receiver
    if (play.flight.to < 0 && !shot)
        play.flight.to =
            reply.meant >= 0 ? static_cast<int8_t>(reply.meant) : play.teams[state.TeamOf(man)].chaser;
}

int ManToBeat(const State& state, const Setup& setup, int man, Vec2 heading) {
    constexpr float Near = 6;   // m
    const int rivals = 1 - state.TeamOf(man);
    int chosen = -1;
    float least = 1e6f;
    for (int other = state.First(rivals); other < state.End(rivals); ++other) {
        const Vec2 way = (state.players[other].position - state.players[man].position).Flat();
        const float cost = Length(way) * (1.5f - Dot(Unit(way), heading));
        if (!setup.IsKeeper(other) && Length(way) < Near && cost < least) least = cost, chosen = other;
    }
    return chosen;
}

void DribblePast(State& state, const Setup& setup, int man, Vec2 heading, int rival) {
    Mind& mind = state.players[man].mind;
    mind.beats = static_cast<int8_t>(rival);
    mind.goesUntil = state.frame + LongestFeint;
    state.play.asked = false;
    state.play.ownedSince = state.frame;
    if (mind.beats < 0) return PushAhead(state, setup, man, heading, TopSpeed(state, setup, man));
    const int rivals = 1 - state.TeamOf(man);
    for (int other = state.First(rivals); other < state.End(rivals); ++other) {
        Player& rival = state.players[other];
        if (!setup.IsKeeper(other) && Distance(rival.position, state.players[man].position) < OnlookersWithin)
            rival.mind.restsUntil = state.frame + OnlookersRest;
    }
    Player& beaten = state.players[mind.beats];
    beaten.mind.restsUntil = beaten.ballPassesUntil = state.frame + BeatenFor;
    beaten.intent.action = Action::Stumble;
    beaten.intent.contactFrame = state.frame + 1;
    state.play.Tell(Op::DribblePast, {man, mind.beats});
    SprintPast(state, setup, man, heading, 0.8f);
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
        view.worth *= 1 + 0.3f * (1 - setup.Level(man, Property::Vision)) * Spread(state.random);
        if (view.worth > best.worth) best = view, reply.target = mate;
    }
    reply.aim = Raise(best.aim, 0);
    const float distance = Distance(ball, GoalOf(setup, team));
    if (distance < 25 && GoalChance(setup, team, ball) > best.worth && sense.MenBeforeGoal(ball) < 2) {
        reply.kind = Reply::Shot;
        reply.target = -1;
        const float corner = setup.keys.goalHalfWidth - 0.8f;
        reply.aim = {GoalOf(setup, team).x, ball.y > 0 ? -corner : corner, 1};
        if (setup.keys.ai_curveball) reply.curve = ball.y > 0 ? 0.6f : -0.6f;
    }
    return reply;
}

void DecideAlone(State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    const Touch::Kind touch = state.players[man].mind.touch.kind;
    if (play.setPiece ? state.frame < 60 : state.frame < play.ownedSince + 25) return;
    if (touch == Touch::Kick || touch == Touch::Clear || play.ballOut) return;
    const bool hasCaught = state.inHands == man && !play.setPiece;   // his box has to clear first
    if (hasCaught && (play.endFrame || state.frame < play.ownedSince + KeeperHolds)) return;
    const int team = state.TeamOf(man);
    const bool walks =
        team == 1 && play.answers == 0 && !play.setPiece;   // until team 0 takes the ball off him
    const bool isStalked = play.burst >= 0 && team == 1;    // the hero is on him before he has looked up
    if (walks || isStalked) return;
    const PassSense sense(state, setup, team);
    const Vec2 place = state.players[man].position.Flat();
    const float gap = sense.Gap(place);
    const Reply reply = OwnChoice(state, setup, man);
    if (reply.kind == Reply::Shot || play.setPiece) return PrepareKick(state, setup, man, reply);
    const float chance = reply.target >= 0 ? sense.To(place, reply.target).chance : 0;
    const bool waited = state.frame > play.ownedSince + 120;
    if (chance > (waited ? 0.5f : 0.75f) && (gap < 4 || waited)) return PrepareKick(state, setup, man, reply);
    if (gap > 2 || Distance(place, GoalOf(setup, 1 - team)) > 35) return;
    Reply clearance;   // nobody free, and the own goal is near
    clearance.aim = Raise(place + Vec2{35 * Side(team), place.y < 0 ? -12.0f : 12.0f}, 0);
    PrepareKick(state, setup, man, clearance);
}

}   // namespace football
