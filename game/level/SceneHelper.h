#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/loading/LoadingSceneProgress.h"
#include "game/foundation/loading/ScenePath.h"
#include "runtime/scene/Routine.h"

namespace rt {
class Scene;
}

/// The door to every area of the game. Several scenes are loaded at once; a switch names those to show, those
/// to hide (they stay loaded, their roots off) and perhaps some to keep. **All others are unloaded.**
///
/// Nothing changes until all scenes to show are there. When they are there already, the switch and its
/// completion happen inside the call. When one cannot be loaded, the completion never runs: the player is
/// told and comes to the career map.
class SceneHelper {
public:
    using Paths = std::vector<std::string>;
    using Done = std::function<void()>;   // may be empty
    using Progress = std::shared_ptr<LoadingSceneProgress>;

    static void Init();

    // Any switch

    /// The first of `loads` becomes the active scene. `hides` are parts of paths: "Scenes/stadiums" fits all.
    static Progress LoadScenes(const Paths& loads, const Paths& hides, Done completed = {},
                               const Paths& keeps = {});
    /// Only adds. With `loadBackground` each scene is hidden as it arrives. `failed` takes the place of the
    /// way to the map.
    static Progress LoadScenesAsync(const Paths& loads, Done completed, bool loadBackground = false,
                                    Done failed = {});
    /// Shows them behind a scene that stays in front; other stadiums go.
    static Progress LoadScenesBackground(const Paths& loads, const std::string& foreground, Done completed);
    static void ChangeScenes(const Paths& loads, const Paths& hides, const Paths& keeps = {});
    static void ChangeBackgroundScenes(const Paths& loads, std::string_view foreground);
    /// Some scene is on its way.
    static bool IsLoading();
    /// Those that were left are read anew at their next visit. Until this is called they come back faster.
    static void ForgetLeftScenes();

    /// A root that was off when it was first seen stays off. Fireworks and the locker room's are left alone.
    static void SetSceneRootActive(std::string_view path, bool active);
    static void SetSceneRootActive(rt::Scene* scene, bool active);
    static void UnLoadScene(std::string_view path);
    static void UnloadScnesExcept(const Paths& kept);   // sic
    /// "Assets/Scenes/UI/PvP.json" is loaded as "Scenes/UI/PvP".
    static std::string FullScenePathToLoadPath(std::string_view assetPath);
    static void DisableStadiumCameras();

    // Into a match: the one that `PZ::GameDataEffective` describes

    /// From a menu: behind the loading window, with the career map hidden.
    static void StartMatch();
    /// At the start of the game.
    static rt::Routine SwitchToGame();
    static rt::Routine SwitchToTrainMode(Progress outProgress = {});
    /// Opens the loading window of this run's splash, with its bar bound to the loads.
    static void ShowLoading(Progress progress);

    // Back to the career map

    /// `start`: from the start page.
    static void SwitchToLevelSelect(Done switchCallback = {}, bool start = false);
    static void SwitchToMainMenu(Done switchCallBack = {});   // the other style has the main menu for both
    /// Tells whether a club has to be chosen first; then that scene is shown.
    static void SwitchToTransferScene(std::function<void(bool)> withTransfer);
    /// A club or a shirt number has to be chosen before the next career match.
    static bool NeedGoToTransfer();
    /// For developers and tests that jump through the career: signs in the player's place. False when no club
    /// has to be chosen.
    static bool SignFirstOffer();
    static bool NeedGoToLegendaryMatchTransfer();
    /// The map may open with an advert.
    static bool& AllowSupplementaryInterstitial();

    // The other areas

    static Progress SwitchToSelectRole(Done completed = {});
    /// Refused while the last one is under way.
    static void SwitchToPvP(Done switchCallback = {});
    static void SwitchToLockerRoom(Done switchCallback = {});
    static void SwitchToCollectionRoom(Done switchCallback = {});
    static void SwitchToGloryRoom(Done switchCallback = {});
    static void SwitchToGloryJourney();
    static void SwitchToInstance(Done switchCallback = {});
    static void SwitchToOpenTourChest(Done switchCallback = {});
    static void SwitchToCardCollectionOpen(Done switchCallback = {});
    static void SwitchToTreasureBag(Done switchCallback = {});
    static void SwitchToPrize(std::function<void(bool)> havePrize);

private:
    static void TellThatLoadFailed(const std::string& path);
    static Progress LoadMatch(const Paths& hides, Done completed);
};
