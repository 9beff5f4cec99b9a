/*
 * Works out the two camps of a daily scene and draws a camp in small. Both kits are settled
 * together, as one side's shirt depends on the other's, and a day that cannot be set up is logged
 * and ends in none.
 */
#include "game/events/camp/CampSides.h"

#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/match/MatchSetup.h"
#include "game/match/windows/UI_Crest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Log.h"

std::optional<CampSides> CampSidesOf(int day) try {
    if (day < 0 || day >= std::ssize(PZ::GameData::GetDailyScenes())) return std::nullopt;
    const PZ::GameDataEffective match =
        PZ::MatchSetup::ForDailyChallenge(PZ::GameDataEffective::Now(), false, day, false);
    const auto [kitA, kitB] =
        TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false);
    // The match is set up with the side flag false, which makes MyClub camp A and OppoClub camp B.
    return CampSides{CampSide{match.MyClub, kitA}, CampSide{match.OppoClub, kitB}};
} catch (const PZ::MatchSetup::Missing& missing) {
    rt::Log::Error("day {0} of the challenge has no camps: {1}", day + 1, missing.what());
    return std::nullopt;
}

float CampShare(int scoreA, int scoreB) {
    const auto a = static_cast<float>(std::max(scoreA, 0)), b = static_cast<float>(std::max(scoreB, 0));
    // Equal scores leave before the division, so 0 to 0 gives 0.5 and not 0/0. 900 to 100 would be
    // 0.9 and is held at 0.85; 0 to 7 gives 0.15.
    return a == b ? 0.5f : std::clamp(a / (a + b), 0.15f, 0.85f);
}

void UI_CampSign::Describe(rt::Fields<UI_CampSign>& saved) {
    saved("uniform", &UI_CampSign::uniform);
    saved("nation", &UI_CampSign::nation);
}

void UI_CampSign::Show(const CampSide& side) {
    const bool showsFlag = nation && side.club->IsNationalTeam();
    ui::Show(nation, showsFlag);
    ui::Show(uniform, false);
    if (showsFlag) return nation->Show(side.club);
    // The shirt stays hidden until its picture is there, and for good when none comes.
    ProfilePicGenerater::Instance().GetClubPic(side.kit, [image = uniform](const auto& picture) {
        if (!image || !picture) return;
        image->SetTexture(picture);
        ui::Show(image, true);
    });
}
