/*
 * Chooses among the enabled virtual cameras and moves the real camera to the chosen one, with a
 * blend when the choice changes. Both kinds of component enter themselves in a shared list when
 * enabled and leave it when disabled. In the late updates step each listed brain runs: it moves
 * the virtual cameras, picks the highest, lets `SwitchTo` note the start of a blend and then sets
 * its own object's pose.
 */
#include "runtime/motion/VirtualCamera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Frame.h"
#include "runtime/tween/Ease.h"

namespace rt {

namespace {

struct Cameras {
    Cameras() {
        // The callback keeps `this`, so the object must stay at its address as long as frames call
        // it.
        Frame::On(Step::LateUpdates, [this] {
            for (size_t place = 0; place < brains.size(); ++place) brains[place]->FollowLive();
        });
    }
    std::vector<Ref<VirtualCamera>> all;   // in the order of enabling
    std::vector<Ref<CameraBrain>> brains;
};
Static<Cameras> cameras;

}   // namespace

void VirtualCamera::Describe(Fields<VirtualCamera>& saved) {
    saved("priority", &VirtualCamera::priority);
    saved("fieldOfView", &VirtualCamera::fieldOfView);
    saved("near", &VirtualCamera::near);
    saved("far", &VirtualCamera::far);
    saved("follow", &VirtualCamera::follow);
    saved("offset", &VirtualCamera::offset);
    saved("followTime", &VirtualCamera::followTime);
    saved("way", &VirtualCamera::way);
    saved("wayShare", &VirtualCamera::wayShare);
    saved("lookAt", &VirtualCamera::lookAt);
}

void VirtualCamera::Enabled() {
    cameras->all.emplace_back(*this);
}

void VirtualCamera::Disabled() {
    std::erase(cameras->all, Ref<VirtualCamera>(*this));
}

// A path of two or more points wins over `follow`. The rotation comes last, since it depends on
// the new position.
void VirtualCamera::Move(float seconds) {
    Transform& place = Place();
    if (way.size() > 1) {
        place.SetPosition(Path(way).At(Clamp01(wayShare)));
    } else if (follow) {
        const Vec3 wanted = follow->Place().Position() + offset;
        const bool atOnce = seconds < 0 || followTime <= 0;
        // The speed from before a jump must not push the camera on in the next smooth step.
        if (atOnce) velocity = {};
        place.SetPosition(atOnce ? wanted
                                 : SmoothDamp(place.Position(), wanted, velocity, followTime, seconds));
    }
    const Vec3 toTarget = lookAt ? lookAt->Place().Position() - place.Position() : Vec3{};
    // Closer than 0.0001 there is no usable direction, so the rotation stays.
    if (Dot(toTarget, toTarget) > 1e-8f) place.SetRotation(Quat::LookRotation(toTarget));
}

void CameraBrain::Describe(Fields<CameraBrain>& saved) {
    saved("blendTime", &CameraBrain::blendTime);
}

void CameraBrain::Enabled() {
    cameras->brains.emplace_back(*this);
}

void CameraBrain::Disabled() {
    std::erase(cameras->brains, Ref<CameraBrain>(*this));
    live = nullptr;   // a blend that was under way must not go on when it comes back
    hasFilmed = false;
}

CameraBrain::Pose CameraBrain::Present() const {
    const Camera* camera = Get<Camera>();
    return {Place().Position(), Place().Rotation(), camera ? camera->fieldOfView : 60};
}

void CameraBrain::SwitchTo(VirtualCamera* camera) {
    live = camera;
    from = Present();   // also out of a blend that was not over
    passed = 0;
    // The first camera after enabling gets a length of 0, a cut; later ones get `blendTime`.
    length = std::exchange(hasFilmed, true) ? blendTime : 0;
}

void CameraBrain::FollowLive() {
    Run(Clock::DeltaTime());
}

void CameraBrain::Run(float seconds) {
    VirtualCamera* highest = nullptr;
    for (const auto& camera : cameras->all) {
        camera->Move(seconds);
        // Among equals the later one in the list wins, which is the one enabled last.
        if (!highest || camera->priority >= highest->priority) highest = camera.Get();
    }
    // Without an enabled virtual camera the real one keeps its last pose.
    if (!highest) return;
    if (live != highest) SwitchTo(highest);
    passed = std::min(passed + seconds, length);

    // Starts and ends gently: a quarter of the way gives a share of 0.156, half gives 0.5. A
    // length of 0 goes straight to 1 and avoids the division.
    const float way = length > 0 ? passed / length : 1, share = way * way * (3 - 2 * way);
    // Read anew in each step, so the blend also ends exactly on a camera that moves. The near and
    // far planes below are not blended but switch at once.
    const Transform& to = highest->Place();
    Place().SetPositionAndRotation(Lerp(from.position, to.Position(), share),
                                   Slerp(from.rotation, to.Rotation(), share));
    if (Camera* camera = Get<Camera>()) {
        camera->fieldOfView = Lerp(from.fieldOfView, highest->fieldOfView, share);
        camera->near = highest->near;
        camera->far = highest->far;
    }
}

}   // namespace rt
