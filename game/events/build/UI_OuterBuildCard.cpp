/*
 * Fills a card with the next level of a building and reports taps through OnBuy. SetBuildingId
 * draws the whole card from OuterBuildManager, while RefreshPrice redoes only the colour that
 * depends on the points. The owner of the card makes the purchase, sets isBusy while it is shown
 * and calls SetBuildingId again afterwards.
 */
#include "game/events/build/UI_OuterBuildCard.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Log.h"
#include "runtime/motion/Animator.h"

void UI_OuterBuildCard::Describe(rt::Fields<UI_OuterBuildCard>& saved) {
    saved("iconImg", &UI_OuterBuildCard::iconImg);
    saved("txtPrice", &UI_OuterBuildCard::txtPrice);
    saved("buyBtn", &UI_OuterBuildCard::buyBtn);
    saved("completeMark", &UI_OuterBuildCard::completeMark);
    saved("levelPips", &UI_OuterBuildCard::levelPips);
}

void UI_OuterBuildCard::Created() {
    buyBtn->Clicked.Add(this, [this] {
        // A busy card swallows the tap, so one level can't be bought while the last purchase is
        // still being shown.
        if (OnBuy && !isBusy) OnBuy(buildingId);
    });
}

void UI_OuterBuildCard::SetBuildingId(int id) {
    buildingId = id;
    OuterBuildManager& build = OuterBuildManager::Instance();
    // A card whose building isn't in the configuration is hidden, and nothing else on it is
    // touched.
    Owner().SetActive(build.GetBuilding(id));
    if (!Owner().IsActive())
        return rt::Log::Error("[OuterBuild] UI_OuterBuildCard: config not found for buildingId {0}", id);

    Common::ResourcesManager& pictures = Common::ResourcesManager::Instance();
    const OuterBuildLevelConfig* next = build.GetNextLevelConfig(id);
    // No next level means that the building is finished. The card then shows the level that
    // stands, with the complete mark in place of the price and a button that can't be pressed.
    const OuterBuildLevelConfig* shown = next ? next : build.GetCurrentLevelConfig(id);
    if (shown && !shown->Icon.empty()) {
        iconImg->SetSprite(pictures.GetSprite("OuterBuildScene", shown->Icon));
        if (!iconImg->Sprite())
            rt::Log::Warning("[OuterBuild] UI_OuterBuildCard: sprite '{0}' not found for BuildingId {1}",
                             shown->Icon, id);
    }
    iconImg->SetEnabled(iconImg->Sprite() != nullptr);
    txtPrice->SetText(next ? std::to_string(next->NeedPoint) : "");
    ui::Show(ui::ParentOf(txtPrice), next);
    ui::Show(completeMark, !next);
    buyBtn->SetInteractable(next);
    const int level = build.GetBuildingVisualLevel(id);
    // Lights as many pips as there are levels: at level 2, pips 0 and 1 are lit and the rest are
    // dark.
    for (int pip = 0; pip < std::ssize(levelPips); ++pip)
        levelPips[static_cast<size_t>(pip)]->SetSprite(
            pictures.GetSprite("OuterBuild", pip < level ? "pip_1" : "pip_0"));
    RefreshPrice();
}

void UI_OuterBuildCard::RefreshPrice() {
    const OuterBuildLevelConfig* next = OuterBuildManager::Instance().GetNextLevelConfig(buildingId);
    // Having exactly the price is enough: 50 points buy a level that costs 50. A finished building
    // counts as not affordable.
    const bool isAffordable = next && next->NeedPoint <= OuterBuildManager::GetCurrentPoints();
    // The colour goes to the plate behind the price, which must have a graphic of its own.
    ui::ParentOf(txtPrice)->Get<rt::UiGraphic>()->SetColor(isAffordable ? inks::Sun.color
                                                                        : inks::Paper.shade);
}

float UI_OuterBuildCard::PlayState(const char* state) {
    auto* animator = Get<rt::Animator>();
    // Gives 0 if there is no animator or the state can't play, so a routine that awaits the result
    // doesn't hang.
    return animator && animator->Play(state) ? animator->StateOf().length : 0;
}
