// Which view of a decision is worth most.

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"

namespace PZ {
namespace {

// What the picture holds adds its worth. How it looks takes from that:
constexpr float perDegree = 0.006f;             // beside the sector's middle
constexpr float smallMan = 0.55f;               // on the ball, 20 m away; eight times as much at 40 m
constexpr float ballAside = 5, goalAside = 5;   // times the square of so many widths beside the middle
constexpr float smallGoal = 1.5f;               // times the logarithm of its width
constexpr float hiddenBall = 0.35f;             // by a man

// Halves of a width that stay free to the sides: one aims at a place, but between the posts
constexpr float besidePlace = 0.21f, besidePost = 0.09f;

/// Metres along the view and to its right from the ball, and above the grass.
struct Spot {
    float ahead = 0, up = 0, right = 0;
};

struct Seen {
    float x, y, depth;   // -1 to 1 in a sheet of 9:16; metres
};

struct Sight {
    Spot eye;
    float cosine, sine;        // of the tilt
    float sheet, wide, high;   // half a width of 9:16, and half the picture, 1 m from the eye

    Seen See(Spot spot) const {
        const float ahead = spot.ahead - eye.ahead, up = spot.up - eye.up;
        const float depth = std::max(cosine * ahead - sine * up, 0.1f);
        return {(spot.right - eye.right) / (sheet * depth), (cosine * up + sine * ahead) / (high * depth),
                depth};
    }
    bool Holds(Seen seen, float beside) const {
        constexpr float bottom = -0.92f, top = 0.7f;   // above it stands the score
        return std::abs(seen.x) < wide / sheet - beside && seen.y > bottom && seen.y < top;
    }
    /// How much of the ball he hides.
    float HiddenBy(Spot man, float ballHeight) const {
        constexpr float halfWidth = 0.25f, height = 1.8f;
        const float share =
            (man.ahead * eye.ahead + man.right * eye.right) / (eye.ahead * eye.ahead + eye.right * eye.right);
        if (share <= 0 || rt::Lerp(ballHeight, eye.up, share) > height) return 0;
        const float gap = std::hypot(man.ahead - share * eye.ahead, man.right - share * eye.right);
        return std::max(1 - gap / halfWidth, 0.f);
    }
};

/// A motif, looked at along one yaw.
class Scene {
public:
    Scene(const PitchcraftCamera::Motif& motif, rt::Vec3 ahead) : motif(motif) {
        constexpr float hides = 6;   // m before the ball, at the most
        const auto spotOf = [&](rt::Vec3 place) {
            const rt::Vec3 way = place - motif.ball;
            return Spot{Dot(way, ahead), place.y, way.x * ahead.z - way.z * ahead.x};
        };
        ball = spotOf(motif.ball);
        posts = {spotOf(Court::GoalPosts[0]), spotOf(Court::GoalPosts[1])};
        for (const auto& place : motif.places) places.push_back(spotOf(place.at));
        for (const rt::Vec3 man : motif.men)
            if (Length(man - motif.ball) < hides) men.push_back(spotOf(man));
    }

    float WorthFrom(const Sight& sight) const {
        const Seen seenBall = sight.See(ball), left = sight.See(posts[0]), right = sight.See(posts[1]);
        const float far = seenBall.depth / 20, beside = seenBall.x / 2;
        float worth = -smallMan * far * far * far - ballAside * beside * beside;
        for (size_t i = 0; i < places.size(); ++i) {
            const Seen seen = sight.See(places[i]);
            if (!sight.Holds(seen, besidePlace)) continue;
            const float detail = std::log(120 * sight.eye.up / (seen.depth * seen.depth));
            worth += std::max(motif.places[i].worth + motif.places[i].detail * detail, 0.f);
        }
        if (sight.Holds(left, besidePost) && sight.Holds(right, besidePost)) {
            const float width = std::abs(left.x - right.x) / 2, middle = (left.x + right.x) / 4;
            const float look = smallGoal * std::log(rt::Clamp(width, 0.02f, 1)) - goalAside * middle * middle;
            worth += std::max(motif.goal + motif.shot * look, 0.f);
        }
        float hidden = 0;
        for (const Spot man : men) hidden = std::max(hidden, sight.HiddenBy(man, ball.up));
        return worth - hiddenBall * hidden;
    }

    Spot ball;

private:
    const PitchcraftCamera::Motif& motif;
    std::array<Spot, 2> posts;
    std::vector<Spot> places, men;
};

}   // namespace

/// Tries all views: turned, stepped back and moved aside.
PitchcraftCamera::Framing PitchcraftCamera::FramingOf(const Motif& motif) const {
    constexpr int mostTurn = 90, turnStep = 3, mostSteps = 4;   // degrees; to either side
    constexpr float lengthStep = 1.08f, asideStep = 0.175f;     // of half a width
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const float high = std::tan(Lens() / 2 * Yaw::Radians);
    Sight sight{.sheet = std::tan(GameView::CameraFovInMatch() / 2 * Yaw::Radians) * 9 / 16,
                .wide = high * screen.x / screen.y,
                .high = high};
    Framing best;
    float most = std::numeric_limits<float>::lowest();
    for (int turn = -mostTurn; turn <= mostTurn; turn += turnStep) {
        const float yaw = motif.yaw + static_cast<float>(turn);
        const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(yaw)), right{ahead.z, 0, -ahead.x};
        const Scene scene(motif, ahead);
        for (float length = minLengthPos2LookAt; length <= FarthestView(); length *= lengthStep) {
            const float tilt = TiltAt(length) * Yaw::Radians;
            sight.cosine = std::cos(tilt);
            sight.sine = std::sin(tilt);
            sight.eye = {-length, LookAtYOf(length) + std::tan(tilt) * length, 0};
            const float step = asideStep * sight.sheet * sight.See(scene.ball).depth;
            for (int steps = -mostSteps; steps <= mostSteps; ++steps) {
                sight.eye.right = static_cast<float>(steps) * step;
                const float worth = scene.WorthFrom(sight) - perDegree * std::abs(static_cast<float>(turn));
                if (worth <= most) continue;
                most = worth;
                best = {yaw, HeightOf(length), motif.ball, right * sight.eye.right};
            }
        }
    }
    return best;
}

}   // namespace PZ
