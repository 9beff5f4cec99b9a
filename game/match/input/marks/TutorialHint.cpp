/*
 * Shows one hint at a time, chosen by `Type` when the object is enabled. OnActiveHint sets the
 * clock back and switches the three boxes; LateUpdate then moves the hand by unscaled time, so a
 * slowed or stopped game clock does not hold it up. For a swipe it samples PointAt from the start
 * to the hand's present progress, turns the samples into pixels for the trail and sets the hand on
 * the last one. A pinch is placed once and then left alone.
 */
#include "game/match/input/marks/TutorialHint.h"

#include <numbers>

#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "runtime/core/Clock.h"
#include "runtime/ui/UiBox.h"

namespace PZ {

namespace {

// One round in seconds: the hand comes down, draws, rests.
constexpr float handPress = 0.3f, handDraw = 0.9f, hintRound = 1.9f;

}   // namespace

void TutorialHint::Describe(rt::Fields<TutorialHint>& saved) {
    saved("trail", &TutorialHint::trail);
    saved("hint2D", &TutorialHint::hint2D);
    saved("hint2DZoom", &TutorialHint::hint2DZoom);
    saved("hint2DSlide", &TutorialHint::hint2DSlide);
    saved("slidingHand", &TutorialHint::slidingHand);
}

// Runs on enabling alone, so `Type` and `Target` have to be set before the object is switched on;
// a later change of `Target` is not picked up.
void TutorialHint::OnActiveHint() {
    seconds = 0;
    trail->SetEnabled(false);
    hint2D->Owner().SetActive(ShowHand());
    hint2DSlide->Owner().SetActive(Type == SlideCamera);
    hint2DZoom->Owner().SetActive(Type == Zoom);
    if (Type == SlideCamera) PlaceDrag();
    if (Type != Zoom) return;
    hint2DZoom->SetAnchors({Target.x, Target.y}, {Target.x, Target.y});
    for (const char* arrow : {"left", "right"})
        hint2DZoom->Owner().Find(arrow)->Place().SetLocalEuler({0, Target.z < 0 ? 180.f : 0, 0});
}

void TutorialHint::Disabled() {
    for (const auto& box : {hint2D, hint2DZoom, hint2DSlide})
        if (box) box->Owner().SetActive(false);
}

/// On the grass beside the ball, where there is more room: there he may drag, and it covers nobody.
void TutorialHint::PlaceDrag() {
    constexpr float aside = 0.33f;   // of the screen
    const rt::View view = PitchcraftCamera::Instance()->ControlCamera->Seen();
    // The side is the one with more room: a ball at 0.7 of the width puts the drag at 0.37, one at
    // 0.4 puts it at 0.73.
    const rt::Vec3 seen = view.ToPixels(Place().Position());
    const float ball = seen.x / view.ScreenWidth();
    const rt::Vec2 place{ball + (ball > 0.5f ? -aside : aside), seen.y / view.size.y};
    hint2DSlide->SetAnchors(place, place);
}

rt::Vec3 TutorialHint::PointAt(float progress) const {
    if (!isBent) return Place().TransformPoint({progress, 0, 0});
    // With Curve 1 and an x scale of 10 the bulge is 1.5, reached halfway. With Peak 0.5, Pow 1.5
    // and Strength 40 the lift there is 1.5 * 0.4 = 0.6, and it is 0 at both ends.
    const float bulge = Curve * Place().LocalScale().x * 0.15f;
    float lift = 0;
    if (Peak > 0) {
        const float fromPeak = progress <= Peak ? (Peak - progress) / Peak : (progress - Peak) / (1 - Peak);
        lift = rt::Clamp01(1 - std::pow(fromPeak, Pow)) * std::abs(bulge) * Strength / 100;
    }
    return Place().TransformPoint({progress, lift, bulge * std::sin(std::numbers::pi_v<float> * progress)});
}

void TutorialHint::SlideHand() {
    constexpr float reach = 45, pace = 3;   // units to either side; radians a second
    // Not wrapped at `hintRound`: the sine takes about 2.1 s, and a cut at 1.9 s would make the
    // hand jump.
    seconds += rt::Clock::UnscaledDeltaTime();
    slidingHand->SetAnchoredPosition({reach * std::sin(pace * seconds), slidingHand->AnchoredPosition().y});
}

void TutorialHint::LateUpdate() {
    if (Type == SlideCamera) return SlideHand();
    const PitchcraftCamera* play = PitchcraftCamera::Instance();
    if (!ShowHand() || !play || !play->ControlCamera->IsActiveAndEnabled()) return;
    seconds = std::fmod(seconds + rt::Clock::UnscaledDeltaTime(), hintRound);
    // Held at 0 while the hand comes down and at 1 while it rests, from 1.2 s to 1.9 s. Between
    // them it starts and stops gently: at 0.525 s a quarter of the time is gone, but only 0.16 of
    // the way.
    const float time = rt::Clamp01((seconds - handPress) / handDraw), progress = time * time * (3 - 2 * time);

    const rt::View view = play->ControlCamera->Seen();
    std::array<rt::Vec2, 17> pixels;
    for (size_t place = 0; place < pixels.size(); ++place) {
        const rt::Vec3 seen =
            view.ToPixels(PointAt(progress * static_cast<float>(place) / (pixels.size() - 1)));
        pixels[place] = {seen.x, seen.y};
    }
    // The clamp gives exactly 1 once the stroke is done, so the comparison holds through the whole
    // rest.
    trail->SetPoints(pixels, view, showsRing && time == 1);
    const rt::Vec2 tip{pixels.back().x / view.ScreenWidth(), pixels.back().y / view.size.y};
    hint2D->SetAnchors(tip, tip);
    const float size = rt::Lerp(1.3f, 1, rt::Clamp01(seconds / handPress));
    hint2D->Place().SetLocalScale({size, size, 1});
}

}   // namespace PZ
