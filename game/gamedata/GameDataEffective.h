#pragma once

#include <array>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/gamedata/GameData.h"
#include "game/gamedata/looks/ProfilePicInfo.h"
#include "game/gamedata/match/MatchMode.h"

namespace Srv {
class ProfilePicInfo;
class PvpLevelInfo;
class PvpMatchFound;
}   // namespace Srv
namespace PZLevel {
struct StadiumData;
}

namespace PZ {

/// A level that the server has chosen for a duel.
struct DuelLevel {
    int index = 0;   // place in the duel
    int levelId = 0;
    int targetType = 0, targetPosition = 0;
    double targetValue = 0;
};

/// The one description of the next match, and of the current one while it runs: mode, scene, clubs, kits.
///
/// It is a plain value. `Now()` is the one that counts; the set-ups replace it as a whole. A set-up changes
/// only what it names: a duel that was real stays marked as real through a career match.
///
/// When tables lack the scene, a club or the competition, a set-up logs it, raises `SetupFailed`, which tells
/// the player, and leaves everything as it was: do not open the match then.
struct GameDataEffective : MatchMode {
    static constexpr int AVATAR_INTERVAL = 10000;   // from a home kit's id to the away kit's

    std::optional<GameData::Scene> Scene;   // a copy: the tables may be read again meanwhile
    // These tables are read once, so their records last as long as the game.
    const GameData::Competition* Competition = nullptr;
    const GameData::Club* MyClub = nullptr;
    const GameData::Club* OppoClub = nullptr;
    int MyTeamAvatarId = 0, OppoTeamAvatarId = 0;   // kits

    std::string CurrentStadiumData;
    std::shared_ptr<const PZLevel::StadiumData> StadiumData;

    int LastPlayedScene = 0;
    bool MainSceneJustFinished = false;
    bool DailyChallengeQuit = false, DailyChallengeJustFinished = false;
    int DailyChallengeRewindCount = 0;
    int DailyChallengeProgress = 0;   // index of the scene
    bool DailyTrainingJustFinished = false;
    bool IsMainLineMatch = false;
    bool InstanceQuit = false, InstanceJustFinished = false;
    bool MinigameQuit = false, MinigameJustFinished = false;
    int MinigameProgress = 0;
    bool SavePenalty = false;   // the player is in goal
    bool ScoreMode = false;
    std::array<int, 3> WinningStreakMulitples{1, 3, 5};   // sic

    // Duels
    bool PvPQuit = false, PvPJustFinished = false;
    int PvPAILv = 0;
    int64_t DuelId = 0;   // both games draw from it what both players see
    std::vector<int> PvPLevelConfig, PvPAILevelConfig, PvPAIResult, PvPAITimer;
    int PvPAISteps = 0;
    std::string PvPAICountry, PvPAIName;
    ProfilePicInfo InvalidProfilePicInfo, PvPAIProfilePicInfo;
    float PvPTimeLimit = 0;   // real time since start
    int PvPTotalSteps = 0;
    int PvPAIRealtimeSteps = 0, PvPAIRealtimeScores = 0;
    std::map<int, std::pair<int, int>> PvPAIStepsScores;

    // Levels of a duel come from the server in any order and may repeat.
    std::map<int, DuelLevel> RealPvPLevelTargets;   // by level id
    std::deque<DuelLevel> RealPvPLevelQueue;        // not yet played, in the order of arrival
    int RealPvPRequestedIndex = 0;
    int RealPvPConsumedIndex = 0;   // one above the highest played; only grows within a duel

    static GameDataEffective& Now();

    // Each prepares a match. False: there is none, see above.
    [[nodiscard]] static bool SetupForSeason(int sceneId);
    /// `progress` -1 takes the scene of today; `enter` may draw new levels.
    [[nodiscard]] static bool SetupForDailyChallenge(bool reverse, int progress, bool enter);
    [[nodiscard]] static bool SetupForMinigame(int progress);
    [[nodiscard]] static bool SetupForInstance(int sceneId);
    [[nodiscard]] static bool SetupForPvP() { return SetupForRealPvP(nullptr, 100); }
    [[nodiscard]] static bool SetupForRealPvP(const Srv::PvpMatchFound* found, int timeLimit);
    [[nodiscard]] static bool SetupForPvPMode(int mode, int level);
    [[nodiscard]] static bool SetupForSelectLevel(int levelId, int sceneId);
    /// True as well when the tournament is over and the next one begins with the choice of a club: then
    /// `IsLegendaryMatch` is off.
    [[nodiscard]] static bool SetupForLegendaryMatch(bool forceGenerate);
    static void ChooseLegendaryMatchClub(int index);

    /// The text tells what is missing.
    static rt::Callbacks<std::string>& SetupFailed();

    void SetupStadiumData();
    void ClearStadiumData();
    void SnapshotMatchMode();

    bool CountStep() const { return false; }   // a flag that was never switched on
    bool PKMode() const;
    int SeasonRank() const;
    int WinningStreakCount() const;
    void SetWinningStreakCount(int count);
    int SeasonWinningStreakCount() const;
    void SetSeasonWinningStreakCount(int count);
    int WinningStreakMulitpleIndex() const;       // sic
    int WinningStreakMulitpleNextIndex() const;   // sic
    int PvPRemainSteps() const;

    const GameData::Club* GetMyClub() const;
    int GetMyCoatNumber() const;                  // in this match
    static int WornNumber(bool inNationalTeam);   // on the hero's shirt; -1: unknown
    static int DefaultTeamAvatarId();
    bool IsFirstInstance() const;
    bool IsLastInstance() const;
    bool IsNoviceScene() const;
    bool NoviceSkipAdmission() const;
    /// Fills {h} hero, {you} the same when he is spoken to, {mt} and {ot} teams, {mn} and {on} their nations,
    /// and {0} to {9} with the numbers.
    std::string FormatStringById(const std::string& strId, std::span<const int> numbers = {}) const;

    static const GameData::Club* GetSeasonClub(int seasonId, bool oldSave);
    /// Kits of the last club match of a season, own and opponent's; and of its last home match.
    static std::pair<int, int> GetSeasonLastLevelAvatarIds(int seasonId);
    static std::pair<int, int> GetSeasonLastHomeAvatarIds(int seasonId, const GameData::Club*& club);

    void EnqueueRealPvPLevel(const Srv::PvpLevelInfo* level);
    void EnqueueRealPvPLevel(const DuelLevel& level);
    std::optional<DuelLevel> TryDequeueRealPvPLevel();
    void MarkRealPvPLevelConsumed(int index);

private:
    int winningStreakCount = 0, seasonWinningStreakCount = 0;
};

/// What the match context asks of the features that stand on it. They fill it in at start; until then each
/// answers "none".
struct MatchContextCalls {
    std::function<std::shared_ptr<const PZLevel::StadiumData>(const std::string& name)> loadStadium;
    std::function<bool(int levelId)> hasTutorialHint;
    std::function<int()> legendaryTotalScore;
    std::function<std::optional<ProfilePicInfo>(const Srv::ProfilePicInfo&)> toLocalProfile;
    std::function<void()> forgetDuelLevels;
    std::function<int()> usedSteps;                 // by the player in the running match
    std::function<int(bool national)> wornNumber;   // on the hero's shirt
    std::function<std::pair<int, int>(int host, int guest)> kitsOfDuel;
};
MatchContextCalls& ContextCalls();

}   // namespace PZ
