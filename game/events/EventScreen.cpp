/*
 * Holds what the event windows share: closing, handing over to another window, the countdown and
 * the trip to the chest screen. AfterClose is the thread between windows: the close button runs
 * it, while GiveWayTo passes it to the next window. A derived window calls OnOpen first, then
 * CountDown with the function that tells its remaining time.
 */
#include "game/events/EventScreen.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/ui/controls/Optional.h"

using Common::ViewManager;

void EventScreen::Describe(rt::Fields<EventScreen>& saved) {
    saved("closeBtn", &EventScreen::closeBtn);
    saved("countdown", &EventScreen::countdown);
}

void EventScreen::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    ui::OnClick(closeBtn, this, &EventScreen::OnCloseButton);
    ClickOnBack(closeBtn);
}

void EventScreen::OnCloseButton() {
    if (!IsOpen()) return;
    // Taken out before closing, so the callback can't run twice and doesn't depend on the member
    // after Close.
    const std::function<void()> next = std::exchange(AfterClose, {});
    Close();
    if (next && ViewManager::Instance().CurrentWindowId() != Common::WindowID::Win_MatchInfoSimple1) next();
}

void EventScreen::GiveWayTo(std::string_view windowId) {
    if (!IsOpen()) return;
    const std::function<void()> next = std::exchange(AfterClose, {});
    CloseWithoutAnim();
    // The waiting callback moves on to the new window and runs when that one is closed. If no
    // window opens, it runs at once, so that whoever waits isn't left hanging.
    if (auto* window = ViewManager::Instance().OpenWindow<EventScreen>(windowId))
        window->AfterClose = next;
    else if (next)
        next();
}

void EventScreen::OpenChest(Chest chest) {
    std::vector<rt::Ref<rt::Object>> screens;
    // Gathered now, so that the same windows that hide for the chest are shown again afterwards.
    for (const auto& layer : {ViewManager::Instance().WinRoot, ViewManager::Instance().TopRoot})
        for (EventScreen* screen : layer->AllBelow<EventScreen>()) screens.emplace_back(screen->Owner());

    const auto claim = [chest](bool isBonus) {
        if (chest.noteClaimed) chest.noteClaimed();
        return TourChestManager::Instance().ClaimChallengeReward(chest.sceneId, isBonus, chest.type);
    };
    // `afterwards` may hold a bare pointer to this window, so it runs only if the window still
    // exists and is open.
    const auto comeBack = [screens, self = rt::Ref<EventScreen>(this), afterwards = chest.afterwards] {
        ui::Show(screens, true);
        if (self && self->IsOpen() && afterwards) afterwards();
    };
    UI_OpenTourChest::Prepare({.SceneId = chest.sceneId,
                               .ChestType = chest.type,
                               .TourChestCallback = claim,
                               .CloseAction = comeBack,
                               .RestoreBannerOnClose = chest.restoresBanner});
    SceneHelper::SwitchToOpenTourChest([screens] { ui::Show(screens, false); });
}

void EventScreen::CountDown(std::string (*remain)()) {
    // Must be set before the first refresh, which calls it.
    remainOfEvent = remain;
    RefreshRemain();
    Schedule(&EventScreen::RefreshRemain, 0.5f, 0.5f);
}

void EventScreen::RefreshRemain() {
    const std::string remain = remainOfEvent();
    const bool isOver = remain.starts_with('-');
    if (countdown)
        countdown->SetString(isOver ? "end" : IsDone() ? "event_next_in" : "event_ends_in", {remain});
    // Called at each refresh that finds the time over, not just at the first, so an override must
    // bear repeated calls. It comes even without a countdown label.
    if (isOver) OnOver();
}

void EventScreen::ShowItem(const rt::Ref<rt::UiImage>& image, int itemId) {
    ui::Show(image, itemId >= 1);
    // The sprite is named after the number itself: item 12 uses "12". Ids below 1 mean no item and
    // skip the lookup.
    if (image && itemId >= 1)
        image->SetSprite(
            Common::ResourcesManager::Instance().GetSprite(PZ::Const::LockRoom, std::to_string(itemId)));
}
