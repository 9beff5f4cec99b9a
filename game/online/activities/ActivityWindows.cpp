/*
 * Fills two kinds of activity window: the announcement with the time left, and the current step
 * with its rewards and progress. `Refresh` takes the step, its objective and the collected amount
 * from the manager, and `OnUpdate` then raises the shown count towards that amount, drawing it
 * through `ShowCount`. The shown count lies outside the windows, by activity tag, so a reopened
 * window goes on where the last one stopped.
 */
#include "game/online/activities/ActivityWindows.h"

#include <algorithm>
#include <map>

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/activities/RewardAmounts.h"
#include "game/net/link/ServerLink.h"
#include "game/online/WindowID.h"
#include "game/online/activities/Win_CommonLeaderboard.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Statics.h"

void ActivityPrompt::Describe(rt::Fields<ActivityPrompt>& saved) {
    saved("closeBtn", &ActivityPrompt::closeBtn);
    saved("okBtn", &ActivityPrompt::okBtn);
    saved("time", &ActivityPrompt::time);
}

void ActivityPrompt::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    CloseOnClick(okBtn);
    time->SetString("event_ends_in", {PZ::Utils::FormatRemainingTime(Manager().Config.endTime, true, false)});
    Manager().SetPrompted();
}

void ActivityProgress::Describe(rt::Fields<ActivityProgress>& saved) {
    saved("rewards", &ActivityProgress::rewards);
    saved("rewardAmounts", &ActivityProgress::rewardAmounts);
    saved("progress", &ActivityProgress::progress);
    saved("progressText", &ActivityProgress::progressText);
    saved("debugId", &ActivityProgress::debugId);
    saved("allClearText", &ActivityProgress::allClearText);
    saved("stepUI", &ActivityProgress::stepUI);
    saved("claimBtn", &ActivityProgress::claimBtn);
    saved("boardBtn", &ActivityProgress::boardBtn);
    saved("closeBtn", &ActivityProgress::closeBtn);
}

float& ShownCollection(const Activity& activity) {
    // The first call for a tag stores the present count, and later calls find that entry
    // unchanged. If it was 7 then and 12 have been collected since, the window counts from 7 to
    // 12. The reference stays valid when other tags are added, as a `std::map` does not move its
    // entries.
    static rt::Static<std::map<std::string, float>> shownByTag;
    const auto count = static_cast<float>(activity.GetStepCollection());
    return shownByTag->try_emplace(activity.Config.Tag, count)
        .first->second;   // no news when the game starts
}

void ActivityProgress::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    if (ActivityConfig::DebugMode() == 1) debugId->SetText(std::to_string(Manager().Config.id));
    claimBtn->Clicked.Add(this, &ActivityProgress::Claim);
    boardBtn->Clicked.Add(this, &ActivityProgress::GoToBoard);
    CloseOnClick(closeBtn);
    Refresh();
    Manager().SetPrompted();   // they tell as much as its announcement
}

void ActivityProgress::Claim() {
    Manager().ClaimCollection();
    // The next step starts from nothing: whatever the manager already holds for it is counted up
    // from 0 after `Refresh`.
    currentCollection() = 0;
    Refresh();
}

/// Without the server it would never be filled.
void ActivityProgress::GoToBoard() {
    if (!IsOpen() || !ServerLink::Connected()) return;
    const CommonLeaderboardParam board = GetLeaderboardParam(Manager().Config);
    Close();
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CommonLeaderboard, board);
}

// No entry means that all steps are done. The target is then 0, so `OnUpdate` has nothing to
// count, and the old step's texts stay as they are in the hidden `stepUI`.
void ActivityProgress::Refresh() {
    const ActivityEntry* entry = Manager().GetCurrentEntry();
    stepUI->SetActive(entry != nullptr);
    allClearText->SetActive(!entry);
    boardBtn->SetInteractable(ServerLink::Connected());
    targetCollection = entry ? Manager().GetStepCollection() : 0;
    // Only ever lowers the shown count; raising it is left to `OnUpdate`, so that the player sees
    // it grow.
    currentCollection() = std::min(currentCollection(), static_cast<float>(targetCollection));
    if (!entry) return;
    objective = entry->objective;
    ShowRewards(entry->rewards);
    ShowCount();
}

/// Only what a step pays.
void ActivityProgress::ShowRewards(const std::vector<CommonReward>& given) {
    // Indexed by the kinds of `RewardAmounts`, so the order must follow theirs. A kind with
    // `nullptr` is not shown in this window.
    constexpr const char* icons[RewardAmounts::Count] = {"icon_item_medal",      nullptr,
                                                         "icon_item_feint",      "icon_item_targetmate",
                                                         "icon_item_forceshoot", nullptr};
    std::vector<rt::UiBox*> shown;
    for (const auto& icon : rewards) ui::Show(ui::ParentOf(icon), false);
    for (const CommonReward& reward : given) {
        const auto kind = RewardAmounts::KindOf(reward.type);
        const size_t slot = shown.size();
        // A reward that is skipped uses up no slot, so the ones shown stand without gaps. Rewards
        // beyond the last slot are left out.
        if (!kind || !icons[*kind] || slot == rewards.size()) continue;
        rewards[slot]->SetSprite(FlagHelper::GetSprite("Boards", icons[*kind]));
        rewardAmounts.at(slot)->SetText((kind == RewardAmounts::Medal ? "" : "×") +
                                        std::to_string(reward.amount));
        shown.push_back(rewards[slot]->Box().ParentBox());
    }
    // Centres the row around 0 with 150 between neighbours: two stand at -75 and 75, three at
    // -150, 0 and 150.
    float x = 75 - 75 * static_cast<float>(shown.size());
    for (rt::UiBox* slot : shown) {
        slot->Owner().SetActive(true);
        slot->SetAnchoredPosition({std::exchange(x, x + 150), 0});
    }
}

void ActivityProgress::ShowCount() {
    const int whole = static_cast<int>(currentCollection());
    // An objective of 0 would divide by zero; it shows a full bar and the bare count.
    progress->SetValue(objective > 0 ? currentCollection() / static_cast<float>(objective) : 1);
    progressText->SetText(objective > 0 ? rt::Format("{0} / {1}", whole, objective) : std::to_string(whole));
    // Goes by the shown count, cut to a whole number: at 9.8 of 10 the text says 9 and the button
    // still waits.
    claimBtn->SetInteractable(whole >= objective);
}

void ActivityProgress::OnUpdate(float /*deltaTime*/) {
    // Added per update, whatever the frame time: one unit takes five updates. The `min` makes the
    // count stop exactly on the target.
    constexpr float eachFrame = 0.2f;
    const auto target = static_cast<float>(targetCollection);
    if (currentCollection() >= target) return;
    currentCollection() = std::min(currentCollection() + eachFrame, target);
    ShowCount();
}
