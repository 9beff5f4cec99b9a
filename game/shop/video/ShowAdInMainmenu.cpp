/*
 * Decides once, at its start, whether the main menu offers a video, from the test group, the
 * player's progress, a loaded video and a saved flag. A success clears the flag, so outside the
 * group `Always` the button needs it set to 1 again before a later start shows it.
 */
#include "game/shop/video/ShowAdInMainmenu.h"

#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/scene/Fields.h"

void ShowAdInMainmenu::Describe(rt::Fields<ShowAdInMainmenu>& saved) {
    saved("_button", &ShowAdInMainmenu::_button);
}

void ShowAdInMainmenu::Start() {
    using PZ::ABTest;
    const int type = ABTest::AlwaysShowMainMenuAD();
    if (!AdsManager::Instance().IsRewardAdLoaded() || type == ABTest::None || GameProgress::Progress() < 5)
        return ui::Show(_button, false);
    if (type != ABTest::Always && LocalIntSave::GetInt(Srv::show_mainmenu_ad) != 1) return;
    ui::Show(_button, true);
    RewardWithVideo& video = *_button->Get<RewardWithVideo>();
    video.OnVideoSucceed.Add({this, [](bool) {
                                  SoundEffect::Instance().Play(SoundID::buy_medal);
                                  LocalIntSave::SetInt(Srv::show_mainmenu_ad, 0);
                              }});
    // This group loses the button as soon as the video starts, so an aborted one does not bring it
    // back.
    if (type == ABTest::EveryLevel) video.OnVideoStart.Add({this, [this] { ui::Show(_button, false); }});
}
