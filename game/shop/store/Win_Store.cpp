/*
 * Sells packs of tickets, gives a free ticket for a video and, outside a match, sells the offers.
 * OnOpen ties the buy buttons through Sell to OnPurchase, which wraps the goods in a closure and
 * hands it to Purchase. Those closures hold an rt::Ref and give the goods before they touch the
 * window, since it may have gone by then. ConsumeOrder and RestoreOffer give the same goods with
 * no window at all. OnUpdate rereads the shared save and clocks twice a second.
 */
#include "game/shop/store/Win_Store.h"

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/shop/store/IAPItem.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/Purchase.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/shop/store/StoreClock.h"
#include "game/shop/store/Win_Subscription.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/LayoutParts.h"

namespace {

// Packs count from 0 and products from 1: pack 0 is skip_ticket_1 with 10 tickets, pack 3 is
// skip_ticket_4 with 200. Selling, naming and consuming all go through here, so reordering
// ticketCounts changes what a paid product gives.
std::string TicketPackId(size_t pack) {
    return rt::Format("skip_ticket_{0}", pack + 1);
}
void GainTickets(int count) {
    RewindCoinData::SetCount(RewindCoinData::Count() + count);
}

void GainStarterPack() {
    // The flag in the save makes a repeated delivery or a restore harmless: the 20 tickets come
    // once.
    if (LocalIntSave::GetInt(Srv::start_package_1) == 1) return;
    AdsManager::Instance().HideBanner(AdsManager::BannerPosition::Bottom);
    GainTickets(20);
    LocalIntSave::SetInt(Srv::start_package_1, 1);
}

}   // namespace

void Win_Store::Describe(rt::Fields<Win_Store>& saved) {
    saved("ticketCount", &Win_Store::ticketCount);
    saved("closeBtn", &Win_Store::closeBtn);
    saved("countdownBtn", &Win_Store::countdownBtn);
    saved("videoBtn", &Win_Store::videoBtn);
    saved("vipBtn", &Win_Store::vipBtn);
    saved("adBtn", &Win_Store::adBtn);
    saved("adDiscountBtn3", &Win_Store::adDiscountBtn3);
    saved("adDiscountBtn4", &Win_Store::adDiscountBtn4);
    saved("removeAdTime", &Win_Store::removeAdTime);
    saved("newbieBtn", &Win_Store::newbieBtn);
    saved("newbieWords", &Win_Store::newbieWords);
    saved("packages", &Win_Store::packages);
    saved("content", &Win_Store::content);
    saved("loading", &Win_Store::loading);
}

void Win_Store::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    ingame = Name().find("InGame") != std::string::npos;
    if (ingame) stadium.emplace();
    RefreshCount();
    CloseOnClick(closeBtn);
    SetUpPacks();
    SetUpFreeTicket();
    if (!ingame) SetUpOffers();
    // A missing parameter, or one that is not a bool, counts as false. This follows SetUpOffers
    // because the offers that are shown decide how far down the tickets lie.
    if (!ingame && TryParameterAs<bool>(parameter).value_or(false)) ScrollToTickets();
    IAPManager::Instance().CheckUnconsumedOrder();   // what was paid elsewhere, or could not be saved
    EventLog::LogEvent("shop_enter", "position", ingame ? 2 : 1);
    if (!ingame) Win_HighlightBanner::HideBanner();
}

void Win_Store::OnClose() {
    WindowBase::OnClose();
    if (!ingame) Win_HighlightBanner::ShowBanner("quit_store");
}

void Win_Store::OnUpdate(float deltaTime) {
    if ((timer += deltaTime) < 0.5f) return;
    timer = 0;
    // Waiting turns into ready only by time, so just a visible countdown needs this; the way back
    // is handled when a video succeeds. The list must hold at least one button.
    if (ui::IsShown(countdownBtn.front())) RefreshFree();
    // A match never runs SetUpOffers, so there only the count is refreshed.
    ingame ? RefreshCount() : RefreshOffers();   // a late payment may have changed them
}

// --- What is on sale

void Win_Store::Sell(rt::Button& button, const std::string& id, std::function<void()> deliver) {
    button.Owner().GetBelow<rt::UiText>(true)->SetText(GetLocalPriceByProductID(id));
    // Holds its own copies of id and deliver, because callers pass temporaries that are gone by
    // the time of the click.
    button.Clicked.Add({this, [this, id, deliver] { OnPurchase(id, deliver); }});
}

void Win_Store::SetUpPacks() {
    for (size_t pack = 0; pack < std::size(ticketCounts); ++pack) {
        // Needs a card for each entry of ticketCounts; at() throws if there are fewer.
        const rt::Object& card = *packages.at(pack);
        card.Find("Text")->Get<rt::UiText>()->SetText(rt::Format("×{0}", ticketCounts[pack]));
        // The tickets come before the test of self, so a payment that ends after the window has
        // gone still counts.
        Sell(*card.Find("Buy")->Get<rt::Button>(), TicketPackId(pack), [self = rt::Ref(this), pack] {
            GainTickets(ticketCounts[pack]);
            if (!self) return;
            self->RefreshCount();
            if (self->CloseOnSuccess && self->IsOpen()) self->Close();
        });
    }
}

void Win_Store::SetUpFreeTicket() {
    RewardWithVideo* video = Get<RewardWithVideo>();
    video->OnVideoSucceed.Add({this, [this](bool) {
                                   GainTickets(1);
                                   // The clock must be set before RefreshFree, which reads it to
                                   // swap the video button for the countdown of 600 s.
                                   freeTicketClock.SetIn(freeTicketClock.longest);
                                   RefreshCount();
                                   RefreshFree();
                               }});
    for (const auto& button : videoBtn) ui::OnClick(button, video, &RewardWithVideo::OnVideoButton);
    RefreshFree();
}

void Win_Store::SetUpOffers() {
    const rt::Ref<Win_Store> self = this;
    vipBtn->Clicked.Add({this, [this] {
                             WindowBase* offer = Common::ViewManager::Instance().OpenWindow(
                                 Common::WindowID::Win_Subscription1);
                             // Subscribing in that window changes what is on sale here, so the
                             // rows are worked out again when it closes.
                             if (offer) offer->OnWindowClose.Add(this, &Win_Store::RefreshOffers);
                             EventLog::LogEvent("shop_click", "id", "subscription_weekly");
                         }});
    const auto removeAds = [self] {
        Purchase::RemoveAds();
        if (self) self->RefreshOffers();
    };
    Sell(*adBtn, noAdId, removeAds);
    Sell(*adDiscountBtn3, noAdId3, removeAds);
    Sell(*adDiscountBtn4, noAdId4, removeAds);
    Sell(*newbieBtn, newbieId, [self] {
        GainStarterPack();
        if (self) self->RefreshOffers();
    });
    RefreshOffers();
}

void Win_Store::RefreshOffers() {
    const int offer = ShowIAPItem::ButtonId();
    ui::Show(ui::ParentOf(vipBtn), ShowIAPItem::EnableVIP());
    ui::Show(ui::ParentOf(adBtn), ShowIAPItem::EnableRemovead());
    // Offers 3 and 4 share one row, in which just the matching button shows. With offer 3 the row
    // of adBtn stays as well; with offer 1 or 2 it stands alone.
    ui::Show(ui::ParentOf(adDiscountBtn3), ShowIAPItem::EnableRemovead() && (offer == 3 || offer == 4));
    ui::Show(adDiscountBtn3, offer == 3);
    ui::Show(adDiscountBtn4, offer == 4);
    ui::Show(ui::ParentOf(newbieBtn), ShowIAPItem::EnableNewbie());
    newbieWords->SetString(AdsManager::EnableAD() ? "store_starter_words" : "store_starter_tickets");
    RefreshRemoveAdTime();
    RefreshCount();
}

void Win_Store::ScrollToTickets() {
    constexpr float overlap = 10, slant = 50;   // of the rows, and what they still show below the head
    // Adds up the active rows above "desc". Rows of 300 and 200 give 50 + 290 + 190 = 530.
    float above = slant;
    for (const rt::Object* row : content->Owner().Children()) {
        if (row->Name() == "desc") break;
        if (row->IsActive()) above += rt::UiBox::Of(*row).Size().y - overlap;
    }
    // The content's height is read only after the rebuild, so that it fits the rows now shown. The
    // scroll stops at the end of the content: with 1500 high in a box of 1000, 530 becomes 500.
    rt::Layout::RebuildNow(Owner());
    const float hidden = std::max(0.f, content->Size().y - content->ParentBox()->Size().y);
    content->SetAnchoredPosition({0, std::min(above, hidden)});
}

void Win_Store::RefreshCount() {
    ticketCount->SetText(std::to_string(RewindCoinData::Count()));
}
void Win_Store::RefreshRemoveAdTime() {
    ui::SetText(removeAdTime, removeAdClock.Left());
}

void Win_Store::RefreshFree() {
    // A clock that was never set counts as passed, so the first free ticket needs no wait.
    ui::Show(videoBtn, freeTicketClock.HasPassed());
    ui::Show(countdownBtn, !freeTicketClock.HasPassed());
    for (const auto& button : countdownBtn)
        button->Owner().GetBelow<rt::UiText>(true)->SetText(freeTicketClock.Left());
}

// --- Buying

std::string Win_Store::NameOf(std::string_view id) {
    const auto text = [](const char* name) { return StringLoader::Instance().GetString(name); };
    const auto some = [&](const char* name, int count) { return rt::Format("{0}: {1}", text(name), count); };
    // The removals of adverts differ in price, not in name, so they share one text.
    if (id.starts_with("no_ads_")) return text("no_ads_offer1");
    if (id == newbieId) return text("store_starter");
    if (id == Win_Subscription::productId) return text("vip_title");
    for (size_t pack = 0; pack < std::size(ticketCounts); ++pack)
        if (id == TicketPackId(pack)) return some("store_tickets", ticketCounts[pack]);
    // An id without an item falls through both casts, since dynamic_cast turns null into null, and
    // ends at the empty name.
    const IAPItem::Item item = IAPItem::GetItem(id);
    if (const auto* medals = dynamic_cast<const IAPCoinItem*>(item.get()))
        return some("shop_title", medals->counts);
    if (const auto* package = dynamic_cast<const IAPPackageItem*>(item.get()))
        return some("shop_title", package->CoinCount);
    return {};
}

std::string Win_Store::GetLocalPriceByProductID(std::string_view id) {
    return IAPManager::Instance().GetLocalPriceByProductID(id);
}

void Win_Store::OnPurchase(const std::string& id, std::function<void()> success) {
    // Without a ready store nothing is logged or begun; the player gets an alert instead.
    if (!ShowIAPItem::IAPReady()) {
        Common::ViewManager::Instance().OpenWindow(
            Common::WindowID::Win_AlertBox,
            std::any(Win_AlertBox::AlertBoxParameter{.Content = "iap_loading_fail"}));
        return;
    }
    EventLog::LogEvent(ingame ? "shop_click_level" : "shop_click", "id", id);
    // The goods come first, then the report and the message. Nothing in here refers to the window
    // directly; success has to guard its own use of it.
    const auto deliver = [id, success = std::move(success)] {
        success();
        Purchase::Report(id);
        Purchase::TellSuccess();
    };
    Purchase{.productId = id, .window = Owner(), .loading = loading, .deliver = deliver}.Begin();
}

// Packs of tickets give false here, as they are bought again and again and belong to ConsumeOrder.
bool Win_Store::RestoreOffer(const std::string& id) {
    if (id == newbieId) {
        GainStarterPack();
    } else if (id == Win_Subscription::productId) {
        Win_Subscription::OnSubscription(true);
    } else if (id.starts_with("no_ads_")) {
        Purchase::RemoveAds();
    } else {
        return false;
    }
    return true;
}

void Win_Store::ConsumeOrder(const std::string& id, const std::string& order) {
    const std::string token = Purchase::TokenOf(order);
    for (size_t pack = 0; pack < std::size(ticketCounts); ++pack) {
        // An empty token, from a broken or unpaid receipt, neither delivers nor consumes.
        if (id != TicketPackId(pack) || token.empty()) continue;
        rt::Log::Info("========={0}=====CheckUnconsumedOrder=={1}", id, "purchased");
        const bool isSafe = Purchase::DeliverOnce(token, [&] {
            GainTickets(ticketCounts[pack]);
            Purchase::Report(id);
        });
        if (isSafe) IAPManager::Instance().ConsumeOrder(token, false);
    }
}
