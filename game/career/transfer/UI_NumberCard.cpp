/*
 * Turns one card of the number choice from a closed locker into a numbered shirt. `Flip` bars the
 * card from choice and starts `Turn`, which squeezes it flat, lets `TurnUp` swap what is on it and
 * springs it open again; `TurnUp` can also be called alone. The value it leaves in `shownNumber`
 * is what the window reads through `Number` when the player confirms.
 */
#include "game/career/transfer/UI_NumberCard.h"

#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/tweens/Tween_Breathing.h"
#include "runtime/tween/Tween.h"

void UI_NumberCard::Describe(rt::Fields<UI_NumberCard>& saved) {
    saved("leaf", &UI_NumberCard::leaf);
    saved("lock", &UI_NumberCard::lock);
    saved("locker", &UI_NumberCard::locker);
    saved("armband", &UI_NumberCard::armband);
    saved("tick", &UI_NumberCard::tick);
    saved("face", &UI_NumberCard::face);
    saved("jersey", &UI_NumberCard::jersey);
    saved("number", &UI_NumberCard::number);
    saved("heroName", &UI_NumberCard::heroName);
    saved("breathing", &UI_NumberCard::breathing);
}

void UI_NumberCard::Dress(rt::Color numberColor, rt::Color cloth, rt::Color wall) {
    face->SetColor(wall);
    for (const auto& label : {number, heroName}) {
        label->SetColor(numberColor);
        label->outlineColor = cloth;   // so that it can be read across stripes
    }
}

void UI_NumberCard::SetShirt(const std::shared_ptr<rt::Texture>& picture) {
    jersey->SetTexture(picture);
    ui::Show(jersey, picture != nullptr);
}

void UI_NumberCard::TurnUp(int value, bool isCaptain) {
    shownNumber = value;
    number->SetText(std::to_string(value));
    ui::Show(face, true);
    armband->SetActive(isCaptain);
    lock->SetActive(false);
    Choice().SetInteractable(true);
}

void UI_NumberCard::Flip(float delay, int value, bool isCaptain) {
    Choice().SetInteractable(false);
    // A new flip replaces one still waiting, so that the older one cannot put its number on the
    // card later.
    turning.Stop();
    turning = StartCoroutine(Turn(delay, value, isCaptain));
}

rt::Routine UI_NumberCard::Turn(float delay, int value, bool isCaptain) {
    constexpr float half = FlipSeconds / 2;
    co_await rt::Seconds(delay);
    // Each half takes 0.18 s. The number changes when the leaf is down to 2 percent of its width,
    // so the swap is hardly seen.
    rt::ScaleTo(*leaf, {0.02f, 1.06f, 1}, half).SetEase(rt::Ease::InQuad);
    co_await rt::Seconds(half);
    TurnUp(value, isCaptain);
    SoundEffect::Instance().Play(SoundID::select, {.multiple = true});
    rt::Tweens::KillOf(*leaf);
    rt::ScaleTo(*leaf, 1, half).SetEase(rt::Ease::OutBack);
}

void UI_NumberCard::Rattle(int kind) {
    // Brings a running punch to its end first, or quick taps would start the next one from a
    // crooked locker.
    rt::Tweens::CompleteOf(*locker);
    if (kind == 1) rt::PunchRotation(*locker, {0, 0, 18}, 0.4f, 6);
    if (kind == 2) rt::PunchScale(*locker, {0.2f, 0.2f, 0}, 0.3f, 4);
}

void UI_NumberCard::Breathe(bool isBreathing) {
    // A locked card stays still whatever is asked. `TurnUp` lifts the lock, but the card breathes
    // only from the next call on.
    breathing->SetEnabled(isBreathing && !lock->IsActive());
}

void UI_NumberCard::Present(std::string_view name) {
    Choice().SetEnabled(false);
    tick->SetActive(false);
    ui::SetWritten(heroName, name);
}
