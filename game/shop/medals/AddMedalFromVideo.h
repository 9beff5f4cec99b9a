#pragma once

#include "game/shop/video/RewardWithVideo.h"

/// The first row of the medal shop: medals for a video.
class AddMedalFromVideo : public rt::Component {
public:
    static constexpr int ShopAdMedal = 30;

    static void Describe(rt::Fields<AddMedalFromVideo>& saved);

private:
    void Start() override;

    rt::Ref<RewardWithVideo> _video;
    rt::Ref<rt::UiText> _medalCount;
};
