/*
 * Measures what the picture of a match shows, by projecting points of the court and its things
 * into the viewport or by sending rays out through it. Nearly all of it looks through Eye(), so a
 * result holds for the moment of the call and needs a live PitchcraftCamera. Sizes come out as
 * shares of the picture, which keeps them comparable between windows of different size.
 */
#include "tools/robot/measures/Picture.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/cameras/Things.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "runtime/draw/Renderer.h"
#include "runtime/motion/VirtualCamera.h"

namespace robot {

const rt::Camera& Eye() {
    return *PZ::PitchcraftCamera::Instance()->ControlCamera;
}

const rt::Camera& ShownEye() {
    const auto cameras = rt::Camera::All();
    // Searched from the end, passing over cameras that draw into a target. The list holds
    // pointers, so the camera returned doesn't depend on this local copy.
    const auto last = std::find_if(cameras.rbegin(), cameras.rend(),
                                   [](const rt::Camera* camera) { return !camera->target; });
    return last == cameras.rend() ? Eye() : **last;
}

bool ShowsPlay(const PZ::Match& match) {
    constexpr int coveredFrames = 10;   // by the wipe before a level
    const rt::CameraBrain& brain = *PZ::PitchcraftCamera::Instance()->CameraBrain;
    // The null test of `remoteMatch` has to stay first, as the next two conditions read through
    // it.
    return match.remoteMatch && match.remoteMatch->GamePhase == PZ::GamePhase::Normal &&
           !match.remoteMatch->pauseUpdate && match.FrameCount > coveredFrames && match.Running() &&
           !match.IsCinematic() && !PZ::GameDataEffective::Now().SavePenalty && brain.IsEnabled() &&
           (brain.Live() == match.mainVCam || brain.Live() == match.failVCam);
}

bool IsInPicture(rt::Vec3 place, float margin) {
    const rt::Vec3 seen = Eye().WorldToViewport(place);
    // A point behind the eye can also land between 0 and 1, so depth is tested too.
    return seen.z > 0 && seen.x > margin && seen.x < 1 - margin && seen.y > margin && seen.y < 1 - margin;
}

float Shape() {
    return Eye().PictureSize().x / Eye().PictureSize().y;
}

SeenGoal Goal() {
    // Both posts stand at positive x, so the goal at the other end is never measured.
    constexpr rt::Vec3 left{Court::pitchHalfW, 1, Court::goalHalfWidth}, right{left.x, left.y, -left.z};
    // The two tests add up to 0, 1 or 2 posts. Viewport x is a share of the width, and Shape()
    // turns it into a share of the height: 0.5 in a picture of 900 by 1600 becomes about 0.28. The
    // width is worked out even when a post is out of the picture.
    return {IsInPicture(left, 0.03f) + IsInPicture(right, 0.03f),
            (Eye().WorldToViewport(right).x - Eye().WorldToViewport(left).x) * Shape()};
}

float HeightOfMan(rt::Vec3 place) {
    const rt::Vec3 feet = Common::Extentions::ToXZVector(place);
    return Eye().WorldToViewport(feet + rt::Vec3{0, Court::manHeight, 0}).y - Eye().WorldToViewport(feet).y;
}

float ShareOfLawn() {
    constexpr int across = 18, down = 32;
    const rt::View view = Eye().Seen();
    int lawn = 0;
    for (int spot = 0; spot < across * down; ++spot) {
        // The middle of each cell in a grid: spot 19 is column 1, row 1, so it looks through (1.5
        // / 18, 1.5 / 32).
        const rt::Vec2 share{(static_cast<float>(spot % across) + 0.5f) / across,
                             (static_cast<float>(spot / across) + 0.5f) / down};
        const rt::Ray ray = view.ViewportRay(share);
        // A level or rising ray doesn't come down to the ground; skipping it also keeps the next
        // line from dividing by zero. It still counts in the total.
        if (ray.direction.y >= 0) continue;
        const rt::Vec3 place = ray.At(-ray.origin.y / ray.direction.y);
        lawn += std::abs(place.x) < Court::Boards.x && std::abs(place.z) < Court::Boards.z;
    }
    return static_cast<float>(lawn) / (across * down);
}

// Share of the picture under the upright rectangle round the box's projected corners, so it is
// rather more than the box itself covers.
static float ShareOf(const rt::Bounds& box) {
    rt::Vec2 least{1, 1}, most{0, 0};
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of `corner` choose a side on each axis: 5 takes most x, least y, most z.
        const rt::Vec3 seen = Eye().WorldToViewport({corner & 1 ? box.most.x : box.least.x,
                                                     corner & 2 ? box.most.y : box.least.y,
                                                     corner & 4 ? box.most.z : box.least.z});
        // One corner this close to the eye, or behind it, makes the whole box count as 0, since
        // its projection no longer bounds the box.
        if (seen.z < 0.1f) return 0;
        least = {std::min(least.x, seen.x), std::min(least.y, seen.y)};
        most = {std::max(most.x, seen.x), std::max(most.y, seen.y)};
    }
    // Cut to the picture: a box from -0.2 to 0.3 across and 0.5 to 1.4 up gives 0.3 * 0.5 = 0.15.
    // Each side is held at 0 or more, else two negative ones would multiply to a positive share.
    return std::max(std::min(most.x, 1.f) - std::max(least.x, 0.f), 0.f) *
           std::max(std::min(most.y, 1.f) - std::max(least.y, 0.f), 0.f);
}

float ShareOfThingBefore() {
    float most = 0;
    for (const rt::Bounds& thing : PZ::ThingsOnGrass()) most = std::max(most, ShareOf(thing));
    return most;
}

float ThicknessOfGoalFrame() {
    constexpr float apart = 0.25f;   // m
    const rt::View view = Eye().Seen();
    // Stays at 1000 when no sampled point is in the picture, so the result is then tiny but not 0.
    float nearest = 1000;
    const auto look = [&](rt::Vec3 point) {
        if (IsInPicture(point, 0)) nearest = std::min(nearest, Eye().WorldToViewport(point).z);
    };
    // Both goals are sampled, posts and bar, and the point of least depth sets the thickness.
    for (const float x : {-Court::pitchHalfW, Court::pitchHalfW}) {
        for (const float z : {-Court::goalHalfWidth, Court::goalHalfWidth})
            for (float y = 0; y < Court::goalHeight; y += apart) look({x, y, z});
        for (float z = -Court::goalHalfWidth; z < Court::goalHalfWidth; z += apart)
            look({x, Court::goalHeight, z});
    }
    return 2 * Court::postRadius * view.PixelsPerMetre(nearest) / view.size.y;
}

bool CutsStar() {
    constexpr float large = 0.01f;   // of the picture
    for (const HeroStar* star : PZ::Match::GetMatch()->Owner().AllBelow<HeroStar>())
        for (const rt::MeshRenderer* part : star->Owner().AllBelow<rt::MeshRenderer>()) {
            const rt::Bounds box = part->WorldBounds();
            // ShareOf counts just what lies inside the picture, so a part wholly outside gives 0
            // and isn't cut. One that covers more than a hundredth while its centre is outside, or
            // within 0.02 of an edge, is.
            if (part->IsEnabled() && ShareOf(box) > large && !IsInPicture(box.Center(), 0.02f)) return true;
        }
    return false;
}

float ShareBesideCourt() {
    constexpr int across = 40;
    const rt::View view = Eye().Seen();
    int beside = 0;
    for (int spot = 0; spot < across; ++spot) {
        const rt::Ray ray = view.ViewportRay({(static_cast<float>(spot) + 0.5f) / across, 0.5f});
        // The part of the ray that lies between the boards, along and across
        float enters = 0, leaves = 1000;
        // Pointers to members let one loop serve both axes; height plays no role.
        for (const auto axis : {&rt::Vec3::x, &rt::Vec3::z}) {
            const float from = ray.origin.*axis, step = ray.direction.*axis, edge = Court::Boards.*axis;
            // Distances along the ray to the two opposite boards. From -60 with step 1 and edge 50
            // they are 10 and 110; with step -1 their order turns, hence the min and max below. A
            // step of 0 between the boards gives infinities of opposite sign, which set no limit.
            const float one = (-edge - from) / step, other = (edge - from) / step;
            enters = std::max(enters, std::min(one, other));
            leaves = std::min(leaves, std::max(one, other));
        }
        // Entering after leaving means that the ray misses the court or has it behind. From
        // between the boards `enters` stays 0 and `leaves` is positive, so nothing counts.
        beside += enters > leaves;
    }
    return static_cast<float>(beside) / across;
}

}   // namespace robot
