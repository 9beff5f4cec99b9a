/*
 * Takes one star or coin from its creation to its vanishing. Created finds out which look the
 * copied object has, and Init, which relies on that, sets its place and its carrier. After that
 * Update lets the ball take a free one, while a carried one is taken through a call to DoCollect
 * from outside. Both ways end in the same effect, sound and delayed hiding.
 */
#include "game/match/stars/HeroStar.h"

#include "game/avatar/PlayerInfo.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/motion/Animator.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/tween/Tween.h"

void HeroStar::Created() {
    rt::Object* look = Owner().Find("ani");
    extra = !look;
    if (extra) look = Owner().Find("ani_coin");
    if (!look) return;
    anim = look->Get<rt::ClipPlayer>();
    if (anim)
        anim->Play(extra ? "idle_coin" : "idle");
    else
        animator = look->GetBelow<rt::Animator>();
}

void HeroStar::Init(StarPlace place, int index, rt::Vec3 localPosition, PZ::PlayerInfo* player) {
    mode = place;
    Index = index;
    Collected = false;
    position = localPosition;
    StickToPlayer = player;
    // A coin at height 0.6 has its root at 0 and its child "coin" at 0.6; Middle adds the height
    // back.
    Place().SetLocalPosition(extra ? rt::Vec3{position.x, 0, position.z} : position);
    if (rt::Object* coin = Owner().Find("ani_coin/coin")) coin->Place().SetLocalPosition({0, position.y, 0});
}

void HeroStar::Update() {
    if (extra) TurnToCamera();
    MakeWayForCamera();
    if (StickToPlayer || StickToBall || Collected || !BallTransform) return;
    if (Length(BallTransform->Place().Position() - Place().Position()) > reach) return;
    // Before the event, so that listeners find the star already marked as collected.
    DoCollect();
    HeroStarManager::Instance().OnTakenByBall.Invoke(Index);
}

void HeroStar::TurnToCamera() {
    const PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    if (!camera) return;
    const rt::Vec3 ahead = camera->Place().Forward(), level{ahead.x, 0, ahead.z};
    // Turned along the camera's level direction, it stays upright. A camera looking straight down
    // gives no direction, so the last one is kept.
    if (Length(level) > 0.001f) Place().LookAt(Place().Position() + level);
}

/// After a shot past the goal it comes so near that the lower edge would cut a huge star.
void HeroStar::MakeWayForCamera() {
    constexpr float gone = 4, whole = 6, least = 0.01f;   // m from the eye; of its size
    const PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    if (!camera) return;
    const float away = Length(camera->Place().Position() - Place().Position());
    // At 5 m the size is (5 - 4) / 2 = 0.5. It never reaches 0, because the next change divides by
    // it.
    const float size = rt::Clamp((away - gone) / (whole - gone), least, 1);
    // Only the ratio to the last size is applied, which preserves a scale set elsewhere, such as
    // that of a star above a man.
    if (size != shownSize)
        Place().SetLocalScale(Place().LocalScale() * (size / std::exchange(shownSize, size)));
}

void HeroStar::DoCollect() {
    Collected = true;
    if (anim) {
        anim->Play(extra ? "collect_coin" : "collect");
    } else if (animator) {
        animator->Play("hit");
        if (auto* burst = animator->Owner().Parent()->GetBelow<rt::ParticleSystem>()) burst->Play();
        rt::MoveTo(Owner(), Place().LocalPosition() + rt::Vec3{0, 1.5f, 0}, 0.5f).SetDelay(0.2f);
    }
    co.Stop();
    if (Owner().IsActiveInScene()) co = StartCoroutine(HideAfter(anim && !extra ? 1 : 0.5f));

    // The count is shared by the whole match; from the third star on the sound stays the same.
    const int taken = ++HeroStarManager::Instance().starCount;
    SoundEffect::Instance().Play(taken == 1   ? SoundID::GetStar_1
                                 : taken == 2 ? SoundID::GetStar_2
                                              : SoundID::GetStar_3);
    SoundEffect::Instance().MiddleVibrate();
}

rt::Routine HeroStar::HideAfter(float seconds) {
    co_await rt::Seconds(seconds);
    Owner().SetActive(false);
}
