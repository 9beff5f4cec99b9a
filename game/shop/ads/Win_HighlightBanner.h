#pragma once

#include <string_view>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiBox.h"

/// The frame behind the banner, a cover. Screens show and hide the banner through its two functions.
class Win_HighlightBanner : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_HighlightBanner>& saved);

    /// Nothing in the first matches. `from` tells analytics why.
    static void ShowBanner(std::string_view from);
    /// `lowFPS`: for slow frames; a lighter banner may take its place.
    static void HideBanner(bool lowFPS = false);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::UiBox> frame;
};
