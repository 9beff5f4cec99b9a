/*
 * Turns an eye, a moment and a wish into an aim, and gives the resulting picture a number so that
 * eyes can be compared. AimAt collects the points that the shot must hold and fits direction and
 * lens around them; WorthOf begins with that aim, then sums rewards and costs in one scale.
 * FaultsOf instead checks a picture whose direction and lens are already set, by way of SightOf.
 * Men listed in `hidden` are skipped both as obstacles and as faults, so a change to that list
 * changes later results. The goal is taken to stand at positive x throughout.
 */
#include "game/match/replay/PictureJudge.h"

#include <algorithm>
#include <cmath>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"

namespace {

using Common::Extentions::ToXZVector;
using Kind = ReplayShot::Kind;

// AimAt fits its points into this band, 0.76 of the height; ShareOutside forgives another 0.06 at
// either end.
constexpr float lowestShown = 0.10f, highestShown = 0.86f;   // of what a picture holds, shares of its height
constexpr float narrowest = 0.07f;                           // and from its sides

/// He is about to strike, or has just done so.
bool IsAtFoot(const Footage::Moment& now, const Figure& man) {
    return rt::Length(now.ball - man.hips) < 4;
}

float ShareOfLawn(rt::Vec3 eye, const Aim& aim) {
    // The lawn ends at the foot of the boards, so the angle down to it, less the pitch, gives its
    // height in the picture. An eye 2 m up, 20 m from the boards, with level pitch and a half of
    // 0.25 gives 0.5 - 0.1 / 0.25 / 2 = 0.3.
    const float away = Court::WayToBoards(eye, {std::sin(aim.yaw), 0, std::cos(aim.yaw)});
    return rt::Clamp01(0.5f + std::tan(-std::atan(eye.y / away) - aim.pitch) / aim.half / 2);
}

/// In other shots the ball comes and goes.
bool FollowsBall(const ShotWish& wish) {
    return wish.kind == Kind::Way || wish.kind == Kind::Net;
}

/// A ball in the net, seen beside the goal or over it.
bool SeemsToMiss(rt::Vec3 eye, rt::Vec3 ball) {
    constexpr float frame = 0.2f;   // a ball behind it is not seen to be in
    // How far along the line from eye to ball the goal's plane lies: with the eye 10 m before it
    // and the ball 1 m behind, 10/11. Zero or less means that the plane is not ahead on that line.
    const float share = (Court::pitchHalfW - eye.x) / (ball.x - eye.x);
    if (ball.x < Court::pitchHalfW || share <= 0) return false;
    const rt::Vec3 at = rt::Lerp(eye, ball, share);
    return std::abs(at.z) > Court::goalHalfWidth - frame || at.y > Court::goalHeight - frame;
}

/// Of the goal.
bool IsBehindFrame(rt::Vec3 eye, rt::Vec3 point) {
    constexpr float thick = 0.2f;
    const float share = (Court::pitchHalfW - eye.x) / (point.x - eye.x);
    // Written as a negation so that the NaN from an eye and a point both in the goal's plane is
    // refused too.
    if (!(share > 0 && share < 1)) return false;
    const rt::Vec3 at = rt::Lerp(eye, point, share);
    const float aside = std::abs(at.z) - Court::goalHalfWidth, above = at.y - Court::goalHeight;
    // First a post, up to the bar's outer edge, then the bar, out to the posts' outer edges.
    // Through the open mouth both distances are well below zero and neither test holds.
    return (std::abs(aside) < thick && above < thick) || (std::abs(above) < thick && aside < thick);
}

/// Near ones cut the picture in two.
float WidthOfPosts(const Sight& sight) {
    // A share of the width that each post may take for nothing; just the excess is summed.
    constexpr float slim = 0.03f;
    float width = 0;
    for (const float z : {-Court::goalHalfWidth, Court::goalHalfWidth}) {
        const rt::Vec3 post = sight.See({Court::pitchHalfW, sight.eye.y, z});
        if (post.z > 0.2f && post.x > -0.05f && post.x < 1.05f)
            width += std::max(2 * Court::postRadius / post.z * sight.toWidth - slim, 0.f);
    }
    return width;
}

}   // namespace

// `story` and `around` are kept as references and must outlive the judge, while `footage` is read
// here alone. The set piece is told from the ball's speed five moments before the strike, or at
// the first moment if there are fewer.
PictureJudge::PictureJudge(const Footage& footage, const GoalStory& story, float aspect,
                           const ReplaySurroundings& around)
    : story(story),
      aspect(aspect),
      around(around),
      post(std::copysign(Court::goalHalfWidth, footage.moments[story.goal].ball.z)),
      isSetPiece(rt::Length(footage.moments[std::max(story.strike - 5, 0)].velocity) < 1) {}

bool PictureJudge::MayStandAt(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now) {
    if (std::abs(eye.x) > 59.6f || std::abs(eye.z) > 37 || rt::Length(eye - now.ball) < 0.7f) return false;
    // `net` is the depth at which the goal ends. From just before the goal line onwards, a shot
    // that follows the ball needs an eye behind that, and other shots need one beside the posts,
    // so that it never stands within the goal.
    constexpr float apart = 0.4f, net = Court::pitchHalfW + Court::goalDepth;
    if (eye.x < Court::pitchHalfW - apart) return true;
    // From beside the goal one doesn't see whether the ball is in.
    return FollowsBall(wish) ? eye.x > net + apart : std::abs(eye.z) > Court::goalHalfWidth + apart;
}

// --- What it holds

void PictureJudge::Held::AddMan(const Figure& man) {
    Add(man.skull + rt::Vec3{0, 0.14f, 0});
    for (const rt::Vec3 foot : man.feet) Add({foot.x, std::max(foot.y - 0.09f, 0.f), foot.z});
}

// AimAt and ShareOutside divide by the count, so each kind has to add at least one point. Add does
// not check the array's twelve places; the fullest case here, a ball at rest before a set piece,
// uses seven.
PictureJudge::Held PictureJudge::HeldBy(const ShotWish& wish, rt::Vec3 eye,
                                        const Footage::Moment& now) const {
    Held held;
    const Figure& man = now.men[wish.man];
    const auto addTowardsBall = [&](float most) {
        const rt::Vec3 chest = rt::Lerp(man.hips, man.skull, 0.5f), way = now.ball - chest;
        // Goes from the chest to the ball, but no farther than `most` times the aspect, as a wide
        // picture has more room. With 4 and an aspect of 1.5 that is 6 m: a ball 12 m off gives
        // the point halfway, one 3 m off the ball itself. The 0.01 prevents a division by zero.
        held.Add(chest + way * std::min(1.f, most * aspect / std::max(rt::Length(way), 0.01f)));
    };
    const auto addBall = [&] {   // all of it
        for (const rt::Vec3 aside : {rt::Vec3{0.25f, 0, 0}, {-0.25f, 0, 0}, {0, 0, 0.25f}, {0, 0, -0.25f}})
            held.Add(now.ball + aside);
    };
    switch (wish.kind) {
        case Kind::Pass:
            held.AddMan(man);
            addTowardsBall(4);
            break;
        case Kind::Strike:
            held.AddMan(man);
            if (isSetPiece && rt::Length(now.velocity) < 1)
                addBall();
            else
                addTowardsBall(2.2f);
            break;
        case Kind::Way:
            held.Add(now.ball);
            if (IsAtFoot(now, man))
                for (const rt::Vec3 part : {man.skull, man.hips}) held.Add(part);
            // Foot and top of the post on the ball's side; from behind the goal line they are not
            // asked for.
            if (eye.x < Court::pitchHalfW)
                for (const float height : {0.f, Court::goalHeight})
                    held.Add({Court::pitchHalfW, height, post});
            if (story.keeper >= 0) held.Add(now.men[story.keeper].hips);
            break;
        case Kind::Net:
            held.Add(now.ball);
            if (eye.x > Court::pitchHalfW)   // nothing else shows there that the ball is below the bar
                held.Add({Court::pitchHalfW, Court::goalHeight,
                          rt::Clamp(now.ball.z, -Court::goalHalfWidth, Court::goalHalfWidth)});
            if (story.keeper >= 0)
                for (const rt::Vec3 part : {man.skull, man.hips, man.hands[0], man.hands[1]}) held.Add(part);
            break;
        case Kind::Scorer:
            held.Add(man.hips - rt::Vec3{0, 0.75f, 0});
            held.Add(man.skull + rt::Vec3{0, 0.3f, 0});
            for (const rt::Vec3 hand : man.hands) held.Add(hand);
    }
    return held;
}

Aim PictureJudge::AimAt(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now) const {
    const Held held = HeldBy(wish, eye, now);
    rt::Vec3 middle;
    // A first guess at the direction; the true middle of the extent is found below, once the
    // points have been seen from here.
    for (int i = 0; i < held.count; ++i) middle += held.points[i] / float(held.count);
    const rt::Vec3 way = middle - eye;
    Aim aim{.yaw = std::atan2(way.x, way.z), .pitch = std::atan2(way.y, rt::Length(ToXZVector(way)))};
    // With this half and a shape of 1 the picture is one unit wide and high at distance one, so a
    // share less 0.5 is a tangent.
    aim.half = 0.5f;
    const Sight sight(eye, aim, 1);
    rt::Vec2 least{9, 9}, most{-9, -9};   // tangents from the middle
    for (int i = 0; i < held.count; ++i) {
        const rt::Vec3 seen = sight.See(held.points[i]);
        least = {std::min(least.x, seen.x - 0.5f), std::min(least.y, seen.y - 0.5f)};
        most = {std::max(most.x, seen.x - 0.5f), std::max(most.y, seen.y - 0.5f)};
    }
    const float depth = std::max(Dot(now.men[wish.man].hips - eye, sight.ahead), 1.f);
    // The largest of three demands wins: room for the height, room for the width, and a man of
    // 1.85 m no taller than wished. At 20 m and a wish of 0.5 the last is 0.0925; points that span
    // 0.38 upwards need 0.38 / 0.76 / 2 = 0.25, so he appears smaller than wished.
    const float wanted =
        std::max({(most.y - least.y) / (highestShown - lowestShown) / 2,
                  (most.x - least.x) / (1 - 2 * narrowest) / 2 / aspect, 1.85f / depth / wish.height / 2});
    // The longest lens gives the lower bound. Where the widest is still too narrow, points stay
    // outside, and WorthOf charges for them through ShareOutside.
    aim.half = rt::Clamp(wanted, std::tan(wish.longest / 2 * degree) * around.lens,
                         std::tan(wish.widest / 2 * degree) * around.lens);
    aim.yaw += std::atan((least.x + most.x) / 2);
    // The band's middle is at 0.48, not 0.5, so the aim goes up by 0.02 of the height. That needs
    // the final `half`, hence after the clamp.
    const float above = 0.5f - (lowestShown + highestShown) / 2;
    aim.pitch += std::atan((least.y + most.y) / 2 + above * 2 * aim.half);
    return aim;
}

// --- What it is worth

float PictureJudge::WorthOf(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now,
                            float towardsTouch) const {
    const Aim aim = AimAt(wish, eye, now);
    const Sight sight(eye, aim, aspect);
    const Figure& man = now.men[wish.man];
    const std::optional<Front> front = FrontOf(wish, sight, now);
    if (!front) return -1000;

    // The logarithm makes twice too large as bad as half as large, about 2.1 either way. The floor
    // of 0.02 keeps it finite when he is not in the picture and his height is 0.
    float worth = -3 * std::abs(std::log(std::max(HeightOf(wish, sight, now), 0.02f) / wish.height));
    worth -= 8 * std::max(ShareOfLawn(eye, aim) - 0.42f, 0.f);
    worth -= 6 * ShareOutside(HeldBy(wish, eye, now), sight);
    worth -= 4 * float(front->parts) + std::min(front->area, 3.f);
    worth -= (3 * float(front->hidesMan) + 1.2f * float(front->hidesBall)) * towardsTouch;
    worth -= 15 * WidthOfPosts(sight);

    const rt::Vec3 toEye = rt::Normalized(ToXZVector(eye - man.hips));
    // Capped at 0.8, so that within some 37 degrees of his face no direction is better than
    // another.
    if (wish.face > 0) worth += wish.face * std::min(Dot(rt::Normalized(ToXZVector(man.face)), toEye), 0.8f);
    const float away = rt::Length(ToXZVector(eye - man.hips));
    // The share is the scale of the boards behind him compared with his own: from 10 m, with 30 m
    // behind him, 0.25. It grows with a farther eye and with nearer boards.
    worth += (wish.kind == Kind::Strike ? 3.f : 2.f) * away / (away + Court::WayToBoards(man.hips, -toEye));

    if (wish.kind == Kind::Way) {
        worth += WorthOfWay(sight, Outline(sight, man));
        const float chest = sight.See(rt::Lerp(man.hips, man.skull, 0.6f)).x;
        if (IsAtFoot(now, man) && (chest < 0.08f || chest > 0.92f)) worth -= 12;
    }
    if (wish.kind == Kind::Scorer)   // arms stretched out
        worth += std::min(rt::Length(man.hands[0] - man.hands[1]), 1.4f);
    return worth;
}

/// Of the larger one, where keeper and striker share a picture.
float PictureJudge::HeightOf(const ShotWish& wish, const Sight& sight, const Footage::Moment& now) const {
    const auto heightOf = [&](int man) {
        const Outline shown(sight, now.men[man]);
        return shown.IsInPicture() ? shown.Length(aspect) : 0;
    };
    const bool isShared = wish.kind == Kind::Way && story.keeper >= 0;
    return std::max(heightOf(wish.man), isShared ? heightOf(story.keeper) : 0);
}

float PictureJudge::ShareOutside(const Held& held, const Sight& sight) const {
    int outside = 0;
    for (int i = 0; i < held.count; ++i) {
        const rt::Vec3 seen = sight.See(held.points[i]);
        outside += seen.z < 0.2f || seen.x < 0.02f || seen.x > 0.98f || seen.y < lowestShown - 0.06f ||
                   seen.y > highestShown + 0.06f;
    }
    return float(outside) / float(held.count);
}

/// None when somebody stands where the eye is.
std::optional<PictureJudge::Front> PictureJudge::FrontOf(const ShotWish& wish, const Sight& sight,
                                                         const Footage::Moment& now) const {
    const Figure& man = now.men[wish.man];
    const rt::Vec3 chest = sight.See(rt::Lerp(man.hips, man.skull, 0.6f)), head = sight.See(man.skull),
                   ball = sight.See(now.ball);
    // What is farther away than both chest and ball can hide neither.
    const float farthest = std::max(chest.z, ball.z);
    Front front;
    const auto hide = [&](const Outline& one) {
        front.hidesMan |= one.Covers(chest) || one.Covers(head);
        front.hidesBall |= one.Covers(ball);
    };
    for (int other = 0; other < std::ssize(now.men); ++other) {
        if (other == wish.man || std::ranges::count(hidden, other) > 0) continue;
        const rt::Vec3 way = now.men[other].hips - sight.eye;
        // Tested before the depth, so that a man behind the eye rules the place out as well.
        if (Dot(way, way) < 1.3f * 1.3f) return {};
        const float depth = Dot(way, sight.ahead);
        if (depth < 0.3f || depth > farthest) continue;
        // A cheap test before the outline is built: half the picture's width at his depth, and 1 m
        // to spare for his body.
        if (std::abs(Dot(way, sight.right)) > depth * 0.5f / sight.toWidth + 1) continue;
        const Outline one(sight, now.men[other]);
        if (!one.IsInPicture()) continue;
        hide(one);
        front.parts += wish.kind == Kind::Way && one.IsCutToABust();
        front.parts += sight.See(now.men[other].skull).y > 1;
        // The striker may still hide others and count as a part, but his area costs nothing.
        if (other == story.striker) continue;
        const bool isCut = one.bottom < -0.03f || one.left < 0 || one.rightEdge > 1;
        // The first 0.02 is free, and a man cut by the lower edge or a side costs double: an area
        // of 0.12 gives 0.7 when whole, 1.4 when cut. WorthOf caps the sum at 3.
        front.area += (isCut ? 14.f : 7.f) * std::max(one.AreaInPicture() - 0.02f, 0.f);
    }
    for (const rt::Bounds& thing : around.things) {
        const Outline one(sight, thing);
        if (!one.IsInPicture() || one.depth > farthest) continue;
        hide(one);
        front.area += 14 * std::max(one.AreaInPicture() - 0.02f, 0.f);
    }
    front.hidesMan |= IsBehindFrame(sight.eye, man.skull) || IsBehindFrame(sight.eye, man.hips);
    return front;
}

/// Both posts, and all of him.
float PictureJudge::WorthOfWay(const Sight& sight, const Outline& striker) {
    float worth = 0, ends[2];
    for (const int post : {0, 1}) {
        const rt::Vec3 seen =
            sight.See({Court::pitchHalfW, 1, post ? Court::goalHalfWidth : -Court::goalHalfWidth});
        // Clamped to the picture's edges, so two posts beyond the same side add no width to the
        // goal.
        ends[post] = rt::Clamp01(seen.x);
        worth += seen.z > 0 && seen.x > 0 && seen.x < 1 ? 0.7f : 0;
    }
    worth += striker.IsInPicture() && striker.IsCutToABust() ? -1.5f : 2 * striker.ShareInPicture();
    return worth + std::abs(ends[0] - ends[1]);
}

// Adds to `ofMen` without clearing it, so counts build up over several calls; it needs a place for
// each man of the moment.
int PictureJudge::FaultsOf(const ReplayPicture& picture, const ShotWish& wish, const Footage& footage,
                           std::span<int> ofMen) const {
    constexpr float large = 0.3f, larger = 1.25f;   // shares of the picture's height, and of their own
    const Footage::Moment& now = footage.moments[size_t(picture.moment)];
    const Sight sight = SightOf(picture);
    const float height = HeightOf(wish, sight, now);
    for (int man = 0; man < std::ssize(now.men); ++man) {
        if (std::ranges::count(hidden, man) > 0) continue;
        const Outline one(sight, now.men[man]);
        // Both limits must be passed: where those it is about reach 0.5 he must exceed 0.625,
        // where they reach 0.2 he must exceed 0.3.
        const bool isLarge = one.IsInPicture() && one.Length(aspect) > std::max(large, larger * height);
        const bool hasNoHead = one.IsInPicture() && sight.See(now.men[man].skull).y > 1;
        // However many reasons apply, a man gains at most one per picture. A head above the upper
        // edge counts against anyone, even the man it is about.
        ofMen[size_t(man)] += hasNoHead || (isLarge && man != wish.man && !story.IsAbout(man)) ||
                              (FollowsBall(wish) && now.men[man].Hides(now.ball, sight.eye));
    }
    // Has to follow the loop, since the men are counted for every kind of shot.
    if (!FollowsBall(wish)) return 0;

    const auto misses = [&](rt::Vec3 point) {
        const rt::Vec3 seen = sight.See(point);
        return seen.z < 0.2f || std::min({seen.x, 1 - seen.x, seen.y, 1 - seen.y}) < 0.02f;
    };
    const rt::Vec3 ball = sight.See(now.ball);
    const bool losesBall =
        misses(now.ball) || std::ranges::any_of(around.things, [&](const rt::Bounds& thing) {
            return Outline(sight, thing).Covers(ball);
        });
    const Figure& striker = now.men[story.striker];
    // The striker is asked for until one moment after the strike; later he may leave the picture.
    const bool losesStriker =
        picture.moment <= float(story.strike) + 1 && misses(rt::Lerp(striker.hips, striker.skull, 0.5f));
    // The lost striker weighs two, the other faults one each, so 5 is the most and 0 means none
    // was found.
    return losesBall + 2 * losesStriker + SeemsToMiss(sight.eye, now.ball) + (height < large);
}

Sight PictureJudge::SightOf(const ReplayPicture& picture) const {
    // Pictures hold degrees, with a positive pitch looking down; an Aim holds radians with up as
    // positive, and the tangent of half the lens.
    return {picture.eye,
            {picture.yaw * degree, -picture.pitch * degree, std::tan(picture.lens / 2 * degree)},
            aspect};
}
