#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/platform/age/AmazonAgeVerificationResult.h"
#include "runtime/ui/Controls.h"

/// Tells a player that the store has to confirm his age first. He can only quit; a developer taps its corner
/// three times.
class Win_AgeVerificationTips : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_AgeVerificationTips>& saved);

    void OnOpen(const std::any& parameter) override;

    /// The place in the start where the age would be asked. No rule demands it yet.
    static void CheckShowAgeVerificationTips() {}
    static bool ShouldShowDialog(const AmazonAgeVerificationResult& result);
    static std::string GetDisplayMessage(const AmazonAgeVerificationResult& result);

    void QuitGame();

private:
    void OnCloseBtnClick();

    rt::Ref<rt::Button> debugCloseBtn;
    int closeTimes = 0;
};
