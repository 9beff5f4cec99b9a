/*
 * Writes a line for each prize that is still to be taken, with what stands in its way, and later
 * counts these lines into a table of percentages. Note appends to the file and Tell reads it; they
 * share its name and the order of five words in a line, so a change to one needs the same change
 * in the other. Note uses the match and its input without a check, so it must be called while a
 * match is there.
 */
#include "tools/robot/Prizes.h"

#include <cstdio>
#include <fstream>
#include <map>

#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/match/controller/MatchLevels.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "runtime/ui/PointerEvents.h"
#include "tools/robot/Picture.h"

namespace robot {
namespace {

constexpr const char* suffix = ".prizes";

/// What keeps the player from swiping to it; "free" when nothing does.
std::string ObstacleTo(const rt::Component& prize, const PZ::Match& match, const PZ::PlayerInfo* carrier) {
    constexpr float nextToEdge = 5;   // degrees: a mate there may be passed to
    const PZ::BallDestInput& input = *match.ballDestInput;
    const rt::Vec3 place = prize.Place().Position();
    // The first obstacle that applies is the one told: a prize that is out of the picture and also
    // too far aside counts as unseen. The test for covers needs a pixel within the picture, so it
    // comes after this one.
    if (!prize.Owner().IsActive() || !IsInPicture(place, 0.02f)) return "unseen";
    const rt::Vec3 pixel = Eye().WorldToPixels(place);
    if (!rt::PointerEvents::HitsAt({pixel.x, pixel.y}).empty()) return "covered";
    const rt::Vec3 way = Common::Extentions::ToXZVector(place - match.GetBallPos());
    const float aside = std::abs(rt::DeltaAngle(input.InputAngle, Yaw::Of(way)));
    // With a slideAngle of 30, a prize 33 degrees aside is outside when it lies on the pitch, but
    // free when a mate carries it, as his limit is 35. Exactly on the limit is outside.
    return aside < input.slideAngle + (carrier ? nextToEdge : 0) ? "free" : "outside";
}

}   // namespace

void Prizes::Note(const std::string& views) {
    const PZ::Match& match = *PZ::Match::GetMatch();
    std::ofstream file(views + suffix, std::ios::app);
    const auto note = [&](const char* name, const rt::Component& prize, const PZ::PlayerInfo* carrier) {
        if (carrier && carrier->PlayerId == static_cast<int>(match.ballDestInput->CurrentInput->playerid()))
            return;   // his kick takes it
        const rt::Vec3 place = prize.Place().Position();
        // A carried prize is noted as "man" even beyond x = 54. No word may hold a blank, since
        // Tell splits the line at blanks.
        file << rt::Format("{0} {1} {2} {3} {4}\n", name, PZ::MatchLevels::CurrentLevelId(),
                           match.ballDestInput->InputSequenceId(),
                           carrier        ? "man"
                           : place.x > 54 ? "goal"
                                          : "field",
                           ObstacleTo(prize, match, carrier));
    };
    for (const CarnivalMask* mask : match.Owner().AllBelow<CarnivalMask>(true))
        if (!mask->Collected) note("mask", *mask, mask->StickToPlayer.Get());
    for (const HeroStar* star : match.Owner().AllBelow<HeroStar>())
        if (!star->Collected) note(star->extra ? "coin" : "star", *star, star->StickToPlayer.Get());
    // A gate with a negative Id has no carrier and is judged by its own place.
    if (match.tools->IsGoalLocked())
        for (const OperatorTool* gate : match.Owner().AllBelow<OperatorTool>())
            if (!gate->Operated && gate->RaisesScore())
                note("gate", *gate, gate->Id < 0 ? nullptr : match.GetPlayerInfo(0, gate->Id));
}

void Prizes::Tell(const std::string& views) {
    std::ifstream text(views + suffix);
    std::map<std::string, std::map<std::string, int>> counts;
    int level = 0, decision = 0;
    // Each line counts in three rows: a star on the field at decision 0 adds to "star anywhere",
    // "star field" and "star at first". Reading stops at the first line that does not fit, and a
    // file that is not there leaves the counts empty.
    for (std::string name, place, obstacle; text >> name >> level >> decision >> place >> obstacle;)
        for (const std::string& row :
             {name + " anywhere", name + " " + place, name + (decision == 0 ? " at first" : " later")})
            ++counts[row][obstacle];
    if (counts.empty()) return;
    std::printf("\nprizes: in %% of the decisions  free  outside  unseen  covered\n");
    for (auto& [row, seen] : counts) {
        int all = 0;
        // The sum is at least 1, because a row comes into being with its first count. Looking up
        // an obstacle that never came adds a 0: 3 free and 1 unseen print as 75, 0, 25 and 0.
        for (const auto& [obstacle, count] : seen) all += count;
        std::printf("prizes: %-14s %7d  %7.0f %7.0f %7.0f %7.0f\n", row.c_str(), all,
                    100. * seen["free"] / all, 100. * seen["outside"] / all, 100. * seen["unseen"] / all,
                    100. * seen["covered"] / all);
    }
}

}   // namespace robot
