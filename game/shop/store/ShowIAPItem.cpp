/*
 * Runs the store's buttons on the career map and settles which offer to remove the adverts is on.
 * Enabled calls ChooseOffer first, which writes its choice into the one shared runningOffer; the
 * static getters only read that, so other code can ask without holding the component. The stored
 * number and removeAdClock carry an offer from one showing to the next. Update looks again twice a
 * second, hides the offer once its time is over and refreshes the store's badge.
 */
#include "game/shop/store/ShowIAPItem.h"

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/WindowID.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/StoreClock.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Fields.h"

using PZ::ABTest;

namespace {

struct RunningOffer {
    int ButtonId = 0;
    bool CheckLimit = false, ForcePopup = false;
    rt::Ref<rt::Button> _removead, vip;
};
rt::Static<RunningOffer> runningOffer;

void ShowOfferTime(const rt::Button& button, bool isShown) {
    rt::Object& plate = *button.Owner().Find("Time");
    plate.SetActive(isShown);
    plate.GetBelow<rt::UiText>(true)->SetText(removeAdClock.Left());
}

}   // namespace

void ShowIAPItem::Describe(rt::Fields<ShowIAPItem>& saved) {
    saved("_removeads", &ShowIAPItem::_removeads);
    saved("_vip", &ShowIAPItem::_vip);
    saved("_store", &ShowIAPItem::_store);
}

bool ShowIAPItem::IAPReady() {
    return IAPManager::Instance().Inited;
}
bool ShowIAPItem::EnableRemovead() {
    return AdsManager::EnableAD() && IAPReady();
}

bool ShowIAPItem::EnableVIP() {
    return LocalIntSave::GetInt(Srv::subscription) != 1 &&
           GameProgress::Progress() >= ABTest::IAPSubscriptionLevel() && IAPReady();
}

bool ShowIAPItem::EnableNewbie() {
    return LocalIntSave::GetInt(Srv::start_package_1) != 1 && LocalIntSave::GetInt(Srv::subscription) != 1 &&
           GameProgress::Progress() >= ABTest::IAPStarterPackLevel() && IAPReady();
}

int ShowIAPItem::ButtonId() {
    return runningOffer->ButtonId;
}
bool ShowIAPItem::CheckLimit() {
    return runningOffer->CheckLimit;
}
bool ShowIAPItem::ForcePopup() {
    return runningOffer->ForcePopup;
}

// Numbers 0 (none) and 1 (the one that career progress brings) never count as due. The button is
// tested before its use because ChooseOffer can leave it empty.
bool ShowIAPItem::IsRemoveAdOfferDue() {
    const auto& button = runningOffer->_removead;
    return ForcePopup() && ButtonId() > 1 && AdsManager::EnableAD() && button &&
           button->Owner().IsActiveInScene();
}

void ShowIAPItem::subSuccess() {
    ui::Show(runningOffer->vip, false);
    ui::Show(runningOffer->_removead, false);
}

void ShowIAPItem::enableVIPBtn() {
    if (runningOffer->vip) runningOffer->vip->SetInteractable(true);
}

void ShowIAPItem::Created() {
    runningOffer->vip = _vip;
    _vip->Clicked.Add({this, [] {
                           namespace Id = Common::WindowID;
                           EventLog::LogEvent("iap_vip_click_main");
                           Common::ViewManager::Instance().OpenWindow(
                               ABTest::UIStyleNew() ? Id::Win_Subscription1 : Id::Win_Subscription);
                       }});
    ui::OnClick(_store, this, &ShowIAPItem::OpenStore);
    RefreshNotification();
}

void ShowIAPItem::OpenStore() {
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Store, std::any(false));
    storeClickTime = PZ::Utils::GetUtcTime();
}

void ShowIAPItem::Enabled() {
    ChooseOffer();
    ui::Show(_vip, EnableVIP());
    // Locked at each showing, until enableVIPBtn is called.
    _vip->SetInteractable(false);
    ui::Show(_store, GameProgress::Progress() >= ABTest::IAPStoreLevel());
    ShowOfferTime(*_store, CheckLimit());
}

void ShowIAPItem::ChooseOffer() {
    RunningOffer& offer = *runningOffer;
    ui::Show(_removeads, false);
    offer._removead = nullptr;
    offer.CheckLimit = false;

    auto [planned, seconds, popup] = PZ::GameData::GetCurrentIAPRemoveAdConfig();
    const int stored = EasySave::GetInt(saveKey::removeadButtonid, 0);
    // A new plan with a time limit replaces a running offer at once, while one without a limit
    // waits for the old clock. With 3 stored and 4 planned for 3600 s, 4 begins; with 4 planned
    // for 0 s, 3 goes on while its clock runs.
    const bool beginsAnew = seconds > 0 && stored != planned;
    const bool isRunning = !beginsAnew && removeAdClock.Time() > PZ::Utils::GetUtcTime();
    // An offer whose time has passed is not given twice: with 3 stored and 3 still planned, the
    // number becomes 0.
    offer.ButtonId = isRunning ? stored : stored == planned ? 0 : planned;
    // Must come before ForcePopup is worked out, so that a changed number may open its window by
    // itself again.
    if (stored != offer.ButtonId) EasySave::SetInt(saveKey::removeadPopup, 0);
    offer.ForcePopup = popup == 1 && EasySave::GetInt(saveKey::removeadPopup, 0) == 0;
    if (GameProgress::Progress() >= ABTest::IAPRemoveAdLevel()) {
        offer.ButtonId = 1;
        seconds = 0;
    }
    if (offer.ButtonId < 1 || offer.ButtonId > std::ssize(_removeads)) return;
    offer._removead = _removeads[offer.ButtonId - 1];
    // Leaving here starts no clock and stores no number, so an offer loses no time while the store
    // is not ready.
    if (!EnableRemovead()) return;

    ui::Show(offer._removead, true);
    offer._removead->SetInteractable(true);
    offer.CheckLimit = seconds > 0 || isRunning;
    // A running clock is left alone; setting it at each showing would keep pushing the end away.
    if (offer.CheckLimit && !isRunning) {
        removeAdClock.SetIn(seconds);
        EasySave::SetInt(saveKey::removeadButtonid, offer.ButtonId);
    }
    if (offer.ButtonId > 2) ShowOfferTime(*offer._removead, offer.CheckLimit);
}

void ShowIAPItem::Update() {
    if ((timer += rt::Clock::DeltaTime()) < 0.5f) return;
    timer = 0;
    const bool isOver = (CheckLimit() && removeAdClock.HasPassed()) || !EnableRemovead();
    // Only a button still shown is touched, so one that subSuccess has hidden stays hidden until
    // the next ChooseOffer.
    if (const auto& button = runningOffer->_removead; ui::IsShown(button)) {
        if (CheckLimit()) ShowOfferTime(*button, ButtonId() > 2);
        ui::Show(button, !isOver);
    }
    if (CheckLimit()) ShowOfferTime(*_store, !isOver);
    RefreshNotification();
}

/// The free ticket has come back since he last looked.
void ShowIAPItem::RefreshNotification() {
    // With a ticket due at 1000, a store last opened at 900 gets the badge from 1001 on; opening
    // it at 1005 clears the badge until a later due time.
    const int due = freeTicketClock.Time();
    _store->Owner()
        .Find("notification")
        ->SetActive(due >= 1 && freeTicketClock.HasPassed() && storeClickTime < due);
}
