#include "game/match/replay/ReplayCameraGroup.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/AppState.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/Extentions.h"
#include "game/level/RunningMatch.h"
#include "game/level/SceneSetting.h"
#include "game/match/controller/GameView.h"
#include "game/match/replay/ReplayManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/ui/Panels.h"

namespace {

constexpr float boxLine = 38.5f, boxHalfWidth = 20.15f;

bool NameHas(const rt::Camera& camera, const char* part) {
    return camera.Name().find(part) != std::string::npos;
}

/// What the controller has noted for a level; an empty entry where it has not.
PZ::GameView::Entry EntryOf(int level) {
    const auto& entries = PZ::GameView::Entries();
    return static_cast<size_t>(level) < entries.size() ? entries[level] : PZ::GameView::Entry{};
}

}   // namespace

void ReplayCameraGroup::Describe(rt::Fields<ReplayCameraGroup>& saved) {
    saved("cameras", &ReplayCameraGroup::cameras);
    saved("saveCameras", &ReplayCameraGroup::saveCameras);
}

void ReplayCameraGroup::Start() {
    for (const ReplayCameraType* typed : Owner().AllBelow<ReplayCameraType>(true))
        camerasNew.emplace_back(typed->Get<rt::Camera>());
    StopRelayCamera();
    newMode = PZ::ABTest::NewReplayMode();
    rt::Random::Shared().Shuffle(std::span<int>(cameraSequence));
    rt::Panels::Drawing().Add(this, &ReplayCameraGroup::DrawNumber);
}

void ReplayCameraGroup::Destroyed() {
    rt::Panels::Drawing().Remove(this, &ReplayCameraGroup::DrawNumber);
}

void ReplayCameraGroup::DrawNumber() {
    if (!selectCamera || !PZ::AppState::Instance().ShowDebugInfo) return;
    rt::Rect place{0, 10, 320, 160};
    rt::Panels::Window("Replay camera", place,
                       [this] { rt::Panels::Text(rt::Format("{0}", currentRandomIndex + 1)); });
}

std::string ReplayCameraGroup::StartReplayCamera(bool keepCamera, bool newClip) {
    const ReplayManager& replays = ReplayManager::Instance();
    const int level = (newClip && !keepCamera) || replays.CurrentReplayClip() < 0
                          ? replays.NextReplayClip()
                          : replays.CurrentReplayClip();
    const PZ::GameView::Entry played = EntryOf(level);
    Goal goal{played.LastInputPos, played.GoalPos, played.ReplayGoalType};
    if (const PZ::RunningMatch* match = PZ::RunningMatch::Current())
        if (const PZ::PlayerInfo* scorer =
                match->GetPlayerInfoByDatabaseId(played.ScoredPlayerId, played.ScoredTeamId))
            goal.scorer = &scorer->Owner();
    return StartReplayCamera(goal, keepCamera);
}

std::string ReplayCameraGroup::StartReplayCamera(const Goal& goal, bool keepCamera) {
    const bool isSave = goal.lastInput.x <= -boxLine;
    if (isSave != save) StopRelayCamera();
    save = isSave;
    const bool isTyped = newMode && !save;
    const Cameras& set = save ? saveCameras : isTyped ? camerasNew : cameras;
    const std::vector<int> candidates = isTyped ? CamerasOfNextType(goal) : FarCameras(set, goal.lastInput);
    if (currentRandomIndex == -1 || !keepCamera)
        currentRandomIndex = Common::Extentions::RandomGet(candidates);

    selectCamera = BallWatch::ShowOnly(set, currentRandomIndex);
    watch.Forget();
    UpdateCamera();
    return selectCamera ? selectCamera->Name() : "";
}

std::vector<int> ReplayCameraGroup::FarCameras(const Cameras& set, rt::Vec3 kick) const {
    const bool isCloseToGoal = kick.x >= boxLine && std::abs(kick.z) <= boxHalfWidth;
    const bool hasNoFarCorners = SceneSetting::currentStadiumName() == "stadium_training";
    std::vector<int> far;
    for (int place = 0; place < std::ssize(set); ++place) {
        const std::string& name = set[place]->Name();
        if (isCloseToGoal && (name == "Goal_Left" || name == "Goal_Right")) continue;
        if (hasNoFarCorners && (name == "Corner_3" || name == "Corner_4")) continue;
        if (place != currentRandomIndex && BallWatch::Distance(*set[place], kick) > 20) far.push_back(place);
    }
    return far;
}

std::vector<int> ReplayCameraGroup::CamerasOfNextType(const Goal& goal) {
    currentSequenceIndex = (currentSequenceIndex + 1) % int(cameraSequence.size());
    const int type = cameraSequence[currentSequenceIndex];
    if (goal.type > 0 && goal.scorer) PlaceCloseCamera(goal);

    std::vector<int>& offered = shownTypeCamera[type];
    std::vector<int> suitable;
    for (int place = 0; place < std::ssize(camerasNew); ++place)
        if (camerasNew[place]->Get<ReplayCameraType>()->Type == type && Suits(*camerasNew[place], goal))
            suitable.push_back(place);
    std::vector<int> fresh = suitable;
    std::erase_if(fresh, [&](int place) { return std::ranges::count(offered, place) > 0; });
    if (fresh.empty()) {
        offered.clear();
        fresh = suitable;
    }
    offered.insert(offered.end(), fresh.begin(), fresh.end());
    return fresh;
}

rt::Vec3 ReplayCameraGroup::PlaceOf(std::string_view name) const {
    const rt::Object* camera = Owner().FindBelow(name);
    return camera ? camera->Place().Position() : rt::Vec3{};
}

bool ReplayCameraGroup::Suits(const rt::Camera& camera, const Goal& goal) const {
    const std::string& name = camera.Name();
    const rt::Vec3 kick = goal.lastInput;
    const bool mayBeNear =
        NameHas(camera, "Goal_Inside_") || NameHas(camera, "Corner_") || name == "Goal_Close";
    if (!mayBeNear && BallWatch::Distance(camera, kick) <= 10) return false;

    if (NameHas(camera, "(Constant)")) return true;
    if (name == "Center_Low" || name == "Camera_1" || name == "Camera_3") return kick.x < 20;
    if (name == "Camera_2" || name == "Camera_4") return kick.x >= 20;
    if (name == "Goal_Close") return goal.type >= 1;

    const auto isFirstNearer = [&](const char* first, const char* second, rt::Vec3 point) {
        return rt::Length(PlaceOf(first) - point) < rt::Length(PlaceOf(second) - point);
    };
    const auto isNearer = [&](const char* first, const char* second, rt::Vec3 point) {
        return name == (isFirstNearer(first, second, point) ? first : second);
    };
    const auto isFarther = [&](const char* first, const char* second, rt::Vec3 point) {
        return name == (isFirstNearer(first, second, point) ? second : first);
    };
    return isFarther("Sideline_Middle_1", "Sideline_Middle_2", kick) ||
           isNearer("Corner_1", "Corner_2", kick) ||
           isFarther("Goal_Left", "Goal_Right", goal.scorer ? goal.scorer->Place().Position() : rt::Vec3{}) ||
           isNearer("Goal_Inside_Left", "Goal_Inside_Right", goal.ball);
}

void ReplayCameraGroup::PlaceCloseCamera(const Goal& goal) {
    constexpr rt::Vec2 behindKick[] = {{-3, 3}, {-3, -3}, {-1, -3}, {-1, 3}};
    constexpr rt::Vec2 besideHeader[] = {{-1, 3}, {-1, -3}, {-3, -3}, {-3, 3}};
    rt::Object* camera = Owner().FindBelow("Goal_Close");
    const auto* bones = goal.scorer->Get<Common::PlayerBoneHolder>();
    if (!camera || !bones) return;

    const rt::Vec3 scorer = goal.scorer->Place().Position();
    const auto pointAt = [&](rt::Vec2 offset) {
        return rt::Vec3{scorer.x + offset.x, 1, scorer.z + offset.y};
    };
    const auto& offsets = goal.type == 1 ? behindKick : besideHeader;
    const auto clear = std::ranges::find_if(offsets, [&](rt::Vec2 offset) {
        const auto hides = [&](Common::BoneName bone) {
            return Common::Util::HasOcclusion(pointAt(offset), bones->Bone(bone).Place().Position(),
                                              *goal.scorer);
        };
        return !hides(Common::BoneName::neck) && !hides(Common::BoneName::body);
    });
    camera->Place().SetPosition(pointAt(clear != std::end(offsets) ? *clear : offsets[0]));
}

/// However far the ball is, the men around it stay large enough to be told apart.
void ReplayCameraGroup::Zoom() {
    constexpr float pictureHeight = 15;   // m, at the ball
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    if (!match) return;
    const float widest = widestLens.try_emplace(selectCamera.Get(), selectCamera->fieldOfView).first->second;
    const float distance = rt::Length(match->GetBallPos() - selectCamera->Place().Position());
    selectCamera->fieldOfView =
        std::min(widest, std::atan2(pictureHeight / 2, distance) * 360 / std::numbers::pi_v<float>);
}

rt::Vec3 ReplayCameraGroup::Target() const {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Vec3 ball = match ? match->GetBallPos() : rt::Vec3{};
    if (selectCamera->Name() == "Goal_Close") return ball - rt::Vec3{0, 1, 0};
    return NameHas(*selectCamera, "Goal_Inside_") ? ball : BallWatch::TargetBelow(*selectCamera, ball);
}

void ReplayCameraGroup::UpdateCamera() {
    if (!selectCamera) return;
    Zoom();
    watch.Turn(*selectCamera, Target(), {55, 0, 0});
    if (selectCamera->Name() == "Goal_Close" || NameHas(*selectCamera, "Goal_Inside_")) return;
    // The result window's score covers the top quarter, where the ball would be.
    auto& place = selectCamera->Place();
    place.SetRotation(place.Rotation() * rt::Quat::Euler(-0.16f * selectCamera->fieldOfView, 0, 0));
}

void ReplayCameraGroup::StopRelayCamera() {
    for (const Cameras* set : {&cameras, &saveCameras, &camerasNew}) BallWatch::ShowOnly(*set, -1);
    selectCamera = nullptr;
    currentRandomIndex = -1;
    watch.Forget();
}
