/*
 * Keeps a set of buttons in step with what can pay for them, a ticket or a loaded video, and
 * carries a press through to its outcome. A repeating refresh picks the means of payment and sets
 * how the buttons look. A press hands Succeed and Fail to AdsManager and stops the refresh; either
 * outcome starts it again before listeners are told. `isWatching` spans the time between and keeps
 * out a second press as well as a refresh.
 */
#include "game/shop/video/RewardWithVideo.h"

#include "game/foundation/AppState.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/SyncDataBase.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Log.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Fields.h"

constexpr float videoRefreshPeriod = 0.5f;   // seconds

void RewardWithVideo::Describe(rt::Fields<RewardWithVideo>& saved) {
    saved("rewardVideoBtn", &RewardWithVideo::rewardVideoBtn);
    saved("closeBtn", &RewardWithVideo::closeBtn);
    saved("loading", &RewardWithVideo::loading);
    saved("VideoLogName", &RewardWithVideo::VideoLogName);
    saved("_videohint", &RewardWithVideo::_videohint);   // on no template
    saved("hideWindow", &RewardWithVideo::hideWindow);
    saved("canUseTicket", &RewardWithVideo::canUseTicket);
    saved("videoType", &RewardWithVideo::videoType);
    saved.Method("OnVideoButton", &RewardWithVideo::OnVideoButton);
    saved.Method("Close", &RewardWithVideo::Close);
}

void RewardWithVideo::Created() {
    for (const auto& button : rewardVideoBtn)
        if (button) button->costs = true;
}

void RewardWithVideo::Start() {
    // The press has cancelled the schedules, and ResumeRefresh sets the refresh going when the
    // video ends.
    if (isWatching) return;   // its owner pressed at once
    RefreshAdLoaded();
    // ResumeRefresh may have scheduled the refresh already; a second loop beside it must not
    // start.
    if (!IsScheduled(&RewardWithVideo::RefreshAdLoaded))
        Schedule(&RewardWithVideo::RefreshAdLoaded, videoRefreshPeriod, videoRefreshPeriod);
}

void RewardWithVideo::Disabled() {
    ui::Show(_videohint, false);
}

void RewardWithVideo::RefreshAdLoaded() {
    if (isWatching) return;
    const AdsManager& ads = AdsManager::Instance();
    const bool isRewarded = videoType == VideoType::Rewarded;
    // A ticket goes before a video, even one that is ready, and stands in for the rewarded kind
    // alone. With two tickets and `canUseTicket` set, the buttons work with no video loaded.
    useTicket = canUseTicket && isRewarded && RewindCoinData::Count() > 0;
    const bool isAvailable = useTicket || (isRewarded ? ads.IsRewardAdLoaded() : ads.IsInterstitialLoaded());
    // Must come before ShowState, which reads `_interactable`. `ForceDisable` stops the press but
    // leaves `isAvailable` as it is, so the button can look ready yet switched off.
    SetInteractable(isAvailable && !ForceDisable);
    for (const auto& button : rewardVideoBtn) {
        if (!button) continue;
        ShowState(button->Owner(), isAvailable);
        OnInteractableChanged.RaiseGuarded(_interactable);
    }
    // OnVideoButton hides the close button, so it is the resumed refresh that brings it back after
    // a video.
    if (closeBtn && !ui::IsShown(closeBtn)) Schedule(&RewardWithVideo::ShowCloseButton, 1);
}

// Each child is optional. `show` answers true when the child exists and is now visible, which lets
// a missing one fall back to another: ready but switched off gives "icon1", or "icon" where there
// is no "icon1"; offline with nothing ready gives "network", or "loading" where there is no
// "network".
void RewardWithVideo::ShowState(rt::Object& button, bool isAvailable) const {
    const auto show = [&](std::string_view name, bool isShown) {
        rt::Object* child = button.FindBelow(name);
        if (child) child->SetActive(isShown);
        return child && isShown;
    };
    const bool hasVideo = isAvailable && !useTicket;
    const bool showsOff = button.FindBelow("icon") && show("icon1", hasVideo && !_interactable);
    const bool showsOffline =
        show("network", !useTicket && rt::Profile::NetworkNow() == rt::Profile::Network::None);
    show("icon", hasVideo && !showsOff);
    show("loading", !isAvailable && !showsOffline);
    show("ticket", useTicket);
}

void RewardWithVideo::SetInteractable(bool isInteractable) {
    _interactable = isInteractable;
    for (const auto& button : rewardVideoBtn)
        if (button) button->SetInteractable(isInteractable);
}

void RewardWithVideo::ShowCloseButton() {
    ui::Show(closeBtn, true);
}

void RewardWithVideo::Close() {
    // Goes through the click, so whatever listens to the button does the closing. While a video
    // runs the button is hidden and this does nothing.
    if (ui::IsShown(closeBtn)) closeBtn->Click();
}

void RewardWithVideo::OnVideoButton() {
    const auto* window = Owner().GetAbove<Common::WindowBase>();
    if (isWatching || (window && !window->IsOpen())) return;   // who closes gives no reward
    useTicket = useTicket && RewindCoinData::Count() > 0;      // the last may have gone since the refresh
    AdsManager& ads = AdsManager::Instance();
    const AdsManager::Action succeed(this, &RewardWithVideo::Succeed);
    // An interstitial is given Succeed alone; Fail can follow a rewarded request only.
    const bool hasBegun =
        videoType == VideoType::Interstitial
            ? ads.ShowInterstitialAd(VideoLogName, 0, succeed, {}, true)
            : ads.WatchVideo(succeed, {this, &RewardWithVideo::Fail}, VideoTunnel(), useTicket);
    // With no video begun there is nothing to wait for: no start is told and the refresh goes on.
    if (!hasBegun) return;
    isWatching = true;
    ui::Show(loading, true);
    OnVideoStart.RaiseGuarded();
    SetInteractable(false);
    ui::Show(closeBtn, false);
    // Also drops a pending ShowCloseButton, which would bring back the button just hidden.
    CancelAllSchedules();
}

void RewardWithVideo::Succeed() {
    // Copied first, because every refresh rewrites `useTicket` and listeners must hear what paid
    // for this success.
    const bool wasTicket = useTicket;
    ResumeRefresh();
    if (auto* window = hideWindow ? Owner().GetAbove<Common::WindowBase>() : nullptr)
        Common::ViewManager::Instance().CloseWindow(
            window, window->WindowId != Common::WindowID::Win_RewindConfirmCountStep);
    if (!wasTicket) PZ::AppState::Instance().JustWatchedVideo = 1;
    OnVideoSucceed.RaiseGuarded(wasTicket);
}

void RewardWithVideo::Fail() {
    rt::Log::Info("[WatchVideo] Fail");
    ResumeRefresh();
    // An aborted video sets this just as a finished one does; a success by ticket leaves it alone.
    PZ::AppState::Instance().JustWatchedVideo = 1;
    OnVideoAbort.RaiseGuarded();
}

void RewardWithVideo::ResumeRefresh() {
    isWatching = false;
    ui::Show(loading, false);
    // Cancelled first so that two loops never run side by side. The first refresh waits a second,
    // and until then the buttons stay as the press left them.
    CancelSchedule(&RewardWithVideo::RefreshAdLoaded);
    Schedule(&RewardWithVideo::RefreshAdLoaded, 1, videoRefreshPeriod);
}
