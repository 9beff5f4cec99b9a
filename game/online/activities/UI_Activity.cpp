/*
 * Keeps one activity's entry on the main menu up to date and decides when it may open a window
 * unasked. `Update` calls `AutoRefresh` once a second, which shows or hides the panel, may open an
 * ended round's board or the announcement, and then draws the step or the ranking. Clicks on the
 * board button reach the same `OpenLeaderboardForClaim` as the automatic way. `everOpened` stops
 * only the automatic way from opening a second time.
 */
#include "game/online/activities/UI_Activity.h"

#include <algorithm>
#include <cmath>

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/level/SceneHelper.h"
#include "game/net/link/ServerLink.h"
#include "game/online/WindowID.h"
#include "game/online/activities/Win_CommonLeaderboard.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/motion/Animator.h"

using Common::ViewManager;

namespace {

// Leaves a button alone that has no animator or is not active in the scene, which is why
// `AutoRefresh` switches the parts on or off before it calls this.
void Shake(const rt::Ref<rt::Button>& button, bool shakes) {
    if (auto* animator = button->Get<rt::Animator>(); animator && button->Owner().IsActiveInScene())
        animator->Play(shakes ? "shake" : "stay");
}

}   // namespace

void UI_Activity::Describe(rt::Fields<UI_Activity>& saved) {
    saved("_UIPanel", &UI_Activity::_UIPanel);
    saved("time", &UI_Activity::time);
    saved("progressUI", &UI_Activity::progressUI);
    saved("_progressButton", &UI_Activity::_progressButton);
    saved("collectingHint", &UI_Activity::collectingHint);
    saved("collected", &UI_Activity::collected);
    saved("rankingUI", &UI_Activity::rankingUI);
    saved("_leaderboardButton", &UI_Activity::_leaderboardButton);
    saved("noConnection", &UI_Activity::noConnection);
    saved("rewardHint", &UI_Activity::rewardHint);
    saved("rewardCount", &UI_Activity::rewardCount);
    saved("rank", &UI_Activity::rank);
}

void UI_Activity::Start() {
    _UIPanel->SetActive(false);
    // In the simple style the entry switches itself off before a click is bound, and the panel
    // stays hidden.
    if (PZ::ABTest::SimpleStyle()) return SetEnabled(false);
    ui::OnClick(_progressButton, this, &UI_Activity::OpenProgress);
    ui::OnClick(_leaderboardButton, this, &UI_Activity::OpenActivity);
}

void UI_Activity::Update() {
    untilRefresh -= rt::Clock::DeltaTime();
    if (untilRefresh > 0) return;
    // Starts at 0, so the first update refreshes at once. It is set to 1 and not increased by 1,
    // so a long frame is not followed by a burst of refreshes.
    untilRefresh = 1;
    AutoRefresh();
}

void UI_Activity::AutoRefresh() {
    Activity& activity = Manager();
    _UIPanel->SetActive(IsOffered());
    if (!IsOffered()) return;

    const auto unclaimed = activity.UnclaimedRankingRewards.size();
    // The order matters, as `OpenLeaderboardForClaim` opens a window when it returns true, and the
    // announcement must then stay away. An entry with results holds back the announcements of the
    // others as well. `CheckPrompt` is asked last, when nothing else stands in the way.
    if (MayInterrupt() && !OpenLeaderboardForClaim(false) &&
        std::ranges::none_of(Owner().All<UI_Activity>(), &UI_Activity::HasResults) && activity.CheckPrompt())
        ViewManager::Instance().OpenWindow(activity.Config.WinIDPrompt);

    time->SetText(unclaimed > 0 ? StringLoader::Instance()["rewards"]
                                : PZ::Utils::FormatRemainingTime(activity.Config.endTime, true, false));
    const bool ranks = unclaimed > 0 || activity.RankingAvailable();
    progressUI->SetActive(!ranks);
    collectingHint->SetActive(activity.Collectable());
    const int count = activity.GetStepCollection();
    const ActivityEntry* step = activity.GetCurrentEntry();
    // More may be collected than the step needs: 14 for an objective of 10 shows as 10/10.
    collected->SetText(step ? rt::Format("{0}/{1}", std::min(count, step->objective), step->objective) : "");
    // Compares with what the progress window has counted up to, so the button shakes until the
    // player has watched the rest there. If nobody asked before, this call also fixes the count
    // from which news is reckoned.
    const bool hasNews = static_cast<float>(count) > ShownCollection(activity);
    Shake(_progressButton, activity.Collectable() || (step && hasNews));

    rankingUI->SetActive(ranks);
    rewardHint->SetActive(unclaimed > 0);
    rewardCount->SetText(std::to_string(unclaimed));
    Shake(_leaderboardButton, unclaimed > 0);
    noConnection->SetActive(!ServerLink::Connected());
    _leaderboardButton->SetInteractable(ServerLink::Connected());
    ui::Show(ui::ParentOf(rank), activity.MyRank() >= 0);
    // Ranks count from 0 and a negative one means none, so rank 0 is shown as 1.
    ui::SetText(rank, std::to_string(activity.MyRank() + 1));
}

/// Not in another tab or window, nor while the menu is being left: then none of its buttons answers.
bool UI_Activity::MayInterrupt() const {
    // A tab is in view when its x is less than 1 away from 0: 0.4 passes, 1 does not. A parent
    // without a box counts as in view.
    const auto* tab = Owner().Parent()->Get<rt::UiBox>();
    return (!tab || std::abs(tab->AnchoredPosition().x) < 1) && ViewManager::Instance().WindowCount() == 0 &&
           _progressButton->IsInteractable() && !SceneHelper::IsLoading();
}

/// Of an ended round, still to come or already seen.
bool UI_Activity::HasResults() const {
    // `everOpened` stays true after a claim has emptied the list, so announcements stay back for
    // as long as this entry exists.
    return everOpened || (IsOffered() && !Manager().UnclaimedRankingRewards.empty());
}

void UI_Activity::OpenProgress() {
    ViewManager::Instance().OpenWindow(Manager().Config.WinIDProgress, {.closeOther = true});
}

void UI_Activity::OpenActivity() {
    // An ended round goes before everything else. After that a player without a score gets the
    // announcement, except in a collecting activity, which leads to the board even then.
    if (OpenLeaderboardForClaim(true)) return;
    const ActivityConfig& config = Manager().Config;
    if (Manager().GetTotalScore() < 1 && !config.Collecting)   // its steps have told him all
        ViewManager::Instance().OpenWindow(config.WinIDPrompt);
    else
        ViewManager::Instance().OpenWindow(Common::WindowID::Win_CommonLeaderboard,
                                           GetLeaderboardParam(config));
}

// Returns whether it opened a board. It takes one round at a time: with rounds 3 and 5 unclaimed
// it opens 3, and once that is claimed the next click opens 5.
bool UI_Activity::OpenLeaderboardForClaim(bool manualClick) {
    Activity& activity = Manager();
    if ((everOpened && !manualClick) || activity.UnclaimedRankingRewards.empty()) return false;
    CommonLeaderboardParam param = GetLeaderboardParam(activity.Config);
    // Replaces the running round's id. `endTime` remains that of the running round, but a settled
    // board does not show it. The callback below holds the activity and not this entry, so it does
    // not depend on the entry still being there.
    param.id = activity.UnclaimedRankingRewards.front();
    param.settled = true;
    // By its id: the server may have sent another list meanwhile
    param.onClaimed = {nullptr,
                       [&activity, id = param.id] { std::erase(activity.UnclaimedRankingRewards, id); }};
    ViewManager::Instance().OpenWindow(Common::WindowID::Win_CommonLeaderboard, param);
    everOpened = true;
    return true;
}

bool UI_LegendaryMatch::IsOffered() const {
    return PZ::CurrentMode().IsLegendaryMatch && Manager().Available();
}
