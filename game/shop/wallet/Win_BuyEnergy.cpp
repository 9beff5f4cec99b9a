/*
 * Refills energy for medals or a video, or sends the player on to gifts that wait. Opening chooses
 * between the gift button and the video button by asking the function registered through
 * AskAboutGifts. Medals and video both end in Deliver, which adds the energy, tells listeners and
 * closes.
 */
#include "game/shop/wallet/Win_BuyEnergy.h"

#include <cmath>
#include <functional>

#include "game/shop/ShopData.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Statics.h"

static rt::Static<std::function<bool()>> giftsAreWaiting;

void Win_BuyEnergy::AskAboutGifts(bool (*areWaiting)()) {
    *giftsAreWaiting = areWaiting;
}

void Win_BuyEnergy::Describe(rt::Fields<Win_BuyEnergy>& saved) {
    saved("price", &Win_BuyEnergy::price);
    saved("VideoEnergycount", &Win_BuyEnergy::VideoEnergycount);
    saved("freeButton", &Win_BuyEnergy::freeButton);
    saved("videoButton", &Win_BuyEnergy::videoButton);
    saved.Method("OnBuyEnergy", &Win_BuyEnergy::OnBuyEnergy);
    saved.Method("CloseMe", &Win_BuyEnergy::CloseMe);
}

void Win_BuyEnergy::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    AdsManager::Instance().Init();   // before match 3 nothing else has
    ui::SetText(price, std::to_string(nprice));
    ui::SetText(VideoEnergycount, rt::Format("+{0}", VideoEnergy()));
    if (videoButton)
        videoButton->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this](bool) { OnVideoSucceed(); }});
    // Tested before the call, because calling an empty `std::function` throws; with nobody
    // registered there are no gifts.
    ui::Show(freeButton, *giftsAreWaiting && (*giftsAreWaiting)());
    ui::Show(videoButton, !ui::IsShown(freeButton));
    ui::OnClick(freeButton, this, &Win_BuyEnergy::TakeGifts);
}

int Win_BuyEnergy::VideoEnergy() {
    // A tenth of the tank, rounded up; 10.0 keeps the fraction for `ceil`, so 45 would give 5 and
    // not 4.
    return static_cast<int>(std::ceil(ShopData::maxEnergy() / 10.0));
}

bool Win_BuyEnergy::CanBuyEnergy() {
    return ShopData::Instance().Medal >= nprice;
}

void Win_BuyEnergy::OnBuyEnergy() {
    // A press that arrives once the window has closed must not pay again.
    if (!IsOpen()) return;
    if (ShopData::Instance().UseMedal(nprice, "energy")) return Deliver(ShopData::maxEnergy(), "medal");
    OnNoMedal.RaiseGuarded();
    if (NoMedalAutoClose) Close();
}

void Win_BuyEnergy::OnVideoSucceed() {
    Deliver(VideoEnergy(), "video");
}

void Win_BuyEnergy::Deliver(int energy, std::string_view usage) {
    // Added before listeners are told, so they find the new energy in place.
    ShopData::Instance().AddEnergy(energy, usage);
    OnBuySucceed.RaiseGuarded();
    Close();
}

void Win_BuyEnergy::TakeGifts() {
    // Closes before it tells, unlike the other ways out, so listeners act after the window has
    // been asked to go.
    Close();
    OnFreeEnergy.RaiseGuarded();
}

void Win_BuyEnergy::CloseMe() {
    // Raised on this way out alone; a purchase or the gifts do not count as quitting.
    OnQuit.RaiseGuarded();
    Close();
}
