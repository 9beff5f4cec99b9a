/*
 * Judges the picture of a decision twice: when a swipe may first begin, and again when the camera
 * stands. Watch finds the first picture of a decision and starts a Decision in `open`; pictures
 * between decisions it hands on to the notes of running play. NoteRest adds the second view and
 * the full composition, writes the note and empties `open`, so it has to come after Watch, while
 * that decision is still open. Tell reads the decisions back and turns them into shares and
 * spreads. What hides what is found with lines of sight from the eye, tested against limbs of a
 * given thickness.
 */
#include "tools/robot/measures/Views.h"

#include <algorithm>
#include <array>
#include <functional>
#include <span>
#include <vector>

#include "football/link/Setup.h"
#include "football/play/Sense.h"
#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"
#include "tools/robot/measures/Prizes.h"

namespace robot {
namespace {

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
    bool isBeforeBall = false;                 // he stands apart from it, and between it and the eye
    bool isOnOther = false;                    // the ball, on the picture of another man's body
    int strays = 0;                            // others of whom the lower edge leaves only a part
    bool isInAir = false, seemsHeld = false;   // the ball, by an opponent
    float fromSide = 0;                        // of the ball, from the nearer one
    float lawn = 0;
    float metre = 0;           // of grass, 15 m beyond the ball: so finely one can aim
    float horizon = 0;         // from below
    int mates = 0;             // whom one sees
    float yaw = 0, away = 0;   // along which one looks, and how far from the goal
    float besideCourt = 0;     // of the picture's width: from behind the boards it looks along a stand
};

// Null stands for no open decision: no match, an input that doesn't wait or has no step yet, or a
// SavePenalty.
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
    // Without a hinted man hasMate stays false; `mate` in the decision tells the two cases apart.
    if (const auto* mate = MateOf(match)) view.hasMate = IsInPicture(mate->Place().Position(), 0.01f);
    return view;
}

// A straight piece of a body between two bones, with its radius in metres. Arms and head have none
// in the table, so they hide nothing and aren't counted as hidden.
struct Limb {
    Common::BoneName from, to;
    float radius;
};
constexpr Limb limbs[] = {{Common::BoneName::left_ankle, Common::BoneName::left_knee, 0.07f},
                          {Common::BoneName::left_knee, Common::BoneName::left_thigh, 0.1f},
                          {Common::BoneName::right_ankle, Common::BoneName::right_knee, 0.07f},
                          {Common::BoneName::right_knee, Common::BoneName::right_thigh, 0.1f},
                          {Common::BoneName::middle, Common::BoneName::neck, 0.18f}};

/// He stands between the eye and that place.
bool Hides(const Common::PlayerBoneHolder& man, rt::Vec3 place) {
    constexpr int parts = 6;
    const rt::Vec3 eye = Eye().Place().Position(), sight = place - eye;
    return std::ranges::any_of(limbs, [&](const Limb& limb) {
        const rt::Vec3 from = man.Bone(limb.from).Place().Position(),
                       to = man.Bone(limb.to).Place().Position();
        for (int part = 0; part <= parts; ++part) {
            const rt::Vec3 way = rt::Lerp(from, to, static_cast<float>(part) / parts) - eye;
            // How far along the sight the point lies: between 0 and 1 it is nearer than the place,
            // and what remains is its distance from the line. With the ball 10 m off, a shin 4 m
            // off and 0.05 m beside the line gives 0.4 and hides it; one 12 m off gives 1.2 and
            // doesn't.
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
        // Steps of 2.4 radians, with a radius that grows as the root of the number, spread the
        // spots evenly over the disc, so that each stands for an equal part of it.
        const float angle = static_cast<float>(spot) * 2.4f;   // a sunflower's seeds
        const float out = Court::ballRadius * std::sqrt((static_cast<float>(spot) + 0.5f) / spots);
        const rt::Vec3 aside = Eye().Place().Rotation() * rt::Vec3{std::cos(angle), std::sin(angle), 0};
        hidden += Hides(man, ball + aside * out);
    }
    // Needs 9 of the 12 spots: with 8 hidden, a third is still left.
    return 3 * hidden > 2 * spots;
}

/// Also of the ring round it, where one presses.
bool HidesSome(const Common::PlayerBoneHolder& man, rt::Vec3 ball) {
    constexpr float room = 0.25f;
    // Three points side by side in the picture, 0.25 m apart; one hidden is enough.
    return std::ranges::any_of(std::array{-room, 0.f, room}, [&](float aside) {
        return Hides(man, ball + Eye().Place().Rotation() * rt::Vec3{aside, 0, 0});
    });
}

/// How much of his body others hide.
float ShareHidden(const Common::PlayerBoneHolder& man,
                  std::span<const Common::PlayerBoneHolder* const> others) {
    // Samples six places along each limb, three across, each weighted with the limb's radius, as a
    // broad limb fills more of the picture. The radii add up to 0.52, so a hidden trunk alone
    // makes 0.18 / 0.52, about 0.35, and both legs about 0.65. `others` must not hold the man
    // himself, whose limbs could hide one another.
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
                if (std::ranges::any_of(others, [&](const auto* other) { return Hides(*other, place); }))
                    hidden += limb.radius;
            }
    return hidden / all;
}

/// His head is in the picture, and his feet lie below it.
bool IsStray(const Common::PlayerBoneHolder& man) {
    // Measured on an upright man of full height above his place on the ground, whatever his pose.
    const rt::Vec3 feet = Common::Extentions::ToXZVector(man.Place().Position());
    return IsInPicture(feet + rt::Vec3{0, Court::manHeight, 0}, 0) && Eye().WorldToViewport(feet).y < 0;
}

// Players of both teams and the officials, without `one`, slots that have no info, and men who are
// inactive. A null `one` leaves out nobody. The list only points to the men and owns none.
std::vector<const Common::PlayerBoneHolder*> AllBut(const PZ::Match& match,
                                                    const Common::PlayerBoneHolder* one) {
    std::vector<const Common::PlayerBoneHolder*> men;
    const auto add = [&](const Common::PlayerBoneHolder* man) {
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
        // The kicker stays among those who may hide a mate, though he isn't counted himself.
        seen += mate && mate != kicker && IsInPicture(mate->Place().Position(), 0.01f) &&
                ShareHidden(*mate, AllBut(match, mate)) < 0.5f;
    }
    return seen;
}

/// It lies on the picture of his body, between the knees and the face.
bool SeemsHeldBy(const Common::PlayerBoneHolder& man, rt::Vec3 ball) {
    const rt::Vec3 feet = Common::Extentions::ToXZVector(man.Place().Position());
    const rt::Vec3 low = Eye().WorldToViewport(feet), seen = Eye().WorldToViewport(ball),
                   high = Eye().WorldToViewport(feet + rt::Vec3{0, Court::manHeight, 0});
    // Up and aside are both measured in his own height. With feet at 0.3, head at 0.5 and the ball
    // at 0.42 he is 0.2 high and the ball 0.6 up; 0.02 of the width beside him, in a picture 1.5
    // times as wide as high, makes 0.15, so it seems held. How far the ball is before or behind
    // him plays no part.
    const float size = high.y - low.y, up = (seen.y - low.y) / size;
    const float aside = std::abs(seen.x - low.x) * Shape() / size;
    return low.z > 0 && up > 0.25f && up < 0.9f && aside < 0.22f;
}

float MetreBeyond(rt::Vec3 ball) {
    constexpr float beyond = 15;
    // The view's direction along the ground, of length 1, so that `way` is the metre itself. If
    // its ends appear at 0.520 and 0.535 of the picture's height, the result is 0.015.
    const rt::Vec3 ahead = Eye().Place().Forward(), way = rt::Normalized(rt::Vec3{ahead.x, 0, ahead.z});
    const rt::Vec3 place = Common::Extentions::ToXZVector(ball) + way * beyond;
    return Eye().WorldToViewport(place + way).y - Eye().WorldToViewport(place).y;
}

float Horizon() {
    const rt::Vec3 ahead = Eye().Place().Forward();
    // A level line from the eye is seen as one point at any distance, so the length of `ahead`
    // along the ground doesn't matter. 0.5 is the middle; an eye that looks down has the horizon
    // above it.
    return Eye().WorldToViewport(Eye().Place().Position() + rt::Vec3{ahead.x, 0, ahead.z} * 1000).y;
}

Composition CompositionOf(const PZ::Match& match) {
    const rt::Vec3 ball = match.GetBallPos(), seen = Eye().WorldToViewport(ball);
    const float yaw = Yaw::Of(Eye().Place().Forward());
    // Viewport x runs over the width; times Shape it is in heights, like the rest. A ball beyond a
    // side of the picture makes fromSide negative.
    Composition picture{.goalAside = std::abs(Eye().WorldToViewport(Court::GoalCenter).x - 0.5f) * Shape(),
                        .belowBall = seen.y,
                        .fromSide = std::min(seen.x, 1 - seen.x) * Shape(),
                        .lawn = ShareOfLawn(),
                        .metre = MetreBeyond(ball),
                        .horizon = Horizon(),
                        .yaw = yaw,
                        .away = std::abs(rt::DeltaAngle(yaw, Yaw::Of(Court::GoalCenter - ball))),
                        .besideCourt = ShareBesideCourt()};
    // If nobody has the kicker's id, all that is asked in here stays at its default, 0 or false.
    if (const auto* man = match.GetPlayerById(match.ballDestInput->CurrentInput->playerid())) {
        picture.manHeight = HeightOfMan(man->Place().Position());
        picture.hidesBall = !match.BallLook()->IsOverMen() && HidesBall(*man, ball);
        constexpr float apart = 1;   // m
        const rt::Vec3 away = Common::Extentions::ToXZVector(man->Place().Position() - ball);
        // Only from more than 1 m away on the ground: nearer, he is at the ball, and covering a
        // part of it is not standing before it.
        picture.isBeforeBall = Length(away) > apart && HidesSome(*man, ball);
        const auto others = AllBut(match, man);
        picture.hidden = ShareHidden(*man, others);
        picture.mates = MatesSeen(match, man);
        picture.isOnOther =
            std::ranges::any_of(others, [&](const auto* other) { return HidesBall(*other, ball); });
        picture.strays = static_cast<int>(
            std::ranges::count_if(others, [](const auto* other) { return IsStray(*other); }));
    }
    picture.isInAir = ball.y > 0.8f;
    // A ball at 0.8 m or lower ends the loop before it starts, so seemsHeld implies isInAir.
    for (int slot = 0; slot < PZ::Match::teamPlayerCount && picture.isInAir; ++slot)
        if (const auto* opponent = match.GetPlayer(1, slot))
            picture.seemsHeld |= SeemsHeldBy(*opponent, ball);
    return picture;
}

/// Somebody whom a feint can beat.
bool ShowsManToBeat(const PZ::Match& match) {
    constexpr float reach = 6;   // m
    const rt::Vec3 ball = match.GetBallPos(), ahead = Eye().Place().Forward();
    // Slot 0 is left out. The others count within 6 m of the ball, on its far side as the eye
    // looks, and with the point 1 m above their place in the picture.
    for (int slot = 1; slot < PZ::Match::teamPlayerCount; ++slot) {
        const rt::Vec3 man = match.GetPlayer(1, slot)->Place().Position(), way = man - ball;
        if (match.GetPlayerInfo(1, slot) && Length(way) < reach && Dot(way, ahead) > 0 &&
            IsInPicture(man + rt::Vec3{0, 1, 0}, 0.01f))
            return true;
    }
    return false;
}

/// Of the gates that have to open the goal: how many wait, and how many of them can be played to.
struct Gates {
    int needed = 0, seen = 0;
};

Gates GatesOf(const PZ::Match& match) {
    Gates gates;
    // With the goal open both counts stay 0, and Tell passes such decisions over.
    if (!match.tools->IsGoalLocked()) return gates;
    for (const auto& [carrier, place] : match.tools->OpenGates(match.GetBallPos())) {
        // The man on the ball cannot play to himself, so a gate that he carries is not counted.
        if (carrier == static_cast<int>(match.ballDestInput->CurrentInput->playerid())) continue;
        ++gates.needed;
        gates.seen += IsInPicture(Common::Extentions::ToXZVector(place), 0.01f);
    }
    return gates;
}

/// The engine itself would think of one.
bool MakesSense(rt::Vec3 ball, float metres) {
    // Built once and shared by all calls. The distance is asked first, so from 30 m on the engine
    // isn't consulted at all.
    static const football::Setup usual;
    return metres < 30 &&
           football::GoalChance(usual, 0, Common::Extentions::ToEngineVector(ball).Flat()) >= 0.2f;
}

struct Decision {
    static constexpr const char* kind = "decision";
    static auto Fields(auto& one) {
        // Bound by place, not by name: there must be as many names as Composition has fields, in
        // their order. A new field there doesn't compile until it is named here, and it has to go
        // into the tie as well to be part of the note.
        auto& [goalAside, manHeight, belowBall, hidden, hidesBall, isBeforeBall, isOnOther, strays, isInAir,
               seemsHeld, fromSide, lawn, metre, horizon, mates, yaw, away, besideCourt] = one.picture;
        return std::tie(one.scene, one.level, one.number, one.metres, one.shot, one.mate, one.first.hasGoal,
                        one.first.hasMate, one.first.goalWidth, one.rest.hasGoal, one.rest.hasMate,
                        one.rest.goalWidth, goalAside, manHeight, belowBall, hidden, hidesBall, isBeforeBall,
                        isOnOther, strays, isInAir, seemsHeld, fromSide, lawn, metre, horizon, mates, yaw,
                        away, besideCourt, one.seenMates, one.unseenMates, one.refusesMate, one.feint,
                        one.hasManToBeat, one.gates.needed, one.gates.seen);
    }

    int scene = 0, level = 0, number = 0;
    float metres = 0;
    bool shot = false, mate = false;   // a shot makes sense; the hint is a pass
    View first, rest;                  // when a swipe may begin; when the camera stands
    Composition picture;
    size_t seenMates = 0, unseenMates = 0;   // of those in the sector
    bool refusesMate = false;                // a swipe at the hint's man
    bool feint = false, hasManToBeat = false;
    Gates gates;
};

/// How far the view turns from a decision to the next one, and how much of that the one after it takes back.
void TellTurns(const std::vector<Decision>& decisions, Figures& figures) {
    std::vector<float> turns, returns;
    // The next number within the same level. That there is a decision before it is asked first,
    // which keeps place - 1 in range.
    const auto follows = [&](size_t place) {
        return place > 0 && decisions[place].level == decisions[place - 1].level &&
               decisions[place].number == decisions[place - 1].number + 1;
    };
    const auto turnTo = [&](size_t place) {
        return rt::DeltaAngle(decisions[place - 1].picture.yaw, decisions[place].picture.yaw);
    };
    for (size_t place = 0; place < decisions.size(); ++place) {
        if (!follows(place)) continue;
        const float turn = turnTo(place);
        turns.push_back(std::abs(turn));
        if (!follows(place - 1)) continue;
        const float before = turnTo(place - 1);
        // Opposite signs mean a turn back, of which the smaller part counts: yaws of 0, 50 and 20
        // give turns of 50 and -30 and a return of 30. Turning on the same way gives 0, which
        // stays in the spread.
        returns.push_back(before * turn < 0 ? std::min(std::abs(before), std::abs(turn)) : 0);
    }
    figures.Spread("turned to the next decision, degrees", turns, Figures::Worst::Most);
    figures.Share("it turns by more than 120 degrees", turns, [](float turn) { return turn > 120; });
    figures.Spread("and back to the one after it", returns, Figures::Worst::Most);
}

}   // namespace

struct Views::Open {
    Decision decision;
};

Views::Views(Notes& notes) : notes(notes) {}
// Open is complete here, as the pointer to it needs for deleting it.
Views::~Views() = default;

void Views::Watch() {
    const PZ::Match* match = OpenMatch();
    // wasOpen is updated in each call. The first picture of a decision goes on, later ones of the
    // same decision end here, and those without a decision go on to the notes of running play.
    if (std::exchange(wasOpen, match != nullptr) && match) return;
    running.Note(match != nullptr);
    if (!match) return;
    const rt::Vec3 ball = match->GetBallPos();
    const float metres = Length(Common::Extentions::ToXZVector(Court::GoalCenter - ball));
    // A decision still waiting here, because NoteRest didn't come while it was open, is dropped
    // without a note.
    open = std::make_unique<Open>(Decision{.scene = GameProgress::Progress(),
                                           .level = PZ::MatchLevels::CurrentLevelId(),
                                           .number = match->ballDestInput->InputSequenceId(),
                                           .metres = metres,
                                           .shot = MakesSense(ball, metres),
                                           .mate = MateOf(*match) != nullptr,
                                           .first = ViewOf(*match)});
}

void Views::NoteRest() {
    const PZ::Match* match = OpenMatch();
    if (!match || !open) return;
    // Taking it out leaves `open` empty, so a second call in the same decision notes nothing.
    Decision decision = std::exchange(open, nullptr)->decision;
    decision.rest = ViewOf(*match);
    decision.picture = CompositionOf(*match);
    int seen = 0;
    // `seen` is filled by the call; those whom it returns, to the left and to the right, are in
    // the sector but not seen.
    const auto unseen = match->GetCantSeeButInAnglePlayers(seen);
    decision.seenMates = static_cast<size_t>(seen);
    decision.unseenMates = unseen.left.size() + unseen.right.size();
    if (const auto* mate = MateOf(*match))
        decision.refusesMate = !match->ballDestInput->MayPassTo(mate->Place().Position());
    decision.feint = match->ballDestInput->CurrentInput->feint();
    decision.hasManToBeat = ShowsManToBeat(*match);
    decision.gates = GatesOf(*match);
    notes.Add(decision);
    NotePrizes(notes);
}

void Views::Tell(const std::string& file, Figures& figures) {
    using Worst = Figures::Worst;
    const auto all = Notes::Read<Decision>(file);
    const auto shot = &Decision::shot;
    const auto near = [](const Decision& one) { return one.metres < 30; };
    const auto pass = [&](const Decision& one) {
        return one.mate && near(one);
    };   // farther out he always is
    const auto rests = [](const Decision& one) { return one.rest.hasGoal; };
    figures.Share("both posts when a shot makes sense", all, shot, rests);
    figures.Share("both posts then, when a swipe may begin", all, shot,
                  [](const Decision& one) { return one.first.hasGoal; });
    figures.Share("both posts when no shot makes sense", all, std::not_fn(shot), rests);
    figures.Share("the hint's man, within 30 m", all, pass,
                  [](const Decision& one) { return one.rest.hasMate; });
    figures.Share("a swipe at the hint's man is refused", all, &Decision::mate, &Decision::refusesMate);
    figures.Share(
        "a ball in the air seems to lie in an opponent's hands", all,
        [](const Decision& one) { return one.picture.isInAir; },
        [](const Decision& one) { return one.picture.seemsHeld; });
    // `picture.mates` counts any mate of whom less than half is hidden, while `rest.hasMate` means
    // the hinted man alone and doesn't ask whether somebody hides him.
    figures.Share("neither the goal nor a mate", all,
                  [](const Decision& one) { return !one.rest.hasGoal && !one.picture.mates; });
    for (const float most : {30.f, 45.f, 60.f, 90.f})
        figures.Share(
            rt::Format("within 45 m it looks more than {0} degrees away from the goal", most), all,
            [](const Decision& one) { return one.metres < 45; },
            [&](const Decision& one) { return one.picture.away > most; });
    figures.Share(
        "gates close the goal: one of them is seen", all,
        [](const Decision& one) { return one.gates.needed > 0; },
        [](const Decision& one) { return one.gates.seen > 0; });
    TellTurns(all, figures);
    figures.Share("others hide a part of the man on the ball", all,
                  [](const Decision& one) { return one.picture.hidden > 0.05f; });
    figures.Share("the ball is hidden", all,
                  [](const Decision& one) { return one.picture.isOnOther || one.picture.hidesBall; });
    figures.Share("he waits before the ball", all,
                  [](const Decision& one) { return one.picture.isBeforeBall; });
    figures.Share("the lower edge cuts off a man's feet", all,
                  [](const Decision& one) { return one.picture.strays > 0; });
    figures.Share("a feint is offered", all, &Decision::feint);
    figures.Share("and its man is seen", all, &Decision::feint, &Decision::hasManToBeat);
    // Summed over all decisions, not a mean of their shares: 30 seen and 10 unseen make 75 % of
    // 40. With nobody in any sector the figure is left out, as it would divide by 0.
    size_t seen = 0, unseen = 0;
    for (const Decision& one : all) seen += one.seenMates, unseen += one.unseenMates;
    if (seen + unseen > 0)
        figures.Add("mates in the sector who are seen", 100. * double(seen) / double(seen + unseen),
                    seen + unseen);
    figures.Share(
        "the man on the ball is below 100 pixels, from 9 to 30 m", all,
        [&](const Decision& one) { return one.metres >= 9 && near(one); },
        [&](const Decision& one) { return one.picture.manHeight * figures.pixels < 100; });
    figures.Share("lawn on more than 0.6 of the picture", all,
                  [](const Decision& one) { return one.picture.lawn > 0.6f; });
    figures.Share("a side of the picture looks along a stand", all,
                  [](const Decision& one) { return one.picture.besideCourt > 0; });
    figures.Share("the horizon in the lower half", all,
                  [](const Decision& one) { return one.picture.horizon < 0.5f; });

    // `counts` may be a member or a function, hence std::invoke; `value` gives a share of the
    // picture's height, which becomes pixels here.
    const auto spread = [&](std::string name, auto&& counts, auto&& value, Worst worst) {
        std::vector<float> values;
        for (const Decision& one : all)
            if (std::invoke(counts, one)) values.push_back(value(one) * figures.pixels);
        figures.Spread(std::move(name), values, worst);
    };
    const auto width = [](const Decision& one) { return one.rest.goalWidth; };
    const auto height = [](const Decision& one) { return one.picture.manHeight; };
    spread("the goal's width when a shot makes sense, pixels", shot, width, Worst::Least);
    spread("the man on the ball, within 30 m, pixels", near, height, Worst::Least);
    spread(
        "10 m of grass, 15 m beyond the ball, pixels", [](const Decision&) { return true; },
        [](const Decision& one) { return one.picture.metre * 10; }, Worst::Least);
    spread(
        "from the ball to the nearer side, pixels", [](const Decision&) { return true; },
        [](const Decision& one) { return one.picture.fromSide; }, Worst::Least);
    float from = 0;
    // The bands join without overlap: exactly 14 m falls into 14 to 21, and from 120 m on a
    // decision falls into none.
    for (const float to : {9.f, 14.f, 21.f, 30.f, 45.f, 120.f}) {
        const auto isThere = [&](const Decision& one) { return one.metres >= from && one.metres < to; };
        const std::string where = rt::Format("{0} to {1} m: ", from, to);
        spread(where + "the goal's width", isThere, width, Worst::Least);
        spread(where + "the man on the ball", isThere, height, Worst::Least);
        spread(
            where + "the goal beside the middle", isThere,
            [](const Decision& one) { return one.picture.goalAside; }, Worst::Most);
        spread(
            where + "below the ball", isThere, [](const Decision& one) { return one.picture.belowBall; },
            Worst::Most);
        // Has to come last: isThere holds `from` by reference, and would otherwise see an empty
        // band.
        from = to;
    }
}

}   // namespace robot
