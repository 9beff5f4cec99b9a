#include "game/match/cameras/CelebrationCamera.h"

#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"

using PZ::ABTest;

namespace {

constexpr float degrees = 57.29578f;

constexpr float boardsX = 60.2f, boardsZ = 41.2f;   // m; round the pitch

/// How far the boards are from him, looking that way.
float WayToBoards(rt::Vec3 from, rt::Vec3 way) {
    const float x = way.x == 0 ? 1000 : (std::copysign(boardsX, way.x) - from.x) / way.x;
    const float z = way.z == 0 ? 1000 : (std::copysign(boardsZ, way.z) - from.z) / way.z;
    return std::min(x, z);
}

bool IsBehindSomebody(rt::Vec3 eye, const rt::Object& scorer) {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Vec3 way = scorer.Place().Position() - eye;
    for (int team = 0; match && team < PZ::RunningMatch::teamCount; ++team)
        for (int slot = 0; slot < PZ::RunningMatch::teamPlayerCount; ++slot) {
            const auto* man = match->GetPlayer(team, slot);
            if (!man || !man->Owner().IsActive() || &man->Owner() == &scorer) continue;
            const float share = Dot(man->Place().Position() - eye, way) / Dot(way, way);
            if (share > 0 && share < 1 && Length(eye + way * share - man->Place().Position()) < 0.8f)
                return true;
        }
    return false;
}

/// From where one sees his face, with large boards behind him and nobody before him.
rt::Vec3 OffsetFor(const rt::Object& scorer) {
    constexpr float away = 8, height = 1.5f;
    constexpr int directions = 16;
    const rt::Vec3 place = scorer.Place().Position();
    const auto* man = scorer.Get<Common::PlayerBoneHolder>();
    const rt::Vec3 face = man ? man->Forward() : rt::Vec3{};
    rt::Vec3 best{-away, height, 0};
    float most = -1000;
    for (int turn = 0; turn < directions; ++turn) {
        const rt::Vec3 way = rt::Quat::Euler(0, 360.f / directions * float(turn), 0) * rt::Vec3{0, 0, 1};
        const rt::Vec3 eye = place + way * away;
        const bool isInside =
            std::abs(eye.x) < Court::pitchHalfW - 1 && std::abs(eye.z) < Court::pitchHalfH + 2;
        const float boards = away / (away + WayToBoards(place, -way));   // 1: as large as if they touched him
        const float worth = std::min(Dot(way, face), 0.7f) + 2 * boards - (isInside ? 0 : 10) -
                            (IsBehindSomebody(eye, scorer) ? 1 : 0);
        if (worth > most) most = worth, best = way * away + rt::Vec3{0, height, 0};
    }
    return best;
}

}   // namespace

void CelebrationCamera::Describe(rt::Fields<CelebrationCamera>& saved) {
    saved("vcam", &CelebrationCamera::vcam);
    saved("lens", &CelebrationCamera::lens);
}

void CelebrationCamera::Active(rt::Object& scorer) {
    constexpr float shownHeight = 3.7f;   // m, of which he fills a half
    rt::Log::Info("CelebrationCamera Active");
    target = scorer;
    followed = scorer.Place().Position();
    const rt::Vec3 served = ABTest::CameraGoalPos();
    if (ABTest::CelebrationCameraNew() || served == rt::Vec3{}) {
        offset = OffsetFor(scorer);
        vcam->fieldOfView = 2 * std::atan(shownHeight / 2 / Length(offset)) * degrees;
    } else {
        offset = ABTest::CameraGoalRelative() == 1 ? served : served - followed;
        vcam->fieldOfView = ABTest::CameraGoalFOV();
    }
    Frame();
    vcam->priority = 11;
}

void CelebrationCamera::Frame() {
    // His card lies at the lower left.
    constexpr float middleHeight = 0.6f, aside = 0.2f;   // m, of the point in the picture's middle
    const rt::Vec3 ahead = rt::Normalized(rt::Vec3{-offset.x, 0, -offset.z}), right{ahead.z, 0, -ahead.x};
    const rt::Vec3 middle = followed + rt::Vec3{0, middleHeight, 0} - right * aside;
    const rt::Vec3 eye = followed + offset;
    vcam->Place().SetPositionAndRotation(eye, rt::Quat::LookRotation(middle - eye));
}

void CelebrationCamera::LateUpdate() {
    if (!target) return;
    followed = rt::Lerp(followed, target->Place().Position(), rt::Clamp01(rt::Clock::DeltaTime() * 10));
    Frame();
}

void CelebrationCamera::Deactive() {
    rt::Log::Info("CelebrationCamera Deactive");
    vcam->priority = 1;
    target = nullptr;
}

void CelebrationCamera::Rehearse(const rt::Object& scorer) {
    if (!lens || !rt::Gpu::Current()) return;
    rt::Transform& place = lens->Place();
    const rt::Vec3 position = place.Position(), chest = scorer.Place().Position() + rt::Vec3{0, 1.2f, 0};
    const rt::Quat rotation = place.Rotation();
    place.SetPosition(chest + rt::Vec3{0, 0, -3});
    place.LookAt(chest);
    lens->target = std::make_shared<rt::RenderTarget>(320, 320);
    lens->Render();
    lens->target = nullptr;
    place.SetPositionAndRotation(position, rotation);
}
