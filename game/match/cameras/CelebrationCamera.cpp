#include "game/match/cameras/CelebrationCamera.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"

using PZ::ABTest;

namespace {

constexpr float degrees = 57.29578f;
constexpr float away = 8, eyeHeight = 1.5f;   // m, from the scorer to the eye
constexpr float belowMiddle = 0.16f;          // his feet in the picture, as a share of its height

/// Who may run up to him: nobody does to a keeper.
std::vector<rt::Vec3> PlacesOfMates(const rt::Object& scorer) {
    std::vector<rt::Vec3> places;
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    if (match && match->GetPlayer(0, 0) && &match->GetPlayer(0, 0)->Owner() == &scorer) return places;
    for (int slot = 1; match && slot < PZ::RunningMatch::teamPlayerCount; ++slot) {   // 0 is the keeper
        const auto* man = match->GetPlayer(0, slot);
        if (man && man->Owner().IsActive() && &man->Owner() != &scorer)
            places.push_back(man->Place().Position());
    }
    return places;
}

/// His way after the cut, at which he may still be turning round.
struct Run {
    std::vector<rt::Vec3> places;
    rt::Vec3 faced;
};

Run RunOf(const rt::Object& scorer) {
    constexpr int runsOn = 6;   // m, until he is with his mates
    const auto* man = scorer.Get<Common::PlayerBoneHolder>();
    const auto* info = scorer.Get<PZ::PlayerInfo>();
    const PZ::Match* match = PZ::Match::GetMatch();
    const rt::Vec3 now = scorer.Place().Position();
    rt::Vec3 soon = now, ahead = man ? man->Forward() : rt::Vec3{-1, 0, 0};
    if (const EngineFrame frame =
            match && match->remoteMatch ? match->remoteMatch->NewestFrame() : EngineFrame()) {
        const Footage newest = Footage::Read({&frame, 1}, false);
        const auto& men = newest.moments[0].men;
        if (info && static_cast<size_t>(info->PlayerId) < men.size()) {
            soon = Common::Extentions::ToXZVector(men[info->PlayerId].hips);
            ahead = men[info->PlayerId].face;
        }
    }
    const rt::Vec3 faced = rt::Normalized(Common::Extentions::ToXZVector(ahead));
    Run run{{now, (now + soon) / 2}, faced};
    for (int metre = 0; metre <= runsOn; ++metre) run.places.push_back(soon + faced * float(metre));
    return run;
}

/// How many mates stand before him, seen that way, or run up to him on it.
long CountBefore(rt::Vec3 place, rt::Vec3 way, const std::vector<rt::Vec3>& mates) {
    return std::ranges::count_if(mates, [&](rt::Vec3 mate) {
        const float along = Dot(mate - place, way);
        return along > 0 && Length(mate - place - way * along) < std::max(0.9f, 0.7f * along);
    });
}

bool IsInGoal(rt::Vec3 point, float beside) {
    const float x = std::abs(point.x);   // a keeper cheers at ours
    return x > Court::pitchHalfW && x < Court::pitchHalfW + Court::goalDepth + beside &&
           std::abs(point.z) < Court::goalHalfWidth + beside;
}

/// A post or the net would come between. Out of the goal itself one sees well, past its posts.
bool IsThroughGoal(rt::Vec3 place, rt::Vec3 eye) {
    constexpr float room = 0.7f;   // m, beside a post; he may stand close to it
    constexpr int parts = 16;
    const bool standsInIt = IsInGoal(place, 0);
    for (int part = 1; part <= parts; ++part) {
        const float share = float(part) / parts, beside = std::min(room, share * away / 2);
        const rt::Vec3 point = rt::Lerp(place, eye, share);
        if (!standsInIt && IsInGoal(point, beside)) return true;
        if (standsInIt && !IsInGoal(point, -beside))
            return std::abs(point.x) > Court::pitchHalfW || std::abs(point.z) > Court::goalHalfWidth - beside;
    }
    return false;
}

rt::Vec3 WayAt(float yaw) {
    return rt::Quat::Euler(0, yaw, 0) * rt::Vec3{0, 0, 1};
}

}   // namespace

void CelebrationCamera::Describe(rt::Fields<CelebrationCamera>& saved) {
    saved("vcam", &CelebrationCamera::vcam);
    saved("lens", &CelebrationCamera::lens);
}

void CelebrationCamera::Active(rt::Object& scorer) {
    rt::Log::Info("CelebrationCamera Active");
    target = scorer;
    followed = scorer.Place().Position();
    const rt::Vec3 served = ABTest::CameraGoalPos();
    if (ABTest::CelebrationCameraNew() || served == rt::Vec3{}) {
        offset = BestWay() * away + rt::Vec3{0, eyeHeight, 0};
        vcam->fieldOfView = 2 * std::atan(ShownHeight() / 2 / Length(offset)) * degrees;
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
    PZ::Match* match = PZ::Match::GetMatch();
    if (!match) return;
    const rt::Transform& eye = vcam->Place();
    const rt::View view{.position = eye.Position(),
                        .rotation = eye.Rotation(),
                        .fieldOfView = vcam->fieldOfView,
                        .size = lens->PictureSize()};
    const int team = target->Get<PZ::PlayerInfo>()->TeamId;
    for (int number = -PZ::Match::officialCount; const auto* man = match->GetMan(number); ++number) {
        const rt::Vec3 place = man->Place().Position(), reach{0.9f, 2.3f, 0.9f};
        if (&man->Owner() == target.Get() || (!isCut && view.Sees({place - reach, place + reach}))) continue;
        const bool isMate = number >= 0 && man->Get<PZ::PlayerInfo>()->TeamId == team;
        match->picture.SetHidden(
            number, Dot(place - followed, eye.Forward()) <= (isMate ? -mateBefore : otherBehind));
    }
}

/// From him to where one sees his face on all of his run, with large boards behind him and nobody before him.
rt::Vec3 CelebrationCamera::BestWay() const {
    constexpr float besidePitch = 2;   // m
    const Run run = RunOf(*target);
    const std::vector<rt::Vec3> mates = PlacesOfMates(*target);
    rt::Vec3 best = run.faced;
    float most = -1000;
    for (float yaw = 0; yaw < 360; yaw += 10) {
        const rt::Vec3 way = WayAt(yaw);
        const auto isBarred = [&](rt::Vec3 place) {
            const rt::Vec3 eye = place + way * away;
            return Court::OutCourtDistance(eye) > besidePitch || IsThroughGoal(place, eye);
        };
        const float boards =
            away / (away + Court::WayToBoards(followed, -way));   // 1: as large as if they touched him
        const float worth = 12 * std::min(Dot(way, run.faced), 0.9f) + boards -
                            2.5f * float(CountBefore(followed, way, mates)) -
                            2 * float(std::ranges::count_if(run.places, isBarred));
        if (worth > most) most = worth, best = way;
    }
    return best;
}

/// So many metres that his raised hands stay below the score, which is as high as the screen is wide.
float CelebrationCamera::ShownHeight() const {
    constexpr float reach = 2.12f, score = 0.222f;   // m; share of the width
    const rt::View seen = lens->Seen();
    return reach / (0.5f + belowMiddle - score * seen.ScreenWidth() / seen.size.y);
}

void CelebrationCamera::Frame() {
    // His card lies at the lower left.
    constexpr float aside = 0.2f;   // m
    const float middleHeight = belowMiddle * ShownHeight();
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
}
