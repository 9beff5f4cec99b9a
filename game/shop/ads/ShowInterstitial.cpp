/*
 * Ties a button to the "test" interstitial and asks five times a second whether one is loaded.
 */
#include "game/shop/ads/ShowInterstitial.h"

#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/scene/Fields.h"

void ShowInterstitial::Describe(rt::Fields<ShowInterstitial>& saved) {
    saved("button", &ShowInterstitial::button);
}

void ShowInterstitial::Start() {
    button->Clicked.Add(this, &ShowInterstitial::Show);
    Refresh();
    Schedule(&ShowInterstitial::Refresh, 0.2f, 0.2f);
}

void ShowInterstitial::Refresh() {
    button->SetInteractable(AdsManager::Instance().IsInterstitialLoaded());
}

void ShowInterstitial::Show() {
    AdsManager::Instance().ShowInterstitialAd("test", PZ::ABTest::SimpleInterstitialFrequency());
    // Blocks a second press until the next refresh decides again.
    button->SetInteractable(false);
}
