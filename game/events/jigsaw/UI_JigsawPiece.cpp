/*
 * Draws one step of the jigsaw as placed, being collected or still to come, and animates a piece
 * into its place. `Show` sets the whole look from the state, so it can be called again on the same
 * piece. `FlyIn` ends with the mask shown and the puzzle and shadow hidden, just as `Show` leaves
 * a placed piece.
 */
#include "game/events/jigsaw/UI_JigsawPiece.h"

#include "game/ui/Inks.h"
#include "game/ui/JigsawThemeManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/tween/Tween.h"

void UI_JigsawPiece::Describe(rt::Fields<UI_JigsawPiece>& saved) {
    saved("bonus", &UI_JigsawPiece::bonus);
    saved("progress", &UI_JigsawPiece::progress);
    saved("slot", &UI_JigsawPiece::slot);
    saved("prize", &UI_JigsawPiece::prize);
    saved("inked", &UI_JigsawPiece::inked);
    saved("needed", &UI_JigsawPiece::needed);
    saved("puzzle", &UI_JigsawPiece::puzzle);
    saved("mask", &UI_JigsawPiece::mask);
    saved("shadow", &UI_JigsawPiece::shadow);
}

void UI_JigsawPiece::Show(const DailyChallengeBonus& step, int coins, State state, bool fadesIn) {
    const bool isNext = state == State::Collecting;
    ui::Show(shadow, false);
    ui::Show(mask, state == State::Placed);
    ui::Show(puzzle, state != State::Placed);
    ui::Show(progress, isNext);
    ui::Show(needed, !isNext);
    needed->SetText(std::to_string(coins));
    slot->SetColor(isNext ? inks::Teal.color : inks::Teal.shade);

    const JigsawThemeManager& theme = JigsawThemeManager::Instance();
    const std::shared_ptr<rt::Sprite> cards = Ladder::CardSprite(step);
    // A badge wins over cards, and a step with neither gets the shadow of the theme's bag.
    prize->SetSprite(step.IsBadge() ? Ladder::BadgeSprite(step.Id, true)
                     : cards        ? cards
                                    : Ladder::Sprite(theme.BagShadowImage()));
    const float scale = cards ? 0.8f : 1;   // or a pack stands on the number
    prize->Place().SetLocalScale({scale, scale, 1});
    bonus->SetEnabled(!step.IsBadge());
    inked->SetSprite(Ladder::Sprite(theme.BagImage()));
    ui::Show(inked, isNext && !step.IsBadge() && !cards);
    if (!fadesIn || !ui::IsShown(inked)) return;
    // Made transparent at once, or the bag would be seen during the half second before the fade
    // begins.
    inked->SetColor({1, 1, 1, 0});
    rt::Animate(*inked, &rt::UiImage::Color, &rt::UiImage::SetColor, rt::Color{1, 1, 1, 1}, 0.5f)
        .SetDelay(0.5f);
}

// `above` is passed by value, so the routine keeps its own reference across the waits. The whole
// flight takes 0.3 + 1 + 0.5 = 1.8 seconds.
rt::Routine UI_JigsawPiece::FlyIn(rt::Ref<rt::Object> above) {
    rt::Object& piece = *mask->Parent();
    // The mask's parent is what moves. Under `above` it can leave its own cell during the flight,
    // and at the end it goes back below this component.
    piece.SetParent(*above);
    ui::Show(mask, true);
    rt::ScaleTo(piece, 1.2f, 0.3f).SetEase(rt::Ease::OutBack);
    co_await rt::Seconds(0.3f);
    ui::Show(shadow, true);
    SoundEffect::Instance().MiddleVibrate();
    co_await rt::Seconds(1);
    rt::MoveTo(*shadow, {}, 0.5f).SetEase(rt::Ease::OutBack);
    rt::ScaleTo(piece, 1, 0.5f).SetEase(rt::Ease::OutBack);
    co_await rt::Seconds(0.5f);
    // The wait and the tween both last half a second, so the tween may lack its last frame.
    // Completing it fixes the scale at 1 before the parent changes.
    rt::Tweens::CompleteOf(piece);
    piece.SetParent(Owner());
    ui::Show(shadow, false);
    ui::Show(puzzle, false);
}
