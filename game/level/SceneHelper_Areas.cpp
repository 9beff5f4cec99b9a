// What each area of the game shows and hides.

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/net/link/ServerLink.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/Splash.h"
#include "game/ui/dialogs/Win_Loading.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Scene.h"

namespace {

// Names, for each area of the game, the scenes to show and to hide, and leaves the switch itself
// to LoadScenes. Matches, training and the choice of a role also set up the ground: its status and
// shadows are set before loading, and StadiumStatus applies them once the ground is there.
// Training alone bypasses LoadScenes and replaces everything. The duel mark is shared: SwitchToPvP
// sets it, its completion or a timer clears it, and ShowLoading reads it to choose what the
// loading window is told.
constexpr const char* anyStadium = "Scenes/stadiums";

struct DuelSwitch {
    bool switchingToPvP = false;
    int pvpSwitchToken = 0;   // of the latest; an older one may not clear the mark
};
rt::Static<DuelSwitch> duelSwitch;

// Frees the mark when a switch has not completed, for instance because its load failed; otherwise
// duels would stay refused. Say switch 1 completes after 3 seconds and switch 2 starts at 10: the
// timer of 1 fires at 20, finds token 2 and leaves the mark to the second timer.
rt::Routine CoResetPvPSwitchingFlag(int token, float seconds) {
    co_await rt::RealSeconds(seconds);
    if (token != duelSwitch->pvpSwitchToken || !duelSwitch->switchingToPvP) co_return;
    rt::Log::Warning("[PvP] SwitchToPvP flag timeout, reset");
    duelSwitch->switchingToPvP = false;
}

/// The last match's ground, which waits for the next match there. Gone before another is loaded, since the
/// two together would be the most that the game ever holds.
void UnloadHiddenGrounds(std::string_view wanted) {
    for (int place = 0; place < rt::Scenes::Count(); ++place) {
        rt::Scene& scene = *rt::Scenes::At(place);
        const rt::Object* field = scene.FindRoot("field");
        // A ground still in view has its "field" on and is spared here; ChangeScenes deals with it
        // when the new one has arrived.
        if (scene.Path().starts_with(anyStadium) && scene.Path() != wanted && field && !field->IsActive())
            rt::Scenes::Unload(scene);
    }
}

}   // namespace

// --- Matches

SceneHelper::Progress SceneHelper::LoadMatch(const Paths& hides, Done completed) {
    // Reads the match from GameDataEffective, which therefore has to be set up before this call.
    const std::string stadium = SceneSetting::GetStadiumbyLevel(PZ::GameDataEffective::Now().MatchSceneId);
    CastPlaneShadow::SetStatus(StadiumStatus::TargetStatus());
    UnloadHiddenGrounds(stadium);
    // The stadium comes first in the list because the first scene becomes the active one.
    return LoadScenes({stadium, ScenePath::InGame}, hides, [completed] {
        if (auto* ground = StadiumStatus::Instance())
            ground->Switch();   // a hidden one still has its last day
        if (completed) completed();
    });
}

void SceneHelper::StartMatch() {
    Common::ViewManager::Instance().CloseAllWindow(false);   // an event may have been announced over a page
    // LoadMatch runs first, since the window needs its progress. If both scenes are already
    // loaded, the switch is over before the window opens.
    ShowLoading(LoadMatch({ScenePath::LevelTour}, {}));
}

rt::Routine SceneHelper::SwitchToGame() {
    LoadMatch({ScenePath::TimelineMainMenuB}, {});
    // Waits for all loads started through LoadScenesAsync, not just these two. A failed load
    // counts as done, so the wait ends then as well.
    co_await rt::Until([] { return !IsLoading(); });
}

void SceneHelper::ShowLoading(Progress progress) {
    std::string id = Common::WindowID::Win_Loading;
    // Plans up to 1 use the plain id; plan 3 appends "3" to it.
    if (const int plan = Splash::SplashPlan(); plan > 1) id += std::to_string(plan);
    const std::any way = duelSwitch->switchingToPvP ? std::any(Win_Loading::ToDuels()) : std::any();
    if (auto* window =
            Common::ViewManager::Instance().OpenWindow<Win_Loading>(id, {.parameter = way, .onTop = true}))
        window->loadingProgress = std::move(progress);
}

rt::Routine SceneHelper::SwitchToTrainMode(Progress outProgress) {
    // A caller that wants to show a bar passes its own object and watches it; otherwise one is
    // made, as the wait below needs it.
    if (!outProgress) outProgress = std::make_shared<LoadingSceneProgress>();
    SceneSetting::currentStadiumName() = "s2";
    StadiumStatus::SetTargetStatus(StadiumStatus::Day);
    StadiumStatus::SetGrassIndex(0);
    ClimateController::SetClimate({});
    CastPlaneShadow::SetStatus(StadiumStatus::Day);
    CastPlaneShadow::SetStadiumName(ScenePath::s2);
    using Mode = rt::Scenes::Mode;
    // `Only` has to come first, as it clears away the other scenes; the ground is then added to
    // it. These two loads are not entered in the map that IsLoading reads, so IsLoading does not
    // report them.
    outProgress->AddOperation(rt::Scenes::Load(ScenePath::TrainMode, Mode::Only), ScenePath::TrainMode);
    outProgress->AddOperation(rt::Scenes::Load(ScenePath::s2, Mode::Additive), ScenePath::s2);
    co_await rt::Until([&] { return outProgress->GetProgress() == 1; });
    // Full progress does not prove that both scenes are there, so each is looked up. The first one
    // missing is reported, and the rest of the setup is skipped.
    for (const char* path : {ScenePath::TrainMode, ScenePath::s2}) {
        if (rt::Scenes::Find(path)) continue;
        TellThatLoadFailed(path);
        co_return;
    }
    rt::Scene& stadium = *rt::Scenes::Find(ScenePath::s2);
    rt::Scenes::SetActive(stadium);
    if (StadiumStatus* status = StadiumStatus::Instance()) status->Switch();
    // Only cameras whose owner is in the stadium scene go off, so those of the training scene can
    // film.
    for (rt::Camera* camera : rt::Camera::All())
        if (&camera->Owner().InScene() == &stadium) camera->Owner().SetActive(false);
}

// --- The other areas

SceneHelper::Progress SceneHelper::SwitchToSelectRole(Done completed) {
    // Set before loading, because DisableStadiumCameras finds the ground by this name in the
    // completion.
    SceneSetting::currentStadiumName() = "city_training";
    StadiumStatus::SetGrassIndex(2);
    StadiumStatus::SetTargetStatus(StadiumStatus::Day);
    CastPlaneShadow::SetStatus(StadiumStatus::Day);
    return LoadScenes({ScenePath::stadium_training, ScenePath::SelectRole}, {ScenePath::LevelTour},
                      [completed] {
                          if (auto* ground = StadiumStatus::Instance()) ground->Switch();
                          DisableStadiumCameras();
                          if (completed) completed();
                      });
}

void SceneHelper::SwitchToPvP(Done switchCallback) {
    if (duelSwitch->switchingToPvP) return rt::Log::Warning("[PvP] SwitchToPvP ignored: already switching");
    duelSwitch->switchingToPvP = true;
    // Each accepted switch gets a new number, which its timer and its completion compare with the
    // latest.
    const int token = ++duelSwitch->pvpSwitchToken;
    Common::MonoHelper::StartCoroutine(CoResetPvPSwitchingFlag(token, 20));
    ServerLink::Connect();
    LoadScenes({ScenePath::PvP}, {anyStadium, ScenePath::LevelTour}, [token, switchCallback] {
        // After a timeout a second switch may be running when the first one arrives. The first
        // then leaves the mark alone, but its callback still runs.
        if (token == duelSwitch->pvpSwitchToken) duelSwitch->switchingToPvP = false;
        if (switchCallback) switchCallback();
    });
}

void SceneHelper::SwitchToLockerRoom(Done switchCallback) {
    // The hidden scenes stay loaded, so the way back to them needs no new load.
    LoadScenes({ScenePath::LockRomm}, {anyStadium, ScenePath::LevelTour, ScenePath::Instance},
               switchCallback);
}

void SceneHelper::SwitchToCollectionRoom(Done switchCallback) {
    LoadScenes({ScenePath::CollectionRoom}, {anyStadium, ScenePath::LevelTour}, switchCallback);
}

void SceneHelper::SwitchToGloryRoom(Done switchCallback) {
    LoadScenes({ScenePath::GloryRoomNew}, {anyStadium, ScenePath::LevelTour}, switchCallback);
}

void SceneHelper::SwitchToGloryJourney() {
    // The map is not among the hidden scenes here, so a loaded one is unloaded.
    LoadScenes({ScenePath::GloryJourney}, {ScenePath::TimelineMainMenuB});
}

void SceneHelper::SwitchToInstance(Done switchCallback) {
    LoadScenes({ScenePath::Instance}, {anyStadium, ScenePath::LevelTour}, switchCallback);
}

void SceneHelper::SwitchToOpenTourChest(Done switchCallback) {
    LoadScenes({ScenePath::OpenTourChest}, {anyStadium, ScenePath::LevelTour, ScenePath::Instance},
               switchCallback);
}

void SceneHelper::SwitchToCardCollectionOpen(Done switchCallback) {
    LoadScenes({ScenePath::CardCollectionOpen}, {anyStadium, ScenePath::LevelTour, ScenePath::Instance},
               switchCallback);
}

void SceneHelper::SwitchToTreasureBag(Done switchCallback) {
    LoadScenes({ScenePath::Treasure_Bag}, {ScenePath::TimelineMainMenuB}, switchCallback);
}

void SceneHelper::SwitchToPrize(std::function<void(bool)> havePrize) {
    LoadScenes({ScenePath::Prize}, {ScenePath::LevelTour}, [havePrize] {
        // Reports true whenever the scene is shown; after a failed load the callback does not run.
        if (havePrize) havePrize(true);
    });
}
