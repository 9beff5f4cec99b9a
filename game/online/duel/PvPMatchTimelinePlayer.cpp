/*
 * Loads the scene of a cutscene on top of the others, dresses its figures and draws its camera by
 * hand into one texture as large as the screen. `PlaySearch` and `PlayFound` both go through
 * `Load`, which hands the scene, or null, to `StartSearch` or `StartFound`; these let `Prepare`
 * set it up. The second cutscene is timed by `WatchFound`, which freezes the picture and then
 * calls back through `Finish`. `Unload` ends whatever is going on and raises `unloads`, by which a
 * scene that arrives too late is known.
 */
#include "game/online/duel/PvPMatchTimelinePlayer.h"

#include <algorithm>

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/portrait/PortraitStudio.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/Layers.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/Timeline.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/TimelineFigure.h"
#include "game/protocol/message.pb.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/motion/Director.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"

namespace {

rt::Static<Common::Event<>> duelTimelineUnloaded;

std::string DuelTimelinePath(const char* name) {
    return SceneHelper::FullScenePathToLoadPath(PZ::GameData::TimelineConfigHelper::GetFullPathByName(name));
}

template <class T>
T* FirstInScene(const rt::Scene& scene) {
    for (const rt::Object* root : scene.Roots())
        if (T* found = root->GetBelow<T>(true)) return found;
    return nullptr;
}

// A missing team is passed over, so the other one can still be dressed. The layer set last is the
// only one that the camera from `Prepare` draws: a figure left on another would be missing from
// the picture.
void DressDuellist(rt::Object* team, rt::Director& director, bool isLocalHero, int kit) {
    if (!team) return;
    for (TimelineFigure* figure : team->AllBelow<TimelineFigure>(true)) figure->Embody(director);
    LevelTimelineLoader::ApplyRealPvPHeroAppearance(team, isLocalHero, kit, false);
    Common::Layers::SetLayerRecursively(*team, Common::Layers::Number(Common::Layers::PvPTimelinePlayer));
}

}   // namespace

void PvPMatchTimelinePlayer::Initial() {
    Owner().SetName("PvPMatchTimelinePlayer");
    Owner().Persist();
    gameStates = {PvpNet::OnGameState(), this, &PvPMatchTimelinePlayer::HandleGameState};
}

void PvPMatchTimelinePlayer::UnloadIfAny() {
    if (Exists()) Instance().Unload();
}

// Empty when the path is not found, so no caller gets an empty path to keep.
std::vector<std::string> PvPMatchTimelinePlayer::ScenePaths() {
    std::string path = DuelTimelinePath(FoundName);
    return path.empty() ? std::vector<std::string>() : std::vector{std::move(path)};
}

Common::Event<>& PvPMatchTimelinePlayer::Unloaded() {
    return *duelTimelineUnloaded;
}

void PvPMatchTimelinePlayer::HandleGameState(const Srv::PvpGameState& state) {
    if (isActive && state.state() == Srv::PVP_MATCH_STATE_PLAYING) Unload();
}

std::shared_ptr<rt::Texture> PvPMatchTimelinePlayer::PrepareScreen() {
    const rt::Vec2 size = rt::Canvas::ScreenSize();
    // Made once and then handed out again until `Unload` drops it, so a window may ask before or
    // after the cutscene starts and gets the same picture. Each side is at least 2, even if the
    // screen's size is still 0.
    if (!ScreenTexture)
        ScreenTexture = std::make_shared<rt::RenderTarget>(std::max(2, int(size.x)), std::max(2, int(size.y)),
                                                           rt::RenderTargetOptions{.depth = false});
    return ScreenTexture->Picture();
}

// --- Playing

void PvPMatchTimelinePlayer::PlaySearch() {
    Unload();
    Load(SearchName, &PvPMatchTimelinePlayer::StartSearch);
}

void PvPMatchTimelinePlayer::PlayFound(rt::Delegate<> onFoundFinished) {
    // The old watch must stop first, or it would call the new callback at the old cutscene's end.
    // The callback is set before `Load`, which may reach `Finish` before it returns. The search is
    // not unloaded: its last picture stays in the texture until the new scene is there.
    foundWatchRoutine.Stop();
    foundDoneCallback = std::move(onFoundFinished);
    Load(FoundName, &PvPMatchTimelinePlayer::StartFound);
}

/// `play` comes before the scene's first frame, or its camera would draw onto the screen. None: it is
/// missing.
void PvPMatchTimelinePlayer::Load(const char* name, void (PvPMatchTimelinePlayer::*play)(rt::Scene*)) {
    PrepareScreen();
    isActive = true;
    isScreenReady = isHeld = false;
    const std::string path = DuelTimelinePath(name);
    if (path.empty()) {
        rt::Log::Error("[PvP] {0} timeline path not found", name);
        return (this->*play)(nullptr);
    }
    // A scene that is already loaded is used as it is, and `play` runs before this returns.
    if (rt::Scene* loaded = rt::Scenes::Find(path)) return (this->*play)(loaded);

    const auto arrived = [this, name, play, askedAt = unloads](rt::Scene* const& scene) {
        // Example: asked at `unloads` 3, and an `Unload` makes it 4 before the scene arrives. The
        // scene is then unloaded at once, and `play` is not called, for it would revive a cutscene
        // that was given up.
        if (askedAt != unloads) return scene ? LevelTimelineLoader::UnLoadScene(*scene) : void();
        if (!scene) rt::Log::Error("[PvP] {0} scene load failed", name);
        (this->*play)(scene);
    };
    rt::Scenes::LoadNow(path, rt::Scenes::Mode::Additive)->WhenDone({this, arrived});
}

PvPMatchTimelinePlayer::Cutscene PvPMatchTimelinePlayer::Prepare(rt::Scene& scene) {
    SceneHelper::SetSceneRootActive(&scene, true);
    const Cutscene cutscene{scene, FirstInScene<rt::Director>(scene), FirstInScene<rt::Camera>(scene)};
    if (rt::Camera* camera = cutscene.renderCamera.Get()) {
        // Disabled, so that it does not draonto the screen by itself; `Render` uses it when a
        // picture is wanted.
        camera->SetEnabled(false);
        camera->layers = Common::Layers::Mask({Common::Layers::PvPTimelinePlayer});
        PosterCamera& print = camera->Owner().GetOrAdd<PosterCamera>();
        print.grain = 0;   // the window has its own
        print.smoothsAll = true;
    }
    if (!cutscene.director) return cutscene;
    try {   // badly dressed, it must still play and end
        DressDuellist(scene.FindRoot("TimeLineTeam1"), *cutscene.director, true,
                      PZ::GameDataEffective::Now().MyTeamAvatarId);
        DressDuellist(scene.FindRoot("TimeLineTeam2"), *cutscene.director, false,
                      PZ::GameDataEffective::Now().OppoTeamAvatarId);
    } catch (const std::exception& error) {
        rt::Log::Error("timeline {0}: {1}", scene.Name(), error.what());
    }
    RuntimeTextureCompression::MatchAvatarCompression::ReleaseWorkResources();
    // Begins from the start, also in a scene that was loaded before. `Evaluate` puts the figures
    // into their first pose now, not only at the director's next step.
    cutscene.director->Stop();
    cutscene.director->Play();
    cutscene.director->Evaluate();
    return cutscene;
}

// With no scene the player is inactive again and the screen not ready. With a scene but no camera
// it is active, yet `Render` draws nothing.
void PvPMatchTimelinePlayer::StartSearch(rt::Scene* scene) {
    if (scene) search = Prepare(*scene);
    if (search.director) search.director->wrap = rt::Director::Wrap::Loop;
    isActive = scene != nullptr;
    isScreenReady = static_cast<bool>(search.renderCamera);
}

void PvPMatchTimelinePlayer::StartFound(rt::Scene* scene) {
    // The figures of both scenes are on the same layer, so the new camera would draw those of the
    // search as well.
    if (search.scene) SceneHelper::SetSceneRootActive(search.scene.Get(), false);
    if (scene) found = Prepare(*scene);
    // Without a director there is no end to wait for, so the callback runs at once.
    if (!found.director) return Finish();
    found.director->wrap = rt::Director::Wrap::Hold;
    isScreenReady = static_cast<bool>(found.renderCamera);
    // A cutscene that gives no length is watched for one second, so the callback still comes.
    const float length = found.director->Duration();
    foundWatchRoutine = StartCoroutine(WatchFound(length > 0 ? length : 1));
}

rt::Routine PvPMatchTimelinePlayer::WatchFound(float seconds) {
    co_await rt::Seconds(seconds);
    // Let go before the callback runs: it may call `Unload`, which stops the routine this handle
    // names, and that would be the one still running.
    foundWatchRoutine = {};
    Hold();
    Finish();
}

void PvPMatchTimelinePlayer::Finish() {
    // Emptied before the call, so it runs once at most, and the callback may itself start another
    // cutscene with a new one.
    std::exchange(foundDoneCallback, {})();
}

/// The texture keeps the last picture. The men go, for the stadium's cameras come next.
void PvPMatchTimelinePlayer::Hold() {
    // The last picture has to be drawn before `isHeld` is set, for `Render` does nothing from then
    // on.
    Render();
    isHeld = true;
    for (const Cutscene* cutscene : {&search, &found}) {
        if (cutscene->director) cutscene->director->Pause();
        if (cutscene->scene) SceneHelper::SetSceneRootActive(cutscene->scene.Get(), false);
    }
}

void PvPMatchTimelinePlayer::LateUpdate() {
    if (rt::Gpu::Current() && rt::Gpu::Current()->isWatched) Render();
}

void PvPMatchTimelinePlayer::Render() {
    if (!isScreenReady || isHeld || !rt::Gpu::Current()) return;
    // As soon as the second cutscene has a camera it takes over; until then the search is drawn.
    if (const auto& camera = found.renderCamera ? found.renderCamera : search.renderCamera)
        PortraitStudio::CutOut(*camera, *ScreenTexture);
}

void PvPMatchTimelinePlayer::Unload() {
    ++unloads;
    foundWatchRoutine.Stop();
    foundDoneCallback = {};
    for (Cutscene* cutscene : {&search, &found}) {
        // Both cutscenes are emptied here, or `Render` would go on preferring the camera of an
        // earlier `found`.
        if (cutscene->director) cutscene->director->Stop();
        if (cutscene->scene) LevelTimelineLoader::UnLoadScene(*cutscene->scene);
        *cutscene = {};
    }
    ScreenTexture = nullptr;
    isActive = isScreenReady = false;
    // Comes last, so listeners find the player inactive and without a texture, and may start anew.
    Unloaded().Invoke();
}
