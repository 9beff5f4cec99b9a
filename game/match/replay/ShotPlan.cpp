#include "game/match/replay/ShotPlan.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/level/Court.h"
#include "game/match/replay/Sight.h"
#include "runtime/math/Quat.h"

namespace {

using Kind = ReplayShot::Kind;

constexpr float lowest = 0.10f, highest = 0.86f;   // of what a picture holds, as shares of its height
constexpr float narrowest = 0.07f;                 // and from its sides
constexpr size_t shortestPass = 42;                // pictures; a shorter one flashes by

/// What one shot is to show.
struct Wish {
    Kind kind;
    std::vector<float> moments;        // of each picture
    int man = 0;                       // who fills the picture
    float height = 0.5f;               // his, as a share of it
    float longest = 14, widest = 30;   // lenses, degrees
    float face = 0;                    // worth of seeing it
};

/// What a picture has to hold.
struct Held {
    std::array<rt::Vec3, 12> points;
    int count = 0;
    void Add(rt::Vec3 point) { points[count++] = point; }
};

rt::Vec3 Level(rt::Vec3 v) {
    return {v.x, 0, v.z};
}

std::vector<float> MomentsOf(float from, float to, auto speedAt) {
    std::vector<float> moments;
    for (float moment = from; moment < to;) {
        moments.push_back(moment);
        moment += speedAt(moment) / (Footage::secondsAMoment * ReplayShot::picturesASecond);
    }
    return moments;
}

/// Forwards and backwards, so it neither lags nor jerks.
void Smooth(std::vector<float>& values, float seconds) {
    const float share = 1 - std::exp(-1 / (seconds * ReplayShot::picturesASecond));
    for (size_t i = 1; i < values.size(); ++i) values[i] = rt::Lerp(values[i - 1], values[i], share);
    for (size_t i = values.size(); i-- > 1;) values[i - 1] = rt::Lerp(values[i], values[i - 1], share);
}

class Planner {
public:
    Planner(const Footage& footage, const GoalStory& story, float aspect, const ReplaySurroundings& around,
            const std::vector<ReplayShot>& seen)
        : footage(footage), story(story), aspect(aspect), around(around), seen(seen) {
        kick = Level(footage.moments[story.strike].ball);
        const rt::Vec3 in = footage.moments[story.goal].ball;
        target = {Court::pitchHalfW, in.y, rt::Clamp(in.z, -Court::goalHalfWidth, Court::goalHalfWidth)};
        toGoal = rt::Normalized(Level(target) - kick);
        isSetPiece = rt::Length(footage.moments[std::max(story.strike - 5, 0)].velocity) < 1;
        for (const ReplayShot& shot : seen)
            if (shot.kind == Kind::Strike) side = -SideOf(shot);
    }

    std::vector<ReplayShot> Plan() {
        // The strike is worth most, so it says from which side of the ball's way all are taken.
        ReplayShot strike = Shoot(StrikeWish());
        side = SideOf(strike);
        std::vector<ReplayShot> shots;
        if (story.pass >= 0)
            if (const Wish pass = PassWish(); pass.moments.size() >= shortestPass)
                shots.push_back(Shoot(pass));
        shots.push_back(std::move(strike));
        for (const Wish& wish : {WayWish(), NetWish()}) {
            lastLook = LookOf(shots.back());
            shots.push_back(Shoot(wish));
            if (side == 0) side = SideOf(shots.back());
        }
        lastLook = LookOf(shots.back());
        if (ReplayShot scorer = ShootScorer(); !scorer.pictures.empty()) shots.push_back(std::move(scorer));
        return shots;
    }

private:
    // ---- What each shot wants ----

    float Within(float moment) const { return rt::Clamp(moment, 0, float(footage.Length() - 1)); }

    Wish PassWish() const {
        const auto at = static_cast<float>(story.pass);
        return {.kind = Kind::Pass,
                .moments = MomentsOf(Within(at - 45), Within(at + 20), [](float) { return 0.5f; }),
                .man = story.passer,
                .height = 0.5f,
                .longest = 14,
                .widest = 24,
                .face = 1.2f};
    }

    Wish StrikeWish() const {
        constexpr float comesFrom = 8;   // m
        int from = story.strike - 40;
        while (from > story.strike - 75 && from > 0 &&
               rt::Length(footage.moments[from].ball - footage.moments[story.strike].ball) < comesFrom)
            --from;
        const auto touch = static_cast<float>(story.strike);
        return {.kind = Kind::Strike,
                .moments = MomentsOf(Within(float(from)), Within(touch + 10),
                                     [touch](float moment) {
                                         return rt::Lerp(0.15f, 0.55f, rt::Clamp01((touch - moment) / 30));
                                     }),
                .man = story.striker,
                .height = 0.6f,
                .longest = 14,
                .widest = 22,
                .face = 2.5f};
    }

    Wish WayWish() const {
        const float from = Within(float(story.strike) - 14), to = Within(float(story.goal) + 6);
        const float seconds = (to - from) * Footage::secondsAMoment;
        const float speed = std::max(rt::Clamp(seconds / 1.5f, 0.4f, 0.5f), seconds / 3.3f);
        return {.kind = Kind::Way,
                .moments = MomentsOf(from, to, [speed](float) { return speed; }),
                .man = story.striker,
                .height = 0.5f,
                .longest = 14,
                .widest = 35};
    }

    Wish NetWish() const {
        const auto in = static_cast<float>(story.goal);
        return {.kind = Kind::Net,
                .moments = MomentsOf(Within(in - 20), Within(in + 26), [](float) { return 0.3f; }),
                .man = story.keeper >= 0 ? story.keeper : story.striker,
                .height = 0.45f,
                .longest = 19,
                .widest = 56};
    }

    Held HeldBy(const Wish& wish, rt::Vec3 eye, const Footage::Moment& now) const {
        Held held;
        const Figure& man = now.men[wish.man];
        const auto addMan = [&held](const Figure& figure) {
            held.Add(figure.skull + rt::Vec3{0, 0.14f, 0});
            for (const rt::Vec3 foot : figure.feet) held.Add({foot.x, std::max(foot.y - 0.09f, 0.f), foot.z});
        };
        const auto addTowardsBall = [&](float most) {
            const rt::Vec3 chest = rt::Lerp(man.hips, man.skull, 0.5f), way = now.ball - chest;
            held.Add(chest + way * std::min(1.f, most * aspect / std::max(rt::Length(way), 0.01f)));
        };
        const auto addBall = [&] {   // all of it
            for (const rt::Vec3 aside :
                 {rt::Vec3{0.25f, 0, 0}, {-0.25f, 0, 0}, {0, 0, 0.25f}, {0, 0, -0.25f}})
                held.Add(now.ball + aside);
        };
        switch (wish.kind) {
            case Kind::Pass:
                addMan(man);
                addTowardsBall(4);
                break;
            case Kind::Strike:
                addMan(man);
                if (isSetPiece && rt::Length(now.velocity) < 1)
                    addBall();
                else
                    addTowardsBall(2.2f);
                break;
            case Kind::Way:
                held.Add(now.ball);
                if (IsAtFoot(now, man))
                    for (const rt::Vec3 part : {man.skull, man.hips}) held.Add(part);
                if (eye.x < Court::pitchHalfW) {
                    held.Add({Court::pitchHalfW, 0, Post()});
                    held.Add({Court::pitchHalfW, Court::goalHeight, Post()});
                }
                if (story.keeper >= 0) held.Add(now.men[story.keeper].hips);
                break;
            case Kind::Net:
                held.Add(now.ball);
                if (story.keeper >= 0)
                    for (const rt::Vec3 part : {man.skull, man.hips, man.hands[0], man.hands[1]})
                        held.Add(part);
                break;
            case Kind::Scorer:
                held.Add(man.hips - rt::Vec3{0, 0.75f, 0});
                held.Add(man.skull + rt::Vec3{0, 0.3f, 0});
                for (const rt::Vec3 hand : man.hands) held.Add(hand);
        }
        return held;
    }

    /// He is about to strike, or has just done so.
    static bool IsAtFoot(const Footage::Moment& now, const Figure& man) {
        return rt::Length(now.ball - man.hips) < 4;
    }

    /// The one that the ball goes to.
    float Post() const { return std::copysign(Court::goalHalfWidth, target.z); }

    // ---- One place for the eye ----

    /// The longest lens that holds the points, and shows him no larger than wished.
    Aim AimAt(const Wish& wish, rt::Vec3 eye, const Footage::Moment& now) const {
        const Held held = HeldBy(wish, eye, now);
        rt::Vec3 middle;
        for (int i = 0; i < held.count; ++i) middle += held.points[i] / float(held.count);
        const rt::Vec3 way = middle - eye;
        Aim aim{.yaw = std::atan2(way.x, way.z), .pitch = std::atan2(way.y, rt::Length(Level(way)))};
        aim.half = 0.5f;
        const Sight sight(eye, aim, 1);
        rt::Vec2 least{9, 9}, most{-9, -9};   // tangents from the middle
        for (int i = 0; i < held.count; ++i) {
            const rt::Vec3 seen = sight.See(held.points[i]);
            least = {std::min(least.x, seen.x - 0.5f), std::min(least.y, seen.y - 0.5f)};
            most = {std::max(most.x, seen.x - 0.5f), std::max(most.y, seen.y - 0.5f)};
        }
        const float depth = std::max(Dot(now.men[wish.man].hips - eye, sight.ahead), 1.f);
        const float wanted = std::max({(most.y - least.y) / (highest - lowest) / 2,
                                       (most.x - least.x) / (1 - 2 * narrowest) / 2 / aspect,
                                       1.85f / depth / wish.height / 2});
        aim.half = rt::Clamp(wanted, std::tan(wish.longest / 2 * degree) * around.lens,
                             std::tan(wish.widest / 2 * degree) * around.lens);
        aim.yaw += std::atan((least.x + most.x) / 2);
        const float above = 0.5f - (lowest + highest) / 2;
        aim.pitch += std::atan((least.y + most.y) / 2 + above * 2 * aim.half);
        return aim;
    }

    float ShareOfLawn(rt::Vec3 eye, const Aim& aim) const {
        const float away = Court::WayToBoards(eye, {std::sin(aim.yaw), 0, std::cos(aim.yaw)});
        return rt::Clamp01(0.5f + std::tan(-std::atan(eye.y / away) - aim.pitch) / aim.half / 2);
    }

    bool MayStandAt(const Wish& wish, rt::Vec3 eye, const Footage::Moment& now) const {
        if (std::abs(eye.x) > 59.6f || std::abs(eye.z) > 37 || rt::Length(eye - now.ball) < 0.7f)
            return false;
        const bool isBeforeNet =
            eye.x < Court::pitchHalfW - 0.4f || std::abs(eye.z) > Court::goalHalfWidth + 0.4f;
        const bool looksThroughNet = wish.kind == Kind::Way || wish.kind == Kind::Net;
        return isBeforeNet || (looksThroughNet && eye.x > Court::pitchHalfW + 0.4f);
    }

    float JudgeMoment(const Wish& wish, rt::Vec3 eye, const Footage::Moment& now, float towardsTouch) const {
        const Aim aim = AimAt(wish, eye, now);
        const Sight sight(eye, aim, aspect);
        const Figure& man = now.men[wish.man];
        const Outline shown(sight, man);
        const rt::Vec3 ball = sight.See(now.ball);

        float height = shown.IsInPicture() ? shown.Length(aspect) : 0;
        if (wish.kind == Kind::Way && story.keeper >= 0)
            if (const Outline keeper(sight, now.men[story.keeper]); keeper.IsInPicture())
                height = std::max(height, keeper.Length(aspect));
        float worth = -3 * std::abs(std::log(std::max(height, 0.02f) / wish.height));
        worth -= 8 * std::max(ShareOfLawn(eye, aim) - 0.42f, 0.f);

        const Held held = HeldBy(wish, eye, now);
        int outside = 0;
        for (int i = 0; i < held.count; ++i) {
            const rt::Vec3 seen = sight.See(held.points[i]);
            outside += seen.z < 0.2f || seen.x < 0.02f || seen.x > 0.98f || seen.y < lowest - 0.06f ||
                       seen.y > highest + 0.06f;
        }
        worth -= 6 * float(outside) / float(held.count);

        // Whoever stands before him.
        const rt::Vec3 chest = sight.See(rt::Lerp(man.hips, man.skull, 0.6f)), head = sight.See(man.skull);
        bool hidesMan = false, hidesBall = false;
        float foreground = 0;   // backs and heads that nobody wants to see
        for (int other = 0; other < std::ssize(now.men); ++other) {
            if (other == wish.man || std::ranges::count(hidden, other) > 0) continue;
            const rt::Vec3 way = now.men[other].hips - eye;
            if (Dot(way, way) < 1.3f * 1.3f) return -1000;
            const float depth = Dot(way, sight.ahead);
            if (depth < 0.3f || depth > std::max(chest.z, ball.z)) continue;
            if (std::abs(Dot(way, sight.right)) > depth * aim.half * aspect + 1) continue;
            const Outline front(sight, now.men[other]);
            if (!front.IsInPicture()) continue;
            hidesMan |= front.Covers(chest) || front.Covers(head);
            hidesBall |= front.Covers(ball);
            if (wish.kind == Kind::Way && front.IsCutToABust()) worth -= 4;
            if (sight.See(now.men[other].skull).y > 1) worth -= 4;   // a body without a head
            if (other == story.striker) continue;
            const bool isCut = front.bottom < -0.03f || front.left < 0 || front.rightEdge > 1;
            foreground += (isCut ? 14.f : 7.f) * std::max(front.AreaInPicture() - 0.02f, 0.f);
        }
        for (const rt::Bounds& thing : around.things) {
            const Outline front(sight, thing);
            if (!front.IsInPicture() || front.depth > std::max(chest.z, ball.z)) continue;
            hidesMan |= front.Covers(chest) || front.Covers(head);
            hidesBall |= front.Covers(ball);
            foreground += 14 * std::max(front.AreaInPicture() - 0.02f, 0.f);
        }
        hidesMan |= IsBehindFrame(eye, man.skull) || IsBehindFrame(eye, man.hips);
        worth -= (3 * float(hidesMan) + 1.2f * float(hidesBall)) * towardsTouch + std::min(foreground, 3.f);
        worth -= 15 * WidthOfPosts(sight);

        if (wish.kind == Kind::Net && now.ball.x > Court::pitchHalfW - 1)
            if (const float wide = SeemsWide(sight, now.ball); wide > 0) worth -= 3 + 15 * wide;

        const rt::Vec3 toEye = rt::Normalized(Level(eye - man.hips));
        if (wish.face > 0) worth += wish.face * std::min(Dot(rt::Normalized(Level(man.face)), toEye), 0.8f);
        const float away = rt::Length(Level(eye - man.hips));
        worth +=
            (wish.kind == Kind::Strike ? 3.f : 2.f) * away / (away + Court::WayToBoards(man.hips, -toEye));
        if (wish.kind == Kind::Way) worth += JudgeWay(sight, shown);
        if (wish.kind == Kind::Way && IsAtFoot(now, man) && (chest.x < 0.08f || chest.x > 0.92f)) worth -= 12;
        if (wish.kind == Kind::Scorer)   // arms stretched out
            worth += std::min(rt::Length(man.hands[0] - man.hands[1]), 1.4f);
        return worth;
    }

    /// How far a ball in the net is from being seen between the posts, as a share of their distance.
    static float SeemsWide(const Sight& sight, rt::Vec3 ball) {
        constexpr float besidePost = 0.03f;   // a ball behind it is not seen to be in
        const rt::Vec3 left = sight.See({Court::pitchHalfW, ball.y, -Court::goalHalfWidth}),
                       right = sight.See({Court::pitchHalfW, ball.y, Court::goalHalfWidth});
        if (left.z < 0.3f || right.z < 0.3f) return 0;   // the eye stands in the goal's line
        const float fromLeft = (sight.See(ball).x - left.x) / (right.x - left.x);
        return std::max(std::abs(fromLeft - 0.5f) - 0.5f + besidePost, 0.f);
    }

    /// Of the goal.
    static bool IsBehindFrame(rt::Vec3 eye, rt::Vec3 point) {
        constexpr float thick = 0.2f;
        const float share = (Court::pitchHalfW - eye.x) / (point.x - eye.x);
        if (!(share > 0 && share < 1)) return false;
        const rt::Vec3 at = rt::Lerp(eye, point, share);
        const float aside = std::abs(at.z) - Court::goalHalfWidth, above = at.y - Court::goalHeight;
        return (std::abs(aside) < thick && above < thick) || (std::abs(above) < thick && aside < thick);
    }

    /// Near ones cut the picture in two.
    static float WidthOfPosts(const Sight& sight) {
        constexpr float slim = 0.03f;
        float width = 0;
        for (const float z : {-Court::goalHalfWidth, Court::goalHalfWidth}) {
            const rt::Vec3 post = sight.See({Court::pitchHalfW, sight.eye.y, z});
            if (post.z > 0.2f && post.x > -0.05f && post.x < 1.05f)
                width += std::max(2 * Court::postRadius / post.z * sight.toWidth - slim, 0.f);
        }
        return width;
    }

    float JudgeWay(const Sight& sight, const Outline& striker) const {
        float worth = 0, ends[2];
        for (const int post : {0, 1}) {
            const rt::Vec3 seen =
                sight.See({Court::pitchHalfW, 1, post ? Court::goalHalfWidth : -Court::goalHalfWidth});
            ends[post] = rt::Clamp01(seen.x);
            worth += seen.z > 0 && seen.x > 0 && seen.x < 1 ? 0.7f : 0;
        }
        worth += striker.IsInPicture() && striker.IsCutToABust() ? -1.5f : 2 * striker.ShareInPicture();
        return worth + std::abs(ends[0] - ends[1]);
    }

    /// From which side of the ball's way: 1, -1, or 0 near it. So it always crosses the picture the same way.
    int SideOf(Kind kind, rt::Vec3 eye) const {
        if (kind == Kind::Scorer) return 0;
        const rt::Vec3 from = kind == Kind::Pass ? Level(footage.moments[story.pass].ball) : kick;
        const rt::Vec3 ahead = kind == Kind::Pass ? rt::Normalized(kick - from) : toGoal;
        const float aside = rt::Cross(Level(eye) - from, ahead).y;
        return std::abs(aside) < 1.5f ? 0 : aside > 0 ? 1 : -1;
    }

    float JudgePlace(Kind kind, rt::Vec3 eye, rt::Vec3 look) const {
        float worth = 0;
        if (side != 0 && SideOf(kind, eye) == -side) worth -= 5;
        const rt::Vec3 ahead = rt::Normalized(Level(look));
        if (lastLook != rt::Vec3{} && Dot(ahead, lastLook) > 0.87f) worth -= 1.5f;
        for (const ReplayShot& shot : seen)
            if (shot.kind == kind) worth -= 8 * std::max(Dot(ahead, LookOf(shot)), 0.f);
        return worth;
    }

    // ---- All of them ----

    std::vector<rt::Vec3> PlacesFor(const Wish& wish) const {
        std::vector<rt::Vec3> places;
        const rt::Vec3 man =
            Level(footage.At(static_cast<int>(wish.moments[wish.moments.size() / 2]), wish.man).hips);
        const auto ring = [&](std::initializer_list<float> distances, std::initializer_list<float> heights) {
            for (float angle = 0; angle < 360; angle += 10)
                for (const float distance : distances)
                    for (const float height : heights) {
                        const float away = distance / around.lens;
                        places.push_back(man + rt::Vec3{std::sin(angle * degree) * away, height,
                                                        std::cos(angle * degree) * away});
                    }
        };
        if (wish.kind == Kind::Pass) ring({14}, {0.5f, 0.9f, 1.4f});
        if (wish.kind == Kind::Strike) ring({9, 11.5f, 14}, {0.4f, 0.7f, 1.1f, 1.9f});
        if (wish.kind == Kind::Way) {
            const rt::Vec3 across{-toGoal.z, 0, toGoal.x};
            for (float behind = 3; behind <= 13; behind += 2)
                for (float aside = -6; aside <= 6; aside += 0.75f)
                    for (const float height : {0.6f, 1.1f, 1.7f, 2.5f})
                        places.push_back(kick - toGoal * (behind / around.lens) + across * aside +
                                         rt::Vec3{0, height, 0});
        }
        // From behind the goal one sees the ball come: if it takes long, or was seen to go.
        const bool comes = wish.kind == Kind::Way && (!seen.empty() || story.goal - story.strike > 130);
        if (wish.kind == Kind::Net || comes)
            for (float x = comes ? 57.25f : 46; x <= 59.5f; x += 1.25f)
                for (float z = -9; z <= 9; z += 1)
                    for (const float height : {0.4f, 0.9f, 1.5f}) places.push_back({x, height, z});
        return places;
    }

    /// The moments by which a shot is judged.
    std::vector<int> Samples(const Wish& wish) const {
        constexpr int count = 8;
        std::vector<int> samples;
        for (int i = 0; i < count; ++i)
            samples.push_back(
                static_cast<int>(wish.moments[(wish.moments.size() - 1) * size_t(i) / (count - 1)]));
        return samples;
    }

    float Judge(const Wish& wish, const std::vector<int>& samples, auto eyeAt) const {
        float worth = 0;
        for (const int sample : samples) {
            const Footage::Moment& now = footage.moments[sample];
            const rt::Vec3 eye = eyeAt(sample);
            if (!MayStandAt(wish, eye, now)) return -1000;
            const float towardsTouch =
                wish.kind == Kind::Strike ? rt::Lerp(1, 5, rt::Clamp01(1 - float(story.strike - sample) / 40))
                                          : 1;
            worth += JudgeMoment(wish, eye, now, towardsTouch);
        }
        const int middle = samples[samples.size() / 2];
        return worth / float(samples.size()) +
               JudgePlace(wish.kind, eyeAt(middle), footage.At(middle, wish.man).hips - eyeAt(middle));
    }

    ReplayShot Shoot(const Wish& wish) const {
        const std::vector<int> samples = Samples(wish);
        rt::Vec3 best;
        float most = -100000;
        for (const rt::Vec3 place : PlacesFor(wish)) {
            const float worth = Judge(wish, samples, [place](int) { return place; });
            if (worth > most) most = worth, best = place;
        }
        return Film(wish, [best](float) { return best; });
    }

    /// He runs, so the eye travels with him. When he is best seen is not known beforehand.
    ReplayShot ShootScorer() {
        constexpr float soonest = 40, lasts = 130;
        const int man = story.celebrant;
        for (int other = footage.defenders[0]; other < footage.defenders[1]; ++other)
            if (other != man &&
                rt::Length(footage.At(story.goal, other).hips - footage.At(story.goal, man).hips) < 16)
                hidden.push_back(other);
        std::vector<rt::Vec3> path;   // his, without each step
        for (const Footage::Moment& now : footage.moments) path.push_back(Level(now.men[man].hips));
        for (float rt::Vec3::*axis : {&rt::Vec3::x, &rt::Vec3::z}) {
            std::vector<float> values;
            for (const rt::Vec3& place : path) values.push_back(place.*axis);
            Smooth(values, 0.25f);
            for (size_t i = 0; i < path.size(); ++i) path[i].*axis = values[i];
        }
        Wish best;
        rt::Vec3 offset;
        float most = -100000;
        const auto end = static_cast<float>(footage.Length() - 1);
        for (float from = float(story.goal) + soonest; from + 60 < end; from += 25) {
            const Wish wish{
                .kind = Kind::Scorer,
                .moments = MomentsOf(from, std::min(from + lasts, end), [](float) { return 0.6f; }),
                .man = man,
                .height = 0.6f,
                .longest = 24,
                .widest = 32,
                .face = 4};
            const std::vector<int> samples = Samples(wish);
            const float isShort = (from + lasts - std::min(from + lasts, end)) / lasts;
            for (float angle = 0; angle < 360; angle += 10)
                for (const float away : {5.f, 6.f, 7.f})
                    for (const float height : {0.8f, 1.5f}) {
                        const rt::Vec3 tried{std::sin(angle * degree) * away / around.lens, height,
                                             std::cos(angle * degree) * away / around.lens};
                        const float worth =
                            Judge(wish, samples, [&](int moment) { return path[moment] + tried; }) -
                            3 * isShort;
                        if (worth > most) most = worth, best = wish, offset = tried;
                    }
        }
        if (best.moments.empty()) return {.kind = Kind::Scorer};
        ReplayShot shot = Film(best, [&](float moment) {
            const auto before = static_cast<size_t>(moment);
            return rt::Lerp(path[before], path[std::min(before + 1, path.size() - 1)],
                            moment - float(before)) +
                   offset;
        });
        shot.hidden = hidden;
        return shot;
    }

    ReplayShot Film(const Wish& wish, auto eyeAt) const {
        ReplayShot shot{.kind = wish.kind};
        std::vector<float> yaws, pitches, lenses;
        for (const float moment : wish.moments) {
            const Aim aim = AimAt(wish, eyeAt(moment), footage.moments[size_t(moment)]);
            const float before = yaws.empty() ? aim.yaw : yaws.back();
            yaws.push_back(before + std::remainder(aim.yaw - before, 2 * std::numbers::pi_v<float>));
            pitches.push_back(aim.pitch);
            lenses.push_back(std::log(aim.half));
        }
        Smooth(yaws, wish.kind == Kind::Strike || wish.kind == Kind::Net ? 0.26f : 0.14f);
        Smooth(pitches, 0.14f);
        Smooth(lenses, 0.28f);
        for (size_t i = 0; i < yaws.size(); ++i)
            shot.pictures.push_back({.moment = wish.moments[i],
                                     .eye = eyeAt(wish.moments[i]),
                                     .yaw = yaws[i] / degree,
                                     .pitch = -pitches[i] / degree,
                                     .lens = 2 * std::atan(std::exp(lenses[i])) / degree});
        return shot;
    }

    int SideOf(const ReplayShot& shot) const { return SideOf(shot.kind, shot.pictures.front().eye); }

    static rt::Vec3 LookOf(const ReplayShot& shot) {
        const float yaw = shot.pictures.back().yaw * degree;
        return {std::sin(yaw), 0, std::cos(yaw)};
    }

    const Footage& footage;
    const GoalStory& story;
    const float aspect;
    const ReplaySurroundings& around;
    const std::vector<ReplayShot>& seen;   // from elsewhere
    rt::Vec3 kick, target, toGoal;
    bool isSetPiece = false;   // he runs up to a ball that lies still
    int side = 0;              // of the ball's way, from which all are taken; 0: not chosen yet
    rt::Vec3 lastLook;         // of the shot before
    std::vector<int> hidden;
};

}   // namespace

ReplayPicture ReplayShot::At(float second) const {
    const float place = rt::Clamp(second * picturesASecond, 0, float(pictures.size() - 1));
    const auto before = static_cast<size_t>(place);
    const ReplayPicture &a = pictures[before], &b = pictures[std::min(before + 1, pictures.size() - 1)];
    const float t = place - float(before);
    return {rt::Lerp(a.moment, b.moment, t), rt::Lerp(a.eye, b.eye, t), rt::Lerp(a.yaw, b.yaw, t),
            rt::Lerp(a.pitch, b.pitch, t), rt::Lerp(a.lens, b.lens, t)};
}

std::vector<ReplayShot> PlanShots(const Footage& footage, const GoalStory& story, float aspect,
                                  const ReplaySurroundings& around, const std::vector<ReplayShot>& seen) {
    return Planner(footage, story, aspect, around, seen).Plan();
}
