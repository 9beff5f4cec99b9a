/*
 * Opening takes the highlight banner away and schedules the window's own close; closing, by that
 * schedule or by another call, brings the banner back with its reason.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/shop/ads/Win_HighlightBanner.h"

/// A break of five seconds without the banner.
class Win_Interstitial : public Common::WindowBase {
public:
    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        Win_HighlightBanner::HideBanner();
        Schedule<WindowBase>(&WindowBase::Close, 5);
    }

    void OnClose() override {
        WindowBase::OnClose();
        Win_HighlightBanner::ShowBanner("recover_after_interstitial");
    }
};
