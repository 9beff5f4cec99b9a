/*
 * Shows the medal reward on the row and credits it when the video reports success; label and
 * payout read the same constant, so they cannot drift apart.
 */
#include "game/shop/medals/AddMedalFromVideo.h"

#include "game/shop/ShopData.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/scene/Fields.h"

void AddMedalFromVideo::Describe(rt::Fields<AddMedalFromVideo>& saved) {
    saved("_video", &AddMedalFromVideo::_video);
    saved("_medalCount", &AddMedalFromVideo::_medalCount);
}

void AddMedalFromVideo::Start() {
    _medalCount->SetText(std::to_string(ShopAdMedal));
    _video->OnVideoSucceed.Add({this, [](bool) {
                                    ShopData::Instance().BuyMedal(ShopAdMedal, "video");
                                    SoundEffect::Instance().Play(SoundID::buy_medal);
                                }});
}
