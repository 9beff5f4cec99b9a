#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/foundation/Event.h"
#include "game/foundation/Singleton.h"

namespace rt {
class Camera;
class Director;
class RenderTarget;
class Scene;
class Texture;
}   // namespace rt
namespace Srv {
class PvpGameState;
}

/// Plays the cutscenes before a duel into a texture: only the men, clear round them. The matching window
/// shows it. There is one for the whole run; it unloads by itself when the duel is being played.
class PvPMatchTimelinePlayer : public MonoSingleton<PvPMatchTimelinePlayer> {
public:
    static constexpr const char* SearchName = "pvp_pre_match_search";
    static constexpr const char* FoundName = "pvp_pre_match_found";

    static PvPMatchTimelinePlayer& Ensure() { return Instance(); }
    static void UnloadIfAny();
    /// What a switch to the match has to keep.
    static std::vector<std::string> ScenePaths();
    /// At the end of every unload.
    static Common::Event<>& Unloaded();

    /// As large as the screen; in use until the next unload.
    std::shared_ptr<rt::Texture> PrepareScreen();
    /// The hero alone, in a loop.
    void PlaySearch();
    /// Both men, once. `onFoundFinished` runs at the end, or at once when the cutscene is missing; never
    /// after an unload.
    void PlayFound(rt::Delegate<> onFoundFinished);
    /// The picture stands as it is now.
    void Hold();
    void Unload();

    bool Active() const { return isActive; }
    /// The texture shows a cutscene from this frame's end on.
    bool ScreenReady() const { return isScreenReady; }

private:
    struct Cutscene {
        rt::Ref<rt::Scene> scene;
        rt::Ref<rt::Director> director;
        rt::Ref<rt::Camera> renderCamera;
    };

    void Initial() override;
    void LateUpdate() override;
    void Render();
    void HandleGameState(const Srv::PvpGameState& state);
    void Load(const char* name, void (PvPMatchTimelinePlayer::*play)(rt::Scene*));
    static Cutscene Prepare(rt::Scene& scene);
    void StartSearch(rt::Scene* scene);
    void StartFound(rt::Scene* scene);
    rt::Routine WatchFound(float seconds);
    void Finish();

    Cutscene search, found;
    std::shared_ptr<rt::RenderTarget> ScreenTexture;
    rt::Delegate<> foundDoneCallback;
    rt::RoutineHandle foundWatchRoutine;
    Common::Listening gameStates;
    int unloads = 0;   // a scene that was asked for before the last one is not wanted any more
    bool isActive = false, isScreenReady = false;
    bool isHeld = false;
};
