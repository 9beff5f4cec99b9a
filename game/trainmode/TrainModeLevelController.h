#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/trainmode/TrainModeLevelInfo.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Scene.h"

namespace TrainMode {

/// The rules of a level: loads its scenes, counts what the ball has hit, and ends each shot. Hits and
/// landings add up over a level's shots; a goal counts only for its own. One for each visit.
class TrainModeLevelController : public rt::Component {
public:
    static constexpr int maxLevel = 7;

    /// Loads the current level.
    void Begin(std::vector<TrainModeLevelInfo> infos);
    void DoUpdate();   // one fixed step, after the ball

    void GoToNextLevel();   // after the last: the same again
    void RestartCurrentLevel();
    void RetryCurrentLevel();   // one more shot; what is done stays done

    /// Kept in the stored settings.
    static int GetLevel();
    static void SetLevel(int level);
    static int GetMaxLevel() { return maxLevel; }
    /// The first level when the table lacks the current one.
    const TrainModeLevelInfo& GetCurrentLevelInfo() const;
    const std::vector<TrainModeLevelInfo>& GetAllLevelInfo() const { return allLevelInfos; }
    std::vector<int> GetAllLevels() const;

    const TrainModeLevelInfo& Progress() const { return progress; }   // with the targets that are left
    int GetRemainShootTime() const { return progress.RoundCount - currentRound; }   // after this one
    /// An object of the level's scenes; none while they load.
    rt::Object* FindTarget(const std::string& name) const;

    rt::Callbacks<> OnInit;
    rt::Callbacks<int> RemianShootTimeChanged;   // sic
    rt::Callbacks<bool> OnResult;

private:
    void Init();
    void Clean();
    void Listener_TriggerEnter(const rt::Contact& contact);
    void DealTask(const rt::Collider& collider);
    static std::string GetColliderRootObjName(const rt::Collider& collider);
    bool IsTaskSucess() const;   // sic
    bool IsRoundOver();
    bool IsBallIn(const std::string& target) const;
    bool BallInContainer() const;

    std::vector<TrainModeLevelInfo> allLevelInfos;
    TrainModeLevelInfo levelInfo, progress;
    std::vector<std::shared_ptr<rt::SceneLoad>> scenes;
    int currentRound = 1;
    float motionLessTime = 0;   // seconds; once in a level, not in each round
    bool roundOver = false;
};

}   // namespace TrainMode
