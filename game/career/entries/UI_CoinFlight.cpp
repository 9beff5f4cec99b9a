/*
 * Plays the show of a gain beside a map entry: a number that may be multiplied, and a shower of
 * coins into the entry. Fly places the component over the entry and starts one ShowNumber and a
 * FlyCoin for each coin, which then run side by side on their own timing. Disabled puts away
 * whatever they had on screen.
 */
#include "game/career/entries/UI_CoinFlight.h"

#include "game/ui/Inks.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

static rt::Tween SlideBox(rt::UiBox& box, rt::Vec2 to, float seconds) {
    return rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition, to, seconds);
}

void UI_CoinFlight::Describe(rt::Fields<UI_CoinFlight>& saved) {
    saved("coinProto", &UI_CoinFlight::coinProto);
    saved("coins", &UI_CoinFlight::coins);
    saved("coinText", &UI_CoinFlight::coinText);
    saved("coinMultiple", &UI_CoinFlight::coinMultiple);
    saved("burst", &UI_CoinFlight::burst);
}

void UI_CoinFlight::Fly(const rt::Object& entry, const Gain& gain) {
    constexpr int mostCoins = 60;
    const auto corners = rt::UiBox::Of(entry).WorldCorners();
    Place().SetPosition((corners[0] + corners[2]) / 2);
    // Read after the move above, since it depends on the new place. An entry at x = 300 gives -1:
    // its number stands at -250 and its coins start around -190.
    const float side = Place().LocalPosition().x > 0 ? -1 : 1;   // towards the middle of the screen
    StartCoroutine(ShowNumber(gain, side));
    rt::Random& chance = rt::Random::ForLooks();
    // The cap holds for the coins alone: 30 points times 3 fly as 60 coins, while the number still
    // reads +90.
    for (int coin = 0; coin < std::min(gain.count * gain.multiple, mostCoins); ++coin) {
        const rt::Vec2 from = rt::Vec2{190 * side, 250} + chance.InDisc() * 150;
        StartCoroutine(FlyCoin(from, gain.ink, chance.Float(0, 0.5f), coin < 5));
    }
}

// Routines that are cut short never reach their own clean-up, so coins, number and badge are put
// away here. The badge is the parent of its text.
void UI_CoinFlight::Disabled() {
    for (rt::Object* coin : coins->Children()) coin->Destroy();
    coinText->Owner().SetActive(false);
    coinMultiple->Owner().Parent()->SetActive(false);
}

rt::Routine UI_CoinFlight::ShowNumber(Gain gain, float side) {
    const rt::Vec2 home{250 * side, 0};
    const float riseAt = gain.isQuick ? 0.25f : 0.75f;
    // Only a real multiplier gets the badge, and not in a quick flight. The badge takes 0.5 of the
    // 0.75 seconds before the rise, so the wait further down is 0.25; it can't become negative, as
    // a quick flight has no entrance.
    const float entrance = gain.multiple > 1 && !gain.isQuick ? 0.5f : 0;
    // A number still rising or fading from an earlier flight would otherwise go on changing the
    // same text.
    rt::Tweens::KillOf(coinText->Owner());
    coinText->Owner().SetActive(true);
    coinText->Box().SetAnchoredPosition(home);
    coinText->SetColor(inks::Chalk.color);
    coinText->SetText(rt::Format("+{0}", gain.count));
    if (entrance > 0) {
        rt::UiBox& badge = rt::UiBox::Of(*coinMultiple->Owner().Parent());
        badge.Owner().SetActive(true);
        badge.SetAnchoredPosition(home * 2);
        coinMultiple->SetText(rt::Format("×{0}", gain.multiple));
        SlideBox(badge, home, entrance);
        co_await rt::Seconds(entrance);
        badge.Owner().SetActive(false);
        burst->Play();
    }
    // A quick flight comes here at once, so the plain count is replaced by the product without a
    // badge.
    if (gain.multiple > 1) {
        coinText->SetColor(inks::Sun.color);
        coinText->SetText(rt::Format("+{0}", gain.count * gain.multiple));
    }
    co_await rt::Seconds(riseAt - entrance);
    SlideBox(coinText->Box(), home + rt::Vec2{0, 100}, 0.5f);
    rt::Animate(*coinText, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 0.f, 0.5f);
    co_await rt::Seconds(0.5f);
    coinText->Owner().SetActive(false);
}

rt::Routine UI_CoinFlight::FlyCoin(rt::Vec2 from, rt::Color ink, float delay, bool vibrates) {
    co_await rt::Seconds(delay);
    const rt::Ref<rt::Object> coin = coinProto->Copy(*coins);
    coin->SetActive(true);
    coin->Get<rt::UiGraphic>()->SetColor(ink);
    coin->Place().SetLocalEuler({0, 0, rt::Random::ForLooks().Float(0, 360)});
    rt::UiBox::Of(*coin).SetAnchoredPosition(from);
    SlideBox(rt::UiBox::Of(*coin), {}, 0.8f);
    // Shorter than the slide of 0.8 seconds, so the coin vanishes while still on its way in.
    co_await rt::Seconds(0.6f);
    coin->Destroy();
    if (vibrates) SoundEffect::Instance().Vibrate(0, 15);
}
