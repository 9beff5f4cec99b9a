#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/level/timeline/TimeLineLoadParameter.h"
#include "game/level/timeline/TimelineEvent.h"

class LoadingSceneProgress;
class TimelineAutoBind;
struct PlayerAppearancePathInfo;
struct PlayerKitPathInfo;
struct ProfilePicInfo;
namespace rt {
class Camera;
class Scene;
}   // namespace rt

/// Plays the cutscenes: loads a timeline's scenes beside those that are there, casts and dresses its figures,
/// plays it, ends it on time or at a tap, and unloads it.
///
/// Add handlers, then call `Load`. `OnTimeLineOver` comes for every cutscene that does not loop, also for one
/// whose scene is missing: the match waits for it.
class LevelTimelineLoader : public Common::Singleton<LevelTimelineLoader>, public rt::Referable {
public:
    using Parameter = std::shared_ptr<TimeLineLoadParameter>;

    static constexpr const char* k_team1NodeName = "TimeLineTeam1";
    static constexpr const char* k_team2NodeName = "TimeLineTeam2";
    static constexpr const char* k_camerasNodeName = "TimeLineCameras";
    static constexpr const char* k_refereeNodeName = "caipan";
    static constexpr const char* k_screenShotCamera = "ScreenShotCamera";

    LevelTimelineLoader();
    ~LevelTimelineLoader() override;

    // In their order. Handlers last for one cutscene, except those of the first.
    TimelineEvent OnTimeLinePrepare;   // inside every `Load`
    TimelineEvent OnBeforeStart;       // the scenes are in
    TimelineEvent OnTimeLineLoaded;    // it has started
    TimelineEvent OnTimeLineOver;      // by itself, by a tap or by `StopTimeLine`
    TimelineEvent OnTimeLineSkiped;    // sic; only by `FireSkip`

    /// The first path names the timeline. When all scenes are loaded already, it starts inside this call.
    std::shared_ptr<LoadingSceneProgress> Load(std::vector<std::string> levelPath,
                                               Parameter loadPara = nullptr);
    /// The same with the texture compression of a match.
    std::shared_ptr<LoadingSceneProgress> LoadMatchTimeline(std::vector<std::string> levelPath,
                                                            Parameter loadPara = nullptr);
    /// One that loops or is still loading stops only by force.
    virtual void StopTimeLine(bool force);
    /// Lets a looping one end, a whole length from now.
    void CancelDirectorLoop();
    /// From `Load` until the stop.
    bool IsBusy() const { return !loadLevelPaths.empty(); }

    /// Stopped ones that were left standing, on their last picture.
    void UnLoadPreTimeline();
    static void UnLoadScene(std::string_view path);
    static void UnLoadScene(rt::Scene& scene);

    /// Drops the callers' handlers. The timeline plays on.
    void ClearCallback(bool triggerSkip);
    void FireSkip() { ClearCallback(true); }

    rt::Director* CurrentDirector() const { return director.Get(); }
    const std::vector<rt::Ref<rt::Object>>& GetAllHero() const { return heroTagPlayers; }
    rt::Ref<rt::Camera> ScreenShotCamera;   // switched off

    /// Puts the next match's trophy into a root of a scene; the match, which knows the trophies, sets it.
    rt::Delegate<std::string_view, std::string_view> showTrophy;

    // Dressing (LevelTimelineLoader_Dressing.cpp)
    void ApplyAppearanceToShooter(const PlayerKitPathInfo& playerKit,
                                  const PlayerAppearancePathInfo& appearance);
    virtual void ApplyHero(rt::Object& hero, int avatarId, int coatNumber, bool manualLod, bool withGlove);
    virtual void ApplyPlayerAvatarInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                                       const PlayerAppearancePathInfo& apperance, bool manualLod);
    static void ApplyRealPvPHeroAppearance(rt::Object* teamNode, bool isLocalHero, int kitAvatarId,
                                           bool useMatchCompression);
    static void ApplyProfileAppearance(rt::Object& player, const ProfilePicInfo& profile, int clubChoice,
                                       bool useMatchCompression);
    static PlayerAppearancePathInfo BuildProfileAppearance(const ProfilePicInfo& profile);

protected:
    /// Leaves `CurrentDirector` empty when the scenes have none.
    virtual void StartTimeLine();

    Parameter currentLoadPara;
    std::vector<rt::Ref<rt::Camera>> allCamera;

private:
    void OnUpdate();
    void LoadOver();
    std::string_view CurrentName() const;
    void FindDirector();
    void PrepareCameras(rt::Scene& scene);
    void Play();
    void ScheduleEnd();
    void StopRoutines();
    void RememberScenes();
    rt::Routine StartPlayPart();
    rt::Routine EndAfter(float seconds);
    bool HasTwoParts() const;
    void ApplyZFlip();
    void RestoreZFlip();

    void Dress(rt::Scene& scene, bool isBound);
    struct Kits;
    void DressByTeamNodes(rt::Scene& scene, const Kits& kits);
    std::vector<rt::Object*> InitAllAvatarByTeamNode(int avatarId, int otherId, rt::Object* node,
                                                     int heroNumber);
    void InitAllAvatarByTrack(const Kits& kits);

    std::vector<std::string> loadLevelPaths;     // empty: none is current
    std::vector<std::string> _preLoadedScenes;   // of those, the ones that `Load` found loaded
    std::vector<rt::Ref<rt::Scene>> preTimelineScenes;
    std::shared_ptr<LoadingSceneProgress> currentProgress;
    Parameter defaultLoadPara;
    bool LodEnable = false;
    bool PlaneShadowEnable = true;

    rt::Ref<rt::Director> director;
    rt::Ref<TimelineAutoBind> autoBind;
    std::vector<rt::Ref<rt::Object>> finalShooterTagPlayers, heroTagPlayers;
    rt::RoutineHandle unloadRoutine;   // ends it on time
    rt::RoutineHandle co;              // plays one half of a timeline in two parts
    std::shared_ptr<rt::Timeline> flipped;
    std::vector<std::pair<rt::Vec3, rt::Quat>> zFlipBackup;   // the offsets of its tracks before
};
