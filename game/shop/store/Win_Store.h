#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// The store: packs of tickets, a free one for a video every ten minutes and, outside matches, the offers.
/// Opened with true it begins at the tickets. It reads "InGame" in its own name.
class Win_Store : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Store>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;
    void OnClose() override;

    /// `success` delivers, also when the window has gone by then.
    void OnPurchase(const std::string& id, std::function<void()> success);
    static std::string GetLocalPriceByProductID(std::string_view id);
    /// In the player's language; empty for an unknown product.
    static std::string NameOf(std::string_view id);

    /// A pack of tickets that was paid and not consumed: delivers it, unless that has happened.
    static void ConsumeOrder(const std::string& id, const std::string& order);
    /// Gives what is bought once and stays owned, unless the save has it. False for any other product.
    static bool RestoreOffer(const std::string& id);

    void RefreshCount();
    void RefreshFree();
    void RefreshRemoveAdTime();

    bool CloseOnSuccess = false;   // after a pack of tickets

private:
    using Buttons = std::vector<rt::Ref<rt::Button>>;
    static constexpr int ticketCounts[] = {10, 30, 100, 200};
    static constexpr const char *noAdId = "no_ads_2", *noAdId3 = "no_ads_3", *noAdId4 = "no_ads_4";
    static constexpr const char* newbieId = "start_package_1";

    void Sell(rt::Button& button, const std::string& id, std::function<void()> deliver);
    void SetUpPacks();
    void SetUpFreeTicket();
    void SetUpOffers();
    void RefreshOffers();
    void ScrollToTickets();

    rt::Ref<rt::UiText> ticketCount, removeAdTime;
    rt::Ref<rt::Button> closeBtn;
    Buttons countdownBtn, videoBtn;
    rt::Ref<rt::Button> vipBtn, adBtn, adDiscountBtn3, adDiscountBtn4, newbieBtn;   // each inside its row
    rt::Ref<StringID> newbieWords;   // what the starter bag holds
    std::vector<rt::Ref<rt::Object>> packages;
    rt::Ref<rt::UiBox> content;
    rt::Ref<rt::Object> loading;   // may be none
    bool ingame = false;
    std::optional<rt::StillWorld> stadium;   // behind the page of a match
    float timer = 0;
};
