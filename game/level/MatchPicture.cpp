/*
 * Composes one frame of the match: ground, shadows, men, ball and goals go to a canvas of its own,
 * then the swipe, aim ring and weather on top, and at last the print step carries it all to the
 * target. Draw takes the sun as TurnSun left it, so that has to run first whenever the camera has
 * turned. The men must be posed before they are drawn and before their bones are asked for when
 * edges are smoothed. The areas to smooth have to be gathered before the print step is applied.
 */
#include "game/level/MatchPicture.h"

#include <algorithm>

#include "game/level/BallModel.h"
#include "game/level/BrushStroke.h"
#include "game/level/WeatherFall.h"
#include "runtime/draw/Quality.h"

using rt::Vec3;

MatchPicture::MatchPicture(const StadiumLook& look) : look(look), stand(look) {}

void MatchPicture::SetLook(const StadiumLook& newLook) {
    look = newLook;
    stand.SetLook(look);
}

// Both suns are set from the camera's heading, not from the pitch, so shadows fall to the same
// side of the picture wherever it looks. The second mirrors the first from left to right.
void MatchPicture::TurnSun(const rt::View& view) {
    const Vec3 forward = view.rotation * Vec3{0, 0, 1}, level = rt::Normalized(Vec3{forward.x, 0, forward.z});
    const Vec3 right = Cross(Vec3{0, 1, 0}, level);
    // Half as long shadows come from a higher sun.
    sun = rt::Normalized(right * -0.64f + Vec3{0, 0.64f / look.shadowLength, 0} - level * 0.43f);
    secondSun = rt::Normalized(right * 0.64f + Vec3{0, 0.64f / look.shadowLength, 0} - level * 0.43f);
}

/// Only where men, ball, goal, boards or the swipe are: flat ground has no edges worth the time.
void MatchPicture::AskForSmoothEdges(const rt::View& view) {
    if (rt::Quality::Level() < 2) return;   // a third of the time of a frame
    const auto around = [&](const rt::Bounds& bounds, float rim) {
        if (!view.Sees(bounds)) return;
        rt::Vec2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
        for (int corner = 0; corner < 8; ++corner) {
            const Vec3 pixel = view.ToPixels({corner & 1 ? bounds.most.x : bounds.least.x,
                                              corner & 2 ? bounds.most.y : bounds.least.y,
                                              corner & 4 ? bounds.most.z : bounds.least.z});
            // A corner nearer than the near plane has no usable place on the screen, so no
            // rectangle can be trusted and the whole picture is smoothed.
            if (pixel.z < view.near) return print.SmoothAll();
            least = {std::min(least.x, pixel.x), std::min(least.y, pixel.y)};
            most = {std::max(most.x, pixel.x), std::max(most.y, pixel.y)};
        }
        // The rim counts on both sides: from 100 to 130 with a rim of 2 gives a start of 98 and a
        // width of 34.
        print.Smooth({least.x - rim, least.y - rim, most.x - least.x + 2 * rim, most.y - least.y + 2 * rim});
    };
    for (int man = 0; man < men.Count();
         ++man)   // limb by limb: an outstretched arm needs no square round the man
        for (int bone = 2; bone < BoneCount; ++bone) {
            const Vec3 joint = men.BonePosition(man, static_cast<Bone>(bone));
            const Vec3 before = men.BonePosition(man, Skeleton[bone].parent);
            // Leans on the order of the bones: those before LeftShoulder get the wider reach,
            // those from it on the narrow one.
            const float reach = bone == static_cast<int>(Bone::Neck)          ? 0.33f
                                : bone < static_cast<int>(Bone::LeftShoulder) ? 0.2f
                                                                              : 0.14f;
            rt::Bounds limb;
            for (const Vec3 end : {joint, before}) {
                limb.Add(end - Vec3{reach, reach, reach});
                limb.Add(end + Vec3{reach, reach, reach});
            }
            around(limb, 1);
        }
    around({ball - Vec3{0.14f, 0.14f, 0.14f}, ball + Vec3{0.14f, 0.14f, 0.14f}}, 2);
    // Crossbar and posts of each goal apart, as one box round the goal would take in all the net
    // between.
    for (const float end : {PitchHalfLength, -PitchHalfLength}) {
        around({{end - 0.1f, 2.3f, -3.8f}, {end + 0.1f, 2.7f, 3.8f}}, 1);
        for (const float post : {-3.73f, 3.73f})
            around({{end - 0.1f, 0, post - 0.1f}, {end + 0.1f, 2.6f, post + 0.1f}}, 1);
    }
    if (aimRing) print.Smooth({aimRing->x - 40, aimRing->y - 40, 80, 80});
    for (rt::Vec2 point : swipe) print.Smooth({point.x - 26, point.y - 26, 52, 52});
}

void MatchPicture::Draw(const rt::View& view, const rt::RenderTarget& target,
                        const std::function<void()>& drawObjects) {
    // Made on the first frame and again when the target changes its size.
    if (!canvas || canvas->Width() != target.Width() || canvas->Height() != target.Height())
        canvas = std::make_unique<rt::RenderTarget>(
            target.Width(), target.Height(),
            rt::RenderTargetOptions{.filter = rt::Filter::Nearest, .opaque = true});
    canvas->Clear(look.sky);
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
        goals.DrawNets(view);
    }
    AskForSmoothEdges(view);
    // Sizes are meant for a view 720 wide: at 1080 the stroke is 55.5 pixels wide and the ring has
    // a radius of 40.5.
    const float unit = view.size.x / 720;
    AddBrushStroke(strokes, swipe, 37 * unit);
    if (aimRing) AddAimRing(strokes, *aimRing, 27 * unit);
    AddWeather(strokes, look, view.size, seconds);
    // Stroke, ring and weather have just been gathered so far; here they reach the canvas, over
    // all that was drawn before.
    strokes.Draw(*canvas);
    if (!swipe.empty()) {   // the ball lies on its stroke
        const rt::RenderTarget::Use use(*canvas);
        DrawBall(view, sun, look.ball, ball, ballRotation);
    }
    print.Apply(*canvas, target, inks::Chalk.color, 0.85f);
}
