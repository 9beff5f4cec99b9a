/*
 * Fits the loaded ground to the match by switching its root objects on or off, according to the
 * tests, the stadium's own traits and the memory of the device. SwitchBoards() does this by the
 * names of the roots, which must therefore stay as they are in the scenes. Describe() and
 * ChooseShadow() work on what they are given and need no roots.
 */
#include "game/match/scene/StadiumSetup.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CurrentStadium.h"
#include "game/level/SceneSetting.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Scene.h"

namespace PZ::StadiumSetup {

namespace {

bool NameHas(const rt::Object& object, std::string_view part) {
    return object.Name().find(part) != std::string::npos;
}

/// The boards that advertisers fill.
void SwitchPlacements(rt::Object& root) {
    // Plans 0 to 3 keep the root, and 2 and 3 show its LED boards; in a ground without adverts
    // only 3 is let through. With another plan, or when CelebrationChangeBillboards() is 1 or
    // more, the whole root goes off.
    const int plan = ABTest::AdStadiumPlan();
    const bool isBare = !CurrentStadium().hasAdverts;
    if (plan < 0 || plan > 3 || (plan != 3 && isBare) || ABTest::CelebrationChangeBillboards() >= 1)
        return root.SetActive(false);
    for (rt::Object* board : root.Children())
        if (NameHas(*board, "AD_board_LED")) board->SetActive(plan >= 2);
}

}   // namespace

std::vector<rt::Object*> Roots() {
    const rt::Scene* ground = rt::Scenes::Find(SceneSetting::currentStadiumName());
    if (!ground) return {};
    return {ground->Roots().begin(), ground->Roots().end()};
}

void Describe(EngineMessages::MatchConfig& config) {
    const auto& measures = CurrentStadium().measures;
    // Replaces the list, so a second call on the same config does not add to it.
    config.mutable_stadiuminfo()->Assign(measures.begin(), measures.end());
}

std::vector<rt::Ref<AdBoardEffect>> SwitchBoards() {
    if (ABTest::AdStadiumPlan() >= 1) StadiumAdsSwitch::Instance().EnableStadiumAds();
    std::vector<rt::Ref<AdBoardEffect>> effects;
    for (rt::Object* root : Roots()) {
        if (root->Name() == "AD") SwitchPlacements(*root);
        if (root->Name() == "AD_2") {
            // Collected before the root may be switched off, so the caller gets them in either
            // case.
            for (AdBoardEffect* effect : root->AllBelow<AdBoardEffect>()) effects.emplace_back(effect);
            if (ABTest::CelebrationChangeBillboards() < 0) root->SetActive(false);
        }
        if (root->Name() == "field_snow_s1") root->SetActive(false);
        if (CurrentStadium().hasFineNets && NameHas(*root, "net"))
            root->SetActive(rt::Profile::Current().memoryMB > 4096);
    }
    return effects;
}

void ChooseShadow(Common::PlayerBoneHolder& man) {
    // A man who has his night shadow noted was settled before, so the choice is made once and
    // later calls change nothing.
    if (man.shadowNight) return;
    man.shadowNight = man.Owner().Find("shadowNight");
    if (!man.shadowNight) return;
    const int lightPlan = ABTest::PlayerLightModified();
    const bool isFloodlit =
        (StadiumStatus::TargetStatus() == StadiumStatus::Night && (lightPlan == 1 || lightPlan == 3)) ||
        CurrentStadium().isFloodlit;
    man.shadowNight->SetActive(isFloodlit);
    // The day shadow is only ever switched off here, never on.
    if (rt::Object* byDay = man.Owner().Find("shadow"); byDay && isFloodlit) byDay->SetActive(false);
}

}   // namespace PZ::StadiumSetup
