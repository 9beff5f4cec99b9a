// The choice.

#include "game/avatar/selection/SelectRole.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/selection/UI_SelectRole.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Fields.h"

void SelectRole::Describe(rt::Fields<SelectRole>& saved) {
    saved("PlayerObjs", &SelectRole::PlayerObjs);
    saved("timelineTeam1", &SelectRole::timelineTeam1);
    saved("focusCamera", &SelectRole::focusCamera);
    saved("groupAllCamera", &SelectRole::groupAllCamera);
    saved("startCamera", &SelectRole::startCamera);
    saved("camera", &SelectRole::camera);
    saved("blender", &SelectRole::blender);
    saved("selectRoleSimple1", &SelectRole::selectRole);
    saved("halfWidth", &SelectRole::halfWidth);
}

void SelectRole::OfferChoice(bool offered) {
    // The flag, the hint and the button for switching change together, so that the screen does not
    // offer what a touch would not do.
    userCanSelect = offered;
    offered ? selectRole->ShowTipText() : selectRole->HideTipText();
    selectRole->ActiveSwitchPlayerBtn(offered);
}

/// Whoever is seen there; a finger may also land close beside him.
SelectedPlayer* SelectRole::CandidateAt(rt::Vec2 pixel) {
    constexpr float finger = 0.25f;   // m
    const rt::Ray ray = camera->PixelRay(pixel);
    const auto judge = [&](const SelectedPlayer& player) {
        // Pairs compare by their first number, then by the second: among candidates equally close
        // to the ray, the one nearest to the camera is chosen. `min_element` is followed without a
        // check, so `players` must not be empty.
        return std::pair(player.DistanceTo(ray), Length(player.model->Place().Position() - ray.origin));
    };
    SelectedPlayer& nearest = *std::ranges::min_element(players, {}, judge);
    return nearest.DistanceTo(ray) < finger ? &nearest : nullptr;
}

void SelectRole::OnPointDown(const rt::PointerEvent& event) {
    // With someone chosen, a touch means going back, but only once the camera rests and the panel
    // is up. Until then it falls through to `CanSelect`.
    if (currentSelectPlayer && !blender->IsBlending() && selectRole->Owner().IsActive())
        return selectRole->Back();
    if (!CanSelect()) return;
    // Becomes null when the touch misses everybody, which leaves nobody chosen.
    currentSelectPlayer = CandidateAt(event.position);
    if (!currentSelectPlayer) return;
    SoundEffect::Instance().Play(SoundID::tap);
    currentSelectPlayer->PlayAnimation(SelectedPlayer::AnimationId::pose1_to_pose2);
    StartCoroutine(ZoomIn());
    rt::Log::Info("zoom in player id:{0}", currentSelectPlayer->Id);
    EventLog::LogEvent("select_role", "role", currentSelectPlayer->Id);
}

rt::Routine SelectRole::UntilCameraRests() {
    // Asking in the same frame would find no blend yet, and the wait would end at once.
    co_await rt::NextFrame();   // the blend begins at the end of this one
    co_await rt::Until([this] { return !blender->IsBlending(); });
}

rt::Routine SelectRole::ZoomIn() {
    // Closed before the first wait, so that no other candidate can be picked while the camera
    // moves; `ZoomOut` opens it again as its last step.
    OfferChoice(false);
    // The camera keeps its place beside this point, and so has his head above the list.
    const rt::Vec3 feet = currentSelectPlayer->model->Place().Position();
    focusCamera->follow->Place().SetPosition(
        {feet.x, currentSelectPlayer->headNode->Place().Position().y, feet.z});
    // The new camera goes on before the old one goes off, here and in `ZoomOut`, so one of the two
    // is active throughout.
    focusCamera->Owner().SetActive(true);
    groupAllCamera->Owner().SetActive(false);
    // A wide window would show who stands beside him.
    if (rt::Screen::Current().Beside() > 0) {
        co_await Fade(false, currentSelectPlayer);
        // The others are switched off only after their fade has ended, or they would vanish at a
        // stroke.
        for (SelectedPlayer& player : players) player.model->SetActive(&player == currentSelectPlayer);
    }
    co_await UntilCameraRests();
    selectRole->ShowSelectFlagPanel();
}

void SelectRole::SelectRole_OnBackEvent() {
    if (!currentSelectPlayer) return;
    SoundEffect::Instance().Play(SoundID::cancel);
    currentSelectPlayer->PlayAnimation(SelectedPlayer::AnimationId::pose2_to_pose1);
    // Forgets the choice at once but passes the pointer on, so a second call during the way back
    // does nothing while `ZoomOut` still knows who must not fade.
    StartCoroutine(ZoomOut(std::exchange(currentSelectPlayer, nullptr)));
}

rt::Routine SelectRole::ZoomOut(const SelectedPlayer* from) {
    groupAllCamera->Owner().SetActive(true);
    focusCamera->Owner().SetActive(false);
    // Looks at the models before they are switched on below. It does not ask the window again,
    // whose width may have changed since `ZoomIn`.
    const bool wasAlone =
        std::ranges::any_of(players, [](const SelectedPlayer& player) { return !player.model->IsActive(); });
    for (SelectedPlayer& player : players) player.model->SetActive(true);
    if (wasAlone) co_await Fade(true, from);
    co_await UntilCameraRests();
    OfferChoice(true);
}

void SelectRole::SelectRole_OnSelectNextGroupAvatar(const std::function<void()>& callback) {
    // The callback runs on this path too, so a caller that waits for it is not left hanging when
    // the switch is refused.
    if (!CanSelect()) return callback();
    StartCoroutine(SwitchGroup(callback));
}

// Takes the callback by value, because the routine lives on after the caller's reference may have
// ended.
rt::Routine SelectRole::SwitchGroup(std::function<void()> callback) {
    co_await Fade(false);
    // The looks change between the two fades, while nobody is visible.
    ApplyAllPlayerApp();
    co_await Fade(true);
    callback();
}

rt::Routine SelectRole::Fade(bool reverse, const SelectedPlayer* stays) {
    constexpr float HalfSwitchTime = 0.6f;
    // `_switchEffects` is shared and emptied at the end of each fade, so fades have to run one
    // after another. `reverse` brings the models back instead of taking them away.
    for (const SelectedPlayer& player : players)
        if (&player != stays) _switchEffects.emplace_back().Start(*player.model, reverse);
    for (float passed = 0; passed < HalfSwitchTime; passed += rt::Clock::DeltaTime()) {
        // The share starts at 0 and stays below 1, as the loop ends when the time is up; `End`
        // finishes the effect. A change of group takes two such halves, 1.2 s.
        for (VertexFadeEffect& effect : _switchEffects) effect.UpdateTransition(passed / HalfSwitchTime);
        co_await rt::NextFrame();
    }
    for (VertexFadeEffect& effect : _switchEffects) effect.End();
    _switchEffects.clear();
}

void SelectRole::SelectRole_OnConfirmEvent(const std::string& nation) {
    if (!currentSelectPlayer) return;
    SyncIntData::SetInt(Srv::select_role, 1);
    // `!planB` stands for `instance`: without the plan, the choice is for the hero of the champion
    // road, here and in the calls below.
    Candidates::Adopt(currentSelectPlayer->AvatarData, !planB);
    EventLog::LogEvent("hero_face", "face",
                       rt::Split(AvatarManager::Instance().GetMyFace(!planB).Name, '/').back());
    selectRole->DisableFlagPanel();
    blender->blendTime = 0;
    if (planB) {
        PlayerSetting::SetNationality(nation);
        // Ids count from 1 and the colours from 0, so candidate 3 wears `playerVestColor[2]`.
        LevelTimeLineConfig::SetTeamVestPlan(playerVestColor[currentSelectPlayer->Id - 1]);
        SoundEffect::Instance().StopBgMusic();
    } else {
        PlayerSetting::SetInstanceNationality(nation);
    }
    // Has to follow `Adopt`, which is where those boots are saved as his.
    TourChestManager::Instance().Init();   // no chest offers the boots that he came with
    // His nation decides who plays in the next match.
    if (planB && PZ::GameDataEffective::SetupForSeason(GameProgress::Progress()))
        SceneHelper::StartMatch();
    else
        SceneHelper::SwitchToMainMenu();
}
