/*
 * Shows next season's clubs as a row of slots, each with a star threshold, and marks them locked,
 * newly won or plain. The stars of this opening are compared with those stored at the last one, so
 * a badge appears only for what was won in between. The stored count is therefore read before the
 * slots are filled and overwritten after them.
 */
#include "game/career/transfer/Win_TransferTargets.h"

#include <algorithm>

#include "game/career/transfer/ClubOffer.h"
#include "game/career/transfer/UI_ClubSlice.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"

namespace {

/// The stars at the last opening; 0 before the first of a season.
constexpr const char* SeenStarsKey = "transfer_targets_notification";

// The last slot whose threshold is met wins. With thresholds 0, 10, 25 and 12 stars the result is
// slot 1. It is also 0 when no threshold is met, so the first slot is never locked.
int HighestTargetReached(const std::vector<int>& thresholds, int stars) {
    int highest = 0;
    for (int slot = 0; slot < std::ssize(thresholds); ++slot)
        if (stars >= thresholds[slot]) highest = slot;
    return highest;
}

}   // namespace

void Win_TransferTargets::Describe(rt::Fields<Win_TransferTargets>& saved) {
    saved("closeBtn", &Win_TransferTargets::closeBtn);
    saved("currentStars", &Win_TransferTargets::currentStars);
    saved("desc", &Win_TransferTargets::desc);
    saved("clubToggles", &Win_TransferTargets::clubToggles);
}

void Win_TransferTargets::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    const int stars = PZ::Utils::GetCurrentSeasonStarRecordCount();
    currentStars->SetParam({stars});
    // After the last season there is nothing to aim for: the window keeps its star count, and
    // neither the stored stars nor the event below is touched.
    const PZ::GameData::Season* next = PZ::GameData::GetSeasonById(GameProgress::SeasonID() + 1);
    if (!next) return;

    ClubOffer offer(*next, false);
    offer.InitClub(false, false);
    const std::vector<int> thresholds = PZ::GameData::GetCurrentSeasonTransferTargetsConfig();
    const int last = rt::Settings::GetInt(SeenStarsKey);
    const int reached = HighestTargetReached(thresholds, stars);
    const int seen = last > 0 ? HighestTargetReached(thresholds, last) : 0;
    // The three lists come from different sources and may differ in length; the shortest one sets
    // how many slots are filled.
    for (int slot = 0;
         slot < std::min({std::ssize(clubToggles), std::ssize(thresholds), std::ssize(offer.Slots())});
         ++slot) {
        UI_ClubSlice& item = *clubToggles[slot];
        item.Show(*offer.Slots()[slot].club, true);
        item.Choice().SetInteractable(false);
        // With thresholds 0, 10, 25, a last count of 12 and 30 stars now, reached is 2 and seen is
        // 1: slot 2 gets the badge, slots 0 and 1 stay plain. On a first opening every reached
        // slot gets it.
        if (slot > reached) {
            item.Lock("transfer_targets_locked");
            item.ShowNote("transfer_targets_stars", thresholds[slot]);
        } else if (last == 0 || slot > seen) {
            item.ShowBadge("transfer_badge_new");
        }
    }
    if (!thresholds.empty() && stars >= thresholds.back()) desc->SetString("transfer_targets_desc5");

    // At least 1 is stored, because 0 means that the window has not been opened yet. A player
    // without stars would otherwise see the badges again at each opening.
    rt::Settings::SetInt(SeenStarsKey, std::max(stars, 1));
    EventLog::LogEvent("transfer_targets_dialog_open",
                       {{"progress", GameProgress::Progress()}, {"stars", stars}});
}
