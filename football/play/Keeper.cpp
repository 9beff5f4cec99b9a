#include "football/play/Keeper.h"

#include "football/play/Sense.h"
#include "football/play/SetPiece.h"
#include "football/play/ball/OnBall.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr float ChestHeight = 1.15f, HeadHeight = 1.9f;
constexpr float SidestepSpeed = 1.4f;
constexpr float ArmsLength = 0.35f;
constexpr float BodyReach = 0.65f;   // m beside his middle: the ball comes at him
constexpr float HandsReach = 0.2f;   // m that they may be beside it
constexpr float HandsMend = 0.25f;   // m of a misjudged ball that his hands still make up for
constexpr float TooShort = 1.1f;     // m before the ball a beaten man reaches for
constexpr int LastLook = 75;         // frames before the line: he makes up his mind
constexpr int ShortestDive = 20;     // frames from standing to hands at a ball beside him
constexpr int CalmCatch = 38;        // ... and at one that he has time to wait for
constexpr float ScrambleSpeed = 4.5f;

/// How he gets to a loose ball: at a share of his top speed, and with his hands over the last metres.
struct Grab {
    float pace, reach, highest;
};
constexpr Grab OnHisFeet{.pace = 0.6f, .reach = 1, .highest = 2.5f};
constexpr Grab InADive{.pace = 0.85f, .reach = 2, .highest = ChestHeight};

/// Distance that his hands have to go. Over his head he only lifts them; beside him a high ball takes a leap.
float WayToBall(Vec2 keeper, Vec3 ball, float sidestep) {
    const float across = std::max(0.0f, Distance(keeper, ball.Flat()) - sidestep);
    const float up = ball.z - ChestHeight;
    const float leaps = up > 0 ? Clamp01((across - ArmsLength) / 0.8f) : 0;
    return std::hypot(across, Mix(0.8f, 2, leaps) * up);
}

float DiveSpeed(const Setup& setup, int keeper) {
    return 6.9f + 2.2f * setup.Level(keeper, Property::Agility);
}

float DiveTime(float way, float speed) {
    return 0.09f + 0.12f * std::min(1.0f, way / 0.6f) + std::max(0.0f, way - 0.6f) / speed;
}

/// The point of the ball's way where he has most time to spare.
struct Intercept {
    int frame = 0;
    Vec3 ball;
    float way = 0;
    float spare = -10;   // s
};

Intercept FindIntercept(State& state, const Setup& setup, int keeper, Vec2 place, int start) {
    const float speed = DiveSpeed(setup, keeper);
    Intercept best;
    for (int frame = state.play.save.goalFrame; frame > state.frame; frame -= 2) {
        const Vec3 ball = BallAt(state, setup, frame);
        if (Distance(ball.Flat(), place) > 6) break;
        if (std::fabs(ball.x) > setup.keys.pitchHalfW - 0.1f) continue;   // too late
        // seen along the ball's way he catches an arm's length before him, and dives sideways at most
        const Vec2 flight = Unit((ball - BallAt(state, setup, frame - 1)).Flat()), off = ball.Flat() - place;
        const float behind = Dot(flight, off);
        const bool straight = std::fabs(Cross(flight, off)) < 0.9f;
        if (straight ? behind > -ArmsLength : best.frame && behind > 0) continue;
        const float way = WayToBall(place, ball, 0);
        const float spare = (frame - start) * FrameTime - DiveTime(way, speed);
        if (spare > best.spare) best = {frame, ball, way, spare};
    }
    return best;
}

/// Spare time goes into steps to the side: he dives as late as he can. Returns the seconds of the dive.
float DelayDive(const Setup& setup, int keeper, Vec2 place, const Intercept& intercept, float available) {
    const float speed = DiveSpeed(setup, keeper);
    if (intercept.spare <= 0) return DiveTime(intercept.way, speed);
    float least = 0, most = available;
    for (int halving = 0; halving < 6; ++halving) {
        const float steps = (least + most) / 2;
        const float way = WayToBall(place, intercept.ball, SidestepSpeed * steps);
        (steps + DiveTime(way, speed) <= available ? least : most) = steps;
    }
    return available - least;
}

/// Share of his usual errors that is left when he has seen the ball coming for so many seconds.
float Surprise(float seconds) {
    return Mix(1, 0.15f, Clamp01((seconds - 0.9f) / 1.35f));
}

/// How far beside him no ball gets past that he has seen coming for so long. What a stiff one has seen helps
/// him little, but none goes in at his very arms.
float Covers(const Setup& setup, int keeper, float seconds) {
    constexpr float AtHisArms = 0.8f, Nimble = 0.5f;   // m; so agile, he makes full use of his time
    const float best = Mix(0.9f, 1.7f, Clamp01((seconds - 0.1f) / 0.65f));
    return Mix(AtHisArms, best, Clamp01(setup.Level(keeper, Property::Agility) / Nimble));
}

/// His hands are at it. What he has to reach for turns weak wrists, and flies on into the goal.
Save::Outcome TouchShot(State& state, const Setup& setup, int keeper, float seconds) {
    const Save& save = state.play.save;
    const Vec3 step = BallAt(state, setup, save.frame) - BallAt(state, setup, save.frame - 1);
    const float speed = Length(step) / FrameTime, seen = (save.frame - save.since) * FrameTime;
    const float control = setup.Level(keeper, Property::BallControl);
    const float weak = std::max(0.0f, 0.85f - 1.1f * control) * speed / 20;
    if (!save.standing && Chance(state.random) < weak * Surprise(seen)) return Save::Turned;
    const float fast = speed - 7;
    const float held = save.standing ? std::max(0.2f, 1.15f - 0.075f * fast + 0.8f * Clamp01(seen - 0.6f))
                                     : 0.65f - 0.055f * fast - 0.8f * (seconds - 0.2f);
    const float firm = Mix(0.2f, 1, Clamp01(control / 0.5f));   // weak hands stop it, and spill it
    return Chance(state.random) < firm * held + 0.5f * control ? Save::Held : Save::Parried;
}

/// Bend still to come, between now and the line: how far the way leaves the straight one, twice.
float CurveToCome(State& state, const Setup& setup, int goalFrame) {
    const Vec2 now = state.ball.position.Flat(), end = BallAt(state, setup, goalFrame).Flat();
    const Vec2 middle = BallAt(state, setup, (state.frame + goalFrame) / 2).Flat();
    return 2 * std::fabs(Cross(Unit(end - now), middle - now));
}

/// A frame in which a shot is about to hit the goal's frame, or to fly past just beside it; else 0.
int MissFrame(State& state, const Setup& setup, int defenders) {
    const Flight& flight = state.play.flight;
    if (!flight.open || !flight.shot || state.ball.velocity.x * -Side(defenders) < 5) return 0;
    const int frame = FrameAtGoal(state, setup, defenders, {.before = 0.35f, .beside = 0.7f, .over = 0.3f});
    return frame < state.frame + 150 ? frame : 0;
}

void NoticeShot(State& state, const Setup& setup, int keeper, int goalFrame, bool misses) {
    const float reaction = setup.Level(keeper, Property::Reaction);
    const bool isSet = state.play.flight.frame <= state.play.firstKick;   // he has been waiting for this kick
    const float delay =
        std::max(-0.05f, (isSet ? 0.33f : 0.36f) - 0.30f * reaction + 0.15f * Spread(state.random));
    state.play.save = {.outcome = Save::Watched,
                       .keeper = static_cast<int8_t>(keeper),
                       .since = state.frame,
                       .goalFrame = goalFrame,
                       .start = state.frame + static_cast<int>(delay * FramesPerSecond),
                       .misses = misses};
}

/// While there is time he gets back to his line and behind the ball. Of a bend he sees only a part coming.
void GetBehindBall(State& state, const Setup& setup, int keeper) {
    const Save& save = state.play.save;
    Player& player = state.players[keeper];
    if (state.frame < save.start) return;
    const Vec3 ball = state.ball.position, there = BallAt(state, setup, save.goalFrame);
    const float side = Side(state.TeamOf(keeper)), post = setup.keys.goalHalfWidth - 0.9f;
    const float straight = ball.y + state.ball.velocity.y * std::fabs(there.x - ball.x) /
                                        std::max(std::fabs(state.ball.velocity.x), 1.0f);
    player.intent.point = {(0.5f - setup.keys.pitchHalfW) * side,
                           std::clamp(Mix(there.y, straight, 0.2f), -post, post), 0};
    player.intent.speed = ScrambleSpeed;
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle((ball - player.position).Flat());
}

/// How far beside the ball his hands would be, for all that he misjudges.
float Misjudges(State& state, const Setup& setup, int keeper, const Intercept& intercept, float seconds) {
    const Save& save = state.play.save;
    const float seen = Surprise((intercept.frame - save.since) * FrameTime);
    const float wrong = (1.1f - 0.3f * setup.Level(keeper, Property::Reaction)) * seconds * seen;
    const float across =
        Spread(state.random) * wrong + 0.4f * seen * CurveToCome(state, setup, save.goalFrame);
    const float up = Spread(state.random) * wrong * 0.6f;
    const float late = std::max(0.0f, -intercept.spare);
    const float speedUp = std::max(1.0f, setup.keys.gk_save_speedup_max_rate);
    return std::max(0.0f, std::hypot(across, up) - HandsMend) +
           std::max(0.0f, late - seconds * (1 - 1 / speedUp)) * DiveSpeed(setup, keeper);
}

/// Whom a shot beats must look it: he dives for it, and no ball goes in past his very hands. He stays short
/// of a far one, and goes no farther than a man can in his time. For a near one he throws himself aside all
/// the same, but too late, and under or over it.
void FallShort(const State& state, const Setup& setup, int keeper, Save& save, Vec2 place) {
    constexpr float Aside = 0.6f, Knee = 0.6f;   // m
    constexpr float TooLate = 16;                // frames for each metre that he comes too near
    const Vec2 way = save.hands.Flat() - place;
    const float reach = std::max(Length(way) - TooShort, Aside);
    const float tooNear = reach + TooShort - Length(way);
    const int late = static_cast<int>(TooLate * tooNear);
    const float away = save.hands.z < Knee ? tooNear : -tooNear;
    const Vec3 wanted = Raise(place + Unit(way) * reach, save.hands.z + away);
    const int dive = std::max(state.frame, save.dive);
    const float farthest = Mix(1.6f, 2.5f, Clamp01((save.frame - dive) * FrameTime / 0.4f));
    const float far = WayToBall(place, wanted, 0), covers = std::min(far, farthest);
    const float seconds = DiveTime(covers, DiveSpeed(setup, keeper));
    save.standing = false;
    save.start = save.dive = dive + late;
    save.frame = std::max(save.frame + late, save.dive + static_cast<int>(seconds * FramesPerSecond));
    save.hands = Mix(Raise(place, ChestHeight), wanted, covers / far);
}

/// His one decision about this touch of the ball.
void JudgeShot(State& state, const Setup& setup, int keeper) {
    Player& player = state.players[keeper];
    Save& save = state.play.save;
    const Vec2 place = player.position.Flat() + player.velocity.Flat() * 0.1f;
    const int start = save.since == state.frame ? save.start : std::max(save.start, state.frame);
    const Intercept intercept = FindIntercept(state, setup, keeper, place, start);
    if (!intercept.frame) {
        save = {};
        return;
    }

    const float available = (intercept.frame - start) * FrameTime;
    const float seconds = DelayDive(setup, keeper, place, intercept, available);
    const float flight = (intercept.frame - save.since) * FrameTime;
    const Vec2 way = Unit((intercept.ball - BallAt(state, setup, intercept.frame - 1)).Flat());
    const float aside = std::fabs(Cross(way, place - intercept.ball.Flat()));
    if (save.misses && aside < BodyReach) {   // it only takes a look
        save = {};
        return;
    }

    save.start = start;
    save.frame = intercept.frame;
    save.hands = intercept.ball;
    save.dive = intercept.frame - static_cast<int>(seconds * FramesPerSecond);
    save.standing =
        (aside < BodyReach && intercept.ball.z < HeadHeight) || aside < ArmsLength ||
        WayToBall(place, intercept.ball, SidestepSpeed * std::max(0.0f, available - seconds)) < 0.7f;
    if (flight > 1.2f &&
        Distance(place, intercept.ball.Flat()) < 1.1f) {   // he is there: it only takes a jump
        save.standing = true;
        save.dive = std::min(save.dive, intercept.frame - CalmCatch);
    }
    const bool reaches = !save.misses && (aside < Covers(setup, keeper, flight) ||
                                          Misjudges(state, setup, keeper, intercept, seconds) < HandsReach);
    save.outcome = reaches ? TouchShot(state, setup, keeper, seconds) : Save::Beaten;
    // no hand is quicker than that: where he has had no time to think, he has guessed
    save.dive = std::min(save.dive, save.frame - ShortestDive);
    save.start = std::min(save.start, save.dive);
    if (reaches) return;
    FallShort(state, setup, keeper, save, place);
    player.intent.speed = 0;   // from there he dives
    player.ballPassesUntil = intercept.frame + (save.misses ? 5 : 30);
}

/// His hands will be there in that frame. `inVain`: the ball won't.
void ReachOut(const State& state, Player& keeper, Action action, int frame, Vec3 hands, bool inVain) {
    Intent& intent = keeper.intent;
    intent.action = action;
    intent.contactFrame = frame;
    intent.contact = hands;
    intent.inVain = inVain;
    intent.aim = Raise(Unit((state.ball.position - keeper.position).Flat()), 0);
    keeper.mind.touch = {.kind = Touch::Save, .wins = !inVain};
}

void CarryOutSave(State& state, int keeper) {
    const Save& save = state.play.save;
    Player& player = state.players[keeper];
    if (state.frame < save.start) return;
    if (state.frame < save.dive) {   // steps to the side
        player.intent.point = Raise(save.hands.Flat(), 0);
        player.intent.point.x = player.position.x;
        player.intent.speed = SidestepSpeed;
        player.intent.faces = true;
        return;
    }
    const bool isBeaten = save.outcome == Save::Beaten;
    const float away = Distance(player.position.Flat(), save.hands.Flat());
    const bool jumps = save.hands.z > HeadHeight && away < 1 && !isBeaten;          // and lands on his feet
    const bool isLate = save.frame < state.frame + ShortestDive / 2 && !isBeaten;   // he was busy until now
    const Action onFeet = save.outcome == Save::Held ? Action::Catch : Action::Parry;
    ReachOut(state, player, save.standing || jumps || isLate ? onFeet : Action::Dive,
             std::max(save.frame, state.frame + 1), save.hands, isBeaten);
}

/// The first frame in which he has his hands at a loose ball.
Meeting FindGrab(State& state, const Setup& setup, int keeper, const Grab& how) {
    Runner runner = RunnerOf(state, setup, keeper);
    runner.top *= how.pace;
    runner.acceleration *= how.pace;
    runner.reaction = std::max(0.0f, runner.reaction - (state.frame - state.play.path.since) * FrameTime);
    const float grabs = DiveTime(how.reach, DiveSpeed(setup, keeper));
    for (int frame = state.frame + ShortestDive; frame < state.frame + 200; frame += 2) {
        const Vec3 ball = BallAt(state, setup, frame);
        const Reach runs = ReachIn(runner, std::max(0.0f, (frame - state.frame) * FrameTime - grabs));
        const Vec2 place = runs.centre + Limit(ball.Flat() - runs.centre, runs.radius);
        if (ball.z < how.highest && WayToBall(place, ball, 0) < how.reach) return {frame, ball};
    }
    return {};
}

/// A loose ball near his goal is his if he gets there before any attacker: on his feet well before, else he
/// throws himself on it, unless it is a pass.
Meeting FindLooseBall(State& state, const Setup& setup, int keeper) {
    const Keys& keys = setup.keys;
    const int chaser = state.play.teams[1 - state.TeamOf(keeper)].chaser;
    const Meeting rival =
        chaser < 0 ? Meeting{} : MeetBall(state, setup, chaser, state.frame + 4, {0.5f, true});
    const auto isHis = [&](const Meeting& meeting, int ahead) {
        return meeting.frame && std::fabs(meeting.ball.x) < keys.pitchHalfW &&
               std::fabs(meeting.ball.x) > keys.pitchHalfW - keys.penaltyAreaH &&
               std::fabs(meeting.ball.y) < keys.penaltyAreaHalfW &&
               (!rival.frame || meeting.frame + ahead <= rival.frame);
    };
    Mind& mind = state.players[keeper].mind;
    const Meeting calm = FindGrab(state, setup, keeper, OnHisFeet);
    mind.hurries = !isHis(calm, 25);
    if (!mind.hurries) return calm;
    const Flight& flight = state.play.flight;
    if (flight.open && !flight.shot) return {};
    const Meeting dive = FindGrab(state, setup, keeper, InADive);
    return isHis(dive, 5) ? dive : Meeting{};
}

/// He goes after a loose ball that is his. False: it isn't.
bool ClaimBall(State& state, const Setup& setup, int keeper) {
    const Play& play = state.play;
    if (play.owner >= 0 || state.inHands >= 0 || play.setPiece) return false;
    if (play.flight.open && play.flight.shot && Length(state.ball.velocity) > 12) return false;
    const Vec2 goal = GoalOf(setup, 1 - state.TeamOf(keeper));
    if (Distance(state.ball.position.Flat(), goal) > 45) return false;
    Player& player = state.players[keeper];
    Mind& mind = player.mind;
    const bool looksAgain = mind.meetFrame <= state.frame && state.frame % 10 == 0 &&
                            Distance(state.ball.position, player.position) < 8;
    if (mind.meetPath != play.path.number || looksAgain) {
        mind.meetPath = play.path.number;
        mind.meetFrame = FindLooseBall(state, setup, keeper).frame;
    }
    if (mind.meetFrame <= state.frame) return false;
    const Vec3 ball = BallAt(state, setup, mind.meetFrame);
    player.intent.point = ball;
    player.intent.speed = TopSpeed(state, setup, keeper);
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle((state.ball.position - player.position).Flat());
    const float away = Distance(player.position.Flat(), ball.Flat());
    const bool dives = mind.hurries && away > BodyReach;
    if (dives && away > InADive.reach + 1) return true;   // somebody has held him up
    const float way = std::min(WayToBall(player.position.Flat(), ball, 0), InADive.reach);
    const int takes = static_cast<int>(DiveTime(way, DiveSpeed(setup, keeper)) * FramesPerSecond);
    if (mind.meetFrame > state.frame + (dives ? std::max(ShortestDive, takes) : CalmCatch)) return true;
    state.play.save = {.outcome = Save::Held, .keeper = static_cast<int8_t>(keeper)};
    ReachOut(state, player, dives ? Action::Dive : Action::Catch, mind.meetFrame, ball, false);
    return true;
}

/// He stands up, or has dropped a ball that he may grab again before his arms are down.
bool MayAct(const State& state, const Player& keeper) {
    constexpr int Recovers = 6;   // frames
    const Intent& intent = keeper.intent;
    return intent.action == Action::None || intent.action == Action::KeeperSets ||
           (intent.action == Action::Parry && keeper.position.z <= 0 &&
            state.frame > intent.contactFrame + Recovers);
}

/// After each touch: does the ball come at his goal?
void LookAtBall(State& state, const Setup& setup, int keeper) {
    Play& play = state.play;
    int& judgedPath = state.players[keeper].mind.judgedPath;
    if (judgedPath == play.path.number) return;
    judgedPath = play.path.number;
    if (play.save.keeper == keeper) play.save = {};
    if (play.owner >= 0 || state.inHands >= 0) return;
    const int team = state.TeamOf(keeper);
    if (const int goalFrame = GoalFrame(state, setup, team))
        NoticeShot(state, setup, keeper, goalFrame, false);
    else if (const int missFrame = MissFrame(state, setup, team))
        NoticeShot(state, setup, keeper, missFrame, true);
}

/// Between ball and goal. Towards one that he has dropped he comes out.
void KeepPlace(State& state, const Setup& setup, int keeper) {
    Player& player = state.players[keeper];
    const Vec2 ball = state.ball.position.Flat();
    Vec2 place = KeeperPlace(state, setup, keeper);
    if (state.play.lastToucher == keeper && state.play.owner < 0) place += Limit((ball - place) * 0.6f, 4);
    const float way = Distance(place, player.position.Flat());
    player.intent.point = Raise(place, 0);
    player.intent.speed = way < 0.1f ? 0 : std::clamp(way * 2.5f, 0.6f, 6.0f);
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle(ball - player.position.Flat());
}

}   // namespace

Vec2 KeeperPlace(const State& state, const Setup& setup, int keeper) {
    const int team = state.TeamOf(keeper);
    const Vec2 goal = GoalOf(setup, 1 - team), ball = state.ball.position.Flat();
    const float far = Distance(goal, ball);
    const float inwards = Side(team);
    // level with the near post when the ball comes from the side
    float out = 0.8f + 3.5f * Smooth((far - 32) / 25);
    if (setup.keys.ai_gkmove_new && far < 25) out += 0.6f;
    Vec2 place = goal + Unit(ball - goal, {inwards, 0}) * out;
    place.y += std::clamp((ball.y - goal.y) * 0.02f, -0.5f, 0.5f);
    place.x = inwards > 0 ? std::max(place.x, goal.x + 0.3f) : std::min(place.x, goal.x - 0.3f);
    return place;
}

void ThinkKeeper(State& state, const Setup& setup, int keeper) {
    Player& player = state.players[keeper];
    const Play& play = state.play;
    if (player.mind.restsUntil > state.frame || !MayAct(state, player)) return;
    player.mind.job = Job::Keep;
    if (play.setPiece && setup.start == Setup::Start::Penalty && state.TeamOf(keeper) != setup.startTeam) {
        const int kick = play.owner >= 0 ? state.players[play.owner].intent.contactFrame : 0;
        return FaceRunUp(state, setup, keeper, kick);
    }
    LookAtBall(state, setup, keeper);
    if (play.save.keeper == keeper && play.save.outcome == Save::Watched) {
        if (ClaimBall(state, setup, keeper)) return;
        if (play.save.goalFrame > state.frame + LastLook) return GetBehindBall(state, setup, keeper);
        JudgeShot(state, setup, keeper);
    }
    if (play.save.keeper == keeper && play.save.outcome != Save::None) return CarryOutSave(state, keeper);
    if (state.inHands == keeper)
        player.intent.speed = 0;
    else if (!ClaimBall(state, setup, keeper))
        KeepPlace(state, setup, keeper);
}

/// Whoever would carry the ball over his line in his arms pushes it away.
static bool FallsIntoGoal(const State& state, const Setup& setup, const Player& keeper) {
    constexpr float Stops = 0.2f, WholeBall = 0.17f;   // s, m
    const float held = std::fabs(state.ball.position.x + Stops * keeper.velocity.x);
    return held > setup.keys.pitchHalfW + WholeBall;
}

void FinishSave(State& state, const Setup& setup, int keeper) {
    Play& play = state.play;
    const Save save = play.save;
    play.save = {};
    if (save.outcome < Save::Held) return;
    Player& player = state.players[keeper];
    const Vec3 before = state.ball.velocity;
    const float speed = Length(before);
    const float side = Side(state.TeamOf(keeper));
    player.mind.judgedPath = play.path.number + 1;   // the new path is his own doing
    if (save.outcome == Save::Held && !FallsIntoGoal(state, setup, player)) {
        TakeOver(state, setup, keeper);
        TouchBall(state, setup, keeper, {}, {});
        state.inHands = static_cast<int8_t>(keeper);
        return;
    }
    const float outwards = state.ball.position.y - player.position.y > 0 ? 1 : -1;
    if (save.outcome == Save::Turned) {
        const float turn = -side * outwards * Mix(0.5f, 0.8f, Chance(state.random));
        const Vec2 onwards = Turn(before.Flat(), turn) * 0.65f;
        return TouchBall(state, setup, keeper, Raise(onwards, before.z + 0.12f * speed), {});
    }
    const bool punches = save.standing;   // well aside; off the hands of a diving man it drops
    float angle = Mix(punches ? 0.8f : 0.2f, 1.35f, Chance(state.random));
    if (setup.keys.enable_new_deflect_direction) angle = Mix(0.9f, 1.5f, Chance(state.random));
    const Vec2 away{side * std::cos(angle), outwards * std::sin(angle)};
    const float share =
        punches ? Mix(0.55f, 0.75f, Chance(state.random)) : Mix(0.15f, 0.33f, Chance(state.random));
    const float left = speed * share;
    TouchBall(state, setup, keeper, Raise(away * left, (punches ? 0.3f : 0.15f) * left), {});
}

}   // namespace football
