/*
 * Moves and turns one drawn card by two separate means: tweens work on a host object, while the
 * animator turns the copied card below it. Create builds both and leaves the card frozen at the
 * start of its first turn. Each flight, shrink or entrance first kills the tweens still running on
 * the host, so that two never pull at it together. The methods that play a clip return its length,
 * by which a caller can time the next step.
 */
#include "game/cardcollection/views/CollectionCardView.h"

#include "game/cardcollection/views/CardFaceView.h"
#include "runtime/motion/Animator.h"
#include "runtime/ui/Canvas.h"

// Zero and negative durations become 0.01 s, so a tween still runs and still reaches its
// completion callback.
static float AtLeastAMoment(float seconds) {
    return seconds > 0 ? seconds : 0.01f;
}

CollectionCardView& CollectionCardView::Create(const CardCollectionDraw& draw, const rt::Template& card,
                                               rt::Object& parent, rt::Vec3 position, float scale) {
    rt::Object& host = rt::Object::Create("CardHost", parent);
    host.Add<rt::UiBox>();
    host.Place().SetPosition(position);
    host.Place().SetLocalScale({scale, scale, scale});
    auto& view = host.Add<CollectionCardView>();
    view.draw = draw;
    view.canvasGroup = host.Add<rt::UiGroup>();
    view.canvasGroup->blocksRays = false;
    // The copy hangs below the host, which carries position, scale and alpha; the clips can turn
    // the card without writing over the flights.
    const rt::Object& instance = card.Copy(host);
    view.animator = instance.GetBelow<rt::Animator>(true);
    view.cardFace = instance.GetBelow<CardFaceView>(true);
    view.cardFace->Refresh(draw);
    // Comes last, as it needs the animator and the faces of the copy.
    view.Freeze(StateTurn01, 0);
    return view;
}

float CollectionCardView::BaseWorldHeight() const {
    // The parent's scale counts and the host's own does not: a face 300 high below a parent at 0.5
    // gives 150, however large the host is.
    return rt::UiBox::Of(cardFace->Owner()).Size().y * Owner().Parent()->Place().LossyScale().y;
}

// --- Effects

void CollectionCardView::ShowNewCardRevealEffects(const GameEffectPool::Effect& glow,
                                                  const GameEffectPool::Effect& reveal) {
    if (!draw.IsNew) return;
    // Effects of an earlier call go back to the pool first, or their handles would be overwritten
    // and the effects left playing.
    HideNewCardRevealEffects();
    newCardGlow = GameEffectPool::Instance().PlayUI(glow, cardFace->Owner());
    if (newCardGlow.Instance) newCardGlow.Instance->SetAsFirstSibling();
    newCardRevealFx = GameEffectPool::Instance().PlayUI(reveal, cardFace->Owner());
}

void CollectionCardView::HideNewCardRevealEffects() {
    GameEffectPool::Instance().Release(newCardGlow);
    GameEffectPool::Instance().Release(newCardRevealFx);
}

void CollectionCardView::PlayNewCardTrail(const GameEffectPool::Effect& trail, float duration) {
    if (!draw.IsNew) return;
    const auto played =
        GameEffectPool::Instance().PlayUI(trail, cardFace->Owner(), {}, AtLeastAMoment(duration));
    if (played.Instance) played.Instance->SetAsFirstSibling();
}

// --- Flights

void CollectionCardView::FlyTo(rt::Vec3 target, float duration, float delay, float arcHeight,
                               std::function<void()> onArrive) {
    SetVisible(true);
    KillTweens();
    const rt::Vec3 end = Owner().Parent()->Place().InverseTransformPoint(target);
    // Both points are in the parent's space, hence the conversion of the world target. From (0, 0)
    // to (200, 100) with an arc of 50 the card passes (100, 100).
    const rt::Vec3 way[] = {(Place().LocalPosition() + end) / 2 + rt::Vec3{0, arcHeight, 0}, end};
    rt::MoveAlong(Owner(), way, AtLeastAMoment(duration))
        .SetDelay(delay)
        .SetEase(rt::Ease::OutCubic)
        .OnComplete(std::move(onArrive));
}

rt::Tween CollectionCardView::ClaimTo(rt::Vec3 target, float scale, float duration) {
    KillTweens();
    rt::Sequence flight;
    flight.Append(rt::MoveWorldTo(Owner(), target, AtLeastAMoment(duration)).SetEase(rt::Ease::InCubic));
    flight.Join(rt::ScaleTo(Owner(), scale, AtLeastAMoment(duration)).SetEase(rt::Ease::InCubic));
    // The sequence is tied to the host, so that KillTweens finds it too.
    return flight.SetTarget(Owner());
}

rt::Tween CollectionCardView::ShrinkOut(float duration) {
    KillTweens();
    return rt::ScaleTo(Owner(), 0, AtLeastAMoment(duration)).SetEase(rt::Ease::InCubic);
}

void CollectionCardView::KillTweens() {
    rt::Tweens::KillOf(Owner());
    // A fade that is killed half way would leave the card half transparent. Whoever wants to start
    // from another alpha must set it after this call.
    canvasGroup->alpha = 1;
}

// --- Turning

float CollectionCardView::PlayReveal() {
    return PlayState(RevealState());
}
float CollectionCardView::GetRevealDuration() const {
    return animator->ClipLength(RevealState());
}

float CollectionCardView::PlayState(const char* state) {
    // Freeze leaves the speed at 0; without this the clip would stand still.
    animator->speed = 1;
    animator->Play(state);
    return animator->ClipLength(state);
}

void CollectionCardView::Freeze(const char* state, float normalizedTime) {
    animator->speed = 0;
    animator->Play(state, 0, normalizedTime);
    // Applies the pose at once, without moving time on. The faces are then refreshed by hand, or
    // the wrong side could show until the next LateUpdate.
    animator->Advance(0);
    Owner().GetBelow<CollectionCardFaces>(true)->Refresh();
}

float CollectionCardView::PlaySkipEntrance(rt::Vec3 position, float scale, float duration, float delay,
                                           float fromScale) {
    duration = AtLeastAMoment(duration);
    KillTweens();
    Place().SetPosition(position);
    SetVisible(true);
    Freeze(RevealState(), 1);
    // With scale 1.2 and fromScale 0.5 the card starts at 0.6 and grows to 1.2. A negative
    // fromScale counts as 0.
    Place().SetLocalScale(rt::Vec3{1, 1, 1} * (scale * std::max(fromScale, 0.f)));
    canvasGroup->alpha = 0;
    rt::ScaleTo(Owner(), scale, duration).SetDelay(delay).SetEase(rt::Ease::OutBack);
    rt::AnimateNumber(&Owner(), 0, 1, duration, [this](float alpha) {
        canvasGroup->alpha = alpha;
    }).SetDelay(delay);
    return duration + delay;
}
