/*
 * Watches rounds that bots play and tallies how often something looks wrong or right to a
 * spectator, then prints each share beside the limits it should keep. The match calls in at two
 * points: a decision settles the previous answer and judges the new question, and a frame runs the
 * checks in a fixed order. Those checks leave marks such as the frame of the kick or of a ball
 * through the keeper, which later ones read when a goal, a whistle or the end comes. A Critic
 * serves a single round, while the tally gathers over all of them. Shares need misses as well as
 * hits, so most checks count both.
 */
#include "tools/measure/football_bench/Critic.h"

#include <bit>
#include <utility>

#include "football/bodies/Acts.h"
#include "tools/common/Limbs.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

// The middle of the goal that the bots' team attacks, on its line at x = 55. The posts are 3.66 m
// to each side.
constexpr Vec2 TheirGoal{55, 0};

// Least and most percentage for each name, both still good. The text is the key under which Count
// files a case and the printing finds it again, so a name has to change in both places.
constexpr Critic::Bound GoodFootball[] = {
    {"within 25 m a post is outside the sector", 0, 5},
    {"direct free kick without the shot", 0, 0},
    {"within 45 m the sector looks away from the goal", 0, 0.5},
    {"hint outside the sector", 0, 0},
    {"the man of the hint outside the sector", 0, 12},
    {"refused a shot from 12 m or nearer", 0, 1},
    {"offside mark on who cannot be", 0, 0},
    {"whistled though shown onside", 0, 0},
    {"offsides at a shot", 0, 0},
    {"rebounds played by an offside man", 0, 0.5},
    {"answer never kicked", 0, 0},
    {"kicks through the kicker's own body", 0, 0.2},
    {"headers that become kicks", 0, 0},
    {"volleys backwards or through himself", 0, 5},
    {"over before the first decision", 0, 0},
    {"goals that nobody was asked for", 0, 1},
    {"set piece: taker still after 10 frames", 0, 0},
    {"set piece: fewer than two steps", 0, 0},
    {"set piece: standing foot not by the ball", 0, 5},
    {"free kick: an opponent within 9.15 m", 0, 0},
    {"penalty: a man in the arc", 0, 0},
    {"throw-in: an official before the thrower", 0, 0},
    {"decisions: nobody at the ball", 0, 0.2},
    {"decisions: a man inside the man on the ball", 0, 0.3},
    {"decisions: a man before the camera", 0, 2},
    {"decisions: the referee stands in the way", 0, 4},
    {"decisions: he stands in the net", 0, 0},
    {"decisions: he has run past the open goal", 0, 1.5},
    {"wall: the near half of the goal is open", 0, 0},
    {"wall: a man has left his place", 0, 0},
    {"wall: a man on the grass as the shot passes", 0, 0},
    {"goals: headers", 8, 100},
    {"goals in corner levels: headers", 30, 100},
    {"goals: bicycle kicks", 0.5, 3},
    {"goals: diving headers", 0.5, 3},
    {"goals: the hero's", 40, 100},
    {"goals through the keeper's trunk or head", 0, 0.7},
    {"goals that seem to go through him", 0, 3},
    {"goals close beside a keeper who never moved", 0, 3},
    {"goals that he seems to hold", 0, 0.5},
    {"balls that he holds behind his line", 0, 0.5},
    {"balls that he drops and only looks after", 0, 35},
    {"dives in which he hovers", 0, 0.2},
    {"dives that no man can do", 0, 0.2},
    {"beaten men who drop where they stand", 0, 2},
    {"shots against a post that he only watches", 0, 30},
    {"first-time goals: wrong assist", 0, 0},
    {"shots that a mate stops", 0, 1},
    {"passes that bounce off a mate", 0, 1},
    {"passes that arrive", 80, 100},
    {"lost balls won back", 20, 50},
    {"cleared balls that are ours within a second", 0, 1},
    {"passes into space taken in the stride", 70, 100},
    {"passes in the last 40 m taken running at the goal", 30, 100},
    {"later decisions with the back to the goal", 0, 25},
    {"hints backwards", 0, 10},
    {"rounds of eight or more swipes", 0, 5},
    {"rounds with the ball inside a trunk or head", 0, 1.5},
    {"rounds with a fast ball through a leg", 0, 0.5},
    {"jumps that begin in the air", 0, 0.5},
    {"rounds with a man half through a net or post", 0, 0.1},
    {"rounds in which a mate ignores a slow ball", 0, 1},
    {"loose balls: frames with three mates at one", 0, 1},
    {"lost with the ball ours or in the goal", 0, 0},
    {"touch or commentary after goal, out or offside", 0, 0},
    {"celebration frames without a gesture", 0, 5},
    {"celebrations: alone after a second", 0, 20},
    {"celebrations: alone after two seconds", 0, 5},
    {"celebrations: frames with the referee", 0, 1},
    {"running frames with a wrist above the shoulder", 0, 2},
};

/// Between the posts, in radians.
float Opening(Vec2 ball) {
    // The angle between the directions to the two posts. From 11 m straight before the goal they
    // are (11, 3.66) and (11, -3.66), which gives about 37 degrees; from beside the goal on its
    // line both point the same way and it is 0.
    const Vec2 left = Vec2{55, 3.66f} - ball, right = Vec2{55, -3.66f} - ball;
    return std::fabs(AngleOf(Cross(right, left), Dot(right, left)));
}

// The clamp keeps the nearest point between the ends, so beyond an end the distance to that end
// counts. The ends must differ, as their distance squared is the divisor.
float FromLine(Vec3 point, Vec3 a, Vec3 b) {
    return Distance(point, Mix(a, b, Clamp01(Dot(point - a, b - a) / Dot(b - a, b - a))));
}

// The pose is worked out again at each call, so callers first ask cheaper questions, such as how
// far the ball is.
Joints JointsOf(const State& state, const Setup& setup, int man) {
    return Joints(PosePlayer(state, setup, man), setup.players[man].height);
}

Limbs BodyOf(const State& state, const Setup& setup, int man) {
    return LimbsOf(PosePlayer(state, setup, man), setup.players[man].height);
}

/// Seen from above, the middle of his trunk, head or thigh is there. Hands and feet may push the cloth.
bool IsInNet(const Limbs& man) {
    // The cloth from above: a side, the back and the other side. The mouth has no panel, so a man
    // who stands in it is not in the net.
    constexpr float line = 55, post = 3.73f, back = NetBox::Line + NetBox::Depth, half = NetBox::Width / 2;
    constexpr Limb cloth[] = {
        {{line, post}, {back, half}}, {{back, half}, {back, -half}}, {{back, -half}, {line, -post}}};
    // Limbs up to 7 cm in radius are left out. A thicker one counts when its middle line comes
    // nearer to the cloth than half its radius: a limb of 0.14 m may come as near as 0.07 m.
    // Taking x without its sign lets one set of panels serve both goals.
    return std::ranges::any_of(man, [&](const Limb& limb) {
        const Limb flat{{std::fabs(limb.a.x), limb.a.y}, {std::fabs(limb.b.x), limb.b.y}};
        return limb.radius > 0.07f && std::ranges::any_of(cloth, [&](const Limb& panel) {
                   return Between(flat, panel) < limb.radius / 2;
               });
    });
}

/// Whoever has shot looks along the ball's way: as it flies on behind the keeper, it seems to have gone
/// through what is before it. Not his legs, between which it may go.
bool HidesFromShooter(const Limbs& keeper, Vec3 place, Vec3 before, Vec3 ball) {
    constexpr float Behind = 1.2f, Flies = 6, Clear = 0.2f;   // m, m/s
    const float pace = Distance(before, ball);
    // A slow ball is seen to roll round him. This also keeps a ball at rest, with a pace of 0,
    // from the division below.
    if (pace < Flies * FrameTime) return false;
    const Vec3 way = (ball - before) * (1 / pace);
    const float beyond = Dot(ball - place, way);
    // The line tested reaches 2.4 m back from the ball. As the ball is less than 1.2 m beyond him,
    // the line begins before him and covers the whole way past his body.
    return beyond > 0 && beyond < Behind &&
           GoesThroughOneOf({0, 1, 2, 3, 4, 6, 7, 8, 12, 13, 14}, keeper, ball - way * (2 * Behind), ball,
                            Clear);
}

/// m/s towards the goal.
float Onwards(const Player& player) {
    // The part of his velocity that points at the middle of the goal; it is negative when he runs
    // away from it.
    return Dot(player.velocity.Flat(), Unit(TheirGoal - player.position.Flat()));
}

bool FacesGoal(const Player& player) {
    return Dot(FacingDirection(player.facing), TheirGoal - player.position.Flat()) > 0;
}

// A throw-in is a set piece too, but has no run-up and no standing foot to judge.
bool IsKickedSetPiece(const Setup& setup) {
    return setup.start != Setup::Start::OpenPlay && setup.start != Setup::Start::ThrowIn;
}

/// Beside the ball, before the camera, or where one aims.
bool IsInWay(Vec2 off, Vec2 looks) {
    // The direction has to be of length 1, so that the products are metres. The way from behind
    // the camera to the ball is 1.5 m wide to each side; from the ball on it widens by 0.7 m per
    // metre. A man 10 m ahead is in the way up to 8.5 m aside.
    constexpr float AtBall = 4, Behind = 12, Ahead = 20, Beside = 1.5f, Sector = 0.7f;   // m; a tangent
    const float ahead = Dot(off, looks), aside = std::fabs(Cross(looks, off));
    return Length(off) < AtBall ||
           (ahead > -Behind && ahead < Ahead && aside < Beside + Sector * std::max(ahead, 0.0f));
}

/// Whether these men cover less than three quarters of it, as seen from the ball. Straight before the goal
/// either half will do.
bool LeavesNearHalf(const State& state, uint32_t wall, Vec2 ball) {
    constexpr float Half = 3.66f, Shoulder = 0.25f, Straight = 2.5f;   // m
    // Starts the wrong way round, so that the first man sets both ends. With no man at all the
    // covered width comes out negative and the half counts as open.
    float least = 99, most = -99;                                      // on the goal line
    for (int man = 0; man < state.Count(); ++man) {
        if (!(wall >> man & 1)) continue;
        const Vec2 off = state.players[man].position.Flat() - ball;
        // Throws his shoulders from the ball onto the goal line. With the ball 20 m before the
        // line and the man 10 m before the ball the factor is 2, and his 0.5 m hide 1 m of the
        // goal. The outermost edges of all men are kept, so gaps between them don't show.
        const float farther = (TheirGoal.x - ball.x) / off.x;
        least = std::min(least, ball.y + farther * (off.y - Shoulder));
        most = std::max(most, ball.y + farther * (off.y + Shoulder));
    }
    // The near half is the one on the ball's side. Within 2.5 m of the middle it is the half
    // towards which the wall leans.
    const float side = std::fabs(ball.y) < Straight ? least + most : ball.y;
    // Mirrors the covered stretch, so that the near half is the positive one. From -3 to 0.5
    // becomes -0.5 to 3; of that, 3 m lie between 0 and the post, more than the 2.75 m asked for,
    // and the half is closed.
    if (side < 0) least = -std::exchange(most, -least);
    return std::min(most, Half) - std::max(least, 0.0f) < 0.75f * Half;
}

}   // namespace

std::span<const Critic::Bound> Critic::Bounds() {
    return GoodFootball;
}

// Misses go in as well, for they make up the cases of which the hits are a share. A hit brings its
// level, seed and frame along, by which the round can be played again.
void Critic::Count(const char* name, bool hit) {
    tally.Add(name, hit,
              hit ? std::to_string(level.id) + "/" + std::to_string(seed) + "@" + std::to_string(frame) : "");
}

/// Whether the man on the ball is seen there when the picture stands still, and whoever hides him.
void Critic::SeeBystanders(const State& state, const Setup& setup) {
    // A slight touch of two bodies is not counted, as nobody sees it.
    constexpr float Deep = 0.05f;   // m that two bodies may be in each other unseen
    constexpr float Hides = 4.5f,
                    HidesBeside = 0.6f;   // m before the camera, which looks over those farther off
    // The question's angle is in degrees and turns the other way round than Turn does, hence the
    // minus.
    const Vec2 ball = question.ball.Flat(), looks = Turn({1, 0}, -Radians(question.angle));
    const Vec3 place = state.players[question.player].position;
    bool isInside = false, hides = false;
    const Limbs shown = BodyOf(state, setup, question.player);
    // Gathers over everyone first, so that a decision is one case however many men stand about.
    // Bodies are compared within 2 m alone, which spares the rest the search. A man 3 m behind the
    // ball and half a metre aside hides it, one 5 m behind doesn't.
    const auto see = [&](const Player& other, const Pose& pose, float height) {
        const Vec2 off = other.position.Flat() - ball;
        const float behind = -Dot(off, looks);
        const float deep = Distance(other.position, place) < 2 ? Overlap(shown, LimbsOf(pose, height)) : 0;
        isInside |= deep > Deep;
        hides |= behind > 0.3f && behind < Hides && std::fabs(Cross(looks, off)) < HidesBeside;
    };
    for (int man = 0; man < state.Count(); ++man)
        if (man != question.player)
            see(state.players[man], PosePlayer(state, setup, man), setup.players[man].height);
    // The setup holds no heights for officials, so they are measured at the resting one.
    for (int i = 0; i < static_cast<int>(state.officials.size()); ++i)
        see(state.officials[i], PoseOfficial(state, i), RestHeight);
    // At a set piece the taker waits away from the ball, and a ball in the hands isn't on the
    // grass, so neither is a case.
    if (!state.play.setPiece && state.inHands < 0)
        Count("decisions: nobody at the ball", Distance(place.Flat(), ball) > 1);
    Count("decisions: a man inside the man on the ball", isInside);
    Count("decisions: a man before the camera", hides);
    Count("decisions: the referee stands in the way",
          IsInWay(state.officials[0].position.Flat() - ball, looks));
    Count("decisions: he stands in the net",
          place.x > setup.keys.pitchHalfW && std::fabs(place.y) < setup.keys.goalHalfWidth);
    if (setup.start != Setup::Start::ThrowIn || !state.play.setPiece) return;
    const bool before = std::ranges::any_of(state.officials, [&](const Player& official) {
        return Distance(official.position.Flat(), place.Flat()) < 3;
    });
    Count("throw-in: an official before the thrower", before);
}

/// Who keeps his distance from the ball, and who is in the penalty's arc. Also while the taker runs up.
void Critic::SeeDistance(const State& state, const Setup& setup) {
    // Called for each frame of the run-up. The mark adds up over them, so that a man who was too
    // near and has stepped back still counts, and the frame of the kick files it once.
    const Vec2 ball = state.ball.position.Flat();
    const bool isFreeKick =
        setup.start == Setup::Start::FreeKick || setup.start == Setup::Start::FreeKickNoWall;
    for (int man = 0; man < state.Count(); ++man) {
        const Vec2 place = state.players[man].position.Flat();
        const float away = Distance(place, ball);
        // Measured with 15 cm to spare against the 9.15 m of the laws.
        if (isFreeKick && state.TeamOf(man) == 1) tooNear |= away < 9;
        // The taker and the keepers belong there. Anyone else has to be both far enough from the
        // ball and outside the area, which begins 16.5 m before the line, at x = 38.5.
        if (setup.start == Setup::Start::Penalty && man != question.player && !setup.IsKeeper(man))
            tooNear |= away < 9 || place.x > 55 - 16.5f;
    }
    if (!state.play.flight.answered || state.play.flight.frame != state.frame) return;
    if (isFreeKick) Count("free kick: an opponent within 9.15 m", tooNear);
    if (setup.start == Setup::Start::Penalty) Count("penalty: a man in the arc", tooNear);
}

// The beginning settles the answer before, while `question`, `kicked` and `passing` still belong
// to it; they are overwritten only after that. What follows judges the new question and notes what
// the kick will be measured against.
void Critic::Asked(const Match& match, const Reply& reply) {
    const State& state = match.Now();
    const Setup& setup = match.Settings();
    const bots::Sight sight = bots::SightOf(match);
    if (state.play.answers > 0) Count("answer never kicked", !kicked);
    // The question before this one names the passer. He is kept if the receiver is asked before
    // his first touch, as a goal from that touch should be his assist.
    passer = passing && state.play.question.firstTime ? question.player : -1;
    // This clears `passing`, so that the next line doesn't count the same pass as lost.
    if (passer >= 0) SeeArrival(state);
    if (passing) Count("passes that arrive", false);
    question = state.play.question;
    kicked = passing = false;
    // Noted now, because by the time of contact the ball may have come down.
    wasHigh = state.inHands < 0 && question.ball.z > 1;
    SeeBystanders(state, setup);

    const Vec2 ball = question.ball.Flat(), hint = ball + question.suggestion.Flat();
    const float far = Distance(ball, TheirGoal);
    // Narrows towards the goal line: at x = 40 the ball may be 19 m from the middle, at x = 55
    // still 4 m. From farther out, posts outside the sector are no fault.
    const bool inFront = std::fabs(ball.y) < 59 - ball.x && !sight.throwsIn && setup.keys.goal_shootable;
    const bool posts = sight.InSector({55, 3.66f}) && sight.InSector({55, -3.66f});
    if (inFront && far < 25) Count("within 25 m a post is outside the sector", !posts);
    const bool freeKick = state.play.setPiece && setup.start == Setup::Start::FreeKick;
    if (freeKick && inFront && far < 28)
        Count("direct free kick without the shot", !posts || !question.shoot);
    const Vec2 looks = Turn({1, 0}, -Radians(question.angle));
    if (inFront && far < 45)
        Count("within 45 m the sector looks away from the goal",
              Dot(looks, Unit(TheirGoal - ball)) < std::cos(Radians(50)));
    Count("hint outside the sector", !sight.InSector(hint));
    if (question.target >= 0)
        Count("the man of the hint outside the sector",
              !sight.InSector(state.players[question.target].position.Flat()));
    const float opening = Opening(ball);
    // Where the ball was taken over had to be a real chance, nearer than 12 m and with more than
    // 30 degrees between the posts. If less than 10 are left now, he has carried the ball past it.
    const bool wasOpen = Distance(taken, TheirGoal) < 12 && Opening(taken) > Radians(30);
    if (wasOpen && !question.firstTime && !state.play.setPiece)
        Count("decisions: he has run past the open goal", opening < Radians(10));
    // Posts farther apart than the whole sector can't both be in it, and under 12 degrees there is
    // hardly a goal to shoot at. Neither is a refusal.
    const bool fits = opening > Radians(12) && opening < Radians(2 * SectorHalf);
    if (far < 12 && fits && setup.keys.goal_shootable && !sight.throwsIn)
        Count("refused a shot from 12 m or nearer", !posts);
    if (!question.shoot) Count("hints backwards", Distance(hint, TheirGoal) > far + 3);
    const bool noOffside = sight.throwsIn || (state.play.setPiece && setup.start == Setup::Start::Corner);
    // At throw-ins and corners nobody can be offside, so any mark is wrong. Otherwise just the
    // mark on the man with the ball is looked for.
    Count("offside mark on who cannot be", question.offside & (noOffside ? ~0u : 1u << question.player));
    if (question.sequence > 0)
        Count("later decisions with the back to the goal", !FacesGoal(state.players[question.player]));

    intoSpace = false;
    // A pass goes into space when it is aimed more than 4 m nearer to the goal than its man
    // stands: he is 25 m away and the ball goes to a point at 20 m. SeeArrival uses this.
    if (reply.kind != Reply::Shot && question.target >= 0) {
        const Vec2 man = state.players[question.target].position.Flat();
        intoSpace = Distance(man, TheirGoal) - Distance(reply.aim.Flat(), TheirGoal) > 4;
    }
    takerPlace = state.players[question.player].position;
    if (!freeKick) return;
    // Begins after the keeper, who is the first of his team. The wall is taken from the places in
    // the setup: 2 to 12 m from the ball towards the goal, and less than 3 m off that line. Each
    // man is a bit, by his number.
    for (int man = state.First(1) + 1; man < state.End(1); ++man) {
        const Vec2 way = setup.players[man].start.Flat() - ball, ahead = Unit(TheirGoal - ball);
        if (Dot(way, ahead) > 2 && Dot(way, ahead) < 12 && std::fabs(Cross(ahead, way)) < 3)
            wall |= 1u << man;
    }
    // A single man in that strip is no wall.
    if (std::popcount(wall) > 1)
        Count("wall: the near half of the goal is open", LeavesNearHalf(state, wall, ball));
}

// Runs in every frame from the question to the kick. Until then it follows the run-up; in the
// frame in which the ball leaves, it judges the kick and sets what the later checks need.
void Critic::SeeKick(const State& state, const Setup& setup) {
    const Flight& flight = state.play.flight;
    const Player& kicker = state.players[question.player];
    const bool setPiece = question.sequence == 0 && IsKickedSetPiece(setup);
    if (setPiece && state.frame == question.frame + 10)
        Count("set piece: taker still after 10 frames", Distance(kicker.position, takerPlace) < 0.01f);
    if (setPiece) SeeDistance(state, setup);
    for (int leg = 0; leg < 2; ++leg) {
        // A step is a foot that stands now and didn't in the frame before, so a foot that stays
        // down counts once.
        takerSteps += kicker.body.stride.feet[leg].planted && !takerFeet[leg];
        takerFeet[leg] = kicker.body.stride.feet[leg].planted;
    }
    if (!flight.answered || flight.frame != state.frame) return;
    kicked = true;
    kickFrame = state.frame;
    const bool isBicycleKick = kicker.body.act.action == Action::BicycleKick;
    if (wasHigh) Count("headers that become kicks", !flight.header && !isBicycleKick);
    if (question.firstTime && !flight.header && !isBicycleKick) {
        // `ball` leads from the kicker to the ball. If it points against the flight, the ball has
        // to come past him, and within 25 cm of his middle that means through him. The second test
        // allows him to look up to about 101 degrees away from the flight.
        const Vec2 way = Unit(state.ball.velocity.Flat()), ball = (flight.start - kicker.position).Flat();
        const bool isThrough = Dot(ball, way) < 0 && std::fabs(Cross(ball, way)) < 0.25f;
        Count("volleys backwards or through himself",
              isThrough || Dot(FacingDirection(kicker.facing), way) < -0.2f);
    }
    shot = flight.shot;
    passing = !shot;
    // Enters this kick as a case without a fault. If the whistle comes, Hear adds the hit.
    Count("whistled though shown onside", false);
    if (shot) Count("offsides at a shot", false);
    if (!setPiece) return;
    // Whoever kicks with the left stands on the right, and the other way round.
    const Vec3 standing = JointsOf(state, setup, flight.from).at[kicker.body.act.left ? RightFoot : LeftFoot];
    Count("set piece: fewer than two steps", takerSteps < 2);
    Count("set piece: standing foot not by the ball",
          Distance(standing.Flat(), flight.start.Flat()) > 0.45f || standing.z > 0.15f);
    for (int man = 0; man < state.Count(); ++man)
        if (wall >> man & 1)
            Count("wall: a man has left his place",
                  Distance(state.players[man].position, setup.players[man].start) > 0.1f);
    // The wall is watched further just for a shot, in which case SeeWall takes its men out one by
    // one.
    if (!flight.shot) wall = 0;
}

/// Whether a mate stands in the way of what the player has kicked.
void Critic::SeeFlight(const State& state) {
    const Play& play = state.play;
    // Begins with the kick and lasts over the frames until somebody else touches the ball or
    // something ends its flight.
    flies |= play.flight.answered && play.flight.frame == state.frame;
    if (!flies) return;
    // `dead` is still that of the frame before, because Hear renews it later.
    bool stopped = false, ends = dead;
    for (int i = 0; i < state.eventCount; ++i) {
        const Event& event = state.events[i];
        stopped |= event.kind == Event::BodyHit && state.TeamOf(event.player) == 0;
        // Relies on the order of the event kinds: the woodwork and all that come after it end the
        // flight.
        ends |= event.kind == Event::BodyHit || event.kind >= Event::Woodwork;
    }
    const int first = play.lastToucher;
    if (first == question.player && !ends) return;
    flies = false;
    const bool byMate = first != question.player && state.TeamOf(first) == 0;
    // No mate should touch a shot. A pass is meant for one, so there it counts only if it hits his
    // body and doesn't become his.
    if (shot)
        Count("shots that a mate stops", stopped || byMate);
    else
        Count("passes that bounce off a mate", stopped && play.owner != first);
}

// Reached from the next question or from the report of the arrival, whichever comes first.
// Clearing `passing` at the end keeps the pass from being counted twice.
void Critic::SeeArrival(const State& state) {
    const Player& receiver = state.players[state.play.lastToucher];
    const bool runs = Onwards(receiver) > 3;
    if (intoSpace) Count("passes into space taken in the stride", runs && FacesGoal(receiver));
    // The last 40 m begin at x = 15, as the line is at 55.
    if (state.ball.position.x > 15) Count("passes in the last 40 m taken running at the goal", runs);
    Count("passes that arrive", true);
    passing = false;
}

void Critic::SeeGoal(const State& state, const Setup& setup, int assist) {
    const Play& play = state.play;
    const auto isIn = [&](Action action) {
        return play.scorer >= 0 && state.players[play.scorer].body.act.action == action;
    };
    Count("goals: headers", play.flight.header);
    if (level.situation.starts_with("corner")) Count("goals in corner levels: headers", play.flight.header);
    Count("goals: bicycle kicks", isIn(Action::BicycleKick));
    Count("goals: diving headers", isIn(Action::DivingHeader));
    Count("goals: the hero's", play.scorer == setup.hero);
    // A mark counts if it is less than a second old and not older than the last kick. The keeper's
    // marks of this very frame are in, since his check runs before the reports are heard.
    const auto isRecent = [&](int seen) {   // what he has saved before is over
        return state.frame - seen < FramesPerSecond && seen >= kickFrame;
    };
    Count("goals through the keeper's trunk or head", isRecent(throughKeeper));
    const bool isTurned = isRecent(state.players[state.First(1)].touchFrame);   // off his hands
    Count("goals that seem to go through him", isRecent(hiddenByKeeper) && !isTurned);
    // Goals that did not pass close to him are no cases here, or they would water the share down.
    if (isRecent(passedNear)) Count("goals close beside a keeper who never moved", stoodStill);
    Count("goals that he seems to hold", isRecent(seemsHeld));
    const bool byMate = play.scorer >= 0 && play.scorer != question.player;
    // Nobody was asked if the round had no answer yet, or if a mate scored from what was not meant
    // as a shot.
    Count("goals that nobody was asked for", play.answers == 0 || (byMate && !shot));
    if (passer >= 0 && play.scorer == question.player)
        Count("first-time goals: wrong assist", assist != setup.players[passer].id);
}

/// The ball's way to his foot or head and off it.
void Critic::SeeOwnBody(const State& state, const Setup& setup, Vec3 before) {
    // The body is watched before the kick and for 25 frames after it, and the verdict falls at the
    // end of that time. A new kick within it moves the end, so the former one gets no verdict of
    // its own.
    constexpr int Around = 25;   // frames before and after his touch
    const Vec3 ball = state.ball.position;
    const int man = question.player;
    const bool isNear = state.inHands < 0 && Distance(ball, state.players[man].position) < 2.5f;
    const bool isWatched = !kicked || state.frame <= kickFrame + Around;
    const std::initializer_list<int> trunkHeadAndThighs = {0, 1, 2, 3, 4, 9, 15};
    if (isNear && isWatched && GoesThroughOneOf(trunkHeadAndThighs, BodyOf(state, setup, man), before, ball))
        throughSelf = state.frame;
    if (state.frame == kickFrame + Around)
        Count("kicks through the kicker's own body", throughSelf >= kickFrame - Around);
}

void Critic::SeeKeeper(const State& state, const Setup& setup, Vec3 before) {
    constexpr int Caught = 8;                                  // frames at his hands, so that it looks caught
    constexpr float Reach = 1.6f, Twitch = 0.25f, Comes = 4;   // m
    const Vec3 ball = state.ball.position;
    const int keeper = state.First(1);
    if (state.inHands == keeper) {
        // The whole ball has to be over: its middle lies beyond the line by its radius and 6 cm
        // more. Once seen, this stays until the end of the round.
        isHeldBehind |= ball.x > setup.keys.pitchHalfW + 0.06f + setup.ballRules.radius;
        if (state.play.phase == Phase::Over) Count("balls that he holds behind his line", isHeldBehind);
        return;
    }
    const Vec3 place = state.players[keeper].position;
    // Beyond 4 m his hands are forgotten. Empty hands mean that the ball has yet to come near, and
    // the next approach notes them afresh.
    if (Distance(ball, place) > Comes) return void(handsBefore = {});
    const Limbs limbs = BodyOf(state, setup, keeper);
    const std::array<Vec3, 2> hands{limbs[8].a, limbs[14].a};
    if (handsBefore == std::array<Vec3, 2>{}) handsBefore = hands;
    // True in the frame in which the ball passes him on its way to the goal. He stood still if
    // neither hand has gone 25 cm since the ball came within 4 m.
    if (before.x < place.x && ball.x >= place.x && Distance(ball.Flat(), place.Flat()) < Reach) {
        passedNear = state.frame;
        stoodStill =
            Distance(hands[0], handsBefore[0]) < Twitch && Distance(hands[1], handsBefore[1]) < Twitch;
    }
    if (GoesThrough(limbs, before, ball)) throughKeeper = state.frame;
    if (HidesFromShooter(limbs, place, before, ball)) hiddenByKeeper = state.frame;
    // Counts frames in a row, and a single one away from his hands begins anew. From the eighth on
    // it looks like a catch.
    atHand = IsAtHand(limbs, ball) ? atHand + 1 : 0;
    if (atHand >= Caught) seemsHeld = state.frame;
}

void Critic::SeeDive(const State& state) {
    constexpr int Longest = 75;                // frames from his feet to the ball
    constexpr float Beside = 0.8f;             // m
    constexpr float Aside = 0.3f;              // m that his hands go, at least
    constexpr float Far = 3.5f, Fast = 6.5f;   // m, m/s of his hips, at most
    const Player& keeper = state.players[state.First(1)];
    const ActionProgress& act = keeper.body.act;
    const bool dives = act.action == Action::Dive;
    // A dive is judged in its first frame, when its contact is already planned, and so counts
    // once.
    if (dives && act.start == state.frame) {
        Count("dives in which he hovers", act.contact - act.start > Longest);
        const Vec2 flight = Unit(state.ball.velocity.Flat());
        // Which side of him the ball passes, seen along its flight; the next line measures the
        // same for the point his hands go to. If the ball passes at -1.5 and his hands go to -0.2,
        // they reach 0.2 m to the right side, less than the 0.3 m asked for. Hands that go the
        // wrong way come out negative and count too.
        const float ball = Cross(flight, (state.ball.position - act.from).Flat());
        const float hands = Cross(flight, (act.ball - act.from).Flat());
        if (act.inVain) Count("beaten men who drop where they stand", hands * (ball < 0 ? -1 : 1) < Aside);
    }
    // Waits for the landing, as the way he has covered is complete by then.
    if (dives && act.landing == state.frame)
        Count("dives that no man can do",
              Distance(keeper.position.Flat(), act.from.Flat()) > Far || Length(act.push) > Fast);
    const auto isWoodwork = [](const Event& event) { return event.kind == Event::Woodwork; };
    // Below 2 m it is taken as a post and not the bar, and a positive x means the goal he keeps.
    const bool isPost = std::ranges::any_of(std::span(state.events).first(state.eventCount), isWoodwork) &&
                        state.ball.position.x > 0 && state.ball.position.z < 2;
    const float aside = std::fabs(state.ball.position.y - keeper.position.y);
    // If the ball comes almost straight at him, within 0.8 m, he has no need to dive.
    if (isPost && shot && state.play.lastToucher == question.player && aside > Beside)
        Count("shots against a post that he only watches", !dives);
}

/// A ball off his hands that nobody has a second later: whoever only looks after it makes people laugh.
void Critic::SeeDropped(const State& state) {
    constexpr float Near = 8;   // m
    const int keeper = state.First(1);
    const Player& man = state.players[keeper];
    const ActionProgress& act = man.body.act;
    const char* what = "balls that he drops and only looks after";
    if (man.touchFrame == state.frame) {
        // He has it again before the second was over, so the earlier touch was no drop. The new
        // one may start another.
        if (droppedFrame) Count(what, false);
        const bool lies = act.action == Action::Dive;   // he has to get up first
        droppedFrame = state.inHands < 0 && !lies ? state.frame : 0;
    }
    // A second without another touch of his has passed; now it shows whether the ball is still
    // about.
    if (!droppedFrame || state.frame < droppedFrame + FramesPerSecond) return;
    const bool isStillLoose =
        state.play.lastToucher == keeper && !dead && Distance(state.ball.position, man.position) < Near;
    // An act whose contact lies after the drop is aimed at this ball, even if he hasn't reached it
    // yet.
    const bool goesForIt = TouchesBall(act.action) && act.contact > droppedFrame;
    Count(what, isStillLoose && !goesForIt);
    droppedFrame = 0;
}

/// Of men who have not just kicked the ball and are not about to.
void Critic::SeeLegs(const State& state, const Setup& setup, Vec3 before) {
    constexpr float Fast = 10;   // m/s
    const Vec3 ball = state.ball.position;
    // Comes before the returns below, or a bounce of a slow ball would be missed.
    for (int i = 0; i < state.eventCount; ++i)
        if (state.events[i].kind == Event::BodyHit) bounced = state.frame;
    if (throughLeg || state.inHands >= 0 || Distance(before, ball) < Fast * FrameTime) return;
    if (state.frame < bounced + 5) return;   // it is on its way out of somebody
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        // Negative once the contact of his act is past, so an old act doesn't excuse him.
        const int toContact = player.body.act.contact - state.frame;
        const bool plays = state.frame < player.touchFrame + 25 || (toContact >= 0 && toContact < 5);
        if (plays || Distance(player.position.Flat(), ball.Flat()) > 2) continue;
        throughLeg |= GoesThroughLeg(BodyOf(state, setup, man), before, ball);
    }
    // Comes about once a round, because the mark set here makes later frames return early. A round
    // without one is entered at its end.
    if (throughLeg) Count("rounds with a fast ball through a leg", true);
}

void Critic::SeeJumps(const State& state, const Setup& setup) {
    constexpr float High = 0.06f;   // m
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        const uint32_t bit = 1u << man;
        const bool jumps = player.position.z > 0 && player.body.act.action != Action::Dive;
        // The bit tells who was off the ground in the frame before, so just the first frame of a
        // jump is looked at. If his lowest point is more than 6 cm up by then, the take-off was
        // skipped.
        if (jumps && !(inAir & bit))
            Count("jumps that begin in the air", AboveGrass(BodyOf(state, setup, man)) > High);
        inAir = jumps ? inAir | bit : inAir & ~bit;
    }
}

void Critic::SeeRebound(const State& state) {
    const Play& play = state.play;
    const int man = play.lastToucher;
    const bool isTouched = man >= 0 && state.players[man].touchFrame == state.frame;
    // The exchange gives the rebound as it stood in the frame before. The parry itself is thus not
    // taken for a rebound played, and the touch is judged by what it met.
    if (std::exchange(rebounds, play.parried || play.shotTurned) && isTouched && state.TeamOf(man) == 0)
        Count("rebounds played by an offside man", offsideAtShot >> man & 1);
    // Kept while the shot flies, and renewed after the test above, so that a rebound is measured
    // by who was offside at the shot.
    if (play.flight.open && play.flight.shot) offsideAtShot = play.flight.offside;
}

void Critic::SeeWall(const State& state, const Setup& setup) {
    for (int man = 0; man < state.Count(); ++man) {
        // Half a metre before the ball is level with him his bit is taken out, so that each man is
        // looked at once, at the moment that matters.
        if (!(wall >> man & 1) || state.ball.position.x < state.players[man].position.x - 0.5f) continue;
        wall &= ~(1u << man);
        const Joints joints = JointsOf(state, setup, man);
        if (state.play.flight.open)
            Count("wall: a man on the grass as the shot passes",
                  std::min(joints.at[LeftFoot].z, joints.at[RightFoot].z) < 0.34f);
    }
}

void Critic::SeeMen(const State& state, const Setup& setup) {
    const Play& play = state.play;
    const Vec3 ball = state.ball.position;
    const float speed = Length(state.ball.velocity);
    const bool isLoose = play.owner < 0 && state.inHands < 0 && play.answers > 0 && !play.endFrame && !dead;
    // Every tenth frame is enough for a share, and poses are not needed for it.
    if (isLoose && ball.z < 1 && speed < 6 && state.frame % 10 == 0) {
        constexpr float At = 2.5f;   // m
        const auto isAtBall = [&](const Player& player) {
            return Distance(player.position.Flat(), ball.Flat()) < At;
        };
        // Our men come first in the list, up to the end of team 0.
        const auto ours = std::span(state.players).first(state.End(0));
        Count("loose balls: frames with three mates at one", std::ranges::count_if(ours, isAtBall) > 2);
    }
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        const float way = Distance(player.position.Flat(), ball.Flat());
        if (way < 1.3f && speed > 3 && state.inHands < 0 && !dead && !throughBody) {
            const Joints joints = JointsOf(state, setup, man);
            // From the hips to the skull is the trunk with the head. As soon as the ball is within
            // 14 cm of that line the round is marked, and no more poses are made for this
            // question.
            throughBody = FromLine(ball, joints.at[Hips], joints.Skull()) < 0.14f;
            if (throughBody) Count("rounds with the ball inside a trunk or head", true);
        }
        const bool isAtGoal = std::fabs(player.position.x) > 53 && std::fabs(player.position.y) < 6;
        if (isAtGoal && !inNet) {
            inNet = IsInNet(BodyOf(state, setup, man));
            if (inNet) Count("rounds with a man half through a net or post", true);
        }
        const bool loose = play.owner < 0 && !play.endFrame && play.answers > 0 && speed < 4 && ball.z < 1;
        const bool idle = state.TeamOf(man) == 0 && player.onFeet && player.intent.action == Action::None;
        const int chaser = play.teams[0].chaser;
        const bool mateActs = chaser >= 0 && state.players[chaser].intent.action != Action::None;
        // Frames in a row in which a mate with nothing to do stands by a slow, loose ball. Any
        // interruption sets him back to 0, also when the chaser has begun to act. At 40 the round
        // is marked, once for all men.
        besideBall[man] = loose && idle && !mateActs && way < 1.2f ? besideBall[man] + 1 : 0;
        if (besideBall[man] == 40 && !std::exchange(ignoredBall, true))
            Count("rounds in which a mate ignores a slow ball", true);
        // Samples every fiftieth frame, and arms are judged in plain running alone; during an act
        // they may go up.
        if (state.frame % 50 != 0 || Length(player.velocity) < 5 || player.body.act.action != Action::None)
            continue;
        const Joints joints = JointsOf(state, setup, man);
        Count("running frames with a wrist above the shoulder",
              joints.at[LeftHand].z > joints.at[LeftArm].z || joints.at[RightHand].z > joints.at[RightArm].z);
    }
    if (play.scorer >= 0 && state.frame > play.goalFrame + 50 && state.frame % 10 == 0)
        Count("celebration frames without a gesture",
              state.players[play.scorer].body.act.action == Action::None);
}

/// The game looks into the scorer's face, in a wide window so far to each side. Whoever would stand before
/// him or close behind him isn't shown, and far behind him a man is small.
bool Critic::IsInCelebration(const State& state, Vec2 place) const {
    constexpr float Away = 8, Half = 5.6f, Behind = 4, Far = 8;   // m
    // Points from the scorer away from the camera, so that depth grows behind him.
    const Vec2 ahead = state.play.toCamera * -1;
    const Vec2 off = place - state.players[state.play.scorer].position.Flat();
    const float depth = Dot(off, ahead);
    // The camera is taken to be 8 m before him, where the window reaches 5.6 m to each side of
    // him. It widens with the distance: 4 m behind him it is 5.6 * 12 / 8 = 8.4 m.
    return depth > Behind && depth < Far && std::fabs(Cross(ahead, off)) < Half * (Away + depth) / Away;
}

void Critic::SeeCelebration(const State& state) {
    const Play& play = state.play;
    const int since = state.frame - play.goalFrame;
    // Looks at every tenth frame from 60 to 250 after the goal. The two moments below are
    // multiples of ten inside that range, or they would be skipped.
    if (play.scorer < 0 || !play.goalFrame || since < 60 || since > 250 || since % 10) return;
    const Vec2 scorer = state.players[play.scorer].position.Flat();
    Count("celebrations: frames with the referee",
          IsInCelebration(state, state.officials[0].position.Flat()));
    const char* after = since == 150
                            ? "celebrations: alone after a second"   // since the camera turned to him
                        : since == 250 ? "celebrations: alone after two seconds"
                                       : nullptr;
    if (!after) return;
    // Stays at 99 if there is no other mate, which counts as alone.
    float nearest = 99;
    for (int mate = 0; mate < state.End(0); ++mate)
        if (mate != play.scorer)
            nearest = std::min(nearest, Distance(state.players[mate].position.Flat(), scorer));
    Count(after, nearest > 4);
}

void Critic::SeeEnd(const State& state) {
    const Play& play = state.play;
    // The exchange lets the last answer be settled once, in the first frame after the decision.
    if (play.endFrame && !std::exchange(decided, true)) Count("answer never kicked", !kicked);
    const bool ours = play.owner >= 0 && state.TeamOf(play.owner) == 0 && !play.ballOut;
    const bool inGoal = play.inNet && state.ball.position.x > 0;
    // Looked at in every frame from the decision to the end, and one is enough. Offside is left
    // out, since the ball may well be ours then.
    if (decided && !play.won && play.cause != Cause::Offside && (ours || inGoal)) ourBallAtEnd = true;
    if (play.phase != Phase::Over) return;
    Count("over before the first decision", play.answers == 0);
    if (!play.won) Count("lost with the ball ours or in the goal", ourBallAtEnd);
    Count("rounds of eight or more swipes", play.answers >= 8);
    Count("touch or commentary after goal, out or offside", lateWord);
    // These four enter their hit when it happens. The miss is added here, so that the share is one
    // of rounds.
    if (!throughBody) Count("rounds with the ball inside a trunk or head", false);
    if (!throughLeg) Count("rounds with a fast ball through a leg", false);
    if (!inNet) Count("rounds with a man half through a net or post", false);
    if (!ignoredBall) Count("rounds in which a mate ignores a slow ball", false);
}

void Critic::Hear(const Match& match) {
    const State& state = match.Now();
    for (const Report& report : match.Events()) {
        // `dead` is renewed at the end of this function, so the reports that come with the goal or
        // the whistle itself are not late. The range relies on the order of the reports.
        lateWord |= dead && (report.op == Op::LastTouch ||
                             (report.op >= Op::PassArrived && report.op <= Op::Intercepted));
        if (report.op == Op::Offside) {
            // The marks are those that the last question showed. A whistle against a man without
            // one contradicts the picture.
            Count("whistled though shown onside", !(question.offside >> state.play.lastToucher & 1));
            if (state.play.flight.shot) Count("offsides at a shot", true);
        }
        if (report.op == Op::KickedAway) clearedFrame = frame;
        // An arrival clears `passing`, so that the end of the round in the same list no longer
        // makes it a lost pass.
        if (report.op == Op::PassArrived && passing) SeeArrival(state);
        if (report.op == Op::LastDitchBegins) passer = -1;
        if (passing && (report.op == Op::LastDitchBegins || report.op == Op::GameOver)) {
            Count("passes that arrive", false);
            passing = false;
        }
        if (report.op == Op::LastDitchEnds) Count("lost balls won back", !state.play.endFrame);
        if (report.op == Op::ScoreChanged) SeeGoal(state, match.Settings(), report.values[1]);
    }
    const bool isOurs = state.play.owner >= 0 && state.TeamOf(state.play.owner) == 0;
    // Settled as soon as the ball is ours, or after 100 frames without that. A frame of 0 means
    // that none is waiting.
    if (clearedFrame && (isOurs || frame > clearedFrame + 100)) {
        Count("cleared balls that are ours within a second", isOurs);
        clearedFrame = 0;
    }
    dead = state.play.ballOut || state.play.inNet || state.play.result.offside;
}

// The order matters. The kick comes first, as the flight, the wall and the body checks read its
// marks; the keeper comes before the reports, since a goal among them asks what he did in this
// frame; the end comes last and sums up.
void Critic::Stepped(const Match& match) {
    const State& state = match.Now();
    frame = state.frame;
    // Where the present owner got the ball, for the question whether he has run past an open goal.
    if (state.play.ownedSince == frame) taken = state.ball.position.Flat();
    if (!kicked) SeeKick(state, match.Settings());
    SeeFlight(state);
    if (kicked && state.play.answers > 0) SeeWall(state, match.Settings());
    SeeMen(state, match.Settings());
    // The ball's way during this frame runs from here to its place now. Testing the stretch and
    // not the point finds a fast ball that is before a body in one frame and behind it in the
    // next.
    const Vec3 before = std::exchange(ballBefore, state.ball.position);
    SeeOwnBody(state, match.Settings(), before);
    SeeKeeper(state, match.Settings(), before);
    SeeLegs(state, match.Settings(), before);
    SeeJumps(state, match.Settings());
    SeeRebound(state);
    SeeDropped(state);
    SeeDive(state);
    Hear(match);
    SeeCelebration(state);
    SeeEnd(state);
}

// The levels are fetched here, before the rounds begin on their threads, so the first call has to
// come from the main thread. Each round has a Critic of its own, but both threads add to the one
// tally.
void Criticise(Tally& tally, bots::Habit habit, int rounds) {
    const auto watch = [&](std::span<const CareerLevel> levels, const char* won) {
        ForEachRound(levels, rounds, [&](const CareerLevel& level, int seed) {
            Critic critic(tally, level, seed);
            tally.Add(won, PlayRound(level, seed, habit, &critic));
        });
    };
    watch(CareerLevels(), "won");
    // Relies on the daily challenge being the first of the side events.
    watch(SideEvents().front().levels, "daily challenges won");
}

void PrintCritique(int rounds, bots::Habit habit) {
    Tally tally;
    Criticise(tally, habit, rounds);
    std::printf(
        "\nWhat a spectator sees of the %s player, who wins %.1f %%, and %.1f %% of the daily challenges;"
        " level/seed@frame\n",
        bots::NameOf(habit).data(), tally.Of("won").Percent(), tally.Of("daily challenges won").Percent());
    for (const auto& [name, least, most] : Critic::Bounds()) {
        const Tally::Share share = tally.Of(name);
        // Both limits are included. Whatever is outside gets an exclamation mark in the list.
        const bool good = share.Percent() >= least && share.Percent() <= most;
        std::printf("%-50s %5.1f %% of %5ld  %3g-%-3g %s", name, share.Percent(), share.cases, least, most,
                    good ? " " : "!");
        // Spreads up to three examples over all that are known: of 10 it shows numbers 0, 3 and 6,
        // of 2 both. With none the loop doesn't run, so there is no division by 0.
        const std::size_t known = share.examples.size(), shown = std::min<std::size_t>(known, 3);
        for (std::size_t i = 0; i < shown; ++i) std::printf(" %s", share.examples[i * known / shown].c_str());
        std::printf("\n");
    }
}
