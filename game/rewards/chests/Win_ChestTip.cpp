/*
 * Fills one window for two kinds of bag: the `ContentType` passed to `OnOpen` chooses the tip, its
 * number, the title and the bag's look, while both buttons just close it.
 */
#include "game/rewards/chests/Win_ChestTip.h"

#include "game/match/stars/HeroStarManager.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/UI_Bag.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

void Win_ChestTip::Describe(rt::Fields<Win_ChestTip>& saved) {
    saved("continueBtn", &Win_ChestTip::continueBtn);
    saved("closeBtn", &Win_ChestTip::closeBtn);
    saved("title", &Win_ChestTip::title);
    saved("tip", &Win_ChestTip::tip);
    saved("bag", &Win_ChestTip::bag);
}

void Win_ChestTip::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(continueBtn);
    CloseOnClick(closeBtn);
    if (ParameterAs<ContentType>(parameter) == ContentType::LevelChest) {
        // A level chest tip may be opened only while there is a current config: `value()` has no
        // fallback for an empty one.
        tip->SetString("levelchestTip", {LevelChestManager::Instance().GetCurrentConfig().value().sceneId});
        title->SetString("levelChest");
        bag->SetLook("bag_white");
    } else {
        tip->SetString("starchestTip", {HeroStarManager::Instance().GetCollectionObjective()});
        title->SetString("starchest");
        bag->SetLook("bag_black");
    }
}
