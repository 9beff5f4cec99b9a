#pragma once

#include "game/shop/ads/VideoTunnel.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Makes the button beside it sell something for a video, or for a ticket while the player holds one.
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
    void Enabled() override { RefreshState(); }
    void Update() override;
    void RefreshState();
    void Buy();

    rt::Ref<rt::Object> video, ticket, key, loading;
    rt::Ref<rt::UiText> amount;

    VideoTunnel tunnel{};
    rt::Delegate<bool> paid;
    bool watchingVideo = false;
    float secondsToRefresh = 0;
};
