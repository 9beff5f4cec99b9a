/*
 * Measures how often plates of the HUD lie over what the player needs to see during play. Watch
 * tests a few places in each picture and counts every pair of thing and plate that it finds. These
 * counts belong to one stretch, which ends when the game begins or stops asking for input or when
 * the level changes; NoteStretch then writes them out and clears them. Tell adds up the stretches
 * and gives shares of the pictures looked at, separately for both states.
 */
#include "tools/robot/measures/Covers.h"

#include <algorithm>
#include <set>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Overlay.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

/// Of one decision, or of the play between two.
struct Covered {
    static constexpr const char* kind = "cover";
    static auto Fields(auto& one) {
        return std::tie(one.isAsked, one.scene, one.level, one.what, one.plate, one.pictures);
    }

    // NoteStretch fills the record by position, so the order of the members matters.
    bool isAsked = false;
    int scene = 0, level = 0;
    std::string what, plate;   // is hidden, and hides it; "all": the pictures that were looked at
    int pictures = 0;
};

struct Needed {
    std::string name;
    rt::Vec3 place;
};

std::vector<Needed> WhatOneNeeds(const PZ::Match& match, bool isAsked) {
    // Several places share a name: three across the goal at half its height and five along the
    // bar. One of them under a plate is enough for that name.
    std::vector<Needed> all{{"ball", match.GetBallPos()}};
    for (const float side : {-0.8f, 0.f, 0.8f})
        all.push_back({"goal", {Court::pitchHalfW, Court::goalHeight / 2, side * Court::goalHalfWidth}});
    for (const float side : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
        all.push_back({"bar", {Court::pitchHalfW, Court::goalHeight, side * Court::goalHalfWidth}});
    // The men are tested only while a decision is asked for; otherwise ball, goal and bar are
    // enough.
    if (!isAsked) return all;
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
            if (match.GetPlayerInfo(team, slot))
                all.push_back(
                    {team == 0 ? "mate" : "opponent", Figure::Of(*match.GetPlayer(team, slot)).skull});
    return all;
}

}   // namespace

std::string Covers::Watch() {
    constexpr int noticed = 6;   // pictures
    const PZ::Match* match = PZ::Match::GetMatch();
    // Pictures after a goal don't count. They leave the stretch open, so its counts go on if play
    // returns in the same state and level.
    if (!match || !ShowsPlay(*match) || match->LastScorePlayerId >= 0) return {};
    const PZ::BallDestInput& input = *match->ballDestInput;
    const bool asks = input.Waitinput && input.InputStep() != PZ::BallDestInput::INPUT_STATE::INPUT_NONE;
    // Has to come before the two assignments below: NoteStretch writes the old state and level
    // into its records.
    if (asks != isAsked || level != PZ::MatchLevels::CurrentLevelId()) NoteStretch();
    isAsked = asks;
    level = PZ::MatchLevels::CurrentLevelId();
    ++pictures;
    // A set, so that a pair counts once per picture even if one plate lies over all three places
    // of the goal.
    std::set<Cover> covers;
    const Overlay overlay(*match);
    for (const Needed& one : WhatOneNeeds(*match, isAsked)) {
        if (!IsInPicture(one.place, 0)) continue;
        const rt::Vec3 pixel = Eye().WorldToPixels(one.place);
        if (std::string plate = overlay.Over({pixel.x, pixel.y}); !plate.empty())
            covers.insert({one.name, std::move(plate)});
    }
    std::string picture;
    for (const Cover& cover : covers)
        if (++found[cover] == noticed)
            picture = rt::Format("{0}_over_{1}_{2}_{3}", cover.second, cover.first, GameProgress::Progress(),
                                 level);
    return picture;
}

void Covers::NoteStretch() {
    const auto note = [&](const Cover& cover, int count) {
        notes.Add(Covered{isAsked, GameProgress::Progress(), level, cover.first, cover.second, count});
    };
    // This record holds the number of pictures looked at, by which Tell divides. It is written for
    // every stretch, also when nothing was hidden.
    if (pictures > 0) note({"all", "all"}, pictures);
    for (const auto& [cover, count] : found) note(cover, count);
    pictures = 0;
    found.clear();
}

void Covers::Tell(const std::string& file, Figures& figures) {
    std::map<std::pair<bool, Cover>, double> sums;
    for (const Covered& one : Notes::Read<Covered>(file))
        sums[{one.isAsked, {one.what, one.plate}}] += one.pictures;
    for (const bool asked : {true, false}) {
        // Gives 0 if there was no such stretch. Then there are no other pairs for this state
        // either, so the division in the loop isn't reached.
        const double all = sums[{asked, {"all", "all"}}];
        double ball = 0;
        for (const auto& [what, pictures] : sums) {
            const auto& [isAsked, cover] = what;
            if (isAsked != asked || cover.first == "all") continue;
            // The ball is a single place with at most one plate per picture, so its plates can be
            // added: 30 and 12 of 600 pictures make 7 %. For the goal or the bar such a sum could
            // count a picture twice.
            if (cover.first == "ball") ball += pictures;
            figures.Add(rt::Format("{0}: {1} over {2}", asked ? "asked" : "play", cover.second, cover.first),
                        100 * pictures / all, static_cast<size_t>(all));
        }
        if (all > 0)
            figures.Add(asked ? "asked: the HUD hides the ball" : "play: the HUD hides the ball",
                        100 * ball / all, static_cast<size_t>(all));
    }
}

}   // namespace robot
