#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// Sells a full tank of energy for medals, or a little for a video. Opened when there is none left.
class Win_BuyEnergy : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BuyEnergy>& saved);
    static constexpr int nprice = 30;   // medals

    void OnOpen(const std::any& parameter) override;

    /// Who knows whether gifts of a guild wait: they are offered in place of the video.
    static void AskAboutGifts(bool (*areWaiting)());
    static bool CanBuyEnergy();
    void OnBuyEnergy();
    void OnVideoSucceed();
    void CloseMe();

    rt::Callbacks<> OnFreeEnergy;   // he wants what his guild has sent
    rt::Callbacks<> OnNoMedal, OnBuySucceed, OnQuit;
    bool NoMedalAutoClose = true;

private:
    static int VideoEnergy();
    void TakeGifts();
    void Deliver(int energy, std::string_view usage);

    rt::Ref<rt::UiText> price, VideoEnergycount;
    rt::Ref<rt::Button> freeButton, videoButton;
};
