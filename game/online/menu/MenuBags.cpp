/*
 * Leads from the main menu to the screen that opens bags. Nothing is claimed on the way: OpenChest
 * is handed functions, one that claims a single bag and one that claims all that wait, and these
 * do the claiming when called.
 */
#include "game/online/menu/MenuBags.h"

#include "game/level/SceneHelper.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/OpenChest.h"

namespace {

LevelChestConfig ClaimMatchBag() {
    LevelChestManager& chests = LevelChestManager::Instance();
    // Read before the claim, which then adds only its avatar; without a current chest the defaults
    // serve.
    LevelChestConfig chest = chests.GetCurrentConfig().value_or(LevelChestConfig());
    chest.avatar = chests.ClaimReward().avatar;
    return chest;
}

HeroStarConfig ClaimStarBag() {
    return HeroStarManager::Instance().ClaimReward().value_or(HeroStarConfig());
}

/// To the screen that opens one, or all that wait of its kind.
void GoToBag(int waiting, const std::function<BaseRewardConfig()>& claim) {
    const auto claimAll = [waiting, claim] {
        std::vector<Card> cards;
        // The count is fixed when the menu is left: with 3 waiting, claim runs three times and the
        // cards are joined in that order.
        for (int left = waiting; left > 0; --left) {
            const std::vector<Card> held = Card::Of(claim());
            cards.insert(cards.end(), held.begin(), held.end());
        }
        return cards;
    };
    OpenChest::OfferAll({waiting, claimAll});
    SceneHelper::SwitchToTreasureBag();
}

}   // namespace

void MenuBags::OpenMatchBag() {
    OpenChest::SetLevelChestConfig(ClaimMatchBag);
    GoToBag(LevelChestManager::Instance().WaitingCount(), ClaimMatchBag);
}

void MenuBags::OpenStarBag() {
    OpenChest::SetHeroStarConfig(ClaimStarBag);
    GoToBag(HeroStarManager::Instance().WaitingBags(), ClaimStarBag);
}
