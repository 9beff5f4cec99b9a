// What comes before the career map: clubs and transfers.

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/Activities.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/SaveKeys.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

namespace GameData = PZ::GameData;

/// The season whose club the player has yet to choose.
const GameData::Season* SeasonWithoutClub(const GameData::Scene& next) {
    // Three things must hold: the season reached differs from the saved one, the next match is its
    // first formal one, and its first offer names a club. Saving the season's id makes this return
    // null from then on.
    const GameData::Season* season = GameData::GetSeasonByProgress(next.Id, {});
    if (!season || GameProgress::SeasonID() == season->Id || !next.IsFirstFormalSeasonMatch) return nullptr;
    return season->GetClubId(0, true, false).empty() ? nullptr : season;
}

}   // namespace

/// Takes the first offer of a new season that names a club. Without one the player stays, or moves up from
/// the reserves.
bool SceneHelper::SignFirstOffer() {
    // Null when no scene belongs to the progress; the function then changes nothing and returns
    // false.
    const GameData::Scene* next = GameData::GetSceneById(GameProgress::Progress(), {});
    // Happens before the question of the club, so the number is set even when the result is false.
    if (next && next->IsFirstSeasonNationalMatch)
        PlayerSeasonDataSave::SetNationNumberInSeason(next->SeasonId, 0);   // the one he wears
    const GameData::Season* season = next ? SeasonWithoutClub(*next) : nullptr;
    if (!season) return false;
    const GameData::Club* club = nullptr;
    // Stops at the first offer whose id leads to a club. If offer 0 leads to none and offer 1
    // does, offer 1 is taken.
    for (int offer = 0; !club && offer < static_cast<int>(season->ClubIds.size()); ++offer)
        club = GameData::GetClubById(season->GetClubId(offer, true, false));
    if (!club) {
        // Read before the new season is stored below, while the saved data still describes the old
        // one.
        club = GameData::GetCurrentSeasonClub();
        if (const GameData::Club* mother = GameData::GetClubById(club->MotherClubId)) club = mother;
    }
    EasySave::SetString(saveKey::seasonClub, club->Id);
    // This ends the offer: a second call finds the season already saved and returns false.
    GameProgress::SetSeasonID(season->Id);
    GameProgress::SetClubChoice(ClubChoice{club->EnumIndex}, SeasonId{season->Id});
    GameData::ChooseSeasonClub(season, 0, club->EnumIndex);
    return true;
}

bool& SceneHelper::AllowSupplementaryInterstitial() {
    static rt::Static<bool> allowed;
    // Returned by reference, so that callers can set the permission as well as read it.
    return *allowed;
}

bool SceneHelper::NeedGoToTransfer() {
    rt::Log::Info("switch transfer");
    const GameData::Scene* next = GameData::GetSceneById(GameProgress::Progress(), {});
    if (!next) return false;
    // A national match asks for a shirt number, not a club, so it is checked on its own. Once the
    // number is chosen, the club may still have to be.
    if (next->IsFirstSeasonNationalMatch &&
        !PlayerSeasonDataSave::HasChosenNationNumberInSeason(next->SeasonId))
        return true;
    // The pointer serves as the answer: a season means that a club is due, null that none is.
    return SeasonWithoutClub(*next);
}

bool SceneHelper::NeedGoToLegendaryMatchTransfer() {
    // Due only while the event is available and no club is saved for it; a stored id ends it.
    return LegendaryMatchManager::Instance().Available() && LocalDataBase::LegendaryMatchClubId().empty();
}
