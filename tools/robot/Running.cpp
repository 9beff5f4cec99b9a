/*
 * Writes a line of measurements for each picture of play, and later turns all these lines into a
 * printed summary of how the camera moved and what it showed. Note adds at most one line for a
 * reading of the clock. Tell reads them into moments, cuts these into stretches, lets Movement
 * take the worst of each stretch, and prints the median and the bad end of each list. Note and
 * Tell must agree on the order of the seventeen numbers in a line.
 */
#include "tools/robot/Running.h"

#include <algorithm>
#include <cstdio>
#include <span>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/match/controller/MatchLevels.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/device/Screen.h"
#include "tools/robot/Picture.h"

namespace robot {
namespace {

constexpr float degrees = 57.29578f;

// One line of the file, as Note writes it and Tell reads it.
struct Moment {
    double seconds = 0;
    int level = 0;
    bool isAsked = false;
    bool hasBall = false;
    int posts = 0;           // in the picture
    bool isAtFeet = false;   // the ball, at anybody's
    float manHeight = 0;     // where the ball is, in pixels
    int men = 0;             // in the picture
    float lawn = 0;
    bool isReturned = false;   // a shot, by keeper or frame, and nobody has touched it since
    float tallest = 0;         // of the men in the picture, as a share of its height
    // The camera's place and its forward direction; the sums below take the direction as having
    // length 1.
    rt::Vec3 eye, ahead;
};

/// From a kick, or the start of a level, to the next decision or to another picture.
using Stretch = std::span<const Moment>;

std::string FileBeside(const std::string& views) {
    return views + ".play";
}

// The stretches point into the given vector, which must outlive them and must not grow meanwhile.
std::vector<Stretch> StretchesOf(const std::vector<Moment>& moments) {
    constexpr double still = 0.2;   // s without play
    std::vector<Stretch> stretches;
    // Here `to` is one past the stretch and runs up to the size, so the last stretch is closed
    // like the others. Seconds 0, 0.02, 0.04 and 0.5 on one level, none of them asked, give a
    // stretch of three and one of one. A moment that is asked ends its own stretch and does not
    // open the next.
    for (size_t from = 0, to = 1; to <= moments.size(); ++to) {
        const Moment& last = moments[to - 1];
        if (to < moments.size() && !last.isAsked && moments[to].level == last.level &&
            moments[to].seconds - last.seconds < still)
            continue;
        stretches.push_back(Stretch(moments).subspan(from, to - from));
        from = to;
    }
    return stretches;
}

/// By how much it turns to a side and back again at most, before one has found one's way.
float SwingOf(Stretch stretch) {
    constexpr double dizzy = 3.5;   // s
    float swing = 0;
    // Each moment serves once as the start, since a swing may begin anywhere in the stretch.
    for (size_t from = 0; from < stretch.size(); ++from) {
        float turned = 0, last = Yaw::Of(stretch[from].ahead);
        // A side to which it never turns stays at 0 and so adds no swing.
        float farthest[2] = {};   // to the left and to the right
        for (const Moment& moment : stretch.subspan(from)) {
            if (moment.seconds - stretch[from].seconds > dizzy) break;
            const float now = Yaw::Of(moment.ahead);
            // The turn is summed from small steps, so it goes on evenly where the angle jumps from
            // 180 to -180.
            turned += rt::DeltaAngle(std::exchange(last, now), now);
            for (const int side : {0, 1}) {
                const float out = side ? turned : -turned;
                farthest[side] = std::max(farthest[side], out);
                // A swing is the smaller of the way out and the way back. Out to 30 and back to 10
                // gives min(30, 20) = 20; back to -15 gives min(30, 45) = 30.
                swing = std::max(swing, std::min(farthest[side], farthest[side] - out));
            }
        }
    }
    return swing;
}

/// The worst of a stretch, and what a stretch leaves to the last moment.
struct Movement {
    // Add stores each value negated, so that the greatest one is sorted to the front, where Print
    // looks for the worst.
    std::vector<float> turns, changes, jerks, speeds, turnsLeft, growths, alone, swings;

    void Add(Stretch stretch) {
        float turn = 0, change = 0, jerk = 0, speed = 0, withoutMen = 0, longest = 0;
        rt::Vec3 turned, changed;   // per second; a direction's own change is its turn
        // A turn needs two moments, a change three and a jerk four. Until then `turned` and
        // `changed` hold no true earlier value, and the tests of `place` keep the false jump from
        // 0 out of the maxima.
        for (size_t place = 1; place < stretch.size(); ++place) {
            const Moment &now = stretch[place], &before = stretch[place - 1];
            const auto seconds = static_cast<float>(now.seconds - before.seconds);
            // Two directions of length 1 that lie close together differ by about their angle in
            // radians: 0.0175 within 1/60 s makes about 60 degrees a second. The time between must
            // not be 0, which is why Note skips a second call at the same time.
            const rt::Vec3 turning = (now.ahead - before.ahead) * (degrees / seconds),
                           changing = (turning - turned) / seconds;
            turn = std::max(turn, Length(turning));
            speed = std::max(speed, Length(now.eye - before.eye) / seconds);
            if (place > 1) change = std::max(change, Length(changing));
            if (place > 2) jerk = std::max(jerk, Length(changing - changed) / seconds);
            turned = turning;
            changed = changing;
            // Adds up the time for as long as nobody is in the picture, and starts again at 0 with
            // the first man: three such steps of 1/60 s give 0.05 s.
            withoutMen = now.men == 0 ? withoutMen + seconds : 0;
            longest = std::max(longest, withoutMen);
        }
        // These six lists get one value from each stretch, and a stretch of a single moment gives
        // zeros. The two lists below get one only from a stretch that is long enough and ends with
        // a decision.
        for (auto [values, value] : {std::pair(&turns, turn),
                                     {&changes, change},
                                     {&jerks, jerk},
                                     {&speeds, speed},
                                     {&alone, longest},
                                     {&swings, SwingOf(stretch)}})
            values->push_back(-value);

        constexpr double lastMoment = 0.6;   // s
        const Moment& end = stretch.back();
        // The end itself is 0 s away, so something is always found. If that is already the first
        // moment, the stretch is too short to tell what was left 0.6 s before.
        const auto start = std::ranges::find_if(
            stretch, [&](const Moment& line) { return end.seconds - line.seconds < lastMoment; });
        if (!end.isAsked || start == stretch.begin()) return;
        // Rounding can lift the product of two equal directions a little above 1, where acos gives
        // no number; such a value would also upset the sorting in Print.
        turnsLeft.push_back(-degrees * std::acos(std::min(Dot(start->ahead, end.ahead), 1.f)));
        const float growth = end.manHeight / start->manHeight;
        // Growing and shrinking count alike: from 60 to 120 pixels gives 2, and from 120 to 60
        // gives 1 / 0.5 = 2.
        growths.push_back(-std::max(growth, 1 / growth));
    }
};

/// Median, worst tenth and worst of all. The least is the worst, and what should be small lies below 0.
void Print(const char* what, std::vector<float>& values, int decimals = 0) {
    if (values.empty()) return;
    // Sorts the caller's own list, so its order in time is lost.
    std::ranges::sort(values);
    const auto at = [&](size_t place) { return static_cast<double>(std::abs(values[place])); };
    // Of 25 values it prints those at places 12, 2 and 0. With fewer than ten, the worst tenth is
    // the worst of all.
    std::printf("play: %s: %.*f, %.*f, %.*f\n", what, decimals, at(values.size() / 2), decimals,
                at(values.size() / 10), decimals, at(0));
}

}   // namespace

Running::Running(const std::string& views) {
    // Without a path the stream stays closed, and what Note writes to it goes nowhere. An existing
    // file is continued, so Tell sums up the runs that it holds.
    if (!views.empty()) lines.open(FileBeside(views), std::ios::app);
}

bool Running::IsReturned(const PZ::Match& match) {
    const PZ::BallDestInput& input = *match.ballDestInput;
    const int kick = input.InputSequenceId();
    // A return belongs to the present kick only if its id equals that of the save or of the
    // woodwork. Otherwise the count of touches is forgotten, ready for the next return.
    if (kick < 0 || (input.SavedInputSequenceId != kick && input.WoodworkInputSequenceId != kick)) {
        touchesBefore.reset();
        return false;
    }
    const size_t touches = ReplayManager::Instance().Touches().size();
    // The first call that sees the return sets the mark: with 14 touches then, it answers true
    // until there are 15. Touches made before that call go unnoticed, so it must be asked picture
    // by picture.
    if (!touchesBefore) touchesBefore = touches;
    return touches == *touchesBefore;
}

void Running::Note(bool isAsked) {
    const PZ::Match* match = PZ::Match::GetMatch();
    const double now = rt::Clock::RealTime();
    // The exchange stands last, so `notedAt` changes only for a picture that shows play, and a
    // repeated call at the same time writes nothing.
    if (!match || !ShowsPlay(*match) || std::exchange(notedAt, now) == now) return;
    constexpr float reach = 1.5f;   // m
    const rt::Vec3 ball = match->GetBallPos();
    int men = 0;
    bool isAtFeet = false;
    float tallest = 0;
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
            if (match->GetPlayerInfo(team, slot)) {
                const rt::Vec3 place = match->GetPlayer(team, slot)->Place().Position();
                // A point 1 m up stands for the man, so his feet may be cut off by the edge and he
                // still counts.
                const bool isSeen = IsInPicture(Common::Extentions::ToXZVector(place) + rt::Vec3{0, 1, 0}, 0);
                men += isSeen;
                if (isSeen) tallest = std::max(tallest, HeightOfMan(place));
                isAtFeet |= Length(place - ball) < reach;
            }
    const rt::Transform& eye = Eye().Place();
    const rt::Vec3 at = eye.Position(), ahead = eye.Forward();
    // The flags go out as 0 or 1, the form in which Tell reads them back.
    lines << rt::Format("{0:F4} {1} {2}  {3} {4} {5} {6:F1} {7} {8:F3}", now,
                        PZ::MatchLevels::CurrentLevelId(), int{isAsked}, int{IsInPicture(ball, 0)},
                        Goal().posts, int{isAtFeet},
                        HeightOfMan(ball) * static_cast<float>(rt::Screen::Current().windowHeight), men,
                        ShareOfLawn())
          << rt::Format(" {0} {1:F2}", int{!isAsked && IsReturned(*match)}, tallest)
          << rt::Format("  {0:F5} {1:F5} {2:F5} {3:F7} {4:F7} {5:F7}\n", at.x, at.y, at.z, ahead.x, ahead.y,
                        ahead.z);
}

void Running::Tell(const std::string& views) {
    std::ifstream text(FileBeside(views));
    std::vector<Moment> moments;
    // Reading ends at the first line that does not fit; what came before it still counts.
    for (Moment line; text >> line.seconds >> line.level >> line.isAsked >> line.hasBall >> line.posts >>
                      line.isAtFeet >> line.manHeight >> line.men >> line.lawn >> line.isReturned >>
                      line.tallest >> line.eye.x >> line.eye.y >> line.eye.z >> line.ahead.x >>
                      line.ahead.y >> line.ahead.z;)
        moments.push_back(line);
    if (moments.empty()) return;

    // Heights are kept positive, unlike the values in Movement: here the small ones are the bad
    // ones, and Print takes the least as the worst.
    std::vector<float> atFeet, all;
    double lawn = 0;
    for (const Moment& line : moments) {
        all.push_back(line.manHeight);
        if (line.isAtFeet) atFeet.push_back(line.manHeight);
        lawn += line.lawn / static_cast<double>(moments.size());
    }
    const std::vector<Stretch> stretches = StretchesOf(moments);
    Movement movement;
    for (const Stretch stretch : stretches) movement.Add(stretch);

    // Takes a member as well as a lambda, since count_if can call both. It cannot divide by 0, as
    // an empty list has returned above.
    const auto share = [&](auto&& holds) {
        return 100. * static_cast<double>(std::ranges::count_if(moments, holds)) /
               static_cast<double>(moments.size());
    };
    std::printf("\nplay: %zu stretches, %zu pictures; median, worst tenth and worst of all:\n",
                stretches.size(), moments.size());
    Print("the man on the ball, pixels", atFeet);
    Print("a man where the ball is, also in flight", all);
    std::printf(
        "play: in the picture: the ball %.1f %%, the goal %.0f %%; fewer than two men %.1f %%, none %.1f "
        "%%\n",
        share(&Moment::hasBall), share([](const Moment& line) { return line.posts == 2; }),
        share([](const Moment& line) { return line.men < 2; }),
        share([](const Moment& line) { return line.men == 0; }));
    std::printf("play: lawn: %.2f of the picture; more than 0.6: %.0f %%\n", lawn,
                share([](const Moment& line) { return line.lawn > 0.6f; }));
    const auto returned = std::ranges::count_if(moments, &Moment::isReturned);
    // Counts among the returned moments only. The max keeps the divisor at 1 when there are none,
    // which prints 0 % instead of no number. It calls `holds` itself, so a bare member will not do
    // here.
    const auto shareOfReturned = [&](auto&& holds) {
        return 100. *
               static_cast<double>(std::ranges::count_if(
                   moments, [&](const Moment& line) { return line.isReturned && holds(line); })) /
               static_cast<double>(std::max<int64_t>(returned, 1));
    };
    std::printf(
        "play: after keeper or frame: the ball and a post in %.1f %% of %td pictures, the whole goal in %.1f "
        "%%; a "
        "man fills half the height in %.1f %%\n",
        shareOfReturned([](const Moment& line) { return line.posts > 0 && line.hasBall; }), returned,
        shareOfReturned([](const Moment& line) { return line.posts == 2; }),
        shareOfReturned([](const Moment& line) { return line.tallest > 0.5f; }));
    Print("longest without a man, s", movement.alone, 2);
    Print("fastest turn, degrees/s", movement.turns);
    Print("turned out and back within 3.5 s, degrees", movement.swings);
    Print("its greatest change, degrees/s2", movement.changes);
    Print("its greatest jerk, degrees/s3", movement.jerks);
    Print("the eye's greatest speed, m/s", movement.speeds);
    Print("left to turn 0.6 s before he is asked, degrees", movement.turnsLeft);
    Print("left to grow, times", movement.growths, 1);
}

}   // namespace robot
