#pragma once

#include <functional>

#include "game/avatar/collection/ChestRecords.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "runtime/motion/Animator.h"
#include "runtime/ui/Controls.h"

class StringID;
class UI_Bag;
class UI_CollectionCell;
class UI_Confetti;

/// The treasure bag: the screen of level chests and star rewards. Its button opens the bag, which deals up to
/// three cards, and then leads back. Another opens all that wait, and lists what they held.
///
/// Set one of the claims, then call `SceneHelper::SwitchToTreasureBag`. A claim pays, and tells what to show.
class OpenChest : public rt::Component {
public:
    static void SetLevelChestConfig(std::function<LevelChestConfig()> claim);
    static void SetHeroStarConfig(std::function<HeroStarConfig()> claim);
    /// With the item that it has given.
    static void SetTourChestConfig(std::function<std::pair<TourChestConfig, int>()> claim);
    /// After one of these.
    static void OfferAll(WaitingBags bags);
    static void Describe(rt::Fields<OpenChest>& saved);

private:
    void Start() override;
    void Update() override;
    void OnButton();
    void OnAll();
    rt::Routine Open();
    rt::Routine OpenAll();
    rt::Routine PlayBag();

    std::vector<rt::Ref<UI_CollectionCell>> renders;
    rt::Ref<rt::Button> claimBtn;
    rt::Ref<UI_OpenAll> allBtn;
    rt::Ref<StringID> title;
    rt::Ref<UI_Bag> bagRenderer;
    rt::Ref<rt::Animator> bagShadow;
    rt::Ref<UI_Confetti> burst;
    bool isOpened = false;
};
