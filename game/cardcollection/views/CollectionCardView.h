#pragma once

#include "game/cardcollection/rules/CardRecords.h"
#include "game/ui/effects/GameEffectPool.h"
#include "runtime/tween/Tween.h"

class CardFaceView;
namespace rt {
class Animator;
class UiGroup;
}   // namespace rt

/// One card of an opened pack: it flies, turns over and leaves. It begins face down. Places are the world's.
class CollectionCardView : public rt::Component {
public:
    static constexpr const char* StateTurn01 = "CollectionCard_turn01";   // a duplicate
    static constexpr const char* StateTurn02 = "CollectionCard_turn02";   // a new one
    static constexpr const char* StateOver = "CollectionCard_over";
    static constexpr const char* StateDisappear = "CollectionCard_disappear";

    static CollectionCardView& Create(const CardCollectionDraw& draw, const rt::Template& card,
                                      rt::Object& parent, rt::Vec3 position, float scale);

    const CardCollectionDraw& Draw() const { return draw; }
    /// In pixels, were its own scale 1.
    float BaseWorldHeight() const;
    void SetVisible(bool visible) { Owner().SetActive(visible); }

    // Only a new card takes effects; they begin when its face shows
    void ShowNewCardRevealEffects(const GameEffectPool::Effect& glow, const GameEffectPool::Effect& reveal);
    void HideNewCardRevealEffects();
    void PlayNewCardTrail(const GameEffectPool::Effect& trail, float duration);

    void FlyTo(rt::Vec3 target, float duration, float delay, float arcHeight, std::function<void()> onArrive);
    rt::Tween ClaimTo(rt::Vec3 target, float scale, float duration);
    rt::Tween ShrinkOut(float duration);
    void KillTweens();

    // Each gives the seconds that it needs
    float PlayReveal();
    float GetRevealDuration() const;
    float PlayDisappear() { return PlayState(StateDisappear); }
    float PlayOver() { return PlayState(StateOver); }
    /// Face up at once.
    float PlaySkipEntrance(rt::Vec3 position, float scale, float duration, float delay, float fromScale);

private:
    const char* RevealState() const { return draw.IsNew ? StateTurn02 : StateTurn01; }
    float PlayState(const char* state);
    void Freeze(const char* state, float normalizedTime);

    CardCollectionDraw draw;
    rt::Ref<rt::Animator> animator;
    rt::Ref<rt::UiGroup> canvasGroup;
    rt::Ref<CardFaceView> cardFace;
    GameEffectPool::Handle newCardGlow, newCardRevealFx;
};
