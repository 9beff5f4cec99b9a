#include "game/match/input/Framing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <limits>

#include "game/level/Court.h"
#include "game/match/input/Yaw.h"

namespace PZ {
namespace {

constexpr float sheet = 9.f / 16;
constexpr float widestScreen = 3.f / 4;   // beyond it the picture goes on beside score and buttons
// Below the upper edge, in widths of the screen: two lines under the faces of a duel, and a little air
constexpr float wordsEnd = 0.415f;

// What the picture holds adds its worth. How it looks takes from that:
constexpr float perDegree = 0.02f;                         // beside the sector's middle
constexpr float perDegreeAway = 0.5f, freeFromGoal = 40;   // farther from the goal than that and than these
constexpr float freeFromPlay = 20;                         // or, who has to play back, from play's own yaw,
constexpr float mostAcross = 30;                           // and that no farther from straight up the pitch
constexpr float smallMan = 6, smallHeight = 0.098f, hugeMan = 10, hugeHeight = 0.3f;   // on the ball
constexpr float cutMan = 20;   // times what a side of the picture, or the boosts, hide of him
constexpr float smallMate = 5, mateHeight = 0.07f;   // times the logarithm of what he lacks
constexpr float ballAside = 3, goalAside = 5;        // times the square of so many widths beside the middle
constexpr float smallGoal = 3;                       // times the logarithm of its width
constexpr float hiddenGoal = 4;                      // by the man on the ball
constexpr float hiddenMan = 8;                       // on the ball, by others
constexpr float hiddenBall = 5;                      // by another man
constexpr float heldBall = 6;                        // in the air, before an opponent's body
constexpr float hiddenPrize = 3;                     // by the man on the ball
constexpr float strayMan = 4;                        // nearer than he, and cut off by an edge
constexpr float unusualLens = 1;                     // times the square of a logarithm
constexpr float lawn = 5, sky = 2;                   // beyond their share
constexpr float lowHorizon = 40;                     // times the square of how low: the rest is empty
constexpr float standAside = 5;                      // times the part of a wide picture that runs along one

constexpr float usualLens = 50;
constexpr rt::Vec3 toBar{0, Court::goalHeight - Court::GoalPosts[0].y, 0};
constexpr std::array<rt::Vec3, 2> topsOfGoal{Court::GoalPosts[0] + toBar, Court::GoalPosts[1] + toBar};
constexpr float manHeight = Court::manHeight, manHalfWidth = 0.25f, withElbows = 0.4f;

// Halves of a width that stay free to the sides: one aims at a place, but between the posts
constexpr float besidePlace = 0.2f, besidePost = 0.12f,
                besideNet = 0.05f;   // from the side it is a part of what one aims at, and there is room
constexpr float ringOfMate = 1;      // m to his sides: he need only be whole, with the ring round his feet

float HalfTangent(float degrees) {
    return std::tan(degrees / 2 * Yaw::Radians);
}

/// Metres along the view and to its right from the ball, and above the grass.
struct Spot {
    float ahead = 0, up = 0, right = 0;
};
Spot SpotOf(rt::Vec3 place, rt::Vec3 ball, rt::Vec3 ahead) {
    const rt::Vec3 way = place - ball;
    return {Dot(way, ahead), place.y, way.x * ahead.z - way.z * ahead.x};
}

struct Seen {
    float x, y, depth;   // -1 to 1 in a sheet of 9:16; metres
};

/// What a body or a goal fills of the picture.
struct Patch {
    float left, right, low, high;

    float CoveredBy(const Patch& other) const {
        const float across = std::min(right, other.right) - std::max(left, other.left),
                    up = std::min(high, other.high) - std::max(low, other.low);
        return across > 0 && up > 0 ? across * up / ((right - left) * (high - low)) : 0;
    }
};

/// An eye behind the ball, and what it sees.
struct Sight {
    Sight(const Framing& view, float shape)
        : high(HalfTangent(LensIn(view.lens, shape))),
          half(HalfTangent(view.lens) * sheet),
          wide(high * shape),
          roomy(std::max(shape / widestScreen, 1.f)),
          belowWords(1 - 2 * wordsEnd * std::min(shape, widestScreen)) {
        const float rise = view.rise * Yaw::Radians;
        tilt = rise - std::atan((1 - 2 * view.low) * HalfTangent(view.lens));
        cosine = std::cos(tilt);
        sine = std::sin(tilt);
        eye = {-view.distance, std::tan(rise) * view.distance, 0};
        ballDepth = cosine * view.distance + sine * eye.up;
        eye.right = -view.aside * half * ballDepth;
    }

    Seen See(Spot spot) const {
        const float ahead = spot.ahead - eye.ahead, up = spot.up - eye.up;
        const float depth = std::max(cosine * ahead - sine * up, 0.1f);
        return {(spot.right - eye.right) / (half * depth), (cosine * up + sine * ahead) / (high * depth),
                depth};
    }
    Patch BodyOf(Spot man, float halfWidth) const {
        const Seen feet = See({man.ahead, 0, man.right});
        const float wide = halfWidth / (half * feet.depth);
        return {feet.x - wide, feet.x + wide, feet.y, See({man.ahead, manHeight, man.right}).y};
    }
    Patch PrizeAt(Spot middle) const {
        constexpr float radius = 0.45f;
        const Seen seen = See(middle);
        const float wide = radius / (half * seen.depth), tall = radius / (high * seen.depth);
        return {seen.x - wide, seen.x + wide, seen.y - tall, seen.y + tall};
    }
    bool Holds(Seen seen, float beside) const {
        constexpr float bottom = -0.92f, top = 0.9f;
        const bool isBesideWords = std::abs(seen.x) > widestScreen / sheet;
        return std::abs(seen.x) < wide / half - beside && seen.y > bottom &&
               seen.y < (isBesideWords ? top : belowWords);
    }
    float Beside(Seen place, float metres) const { return metres / (half * place.depth); }
    bool LetsAimAt(Seen place, Seen ball, float beside = besidePlace) const {
        constexpr float shortSwipe = 0.28f;   // halves of a width: it would be refused
        const float up = (place.y - ball.y) * high / half;
        return Holds(place, beside) && std::hypot(place.x - ball.x, up) >= shortSwipe;
    }
    /// How much of the ball he hides, or of what lies so far round it.
    float HiddenBy(Spot man, float ballHeight, float round = 0) const {
        const float share =
            (man.ahead * eye.ahead + man.right * eye.right) / (eye.ahead * eye.ahead + eye.right * eye.right);
        if (share <= 0 || rt::Lerp(ballHeight, eye.up, share) > manHeight) return 0;
        const float gap = std::hypot(man.ahead - share * eye.ahead, man.right - share * eye.right);
        return std::max(1 - gap / (manHalfWidth + round), 0.f);
    }
    /// How much the ball seems to lie in his hands, or at his feet: on the picture of his body.
    float HeldBy(Spot man, Seen ball) const {
        constexpr float lowest = -0.15f, highest = 1, arms = 0.22f, beside = 0.45f;   // of his height
        if (man.ahead < eye.ahead + 1) return 0;
        const Seen feet = See({man.ahead, 0, man.right}), head = See({man.ahead, manHeight, man.right});
        const float size = head.y - feet.y, up = (ball.y - feet.y) / size;
        const float aside = std::abs(ball.x - feet.x) * half / (size * high);
        return up > lowest && up < highest ? rt::Clamp01((beside - aside) / (beside - arms)) : 0;
    }

    float high, half,
        wide;           // half the picture, half a width of 9:16, half the picture's width, 1 m from the eye
    float roomy;        // the picture, in widths of the widest screen
    float belowWords;   // where score and commentator hide nothing any more
    float tilt, cosine, sine, ballDepth;
    Spot eye;
};

/// Of half a wide picture from behind the boards. There it would show a stand from its end, or from within.
float BesideCourt(const Sight& sight, rt::Vec3 ball, rt::Vec3 ahead) {
    if (sight.roomy <= 1) return 0;
    const rt::Vec3 right{ahead.z, 0, -ahead.x};
    const rt::Vec3 eye = ball + ahead * sight.eye.ahead + right * sight.eye.right;
    if (std::abs(eye.x) <= Court::Boards.x && std::abs(eye.z) <= Court::Boards.z) return 0;
    const float edge = sight.wide / sight.half;
    float first = edge, last = -edge;
    constexpr rt::Vec3 corner = Court::Boards, other{corner.x, 0, -corner.z};
    for (const rt::Vec3 place : {corner, other, -corner, -other}) {
        const float x = sight.See(SpotOf(place, ball, ahead)).x;
        first = std::min(first, x), last = std::max(last, x);
    }
    return (std::max(first + edge, 0.f) + std::max(edge - last, 0.f)) / edge;
}

/// A motif, looked at along one yaw.
class Scene {
public:
    Scene(const Motif& motif, float yaw) : motif(motif), ahead(Yaw::Forward(Yaw::Turn(yaw))) {
        const auto spotOf = [&](rt::Vec3 place) { return SpotOf(place, motif.ball, ahead); };
        posts = {spotOf(topsOfGoal[0]), spotOf(topsOfGoal[1])};
        constexpr rt::Vec3 behindLine{Court::goalDepth, 0, 0};
        net = {spotOf(Court::GoalPosts[0] + behindLine), spotOf(Court::GoalPosts[1] + behindLine)};
        kicker = spotOf(motif.kicker);
        places.reserve(motif.places.size());
        for (const auto& place : motif.places) places.push_back(spotOf(place.at));
        for (const rt::Vec3 prize : motif.prizes) prizes.push_back(spotOf(prize));
        men.reserve(motif.men.size());
        for (const rt::Vec3 man : motif.men) men.push_back(spotOf(man));
        constexpr float hides = 6;   // m before the ball, at the most
        std::ranges::copy_if(men, std::back_inserter(atBall), [](Spot man) { return man.ahead < hides; });

        constexpr float inAir = 0.7f;
        if (motif.ball.y > inAir)
            for (const rt::Vec3 man : motif.opponents) opponents.push_back(spotOf(man));

        // Where the lawn ends before the eye, and the roof begins behind it
        const auto wayTo = [&](float x, float z) {
            const float alongX = ahead.x > 0.01f    ? (x - motif.ball.x) / ahead.x
                                 : ahead.x < -0.01f ? (-x - motif.ball.x) / ahead.x
                                                    : 1000.f;
            const float alongZ = ahead.z > 0.01f    ? (z - motif.ball.z) / ahead.z
                                 : ahead.z < -0.01f ? (-z - motif.ball.z) / ahead.z
                                                    : 1000.f;
            return std::min(alongX, alongZ);
        };
        boards = {wayTo(Court::Boards.x, Court::Boards.z), 0, 0};
        roof = {wayTo(Court::pitchHalfW + 15, Court::pitchHalfH + 14), 13, 0};
    }

    float WorthFrom(const Framing& view, float shape) const {
        const Sight sight(view, shape);
        const float ratio = sight.half / (HalfTangent(usualLens) * sheet),
                    beside = view.aside / 2 / sight.roomy;
        const Seen feet = sight.See({kicker.ahead, 0, kicker.right});
        const auto heightAt = [&](float depth) {   // also from above
            return manHeight * sheet / (2 * sight.half * depth);
        };
        const float height = heightAt(feet.depth);
        const float tiny = smallHeight / std::max(height, 0.01f), unusual = std::log(ratio);
        const float low = std::max(0.2f - std::tan(sight.tilt) / sight.high, 0.f);
        float worth = -smallMan * tiny * tiny * tiny * tiny * tiny -
                      hugeMan * std::max(height - hugeHeight, 0.f) - ballAside * beside * beside -
                      unusualLens * unusual * unusual - lawn * std::max(sight.See(boards).y - 0.2f, 0.f) -
                      sky * std::max(0.6f - sight.See(roof).y, 0.f) - lowHorizon * low * low;

        constexpr float boosts = -0.76f;   // their upper edge
        const float aside =
            std::abs(feet.x) + withElbows / (sight.half * feet.depth) - sight.wide / sight.half;
        worth -= cutMan * (std::max(aside, 0.f) + std::max(boosts - feet.y, 0.f));

        const Seen ball = sight.See({0, motif.ball.y, 0});
        for (size_t i = 0; i < places.size(); ++i) {
            const auto& [at, full, size, room] = motif.places[i];
            const Seen seen = sight.See(places[i]);
            const float beside = size > 0   ? sight.Beside(seen, ringOfMate)
                                 : room > 0 ? sight.Beside(seen, room)
                                            : besidePlace;
            const Seen nearest = sight.See({places[i].ahead - room, places[i].up, places[i].right});
            if (!sight.LetsAimAt(seen, ball, beside) || !sight.Holds(nearest, beside)) continue;
            const float lacks = std::max(std::log(mateHeight / heightAt(seen.depth)), 0.f),
                        shown = size > 0 ? 1 - CoveredBefore(sight, places[i]) : 1;
            worth += std::max(full * shown - size * smallMate * lacks, 0.f);
        }
        const Patch body = sight.BodyOf(kicker, manHalfWidth);
        return worth + WorthOfGoal(sight, body) - PriceOfOthers(sight, body, ball) -
               standAside * BesideCourt(sight, motif.ball, ahead);
    }

private:
    /// How much of a mate stands behind another man.
    float CoveredBefore(const Sight& sight, Spot mate) const {
        const Patch body = sight.BodyOf(mate, manHalfWidth);
        float covered = 0;
        for (const Spot man : men)
            if (man.ahead > sight.eye.ahead + 1 && man.ahead < mate.ahead - 0.1f)
                covered = std::max(covered, body.CoveredBy(sight.BodyOf(man, manHalfWidth)));
        return covered;
    }

    float WorthOfGoal(const Sight& sight, const Patch& body) const {
        const Seen left = sight.See(posts[0]), right = sight.See(posts[1]);
        if (!sight.Holds(left, besidePost) || !sight.Holds(right, besidePost)) return 0;
        const auto isHeld = [&](Spot corner) { return sight.Holds(sight.See(corner), besideNet); };
        if (sight.roomy > 1 && !std::ranges::all_of(net, isHeld)) return 0;
        const Patch goal{std::min(left.x, right.x), std::max(left.x, right.x),
                         sight.See({posts[0].ahead, 0, posts[0].right}).y, std::max(left.y, right.y)};
        const float width = (goal.right - goal.left) / 2, middle = (goal.left + goal.right) / 4 / sight.roomy;
        const float look = smallGoal * std::log(rt::Clamp(width, 0.02f, 1)) - goalAside * middle * middle;
        return std::max(motif.goal + motif.shot * (look - hiddenGoal * goal.CoveredBy(body)), 0.f);
    }

    /// Of the men who stand in the way.
    float PriceOfOthers(const Sight& sight, const Patch& body, Seen ball) const {
        float coveredMan = 0, coveredBall = 0, held = 0, stray = 0;
        for (const Spot man : atBall) {
            coveredBall = std::max(coveredBall, sight.HiddenBy(man, motif.ball.y));
            if (man.ahead > kicker.ahead || man.ahead < sight.eye.ahead) continue;
            const Patch other = sight.BodyOf(man, withElbows);
            coveredMan += body.CoveredBy(other);
            const float edge = sight.wide / sight.half;
            const bool isWhole = other.low > -1 && other.left > -edge && other.right < edge;
            if (!isWhole && other.left < edge && other.right > -edge)
                stray += rt::Clamp01(8 * (other.high + 1));
        }
        // Who waits for his run-up may stand before the ball, and there one presses.
        constexpr float apart = 1, press = 0.45f;   // m
        if (std::hypot(kicker.ahead, kicker.right) > apart)
            coveredBall = std::max(coveredBall, sight.HiddenBy(kicker, motif.ball.y, press));
        for (const Spot man : opponents) held = std::max(held, sight.HeldBy(man, ball));
        float hidden = 0;
        for (const Spot prize : prizes)
            if (prize.ahead > kicker.ahead) hidden += sight.PrizeAt(prize).CoveredBy(body);
        return hiddenMan * coveredMan + hiddenBall * coveredBall + heldBall * held + strayMan * stray +
               hiddenPrize * hidden;
    }

    const Motif& motif;
    const rt::Vec3 ahead;
    std::array<Spot, 2> posts, net;
    Spot kicker, boards, roof;
    std::vector<Spot> places, prizes, men, atBall, opponents;
};

}   // namespace

float YawOfPlay(rt::Vec3 ball) {
    constexpr float softens = 6, toBox = 0.3f;   // m; a share of it
    const rt::Vec3 toGoal = Court::GoalCenter - ball;
    const float ahead = std::hypot(toGoal.x, softens);
    return Yaw::Of(rt::Vec3{ahead - toBox * std::abs(toGoal.z) * softens / ahead, 0, toGoal.z});
}

float LensIn(float lens, float shape) {
    return shape < sheet ? 2 * std::atan(HalfTangent(lens) * sheet / shape) / Yaw::Radians : lens;
}

Eye EyeOf(const Framing& framing, float shape) {
    const Sight sight(framing, shape);
    const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(framing.yaw)), right{ahead.z, 0, -ahead.x};
    rt::Vec3 at = framing.ball + ahead * sight.eye.ahead + right * sight.eye.right;
    at.y = sight.eye.up;
    return {at, sight.tilt / Yaw::Radians, LensIn(framing.lens, shape)};
}

bool LetsAimAt(rt::Vec3 place, const Framing& framing, float shape) {
    const Sight sight(framing, shape);
    const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(framing.yaw));
    return sight.LetsAimAt(sight.See(SpotOf(place, framing.ball, ahead)), sight.See({}));
}

bool ShowsWhole(rt::Vec3 mate, const Framing& framing, float shape) {
    const Sight sight(framing, shape);
    const Seen seen = sight.See(SpotOf(mate, framing.ball, Yaw::Forward(Yaw::Turn(framing.yaw))));
    return sight.Holds(seen, sight.Beside(seen, ringOfMate));
}

bool ShowsGoal(const Framing& framing, float shape) {
    constexpr float roomy = 0.8f;   // halves of a sheet's width
    const Sight sight(framing, shape);
    const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(framing.yaw));
    const Seen one = sight.See(SpotOf(topsOfGoal[0], framing.ball, ahead)),
               other = sight.See(SpotOf(topsOfGoal[1], framing.ball, ahead));
    return sight.Holds(one, besidePost) && sight.Holds(other, besidePost) &&
           std::abs(one.x - other.x) > roomy;
}

bool ShowsStandFromItsEnd(const Framing& framing, float shape) {
    return BesideCourt(Sight(framing, shape), framing.ball, Yaw::Forward(Yaw::Turn(framing.yaw))) > 0;
}

namespace {

/// How far views go, and which of them are tried first.
struct Reach {
    float farthest, longest, highest;   // the eye from the ball, m; the lens; the ball in the picture
    std::vector<float> lenses, asides;
};
const Reach usualReach{39, 34, Framing{}.low, {47, 60, 73}, {-0.2f, 0.2f}};
/// From afar, so that what lies behind the ball is before the eye, and the ball higher in the picture.
const Reach backReach{60, 22, 0.56f, {26, 36, 47, 60, 73}, {-0.32f, -0.1f, 0.1f, 0.32f}};

/// Far apart first, then closer and closer round the best of them.
class FramingSearch {
public:
    FramingSearch(const Motif& motif, float shape)
        : motif(motif),
          shape(shape),
          roomy(std::max(shape / widestScreen, 1.f)),
          playYaw(YawOfPlay(motif.ball)),
          playsBack(Between(playYaw, motif.yaw) > motif.mostTurn),
          reach(playsBack ? backReach : usualReach) {
        if (playsBack) playYaw = rt::Clamp(playYaw, -mostAcross, mostAcross);
        middle = playsBack ? playYaw : motif.yaw;
        ahead = playsBack ? playYaw : Yaw::Of(Court::GoalCenter - motif.ball);
        freeTurn = playsBack ? freeFromPlay : std::max(Between(ahead, middle), freeFromGoal);
    }

    Framing Best() const {
        std::array<Try, 6> best;   // one for each yaw, or all would be neighbours
        for (float turn = -84; turn <= 84; turn += 12) {
            if (!MayLookAlong(middle + turn)) continue;
            const Try here = BestAlong(middle + turn);
            if (here.worth <= best.back().worth) continue;
            best.back() = here;
            std::ranges::sort(best, std::greater(), &Try::worth);
        }
        for (Try& found : best)
            for (float step = 1; step > 0.2f && found.worth > none;) {
                const Try better = BestRound(found, step);
                if (better.worth > found.worth)
                    found = better;
                else
                    step /= 2;
            }
        return std::ranges::max(best, {}, &Try::worth).view;
    }

private:
    static constexpr float none = std::numeric_limits<float>::lowest();
    static constexpr float nearest = 5;   // m
    struct Try {
        Framing view;
        float worth = none;
    };

    static float Between(float yaw, float other) { return std::abs(rt::DeltaAngle(yaw, other)); }

    Try BestAlong(float yaw) const {
        const Scene scene(motif, yaw);
        Try best;
        Framing view{.ball = {motif.ball.x, 0, motif.ball.z}, .yaw = yaw};
        for (; view.low <= reach.highest; view.low += 0.12f)
            for (view.distance = nearest + 0.5f; view.distance < FarthestAlong(yaw); view.distance *= 1.35f)
                for (const float rise : {19.f, 27.f, 35.f})
                    for (const float lens : reach.lenses)
                        for (const float aside : reach.asides) {
                            view.rise = rise, view.lens = lens, view.aside = aside * roomy;
                            if (const float worth = WorthOf(scene, view); worth > best.worth)
                                best = {view, worth};
                        }
        return best;
    }

    /// Of the views that differ from it by so large a step in one respect; itself if none is better.
    Try BestRound(const Try& found, float step) const {
        Try best = found;
        for (const float turn : {-6.f, 0.f, 6.f}) {
            Framing view = found.view;
            view.yaw += turn * step;
            if (!MayLookAlong(view.yaw)) continue;
            const Scene scene(motif, view.yaw);
            const auto with = [&](auto change) {
                Framing changed = view;
                change(changed);
                changed = WithinReach(changed);
                if (const float worth = WorthOf(scene, changed); worth > best.worth + 1e-4f)
                    best = {changed, worth};
            };
            with([](Framing&) {});
            for (const float way : {-step, step}) {
                with([&](Framing& at) { at.distance *= std::exp(0.15f * way); });
                with([&](Framing& at) { at.rise += 4 * way; });
                with([&](Framing& at) { at.lens += 7 * way; });
                with([&](Framing& at) { at.aside += 0.2f * roomy * way; });
                if (playsBack) with([&](Framing& at) { at.low += 0.08f * way; });
                with([&](Framing& at) {   // the man stays as large
                    at.lens += 7 * way;
                    at.distance *= HalfTangent(view.lens) / HalfTangent(view.lens + 7 * way);
                });
            }
        }
        return best;
    }

    Framing WithinReach(Framing view) const {
        constexpr float flattest = 17, steepest = 37, shortest = 75, mostAside = 0.35f;
        view.distance = rt::Clamp(view.distance, nearest, FarthestAlong(view.yaw));
        view.rise = rt::Clamp(view.rise, flattest, steepest);
        view.lens = rt::Clamp(view.lens, reach.longest, shortest);
        view.aside = rt::Clamp(view.aside, -mostAside * roomy, mostAside * roomy);
        view.low = rt::Clamp(view.low, Framing{}.low, reach.highest);
        return view;
    }

    /// Not from within a stand.
    float FarthestAlong(float yaw) const {
        constexpr float atLeast = 12;
        if (!playsBack) return reach.farthest;
        return rt::Clamp(Court::WayToBoards(motif.ball, -Yaw::Forward(Yaw::Turn(yaw))), atLeast,
                         reach.farthest);
    }

    bool MayLookAlong(float yaw) const {
        constexpr float widest = 90;
        return Between(middle, yaw) <= widest && Between(playYaw, yaw) <= motif.mostTurn;
    }

    float WorthOf(const Scene& scene, const Framing& view) const {
        return scene.WorthFrom(view, shape) - perDegree * Between(motif.yaw, view.yaw) -
               perDegreeAway * std::max(Between(ahead, view.yaw) - freeTurn, 0.f);
    }

    const Motif& motif;
    const float shape, roomy;
    float playYaw;          // along which play would look
    const bool playsBack;   // he is asked for what lies behind that
    const Reach& reach;
    float middle;            // of the yaws that are tried
    float ahead, freeTurn;   // the yaw that costs nothing, and how far beside it that holds
};

}   // namespace

Framing FramingOf(const Motif& motif, float shape) {
    return FramingSearch(motif, std::max(shape, sheet)).Best();
}

}   // namespace PZ
