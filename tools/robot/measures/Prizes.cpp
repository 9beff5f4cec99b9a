/*
 * Notes the prizes of a match that are still to be had, each with the one thing that keeps the
 * player from it, and later turns such notes into shares. NotePrizes walks masks, stars and gates
 * and asks ObstacleTo for the reason, where the first test that applies decides. TellPrizes reads
 * the records back and groups them. The two halves share nothing but the file and the words in it,
 * so a new reason must also join the list in TellPrizes, or it is left out of the figures.
 */
#include "tools/robot/measures/Prizes.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Renderer.h"
#include "runtime/ui/PointerEvents.h"
#include "tools/robot/measures/Bodies.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

struct Prize {
    static constexpr const char* kind = "prize";
    // Written and read in this order, parted by spaces, as in "prize mask 12 0 field free". Each
    // text must therefore be a single word and not empty, or the fields after it shift.
    static auto Fields(auto& one) {
        return std::tie(one.name, one.level, one.decision, one.place, one.obstacle);
    }

    std::string name;
    int level = 0, decision = 0;
    std::string place, obstacle;   // see `ObstacleTo`
};

const PZ::PlayerInfo* Kicker(const PZ::Match& match) {
    return match.GetPlayerInfo(0, static_cast<int>(match.ballDestInput->CurrentInput->playerid()));
}

/// Men before it hide a third of it.
bool IsBehind(const rt::Bounds& prize, const std::vector<BodyPart>& men) {
    // The disc that stands for the prize is half the box's height in radius and is probed with one
    // ray a spot.
    constexpr int spots = 16;
    const rt::Transform& eye = Eye().Place();
    const float radius = prize.Size().y / 2;
    int hidden = 0;
    for (int spot = 0; spot < spots; ++spot) {
        const float angle = static_cast<float>(spot) * 2.4f;   // a sunflower's seeds
        // The root spreads the spots evenly over the area, not crowded in the middle: the first
        // lies at 0.18 of the radius, the last at 0.98.
        const float out = radius * std::sqrt((static_cast<float>(spot) + 0.5f) / spots);
        // Turned with the eye, so the disc faces it from wherever it looks.
        const rt::Vec3 aside = eye.Rotation() * rt::Vec3{std::cos(angle) * out, std::sin(angle) * out, 0};
        hidden += Hides(men, eye.Position(), rt::Normalized(prize.Center() + aside - eye.Position()));
    }
    // In whole numbers: 6 of 16 spots are enough (18 >= 16), 5 are not (15).
    return 3 * hidden >= spots;
}

/// "kicker" or "man": who stands before it; else nothing.
std::string WhoHides(const rt::Bounds& prize, const PZ::Match& match) {
    const rt::Transform& eye = Eye().Place();
    // Distance along the line of sight, not straight to the eye, so men at the side compare fairly
    // with the prize.
    const auto depth = [&](rt::Vec3 place) { return Dot(place - eye.Position(), eye.Forward()); };
    std::vector<BodyPart> kicker, others;
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
            const PZ::PlayerInfo* info = match.GetPlayerInfo(team, slot);
            if (!info || !match.GetPlayer(team, slot)->Owner().IsActive()) continue;
            const Figure man = Figure::Of(*match.GetPlayer(team, slot));
            // A man counts only if his hips are at least 0.3 nearer than the prize; so one level
            // with it, such as its carrier, doesn't hide it.
            if (depth(man.hips) > depth(prize.Center()) - 0.3f) continue;
            for (const BodyPart part : BodyOf(man)) (info == Kicker(match) ? kicker : others).push_back(part);
        }
    // The kicker is tried alone and first. The others are pooled, so two men who each hide a
    // little can together make "man"; what the kicker hides is not added to theirs.
    return IsBehind(prize, kicker) ? "kicker" : IsBehind(prize, others) ? "man" : "";
}

/// One covers half of the other.
bool MeetsStar(const rt::Bounds& mask) {
    const auto onScreen = [](rt::Vec3 place) {
        const rt::Vec3 pixel = Eye().WorldToPixels(place);
        return rt::Vec2{pixel.x, pixel.y};
    };
    // The mask becomes a circle in pixels, its radius measured by projecting a second point half
    // its height to the eye's right. A star meets it when the star's centre falls inside.
    const rt::Vec2 middle = onScreen(mask.Center());
    const rt::Vec3 aside = Eye().Place().Rotation() * rt::Vec3{mask.Size().y / 2, 0, 0};
    const float radius = Length(onScreen(mask.Center() + aside) - middle);
    return std::ranges::any_of(HeroStarManager::Instance().FreeStars(),
                               [&](rt::Vec3 star) { return Length(onScreen(star) - middle) < radius; });
}

/// What keeps the player from swiping to it, or from seeing it well; "free" when nothing does.
std::string ObstacleTo(const rt::Component& prize, const PZ::Match& match, const PZ::PlayerInfo* carrier) {
    constexpr float nextToEdge = 5;   // degrees: a mate there may be passed to
    const PZ::BallDestInput& input = *match.ballDestInput;
    const auto* body = prize.Owner().GetBelow<rt::MeshRenderer>();
    // Without a mesh the object's own position serves, and the tests for men and stars before it
    // are left out.
    const rt::Vec3 place = body ? body->WorldBounds().Center() : prize.Place().Position();
    // Comes first because the pixel asked for below means something only for a place in the
    // picture.
    if (!prize.Owner().IsActive() || !IsInPicture(place, 0.02f)) return "unseen";
    const rt::Vec3 pixel = Eye().WorldToPixels(place);
    if (!rt::PointerEvents::HitsAt({pixel.x, pixel.y}).empty()) return "covered";
    const rt::Vec3 way = Common::Extentions::ToXZVector(place - match.GetBallPos());
    const float aside = std::abs(rt::DeltaAngle(input.InputAngle, Yaw::Of(way)));
    // Measured from the ball, as a turn away from the input's angle. With a slideAngle of 30, a
    // carried prize 33 degrees aside is within reach, while a loose one is "outside".
    if (aside >= input.slideAngle + (carrier ? nextToEdge : 0)) return "outside";
    const std::string before = body ? WhoHides(body->WorldBounds(), match) : "";
    if (!before.empty()) return before;
    // Asked last, and only of a loose mask, so "star" means that nothing else was in the way.
    return body && !carrier && dynamic_cast<const CarnivalMask*>(&prize) && MeetsStar(body->WorldBounds())
               ? "star"
               : "free";
}

}   // namespace

void NotePrizes(Notes& notes) {
    const PZ::Match& match = *PZ::Match::GetMatch();
    const auto note = [&](const char* name, const rt::Component& prize, const PZ::PlayerInfo* carrier) {
        // The carrier's own number is compared with that of the man who kicks now, so the same
        // prize may be noted at another decision.
        if (carrier && carrier->PlayerId == static_cast<int>(match.ballDestInput->CurrentInput->playerid()))
            return;   // his kick takes it
        const rt::Vec3 place = prize.Place().Position();
        notes.Add(Prize{name, PZ::MatchLevels::CurrentLevelId(), match.ballDestInput->InputSequenceId(),
                        carrier        ? "man"
                        : place.x > 54 ? "goal"
                                       : "field",
                        ObstacleTo(prize, match, carrier)});
    };
    for (const CarnivalMask* mask : match.Owner().AllBelow<CarnivalMask>(true))
        if (!mask->Collected) note("mask", *mask, mask->StickToPlayer.Get());
    for (const HeroStar* star : match.Owner().AllBelow<HeroStar>())
        if (!star->Collected) note(star->extra ? "coin" : "star", *star, star->StickToPlayer.Get());
    // Gates are noted only while the goal is locked. An Id below zero names no man, so that gate
    // passes for loose and is filed by where it stands.
    if (match.tools->IsGoalLocked())
        for (const OperatorTool* gate : match.Owner().AllBelow<OperatorTool>())
            if (!gate->Operated && gate->RaisesScore())
                note("gate", *gate, gate->Id < 0 ? nullptr : match.GetPlayerInfo(0, gate->Id));
}

void TellPrizes(const std::string& file, Figures& figures) {
    std::map<std::string, std::vector<Prize>> rows;
    // Each record goes into three rows: a mask in the field at decision 0 counts under "mask
    // anywhere", "mask field" and "mask at first". Rows thus overlap and must not be summed.
    for (const Prize& one : Notes::Read<Prize>(file))
        for (const std::string& row : {one.name + " anywhere", one.name + " " + one.place,
                                       one.name + (one.decision == 0 ? " at first" : " later")})
            rows[row].push_back(one);
    // A row exists only once a record has gone into it, so `prizes` is never empty here.
    for (const auto& [row, prizes] : rows)
        for (const char* obstacle : {"free", "outside", "unseen", "covered", "kicker", "man", "star"})
            figures.Share(row + ": " + obstacle, prizes,
                          [&](const Prize& one) { return one.obstacle == obstacle; });
}

}   // namespace robot
