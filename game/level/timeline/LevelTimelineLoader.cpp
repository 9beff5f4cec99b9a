/*
 * Loads the scenes of a cutscene beside those already there, plays its director and clears up
 * afterwards. `Load` raises `OnTimeLinePrepare` and polls through `OnUpdate` until the scenes are
 * in; `LoadOver` then raises `OnBeforeStart`, starts the director and raises `OnTimeLineLoaded`.
 * The end comes from a scheduled routine, from the end of a half or from outside, and goes through
 * `StopTimeLine`, which raises `OnTimeLineOver`. Scenes that stay on show are remembered in
 * `preTimelineScenes`, until a later cutscene whose options ask for it removes them.
 */
#include "game/level/timeline/LevelTimelineLoader.h"

#include <algorithm>

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/foundation/Layers.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/LoadingSceneProgress.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/SkipTimeline.h"
#include "game/level/timeline/TimelineAutoBind.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Scene.h"

using Common::MonoHelper;

namespace {

/// Written in two halves: one for each end of the pitch, or for each side on which our men may walk.
constexpr std::string_view secondPartScenes[] = {"tifo3", "admission_1", "cup_enter_field_walk",
                                                 "national_show_flag"};

// Without a slash `rfind` gives `npos`, and adding 1 wraps it to 0, so a bare name comes back
// whole.
std::string_view TimelineSceneName(std::string_view path) {
    return path.substr(path.rfind('/') + 1);
}

// Mirrors at the line z = 0: (3, 0, 20) becomes (3, 0, -20).
rt::Vec3 AcrossThePitch(rt::Vec3 position) {
    return {position.x, position.y, -position.z};
}
// Only the turn about the vertical axis changes: 0 becomes 180, 30 becomes 150, and 90, a look
// along x, stays 90.
rt::Quat AcrossThePitch(rt::Quat rotation) {
    const rt::Vec3 angles = rotation.EulerAngles();
    return rt::Quat::Euler(angles.x, 180 - angles.y, angles.z);
}

}   // namespace

LevelTimelineLoader::LevelTimelineLoader()
    : currentProgress(std::make_shared<LoadingSceneProgress>()),
      defaultLoadPara(std::make_shared<TimeLineLoadParameter>()) {
    currentLoadPara = defaultLoadPara;
}

LevelTimelineLoader::~LevelTimelineLoader() {
    // The routines run on `MonoHelper` and use this object, so they must not outlast it.
    StopRoutines();
}

std::string_view LevelTimelineLoader::CurrentName() const {
    // The first path names the whole cutscene; there must be one, so this is not for use after the
    // end.
    return TimelineSceneName(loadLevelPaths.front());
}

std::shared_ptr<LoadingSceneProgress> LevelTimelineLoader::LoadMatchTimeline(
    std::vector<std::string> levelPath, Parameter loadPara) {
    // The flag is written into the caller's own options. Without any, new ones are made, because
    // the shared default must not change.
    if (!loadPara) loadPara = std::make_shared<TimeLineLoadParameter>();
    loadPara->useMatchCompression = true;
    return Load(std::move(levelPath), std::move(loadPara));
}

std::shared_ptr<LoadingSceneProgress> LevelTimelineLoader::Load(std::vector<std::string> levelPath,
                                                                Parameter loadPara) {
    RT_ASSERT(!levelPath.empty());
    const rt::Delegate<> poll(this, &LevelTimelineLoader::OnUpdate);
    // A takeover raises no `OnTimeLineOver` and clears no callbacks, so handlers already added for
    // the new cutscene are kept. The mirrored offsets go back before the new scenes are looked at.
    if (IsBusy()) {   // this one takes over: the old one must neither end it nor stay behind
        StopRoutines();
        RestoreZFlip();
        MonoHelper::RemoveUpdateListener(poll);
        if (currentProgress->GetProgress() < 1) currentProgress->UnloadAll();
        RememberScenes();
    }
    loadLevelPaths = std::move(levelPath);
    rt::Log::Info("load timeline:{0}", CurrentName());
    currentLoadPara = loadPara ? std::move(loadPara) : defaultLoadPara;
    LodEnable = currentLoadPara->enableLod;
    PlaneShadowEnable = currentLoadPara->enablePlaneShadow;
    currentProgress->Clear();
    _preLoadedScenes.clear();
    MonoHelper::AddUpdateListener(poll);

    for (const std::string& path : loadLevelPaths) {
        if (rt::Scene* scene = rt::Scenes::Find(TimelineSceneName(path))) {
            SceneHelper::SetSceneRootActive(scene, true);
            // `currentProgress` knows only the scenes it loads itself; these are noted apart so
            // that `StopTimeLine` can unload them too.
            _preLoadedScenes.push_back(path);
        } else {
            currentProgress->AddOperation(rt::Scenes::LoadNow(path, rt::Scenes::Mode::Additive), path);
        }
    }
    OnTimeLinePrepare.Raise();
    // A handler may have stopped the cutscene just now, hence the first check. If all scenes were
    // there already, it starts within this call, so handlers must be added before `Load`.
    if (IsBusy() && currentProgress->GetProgress() >= 1) {
        rt::Log::Info("LoadOver() immediatly:{0}", CurrentName());   // sic
        LoadOver();
    }
    return currentProgress;
}

void LevelTimelineLoader::OnUpdate() {
    if (IsBusy() && currentProgress->GetProgress() >= 1) LoadOver();
}

void LevelTimelineLoader::LoadOver() {
    rt::Log::Info("------------------------DoneLoad:{0}", CurrentName());
    // The polling ends first; otherwise the next update would start the cutscene a second time.
    MonoHelper::RemoveUpdateListener({this, &LevelTimelineLoader::OnUpdate});
    OnBeforeStart.Raise();
    if (!IsBusy()) return;   // a handler has stopped it
    // This must come before `StartTimeLine`, which replaces `autoBind`: the previous cutscene's
    // binding is undone through it.
    if (currentLoadPara->AutoUnLoadPrevious) UnLoadPreTimeline();
    StartTimeLine();
    if (director) {
        OnTimeLineLoaded.RaiseOnce();
    } else {
        rt::Log::Error("you play a timeline have zero playerdirector component,are u sure????");   // sic
        // Nothing has been scheduled without a director, and an unforced stop would return without
        // doing anything.
        StopTimeLine(true);
    }
    RuntimeTextureCompression::MatchAvatarCompression::ReleaseWorkResources();
}

void LevelTimelineLoader::StartTimeLine() {
    ScreenShotCamera = nullptr;
    allCamera.clear();
    finalShooterTagPlayers.clear();
    heroTagPlayers.clear();
    FindDirector();
    if (!director) return;

    rt::Scene& scene = director->Owner().InScene();
    director->wrap = currentLoadPara->DirectorWrapMode;
    autoBind = director->Get<TimelineAutoBind>();
    // A scene in two parts is not mirrored; there `zFlip` chooses the second half instead.
    if (currentLoadPara->zFlip && !HasTwoParts()) ApplyZFlip();
    PrepareCameras(scene);
    TimelineAutoBind::ClearTheStage();
    try {   // badly dressed, it must still play and end
        // With `ForceTeamAvatarBind`, or without a `TimelineAutoBind`, `Bind` is not called at all
        // and `Dress` is told false.
        Dress(scene, autoBind && !currentLoadPara->ForceTeamAvatarBind && autoBind->Bind(*currentLoadPara));
    } catch (const std::exception& error) {
        rt::Log::Error("timeline {0}: {1}", scene.Name(), error.what());
    }
    // A manual director is moved by a component of its own, such as `CutSceneSetting`. A looping
    // one gets no end until `CancelDirectorLoop` or a forced stop.
    if (!director->isManual) Play();
    if (director->wrap != rt::Director::Wrap::Loop) ScheduleEnd();
}

void LevelTimelineLoader::FindDirector() {
    director = nullptr;
    for (const std::string& path : loadLevelPaths) {
        const rt::Scene* scene = rt::Scenes::Find(TimelineSceneName(path));
        if (!scene) continue;
        const auto roots = scene->Roots();
        const auto found =
            std::ranges::find_if(roots, [](rt::Object* root) { return root->Get<rt::Director>(); });
        // Only root objects are searched, and the search goes on after a hit: if several scenes
        // have a director, the last path wins.
        if (found != roots.end()) director = (*found)->Get<rt::Director>();
    }
}

void LevelTimelineLoader::PrepareCameras(rt::Scene& scene) {
    namespace Layers = Common::Layers;
    // The match's own men and marks; those who are bound move to another layer.
    int hidden = Layers::Mask({Layers::GamePlayer, Layers::GameWidget, Layers::GameWidgetWithOutline});
    // In these two scenes the cameras leave out the interface layer as well.
    if (scene.Name() == "choose_nationality" || scene.Name() == "offside")
        hidden |= Layers::Mask({Layers::UI});

    if (const rt::Object* cameras = scene.FindRoot(k_camerasNodeName)) {
        for (rt::Camera* camera : cameras->AllBelow<rt::Camera>(true)) {
            // Takes away only the hidden layers; whatever else the scene's author set for the
            // camera stays.
            camera->layers &= ~hidden;
            allCamera.emplace_back(camera);
        }
    } else {
        rt::Log::Error("timeline:{0} cant find TimeLineCameras node", scene.Path());
    }
    if (const rt::Object* holder = scene.FindRoot(k_screenShotCamera)) {
        ScreenShotCamera = holder->GetBelow<rt::Camera>(true);
        // It stays off, and so draws nothing, until someone uses it.
        if (ScreenShotCamera) ScreenShotCamera->SetEnabled(false);
    }
}

void LevelTimelineLoader::Play() {
    co.Stop();
    director->Stop();   // it may have been played before
    if (HasTwoParts()) {
        co = MonoHelper::StartCoroutine(StartPlayPart());
    } else {
        director->Play();
        // Shows the first pose at once instead of with the next update.
        director->Evaluate();
    }
    // So that the first picture is not one on the way there.
    for (const rt::Ref<rt::Camera>& camera : allCamera) {
        auto* brain = camera ? camera->Get<rt::CameraBrain>() : nullptr;
        if (!brain || !brain->Live() || !brain->Live()->lookAt) continue;
        // The virtual camera has to move first, since the brain takes its view from it.
        brain->Live()->UpdateNow();
        brain->UpdateNow();
    }
}

bool LevelTimelineLoader::HasTwoParts() const {
    return std::ranges::count(secondPartScenes, director->Owner().InScene().Name()) > 0;
}

rt::Routine LevelTimelineLoader::StartPlayPart() {
    // With a duration of 16 s the first half runs from 0 to 8 and, with `zFlip`, the second from 8
    // to 16.
    const float half = director->Duration() / 2, end = currentLoadPara->zFlip ? 2 * half : half;
    director->SetTime(end - half);
    director->Evaluate();
    co_await rt::NextFrame();
    // Stops before a step that would reach the end, so that no picture of the other half appears.
    // The director is checked each time, as its scene may have gone during the wait.
    while (director && director->Time() + rt::Clock::DeltaTime() < end) {
        director->Evaluate(rt::Clock::DeltaTime());
        co_await rt::NextFrame();
    }
    StopTimeLine(false);
}

void LevelTimelineLoader::ScheduleEnd() {
    // A duration of 12 s with an initial time of 2 s leaves 10 s. For a scene in two parts
    // `StartPlayPart` ends sooner, but the routine is needed all the same: without it an unforced
    // stop has no effect.
    const float length = director->Duration() - director->initialTime;
    rt::Log::Info("load timeline stop on:{0:F2}", length);
    unloadRoutine.Stop();
    unloadRoutine = MonoHelper::StartCoroutine(EndAfter(length));
    if (auto* earlier = director->Get<SkipTimeline>()) earlier->DestroyNow();   // it is played again
    if (currentLoadPara->canSKip)
        director->Owner().Add<SkipTimeline>().MinSkipTime = currentLoadPara->skipTime;
}

rt::Routine LevelTimelineLoader::EndAfter(float seconds) {
    co_await rt::Seconds(std::max(seconds, 1e-3f));   // never before it is reported as loaded
    StopTimeLine(false);
}

void LevelTimelineLoader::CancelDirectorLoop() {
    if (!director || !IsBusy()) return;
    // The end is counted from this call, a whole length later, wherever the loop stands at the
    // moment.
    director->wrap = rt::Director::Wrap::None;
    ScheduleEnd();
}

void LevelTimelineLoader::StopRoutines() {
    // The handles are emptied as well, because `StopTimeLine` reads an empty `unloadRoutine` as
    // "no end is scheduled".
    std::exchange(unloadRoutine, {}).Stop();
    std::exchange(co, {}).Stop();
}

void LevelTimelineLoader::RememberScenes() {
    for (const std::string& path : loadLevelPaths)
        if (rt::Scene* scene = rt::Scenes::Find(TimelineSceneName(path)))
            preTimelineScenes.emplace_back(scene);
}

void LevelTimelineLoader::StopTimeLine(bool force) {
    if (force) MonoHelper::RemoveUpdateListener({this, &LevelTimelineLoader::OnUpdate});
    if (!IsBusy()) return;
    finalShooterTagPlayers.clear();
    // An unforced stop therefore leaves alone a cutscene that is still loading or that loops; only
    // the list of final shooters has been cleared by then.
    if (!unloadRoutine && !force) return;

    rt::Log::Info("stop timeline:{0} force:{1}", CurrentName(), force);
    RememberScenes();
    Common::ViewManager::Instance().CloseWindow("UI/Windows/Opening");
    StopRoutines();
    rt::Log::Info("===============timeline unload begin=============={0}", currentLoadPara->AutoUnLoad);
    // With `AutoUnLoad` off the scenes stay loaded, and the entries made by `RememberScenes` let a
    // later cutscene remove them. A forced stop unloads them in either case.
    if (currentLoadPara->AutoUnLoad || force) {
        currentProgress->UnloadAll();
        for (const std::string& path : _preLoadedScenes) UnLoadScene(path);
        if (autoBind) autoBind->UnBind();
    } else if (director && (currentLoadPara->zFlip || director->wrap != rt::Director::Wrap::Linger)) {
        director->Pause();   // it stays on show, and must not jump when its offsets are put back
    }
    rt::Log::Info("===============timeline unload end==============");
    RestoreZFlip();
    // The options may be shared and used again, so the mirroring holds for one showing only.
    currentLoadPara->zFlip = false;

    OnTimeLineSkiped.Clear();
    OnBeforeStart.Clear();
    OnTimeLineLoaded.Clear();   // of one that never started
    loadLevelPaths.clear();
    // Raised last, after the state is cleared: a handler may start the next cutscene from here,
    // and nothing that follows would wipe its callbacks.
    OnTimeLineOver.RaiseOnce();
}

void LevelTimelineLoader::UnLoadPreTimeline() {
    // The list is emptied at once; a scene spared below because it plays again is remembered anew
    // when that showing ends.
    std::vector<rt::Ref<rt::Scene>> scenes = std::exchange(preTimelineScenes, {});
    if (scenes.empty()) return;
    if (autoBind) autoBind->UnBind();
    std::erase_if(scenes, [&](const rt::Ref<rt::Scene>& scene) {   // one may be played again right now
        return !scene || std::ranges::count(loadLevelPaths, scene->Name(), TimelineSceneName) > 0;
    });
    if (!scenes.empty()) rt::Log::Info("unload pre timeline:{0}", scenes[0]->Name());
    for (const rt::Ref<rt::Scene>& scene : scenes) UnLoadScene(*scene);
}

void LevelTimelineLoader::UnLoadScene(std::string_view path) {
    if (rt::Scene* scene = rt::Scenes::Find(TimelineSceneName(path))) UnLoadScene(*scene);
}

void LevelTimelineLoader::UnLoadScene(rt::Scene& scene) {
    if (!scene.IsLoaded()) return;
    // The objects disappear now, whenever the unloading is done. The roots are copied so that
    // changes to the scene's list during the loop do no harm.
    for (rt::Object* root : std::vector(scene.Roots().begin(), scene.Roots().end())) root->SetActive(false);
    rt::Scenes::Unload(scene);
}

// Drops the handlers without stopping the cutscene. Those for loading and for the end are not
// called; those for skipping are called once if `triggerSkip` is set.
void LevelTimelineLoader::ClearCallback(bool triggerSkip) {
    OnTimeLineLoaded.Clear();
    OnTimeLineOver.Clear();
    triggerSkip ? OnTimeLineSkiped.RaiseOnce() : OnTimeLineSkiped.Clear();
}

void LevelTimelineLoader::ApplyZFlip() {
    // Holds the timeline itself and not the director, because `StopTimeLine` may unload the scene
    // before the offsets are put back.
    flipped = director->timeline;
    zFlipBackup.clear();
    for (int place = 0; place < director->TrackCount(); ++place) {
        rt::Timeline::Track& track = director->TrackAt(place);
        // One entry for each track, in track order; `RestoreZFlip` finds them again by index.
        zFlipBackup.emplace_back(track.offsetPosition, track.offsetRotation);
        track.offsetPosition = AcrossThePitch(track.offsetPosition);
        track.offsetRotation = AcrossThePitch(track.offsetRotation);
    }
    for (const rt::Object* root : director->Owner().InScene().Roots()) {
        for (rt::VirtualCamera* camera : root->AllBelow<rt::VirtualCamera>(true)) {
            for (rt::Vec3& point : camera->way) point = AcrossThePitch(point);
            rt::Transform& place = camera->Place();
            place.SetPositionAndRotation(AcrossThePitch(place.Position()), AcrossThePitch(place.Rotation()));
        }
        // The brains take over the mirrored places at once, so that no picture from the old side
        // is shown.
        for (rt::CameraBrain* brain : root->AllBelow<rt::CameraBrain>()) brain->UpdateNow();
    }
}

void LevelTimelineLoader::RestoreZFlip() {
    // Emptying `flipped` makes a second call do nothing, so this may also be called when nothing
    // was mirrored.
    const std::shared_ptr<rt::Timeline> timeline = std::exchange(flipped, nullptr);
    if (!timeline) return;
    for (size_t place = 0; place < zFlipBackup.size(); ++place) {
        rt::Timeline::Track& track = timeline->tracks[place];
        std::tie(track.offsetPosition, track.offsetRotation) = zFlipBackup[place];
    }
}
