/*
 * Presents a prize with a pop, confetti, sound and vibration, and holds the claim button back at
 * first. `Show` keeps the caller's delegate until the click, which hides the popup and then runs
 * it.
 */
#include "game/events/ladder/UI_BadgePopup.h"

#include "game/events/ladder/Ladder.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/tween/Tween.h"

void UI_BadgePopup::Describe(rt::Fields<UI_BadgePopup>& saved) {
    saved("badge", &UI_BadgePopup::badge);
    saved("badgeLight", &UI_BadgePopup::badgeLight);
    saved("title", &UI_BadgePopup::title);
    saved("claimBtn", &UI_BadgePopup::claimBtn);
}

void UI_BadgePopup::Created() {
    claimBtn->Clicked.Add({this, [this] {
                               Owner().SetActive(false);
                               // Emptied before it runs, so a delegate that calls `Show` again can
                               // leave a new one here without it being wiped.
                               std::exchange(onClaim, {})();
                           }});
}

void UI_BadgePopup::Show(std::shared_ptr<rt::Sprite> prize, const char* titleId, rt::Delegate<> claimed) {
    onClaim = std::move(claimed);
    Owner().SetActive(true);
    title->SetString(titleId);
    badgeLight->SetSprite(Ladder::Sprite("prize_rays"));
    ui::Show(badgeLight, badgeLight->Sprite() != nullptr);
    ui::Show(badge, prize != nullptr);
    // Moves the sprite away, so any test of `prize` has to come before this.
    badge->SetSprite(std::move(prize));
    badge->Place().SetLocalScale({0.5f, 0.5f, 0.5f});
    rt::ScaleTo(badge->Owner(), 1.5f, 0.4f).SetEase(rt::Ease::OutBack);
    Owner().GetBelow<UI_Confetti>(true)->Play();
    SoundEffect::Instance().Play(SoundID::NumberWin);
    SoundEffect::Instance().MiddleVibrate();
    ui::Show(claimBtn, false);
    Schedule(&UI_BadgePopup::ShowButton, 1);
}
