/*
 * Lays out one cell for each star of a match, plus a separate one for the buff's star. StartMatch
 * empties them, StartLevel recounts what can be had, and Fill lights the next star. They share
 * currentStarCellIndex, which only Fill moves on and which carries the stars already won into the
 * count of a new level.
 */
#include "game/match/hud/StarPanel.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiImage.h"

namespace PZ {

void StarPanel::Describe(rt::Fields<StarPanel>& saved) {
    saved("heroStarCells", &StarPanel::heroStarCells);
    saved("heroStarCellBuff", &StarPanel::heroStarCellBuff);
}

bool StarPanel::IsWanted() {
    return ABTest::NewStarRule() && !ABTest::SimpleStyle() && HeroStarManager::Instance().Available();
}

void StarPanel::StartMatch(int playableLevels) {
    const HeroStarManager& stars = HeroStarManager::Instance();
    const bool hasFinishingStar = ABTest::NewStarRule();
    currentStarCellIndex = 0;
    // The bool adds one: two generated stars and the finishing star make three.
    availableStarCount = stars.GeneratedStarCount() + hasFinishingStar;
    heroStarCellBuff->Find("star")->SetActive(false);
    heroStarCellBuff->SetActive(stars.IsStarWithIndexGenerated(-1));
    for (int cell = 0; cell < std::ssize(heroStarCells); ++cell) {
        heroStarCells[cell]->SetActive(cell < (hasFinishingStar ? 3 : playableLevels));
        heroStarCells[cell]->Find("star")->SetActive(false);
    }
    ShowAvailable();
}

void StarPanel::StartLevel() {
    // With two stars filled and one generated now, the first three cells get the brighter claim:
    // "star_chest_bg".
    availableStarCount = currentStarCellIndex + HeroStarManager::Instance().GeneratedStarCount();
    ShowAvailable();
}

void StarPanel::ShowAvailable() {
    for (int cell = 0; cell < std::ssize(heroStarCells); ++cell)
        heroStarCells[cell]->Find("bg")->Get<rt::UiImage>()->SetSprite(
            Common::ResourcesManager::Instance().GetSprite(
                "MatchHud", cell < availableStarCount ? "star_chest_bg" : "star_chest_bg1"));
}

void StarPanel::Fill(int index) {
    // A full row drops further stars, but the buff's star has its own cell and is still shown.
    if (index != -1 && currentStarCellIndex >= std::ssize(heroStarCells)) return;
    rt::Object& star =
        *(index == -1 ? heroStarCellBuff : heroStarCells[currentStarCellIndex++])->Find("star");
    star.SetActive(true);
    // The old turn must end before the rotation is reset, or it would go on turning the star.
    rt::Tweens::KillOf(star);
    star.Place().SetLocalRotation({});
    rt::Turn(star, {0, 0, 720}, 1.3f);
}

}   // namespace PZ
