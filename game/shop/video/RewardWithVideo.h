#pragma once

#include <string>
#include <vector>

#include "game/shop/ads/VideoTunnel.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// Buttons that pay for a video: they can be pressed while there is one, or a ticket to stand in for it. It
/// only tells: its owner listens to `OnVideoSucceed` and gives the reward.
///
/// The part `VideoButton` is one such button, ready to use. Any other may have children named "icon" (ready),
/// "icon1" (ready, but switched off), "loading", "network" and "ticket".
class RewardWithVideo : public rt::Component {
public:
    enum class VideoType { Rewarded, Interstitial };

    static void Describe(rt::Fields<RewardWithVideo>& saved);

    /// The press. Template or owner bind it to the buttons.
    void OnVideoButton();
    void Close();   // presses the close button, when that shows
    void RefreshAdLoaded();

    ::VideoTunnel VideoTunnel() const { return VideoTunnelNamed(VideoLogName); }
    void SetTunnel(::VideoTunnel tunnel) { VideoLogName = NameOf(tunnel); }
    rt::UiText* GetHint() const { return _videohint.Get(); }

    rt::Callbacks<bool> OnVideoSucceed;   // whether a ticket paid; then there was no start
    rt::Callbacks<> OnVideoStart, OnVideoAbort;
    rt::Callbacks<bool> OnInteractableChanged;   // at every refresh

    std::vector<rt::Ref<rt::Button>> rewardVideoBtn;
    rt::Ref<rt::Button> closeBtn;   // may be none; shows after a second
    bool hideWindow = true;         // success closes the window around it
    bool canUseTicket = false;
    bool useTicket = false;   // the next press spends one
    VideoType videoType = VideoType::Rewarded;
    bool ForceDisable = false;

private:
    void Created() override;
    void Start() override;
    void Disabled() override;
    void ShowState(rt::Object& button, bool isAvailable) const;
    void SetInteractable(bool isInteractable);
    void ShowCloseButton();
    void Succeed();
    void Fail();
    void ResumeRefresh();

    std::string VideoLogName = "none";   // of the tunnel
    rt::Ref<rt::Object> loading;         // may be none
    rt::Ref<rt::UiText> _videohint;      // may be none
    bool _interactable = false;
    bool isWatching = false;
};
