#include "game/app/Pitchcraft.h"

#include <algorithm>

#include "game/foundation/AppState.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Scene.h"

namespace PZ {

/// A match that runs, or a cutscene: both go on while nobody touches anything.
static bool HasSomethingToWatch() {
    const Match* match = Match::GetMatch();
    return match ? match->Running() || LevelTimelineLoader::Instance().IsBusy()
                 : rt::Scenes::Find(ScenePath::Prize) != nullptr;
}

void Pitchcraft::Created() {
    MonoSingleton::Created();
    Owner().Persist();
    rt::AppLife::LowMemory().Add(&Pitchcraft::OnLowMemory);
}

void Pitchcraft::Init() {
    Common::StartSteps::Run(Common::StartSteps::Features);
    if (!ABTest::SimpleStyle()) Common::StartSteps::Run(Common::StartSteps::OtherStyle);
}

void Pitchcraft::Update() {
    const float seconds = rt::Clock::DeltaTime();
    Common::ViewManager& windows = Common::ViewManager::Instance();
    windows.OnUpdate(seconds);
    windows.OnCurrentWindowUpdate(seconds);
    SoundEffect::Instance().OnUpdate();
    rt::AppLife::KeepLit(HasSomethingToWatch());
}

void Pitchcraft::Paused(bool paused) {
    rt::Log::Info("paused: {0}", paused);
    if (paused) {
        _leaveTime = rt::Clock::RealTime();
        return;
    }
    // A return without a leave tells nothing about time, and a second return must not count it twice.
    if (!_leaveTime) return;
    const int away = static_cast<int>(rt::Clock::RealTime() - *_leaveTime);
    _leaveTime.reset();
    if (AppState::Instance().GameReady) CountTimeAway(away);
}

void Pitchcraft::CountTimeAway(int seconds) {
    _backStageTime += seconds;
    AppState::Instance().BackStageSeconds = _backStageTime;
    if (AppState::Instance().ShowingAd) _adTime += seconds;
    AppState::Instance().IdleSeconds = _backStageTime - _adTime;
    if (seconds > 10) StartCoroutine(ForgetVideo());
}

/// The ad tells of its end in the frame of the return: count it first.
rt::Routine Pitchcraft::ForgetVideo() {
    co_await rt::EndOfFrame();
    int& watched = AppState::Instance().JustWatchedVideo;
    rt::Log::Info("JustWatchedVideo {0}", watched);
    watched = std::max(0, watched - 1);
}

void Pitchcraft::Quitting() {
    Common::StartSteps::Run(Common::StartSteps::Quit);
}

void Pitchcraft::OnLowMemory() {
    rt::Log::Error("memory is low: assets that nobody uses are released");
    rt::Assets::Loaded();   // asking drops what has no user left
}

}   // namespace PZ
