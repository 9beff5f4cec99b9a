#pragma once

#include <functional>

#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// Offers the next level of one building. It buys nothing itself.
class UI_OuterBuildCard : public rt::Component {
public:
    static constexpr const char *AnimAppear = "cards_appear", *AnimSuccess = "cards_success",
                                *AnimFail = "cards_fail", *AnimDisappear = "cards_disappear";
    static void Describe(rt::Fields<UI_OuterBuildCard>& saved);

    int BuildingId() const { return buildingId; }
    void SetBuildingId(int id);
    /// Its price is Sun while the points reach.
    void RefreshPrice();
    /// Returns its seconds.
    float PlayState(const char* state);

    std::function<void(int buildingId)> OnBuy;
    bool isBusy = false;   // it still shows the last purchase, and takes no tap

private:
    void Created() override;

    rt::Ref<rt::UiImage> iconImg;
    rt::Ref<rt::UiText> txtPrice;
    rt::Ref<rt::Button> buyBtn;
    rt::Ref<rt::Object> completeMark;
    std::vector<rt::Ref<rt::UiImage>> levelPips;
    int buildingId = -1;
};
