/*
 * Compares the filming camera with that of the frame before, and tells the subscribers about a
 * cut, or about half a second gone by since they were last told. One shared watcher does this at
 * the layout step, and the function at the end hands out its list of subscribers.
 */
#include "game/stadium/FilmingCamera.h"

#include <utility>

#include "game/level/RunningMatch.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Frame.h"

namespace {

/// Looks after the cameras have taken their places.
class RoomWatch {
public:
    RoomWatch() {
        rt::Frame::On(rt::Step::Layout, [this] { Look(); });
    }
    rt::Callbacks<const rt::Camera*> needed;

private:
    void Look() {
        constexpr float jump = 2, pause = 0.5f;   // m in one frame; s
        const PZ::RunningMatch* match = PZ::RunningMatch::Current();
        if (!match || needed.Empty()) return;
        const rt::Camera* camera = match->CineCamera() ? match->CineCamera() : match->PlayCamera();
        if (camera && !camera->IsActiveAndEnabled()) camera = nullptr;
        // Without a camera the eye stays where it was, so the length below is 0 and a camera that
        // goes off is noticed by the change of `last` alone.
        const rt::Vec3 eyeBefore = std::exchange(eye, camera ? camera->Place().Position() : eye);
        const bool isCut = std::exchange(last, camera) != camera || Length(eye - eyeBefore) > jump;
        waited += rt::Clock::DeltaTime();
        if (!isCut && waited < pause) return;
        waited = 0;
        needed.Raise(camera);
    }

    const rt::Camera* last = nullptr;   // only compared
    rt::Vec3 eye;
    float waited = 0;
};

rt::Static<RoomWatch> roomWatch;

}   // namespace

rt::Callbacks<const rt::Camera*>& FilmingCameraNeedsRoom() {
    return roomWatch->needed;
}
