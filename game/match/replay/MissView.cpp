#include "game/match/replay/MissView.h"

#include <limits>

#include "game/level/Court.h"
#include "game/match/replay/Sight.h"
#include "runtime/math/Quat.h"

namespace {

constexpr float most = std::numeric_limits<float>::max();

// Shares of the picture's height that are large enough; more is worth nothing, and he may be too large
constexpr float largeTaker = 0.17f, largeMan = 0.16f, hugeMan = 0.22f;

constexpr float farKick = 25, lastWay = 8;   // m; of a far one its end may have to do

/// All that a picture must hold.
class Framed {
public:
    void Add(rt::Vec3 point) { points.push_back(point); }
    void AddWhole(const Figure& man) {
        Add(man.skull + rt::Vec3{0, 0.2f, 0});
        for (const rt::Vec3 part : {man.hands[0], man.hands[1], man.feet[0], man.feet[1]}) Add(part);
    }
    /// From the waist up, his elbows out.
    void AddBust(const Figure& man) {
        Add(man.hips);
        for (const rt::Vec3 aside : {rt::Vec3{0.4f, 0, 0}, {-0.4f, 0, 0}, {0, 0, 0.4f}, {0, 0, -0.4f}})
            Add(man.skull + aside);
    }

    /// The nearest eye that looks this way and sees all points. For each of them its place must lie between
    /// two sides of the picture; across and up that leaves a range, which shrinks as the eye comes nearer.
    rt::Vec3 NearestEye(const Sight& look, float covered, float slope) const {
        constexpr float aside = 0.44f, above = 0.45f;   // shares of the picture, from its middle
        constexpr float nearest = 3;                    // m
        const float right = aside / look.toWidth, top = above / look.toHeight,
                    bottom = (covered - 0.485f) / look.toHeight;
        float rightmost = -most, leftmost = most, highest = -most, lowest = most, first = most;
        for (const rt::Vec3 point : points) {
            const float across = Dot(point, look.right), ahead = Dot(point, look.ahead);
            rightmost = std::max(rightmost, across - right * ahead);
            leftmost = std::min(leftmost, across + right * ahead);
            first = std::min(first, ahead);
        }
        const float middle = (rightmost + leftmost) / 2;
        for (const rt::Vec3 point : points) {
            const float up = Dot(point, look.up), ahead = Dot(point, look.ahead),
                        rise = slope * (Dot(point, look.right) - middle);
            highest = std::max(highest, up - top * ahead);
            lowest = std::min(lowest, up - rise - bottom * ahead);
        }
        const float ahead = std::min(
            {(leftmost - rightmost) / (2 * right), (lowest - highest) / (top - bottom), first - nearest});
        return look.ahead * ahead + look.right * middle +
               look.up * ((highest + lowest + (top + bottom) * ahead) / 2);
    }

private:
    std::vector<rt::Vec3> points;
};

float ShareBehind(const Outline& man, const Sight& sight, std::span<const rt::Vec3> way) {
    const auto hidden =
        std::ranges::count_if(way, [&](rt::Vec3 point) { return man.Covers(sight.See(point)); });
    return static_cast<float>(hidden) / static_cast<float>(way.size());
}

/// Of his height: the line is painted over him.
float ShareCrossed(const Outline& man, const Sight& sight, std::span<const rt::Vec3> way) {
    float lowest = man.top, highest = man.bottom;
    for (const rt::Vec3 point : way)
        if (const rt::Vec3 seen = sight.See(point); seen.x > man.left && seen.x < man.rightEdge) {
            lowest = std::min(lowest, seen.y);
            highest = std::max(highest, seen.y);
        }
    const float crossed = std::min(highest, man.top) - std::max(lowest, man.bottom);
    return std::max(crossed, 0.f) / (man.top - man.bottom);
}

/// Of the far one, as a share of his box.
float HiddenBy(const Outline& near, const Outline& far) {
    if (near.depth < 0.3f || near.depth >= far.depth) return 0;
    const float wide = std::min(near.rightEdge, far.rightEdge) - std::max(near.left, far.left),
                high = std::min(near.top, far.top) - std::max(near.bottom, far.bottom);
    if (wide <= 0 || high <= 0) return 0;
    return wide * high / ((far.rightEdge - far.left) * (far.top - far.bottom));
}

/// Where it has turned on its way, also on the lawn.
std::vector<rt::Vec3> BendsOf(std::span<const rt::Vec3> way) {
    constexpr float least = 1.5f * Footage::secondsAMoment;   // m from one moment to the next
    std::vector<rt::Vec3> bends;
    for (size_t place = 1; place + 1 < way.size(); ++place)
        if (rt::Length(way[place + 1] - way[place] * 2 + way[place - 1]) > least) bends.push_back(way[place]);
    return bends;
}

class Search {
public:
    Search(const MissMotif& motif, float shape, float covered, float slope)
        : motif(motif), bends(BendsOf(motif.way)), shape(shape), covered(covered), slope(slope) {}

    rt::View BestView() {
        float metres = 0;
        std::span<const rt::Vec3> end = motif.way.last(1);
        for (size_t place = motif.way.size(); place-- > 1 && metres < farKick;) {
            metres += rt::Length(motif.way[place] - motif.way[place - 1]);
            if (metres < lastWay) end = motif.way.subspan(place - 1);
        }
        isFar = metres >= farKick;
        for (const bool holdsMate : {false, true}) {
            if (holdsMate && !motif.mate) break;
            Try(motif.way, true, holdsMate);
            if (isFar) Try(end, false, holdsMate);
        }
        return best;
    }

private:
    void Try(std::span<const rt::Vec3> way, bool holdsMan, bool holdsMate) {
        Framed held;
        if (holdsMan) motif.isConceded ? held.AddWhole(motif.man) : held.AddBust(motif.man);
        for (const Figure& taker : motif.takers) held.AddWhole(taker);
        if (holdsMate) held.Add(*motif.mate);
        for (const rt::Vec3 mark : motif.marks) held.Add(mark);
        for (size_t place = 0; place < way.size(); place += 4) held.Add(way[place]);
        held.Add(way.back());
        if (motif.goalAt != 0)
            for (const float side : {-Court::goalHalfWidth, Court::goalHalfWidth})
                for (const float height : {0.f, Court::goalHeight}) held.Add({motif.goalAt, height, side});

        // Back to a far kicker is as good a look as any: the ball flies at whoever takes it.
        const bool looksBack = isFar && motif.isHeld;
        const float widest = motif.isConceded ? 30
                             : looksBack      ? 180
                                              : 120,
                    perDegree = 1 / (looksBack ? 180.f : 45.f);
        const rt::Vec3 ahead =
            (motif.goalAt != 0 ? rt::Vec3{motif.goalAt, 0, 0} : way.back()) - motif.man.hips;
        const float straight =
            motif.isConceded ? std::copysign(90 * degree, -motif.goalAt) : std::atan2(ahead.x, ahead.z);
        for (const float lens : {28.f, 37.f, 46.f, 56.f, 66.f})
            for (float tilt = 8; tilt <= 38; tilt += 5)
                for (float turn = -widest; turn <= widest; turn += 5) {
                    const Aim aim{straight + turn * degree, -tilt * degree, std::tan(lens / 2 * degree)};
                    const rt::Vec3 eye = held.NearestEye(Sight({}, aim, shape), covered, slope);
                    const float worth = Judge(Sight(eye, aim, shape), way, holdsMan) -
                                        std::abs(turn) * perDegree - std::abs(tilt - 12) / 12;
                    if (worth <= bestWorth) continue;
                    bestWorth = worth;
                    best = {.position = eye,
                            .rotation = rt::Quat::Euler(tilt, aim.yaw / degree, 0),
                            .fieldOfView = lens};
                }
    }

    float Judge(const Sight& sight, std::span<const rt::Vec3> way, bool holdsMan) const {
        float worth = -JudgePlace(sight.eye);
        if (worth <= bestWorth) return worth;   // no other part of it is above 8
        const Outline man(sight, motif.man);
        const float height = holdsMan ? man.Length(shape) : largeMan / 2;
        if (!holdsMan) worth -= 8;
        worth += 3 * std::log(std::min(height, largeMan)) - 12 * std::max(height - hugeMan, 0.f);
        const Outline taker(sight, motif.end);
        worth += 7 * std::log(std::min(taker.Length(shape), largeTaker));
        if (holdsMan) worth -= 8 * HiddenBy(man, taker) + 5 * HiddenBy(taker, man);
        float hidden = 0;
        const auto standsThere = [&](const Outline& stranger) {
            hidden = std::max({hidden, HiddenBy(stranger, taker), holdsMan ? HiddenBy(stranger, man) : 0});
            worth -= 30 * std::max(stranger.AreaInPicture() - 0.03f, 0.f);
            // He would seem to have turned the ball.
            if (std::ranges::any_of(bends, [&](rt::Vec3 bend) { return stranger.Meets(sight.See(bend)); }))
                worth -= 6;
        };
        for (const Figure& other : motif.others) standsThere(Outline(sight, other));
        for (const rt::Bounds& thing : motif.things) {
            const Outline front(sight, thing);
            standsThere(front);
            worth -= 8 * ShareBehind(front, sight, way);
        }
        worth -= 4 * hidden + 8 * ShareBehind(taker, sight, way) + 150 * ThicknessOfGoalFrame(sight);
        const rt::Vec3 start = sight.See(way.front()), end = sight.See(way.back());
        if (holdsMan)
            worth -= 8 * ShareBehind(man, sight, way) + 3 * ShareCrossed(man, sight, way) +
                     (man.Covers(end) ? 5.f : 0.f);
        const float length = std::hypot((end.x - start.x) * shape, end.y - start.y);
        worth -= 3 * std::max(1 - length / 0.35f, 0.f);
        float top = 0;
        for (size_t place = 0; place < way.size(); place += 8) top = std::max(top, sight.See(way[place]).y);
        const float rise = top - std::max(start.y, end.y), across = std::abs(end.x - start.x) * shape;
        worth -= 40 * std::max(rise / 2 - across, 0.f);                 // along its way a high ball is a pole
        worth -= 12 * std::max(motif.leans * (start.x - end.x), 0.f);   // mirrored, it is not his swipe
        if (motif.goalAt != 0)                                          // from the side it tells little
            worth += 5 * std::abs(sight.See({motif.goalAt, 0, Court::goalHalfWidth}).x -
                                  sight.See({motif.goalAt, 0, -Court::goalHalfWidth}).x);
        if (motif.marks.size() == 2) {
            const rt::Vec3 one = sight.See(motif.marks[0]), other = sight.See(motif.marks[1]);
            worth +=
                3 * std::log(rt::Clamp(std::hypot((one.x - other.x) * shape, one.y - other.y), 0.01f, 0.2f));
        }
        if (motif.mate && Shows(sight.See(*motif.mate))) worth += 2;
        return worth;
    }

    /// Of posts and bar in the picture, as shares of its height. Right before the eye they cut it in two;
    /// slim ones do no harm.
    static float ThicknessOfGoalFrame(const Sight& sight) {
        constexpr float slim = 0.018f;
        const rt::Vec3 eye = sight.eye;
        const float line = std::copysign(Court::pitchHalfW, eye.x), wide = Court::goalHalfWidth;
        const float beside = rt::Clamp(eye.y, 0, Court::goalHeight), below = rt::Clamp(eye.z, -wide, wide);
        float thickness = 0;
        for (const rt::Vec3 part :
             {rt::Vec3{line, beside, -wide}, {line, beside, wide}, {line, Court::goalHeight, below}}) {
            const rt::Vec3 seen = sight.See(part);
            if (seen.z > 0 && seen.x > 0 && seen.x < 1)
                thickness += std::max(2 * Court::postRadius / seen.z * sight.toHeight - slim, 0.f);
        }
        return thickness;
    }

    /// Inside the ground, neither among the stands nor below their roofs. Behind the goal that he keeps there
    /// are none.
    float JudgePlace(rt::Vec3 eye) const {
        constexpr float lowest = 1.4f, highest = 14, besidePitch = 4, behindGoal = 30;   // m
        const float room = motif.isConceded ? behindGoal : besidePitch;
        const float out = std::max(
            {lowest - eye.y, eye.y - highest, Court::OutCourtDistance({eye.x, 0, eye.z}) - room, 0.f});
        return out > 0 ? 30 + out : 0;
    }

    bool Shows(rt::Vec3 seen) const {
        return seen.z > 0 && seen.x > 0.04f && seen.x < 0.96f && seen.y < 0.97f &&
               seen.y > covered + slope * shape * (seen.x - 0.5f);
    }

    const MissMotif& motif;
    const std::vector<rt::Vec3> bends;
    const float shape, covered, slope;
    bool isFar = false;
    rt::View best;
    float bestWorth = -most;
};

}   // namespace

rt::View MissViewOf(const MissMotif& motif, float shape, float covered, float slope) {
    return Search(motif, shape, covered, slope).BestView();
}
