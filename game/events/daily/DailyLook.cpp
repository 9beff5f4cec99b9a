/*
 * Colours the parts of a daily challenge screen from one ink, chosen by the current UI plan, and
 * dresses an image as a reward. Created colours the listed graphics once; ShowReward is static and
 * works on whatever image it is given, with the same ink behind it.
 */
#include "game/events/daily/DailyLook.h"

#include "game/events/ladder/Ladder.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ThemeManager.h"

void DailyLook::Describe(rt::Fields<DailyLook>& saved) {
    saved("fields", &DailyLook::fields);
    saved("shades", &DailyLook::shades);
    saved("letters", &DailyLook::letters);
    saved("lightFans", &DailyLook::lightFans);
    saved("darkFans", &DailyLook::darkFans);
}

Ink DailyLook::ThemeInk() {
    switch (PZ::ABTest::DailyChallengeUIPlan()) {
        case ThemeManager::Theme::Thanksgiving2026:
            return inks::Orange;
        case ThemeManager::Theme::Christmas2026:
            return inks::Royal;
        case ThemeManager::Theme::PlaceHolde:
            return inks::Plum;
        case ThemeManager::Theme::PlaceHolder1:
            return inks::Bottle;
        default:
            return inks::Violet;
    }
}

void DailyLook::Created() {
    const Ink ink = ThemeInk();
    for (const auto& field : fields) field->SetColor(ink.color);
    for (const auto& shade : shades) shade->SetColor(ink.shade);
    for (const auto& label : letters) label->SetColor(inks::LettersOn(ink).color);
    // The second ink weighs 0.28 here and 0.8 below: a channel going from 100 to 0 gives 72 for
    // the light fans and 20 for the dark.
    if (lightFans) lightFans->SetColor(Lerp(ink.color, ink.shade, 0.28f));
    if (darkFans) darkFans->SetColor(Lerp(ink.color, ink.shade, 0.8f));
}

void DailyLook::ShowReward(rt::UiImage& image, const DailyChallengeBonus& step, bool isLocked) {
    const std::shared_ptr<rt::Sprite> cards = Ladder::CardSprite(step);
    // A badge comes first, then cards; the bag is what remains when the step has neither.
    image.SetSprite(step.IsBadge() ? Ladder::BadgeSprite(step.RewardId(), isLocked)
                    : cards        ? cards
                                   : Ladder::Sprite(ThemeManager::Instance().BagImage()));
    // Without a sprite the image is switched off and draws nothing.
    image.SetEnabled(image.Sprite() != nullptr);
    // The sibling must exist even for a bag, as it is set up first and hidden afterwards.
    rt::UiImage& light = *image.Owner().Parent()->Find("light")->Get<rt::UiImage>();
    light.SetSprite(Ladder::Sprite("prize_rays"));
    light.SetColor(cards ? inks::Rose.color : ThemeInk().shade);
    light.Owner().SetActive(light.Sprite() && (step.IsBadge() || cards));
    // Scale and tilt are set for every kind, so an image that showed cards before stands straight
    // and full size again for a bag.
    const float scale = step.IsBadge() || cards ? 0.85f : 1;
    image.Place().SetLocalScale({scale, scale, 1});
    image.Place().SetLocalRotation(rt::Quat::Euler({0, 0, cards ? -10.f : 0}));
}
