/*
 * Replaces the players by ghosts while a rewind runs. Start builds a path for each man from the
 * frames, makes his ghost and hides him, noting what it has switched off. Update drives the
 * ghosts, and in the close-up form the camera as well, by the share of the needed time that has
 * passed. Clear undoes it and is also the first step of Start, so a rewind that begins during
 * another finds the real players visible again.
 */
#include "game/match/replay/RetryEffectManager.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/engine/FrameBall.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/ReplayPlayerEffect.h"
#include "game/match/replay/RetryCameraModule.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"

namespace {

constexpr int coarsestBody = 2;

rt::Vec3 PointOf(const flatbuffers::Vector<float>& numbers, int place) {
    // Positions lie flat in the list, three numbers to a player.
    return Common::Extentions::ToSceneVector(
        {numbers[3 * place], numbers[3 * place + 1], numbers[3 * place + 2]});
}

/// Of the frame that has the fewest.
int PlayersInAll(std::span<const EngineFrame> frames) {
    // Needs at least one frame, which Start checks. A frame without positions makes the result 0,
    // and then there is no effect.
    uint32_t numbers = UINT32_MAX;
    for (const EngineFrame& frame : frames)
        numbers = std::min(numbers, frame->PlayerPos() ? frame->PlayerPos()->size() : 0);
    return static_cast<int>(numbers / 3);
}

}   // namespace

RetryEffectManager::RetryEffectManager(bool isCloseUp) : isCloseUp(isCloseUp) {}
// Defined here because the unique_ptr needs the complete RetryCameraModule to delete it.
RetryEffectManager::~RetryEffectManager() = default;

void RetryEffectManager::Start(std::span<const EngineFrame> frames, PZ::Match& match) {
    Clear();
    const int players = frames.empty() ? 0 : PlayersInAll(frames);
    if (players == 0) return;
    _retryEffectRoot = rt::Object::Create("RetryEffectRoot", match.Owner());

    int player = 0, team = 0;
    for (const int count : *frames.front()->Playercount()) {
        // `player` counts on through the teams, as the positions do, and also moves on past a slot
        // for which the match has no man.
        for (int slot = 0; slot < count && player < players; ++slot, ++player) {
            std::vector<rt::Vec3> path;
            for (const EngineFrame& frame : frames) path.push_back(PointOf(*frame->PlayerPos(), player));
            if (const Common::PlayerBoneHolder* man = match.GetPlayer(team, slot))
                AddGhost(man->Owner(), std::move(path));
        }
        ++team;
    }
    // Counts 100 frames to a second, so 250 frames take 2.5.
    _retryNeedTime = float(frames.size()) / 100;
    _retryNowTime = 0;
    rt::Log::Info("message count:{0} retry need time:{1}", frames.size(), _retryNeedTime);
    if (isCloseUp) StartCloseUp(frames, match);
}

void RetryEffectManager::AddGhost(rt::Object& player, std::vector<rt::Vec3> path) {
    const auto switchOff = [&](rt::Component& component) {
        // Notes just what was enabled, so that Clear does not switch on something that was off
        // before.
        if (component.IsEnabled()) switchedOff.emplace_back(component);
        component.SetEnabled(false);
    };
    if (auto* detail = player.Get<PlayerLODController>()) {
        // Off before the level is set, and before the mesh is read, so that the level stays as set
        // here.
        switchOff(*detail);
        detail->SetCurrentLevel(coarsestBody);
    }
    rt::Object& object = rt::Object::Create("Ghost", *_retryEffectRoot);
    object.SetLayer(Common::Layers::Number(Common::Layers::GamePlayer));
    auto& ghost = object.Add<ReplayPlayerEffect>();
    // Must come before his renderers are switched off below, because SetupFromMesh leaves out
    // disabled ones.
    ghost.SetupFromMesh(
        player, isCloseUp ? ReplayPlayerEffect::Timing{0.6f, 0.1f} : ReplayPlayerEffect::Timing{0.1f, 1});
    ghost.SetPath(std::move(path));
    _retryEffects.emplace_back(ghost);
    for (rt::Renderer* renderer : player.AllBelow<rt::Renderer>()) switchOff(*renderer);
}

void RetryEffectManager::StartCloseUp(std::span<const EngineFrame> frames, PZ::Match& match) {
    PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    if (!camera) return;
    const rt::Vec3 ball = BallIn(frames.back());
    const auto away = [&](int player) {
        return rt::Length(PointOf(*frames.back()->PlayerPos(), player) - ball);
    };
    // The man nearest to the ball in the frame that play goes back to. The flight is then given
    // the place where he stands in the newest frame.
    int nearest = 0;
    for (int player = 1, count = PlayersInAll(frames); player < count; ++player)
        if (away(player) < away(nearest)) nearest = player;

    camera->HijackCamera(true, false);
    _retryCameraModule = std::make_unique<RetryCameraModule>(RetryCameraModule::Flight{
        camera->ControlCamera->Seen(), ball, PointOf(*frames.front()->PlayerPos(), nearest),
        camera->Framed().value_or(PZ::Framing{}).yaw, camera->GetCameraDefaultHeight()});
    // Replaces the time that Start has set. The logarithm to base 3 lets long ways grow slowly: 9
    // takes 2 seconds and 27 takes 3. The lower bound also catches a length of 0.
    _retryNeedTime =
        std::max(std::log(_retryCameraModule->GetCameraTargetMoveDistance()) / std::log(3.f), 0.1f);
    // A negative time makes the first Update show the very beginning, however long its frame took.
    _retryNowTime = -1;
    match.SetBallPos(ball);
}

void RetryEffectManager::Update(float deltaTime) {
    if (!_retryEffectRoot) return;
    _retryNowTime = _retryNowTime < 0 ? 0 : _retryNowTime + deltaTime;
    const float percent = rt::Clamp01(_retryNowTime / _retryNeedTime);
    for (const rt::Ref<ReplayPlayerEffect>& ghost : _retryEffects) ghost->Transition(percent);

    const PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    // Without the close-up the work ends here, so the effect does not clear itself away; IsRunning
    // tells when its time is over.
    if (!_retryCameraModule || !camera) return;
    const auto [lookAt, position] = _retryCameraModule->Sample(percent);
    // Both the camera and the match's virtual camera get the same pose.
    for (rt::Object* eye : {&camera->ControlCamera->Owner(), &PZ::Match::GetMatch()->mainVCam->Owner()}) {
        eye->Place().SetPosition(position);
        eye->Place().LookAt(lookAt);
    }
    // Clear destroys the module, so it comes after the last use.
    if (percent == 1) Clear();
}

void RetryEffectManager::Clear() {
    if (_retryEffectRoot) _retryEffectRoot->DestroyNow();
    _retryEffects.clear();
    // The list is emptied before the loop. A component may have gone in the meantime, hence the
    // test.
    for (const rt::Ref<rt::Component>& component : std::exchange(switchedOff, {}))
        if (component) component->SetEnabled(true);
    // Hands the camera back if the close-up had it, so this must run before the module is reset.
    if (PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance(); camera && _retryCameraModule)
        camera->HijackCamera(false, true);
    _retryCameraModule.reset();
}
