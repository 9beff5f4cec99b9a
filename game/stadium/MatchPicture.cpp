/*
 * Composes one frame: the scene is drawn into a canvas of the target's size, brush strokes and
 * weather go on top, and the print effect then carries the canvas to the target. On the way,
 * patches of the screen are named where edges should be smoothed, and `print` holds these wishes
 * until it is applied. Layers are painted from back to front, so the order of calls in `Draw` is
 * part of the result.
 */
#include "game/stadium/MatchPicture.h"

#include <algorithm>

#include "game/level/BrushStroke.h"
#include "game/stadium/BallModel.h"
#include "game/stadium/WeatherFall.h"
#include "runtime/draw/Quality.h"

using rt::Vec3;

MatchPicture::MatchPicture(const StadiumLook& look) : look(look), stand(look) {}

void MatchPicture::SetLook(const StadiumLook& newLook) {
    look = newLook;
    stand.SetLook(look);
}

void MatchPicture::TurnSun(const rt::View& view) {
    // The camera's direction laid flat on the ground. A camera that looks straight down has none,
    // so the view must have some tilt.
    const Vec3 forward = view.rotation * Vec3{0, 0, 1}, level = rt::Normalized(Vec3{forward.x, 0, forward.z});
    const Vec3 right = Cross(Vec3{0, 1, 0}, level);
    // Half as long shadows come from a higher sun.
    sun = rt::Normalized(right * -0.64f + Vec3{0, 0.64f / look.shadowLength, 0} - level * 0.43f);
    // The mirror image of the first sun, behind the right shoulder. For both, a shadow length of 1
    // gives a height of 0.64 before scaling and 0.5 gives 1.28, so the length must not be 0.
    secondSun = rt::Normalized(right * 0.64f + Vec3{0, 0.64f / look.shadowLength, 0} - level * 0.43f);
}

/// Square by square.
void MatchPicture::SmoothAlong(const rt::View& view, Vec3 from, Vec3 to, float radius) {
    const Vec3 a = view.ToPixels(from), b = view.ToPixels(to);
    // Points nearer than the near plane have no usable place on the screen. A line wholly there
    // needs nothing; one that crosses the plane could cover any part of the picture.
    if (a.z < view.near && b.z < view.near) return;
    if (a.z < view.near || b.z < view.near) return print.SmoothAll();   // somebody stands in the way
    // The nearer end looks thickest, so its size serves for the whole line, with one pixel to
    // spare.
    const float reach = radius * view.PixelsPerMetre(std::min(a.z, b.z)) + 1;
    const rt::Vec2 start{a.x, a.y}, way{b.x - a.x, b.y - a.y};
    // A line of 120 pixels with a reach of 20 takes 1 + 6 = 7 steps of about 17 pixels, so squares
    // 40 wide overlap. The 1 keeps the division below valid when both ends coincide, and the cap
    // of 100 bounds the work for very long lines.
    const int steps = 1 + static_cast<int>(std::min(rt::Length(way) / std::max(reach, 8.f), 100.f));
    for (int i = 0; i <= steps; ++i) {
        const rt::Vec2 at = start + way * (static_cast<float>(i) / static_cast<float>(steps));
        print.Smooth({at.x - reach, at.y - reach, 2 * reach, 2 * reach});
    }
}

/// Only where men, ball, goals or the swipe are: flat ground has no edges worth the time.
void MatchPicture::AskForSmoothEdges(const rt::View& view) {
    if (rt::Quality::Level() < 2) return;   // a third of the time of a frame
    for (int man = 0; man < men.Count(); ++man) {
        if (!men.IsVisible(man)) continue;
        const auto at = [&](Bone bone) { return men.BonePosition(man, bone); };
        // A part of 0.5 goes half the distance between the two bones past the second one, to cover
        // what extends beyond the last joint.
        const auto beyond = [&](Bone from, Bone to, float part) {
            return rt::Lerp(at(from), at(to), 1 + part);
        };
        SmoothAlong(view, at(Bone::Body), at(Bone::Neck), 0.21f);
        SmoothAlong(view, at(Bone::Neck), beyond(Bone::Middle, Bone::Neck, 0.5f), 0.16f);
        // The bones of the other side must follow their left counterparts by three places in
        // `Bone`.
        for (const int side : {0, 3}) {
            const auto on = [side](Bone left) { return static_cast<Bone>(static_cast<int>(left) + side); };
            SmoothAlong(view, at(on(Bone::LeftShoulder)), at(on(Bone::LeftElbow)), 0.10f);
            SmoothAlong(view, at(on(Bone::LeftElbow)), beyond(on(Bone::LeftElbow), on(Bone::LeftHand), 0.7f),
                        0.07f);
            SmoothAlong(view, at(on(Bone::LeftThigh)), at(on(Bone::LeftKnee)), 0.14f);
            SmoothAlong(view, at(on(Bone::LeftKnee)), at(on(Bone::LeftAnkle)), 0.09f);
            // From a bone to itself: a single patch round the foot.
            SmoothAlong(view, at(on(Bone::LeftAnkle)), at(on(Bone::LeftAnkle)), 0.20f);
        }
    }
    SmoothAlong(view, ball, ball, 0.14f);
    constexpr float post = 3.73f, bar = 2.51f, thick = 0.08f;
    for (const float end : {PitchHalfLength, -PitchHalfLength}) {
        SmoothAlong(view, {end, bar, -post}, {end, bar, post}, thick);
        for (const float side : {-post, post}) SmoothAlong(view, {end, 0, side}, {end, bar, side}, thick);
    }
    if (aimRing) print.Smooth({aimRing->x - 40, aimRing->y - 40, 80, 80});
    for (size_t i = 0; i < swipe.size(); ++i) {   // it tapers
        const float reach = rt::Lerp(26, 12, static_cast<float>(i) / static_cast<float>(swipe.size()));
        print.Smooth({swipe[i].x - reach, swipe[i].y - reach, 2 * reach, 2 * reach});
    }
}

void MatchPicture::Draw(const rt::View& view, const rt::RenderTarget& target,
                        const std::function<void()>& drawObjects) {
    // The canvas is kept from frame to frame and made anew when the target changes size.
    if (!canvas || canvas->Width() != target.Width() || canvas->Height() != target.Height())
        canvas = std::make_unique<rt::RenderTarget>(
            target.Width(), target.Height(),
            rt::RenderTargetOptions{.filter = rt::Filter::Nearest, .opaque = true});
    canvas->Clear(look.sky);
    // Has to come before the men's shadows and bodies, which are drawn from this pose.
    men.Pose(view, sun, look.hasFloodlights ? &secondSun : nullptr);
    {
        // The ground and all behind it need no depth: each covers what was there. Testing it would cost more
        // than painting a few pixels twice.
        const rt::RenderTarget::Use use(*canvas);
        stand.Draw(view, seconds);
        DrawPitch(view, look, aim);
        men.DrawShadows(view, look.shadow);
        goals.DrawShadows(view, sun, look.shadow);
        if (ballIsVisible) DrawBallShadow(view, sun, look.shadow, ball);

        men.Draw(view);
        if (ballIsVisible) DrawBall(view, sun, look.ball, ball, ballRotation);
        goals.DrawFrames(view, sun);
        if (drawObjects) drawObjects();
        // Half transparent and without writing depth, so the nets follow the solid things that
        // should show through them.
        goals.DrawNets(view);
    }
    // Must come before `print.Apply`, as must the wishes `drawObjects` makes through
    // `SmoothAlong`.
    AskForSmoothEdges(view);
    // Stroke widths are meant for a picture 720 wide: at 1080 the unit is 1.5 and the swipe is
    // 55.5 pixels wide.
    const float unit = view.size.x / 720;
    AddBrushStroke(strokes, swipe, 37 * unit);
    if (aimRing) AddAimRing(strokes, *aimRing, 27 * unit);
    AddWeather(strokes, look, view.size, seconds);
    strokes.Draw(*canvas);
    if (!swipe.empty()) {   // the ball lies on its stroke
        const rt::RenderTarget::Use use(*canvas);
        DrawBall(view, sun, look.ball, ball, ballRotation);
    }
    print.Apply(*canvas, target, inks::Chalk.color, 0.85f);
}
