/*
 * Turns engine frames into plain positions of ball and men, and works out from these how a goal
 * came about. Footage::Read makes one moment of each frame, so a moment's number is also its
 * frame's place in the clip. Touches aren't read from anywhere: a jump in the ball's velocity with
 * a man close by counts as one. GoalStory::Read goes back through them from the goal to the strike
 * and the pass before it. Men keep one numbering throughout, players first, and a side is a range
 * of it.
 */
#include "game/match/replay/Footage.h"

#include <algorithm>
#include <utility>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/protocol/frame_generated.h"

namespace {

using Numbers = flatbuffers::Vector<float>;

// The engine's skeleton: each bone turns in its parent. At rest he holds out his arms and looks along -z.
constexpr int boneCount = 16;
// A parent comes before its children, so FigureAt can place the whole skeleton in one pass. The
// left foot hangs on 11, 10, 1 and 0 in turn.
constexpr std::array<int, boneCount> parentOfBone{0, 0, 1, 2, 2, 4, 5, 2, 7, 8, 1, 10, 11, 1, 13, 14};
constexpr std::array<rt::Vec3, boneCount> jointAtRest{{{0, 0, 0},
                                                       {0, 0.95f, 0},
                                                       {0, 1.10f, 0},
                                                       {0, 1.50f, 0},
                                                       {0.19f, 1.44f, 0},
                                                       {0.47f, 1.44f, 0},
                                                       {0.73f, 1.44f, 0},
                                                       {-0.19f, 1.44f, 0},
                                                       {-0.47f, 1.44f, 0},
                                                       {-0.73f, 1.44f, 0},
                                                       {0.10f, 0.92f, 0},
                                                       {0.10f, 0.50f, 0},
                                                       {0.10f, 0.09f, 0},
                                                       {-0.10f, 0.92f, 0},
                                                       {-0.10f, 0.50f, 0},
                                                       {-0.10f, 0.09f, 0}}};
enum Joint { Hips = 1, Head = 3, LeftHand = 6, RightHand = 9, LeftFoot = 12, RightFoot = 15 };

// `place` counts single numbers, not vectors: man 4 of a packed list begins at 12.
rt::Vec3 VectorAt(const Numbers& list, int place) {
    const auto at = static_cast<uint32_t>(place);
    return Common::Extentions::ToSceneVector({list[at], list[at + 1], list[at + 2]});
}

// `first` is where this man's rotations begin, four numbers to a bone: for man 2 it is 128, and
// his bone 3 begins at 140. Bone 0 simply stands at `place`; its own rotation isn't read.
Figure FigureAt(rt::Vec3 place, const Numbers& rotations, int first) {
    std::array<rt::Vec3, boneCount> at{place};
    std::array<rt::Quat, boneCount> turned{};
    for (int bone = Hips; bone < boneCount; ++bone) {
        const int parent = parentOfBone[bone];
        const auto number = static_cast<uint32_t>(first + bone * 4);
        // The step from parent to joint as it is at rest, swung by all the turns gathered down to
        // the parent. The bone's own turn is added afterwards, as it moves what hangs on the joint
        // and not the joint itself.
        at[bone] = at[parent] + turned[parent] * (jointAtRest[bone] - jointAtRest[parent]);
        turned[bone] = turned[parent] *
                       Common::Extentions::ToSceneQuaternion({rotations[number], rotations[number + 1],
                                                              rotations[number + 2], rotations[number + 3]});
    }
    return {.skull = at[Head] + turned[Head] * rt::Vec3{0, 0.17f, 0},
            .hips = at[Hips],
            .hands = {at[LeftHand], at[RightHand]},
            .feet = {at[LeftFoot], at[RightFoot]},
            .face = turned[Head] * rt::Vec3{0, 0, -1}};
}

// Half a turn about the upright axis, not a mirroring: x = -55 becomes 55, and a right foot
// remains a right foot.
void TurnRound(rt::Vec3& v) {
    v = {-v.x, v.y, -v.z};
}

void TurnRound(Footage::Moment& moment) {
    TurnRound(moment.ball);
    TurnRound(moment.velocity);
    for (Figure& man : moment.men)
        for (rt::Vec3* point :
             {&man.skull, &man.hips, &man.hands[0], &man.hands[1], &man.feet[0], &man.feet[1], &man.face})
            TurnRound(*point);
}

Footage::Moment MomentOf(const EngineMessages::FrameDetail& frame) {
    Footage::Moment moment;
    const Numbers& ball = *frame.BallPosRotation();
    moment.ball = VectorAt(ball, 0);
    // The velocity is in numbers 7 to 9, which a shorter list doesn't have.
    if (ball.size() >= 10) moment.velocity = VectorAt(ball, 7);
    // Without places or rotations nobody is added. Players must be added before officials, because
    // the ranges of the two sides count from the first man.
    const auto add = [&](const Numbers* places, const Numbers* rotations, int step, int count) {
        for (int man = 0; places && rotations && man < count; ++man)
            moment.men.push_back(FigureAt(VectorAt(*places, man * step), *rotations, man * boneCount * 4));
    };
    const Numbers* places = frame.PlayerPos();
    add(places, frame.PlayerRotation(), 3, places ? static_cast<int>(places->size()) / 3 : 0);
    if (const Numbers* officials = frame.OfficialPos())
        add(officials, frame.OfficialRotation(), 3, static_cast<int>(officials->size()) / 6);
    return moment;
}

// ---- The story ----

/// How much a touch has changed the ball's way, in m/s; 0: nobody of theirs was there.
struct Touch {
    int moment = -1, man = -1;
    float change = 0;
};

constexpr float reach = 0.9f;   // m, from a man's hands, feet or head to the ball

// The nearest player within reach, or -1. The officials stand behind both ranges and are never
// asked.
int ManAtBall(const Footage& footage, int moment) {
    const Footage::Moment& now = footage.moments[moment];
    int nearest = -1;
    float least = reach;
    for (int man = 0; man < std::max(footage.attackers[1], footage.defenders[1]); ++man) {
        if (const float away = now.men[man].DistanceTo(now.ball); away < least) least = away, nearest = man;
    }
    return nearest;
}

/// Those of one side before a moment, the last first. A shot or a pass changes the ball much more than a
/// touch on the run.
std::vector<Touch> TouchesBefore(const Footage& footage, int end, bool byAttackers, float leastChange) {
    std::vector<Touch> touches;
    // Goes backwards, comparing each moment's velocity with the one before. It ends at 1, since
    // moment 0 has nothing to be compared with.
    for (int moment = std::min(end, footage.Length() - 1); moment > 0; --moment) {
        const rt::Vec3 after = footage.moments[moment].velocity;
        const float change = rt::Length(after - footage.moments[moment - 1].velocity);
        if (change < leastChange) continue;
        const int man = ManAtBall(footage, moment);
        // A jump with nobody near, or with a man of the other side nearest, is no touch of this
        // side. The search then goes on with the very next moment.
        if (man < 0 || footage.IsAttacker(man) != byAttackers) continue;
        touches.push_back({moment, man, change});
        // One contact can bend the ball's way over several moments. With the loop's own step, a
        // touch at 300 is followed by a look at 289.
        moment -= 10;   // the same one
    }
    return touches;
}

constexpr float kick = 8, softTouch = 2.5f;   // m/s by which they change the ball's way

/// From the scorer's own on, if he is known: whoever is near when a defender turns his shot seems to have
/// struck it.
std::vector<Touch> TouchesOfGoal(const Footage& footage, int goal, int scorer) {
    // Four tries, the first with a result wins: the scorer by a kick, the scorer by a soft touch,
    // then anybody by a kick and by a soft touch.
    for (const int striker : {scorer, -1})
        for (const float leastChange : {kick, softTouch}) {
            std::vector<Touch> touches = TouchesBefore(footage, goal, true, leastChange);
            // Drops what came after the scorer's last touch: of men 4, 9, 7 with scorer 9, there
            // remain 9 and 7. If he isn't among them the list becomes empty, and the next try
            // follows.
            if (striker >= 0)
                touches.erase(touches.begin(), std::ranges::find(touches, striker, &Touch::man));
            if (!touches.empty()) return touches;
        }
    return {};
}

/// The defenders' first touch behind the attackers' last kick; 0 without one.
int WhenHeld(const Footage& footage) {
    const int end = footage.Length() - 1;
    const std::vector<Touch> kicks = TouchesBefore(footage, end, true, kick);
    std::vector<Touch> touches = TouchesBefore(footage, end, false, softTouch);
    // Both lists run from the last to the first, so kicks[0] is the last kick and, after this,
    // touches.back() the earliest touch behind it. The 0 for none makes GoalStory::Read give up.
    std::erase_if(touches,
                  [&](const Touch& touch) { return kicks.empty() || touch.moment <= kicks[0].moment; });
    return touches.empty() ? 0 : touches.back().moment;
}

}   // namespace

Figure Figure::Of(const Common::PlayerBoneHolder& man) {
    using enum Common::BoneName;
    const auto at = [&man](Common::BoneName bone) { return man.Bone(bone).Place().Position(); };
    // The skull is taken to lie 0.17 m beyond the neck, on the line from the hips, so it leans
    // with the man.
    const rt::Vec3 head = at(neck), hips = at(Common::BoneName::body);
    return {.skull = head + rt::Normalized(head - hips) * 0.17f,
            .hips = hips,
            .hands = {at(left_hand), at(right_hand)},
            .feet = {at(left_ankle), at(right_ankle)},
            .face = man.Forward()};
}

Figure Figure::Round(rt::Vec3 place) {
    // From 0.8 m below the place to 0.8 m above it. He has no direction to look in, so `face`
    // isn't set.
    const rt::Vec3 up{0, 0.8f, 0};
    return {.skull = place + up, .hips = place, .hands = {place, place}, .feet = {place - up, place - up}};
}

float Figure::DistanceTo(rt::Vec3 point) const {
    // Measured to six points and not to the limbs between them: a ball at the knee is as far away
    // as the foot or the hips.
    float least = rt::Length(skull - point);
    for (const rt::Vec3 part : {hips, hands[0], hands[1], feet[0], feet[1]})
        least = std::min(least, rt::Length(part - point));
    return least;
}

bool Figure::Hides(rt::Vec3 point, rt::Vec3 eye) const {
    constexpr float steps = 5, nearest = 0.3f, behind = 0.15f;
    const rt::Vec3 way = point - eye;
    const float away = rt::Length(way);
    // A cheap test by the hips alone spares most men the one below. With the point 10 m off, hips
    // 12 m along the line are out, and so are hips more than 1.3 m beside it.
    if (const float along = Dot(hips - eye, way) / away;
        along < nearest || along > away + 1 || rt::Length(hips - eye - way * (along / away)) > 1.3f)
        return false;
    // Tries six places from one end of a limb to the other against the line of sight. A part less
    // than 0.15 m short of the point doesn't count, so the foot that touches a ball doesn't hide
    // it.
    const auto hides = [&](rt::Vec3 from, rt::Vec3 to, float thick) {
        for (float step = 0; step <= steps; ++step) {
            const rt::Vec3 part = rt::Lerp(from, to, step / steps) - eye;
            const float along = Dot(part, way) / away;
            if (along > nearest && along < away - behind && rt::Length(part - way * (along / away)) < thick)
                return true;
        }
        return false;
    };
    const rt::Vec3 chest = rt::Lerp(hips, skull, 0.6f);
    return hides(hips, chest, 0.2f) || hides(chest, skull, 0.12f) || hides(hips, feet[0], 0.1f) ||
           hides(hips, feet[1], 0.1f) || hides(chest, hands[0], 0.07f) || hides(chest, hands[1], 0.07f);
}

Footage Footage::Read(std::span<const EngineFrame> frames, bool isTurned) {
    Footage footage;
    footage.isTurned = isTurned;
    if (frames.empty()) return footage;
    footage.moments.reserve(frames.size());
    for (const EngineFrame& frame : frames) {
        footage.moments.push_back(MomentOf(*frame));
        if (isTurned) TurnRound(footage.moments.back());
    }
    const auto* counts = frames.front()->Playercount();
    const int own = counts && counts->size() > 0 ? counts->Get(0) : 0,
              others = counts && counts->size() > 1 ? counts->Get(1) : 0;
    // With 11 men on either side these are 0 to 10 and 11 to 21. In a turned clip the player's own
    // side defends, so the ranges change places while the men keep their numbers.
    footage.attackers = {0, own};
    footage.defenders = {own, own + others};
    if (isTurned) std::swap(footage.attackers, footage.defenders);
    return footage;
}

std::optional<GoalStory> GoalStory::Read(const Footage& footage, int goal, int scorer, bool isOwn) {
    // In moments: 5 s and 0.35 s.
    constexpr int longestFlight = 500, apart = 35;
    constexpr float keeperAtHome = 9;   // m
    // The given goal is of no use in a held clip. The moment found here is also where the search
    // for the strike begins.
    if (footage.isTurned) goal = WhenHeld(footage);
    if (goal <= 0 || goal >= footage.Length()) return std::nullopt;
    GoalStory story{.goal = goal, .isSaved = footage.isTurned};

    // The man who scores an own goal isn't to be looked for among the attackers.
    const std::vector<Touch> touches = TouchesOfGoal(footage, goal, isOwn ? -1 : scorer);
    if (touches.empty() || goal - touches[0].moment > longestFlight) return std::nullopt;
    story.strike = touches[0].moment;
    story.striker = touches[0].man;
    // Only the touch right before the strike can be the pass. For a strike at 600 another man's
    // touch at 560 is one; at 570 it is too close.
    if (touches.size() > 1 && touches[1].man != story.striker && story.strike - touches[1].moment > apart) {
        story.pass = touches[1].moment;
        story.passer = touches[1].man;
    }
    const int keeper = footage.defenders[0];
    // The last touch by a defender other than the keeper becomes the strike. If the attacker
    // struck at 500 and the defender turned it at 560, the attacker's strike becomes the pass;
    // within 35 moments the pass found before stays.
    if (isOwn)
        for (const Touch& touch : TouchesBefore(footage, goal, false, softTouch)) {
            if (touch.moment <= story.strike) break;
            if (touch.man == keeper) continue;
            if (touch.moment - story.strike > apart) story.pass = story.strike, story.passer = story.striker;
            story.strike = touch.moment;
            story.striker = touch.man;
            break;
        }
    // The first test fails for a side without men, who would otherwise be looked up.
    if (keeper < footage.defenders[1] &&
        rt::Length(footage.At(goal, keeper).hips - Court::GoalCenter) < keeperAtHome)
        story.keeper = keeper;
    // A save is the keeper's to celebrate. If he wasn't near his goal this is -1, and there is no
    // story.
    story.celebrant = story.isSaved ? story.keeper : scorer >= 0 ? scorer : story.striker;
    return story.celebrant < 0 ? std::nullopt : std::optional(story);
}
