/*
 * Decides where the men without the ball go, by writing a target point, a speed and a facing into
 * each man's intent; no body is moved here. ThinkOffBall sends a man whose side has the ball to
 * Attack, and the others to StepUp, Hunt, Mark or Cover, going by his job. A run outlives the call
 * that began it: FindRun stores job, target and starting frame in the mind, and KeepRunning reads
 * them on later calls until the run is over. MakeRoom, RunRound and StayOnside change an intent
 * that is already there, so they have to come after the step that chose it.
 */
#include "football/play/Sense.h"
#include "football/play/Team.h"

namespace football {
namespace {

// SupportPlay keeps half a metre more than this. StayOnside drops it for a runner who has been
// promised the pass.
constexpr float OnsideRoom = 0.25f;          // m behind the line
// Gives the speed from which a man can still stop within a distance, as the root of 2 * braking *
// distance: with 1 m left that is about 2.6 m/s.
constexpr float ComfortableBraking = 3.5f;   // m/s²
// For one team at a time; Attack allows one more with ai_attacking_run. It limits new runs and
// doesn't end those under way.
constexpr int MostRunners = 3;

// Clears faces and sets arrives, so a caller who wants it otherwise has to write those fields
// after this call, not before.
void RunTo(Player& player, Vec2 place, float speed) {
    player.intent.point = Raise(place, 0);
    player.intent.speed = speed;
    player.intent.arrives = true;
    player.intent.faces = false;
}

/// Goes there as fast as it matters and watches the ball when he is nearly there.
void TakePlace(State& state, const Setup& setup, int man, Vec2 place, float urgency) {
    Player& player = state.players[man];
    const Keys& keys = setup.keys;
    // Homes and shifted places may lie outside the pitch; they are pulled to 1 m inside the lines
    // before the way is measured.
    place.x = std::clamp(place.x, 1 - keys.pitchHalfW, keys.pitchHalfW - 1);
    place.y = std::clamp(place.y, 1 - keys.pitchHalfH, keys.pitchHalfH - 1);
    const float way = Distance(place, player.position.Flat());
    const float toBall = Distance(state.ball.position.Flat(), player.position.Flat());
    // The speed falls with the way that is left: at urgency 0.9, 4 m give 3.6 m/s and 1 m gives
    // the floor of 1.3 m/s.
    float speed = std::clamp(way * urgency, 1.3f, TopSpeed(state, setup, man) * 0.9f);
    if (keys.enable_player_strolls && toBall > 35) speed = std::min(speed, 2.2f);
    // Without this dead zone the floor above would keep him trotting to and fro about his place.
    if (way < 0.6f) speed = 0;
    RunTo(player, place, speed);
    if (speed < 2.5f) {
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
    }
}

/// Away from mates nearer than 8 m, so that nobody stands in another's place.
Vec2 Room(const State& state, int man, Vec2 place) {
    // The push is measured from the wanted place, not from where he stands now. A mate 4 m from it
    // pushes by 1.4 m; the pushes add up, and the limit keeps a crowd from sending him farther
    // than 4 m.
    const int team = state.TeamOf(man);
    Vec2 push;
    for (int mate = state.First(team); mate < state.End(team); ++mate) {
        if (mate == man) continue;
        const Vec2 way = place - state.players[mate].position.Flat();
        const float distance = Length(way);
        if (distance < 8) push += Unit(way, {0, 1}) * ((8 - distance) * 0.35f);
    }
    return Limit(push, 4);
}

// Attack asks this before it lets a man start a run, so the man himself is not among those counted
// there.
int Runners(const State& state, int team) {
    int runners = 0;
    for (int man = state.First(team); man < state.End(team); ++man)
        if (state.players[man].mind.job == Job::Run) ++runners;
    return runners;
}

/// The ball from which passes would be played now.
Vec2 PassingPlace(const State& state) {
    // While a pass is under way and nobody has the ball, the aim of the pass counts, so that mates
    // already move for the receiver's next pass. A shot is left out, as nobody will pass from its
    // aim.
    const Play& play = state.play;
    if (play.owner < 0 && play.flight.open && !play.flight.shot) return play.flight.aim.Flat();
    return state.ball.position.Flat();
}

/// A mate is on his way there.
bool IsRunInto(const State& state, int man, Vec2 spot) {
    // Compares the targets of runs and not the positions of the runners, who may still be far from
    // where they are going.
    const int team = state.TeamOf(man);
    for (int mate = state.First(team); mate < state.End(team); ++mate) {
        const Mind& mind = state.players[mate].mind;
        if (mate != man && mind.job == Job::Run && Distance(mind.target, spot) < 6) return true;
    }
    return false;
}

/// Looks 5 to 20 m ahead, and near the box at both posts and the penalty spot.
bool FindRun(State& state, const Setup& setup, int man, const PassSense& sense) {
    // Collects up to nine spots, drops the unfit ones and rates the rest by what a pass there
    // would be worth. A run begins only if one of them beats the bar set by the present place of
    // the ball; otherwise nothing is changed and the caller gets false.
    const int team = state.TeamOf(man);
    Player& player = state.players[man];
    const Vec2 from = PassingPlace(state), place = player.position.Flat();
    const float side = Side(team);
    const float line = state.play.teams[team].offsideLine;
    // Six spots ahead and three before the goal fill this exactly, so another candidate needs a
    // larger array.
    std::array<Vec2, 9> places;
    int count = 0;
    // The sideways share grows with the distance: 7 m ahead goes about 2.5 m across, 20 m ahead
    // goes 7 m. Multiplying by side mirrors the spots for the team that plays the other way.
    for (float ahead : {7.0f, 13.0f, 20.0f})
        for (float across : {-0.35f, 0.35f}) places[count++] = place + Vec2{ahead, across * ahead} * side;
    const Vec2 goal = GoalOf(setup, team);
    if (Distance(place, goal) < 30)
        for (Vec2 spot : {Vec2{-5.5f, -3.5f}, Vec2{-5.5f, 3.5f}, Vec2{-11, 0}})
            places[count++] = goal + spot * side;

    // a run must be worth leaving the place for
    float best = 0.62f * Worth(setup, team, from);
    if (setup.keys.ai_attacking_run) best *= 0.7f;
    // Good positioning lowers the bar. If the ball's place is worth 0.2, the bar starts at 0.124
    // and becomes 0.155 at level 0 but 0.093 at level 1.
    best *= 1.25f - 0.5f * setup.Level(man, Property::OffensivePositioning);
    int chosen = -1;
    for (int i = 0; i < count; ++i) {
        const Vec2 spot = places[i];
        if (std::fabs(spot.x) > setup.keys.pitchHalfW - 3 || std::fabs(spot.y) > setup.keys.pitchHalfH - 3)
            continue;
        // A run has to gain at least 2 m towards the goal, which also drops spots in the box that
        // he has already passed, and must not end close to where the pass comes from.
        if ((spot.x - place.x) * side < 2 || Distance(spot, from) < 7) continue;
        if (IsRunInto(state, man, spot)) continue;
        // The factor is the bonus given two lines below. It has to be at least as large as that
        // bonus, or spots that could still win would be skipped here before the pass is rated.
        if (1.3f * Worth(setup, team, spot) <= best) continue;   // not even if the pass were certain
        float worth = sense.Best(from, spot, man).worth;
        if (setup.keys.ai_attacking_run && spot.x * side > line) worth *= 1.3f;
        if (worth > best) best = worth, chosen = i;
    }
    if (chosen < 0) return false;
    player.mind.job = Job::Run;
    player.mind.target = places[chosen];
    player.mind.runsSince = state.frame;
    // Clears an old promise. Until a new due frame is set, IsPromised is false and he runs at top
    // speed.
    player.mind.dueFrame = 0;
    return true;
}

/// The pass that he has been promised has not been played yet.
bool IsPromised(const State& state, const Mind& mind) {
    // Both parts are needed: the promise lapses when its frame has come, and also at once when
    // nobody is answering any more.
    return mind.dueFrame > state.frame && state.play.answering >= 0;
}

/// All he has, unless he would be there before the ball.
float RunSpeed(const State& state, const Setup& setup, int man) {
    // With a promise the speed is fitted to the time left until the due frame, so that man and
    // ball come to the target together.
    const Player& player = state.players[man];
    const float top = TopSpeed(state, setup, man);
    if (!IsPromised(state, player.mind)) return top;
    const float seconds = (player.mind.dueFrame - state.frame) * FrameTime;
    return TimedSpeed(state, setup, man, player.mind.target, seconds);
}

// Sets either the intent or, when the run is over, only the job. Callers can tell by the job
// whether he still needs something to do.
void KeepRunning(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const bool there = Distance(mind.target, player.position.Flat()) < 1.5f && !IsPromised(state, mind);
    // A promised man stays on his run even when he has reached the target. The limit of 260 frames
    // holds for him too, so that no run lasts for ever.
    if (there || state.frame > mind.runsSince + 260) {
        mind.job = Job::Place;
        return;
    }
    RunTo(player, mind.target, RunSpeed(state, setup, man));
    // Has to follow RunTo, which sets it; a runner goes through his target without slowing down
    // for it.
    player.intent.arrives = false;
}

// Tries his home and six spots around it, and takes the one with the best chance of a pass,
// weighted by its use, less the cost of going there and of crowding mates.
void SupportPlay(State& state, const Setup& setup, int man, const PassSense& sense) {
    const int team = state.TeamOf(man);
    const Player& player = state.players[man];
    const Vec2 from = PassingPlace(state), place = player.position.Flat();
    Vec2 home = Home(state, setup, man);
    // Near the ball he moves three tenths of the way towards it: a home 10 m from the ball comes 3
    // m closer.
    if (setup.keys.ai_support && Distance(place, from) < 14) home = Mix(home, from, 0.3f);
    // Counted in the direction of attack, like every product with Side here, so larger is nearer
    // to the rival goal for both teams.
    const float line = state.play.teams[team].offsideLine - OnsideRoom - 0.5f;
    // Turns the ring of spots slowly, once round in about 1257 frames. Adding the man's number
    // gives mates different angles at the same moment.
    const float restless = 0.005f * state.frame + man;   // nobody waits for a pass on one spot
    float best = -10;
    Vec2 chosen = home;
    for (int i = 0; i < 7; ++i) {
        Vec2 spot = home;
        // The six spots are 60 degrees apart, by turns 4 m and 7.5 m from home.
        if (i > 0) spot += Turn({i % 2 ? 4.0f : 7.5f, 0}, i * (2 * Pi / 6) + restless);
        // A spot beyond the line is drawn back to it rather than dropped, so there are always
        // seven to choose from.
        if (spot.x * Side(team) > line) spot.x = line * Side(team);
        // A mate on the spot itself adds 1, one at 4 m adds a half, and from 8 m on he adds
        // nothing.
        float crowd = 0;
        for (int mate = state.First(team); mate < state.End(team); ++mate)
            if (mate != man)
                crowd += std::max(0.0f, 1 - Distance(state.players[mate].position.Flat(), spot) / 8);
        // The fixed part makes an open lane worth something far from goal too, where the chance to
        // score is close to nothing.
        const float use = 0.25f + 3 * GoalChance(setup, team, spot);
        const float cost = 0.008f * Distance(place, spot) + 0.12f * crowd;
        // The chance of a pass is at most 1, so use less cost is the best this spot can reach, and
        // the costlier look at the lane can be saved.
        if (use - cost <= best) continue;   // not even with a free lane
        const PassKick kick = setup.passes->Ground(Distance(from, spot));
        const float value = sense.Chance(from, spot, -1, kick, false) * use - cost;
        if (value > best) best = value, chosen = spot;
    }
    // The line already lies 0.75 m on the near side, so he hurries back from 0.45 m before the
    // true offside line. At 2 m from his spot urgency 4 asks for 8 m/s, cut to his limit, where
    // 0.9 asks for 1.8.
    const bool offside = place.x * Side(team) > line + 0.3f;   // the defence has stepped up
    TakePlace(state, setup, man, chosen, offside ? 4.0f : 0.9f);
}

/// The three nearest mates follow a shot, in case it comes back.
bool FollowShot(State& state, const Setup& setup, int man) {
    // Returns true only when it has set the intent; Attack then leaves him alone. The man who shot
    // doesn't follow.
    const Play& play = state.play;
    if (!play.flight.open || !play.flight.shot || man == play.flight.from) return false;
    const int team = state.TeamOf(man);
    const Vec2 spot = GoalOf(setup, team) - Vec2{7 * Side(team), 0};
    const float own = Distance(state.players[man].position.Flat(), spot);
    // The count takes in all mates, the shooter too, so fewer than three may go when he is among
    // the nearest.
    int nearer = 0;
    for (int mate = state.First(team); mate < state.End(team); ++mate)
        if (mate != man && Distance(state.players[mate].position.Flat(), spot) < own) ++nearer;
    if (nearer >= 3 || own > 25) return false;
    // Each keeps his own line across the pitch, up to 6 m from the middle, so that they don't all
    // run to one point.
    const float across = std::clamp(state.players[man].position.y, -6.0f, 6.0f);
    RunTo(state.players[man], {spot.x, across}, TopSpeed(state, setup, man));
    return true;
}

/// Behind the ball and before the kick: the last line takes two steps up and leaves runners offside.
bool StepUp(State& state, const Setup& setup, int man) {
    // Works for team 1 alone, and while somebody is answering. True means that his intent is set
    // and his job is passed over for now.
    const Play& play = state.play;
    const bool trap = setup.keys.ai_offside_trap && state.TeamOf(man) == 1 && play.answering >= 0;
    if (!trap || setup.players[man].inBlock.x > 0.2f) return false;
    Player& player = state.players[man];
    // The step needs no Side, because the test above lets through only team 1, whose own goal lies
    // towards positive x.
    RunTo(player, player.position.Flat() + Vec2{-3, 0}, TopSpeed(state, setup, man));
    return true;
}

// The order is the priority: the place in training, a shot to follow, a run under way, a new run,
// and last the support of the play.
void Attack(State& state, const Setup& setup, int man) {
    if (setup.training && state.TeamOf(man) == 0)   // waits for the pass
        return TakePlace(state, setup, man, setup.players[man].start.Flat(), 0.9f);
    if (FollowShot(state, setup, man)) return;
    Mind& mind = state.players[man].mind;
    if (mind.job == Job::Run) KeepRunning(state, setup, man);
    // The mind is held by reference, so this sees whether KeepRunning has just ended the run. If
    // it has, he goes on below and gets a new task in the same call.
    if (mind.job == Job::Run) return;
    const int team = state.TeamOf(man);
    const PassSense sense(state, setup, team);
    const int runners = MostRunners + (setup.keys.ai_attacking_run ? 1 : 0);
    const bool mayRun = setup.players[man].inBlock.x > 0.25f || setup.keys.ai_forward_support;
    // At a set piece nobody starts a run. FindRun stands last because it is the costly test and
    // the one that changes his mind.
    if (mayRun && !state.play.setPiece && Runners(state, team) < runners && FindRun(state, setup, man, sense))
        KeepRunning(state, setup, man);
    else
        SupportPlay(state, setup, man, sense);
}

/// Between his man and the own goal, nearer to him with better positioning.
void Mark(State& state, const Setup& setup, int man) {
    // Needs a valid index in mind.mark, which is used unchecked; ThinkOffBall comes here only for
    // Job::Mark.
    Player& player = state.players[man];
    const Player& target = state.players[player.mind.mark];
    const Vec2 goal = GoalOf(setup, 1 - state.TeamOf(man));
    const float skill = setup.Level(man, Property::DefensivePositioning);
    const Vec2 run = target.velocity.Flat();
    const Vec2 place = PlaceIn(state, setup, player.mind.mark, Mix(0.3f, 0.75f, skill));   // he reads the run
    const Vec2 toGoal = Unit(goal - place), toBall = Unit(state.ball.position.Flat() - place);
    // From 3.2 m at level 0 to 2 m at level 0.5; the floor of 1.1 m is reached at 0.875, so the
    // best don't run into their man.
    const float room = std::max(3.2f - 2.4f * skill, 1.1f);
    // The goal side counts most; the small share of the ball's direction moves him a little into
    // the lane of a pass.
    const Vec2 spot = place + Unit(toGoal + toBall * 0.2f) * room;
    const float way = Distance(spot, player.position.Flat());
    // The rival's own speed comes first and the distance only corrects it, or he would trail
    // behind a runner: 5 m/s with 1 m to make up asks for 7.5 m/s.
    const float speed = std::min(Length(run) + 2.5f * way, TopSpeed(state, setup, man));
    RunTo(player, spot, way < 0.4f && speed < 1 ? 0 : speed);
    // He settles on the spot only while his man is slow; braking for a spot that moves on would
    // let the man get away.
    player.intent.arrives = Length(run) < 2;
    if (speed < 2.5f) {
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
    }
}

// Starts from his home and leans towards the nearest free rival, then away from mates. Distances
// are taken from the home, so a rival is not followed out of the zone.
void Cover(State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    Vec2 place = Home(state, setup, man);
    int nearest = -1;
    float least = 7;
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other) {
        // Whoever has the ball counts as marked, since going to him is the hunter's work.
        bool marked = other == state.play.owner;
        for (int mate = state.First(team); mate < state.End(team); ++mate)
            marked |= state.players[mate].mind.mark == other;
        const float way = Distance(state.players[other].position.Flat(), place);
        if (!marked && way < least) least = way, nearest = other;
    }
    // Goes not quite half way: a free rival 6 m from the place draws him 2.7 m.
    if (nearest >= 0) place = Mix(place, state.players[nearest].position.Flat(), 0.45f);
    place += Room(state, man, place);
    // Has to come after the shifts above, because any of them could carry him beyond the allowed
    // distance from his start.
    if (team == 1 && setup.keys.max_defend_distance > 0) {
        const Vec2 start = setup.players[man].start.Flat();
        place = start + Limit(place - start, setup.keys.max_defend_distance);
    }
    TakePlace(state, setup, man, place, 0.8f + 0.5f * setup.Level(man, Property::WorkRate));
}

/// Comes alongside the man with the ball and a little ahead: from behind nobody gets past him to it.
void ComeAlongside(State& state, const Setup& setup, int man) {
    // Reads the owner unchecked, so somebody must have the ball when this is called.
    Player& player = state.players[man];
    const Player& owner = state.players[state.play.owner];
    const Vec2 ahead = Unit(owner.velocity.Flat(), FacingDirection(owner.facing));
    const Vec2 ball = BallAt(state, setup, state.frame + 25).Flat();
    // Takes the side of the ball on which he is already, so that he needn't cross the owner's way.
    const float side = Cross(ahead, player.position.Flat() - ball) > 0 ? 1.0f : -1.0f;
    const Vec2 spot = ball + Turn(ahead, side * Pi / 2) * 0.5f + ahead * 0.25f;
    const float way = Distance(spot, player.position.Flat());
    // Matches the owner's speed and adds 3 m/s for each metre he is short, up to his top speed.
    RunTo(player, spot, std::min(Length(owner.velocity) + 3 * way, TopSpeed(state, setup, man)));
    player.intent.arrives = false;
}

/// Until he may tackle, he keeps between the ball and his goal.
void Hunt(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const bool near = Distance(player.position.Flat(), state.ball.position.Flat()) < 3.5f;
    if (near && MayTackle(state, setup, man)) return ComeAlongside(state, setup, man);
    const Vec2 goal = GoalOf(setup, 1 - state.TeamOf(man));
    const int owner = state.play.owner;
    Vec2 ball = HuntedPlace(state, setup, state.TeamOf(man));
    // How far from the ball he stays, on the line to his goal: 0.6 m when he may tackle, else 3.4
    // m at level 0 down to 1.6 m at level 1. With no owner it stays 0 and he goes to the ball.
    float room = 0;
    if (owner >= 0) {
        ball += state.players[owner].velocity.Flat() * 0.3f;
        room = MayTackle(state, setup, man) ? 0.6f
                                            : 3.4f - 1.8f * setup.Level(man, Property::DefensivePositioning);
    }
    Vec2 from = goal;
    // Measuring from his own place and not from the goal makes him wait 2.5 m off on the side
    // where he is, out of the chaser's way.
    if (owner < 0 && state.play.teams[state.TeamOf(man)].chaser >= 0) {   // he goes for it, the others wait
        from = player.position.Flat();
        room = 2.5f;
    }
    const Vec2 spot = ball + Unit(from - ball) * room;
    const float way = Distance(spot, player.position.Flat());
    const float top = TopSpeed(state, setup, man) * (0.85f + 0.15f * setup.Level(man, Property::WorkRate));
    const float pace = owner >= 0 ? Length(state.players[owner].velocity) : 0;
    RunTo(player, spot, std::min(pace + 2.2f * way, top));
    // After RunTo, which would clear the facing again.
    if (way < 2) {
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
    }
}

}   // namespace

// The side in possession decides first. In defence StepUp goes before the jobs, so even a marker
// or hunter may leave his task for the trap.
void ThinkOffBall(State& state, const Setup& setup, int man) {
    const Mind& mind = state.players[man].mind;
    if (state.play.side == state.TeamOf(man))
        Attack(state, setup, man);
    else if (StepUp(state, setup, man))
        return;
    else if (mind.job == Job::Hunt)
        Hunt(state, setup, man);
    else if (mind.job == Job::Mark)
        Mark(state, setup, man);
    else
        Cover(state, setup, man);
}

// Changes nothing unless he is too close to the man asked next or in the view along which that man
// looks. Then it replaces point and speed of the intent chosen before.
void MakeRoom(State& state, const Setup& setup, int man) {
    constexpr float Room = 1.3f, Lane = 1.1f, Behind = 5.5f, Before = 6;   // m
    const int next = NextAsked(state, setup);
    if (next < 0 || next == man) return;
    const Player& asked = state.players[next];
    Player& player = state.players[man];
    // Uses the stored look once it belongs to the present ownership; until then the direction from
    // the man to the goal stands in for it.
    const Vec2 looks = state.play.readySince > state.play.ownedSince
                           ? state.play.looks
                           : Unit(GoalOf(setup, 0) - asked.position.Flat());
    const Vec2 off = (player.position - asked.position).Flat();
    const float behind = -Dot(off, looks);
    // The sign tells the side of the line through the ball on which he is; it is used again below
    // to send him off to that same side.
    const float beside = Cross(looks, (player.position - state.ball.position).Flat());
    // a mate doesn't stand before a shot either
    const bool mayShoot = state.TeamOf(man) == 0 && GoalChance(setup, 0, asked.position.Flat()) > 0.2f;
    // The lane reaches 5.5 m behind the man and 1.1 m to each side. It is drawn out to 6 m before
    // him only when he has a fair chance to score.
    const bool isInLane = behind > (mayShoot ? -Before : 0) && behind < Behind && std::fabs(beside) < Lane;
    if (Length(off) > Room && !isInLane) return;
    // on beside him, each on his own side
    const Vec2 aside = LeftOf(looks) * (beside < 0 ? -1.0f : 1.0f);
    // In the lane he takes over only 80 % of the man's speed, so that he drops back while he moves
    // aside at 5 m/s.
    const Vec2 run = asked.velocity.Flat() * (isInLane ? 0.8f : 1.0f) + aside * 5;
    player.intent.point = player.position + Raise(run, 0);
    player.intent.speed = std::min(Length(run), TopSpeed(state, setup, man));
    player.intent.arrives = false;
}

// Needs the final target in the intent, as it turns the way towards that point round the nearest
// rival who stands in it.
void RunRound(State& state, int man) {
    constexpr float LooksAhead = 2.5f, Berth = 0.75f;   // m
    Player& player = state.players[man];
    const Vec2 place = player.position.Flat(), way = player.intent.point.Flat() - place;
    const Vec2 ahead = Unit(way);
    // Ends half a metre before the target, so a rival standing at the target itself doesn't turn
    // him away from it.
    float nearest = std::min(LooksAhead, Length(way) - 0.5f), turn = 0;
    const int rivals = 1 - state.TeamOf(man);
    for (int other = state.First(rivals); other < state.End(rivals); ++other) {
        const Vec2 off = state.players[other].position.Flat() - place;
        const float along = Dot(off, ahead), beside = Cross(ahead, off);
        if (along < 0 || along > nearest || std::fabs(beside) > Berth) continue;
        // Narrows the search, so that the last one to pass the test is the nearest and his turn is
        // the one that counts.
        nearest = along;
        // Steers past on the nearer side. A rival 2 m ahead and 0.25 m to one side gives a point
        // 0.5 m to the other side at 2.3 m.
        turn = AngleOf(beside - std::copysign(Berth, beside), along + 0.3f);
    }
    if (turn != 0) player.intent.point = Raise(place + Turn(way, turn), 0);
}

/// Frames until the next kick to him can come, as far as he can tell.
static int FramesToKick(const State& state, int team) {
    // May be zero or less when the contact is due or past; StayOnside raises it to one frame
    // before it divides.
    constexpr int ControlAndKick = 40, Soon = 30;
    const Play& play = state.play;
    if (play.answering >= 0) return state.players[play.answering].intent.contactFrame - state.frame;
    if (play.owner >= 0 || !play.flight.open) return Soon;
    return std::max(play.teams[team].chaserFrame - state.frame, 0) + ControlAndKick;
}

void StayOnside(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const int team = state.TeamOf(man);
    if (player.mind.job != Job::Run) return;
    Intent& intent = player.intent;
    // Starts afresh from the run's target, so whatever point and speed were in the intent before
    // are dropped for a runner.
    intent.point = Raise(player.mind.target, 0);
    intent.speed = RunSpeed(state, setup, man);
    if (!HasOffside(state, setup)) return;
    const Flight& flight = state.play.flight;
    const bool forHim = flight.open && (flight.to == man || flight.to < 0);
    // The flight has to be younger than the present ownership; an earlier pass that has been
    // received no longer sets him free.
    if (forHim && flight.frame > state.play.ownedSince) return;   // the ball is on its way: free to go
    const float side = Side(team);
    // he has been judged already, by the picture of the question: half a step will not be seen
    const float keeps = IsPromised(state, player.mind) && !state.play.setPiece ? -0.6f : OnsideRoom;
    // What is left before the line he must keep, negative when he is over it. With the line at 30
    // and him at 29 that is 0.75 m, or 1.6 m with a promise.
    const float room = state.play.teams[team].offsideLine - keeps - player.position.x * side;
    // he must not cross the line before the kick; until it comes he drifts along it
    const float seconds = std::max(FramesToKick(state, team), 1) * FrameTime;
    const float stops = std::sqrt(2 * ComfortableBraking * std::max(room, 0.0f));
    const bool crosses = (intent.point.x - player.position.x) * side > room;
    // The slower of two paces: to reach the line just at the kick, or to be able to stop at it,
    // with 1 m/s to spare. With 2 m left and one second to go, these are 2 and about 4.7, so 2
    // m/s.
    const float most = crosses ? std::min(std::max(0.0f, room / seconds), stops + 1) : stops + 1;
    const Vec2 way = Unit(player.mind.target - player.position.Flat());
    const float forward = way.x * side;
    // Only the part of his speed towards the goal is limited; a run back or along the line passes
    // here unchanged.
    if (forward * intent.speed <= most) return;
    // Already over the line with a target beyond it, he comes back to 0.3 m behind the limit: 1 m
    // over gives a point 1.3 m back.
    if (room < 0) {
        intent.point = player.position + Vec3{(room - 0.3f) * side, way.y, 0};
        intent.speed = 6;
        return;
    }
    // Goes forward as fast as allowed and keeps half of the sideways speed, which makes him drift
    // along the line while he waits.
    const Vec2 velocity{most * side, way.y * intent.speed * 0.5f};
    intent.point = player.position + Raise(velocity, 0);
    intent.speed = std::max(Length(velocity), 0.5f);
}

}   // namespace football
