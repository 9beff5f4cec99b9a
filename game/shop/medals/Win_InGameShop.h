#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/shop/medals/ShopView.h"
#include "runtime/scene/Fields.h"

/// The medal shop during a match, for a player who lacks the medals for an item.
class Win_InGameShop : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_InGameShop>& saved) {
        saved("shopView", &Win_InGameShop::shopView);
        saved.Method("OnMore", &Win_InGameShop::OnMore);
        saved.Method("CloseDialog", &Win_InGameShop::CloseDialog);
    }

    void ShowRetryAdItem(bool /*show*/, std::string_view /*tunnel*/) { shopView->ShowMyCoin(true); }
    void OnMore() { shopView->ShowMoreBtn(false); }
    void CloseDialog() { Close(); }

private:
    rt::Ref<ShopView> shopView;
};
