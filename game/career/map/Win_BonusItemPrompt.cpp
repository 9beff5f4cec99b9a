/*
 * Runs the window that offers a bag with a free help before a match. Start shows either the locked
 * or the unlocked panel by career progress. A tap on the bag leads, through an interstitial ad or
 * directly, to GiveBonus, which stores the help in BuffManager and swaps the panels. The start
 * button raises OnStartMatch, and the listener does the rest. Both buttons switch themselves off
 * at the first tap.
 */
#include "game/career/map/Win_BonusItemPrompt.h"

#include <algorithm>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/buffs/BuffManager.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Registry.h"
#include "runtime/tween/Tween.h"

// Goes by the order of the table, not by the lowest id. Without a formal match it gives 0.
static int FirstFormalSceneId() {
    for (const PZ::GameData::Scene& scene : PZ::GameData::GetScenes())
        if (PZ::GameData::IsFormalMatch(scene)) return scene.Id;
    return 0;
}

static void PointAt(rt::Button& button) {
    button.Owner().Add<LoadClickhint>().SetupTarget(button, {}, true, true);
}

void Win_BonusItemPrompt::Describe(rt::Fields<Win_BonusItemPrompt>& saved) {
    saved("closeBtn", &Win_BonusItemPrompt::closeBtn);
    saved("bagBtn", &Win_BonusItemPrompt::bagBtn);
    saved("startBtn", &Win_BonusItemPrompt::startBtn);
    saved("scene", &Win_BonusItemPrompt::scene);
    saved("lockedText", &Win_BonusItemPrompt::lockedText);
    saved("light", &Win_BonusItemPrompt::light);
    saved("lockedPanel", &Win_BonusItemPrompt::lockedPanel);
    saved("unlockedPanel", &Win_BonusItemPrompt::unlockedPanel);
    saved("itemPanel", &Win_BonusItemPrompt::itemPanel);
    saved("loadingMask", &Win_BonusItemPrompt::loadingMask);
    saved("icon", &Win_BonusItemPrompt::icon);
}

void Win_BonusItemPrompt::Start() {
    ItemManager::Instance().ClearItems();
    ui::OnClick(closeBtn, this, &Win_BonusItemPrompt::OnCloseButton);
    ui::OnClick(bagBtn, this, &Win_BonusItemPrompt::OnBag);
    ui::OnClick(startBtn, this, &Win_BonusItemPrompt::OnStartButton);
    scene->SetParam({PZ::GameDataEffective::Now().MatchSceneId});

    // The lock depends on how far the career has come, while the title above names the match that
    // is set up; the two can differ when an older match is played.
    const bool isUnlocked = PZ::GameData::IsFormalMatch(GameProgress::Progress(), {});
    ui::Show(lockedPanel, !isUnlocked);
    ui::Show(unlockedPanel, isUnlocked);
    ui::Show(light, false);
    ui::Show(itemPanel, false);
    if (isUnlocked)
        PointAt(*bagBtn);
    else
        lockedText->SetParam({FirstFormalSceneId()});
    // Up to progress 3 the start button gets a hint as well, whether the bag is locked or not.
    if (GameProgress::Progress() <= 3) PointAt(*startBtn);
}

void Win_BonusItemPrompt::OnCloseButton() {
    SoundEffect::Instance().Play(SoundID::LevelStartPopupClose);
    Close();
}

void Win_BonusItemPrompt::OnBag() {
    // Switched off before anything else, so a second tap during the ad or the shake can't give a
    // second help.
    bagBtn->SetInteractable(false);
    const rt::Delegate<> give(this, [this] { StartCoroutine(GiveBonus()); });
    // With counts 0, 1 and 2 the bag opens without an ad. After that the ad gets `give` as its
    // callback; if ShowInterstitialAd returns false, `give` is called here instead, so the player
    // gets his help either way.
    if (ItemSave::GainBonusItemCount() <= 2 ||
        !AdsManager::Instance().ShowInterstitialAd("gain_bonus_buff_item",
                                                   PZ::ABTest::SimpleInterstitialFrequency(), give))
        give();
}

rt::Routine Win_BonusItemPrompt::GiveBonus() {
    SoundEffect::Instance().Play(SoundID::BonusAquire);
    rt::ShakeRotation(bagBtn->Owner(), {0, 0, 12}, 0.4f);
    // Waits as long as the shake lasts; the count, the help and the panels change after it.
    co_await rt::Seconds(0.4f);
    ItemSave::SetGainBonusItemCount(ItemSave::GainBonusItemCount() + 1);
    BuffManager& buffs = BuffManager::Instance();
    // Stored before the icon is fetched, as the icon comes from the same manager.
    buffs.BonusItemBuff = rt::Random::Shared().Int(0, 10) < 6 ? BuffID::SightStrengthen3 : BuffID::AutoRewind;
    icon->SetSprite(buffs.GetBuffItemIcon());
    ui::Show(unlockedPanel, false);
    ui::Show(light, true);
    ui::Show(itemPanel, true);
    itemPanel->Place().SetLocalScale({0.2f, 0.2f, 0.2f});
    rt::ScaleTo(*itemPanel, 1, 0.3f);
}

void Win_BonusItemPrompt::OnStartButton() {
    // The button and the mask come first, so that no further tap gets through while the match is
    // being started.
    startBtn->SetInteractable(false);
    ui::Show(loadingMask, true);
    if (OnStartMatch.Empty()) return;
    StartCoroutine(ShowLoadingText());   // first: the listener may close this window
    OnStartMatch.Raise();
}

rt::Routine Win_BonusItemPrompt::ShowLoadingText() {
    constexpr int loadingTexts = 4;
    // Walks through "loading0" to "loading3" and begins again, a quarter of a second each. It has
    // no end of its own and runs until its window stops it.
    for (int step = 0;; step = (step + 1) % loadingTexts) {
        startBtn->Owner().GetBelow<StringID>()->SetString("loading" + std::to_string(step));
        co_await rt::Seconds(0.25f);
    }
}
