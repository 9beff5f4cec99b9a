/*
 * Plays the completion of one binder: its bar fills, the completed mark pops in, and the bonus
 * chest flies to an anchor. OnOpen binds the item and sets it back to its unfinished look, Play
 * runs the timed steps, and ShowComplete makes the switch between the two looks. ReportEnd answers
 * the caller from the end of Play or from OnClose, whichever comes first.
 */
#include "game/cardcollection/windows/Win_CardCollectionBinderComplete.h"

#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/cardcollection/views/UI_CardCollectionBinderItem.h"
#include "game/cardcollection/windows/ChestFlight.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/tween/Tween.h"

void Win_CardCollectionBinderComplete::Describe(rt::Fields<Win_CardCollectionBinderComplete>& saved) {
    using Self = Win_CardCollectionBinderComplete;
    saved("binder", &Self::binder);
    saved("behindBinder", &Self::behindBinder);
    saved("anchorChest", &Self::anchorChest);
    saved("flash", &Self::flash);
    saved("glow", &Self::glow);
    saved("chestFlyScale", &Self::chestFlyScale);
}

void Win_CardCollectionBinderComplete::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    const auto given = TryParameterAs<CardCollectionBinderCompleteParam>(parameter);
    if (!given) {
        rt::Log::Error("[CardCollection] binder complete opened without parameter");
        return CloseWithoutAnim();
    }
    param = *given;
    binder->Bind(param.BinderId);
    // After Bind, so that these settings have the last word on how the binder looks when the bar
    // starts.
    ui::Show(binder->completedMark, false);
    ui::Show(binder->newMark, false);
    ui::Show(binder->progressSlider, true);
    StartCoroutine(Play());
}

rt::Routine Win_CardCollectionBinderComplete::Play() {
    const auto fill = [this, cards = CardCollectionConfig::GetBinderCardCount(param.BinderId)](float share) {
        binder->progressSlider->SetValue(share);
        // The cast rounds down: of 9 cards, half a bar shows 4, and the full count appears no
        // sooner than the bar is full.
        binder->progressText->SetText(CardLook::Share(static_cast<int>(cards * share), cards));
    };
    // Empties the bar at once, since the tween starts after openDelay.
    fill(0);
    rt::AnimateNumber(this, 0, 1, progressDuration, fill).SetDelay(openDelay).SetEase(rt::Ease::Linear);
    co_await rt::Seconds(openDelay + progressDuration);
    ShowComplete();
    co_await rt::Seconds(completeDelay);
    FlyBonusChest(*binder->bonusChest, Owner(), anchorChest->Place().Position(), chestFlyScale,
                  chestFlyDuration, glow);
    co_await rt::Seconds(chestFlyDuration + autoCloseDelay);
    ReportEnd();
}

void Win_CardCollectionBinderComplete::ShowComplete() {
    rt::Object& mark = *binder->completedMark;
    binder->bonusChest->SetParent(Owner());   // before its bar goes
    binder->SetCompletedForDisplay();
    // The mark starts small, overshoots to 1.15 in 0.18 seconds and settles at 1 in another 0.08.
    mark.Place().SetLocalScale({0.4f, 0.4f, 0.4f});
    rt::Sequence()
        .Append(rt::ScaleTo(mark, 1.15f, 0.18f).SetEase(rt::Ease::OutBack))
        .Append(rt::ScaleTo(mark, 1, 0.08f))
        .SetTarget(mark);
    // One burst for the chest and one for the mark. Both are made under behindBinder and then
    // moved into place; the check covers an effect that yields no instance.
    for (const rt::Object* place : {binder->bonusChest.Get(), &mark})
        if (const auto sparks = GameEffectPool::Instance().PlayOnce(flash, *behindBinder).Instance)
            sparks->Place().SetPosition(place->Place().Position());
    SoundEffect::Instance().Play(SoundID::BonusAquire);
    SoundEffect::Instance().MiddleVibrate();
}

void Win_CardCollectionBinderComplete::OnClose() {
    StopAllCoroutines();
    WindowBase::OnClose();
    ReportEnd();
}

// Emptying the callback before the call makes later calls do nothing, including one from OnClose
// while the callback is still running.
void Win_CardCollectionBinderComplete::ReportEnd() {
    if (const auto finished = std::exchange(param.OnFinished, {})) finished();
}
