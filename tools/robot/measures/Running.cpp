/*
 * Records the pictures of running play and derives from them how large the men are, what the
 * picture holds and how calmly the view moves. Note adds a Moment for a picture that shows play,
 * asking IsReturned whether a shot has just come back. Tell reads the moments in their order,
 * takes shares over them, and cuts them into stretches, from which Movement keeps the worst
 * values. Its rates are differences between neighbouring moments, so a stretch must not span a gap
 * in play.
 */
#include "tools/robot/measures/Running.h"

#include <algorithm>
#include <span>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "runtime/core/Clock.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

constexpr float degrees = 57.29578f;

struct Moment {
    static constexpr const char* kind = "play";
    static auto Fields(auto& one) {
        return std::tie(one.seconds, one.level, one.isAsked, one.hasBall, one.posts, one.isAtFeet,
                        one.manHeight, one.men, one.lawn, one.isReturned, one.tallest, one.eye.x, one.eye.y,
                        one.eye.z, one.ahead.x, one.ahead.y, one.ahead.z);
    }

    double seconds = 0;
    int level = 0;
    bool isAsked = false;
    bool hasBall = false;
    int posts = 0;           // in the picture
    bool isAtFeet = false;   // the ball, at anybody's
    float manHeight = 0;     // where the ball is
    int men = 0;             // in the picture
    float lawn = 0;
    bool isReturned = false;   // a shot, by keeper or frame, and nobody has touched it since
    float tallest = 0;         // of the men in the picture
    rt::Vec3 eye, ahead;
};

/// From a kick, or the start of a level, to the next decision or to another picture.
using Stretch = std::span<const Moment>;

// Cuts after a picture in which he is asked, where the level changes, and where 0.2 s or more lie
// between two pictures. With times 0, 0.02, 0.04 and 0.06, the third one asked, the first three
// are one stretch and the fourth another. No stretch is empty, and without moments there are none.
std::vector<Stretch> StretchesOf(const std::vector<Moment>& moments) {
    constexpr double still = 0.2;   // s without play
    std::vector<Stretch> stretches;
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

/// From the eye to the nearest post or bar.
float MetresToGoalFrame(rt::Vec3 eye) {
    // Taking x and z without their signs folds both goals, and both posts of each, into one.
    const float toLine = std::abs(std::abs(eye.x) - Court::pitchHalfW);
    const float beside = std::abs(std::abs(eye.z) - Court::goalHalfWidth),
                outside = std::max(std::abs(eye.z) - Court::goalHalfWidth, 0.f);
    // Beside a post its height doesn't matter, only how far the eye is above its top; between the
    // posts the bar's width doesn't matter either. Level with the bar, between the posts and 3 m
    // before the line, the bar is 3 m away.
    const float toPost = std::hypot(toLine, beside, std::max(eye.y - Court::goalHeight, 0.f)),
                toBar = std::hypot(toLine, outside, eye.y - Court::goalHeight);
    return std::min(toPost, toBar);
}

/// By how much it turns to a side and back again at most, before one has found one's way.
float SwingOf(Stretch stretch) {
    constexpr double dizzy = 3.5;   // s
    float swing = 0;
    // Each picture is tried as the start, because the way out is counted from there. A view that
    // goes 30 degrees left, 40 right and 40 left again gives 30 from the first picture, but 40
    // from where the right turn begins.
    for (size_t from = 0; from < stretch.size(); ++from) {
        float turned = 0, last = Yaw::Of(stretch[from].ahead);
        float farthest[2] = {};   // to the left and to the right
        for (const Moment& moment : stretch.subspan(from)) {
            if (moment.seconds - stretch[from].seconds > dizzy) break;
            const float now = Yaw::Of(moment.ahead);
            turned += rt::DeltaAngle(std::exchange(last, now), now);
            for (const int side : {0, 1}) {
                const float out = side ? turned : -turned;
                farthest[side] = std::max(farthest[side], out);
                // The smaller of the way out and the way back counts: 40 degrees out and 25 back
                // make 25, 40 out and 60 back make 40.
                swing = std::max(swing, std::min(farthest[side], farthest[side] - out));
            }
        }
    }
    return swing;
}

/// The worst of a stretch, and what a stretch leaves to the last moment.
struct Movement {
    std::vector<float> turns, changes, jerks, speeds, turnsLeft, growths, alone, swings, toFrame;

    // Needs a stretch of at least one picture. Each list gets one value per stretch, except
    // turnsLeft and growths, which get theirs only when it ends with a decision and is long
    // enough.
    void Add(Stretch stretch) {
        float turn = 0, change = 0, jerk = 0, speed = 0, withoutMen = 0, longest = 0;
        float nearest = MetresToGoalFrame(stretch.front().eye);
        rt::Vec3 turned, changed;   // per second; a direction's own change is its turn
        for (size_t place = 1; place < stretch.size(); ++place) {
            const Moment &now = stretch[place], &before = stretch[place - 1];
            const auto seconds = static_cast<float>(now.seconds - before.seconds);
            // The difference of two unit vectors is about their angle in radians while that is
            // small: 1 degree in 1/60 s gives about 60 degrees/s. Note skips a second moment of
            // the same time, which keeps `seconds` from being 0.
            const rt::Vec3 turning = (now.ahead - before.ahead) * (degrees / seconds),
                           changing = (turning - turned) / seconds;
            turn = std::max(turn, Length(turning));
            speed = std::max(speed, Length(now.eye - before.eye) / seconds);
            // A change needs three pictures and a jerk four: earlier ones would be reckoned from
            // the zeros that `turned` and `changed` start with.
            if (place > 1) change = std::max(change, Length(changing));
            if (place > 2) jerk = std::max(jerk, Length(changing - changed) / seconds);
            turned = turning;
            changed = changing;
            withoutMen = now.men == 0 ? withoutMen + seconds : 0;
            longest = std::max(longest, withoutMen);
            nearest = std::min(nearest, MetresToGoalFrame(now.eye));
        }
        for (auto [values, value] : {std::pair(&turns, turn),
                                     {&changes, change},
                                     {&jerks, jerk},
                                     {&speeds, speed},
                                     {&alone, longest},
                                     {&swings, SwingOf(stretch)},
                                     {&toFrame, nearest}})
            values->push_back(value);

        constexpr double lastMoment = 0.6;   // s
        const Moment& end = stretch.back();
        // The first picture less than 0.6 s before the end; the last one itself fits, so one is
        // found. If it is the first of the stretch, there is no full 0.6 s to judge.
        const auto start = std::ranges::find_if(
            stretch, [&](const Moment& line) { return end.seconds - line.seconds < lastMoment; });
        if (!end.isAsked || start == stretch.begin()) return;
        // Rounding can bring the product just over 1, where acos gives no number.
        turnsLeft.push_back(degrees * std::acos(std::min(Dot(start->ahead, end.ahead), 1.f)));
        const float growth = end.manHeight / start->manHeight;
        // Half the size and twice the size both count as 2.
        growths.push_back(std::max(growth, 1 / growth));
    }
};

}   // namespace

bool Running::IsReturned(const PZ::Match& match) {
    const PZ::BallDestInput& input = *match.ballDestInput;
    const int kick = input.InputSequenceId();
    // There was no kick, or neither id belongs to the present one: the count is forgotten, so that
    // the next return starts its own.
    if (kick < 0 || (input.SavedInputSequenceId != kick && input.WoodworkInputSequenceId != kick)) {
        touchesBefore.reset();
        return false;
    }
    const size_t touches = ReplayManager::Instance().Touches().size();
    // Fixed in the first picture that finds the shot returned; the next touch makes the count
    // differ.
    if (!touchesBefore) touchesBefore = touches;
    return touches == *touchesBefore;
}

void Running::Note(bool isAsked) {
    const PZ::Match* match = PZ::Match::GetMatch();
    const double now = rt::Clock::RealTime();
    // The time is exchanged only for a picture of play, and a second call at the same time adds
    // nothing.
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
                const bool isSeen = IsInPicture(Common::Extentions::ToXZVector(place) + rt::Vec3{0, 1, 0}, 0);
                men += isSeen;
                if (isSeen) tallest = std::max(tallest, HeightOfMan(place));
                // Counts men outside the picture too; a ball 2 m above his place is out of reach.
                isAtFeet |= Length(place - ball) < reach;
            }
    const rt::Transform& eye = Eye().Place();
    // For the picture of a decision IsReturned isn't asked, and what it has counted stays as it
    // is.
    notes.Add(Moment{.seconds = now,
                     .level = PZ::MatchLevels::CurrentLevelId(),
                     .isAsked = isAsked,
                     .hasBall = IsInPicture(ball, 0),
                     .posts = Goal().posts,
                     .isAtFeet = isAtFeet,
                     .manHeight = HeightOfMan(ball),
                     .men = men,
                     .lawn = ShareOfLawn(),
                     .isReturned = !isAsked && IsReturned(*match),
                     .tallest = tallest,
                     .eye = eye.Position(),
                     .ahead = eye.Forward()});
}

void Running::Tell(const std::string& file, Figures& figures) {
    using Worst = Figures::Worst;
    const auto moments = Notes::Read<Moment>(file);
    std::vector<float> atFeet, anywhere;
    for (const Moment& one : moments) {
        // Heights are shares of the picture's: 0.1 at 1080 pixels makes 108.
        anywhere.push_back(one.manHeight * figures.pixels);
        if (one.isAtFeet) atFeet.push_back(one.manHeight * figures.pixels);
    }
    figures.Spread("play: the man on the ball, pixels", atFeet, Worst::Least);
    figures.Spread("play: a man where the ball is, also in flight, pixels", anywhere, Worst::Least);
    figures.Share("play: the ball", moments, &Moment::hasBall);
    figures.Share("play: the whole goal", moments, [](const Moment& one) { return one.posts == 2; });
    figures.Share("play: fewer than two men", moments, [](const Moment& one) { return one.men < 2; });
    figures.Share("play: nobody", moments, [](const Moment& one) { return one.men == 0; });
    figures.Share("play: lawn on more than 0.6 of the picture", moments,
                  [](const Moment& one) { return one.lawn > 0.6f; });
    figures.Share("after keeper or frame: the ball and a post", moments, &Moment::isReturned,
                  [](const Moment& one) { return one.posts > 0 && one.hasBall; });
    figures.Share("after keeper or frame: the whole goal", moments, &Moment::isReturned,
                  [](const Moment& one) { return one.posts == 2; });
    figures.Share("after keeper or frame: a man fills half the height", moments, &Moment::isReturned,
                  [](const Moment& one) { return one.tallest > 0.5f; });

    Movement movement;
    for (const Stretch stretch : StretchesOf(moments)) movement.Add(stretch);
    // The 3.5 s and 0.6 s in the names are `dizzy` and `lastMoment`, and have to change with them.
    for (const auto& [name, values] :
         {std::pair("longest without a man, s", &movement.alone),
          {"fastest turn, degrees/s", &movement.turns},
          {"turned out and back within 3.5 s, degrees", &movement.swings},
          {"its greatest change, degrees/s2", &movement.changes},
          {"its greatest jerk, degrees/s3", &movement.jerks},
          {"the eye's greatest speed, m/s", &movement.speeds},
          {"left to turn 0.6 s before he is asked, degrees", &movement.turnsLeft},
          {"from then on he grows, times", &movement.growths}})
        figures.Spread(std::string("play: ") + name, *values, Worst::Most);
    figures.Share("play: the eye comes within 1 m of a post or the bar", movement.toFrame,
                  [](float metres) { return metres < 1; });
    figures.Spread("play: from the eye to the nearest post or bar, m", movement.toFrame, Worst::Least);
}

}   // namespace robot
