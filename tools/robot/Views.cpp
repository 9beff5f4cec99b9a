/*
 * Records how well the picture shows the play at the decisions of a match, and makes statistics of
 * it. Watch catches the moment when a decision opens and keeps the first part of a text line in
 * atFirst; NoteRest, called later while a decision is still open, adds the composition and appends
 * the line to the file. Tell reads such a file back and prints shares, medians and worst tenths.
 * The order of the fields must be the same in Watch, NoteRest and Tell, as the lines carry no
 * names.
 */
#include "tools/robot/Views.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <span>
#include <sstream>
#include <vector>

#include "football/link/Setup.h"
#include "football/play/Sense.h"
#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/match/controller/MatchLevels.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/robot/Cheers.h"
#include "tools/robot/Covers.h"
#include "tools/robot/Flights.h"
#include "tools/robot/Picture.h"
#include "tools/robot/Prizes.h"

namespace robot {
namespace {

constexpr float pictureHeight = 972;   // all is told as in such a window

/// What a picture holds at one moment of a decision.
struct View {
    bool hasGoal = false, hasMate = false;
    float goalWidth = 0;   // as a share of the picture's height
};

/// How large and how well composed the play is in it, in shares of the picture's height.
struct Composition {
    float goalAside = 0;   // from the middle
    float manHeight = 0;   // of the man on the ball
    float belowBall = 0;
    float hidden = 0;                          // of his body, by others
    bool hidesBall = false;                    // that man
    bool isOnOther = false;                    // the ball, on the picture of another man's body
    int strays = 0;                            // others of whom the lower edge leaves only a part
    bool isInAir = false, seemsHeld = false;   // the ball, by an opponent
    float fromSide = 0;                        // of the ball, from the nearer one
    float lawn = 0;
    float metre = 0;           // of grass, 15 m beyond the ball: so finely one can aim
    float horizon = 0;         // from below
    int mates = 0;             // whom one sees
    float yaw = 0, away = 0;   // along which one looks, and how far from the goal
};

// The match while a decision is open, else null: it must wait for input, its input step must be
// other than INPUT_NONE, and SavePenalty must not be set. Watch and NoteRest both ask here, so
// they agree on what is open.
const PZ::Match* OpenMatch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->ballDestInput->Waitinput || PZ::GameDataEffective::Now().SavePenalty)
        return nullptr;
    return match->ballDestInput->InputStep() == PZ::BallDestInput::INPUT_STATE::INPUT_NONE ? nullptr : match;
}

/// The man whom the hint means; none when it is a shot.
const Common::PlayerBoneHolder* MateOf(const PZ::Match& match) {
    const int slot = match.ballDestInput->CurrentInput->targetid();
    return slot >= 0 ? match.GetPlayerById(slot) : nullptr;
}

View ViewOf(const PZ::Match& match) {
    const SeenGoal goal = Goal();
    View view{.hasGoal = goal.IsWhole(), .goalWidth = goal.width};
    if (const auto* mate = MateOf(match)) view.hasMate = IsInPicture(mate->Place().Position(), 0.01f);
    return view;
}

// A part of the body as a thick line between two bones, with its radius in metres.
struct Limb {
    Common::BoneName from, to;
    float radius;
};
// Legs and trunk stand for the whole man. Arms and head are left out: they hide nothing, and they
// do not count as hidden.
constexpr Limb limbs[] = {{Common::BoneName::left_ankle, Common::BoneName::left_knee, 0.07f},
                          {Common::BoneName::left_knee, Common::BoneName::left_thigh, 0.1f},
                          {Common::BoneName::right_ankle, Common::BoneName::right_knee, 0.07f},
                          {Common::BoneName::right_knee, Common::BoneName::right_thigh, 0.1f},
                          {Common::BoneName::middle, Common::BoneName::neck, 0.18f}};

/// He stands between the eye and that place.
bool Hides(const Common::PlayerBoneHolder& man, rt::Vec3 place) {
    // Seven places on each limb are tried, both ends included; the first that hides is enough.
    constexpr int parts = 6;
    const rt::Vec3 eye = Eye().Place().Position(), sight = place - eye;
    return std::ranges::any_of(limbs, [&](const Limb& limb) {
        const rt::Vec3 from = man.Bone(limb.from).Place().Position(),
                       to = man.Bone(limb.to).Place().Position();
        for (int part = 0; part <= parts; ++part) {
            // The place on the limb is projected onto the line of sight. With the eye at 0 and the
            // target 10 m ahead, one 4 m ahead and 0.05 m aside has a share of 0.4 and hides it at
            // a radius of 0.07; one 12 m ahead has 1.2 and lies behind it.
            const rt::Vec3 way = rt::Lerp(from, to, static_cast<float>(part) / parts) - eye;
            const float share = Dot(way, sight) / Dot(sight, sight);
            if (share > 0 && share < 1 && Length(way - sight * share) < limb.radius) return true;
        }
        return false;
    });
}

/// Of the ball's disc, no third is left.
bool HidesBall(const Common::PlayerBoneHolder& man, rt::Vec3 ball) {
    int hidden = 0;
    constexpr int spots = 12;
    for (int spot = 0; spot < spots; ++spot) {
        const float angle = static_cast<float>(spot) * 2.4f;   // a sunflower's seeds
        // The root gives each spot an equal part of the disc's area: the first lies at 0.2 of the
        // radius, the last at 0.98. Without it they would crowd in the middle.
        const float out = Court::ballRadius * std::sqrt((static_cast<float>(spot) + 0.5f) / spots);
        // Turned with the eye, the disc lies parallel to the picture, as the ball's outline does.
        const rt::Vec3 aside = Eye().Place().Rotation() * rt::Vec3{std::cos(angle), std::sin(angle), 0};
        hidden += Hides(man, ball + aside * out);
    }
    // At least 9 of the 12 spots must be hidden; at 8 a third is still left.
    return 3 * hidden > 2 * spots;
}

/// How much of his body others hide.
float ShareHidden(const Common::PlayerBoneHolder& man,
                  std::span<const Common::PlayerBoneHolder* const> others) {
    // Six places along each limb and three across it, 90 in all. Each weighs as much as its limb
    // is thick: the radii add up to 0.52, so a man of whom just the trunk is hidden gets 0.18 /
    // 0.52, about 0.35.
    constexpr int parts = 5;
    const rt::Vec3 right = Eye().Place().Rotation() * rt::Vec3{1, 0, 0};
    float all = 0, hidden = 0;
    for (const Limb& limb : limbs)
        for (int part = 0; part <= parts; ++part)
            for (const float aside : {-0.7f, 0.f, 0.7f}) {
                const rt::Vec3 place =
                    rt::Lerp(man.Bone(limb.from).Place().Position(), man.Bone(limb.to).Place().Position(),
                             static_cast<float>(part) / parts) +
                    right * (aside * limb.radius);
                all += limb.radius;
                // The man himself must not be among the others, or his own limbs could count as
                // hiding him; AllBut leaves him out.
                if (std::ranges::any_of(others, [&](const auto* other) { return Hides(*other, place); }))
                    hidden += limb.radius;
            }
    return hidden / all;
}

/// His head is in the picture, and his feet lie below it.
bool IsStray(const Common::PlayerBoneHolder& man) {
    const rt::Vec3 feet = Common::Extentions::ToXZVector(man.Place().Position());
    // A viewport y below 0 lies under the lower edge. A man whose head is outside too is no stray.
    return IsInPicture(feet + rt::Vec3{0, 1.8f, 0}, 0) && Eye().WorldToViewport(feet).y < 0;
}

std::vector<const Common::PlayerBoneHolder*> AllBut(const PZ::Match& match,
                                                    const Common::PlayerBoneHolder* one) {
    std::vector<const Common::PlayerBoneHolder*> men;
    const auto add = [&](const Common::PlayerBoneHolder* man) {
        // Men who are missing or inactive hide nothing, so they are left out here for all who ask.
        if (man && man != one && man->Owner().IsActive()) men.push_back(man);
    };
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
            if (match.GetPlayerInfo(team, slot)) add(match.GetPlayer(team, slot));
    for (int index = 0; index < PZ::Match::officialCount; ++index) add(match.GetOfficial(index));
    return men;
}

int MatesSeen(const PZ::Match& match, const Common::PlayerBoneHolder* kicker) {
    int seen = 0;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
        const auto* mate = match.GetPlayerInfo(0, slot) ? match.GetPlayer(0, slot) : nullptr;
        // The kicker is among those who may hide a mate, as AllBut leaves out just the mate
        // himself.
        seen += mate && mate != kicker && IsInPicture(mate->Place().Position(), 0.01f) &&
                ShareHidden(*mate, AllBut(match, mate)) < 0.5f;
    }
    return seen;
}

/// It lies on the picture of his body, between the knees and the face.
bool SeemsHeldBy(const Common::PlayerBoneHolder& man, rt::Vec3 ball) {
    const rt::Vec3 feet = Common::Extentions::ToXZVector(man.Place().Position());
    const rt::Vec3 low = Eye().WorldToViewport(feet), seen = Eye().WorldToViewport(ball),
                   high = Eye().WorldToViewport(feet + rt::Vec3{0, 1.8f, 0});
    // All is measured against his own height in the picture, so the bounds below hold at different
    // distances. With his feet at 0.2, the top of 1.8 m at 0.5 and the ball at 0.35, up is 0.5.
    const float size = high.y - low.y, up = (seen.y - low.y) / size;
    const float aside = std::abs(seen.x - low.x) * Shape() / size;
    // That is from 0.45 m to 1.62 m up his body, and about 0.4 m to either side. How far the ball
    // is before or behind him is not asked, as it is the look of it that counts. A man behind the
    // eye is ruled out by z.
    return low.z > 0 && up > 0.25f && up < 0.9f && aside < 0.22f;
}

float MetreBeyond(rt::Vec3 ball) {
    constexpr float beyond = 15;
    // The direction of the view, laid flat and one metre long, so that the two places below lie on
    // the ground just one metre apart.
    const rt::Vec3 ahead = Eye().Place().Forward(), way = rt::Normalized(rt::Vec3{ahead.x, 0, ahead.z});
    const rt::Vec3 place = Common::Extentions::ToXZVector(ball) + way * beyond;
    return Eye().WorldToViewport(place + way).y - Eye().WorldToViewport(place).y;
}

float Horizon() {
    const rt::Vec3 ahead = Eye().Place().Forward();
    // A place at the eye's own height lies on the horizon however far off it is, so the length of
    // this step does not matter much.
    return Eye().WorldToViewport(Eye().Place().Position() + rt::Vec3{ahead.x, 0, ahead.z} * 1000).y;
}

Composition CompositionOf(const PZ::Match& match) {
    const rt::Vec3 ball = match.GetBallPos(), seen = Eye().WorldToViewport(ball);
    const float yaw = Yaw::Of(Eye().Place().Forward());
    // x is a share of the picture's width; times Shape() it becomes one of the height, like the
    // other measures. For away the shorter way round counts: from 350 to 10 degrees it is 20.
    Composition picture{.goalAside = std::abs(Eye().WorldToViewport(Court::GoalCenter).x - 0.5f) * Shape(),
                        .belowBall = seen.y,
                        .fromSide = std::min(seen.x, 1 - seen.x) * Shape(),
                        .lawn = ShareOfLawn(),
                        .metre = MetreBeyond(ball),
                        .horizon = Horizon(),
                        .yaw = yaw,
                        .away = std::abs(rt::DeltaAngle(yaw, Yaw::Of(Court::GoalCenter - ball)))};
    // Without a man on the ball the fields set in here keep their zeros, and go into the file as
    // such.
    if (const auto* man = match.GetPlayerById(match.ballDestInput->CurrentInput->playerid())) {
        picture.manHeight = HeightOfMan(man->Place().Position());
        // A ball that is drawn over the men cannot be hidden by him. isOnOther below does not ask
        // for that: such a ball may be in full sight and still lie on the picture of another man.
        picture.hidesBall = !match.BallLook()->IsOverMen() && HidesBall(*man, ball);
        const auto others = AllBut(match, man);
        picture.hidden = ShareHidden(*man, others);
        picture.mates = MatesSeen(match, man);
        picture.isOnOther =
            std::ranges::any_of(others, [&](const auto* other) { return HidesBall(*other, ball); });
        picture.strays = static_cast<int>(
            std::ranges::count_if(others, [](const auto* other) { return IsStray(*other); }));
    }
    picture.isInAir = ball.y > 0.8f;
    // For a ball at 0.8 m or lower the loop ends at once, so seemsHeld can be true just for one in
    // the air.
    for (int slot = 0; slot < PZ::Match::teamPlayerCount && picture.isInAir; ++slot)
        if (const auto* opponent = match.GetPlayer(1, slot))
            picture.seemsHeld |= SeemsHeldBy(*opponent, ball);
    return picture;
}

/// Somebody whom a feint can beat.
bool ShowsManToBeat(const PZ::Match& match) {
    constexpr float reach = 6;   // m
    const rt::Vec3 ball = match.GetBallPos(), ahead = Eye().Place().Forward();
    for (int slot = 1; slot < PZ::Match::teamPlayerCount; ++slot) {
        // Slot 0 is not asked. A man counts when he is less than 6 m from the ball, on that side
        // of it to which the view goes, and in the picture at 1 m above his place.
        const rt::Vec3 man = match.GetPlayer(1, slot)->Place().Position(), way = man - ball;
        if (match.GetPlayerInfo(1, slot) && Length(way) < reach && Dot(way, ahead) > 0 &&
            IsInPicture(man + rt::Vec3{0, 1, 0}, 0.01f))
            return true;
    }
    return false;
}

/// The engine itself would think of one.
bool MakesSense(rt::Vec3 ball, float metres) {
    // Made at the first call and kept for the later ones. From 30 m on the distance alone decides,
    // and the engine is not asked.
    static const football::Setup usual;
    return metres < 30 &&
           football::GoalChance(usual, 0, Common::Extentions::ToEngineVector(ball).Flat()) >= 0.2f;
}

// One line of the file, as Watch and NoteRest have written it: first is the view when the decision
// opened, rest the one at NoteRest's call.
struct Line {
    int scene = 0, level = 0, decision = 0;
    float metres = 0;
    bool shot = false, mate = false;   // a shot makes sense; the hint is a pass
    View first, rest;
    Composition picture;
    int seenMates = 0, unseenMates = 0;   // of those in the sector
    bool feint = false, hasManToBeat = false;
};

/// Of what the sorted values are ordered by, the worst first.
std::string MiddleAndWorst(std::vector<float>& values) {
    if (values.empty()) return "none";
    // Small values are the worst, so callers negate what is worse when large, and the sign is
    // dropped at the end: turns of 10, 40 and 90 degrees come in as -10, -40 and -90 and give "40,
    // 90". With fewer than ten values the worst tenth is the very worst one. The caller's vector
    // is left sorted.
    std::ranges::sort(values);
    return rt::Format("{0:F0}, {1:F0}", std::abs(values[values.size() / 2]),
                      std::abs(values[values.size() / 10]));
}

// counts chooses the lines that make the whole, holds those among them that are good: 2 of 8 give
// "25.0 % of 8". Either may be a lambda or a pointer to a member, hence std::invoke. When no line
// counts there is nothing to divide by, and the answer is "none".
std::string Percent(const std::vector<Line>& lines, auto&& counts, auto&& holds) {
    const auto all = std::ranges::count_if(lines, counts);
    const auto good = std::ranges::count_if(
        lines, [&](const Line& line) { return std::invoke(counts, line) && std::invoke(holds, line); });
    return all ? rt::Format("{0:F1} % of {1}", 100. * static_cast<double>(good) / static_cast<double>(all),
                            all)
               : "none";
}

/// How far the view turns from a decision to the next one, and how much of that the one after it takes back.
void TellTurns(const std::vector<Line>& lines) {
    std::vector<float> turns, returns;
    // Two neighbours in the file belong together when they are of one level and their numbers are
    // one apart. Where a new level begins or a decision was not noted, the chain breaks and no
    // turn is counted.
    const auto follows = [&](size_t line) {
        return line > 0 && lines[line].level == lines[line - 1].level &&
               lines[line].decision == lines[line - 1].decision + 1;
    };
    const auto turnTo = [&](size_t line) {
        return rt::DeltaAngle(lines[line - 1].picture.yaw, lines[line].picture.yaw);
    };
    for (size_t line = 0; line < lines.size(); ++line) {
        if (!follows(line)) continue;
        const float turn = turnTo(line);
        turns.push_back(-std::abs(turn));
        // line is at least 1 here, and follows itself refuses 0, so the index stays in range.
        if (!follows(line - 1)) continue;
        const float before = turnTo(line - 1);
        // Turning back shows as the other sign, and takes back no more than the smaller of the two
        // turns: 40 degrees and then -30 give 30, but 40 and then 10 give 0. Negated for
        // MiddleAndWorst, to which a large return is a bad one.
        returns.push_back(before * turn < 0 ? -std::min(std::abs(before), std::abs(turn)) : 0);
    }
    std::printf("views: turned to the next decision, degrees: %s; and back: %s\n",
                MiddleAndWorst(turns).c_str(), MiddleAndWorst(returns).c_str());
}

}   // namespace

void Views::Watch() {
    if (file.empty()) return;
    const PZ::Match* match = OpenMatch();
    // The exchange renews wasOpen whatever follows. A decision that was open at the last call and
    // still is has had its first moment and is passed over; running hears of the other calls, with
    // or without an open decision.
    if (std::exchange(wasOpen, match != nullptr) && match) return;
    running.Note(match != nullptr);
    if (!match) return;
    const PZ::BallDestInput& input = *match->ballDestInput;
    const rt::Vec3 ball = match->GetBallPos();
    const float metres = Length(Common::Extentions::ToXZVector(Court::GoalCenter - ball));
    const View view = ViewOf(*match);
    // Overwrites what a decision without NoteRest has left behind, so such a one gives no line.
    // The booleans are written as 0 and 1, which is how Tell's stream reads them.
    atFirst = rt::Format("{0} {1} {2} {3:F1} {4} {5}  {6} {7} {8:F3}", GameProgress::Progress(),
                         PZ::MatchLevels::CurrentLevelId(), input.InputSequenceId(), metres,
                         int{MakesSense(ball, metres)}, int{MateOf(*match) != nullptr}, int{view.hasGoal},
                         int{view.hasMate}, view.goalWidth);
}

void Views::NoteRest() {
    const PZ::Match* match = OpenMatch();
    // When atFirst is empty there is no first part to complete. The exchange below empties it, so
    // a second call in the same decision adds no second line.
    if (!match || atFirst.empty()) return;
    const View view = ViewOf(*match);
    const Composition picture = CompositionOf(*match);
    int seen = 0;
    // The call returns the unseen ones in two lists, left and right, which are added up below, and
    // puts the number of the seen into its argument.
    const auto unseen = match->GetCantSeeButInAnglePlayers(seen);
    std::ofstream(file, std::ios::app)
        << std::exchange(atFirst, "")
        << rt::Format("  {0} {1} {2:F3}  {3} {4}", int{view.hasGoal}, int{view.hasMate}, view.goalWidth, seen,
                      unseen.left.size() + unseen.right.size())
        << rt::Format("  {0:F3} {1:F3} {2:F3} {3}  {4:F3} {5:F3} {6:F4} {7} {8} {9:F3}", picture.goalAside,
                      picture.manHeight, picture.belowBall, int{picture.hidesBall}, picture.fromSide,
                      picture.lawn, picture.metre, int{picture.isInAir}, int{picture.seemsHeld},
                      picture.horizon)
        << rt::Format("  {0:F2} {1} {2}", picture.hidden, int{picture.isOnOther}, picture.strays)
        << rt::Format("  {0} {1}  {2} {3:F0} {4:F0}\n", int{match->ballDestInput->CurrentInput->feint()},
                      int{ShowsManToBeat(*match)}, picture.mates, picture.yaw, picture.away);
    Prizes::Note(file);
}

void Views::Tell(const std::string& file) {
    std::ifstream text(file);
    if (!text) throw rt::Error("cannot read " + file);
    std::vector<Line> lines;
    // The whole chain is the condition, so a line is kept once all its fields are read, and the
    // reading ends at the first field that is missing or does not fit. Each field is overwritten,
    // so nothing of the line before remains.
    for (Line line; text >> line.scene >> line.level >> line.decision >> line.metres >> line.shot >>
                    line.mate >> line.first.hasGoal >> line.first.hasMate >> line.first.goalWidth >>
                    line.rest.hasGoal >> line.rest.hasMate >> line.rest.goalWidth >> line.seenMates >>
                    line.unseenMates >> line.picture.goalAside >> line.picture.manHeight >>
                    line.picture.belowBall >> line.picture.hidesBall >> line.picture.fromSide >>
                    line.picture.lawn >> line.picture.metre >> line.picture.isInAir >>
                    line.picture.seemsHeld >> line.picture.horizon >> line.picture.hidden >>
                    line.picture.isOnOther >> line.picture.strays >> line.feint >> line.hasManToBeat >>
                    line.picture.mates >> line.picture.yaw >> line.picture.away;)
        lines.push_back(line);

    const auto shot = [](const Line& line) { return line.shot; };
    const auto pass = [](const Line& line) {
        return line.mate && line.metres < 30;
    };   // farther out he always is
    std::printf("views: %zu decisions\n", lines.size());
    std::printf("views: both posts, when a shot makes sense: %s; when a swipe may begin: %s\n",
                Percent(lines, shot, [](const Line& line) { return line.rest.hasGoal; }).c_str(),
                Percent(lines, shot, [](const Line& line) { return line.first.hasGoal; }).c_str());
    std::printf("views: both posts, when none does: %s\n",
                Percent(
                    lines, [&](const Line& line) { return !shot(line); },
                    [](const Line& line) { return line.rest.hasGoal; })
                    .c_str());
    std::printf("views: the hint's man: %s; when a swipe may begin: %s\n",
                Percent(lines, pass, [](const Line& line) { return line.rest.hasMate; }).c_str(),
                Percent(lines, pass, [](const Line& line) { return line.first.hasMate; }).c_str());
    // Each band begins where the last one ended, and its lower end belongs to it: 16 m counts in
    // the band to 21, not in the one to 16.
    float from = 0;
    for (const float to : {11.5f, 16.f, 21.f, 25.f, 30.f, 100.f}) {
        const auto isThere = [&](const Line& line) { return line.metres >= from && line.metres < to; };
        std::printf("views: to %.1f m: posts %s, man %s\n", to,
                    Percent(
                        lines, [&](const Line& line) { return line.shot && isThere(line); },
                        [](const Line& line) { return line.rest.hasGoal; })
                        .c_str(),
                    Percent(
                        lines, [&](const Line& line) { return line.mate && isThere(line); },
                        [](const Line& line) { return line.rest.hasMate; })
                        .c_str());
        from = to;
    }
    int seen = 0, unseen = 0;
    for (const Line& line : lines) {
        seen += line.seenMates;
        unseen += line.unseenMates;
    }
    std::printf("views: a ball in the air that an opponent seems to hold: %s\n",
                Percent(
                    lines, [](const Line& line) { return line.picture.isInAir; },
                    [](const Line& line) { return line.picture.seemsHeld; })
                    .c_str());
    const auto any = [](const Line&) { return true; };
    // First the decisions with the number 0, then all of them.
    for (const bool first : {true, false}) {
        const auto counts = [&](const Line& line) { return !first || line.decision == 0; };
        std::printf(
            "views: %s: neither goal nor mate: %s; more than 60 degrees away from the goal: %s\n",
            first ? "a level's first decision" : "any decision",
            Percent(lines, counts, [](const Line& line) { return !line.rest.hasGoal && !line.picture.mates; })
                .c_str(),
            Percent(lines, counts, [](const Line& line) { return line.picture.away > 60; }).c_str());
    }
    // The three rows ask the same lines, so they overlap: a view 50 degrees away counts for 30 and
    // for 45.
    for (const float most : {30.f, 45.f, 60.f})
        std::printf("views: within 45 m of the goal, more than %.0f degrees away from it: %s\n", most,
                    Percent(
                        lines, [](const Line& line) { return line.metres < 45; },
                        [&](const Line& line) { return line.picture.away > most; })
                        .c_str());
    TellTurns(lines);
    std::printf("views: others hide a part of the man on the ball: %s; of the ball: %s\n",
                Percent(lines, any, [](const Line& line) { return line.picture.hidden > 0.05f; }).c_str(),
                Percent(lines, any, [](const Line& line) { return line.picture.isOnOther; }).c_str());
    std::printf("views: the lower edge cuts off a man's feet: %s\n",
                Percent(lines, any, [](const Line& line) { return line.picture.strays > 0; }).c_str());
    std::printf("views: a feint is offered: %s; its man is seen: %s\n",
                Percent(lines, any, &Line::feint).c_str(),
                Percent(lines, &Line::feint, &Line::hasManToBeat).c_str());
    // The 1 keeps this from dividing by zero when no mate was in the sector.
    std::printf("views: mates in the sector: %.0f %% seen\n", 100. * seen / std::max(seen + unseen, 1));

    std::vector<float> near, far, metres;
    float lawn = 0, fromSide = 1;
    for (const Line& line : lines) {
        (line.metres < 30 ? near : far).push_back(line.picture.manHeight * pictureHeight);
        // Ten times the one metre that was measured: 0.004 of the height is 3.9 pixels, told as
        // 38.9 for 10 m.
        metres.push_back(line.picture.metre * pictureHeight * 10);
        // The parts add up to the mean. With no lines the loop does not run, so nothing is divided
        // by zero.
        lawn += line.picture.lawn / static_cast<float>(lines.size());
        fromSide = std::min(fromSide, line.picture.fromSide);
    }
    std::printf("views: the man on the ball, median and worst tenth: to 30 m %s pixels, farther out %s\n",
                MiddleAndWorst(near).c_str(), MiddleAndWorst(far).c_str());
    std::printf("views: from 9 to 30 m he is below 100 pixels: %s\n",
                Percent(
                    lines, [](const Line& line) { return line.metres >= 9 && line.metres < 30; },
                    [](const Line& line) { return line.picture.manHeight * pictureHeight < 100; })
                    .c_str());
    std::printf("views: lawn: %.2f of the picture; more than 0.6: %s\n", lawn,
                Percent(lines, any, [](const Line& line) { return line.picture.lawn > 0.6f; }).c_str());
    std::printf("views: the horizon lies in the lower half: %s\n",
                Percent(lines, any, [](const Line& line) { return line.picture.horizon < 0.5f; }).c_str());
    std::printf("views: 15 m beyond the ball 10 m of grass have, median and worst tenth: %s pixels\n",
                MiddleAndWorst(metres).c_str());
    std::printf("views: the ball lies at least %.0f pixels from the sides\n", fromSide * pictureHeight);

    std::printf(
        "\nviews: median and worst tenth, in pixels of a picture %.0f high\n"
        "views: to goal    decisions    goal's width  a man's height  goal beside the middle  below the ball "
        " ball hidden\n",
        pictureHeight);
    // The bands above have left 100 here, and the first row must begin at 0 again.
    from = 0;
    for (const float to : {9.f, 14.f, 21.f, 30.f, 45.f, 120.f, 0.f}) {   // 0: shots of all distances
        std::vector<float> widths, heights, asides, belows;
        int hidden = 0;
        for (const Line& line : lines) {
            // In the last row the distance does not matter and just the shots count; in the others
            // every decision of the band does.
            if (to > 0 ? line.metres < from || line.metres >= to : !line.shot) continue;
            widths.push_back(line.rest.goalWidth * pictureHeight);
            heights.push_back(line.picture.manHeight * pictureHeight);
            // Far from the middle and high above the lower edge are the bad ends here, unlike with
            // widths and heights, where small is bad; so these two are negated for MiddleAndWorst.
            asides.push_back(-line.picture.goalAside * pictureHeight);
            belows.push_back(-line.picture.belowBall * pictureHeight);
            hidden += line.picture.hidesBall;
        }
        // A band without decisions gets no row, which also keeps the share of hidden balls from
        // dividing by zero.
        if (!widths.empty())
            std::printf("views: %-10s %8zu %17s %15s %23s %15s %10.1f %%\n",
                        to > 0 ? rt::Format("{0} to {1} m", from, to).c_str() : "any shot", widths.size(),
                        MiddleAndWorst(widths).c_str(), MiddleAndWorst(heights).c_str(),
                        MiddleAndWorst(asides).c_str(), MiddleAndWorst(belows).c_str(),
                        100. * hidden / static_cast<double>(widths.size()));
        from = to;
    }
    Running::Tell(file);
    Covers::Tell(file);
    Flights::Tell(file);
    Cheers::Tell(file);
    Prizes::Tell(file);
}

}   // namespace robot
