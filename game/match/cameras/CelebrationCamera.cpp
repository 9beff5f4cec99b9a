#include "game/match/cameras/CelebrationCamera.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"

using PZ::ABTest;

namespace {

constexpr float degrees = 57.29578f;
constexpr float away = 8, eyeHeight = 1.5f;   // m, from the scorer to the eye

constexpr float boardsX = 60.2f, boardsZ = 41.2f;   // m; round the pitch

/// How far the boards are from him, looking that way.
float WayToBoards(rt::Vec3 from, rt::Vec3 way) {
    const float x = way.x == 0 ? 1000 : (std::copysign(boardsX, way.x) - from.x) / way.x;
    const float z = way.z == 0 ? 1000 : (std::copysign(boardsZ, way.z) - from.z) / way.z;
    return std::min(x, z);
}

std::vector<rt::Vec3> PlacesOfMates(const rt::Object& scorer) {
    std::vector<rt::Vec3> places;
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    for (int slot = 1; match && slot < PZ::RunningMatch::teamPlayerCount; ++slot) {   // 0 is the keeper
        const auto* man = match->GetPlayer(0, slot);
        if (man && man->Owner().IsActive() && &man->Owner() != &scorer)
            places.push_back(man->Place().Position());
    }
    return places;
}

/// Where he will look in a moment: at the cut he may still be turning round.
rt::Vec3 WayHeTurns(const rt::Object& scorer) {
    const auto* man = scorer.Get<Common::PlayerBoneHolder>();
    const auto* info = scorer.Get<PZ::PlayerInfo>();
    const PZ::Match* match = PZ::Match::GetMatch();
    rt::Vec3 ahead = man ? man->Forward() : rt::Vec3{-1, 0, 0};
    if (const EngineFrame frame =
            match && match->remoteMatch ? match->remoteMatch->NewestFrame() : EngineFrame()) {
        const Footage soon = Footage::Read({&frame, 1}, false);
        const auto& men = soon.moments[0].men;
        if (info && static_cast<size_t>(info->PlayerId) < men.size()) ahead = men[info->PlayerId].face;
    }
    return rt::Normalized(rt::Vec3{ahead.x, 0, ahead.z});
}

/// How many mates stand before him, seen that way, or run up to him on it.
long CountBefore(rt::Vec3 place, rt::Vec3 way, const std::vector<rt::Vec3>& mates) {
    return std::ranges::count_if(mates, [&](rt::Vec3 mate) {
        const float along = Dot(mate - place, way);
        return along > 0 && Length(mate - place - way * along) < std::max(0.9f, 0.7f * along);
    });
}

bool IsBehindPost(rt::Vec3 place, rt::Vec3 eye) {
    const float share = (Court::pitchHalfW - place.x) / (eye.x - place.x);
    const float z = rt::Lerp(place.z, eye.z, share);
    return share > 0 && share < 1 && std::abs(std::abs(z) - Court::goalHalfWidth) < 0.6f;
}

rt::Vec3 WayAt(float yaw) {
    return rt::Quat::Euler(0, yaw, 0) * rt::Vec3{0, 0, 1};
}

/// A player by his `PlayerId`, an official by a number below 0.
const Common::PlayerBoneHolder* ManOf(const PZ::RunningMatch& match, int number) {
    return number < 0 ? match.GetOfficial(-1 - number) : match.GetPlayerById(number);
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
        offset = BestWay() * away + rt::Vec3{0, eyeHeight, 0};
        vcam->fieldOfView = 2 * std::atan(shownHeight / 2 / Length(offset)) * degrees;
    } else {
        offset = ABTest::CameraGoalRelative() == 1 ? served : served - followed;
        vcam->fieldOfView = ABTest::CameraGoalFOV();
    }
    Frame();
    ClearTheWay(true);
}

/// Nobody comes or goes before the player's eyes: that happens at the cut, and outside the picture.
void CelebrationCamera::ClearTheWay(bool isCut) {
    constexpr float mateBefore = 1, otherBehind = 4;   // m, from the scorer
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    if (!match) return;
    const rt::Transform& eye = vcam->Place();
    const rt::View view{.position = eye.Position(),
                        .rotation = eye.Rotation(),
                        .fieldOfView = vcam->fieldOfView,
                        .size = lens->PictureSize()};
    const int team = target->Get<PZ::PlayerInfo>()->TeamId;
    for (int number = -PZ::RunningMatch::officialCount; const auto* man = ManOf(*match, number); ++number) {
        const rt::Vec3 place = man->Place().Position(), reach{0.9f, 2.3f, 0.9f};
        if (&man->Owner() == target.Get() || (!isCut && view.Sees({place - reach, place + reach}))) continue;
        const bool isMate = number >= 0 && man->Get<PZ::PlayerInfo>()->TeamId == team;
        const bool isShown = Dot(place - followed, eye.Forward()) > (isMate ? -mateBefore : otherBehind);
        if (isShown && sentAway.erase(number) > 0) man->Owner().SetActive(true);
        if (isShown || !man->Owner().IsActive()) continue;
        man->Owner().SetActive(false);
        sentAway.insert(number);
    }
}

/// From him to where one sees his face, with large boards behind him and nobody before him.
rt::Vec3 CelebrationCamera::BestWay() const {
    const rt::Vec3 faced = WayHeTurns(*target);
    const std::vector<rt::Vec3> mates = PlacesOfMates(*target);
    rt::Vec3 best = faced;
    float most = -1000;
    for (float yaw = 0; yaw < 360; yaw += 10) {
        const rt::Vec3 way = WayAt(yaw), eye = followed + way * away;
        const bool isInside =
            std::abs(eye.x) < Court::pitchHalfW - 1 && std::abs(eye.z) < Court::pitchHalfH + 2;
        const float boards =
            away / (away + WayToBoards(followed, -way));   // 1: as large as if they touched him
        const float worth = 5 * std::min(Dot(way, faced), 0.9f) + boards - (isInside ? 0 : 10) -
                            2.5f * float(CountBefore(followed, way, mates) + IsBehindPost(followed, eye));
        if (worth > most) most = worth, best = way;
    }
    return best;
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
    const float seconds = rt::Clock::DeltaTime();
    followed = rt::Lerp(followed, target->Place().Position(), rt::Clamp01(seconds * 10));
    Frame();
    ClearTheWay(false);
}

void CelebrationCamera::Deactive() {
    rt::Log::Info("CelebrationCamera Deactive");
    target = nullptr;
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    for (const int number : std::exchange(sentAway, {}))   // the next level may have fewer men
        if (const auto* man = match ? ManOf(*match, number) : nullptr) man->Owner().SetActive(true);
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
