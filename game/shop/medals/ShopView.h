#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/shop/store/IAPItem.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class RewardWithVideo;

/// The medal shop of the other style: medals for a video, then the catalogue, without medals that a package
/// beats at the same price. It delivers what it sells. It begins short, without the other packages.
class ShopView : public rt::Component, public ISwitchedPanel {
public:
    struct UnConsumedInfo {
        std::string ProductId;
        std::string Order;   // the purchase's token
    };

    static void Describe(rt::Fields<ShopView>& saved);

    void RefreshMyCoin();
    void ShowMyCoin(bool show);
    RewardWithVideo* ShowRetryAdItem(bool show);
    void ShowMoreBtn(bool show);   // true: short

    void ChargeForCommodity(const IAPItem::Item& item);
    static void OnIapChargeSuccess(const BaseIAPItemInfo& item);
    static void GotMedal(int cc);

    /// Keeps a paid order until the shop is next shown.
    static void UnConsumedOrder(const std::string& productId, const std::string& order);
    /// One for an unknown product stays owned.
    static void OnUnconsumedOrder(const std::string& productId, const std::string& order);

    // Its tab is chosen, and left
    void OnSwitchOn() override;
    void OnSwitchLeave() override {}

    static std::string PriceOf(const BaseIAPItemInfo& item);
    static std::string AmountOf(ShopItemType type, int amount);   // endless energy is a time
    static void ShowIcon(rt::UiImage& image, ShopItemType type);
    /// What it holds. An unknown product keeps the picture that is there.
    static void ShowPicture(rt::UiImage& image, const BaseIAPItemInfo& item);

private:
    void Start() override;
    void Resized() override;
    void ShowAll() { ShowMoreBtn(false); }
    void FitToThreeRows();
    rt::Routine FitAgain();
    static rt::Routine DeliverWaiting();

    rt::Ref<rt::UiBox> content;
    rt::Ref<rt::Object> packageOrign, coinOrign;   // sic
    rt::Ref<rt::Object> adItem;
    rt::Ref<rt::Button> moreBtn;
    rt::Ref<rt::ScrollView> scrollRect;
    std::optional<rt::Vec2> wholeList;   // what its box is given when it shows all
    rt::Ref<rt::UiText> myCoin;
    std::vector<rt::Ref<rt::Object>> _packageObj;   // those that the short list leaves out
};
