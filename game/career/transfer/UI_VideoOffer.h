#pragma once

#include "game/shop/ads/VideoTunnel.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// A button of the transfer that sells something. The `RewardWithVideo` beside it takes the video or ticket.
class UI_VideoOffer : public rt::Component {
public:
    static void Describe(rt::Fields<UI_VideoOffer>& saved);

    /// `paid` is told whether a ticket has paid.
    void Sell(VideoTunnel tunnel, rt::Delegate<bool> paid);
    /// The figure on its tag.
    void SetAmount(std::string_view text);
    /// Reports that a holder of tickets sees it.
    void LogTicketShown() const;
    void DrawAttention();

private:
    void Enabled() override;
    void ShowWhetherToPay(bool isPossible);

    rt::Ref<rt::Object> key;
    rt::Ref<rt::UiText> amount;
    bool canPay = false;
};
