#include "tools/robot/measures/Picture.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "runtime/motion/VirtualCamera.h"

namespace robot {

const rt::Camera& Eye() {
    return *PZ::PitchcraftCamera::Instance()->ControlCamera;
}

bool ShowsPlay(const PZ::Match& match) {
    constexpr int coveredFrames = 10;   // by the wipe before a level
    const rt::CameraBrain& brain = *PZ::PitchcraftCamera::Instance()->CameraBrain;
    return match.remoteMatch && match.remoteMatch->GamePhase == PZ::GamePhase::Normal &&
           !match.remoteMatch->pauseUpdate && match.FrameCount > coveredFrames && match.Running() &&
           !match.IsCinematic() && !PZ::GameDataEffective::Now().SavePenalty && brain.IsEnabled() &&
           (brain.Live() == match.mainVCam || brain.Live() == match.failVCam);
}

bool IsInPicture(rt::Vec3 place, float margin) {
    const rt::Vec3 seen = Eye().WorldToViewport(place);
    return seen.z > 0 && seen.x > margin && seen.x < 1 - margin && seen.y > margin && seen.y < 1 - margin;
}

float Shape() {
    return Eye().PictureSize().x / Eye().PictureSize().y;
}

SeenGoal Goal() {
    constexpr rt::Vec3 left{Court::pitchHalfW, 1, Court::goalHalfWidth}, right{left.x, left.y, -left.z};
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
        const rt::Vec2 share{(static_cast<float>(spot % across) + 0.5f) / across,
                             (static_cast<float>(spot / across) + 0.5f) / down};
        const rt::Ray ray = view.ViewportRay(share);
        if (ray.direction.y >= 0) continue;
        const rt::Vec3 place = ray.At(-ray.origin.y / ray.direction.y);
        lawn += std::abs(place.x) < Court::Boards.x && std::abs(place.z) < Court::Boards.z;
    }
    return static_cast<float>(lawn) / (across * down);
}

float ShareBesideCourt() {
    constexpr int across = 40;
    const rt::View view = Eye().Seen();
    int beside = 0;
    for (int spot = 0; spot < across; ++spot) {
        const rt::Ray ray = view.ViewportRay({(static_cast<float>(spot) + 0.5f) / across, 0.5f});
        // The part of the ray that lies between the boards, along and across
        float enters = 0, leaves = 1000;
        for (const auto axis : {&rt::Vec3::x, &rt::Vec3::z}) {
            const float from = ray.origin.*axis, step = ray.direction.*axis, edge = Court::Boards.*axis;
            const float one = (-edge - from) / step, other = (edge - from) / step;
            enters = std::max(enters, std::min(one, other));
            leaves = std::min(leaves, std::max(one, other));
        }
        beside += enters > leaves;
    }
    return static_cast<float>(beside) / across;
}

}   // namespace robot
