#include "game/match/cameras/CelebrationCamera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/gamedata/match/MatchKind.h"
#include "game/level/RunningMatch.h"
#include "game/match/cameras/CameraTargetAdaptor.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/FastDepthOfField.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"

using PZ::ABTest;

void CelebrationCamera::Describe(rt::Fields<CelebrationCamera>& saved) {
    saved("vcam", &CelebrationCamera::vcam);
    saved("depthOfField", &CelebrationCamera::depthOfField);
    saved("_LookatAdaptor", &CelebrationCamera::_LookatAdaptor);
    saved("flashcardDeadZoneHeight", &CelebrationCamera::flashcardDeadZoneHeight);
    saved("cameraNewPoses", &CelebrationCamera::cameraNewPoses);
}

void CelebrationCamera::Created() {
    defaultDeadZoneHeight = vcam->deadZone.y;
}

void CelebrationCamera::Active(int type, rt::Object* lookAtTarget, rt::Vec3 curlookAtPos, int cameraType) {
    rt::Log::Info("CelebrationCamera Active");
    constexpr int excited = 1;
    target = lookAtTarget;
    relativePosition = {};
    vcam->follow = nullptr;
    vcam->lookAt = nullptr;
    if (type == excited && target) {
        PlaceForScorer(cameraType);
    } else {
        vcam->Place().SetPositionAndRotation({18, 10, -4}, rt::Quat::Euler(14.33f, 83.4f, 0));
        vcam->fieldOfView = 62;
    }
    if (target) LookAtScorer(curlookAtPos);
    vcam->priority = 11;
    if (depthOfField) depthOfField->SetEnabled(lookAtTarget != nullptr);
    FocusOnScorer();
    if (ABTest::GoalFlashcardMode() == 1) vcam->deadZone.y = flashcardDeadZoneHeight;
}

void CelebrationCamera::PlaceForScorer(int cameraType) {
    const rt::Vec3 scorer = target->Place().Position();
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    rt::Vec3 place{0, 20, match && match->PlayCamera() ? match->PlayCamera()->Place().Position().z : 0};
    if (const rt::Vec3 served = PZ::ABTest::CameraGoalPos(); served != rt::Vec3{})
        place = ABTest::CameraGoalRelative() == 1 ? scorer + served : served;
    vcam->fieldOfView = ABTest::CameraGoalFOV();
    if (ABTest::CelebrationCameraNew() && PZ::GameData::IsFormalMatch(PZ::CurrentMode().MatchSceneId)) {
        relativePosition = cameraNewPoses[static_cast<size_t>(cameraType) % cameraNewPoses.size()];
        if (scorer.x < 0)
            relativePosition.x = -relativePosition.x;   // our keeper: from the pitch, not the net
        place = scorer + relativePosition;
        vcam->fieldOfView = 50;
    }
    vcam->Place().SetPosition(place);
}

void CelebrationCamera::LookAtScorer(rt::Vec3 curlookAtPos) {
    constexpr float shownHeight = 10;   // m; else a far camera shows a lawn with small men on it
    const float distance = Length(target->Place().Position() - vcam->Place().Position());
    const float wanted = 2 * std::atan(shownHeight / 2 / distance) * 180 / std::numbers::pi_v<float>;
    vcam->fieldOfView = std::min(vcam->fieldOfView, wanted);

    _LookatAdaptor->GetOrAdd<CameraTargetAdaptor>().SetupTarget(*vcam, *target);
    _LookatAdaptor->Place().SetPosition(curlookAtPos);
    _LookatAdaptor->SetActive(true);
    vcam->UpdateNow();
}

/// Measured from the real camera, which may still be on its way here.
void CelebrationCamera::FocusOnScorer() {
    if (depthOfField && depthOfField->IsEnabled() && target)
        depthOfField->focusDistance = Length(target->Place().Position() - depthOfField->Place().Position());
}

void CelebrationCamera::LateUpdate() {
    FocusOnScorer();
    if (relativePosition == rt::Vec3{} || !target) return;
    const rt::Vec3 wanted = target->Place().Position() + relativePosition;
    vcam->Place().SetPosition({wanted.x, vcam->Place().Position().y, wanted.z});
}

void CelebrationCamera::Deactive() {
    rt::Log::Info("CelebrationCamera Deactive");
    vcam->priority = 1;
    if (depthOfField) depthOfField->SetEnabled(false);
    _LookatAdaptor->SetActive(false);
    relativePosition = {};
    vcam->deadZone.y = defaultDeadZoneHeight;
}

void CelebrationCamera::Rehearse(const rt::Object& scorer) {
    auto* camera = depthOfField ? depthOfField->Get<rt::Camera>() : nullptr;
    if (!camera || !rt::Gpu::Current()) return;
    rt::Transform& place = camera->Place();
    const rt::Vec3 position = place.Position(), chest = scorer.Place().Position() + rt::Vec3{0, 1.2f, 0};
    const rt::Quat rotation = place.Rotation();
    place.SetPosition(chest + rt::Vec3{0, 0, -3});
    place.LookAt(chest);
    camera->target = std::make_shared<rt::RenderTarget>(320, 320);
    depthOfField->SetEnabled(true);
    camera->Render();
    depthOfField->SetEnabled(false);
    camera->target = nullptr;
    place.SetPositionAndRotation(position, rotation);
}
