/*
 * Sells the subscription and gives what belongs to it. OnOpen lays out the window with or without
 * a free trial, and Subscribe hands Purchase a delivery that ends in OnSubscription. That method
 * is static and needs no window, so a restored subscription takes the same path: it sets the flag
 * in the save, gives the looks and the first tickets, and hides the offers on the map.
 * GetDailyTickets pays by the date of the last payment, which it keeps in the save.
 */
#include "game/shop/store/Win_Subscription.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SyncDataBase.h"
#include "game/platform/help/Links.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/Purchase.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiBox.h"

/// "2026-6-1" or "2026-06-01 12:30:00", as seconds since 1970 of that clock.
static int64_t SecondsOfStoredDate(std::string_view text) {
    const auto halves = rt::Split(text, ' ');
    // An unreadable day becomes 2100, the same far date that GetDailyTickets uses when none is
    // stored, so both end in a negative number of days.
    const auto day = PZ::Utils::ParseDate(halves[0]).value_or(std::chrono::year(2100) / 1 / 1);
    int64_t time = 0;
    // Each part multiplies what came before by 60: 12:30:00 goes 12, 750, 45000. The remainder
    // keeps the sum small however many parts the text has.
    if (halves.size() > 1)
        for (const std::string& part : rt::Split(halves[1], ':')) time = time % 86400 * 60 + rt::ToInt(part);
    return std::chrono::sys_seconds(day).time_since_epoch().count() + time;
}

void Win_Subscription::Describe(rt::Fields<Win_Subscription>& saved) {
    saved("closeBtn", &Win_Subscription::closeBtn);
    saved("subBtn", &Win_Subscription::subBtn);
    saved("privacyBtn", &Win_Subscription::privacyBtn);
    saved("privacyBtn1", &Win_Subscription::privacyBtn1);
    saved("loading", &Win_Subscription::loading);
    saved("price", &Win_Subscription::price);
    saved("description", &Win_Subscription::description);
    saved("terms", &Win_Subscription::terms);
    saved("list", &Win_Subscription::list);
    saved("list1", &Win_Subscription::list1);
    saved("item1", &Win_Subscription::item1);
}

void Win_Subscription::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    AdsManager::Instance().HideBanner(AdsManager::BannerPosition::Bottom);
    const bool hasTrial = IAPManager::Instance().CanDiscountVIP;
    price->SetParam({IAPManager::Instance().GetLocalPriceByProductID(productId)});
    for (const auto& label : item1) label->SetString("vip_item4");
    ui::Show(list, !hasTrial);
    ui::Show(list1, hasTrial);
    rt::UiBox& button = rt::UiBox::Of(subBtn->Owner());
    if (hasTrial) button.SetAnchoredPosition(button.AnchoredPosition() + rt::Vec2{0, 30});
    description->SetString(hasTrial ? "free_trial_description_android"
                                    : "subscription_terms_description_android");
    FitLanguage();

    CloseOnClick(closeBtn);
    ui::OnClick(subBtn, this, &Win_Subscription::Subscribe);
    privacyBtn->Clicked.Add(Links::OpenPrivacyPolicy);
    privacyBtn1->Clicked.Add(Links::OpenTermsOfService);
}

void Win_Subscription::FitLanguage() {
    using enum LanguageSetting::eLanguage;
    const auto language = LanguageSetting::Language();
    if (language == JA || language == ZH_CN || language == ZH_TW || language == ZH_HK) {
        auto style = terms->Style();
        // With the lower bound raised to the normal size, the terms are not set smaller in these
        // languages.
        style.smallestSize = style.size;
        terms->SetStyle(style);
    }
    if (language != RU) return;
    for (const auto& link : {privacyBtn, privacyBtn1}) {
        rt::UiText& label = *link->Owner().GetBelow<rt::UiText>(true);
        auto style = label.Style();
        style.size = 40;
        label.SetStyle(style);
    }
}

void Win_Subscription::OnClose() {
    WindowBase::OnClose();
    Win_HighlightBanner::ShowBanner("subscription_close");
    Closed = true;
}

void Win_Subscription::Subscribe() {
    EventLog::LogEvent("iap_vip_click");
    // OnSubscription runs whether or not the window is still there. The window closes before the
    // message appears, and the message asks to be on top, as the one for a failure does.
    const auto deliver = [self = rt::Ref(this)] {
        OnSubscription(true);
        if (self && self->IsOpen()) self->Close();
        Purchase::TellSuccess(false, true);
        IAPManager::SendIAPData(productId);
        EventLog::LogEvent("iap", "id", productId);
    };
    Purchase{.productId = productId,
             .offerToken = IAPManager::Instance().VIPOfferToken,
             .window = Owner(),
             .loading = loading,
             .deliver = deliver,
             .failed = [](const std::string& error) { Purchase::TellFailure(error, true); }}
        .Begin();
}

void Win_Subscription::OnSubscription(bool firstDay) {
    // A delivery and a restore can both arrive for one subscription; the flag lets only the first
    // give anything.
    if (LocalIntSave::GetInt(Srv::subscription) == 1) return;
    LocalIntSave::SetInt(Srv::subscription, 1);
    CheckVIPItems();
    rt::Settings::SetInt("new_avatar_collected", 1);
    GetDailyTickets(firstDay);
    ShowIAPItem::subSuccess();
    EasySave::SetInt("subscripted", 1);   // sic
}

void Win_Subscription::CheckVIPItems() {
    TourChestManager::Instance().GiveMembersLooks();
}

void Win_Subscription::GetDailyTickets(bool firstDay) {
    const int64_t now = PZ::Utils::GetLocalTime().time_since_epoch().count();
    // Counts whole days of 86400 s in local time, as the stored date is local too. From 2026-06-01
    // 12:30:00 to 2026-06-03 12:29:59 it is 1 day, which gives 3 tickets.
    int days = static_cast<int>(
        (now - SecondsOfStoredDate(EasySave::GetString("last_daily_rewards_date", "2100-1-1"))) / 86400);
    // With no date stored the difference to 2100 is negative; a new subscriber gets one day's
    // tickets for it, and other calls give nothing.
    if (days < 0 && firstDay) days = 1;
    // The date stays as it is, so a day that has only begun goes on counting.
    if (days < 1) return;
    RewindCoinData::SetCount(RewindCoinData::Count() + 3 * days);
    // The date moves to now, not by whole days, so the hours beyond the last full day are dropped.
    // It also replaces the far date and so starts the daily count.
    EasySave::SetString("last_daily_rewards_date", rt::FormatDate("yyyy-MM-dd HH:mm:ss", now));
}
