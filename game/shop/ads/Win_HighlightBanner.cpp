/*
 * Shows and hides the bottom banner, keeping `BannerSwitch` in step so that frame rates are
 * watched while it is up.
 */
#include "game/shop/ads/Win_HighlightBanner.h"

#include "game/gamedata/career/SceneCode.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/BannerSwitch.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"

void Win_HighlightBanner::Describe(rt::Fields<Win_HighlightBanner>& saved) {
    saved("rt", &Win_HighlightBanner::frame);
}

void Win_HighlightBanner::ShowBanner(std::string_view from) {
    // With a level of 5, banners begin at scene 6.
    if (PZ::SceneCode() <= PZ::ABTest::BannerLevel()) return;
    BannerSwitch::Instance().ShowingLowFPS = from == "low_fps";
    AdsManager::Instance().ShowBanner(from, AdsManager::BannerPosition::Bottom);
    BannerSwitch::Instance().StartWorking();
}

void Win_HighlightBanner::HideBanner(bool lowFPS) {
    AdsManager::Instance().HideBanner(AdsManager::BannerPosition::Bottom);
    BannerSwitch::Instance().StopWorking();
    // Comes last, because `ShowBanner` starts the watch that the line above has stopped.
    if (lowFPS && PZ::ABTest::BannerPlanLowFPS() != -1) ShowBanner("low_fps");
}

void Win_HighlightBanner::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // A banner of 150 pixels on a screen 1080 wide gives a height of 172.5.
    frame->SetHeight(AdsManager::Instance().GetBannerHeightInPixels() * 1242 / rt::Canvas::ScreenSize().x);
    frame->Owner().SetActive(PZ::ABTest::HighlightBanner());
}
