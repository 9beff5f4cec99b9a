#include "game/online/menu/MenuBags.h"

#include "game/level/SceneHelper.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/OpenChest.h"

namespace {

LevelChestConfig ClaimMatchBag() {
    LevelChestManager& chests = LevelChestManager::Instance();
    LevelChestConfig chest = chests.GetCurrentConfig().value_or(LevelChestConfig());
    chest.avatar = chests.ClaimReward().avatar;
    return chest;
}

HeroStarConfig ClaimStarBag() {
    return HeroStarManager::Instance().ClaimReward().value_or(HeroStarConfig());
}

std::vector<Card> ClaimAll() {
    std::vector<Card> cards;
    const auto add = [&cards](const BaseRewardConfig& bag) {
        const std::vector<Card> held = Card::Of(bag);
        cards.insert(cards.end(), held.begin(), held.end());
    };
    for (int left = LevelChestManager::Instance().WaitingCount(); left > 0; --left) add(ClaimMatchBag());
    for (int left = HeroStarManager::Instance().WaitingBags(); left > 0; --left) add(ClaimStarBag());
    return cards;
}

void GoToBag() {
    const int waiting =
        LevelChestManager::Instance().WaitingCount() + HeroStarManager::Instance().WaitingBags();
    OpenChest::OfferAll({waiting, ClaimAll});
    SceneHelper::SwitchToTreasureBag();
}

}   // namespace

void MenuBags::OpenMatchBag() {
    OpenChest::SetLevelChestConfig(ClaimMatchBag);
    GoToBag();
}

void MenuBags::OpenStarBag() {
    OpenChest::SetHeroStarConfig(ClaimStarBag);
    GoToBag();
}
