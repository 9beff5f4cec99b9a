/*
 * Works out where a cutscene's camera stands at a given moment and tests the pictures it gives.
 * Film picks the shot, averages the places of its subjects over a short span into an aim, then
 * backs off until the shot's metres fill the script's band. SightsOf and FindFlaws both go through
 * Film, so a change there moves the sights and the findings alike. Film answers on the stage;
 * OnPitch turns that into pitch places for the tests that need them. A take needs at least one
 * shot, and its shots must be in order of time.
 */
#include "tools/contentc/cutscenes/Shots.h"

#include <set>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "runtime/core/Format.h"
#include "runtime/motion/Timeline.h"

namespace content::cutscene {
namespace {

using Common::Extentions::ToSceneVector;
using football::Degrees;
using football::Radians;

struct Framing {
    float metres;   // that fill the band
    float lens;     // degrees
    float aim;      // height; below 0: under the head
};
// Indexed by the value of a shot's size, so the rows must keep that order. The first two aim under
// the skull, the others at a fixed height over the man's floor.
constexpr Framing framings[] = {
    {1.15f, 30, -.22f}, {1.6f, 34, -.25f}, {2.3f, 38, 1.05f}, {4.2f, 42, 1.2f}, {9, 50, 2.5f}};
// A slope of 1 in 7 as an angle: atan(1/7) is about 8.13 degrees.
constexpr float poster1In7 = 8.13f;   // degrees

football::Joints BodyAt(const Performance& performance, size_t role, float time) {
    return {performance.ManAt(role, time).pose, football::RestHeight};
}

rt::Vec3 AimAt(const Performance& performance, const Shot& shot, float time) {
    const Take& take = performance.take;
    const float aim = framings[static_cast<int>(shot.size)].aim;
    football::Vec3 sum;
    for (size_t role = 0; role < take.roles.size(); ++role) {
        if (!std::ranges::count(shot.subjects, take.roles[role].name)) continue;
        const football::Joints body = BodyAt(performance, role, time);
        // Close shots follow the skull itself. Wider ones take only the chest's place on the
        // ground, so a man who crouches does not pull the aim down.
        sum += aim < 0 ? body.Skull() + football::Vec3{0, 0, aim}
                       : Raise(body.at[football::Chest].Flat(), take.roles[role].floor + aim);
    }
    for (size_t prop = 0; prop < take.props.size(); ++prop)
        if (std::ranges::count(shot.subjects, take.props[prop].Root()))
            sum += performance.ThingAt(prop, time).place + football::Vec3{0, 0, take.props[prop].size / 2};
    // The mean counts the names in the shot, not the matches, so it holds when each name meets one
    // role or prop and the list is not empty.
    return ToSceneVector(sum / float(shot.subjects.size()));
}

/// The camera feels neither steps nor jumps.
rt::Vec3 SteadyAim(const Performance& performance, const Shot& shot, float time) {
    rt::Vec3 sum;
    float weights = 0;
    // Takes 25 samples from one margin before the moment to one margin after it. The weight falls
    // from 2 in the middle to about 0.03 at both ends, so a sudden move enters the mean gradually.
    // The performance is therefore also asked for times before 0 and after the take's end.
    for (int step = -12; step <= 12; ++step) {
        const float weight = 1 + std::cos(football::Pi * float(step) / 13);
        sum += AimAt(performance, shot, time + Performance::margin * float(step) / 12) * weight;
        weights += weight;
    }
    return sum / weights;
}

/// Shots begin on samples.
float StartOf(const Shot& shot) {
    // Rounds to the nearest sample; at a rate of 30, a shot written at 1.01 s would begin at 1.0
    // s. Code that compares moments with shots must use this and not the raw time.
    return std::round(shot.time * rt::Timeline::sampleRate) / rt::Timeline::sampleRate;
}

/// Where a man's trunk hides what is behind it.
bool IsBehind(const football::Joints& body, rt::Vec3 eye, rt::Vec3 spot) {
    constexpr float radius = 0.17f;   // m
    const rt::Vec3 way = spot - eye, sight = rt::Normalized(way);
    // Follows the line from hips to head and on to 1.4 times its length, because the head joint
    // lies below the top of the skull.
    for (float up = 0; up < 1.5f; up += 0.2f) {   // and his head
        const rt::Vec3 to = ToSceneVector(Mix(body.at[football::Hips], body.at[football::Head], up)) - eye;
        const float along = rt::Dot(to, sight);
        // A point of the body counts when it is before the eye, nearer than the spot by more than
        // the radius, and within the radius of the line of sight.
        if (along > 0 && along < rt::Length(way) - radius && rt::Length(to - sight * along) < radius)
            return true;
    }
    return false;
}

/// All that is seen of a man close behind is an arm.
bool GrowsOutOf(const football::Joints& front, const football::Joints& back, rt::Vec3 eye) {
    using namespace football;
    constexpr float close = 3;   // m
    const auto isHidden = [&](Vec3 spot) { return IsBehind(front, eye, ToSceneVector(spot)); };
    return Distance(front.at[Hips], back.at[Hips]) < close && isHidden(back.Skull()) &&
           std::ranges::any_of(std::array{LeftArm, RightArm}, [&](Bone arm) {
               // Relies on the order of the bones: two places after an upper arm comes its hand.
               // The shoulder must be covered while the hand still shows.
               return isHidden(back.at[arm]) && !isHidden(back.at[arm + 2]);
           });
}

/// In the last picture, which stays, nobody has an arm too many.
void FindStrayArms(const Script& script, const Performance& performance, std::vector<Flaw>& flaws) {
    const Take& take = performance.take;
    const rt::Vec3 eye = Film(script, performance, take.seconds).position;
    for (size_t front = 0; front < take.roles.size(); ++front) {
        const std::string& name = take.roles[front].name;
        // Only subjects of the last shot are tested as the man in front, but the man behind may be
        // anyone.
        if (!std::ranges::count(take.shots.back().subjects, name)) continue;
        for (size_t back = 0; back < take.roles.size(); ++back)
            if (back != front && GrowsOutOf(BodyAt(performance, front, take.seconds),
                                            BodyAt(performance, back, take.seconds), eye))
                flaws.push_back(
                    {take.roles[back].line, rt::Format("{0}, at its end: an arm of {1} grows out of {2}",
                                                       script.name, take.roles[back].name, name)});
    }
}

}   // namespace

const Shot& ShotAt(const Take& take, float time) {
    // The allowance of a millisecond keeps a moment that rounding left just short of a cut in the
    // new shot. A time before the first shot still gives the first one.
    size_t place = 0;
    while (place + 1 < take.shots.size() && StartOf(take.shots[place + 1]) <= time + 1e-3f) ++place;
    return take.shots[place];
}

rt::View Film(const Script& script, const Performance& performance, float time) {
    const Take& take = performance.take;
    const Shot& shot = ShotAt(take, time);
    const Framing& framing = framings[static_cast<int>(shot.size)];
    // Reads the next shot through the address of this one, so ShotAt must return a reference into
    // take.shots and not a copy.
    const float end = &shot == &take.shots.back() ? take.seconds : StartOf((&shot)[1]);
    // Runs from 0 at the shot's first moment to 1 at its end, and beyond 1 for a time after the
    // take.
    const float share = (time - StartOf(shot)) / (end - StartOf(shot));

    const float angle = Radians(shot.angle + shot.orbit * share), tilt = Radians(shot.tilt);
    // At angle 0 and tilt 0 this is (0, 0, -1): the camera stands on the negative z side and looks
    // along z.
    const rt::Vec3 toCamera{std::sin(angle) * std::cos(tilt), std::sin(tilt),
                            -std::cos(angle) * std::cos(tilt)};
    // A standing shot takes its aim once, from the middle of the shot, so the camera does not
    // follow its subjects. The sideways shift is at right angles to the camera's bearing.
    const rt::Vec3 aim = SteadyAim(performance, shot, shot.stands ? (StartOf(shot) + end) / 2 : time) +
                         rt::Vec3{std::cos(angle) * shot.aside, shot.raise, std::sin(angle) * shot.aside};

    const float halfPicture = std::tan(Radians(framing.lens / 2));
    // A push starts fast and settles: half way through the shot it has made 1 - 0.5³ = 0.875 of
    // its way. It is clamped because the curve would go on past its goal after the end.
    const float eased = shot.pushes ? 1 - std::pow(1 - std::min(share, 1.f), 3.f) : share;
    // Scales the metres up from the band to the whole picture, then turns them into a distance.
    // With 1.15 m, a lens of 30 degrees and a band from 0.2 to 0.7, the picture is 2.3 m high and
    // the camera 2.3 / (2 * 0.268), about 4.3 m, away.
    const float distance = framing.metres / (script.bandBottom - script.bandTop) / (2 * halfPicture) *
                           rt::Lerp(shot.nearFrom, shot.nearTo, eased);
    rt::View view{.position = aim + toCamera * distance, .fieldOfView = framing.lens, .size = {9, 16}};
    // Raised off the ground before the rotation is taken, so that the camera still looks at its
    // aim.
    view.position.y = std::max(view.position.y, 0.3f);
    // The aim lies in the middle of the band, not of the picture.
    const float down = Degrees(std::atan((1 - script.bandTop - script.bandBottom) * halfPicture));
    // The extra pitch lifts the aim from the picture's middle to the band's; in the example above
    // it is atan(0.1 * 0.268), about 1.5 degrees. The lean comes last, so it rolls the picture
    // about the line of view.
    view.rotation = rt::Quat::LookRotation(aim - view.position) * rt::Quat::Euler(down, 0, 0) *
                    rt::Quat::Euler(0, 0, shot.leans ? -poster1In7 : 0);
    return view;
}

/// Some of him is in the picture, but above its edge he ends, or he stands so near that he would fill it.
static bool LosesHead(const football::Joints& body, const rt::View& view) {
    const rt::Vec3 chest = view.ToViewport(ToSceneVector(body.at[football::Chest])),
                   head = view.ToViewport(ToSceneVector(body.Skull()));
    // The height of a man of 1.8 m at this depth, as a share of the picture's height.
    const float height = 1.8f * view.PixelsPerMetre(chest.z) / view.size.y, arm = height / 15;
    // Leaves out whoever is behind the camera, wholly below or above the picture, or more than an
    // arm's width beyond its sides.
    if (chest.z < 0 || head.y < 0 || chest.y > 1 || std::abs(chest.x - 0.5f) > 0.5f + arm) return false;
    return head.y > 1 || (height > 1.2f && std::abs(head.x - 0.5f) > 0.5f);
}

static rt::Vec3 OnPitch(const Stage& stage, rt::Vec3 onStage) {
    return rt::Quat::Euler(0, stage.view, 0) * onStage + rt::Vec3{stage.at.x, 0, stage.at.y};
}

std::vector<Sight> SightsOf(const Script& script) {
    std::vector<Sight> sights;
    for (const Take& take : script.takes) {
        const Performance performance(take);
        for (size_t shot = 0; shot < take.shots.size(); ++shot) {
            const float end = shot + 1 < take.shots.size() ? take.shots[shot + 1].time : take.seconds;
            const rt::View view = Film(script, performance, (take.shots[shot].time + end) / 2);
            // The stage's own turn is added, so that the yaw is one on the pitch, like the eye.
            const rt::Quat turned = rt::Quat::Euler(0, take.stage.view, 0) * view.rotation;
            sights.push_back({OnPitch(take.stage, view.position), turned.EulerAngles().y});
        }
    }
    return sights;
}

/// Its pole would seem to go through him.
static bool HidesCornerFlag(const football::Joints& body, const rt::View& view, const Stage& stage) {
    constexpr float height = 1.2f, close = 5;   // m
    for (const float x : {-Court::pitchHalfW, Court::pitchHalfW})
        for (const float z : {-Court::pitchHalfH, Court::pitchHalfH}) {
            // The reverse of OnPitch: the shift is taken off first, then the turn is undone.
            const rt::Vec3 flag =
                Inverse(rt::Quat::Euler(0, stage.view, 0)) * rt::Vec3{x - stage.at.x, height, z - stage.at.y};
            if (rt::Length(flag - ToSceneVector(body.at[football::Chest])) < close &&
                IsBehind(body, view.position, flag))
                return true;
        }
    return false;
}

static bool IsBehindBoards(rt::Vec3 onPitch) {
    return std::abs(onPitch.x) > 59.5f || std::abs(onPitch.z) > 40.5f;
}

/// How much of a picture lies before the boards, whoever stands there.
static float LawnShare(const rt::View& view, const Stage& stage) {
    constexpr int columns = 12, rows = 12;
    int lawn = 0;
    // Sends one ray through the middle of each of 144 cells. Rays that do not point down meet no
    // ground, yet they stay in the divisor, so sky lowers the share.
    for (int place = 0; place < columns * rows; ++place) {
        const rt::Ray ray = view.ViewportRay(
            {(float(place % columns) + 0.5f) / columns, (float(place / columns) + 0.5f) / rows});
        if (ray.direction.y >= 0) continue;
        const rt::Vec3 ground = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
        if (!IsBehindBoards(OnPitch(stage, ground))) ++lawn;
    }
    return float(lawn) / (columns * rows);
}

std::vector<Flaw> FindFlaws(const Script& script, const Performance& performance) {
    const Take& take = performance.take;
    std::vector<Flaw> flaws;
    // Holds line and text without the time, so a flaw that lasts is told once, with the first
    // moment it was seen.
    std::set<std::pair<int, std::string>> told;
    for (float time = 0; time < take.seconds; time += 0.1f) {
        const auto tell = [&](int line, const std::string& text) {
            if (told.emplace(line, text).second)
                flaws.push_back({line, rt::Format("{0}, {1:F1} s: {2}", script.name, time, text)});
        };
        const Shot& shot = ShotAt(take, time);
        const rt::View view = Film(script, performance, time), wide = view.In({21, 9});
        if (script.poster.empty() && IsBehindBoards(OnPitch(take.stage, view.position)))
            tell(shot.line, "the camera is behind the boards");
        if (script.poster.empty() && LawnShare(wide, take.stage) > 0.8f)
            tell(shot.line, "a wide window shows little but lawn");

        std::vector<football::Joints> bodies;
        for (size_t role = 0; role < take.roles.size(); ++role)
            bodies.push_back(BodyAt(performance, role, time));
        for (size_t one = 0; one < bodies.size(); ++one) {
            const std::string& name = take.roles[one].name;
            // True only for a man who is alone in the shot's list; in a shot of two, neither is
            // tested for the band or for being hidden.
            const bool isSubject = shot.subjects == std::vector{name};
            const rt::Vec3 head = ToSceneVector(bodies[one].Skull()), seen = view.ToViewport(head);
            // The viewport's y runs up while the band is measured from the top, hence 1 - y.
            if (isSubject && (std::abs(seen.x - 0.5f) > 0.4f || 1 - seen.y < script.bandTop ||
                              1 - seen.y > script.bandBottom))
                tell(shot.line, "the head of " + name + " leaves the band");
            if (isSubject && script.poster.empty() && HidesCornerFlag(bodies[one], view, take.stage))
                tell(shot.line, "a corner flag grows out of " + name);
            if (!std::ranges::count(shot.subjects, name) && LosesHead(bodies[one], wide))
                tell(shot.line, "a wide window shows " + name + " without his head");
            for (size_t other = 0; other < bodies.size(); ++other) {
                if (other == one) continue;
                const float apart =
                    Distance(bodies[one].at[football::Hips].Flat(), bodies[other].at[football::Hips].Flat());
                // Each pair is tested once, and the later role gets the blame.
                if (other > one && apart < (script.isCrowded ? 0.3f : 0.45f))
                    tell(take.roles[other].line, take.roles[other].name + " runs into " + name);
                if (!isSubject) continue;
                // Tests the other man's skull and a point between chest and head against the line
                // from the camera to the subject's head.
                for (const football::Vec3 part :
                     {bodies[other].Skull(),
                      Mix(bodies[other].at[football::Chest], bodies[other].at[football::Head], 0.6f)}) {
                    const rt::Vec3 way = rt::Normalized(head - view.position),
                                   from = ToSceneVector(part) - view.position;
                    const float along = rt::Dot(from, way);
                    if (along > 0 && along < rt::Length(head - view.position) &&
                        rt::Length(from - way * along) < 0.12f)
                        tell(shot.line, take.roles[other].name + " hides " + name);
                }
            }
        }
    }
    // Compares addresses, so the performance must refer to the script's own take and not to a copy
    // of it.
    if (&take == &script.takes.back()) FindStrayArms(script, performance, flaws);
    return flaws;
}

}   // namespace content::cutscene
