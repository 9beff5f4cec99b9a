/*
 * Owns the objects of a match and drives it from start to end. Created builds nets, men and ball;
 * StartRemote makes the driver, and Restart has it prepare a level, waits for the engine and
 * announces the start. Update then passes clamped time steps to the driver while the match runs.
 * Stop takes the driver out of `remoteMatch`, so code that may run afterwards checks that pointer
 * first.
 */
#include "game/match/scene/Match.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/effects/Ball.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/core/Clock.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Template.h"

using Common::VurireMatchAI;

namespace PZ {

namespace {
constexpr double longestStep = 0.08;   // s; after a stall play goes on where it was
constexpr rt::Vec3 goalNetPosition[] = {{55.06f, 0, 0}, {-55.06f, 0, 0}};
constexpr rt::Vec3 goalNetRotation[] = {{0, 90, 0}, {0, -90, 0}};
}   // namespace

Match::Match() : matchConfig(std::make_shared<EngineMessages::MatchConfig>()) {}
// Defined here because deleting the driver through its unique_ptr needs the complete RemoteMatch.
Match::~Match() = default;

void Match::Describe(rt::Fields<Match>& saved) {
    saved.Order(rt::UpdateOrder::Match);
    saved("gameView", &Match::gameView);
    saved("tools", &Match::tools);
    saved("ballDestInput", &Match::ballDestInput);
    saved("mainVCam", &Match::mainVCam);
    saved("failVCam", &Match::failVCam);
    saved("celebrationCamera", &Match::celebrationCamera);
    saved("replayCameraGroup", &Match::replayCameraGroup);
    saved("cineCameraGroup", &Match::cineCameraGroup);
    saved("_goalnet", &Match::_goalnet);
    saved("_playerinfo", &Match::_playerinfo);
    saved("_skinOrign", &Match::_skinOrign);
    saved("_skinTemplate", &Match::_skinTemplate);
    saved("_ballMark", &Match::_ballMark);
    saved("_AiFPS", &Match::_AiFPS);
}

// ---- The objects that last as long as the scene ----

void Match::Created() {
    current = this;
    CreateMatch();
}

void Match::CreateMatch() {
    hair = Owner().GetOrAdd<MatchHair>();
    hair->Open();
    for (int goal = 0; goal < 2; ++goal) {
        rt::Object& net = _goalnet->Copy(Owner());
        net.Place().SetPosition(goalNetPosition[goal]);
        net.Place().SetLocalEuler(goalNetRotation[goal]);
        _goalNets.emplace_back(net.Get<GoalNet>());
    }
    for (int team = 0; team < teamCount; ++team)
        for (int slot = 0; slot < teamPlayerCount; ++slot)
            _players[team][slot] = CreateMan(rt::Format(team == 0 ? "home {0}" : "away {0}", slot));
    // Substitutes are numbered on from the team's slots: if a team had 11, the first would be
    // "home 11".
    for (int index = 0; index < teamSubstituteCount; ++index)
        _substitutes[index] = CreateMan(rt::Format("home {0}", teamPlayerCount + index));
    for (int index = 0; index < officialCount; ++index)
        _officials[index] = CreateMan(index == 0 ? "referee" : "linesman");
    CreateBall();
}

Common::PlayerBoneHolder* Match::CreateMan(const std::string& name) {
    // A man is two objects: the container with his name and, below it, the skin. The returned
    // holder sits on the skin, so DestroyMatch has to go up to the parent to remove the whole man.
    rt::Object& container = _playerinfo->Copy(Owner());
    container.SetName(name);
    rt::Object& skin = _skinOrign->Copy(container);
    skin.SetName("playerSkin");   // a touch knows a man by it
    skin.GetOrAdd<PlayerLODMatch>();
    for (const auto& part : PlayerAppearanceTool::GetPlayerRenders(skin).AllRenders)
        part->Owner().SetLayer(Common::Layers::Number(Common::Layers::HighPolyPlayer));
    return skin.Get<Common::PlayerBoneHolder>();
}

/// The competition's ball or the player's own, with the trail that he wears.
void Match::CreateBall() {
    const auto item = [](const std::string& name) {
        return Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/" + name);
    };
    const AvatarManager& worn = AvatarManager::Instance();
    const bool isOnRoad = CurrentMode().InInstance;
    // The trail belongs to the experiment without ball avatars; when both are on, the worn ball
    // wins.
    const bool wearsTrail = !ABTest::BallAvatar() && ABTest::BallTrailAvatar() >= 1;
    // The first that applies counts: competition ball, then the ball made for trails, then the
    // player's own.
    const auto model = ABTest::CompetitionBall() ? HeroAvatarConfig::GetCompetitionBall()
                       : wearsTrail              ? item("ball_trail")
                                    : item(rt::Format("ball{0}", worn.GetMyBallInfo(isOnRoad).Id));
    // What follows cannot do without a ball, so this fails here and not at the first use.
    if (!model) throw rt::Error("there is no ball");
    _ball = model->Copy(Owner());
    _ballRigidbody = _ball->Get<rt::RigidBody>();

    Ball* look = BallLook();
    // A model without a Ball component is still played with, just without a trail.
    if (!look) return;
    const BallTrailInfo& wornTrail = worn.GetMyBallTrailInfo(isOnRoad);
    if (const auto trail = wearsTrail ? item(rt::Format("balltrail{0}", wornTrail.Id)) : nullptr)
        look->Init(&trail->Copy(*_ball),
                   static_cast<Ball::EnableTrailRenderer>(wornTrail.EnableTrailRendererType));
    else
        look->Init();
    // Whatever trail was set up, the ball starts with it off.
    look->EnableTrail(false, false);
}

void Match::DestroyMatch() {
    if (tools) tools->Clear();
    if (_ball) _ball->Destroy();
    // Pointers are cleared along with the objects, so that a second call finds nothing to destroy
    // and SetFreezeSimulation sees that the ball is gone.
    _ball = nullptr;
    _ballRigidbody = nullptr;
    for (const auto& net : std::exchange(_goalNets, {}))
        if (net) net->Owner().Destroy();
    const auto destroyAll = [](auto& men) {
        for (auto& man : men)
            if (const auto gone = std::exchange(man, nullptr)) gone->Owner().Parent()->Destroy();
    };
    for (auto& team : _players) destroyAll(team);
    destroyAll(_officials);
}

void Match::Disabled() {
    DestroyFireworks();
}

void Match::Destroyed() {
    Stop();
    // Another match may have put itself here in the meantime; its entry must stay.
    if (current == this) current = nullptr;
}

// ---- Driver and engine ----

void Match::StartRemote() {
    ChooseFireworks();   // only now the stadium is sure to be there
    // Stored before it is started, so that code reached from Start finds the driver through the
    // match.
    remoteMatch = std::make_unique<RemoteMatch>(*this);
    remoteMatch->Start();
    // Held as members so that Stop can end them.
    slideListening = {ballDestInput->OnSlideCamera, this, &Match::SlidePlayClimate};
    zoomListening = {PitchcraftCamera::OnZoomInOut(), this, &Match::ZoomPlayClimate};
}

void Match::Restart(bool switchScene, bool startOver) {
    // An earlier restart may still be waiting for the engine; left alone, it would start the match
    // a second time.
    restarting.Stop();
    restarting = StartCoroutine(RestartRoutine(switchScene, startOver));
}

rt::Routine Match::RestartRoutine(bool switchScene, bool startOver) {
    // An error while the level is prepared ends in the player's alert and does not escape from the
    // coroutine.
    try {
        if (remoteMatch) remoteMatch->Restart(switchScene, startOver);
    } catch (const std::exception& error) {
        GiveUp(error.what());
        co_return;
    }
    ClearLoadingTextureCache();

    // Unscaled time, so that a slowed or halted game clock cannot stretch the limit.
    const double longest = rt::Clock::UnscaledTime() + VurireMatchAI::LongestStart;
    while (!VurireMatchAI::IsReady()) {
        if (rt::Clock::UnscaledTime() > longest) {
            GiveUp(rt::Format("the match engine is not ready after {0} s", VurireMatchAI::LongestStart));
            co_return;
        }
        co_await rt::NextFrame();
    }
    // The order matters: the engine gets its configuration before the first frames are requested,
    // and listeners hear of the level last. MatchEventLog starts its clock then, so the wait above
    // is not counted as playing time.
    Common::Connection::Instance().Connect();
    VurireMatchAI::StartMatch(*matchConfig);
    if (remoteMatch) remoteMatch->RequestFirstFrames();
    OnLevelStartEvent.Invoke(MatchLevels::CurrentLevelId());
}

void Match::GiveUp(const std::string& what) {
    rt::Log::Error("the match cannot go on: {0}", what);
    // Play halts and the loading windows go before the alert opens on top; its callback then leads
    // out of the match.
    Pause();
    GameView::CloseLoadingWindows();
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_AlertBox,
        {.parameter =
             Win_AlertBox::AlertBoxParameter{.Title = "alert_title",
                                             .Content = "match_missing",
                                             .ContentParam = std::to_string(MatchLevels::CurrentLevelId()),
                                             .Callback = {this, &Match::LeaveAfterFailure}},
         .onTop = true});
}

void Match::LeaveAfterFailure() {
    Common::ViewManager::Instance().CloseAllWindow(false);
    gameView->Back2Levels(false, false);
}

void Match::Stop() {
    ReleaseMatchHairAtlas();
    // Ends a waiting RestartRoutine too, which would otherwise start the engine after the stop.
    StopAllCoroutines();
    if (remoteMatch) {
        remoteMatch->Stop();
        // Moved and not destroyed: Stop may be reached from the driver's own update, which must be
        // able to return. `remoteMatch` is empty from here on.
        stoppedDriver = std::move(remoteMatch);
    }
    // Destroyed calls this as well, and the input may already be gone by then.
    if (ballDestInput) ballDestInput->SetEnabled(false);
    slideListening.Stop();
    zoomListening.Stop();
    shownFrame = {};
    Common::Connection::Instance().Disconnect();
}

void Match::OnMatchQuit() {
    rt::Log::Info("[_Running] OnMatchQuit => Pause");
    Pause();
    if (VurireMatchAI::IsReady()) VurireMatchAI::SetRuningState(false);
    OnMatchInterrupt.Invoke();
}

// ---- Time ----

void Match::Start() {
    currentTime = rt::Clock::RealTime();
}

void Match::Paused(bool paused) {
    // The time spent paused must not count as a step of play.
    if (!paused) currentTime = rt::Clock::RealTime();
}

void Match::Update() {
    const double now = rt::Clock::RealTime();
    // `currentTime` moves on even when the frame returns early below, so a freeze leaves no
    // backlog. A frame of 0.5 s advances play by 0.08 s, and a clock that steps back by 0.
    const auto dt = static_cast<float>(std::clamp(now - std::exchange(currentTime, now), 0.0, longestStep));
    if (freezeSimulationActive) return;
    // Input is updated even while the match is paused, but not while it is frozen.
    ballDestInput->OnUpdate();
    if (!remoteMatch || !_Running) return;
    gameView->OnUpdate();
    PitchcraftCamera::Instance()->OnUpdate();
    // Asked again because the calls above may have stopped the match and emptied the pointer.
    if (remoteMatch) remoteMatch->UpdateFrame(dt * remoteMatch->TimeScale());
}

float Match::DefaultTimeScale() const {
    // Penalty saving runs at normal speed whatever the experiments say; after it the hero's burst
    // goes before the general scale.
    if (GameDataEffective::Now().SavePenalty) return 1;
    if (remoteMatch && remoteMatch->HeroBurstBuff)
        return ABTest::TimeScaleHerobuff(BallDestInput::EnableCapabilityUp1());
    return ABTest::TimeScale() + (BallDestInput::EnableCapabilityUp() ? 0.1f : 0);
}

void Match::SetFreezeSimulation(bool freeze) {
    // The new state is stored even without a ball. Repeating the same state stops here, or a
    // second freeze would save the frozen ball's own setting as the one to restore.
    if (std::exchange(freezeSimulationActive, freeze) == freeze || !_ballRigidbody) return;
    if (freeze) freezeSavedKinematic = _ballRigidbody->IsKinematic();
    // Thawing brings back what was there: a ball that was kinematic before the freeze stays so.
    _ballRigidbody->SetKinematic(freeze || freezeSavedKinematic);
}

}   // namespace PZ
