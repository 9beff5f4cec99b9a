/*
 * Registers the classes for chests, prizes and glory, and gives the career and the map the
 * functions through which they reach them. RegisterRewards is the entry; it fills CareerRewards
 * and MapFeatures with callbacks that go to TourChestManager, the save or UI_GloryRoom when they
 * are called. The helpers translate between the types of both sides, so a change to one side's
 * enum or record has to be followed here.
 */
#include "game/rewards/Register.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/entries/MapFeatures.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/start/StartSteps.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/LocalDataBase.h"
#include "game/rewards/chests/ChestEffect.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/OpenChest.h"
#include "game/rewards/chests/UI_Bag.h"
#include "game/rewards/chests/UI_ClubBands.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/rewards/chests/Win_BagsReward.h"
#include "game/rewards/chests/Win_ChestTip.h"
#include "game/rewards/chests/Win_HeroStarReward.h"
#include "game/rewards/chests/Win_LevelChestReward.h"
#include "game/rewards/chests/Win_UnseenReward.h"
#include "game/rewards/glory/HonourTab.h"
#include "game/rewards/glory/UI_GloryRoom.h"
#include "game/rewards/journey/GloryJourney.h"
#include "game/rewards/prize/UI_Prize.h"
#include "runtime/scene/Registry.h"

namespace {

TourChestManager& Chests() {
    return TourChestManager::Instance();
}

/// Each slot of a chest notes a claim of its item. Duels pay from the same queue, and count too.
int LastOpenedChest() {
    int claims = 0, last = 0;
    // The claims of both collections are added up, since a chest may be paid from either.
    for (const Collection* items : {&Chests().Collections, &Chests().CollectionsHero})
        for (const auto& [id, item] : *items)
            claims += LocalDataBase::GetAvatarJigsawClaimIndex(id, int(ChestType::Avatar));
    // Spends the claims on the chests in the order of the plan. With chests of 3, 3 and 4 items
    // and 7 claims, two are paid in full and 1 claim is left, so the second scene is returned.
    // Without a full chest the result is 0.
    for (const auto& [scene, chest] : Chests().localPlan) {
        if (claims < chest->ItemCount) break;
        claims -= chest->ItemCount;
        last = scene;
    }
    return last;
}

void ProvideCareerChests() {
    using Kind = CareerRewards::ChestType;
    CareerRewards::Chests& chests = CareerRewards::Now().chests;
    // Translates the manager's chest type into the career's own; whatever is neither Avatar nor
    // Player becomes None.
    chests.at = [](int scene) {
        const ChestType type = Chests().IsChestAvailable(scene, false).type;
        return type == ChestType::Avatar   ? Kind::Avatar
               : type == ChestType::Player ? Kind::Player
                                           : Kind::None;
    };
    chests.isNext = [](int scene) { return Chests().IsNextConfig(scene); };
    chests.lastOpened = LastOpenedChest;
    chests.claim = [](int scene, bool withBonus) {
        std::vector<int> items;
        // ClaimReward makes the claim and returns its record, so this must run once per claim. Ids
        // of 0 and below are not passed on.
        for (const int id : Chests().ClaimReward(scene, withBonus)->JigsawId)
            if (id > 0) items.push_back(id);
        return items;
    };
    // Kinds other than Player are prepared as Avatar.
    chests.prepareScene = [](int scene, Kind kind, std::function<void(bool)> claim) {
        UI_OpenTourChest::Prepare({scene, kind == Kind::Player ? ChestType::Player : ChestType::Avatar,
                                   [chest = Chests().GetConfig(scene, ChestType::None), claim](bool isBonus) {
                                       claim(isBonus);   // it fills that record
                                       return chest;
                                   }});
    };
}

std::vector<MapFeatures::Achievement> AchievementsNow() {
    const std::vector<int> stored = Chests().GetAchievementState();
    std::vector<MapFeatures::Achievement> all;
    // The size of the list so far is the index of the current item, so states are matched by
    // position and not by id. The stored list must be at least as long as AchievementItems.
    for (const AchievementItem& item : Chests().AchievementItems)
        all.push_back({item.Id, stored[all.size()], TourChestManager::CheckAchievement(item).level});
    return all;
}

// Levels are saved without ids, in the order received. The list must therefore be complete and in
// the order of AchievementItems, as AchievementsNow builds it, or the levels would be read back
// for the wrong items.
void StoreAchievements(const std::vector<MapFeatures::Achievement>& all) {
    // The count of local days is taken over unchanged as a sys_days, so the date stays that of the
    // local calendar.
    const std::chrono::sys_days today(
        std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime()).time_since_epoch());
    TourChestManager::AchievementTimes times = TourChestManager::GetAchievementTime();
    std::vector<int> levels;
    // A step from 1 to 2 gets today's date; a level that stays at 2 keeps the date it has. With
    // stored and reached both at -1 no date is set.
    for (const auto& [id, stored, reached] : all) {
        // One whose date was lost would stay locked until its next step.
        if (stored < reached || (reached >= 0 && !times.Has(id))) times.Put(id, today);
        levels.push_back(reached);
    }
    TourChestManager::SetAchievementState(levels);
    TourChestManager::SetAchievementTime(times);
}

void ProvideForTheMap() {
    MapFeatures& map = MapFeatures::Now();
    // These functions are merely stored here; the managers behind them are asked anew at each
    // call, so the map does not hold old results.
    map.honours.supplementBonuses = [] {
        Chests().SupplementChallengeBonus(true);
        Chests().SupplementChallengeBonus(false);
    };
    map.honours.saveTrophyTime = [](int season, int matchType) {
        UI_GloryRoom::SaveTrophyTime(season, matchType, UI_GloryRoom::CurrentYear());
    };
    map.honours.achievements = AchievementsNow;
    map.honours.store = StoreAchievements;
    // The map gets the bare Progress number of a bonus and not the record, for this function and
    // the two below.
    map.jigsaw.lastCollected = [] {
        return Chests().GetLastCollectedDailyChallengeBonus(true, false).Progress;
    };
    map.jigsaw.collecting = [] { return Chests().GetCollectingDailyChallengeBonus(true, false).Progress; };
    map.jigsaw.complete = [] { return Chests().GetLastDailyChallengeBonus(true).Progress; };
}

}   // namespace

void RegisterRewards() {
    // The name is given as text, so renaming a class does not change the name under which it is
    // registered.
    rt::Register<UI_Bag>("UI_Bag");
    rt::Register<UI_Rays>("UI_Rays");
    rt::Register<UI_ClubBands>("UI_ClubBands");
    rt::Register<ChestEffect>("ChestEffect");
    rt::Register<UI_CollectionCell>("UI_CollectionCell");
    rt::Register<UI_OpenTourChest>("UI_OpenTourChest");
    rt::Register<OpenChest>("OpenChest");
    rt::Register<UI_OpenAll>("UI_OpenAll");
    rt::Register<Win_BagsReward>("Win_BagsReward");
    rt::Register<Win_ChestTip>("Win_ChestTip");
    rt::Register<Win_HeroStarReward>("Win_HeroStarReward");
    rt::Register<Win_LevelChestReward>("Win_LevelChestReward");
    rt::Register<Win_UnseenReward>("Win_UnseenReward");
    rt::Register<UI_Prize>("UI_Prize");
    rt::Register<HonourTab>("HonourTab");
    rt::Register<UI_GloryRoom>("UI_GloryRoom");
    rt::Register<GloryJourney>("GloryJourney");

    // Handed over as a named step: the manager is not touched here but when the step runs. The
    // text has to match the name by which the step is asked for.
    Common::StartSteps::Provide("LevelChestManager::Init", [] { LevelChestManager::Instance().Init(); });
    ProvideCareerChests();
    ProvideForTheMap();
}
