#pragma once

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/remoteconfig/AdFlags.h"
#include "game/remoteconfig/Flags.h"
#include "runtime/math/Vec.h"

enum class GameTheme : int;
struct BuffPlan;
struct HeroStarPlan;
struct LevelChestPlan;

namespace PZ {

/// Settings that can be changed from outside, and that keep each player in the group he was put in.
///
/// All of them stand in flags.txt; the simple readers come from there. A value is a text in the save, so it
/// outlives a restart, and readers look it up at every call. Loaded after the save and before the design
/// tables, which depend on some flags. Main thread only.
class ABTest : public Flags, public AdFlags {
public:
    static constexpr int Count = static_cast<int>(CONFIG_NAME::Count);

    struct ABTestItem {
        std::string_view keyname;
        std::string_view defaultvalues;
        std::string_view name;
    };
    static const std::array<ABTestItem, Count> abItems;   // in the order of CONFIG_NAME

    // Readers of one flag. A text that does not fit reads as the default, which is always right.

    static std::string ReadFromPrefs(CONFIG_NAME flag);
    static bool ReadBoolFromPrefs(CONFIG_NAME flag);   // exactly "true"
    static int ReadIntFromPrefs(CONFIG_NAME flag);
    static float ReadFloatFromPrefs(CONFIG_NAME flag);
    /// Element `index` of a list with commas, whatever its length.
    static int ReadIntFromPrefs(CONFIG_NAME flag, int index, int missing);
    /// Element `index` of a list with exactly `count` elements; `missing` for any other length. No number is
    /// 0.
    static int IntPart(CONFIG_NAME flag, char separator, int count, int index, int missing);
    static float FloatPart(CONFIG_NAME flag, char separator, int count, int index, float missing);

    /// A record written as JSON. Include FlagJson.h.
    template <class T>
    static T SerializeStringValueFromPrefs(CONFIG_NAME flag);

    // Flags whose readers know more than their text

    static int AdmobUMPLevel();   // progress from which consent is asked; above 9999 it never is
    /// The player's last answer was no: adverts follow other plans. `UmpManager` keeps it up to date.
    static bool IsConsentDenied();
    static void SetConsentDenied(bool isDenied);

    /// Last scene of the career: the flag, but never beyond the design tables.
    static int MaxSceneId();
    static float TimeScale();   // a value that would freeze the game counts as the default
    /// Look of the whole game. The other one is still built; tests switch to it.
    static bool SimpleStyle();
    static void SetSimpleStyle(bool simple);

    /// Picture of the start: the one that an event left for this start, else the flag.
    static int SplashStyle();
    static bool Vibration() { return true; }
    /// More events are told. Read once a run.
    static bool ExtraLog();

    static bool UIStyleNew() { return true; }

    // The match engine; duels have values of their own

    static bool ai_lesstackle();
    static bool enable_last_ditch();
    /// For each key a value for everybody and one for the hero; -1 keeps the level's. Use it only when it is
    /// as long as the keys.
    static std::vector<std::pair<float, float>> AiMatchconfig();
    static constexpr std::array<const char*, 5> AiMatchconfigKeys{
        "ai_pass_weight", "ai_pass_minimum", "idealShotDistance", "min_shot_odds", "max_shot_odds"};
    /// The match's speed during a burst. The hero's video buff has a value of its own.
    static float TimeScaleHerobuff(bool hasHeroBuff);

    /// What stars a level has and gives.
    enum class SimpleStar {
        Three,              // placed on the pitch, and one for finishing
        Single,             // one of the places keeps its star
        Crown,              // by steps used
        SingleOnComplete,   // none placed, one for finishing
        None
    };
    static SimpleStar SimpleStarRule();
    static SimpleStar NewbieStarRule();   // first levels of the career
    static std::map<std::string, std::string> TourNameModifier();

    /// By how the player has done so far, each career scene has variants.
    static bool AutoDifficultyRangeEnable();
    /// How good the player is, as far as matches have shown: 0 in the middle. Mode 2 looks at the last ones
    /// only; 0 takes the mode of the flag.
    static int GetAutoDifficultyRank(int mode);
    static float SumLevelStandardDifference();   // of all first wins: failures below the standard
    // The same for analytics, which takes no numbers below 0: a rank of -3 is 23, a sum of -4 is 20004
    static int AutoDifficultyRank4Log();
    static int AutoDifficultyRank4LogMode2();
    static int SumLevelStandardDifference4Log();
    static int SumLevelStandardDifference4LogMode2();
    // Whether each lever of the difficulty acts in the match that is set up
    static bool AutoDifficultyRange();
    static bool AutoDifficultyShortLevelRange();
    static bool IncreaseDifficultyNoInternet();
    static bool AutoDifficultyRewindAvaliable();   // sic
    static float DifficultyDrop();                 // at each rewind
    static std::pair<int, int> LevelDifficultyTeamAI();

    /// What each won level was above or below its standard: the newest few are kept, and summed up.
    static void SaveSumLSDByWindow(float current);
    static float GetSumLSDByWindow();

    // Rewinds

    /// The values of `RetryType`: which ways to pay the offer has, and whether its time runs out.
    enum RETRY_TYPE {
        NO_COUNTDOWN_BOTH = 1,
        COUNTDOWN_BOTH_FULLSCREEN,
        COUNTDOWN_BOTH,
        COUNTDOWN_VIDEO,
        COUNTDOWN_MEDAL,
        COUNTDOWN_VIDEO_BUTTON,
        COUNTDOWN_VIDEO_OR_MEDAL,
        COUNT_STEP,
        LAST,
    };
    static int RewindCoinCost() { return 1; }   // tickets
    static bool EnableMedalRewind();
    static bool RetryCountDown();
    static int FreeRewindRandom();   // percent
    /// Until the daily free rewinds come back; begins with "-" once they are due.
    static std::string DailyFreeRewindRemain();

    // Plans of rewards. Include RewardPlans.h.

    static const ::BuffPlan& BuffPlan();   // always the default
    // The first of these that has a list is kept for the run.
    static const ::LevelChestPlan& LevelChestPlan();
    static const ::HeroStarPlan& HeroStarPlan();

    // The daily challenge
    static int DailyChallengeProgress();           // days since it began
    static int DailyChallengeActuallyProgress();   // days played; -1 unless they are played in order
    static GameTheme DailyChallengeUIPlan();
    /// Scene -> places of both clubs in its competition.
    static std::map<int, std::pair<int, int>> DailyChallengeClubOrders();
    static std::map<int, int> ChampionRoadRotationChapter();   // rotation -> chapter

    // The play camera. Score levels, duels and star trainings have values of their own.

    static bool CameraAutoTanInMatch();
    static float CameraAutoTanAngle();
    static bool CameraAutoLen();
    static bool CameraAutoModified();
    static int CameraAutoModifiedPlan();
    static float CameraAngleModifierRatio();
    static rt::Vec3 CameraGoalPos();
    /// 1: during a burst the camera follows the hero. His video buff has a value of its own.
    static int ai_skill_hero_camera_follow(bool hasHeroBuff);
    static float BulletTimeRatio();   // factor on the match's speed before a shot

    // Marks of the hero; only in the career

    static std::string ReadMarkMainCharacterConfig();
    static bool MarkMainCharacterBottom();
    static bool MarkMainCharacterScreen();
    static int MarkMainCharacterNamePlan();   // 1 always, 2 while he has the ball

    // The swipe

    static bool BallDestLimit() { return true; }   // a kick must lie in the sector
    static int SlideRangeOnTouch();
    static int SlideAngleExtra();                 // degrees, both sides together
    static float PassRangeIndicatorThreshold();   // m; a shorter reach is shown as an arc
    static bool AiDribbling();

    // What is reported in detail

    static int FailureUploadThreshold();   // 10 when it is no number
    static void ParseMatchRecord();        // fills the next three
    static int UploadMinSceneId();
    static int UploadMaxSceneId();
    static float UploadReplayFrameRate();   // samples a second
    static bool RemoteSubLevelResult();
    static bool RemoteSubLevelResultGK();
    static bool RemoteAutoDifficulty();
    static bool RemoteMark();
    static bool RemoteAiDribbling();
    static bool RemoteSponsor();
    static bool RemoteLevelFail();
    static bool RemoteSeasonAwardStats();
    static bool RemoteUserTagStats();
    static bool RemoteLevelByType();
    static bool RemoteHapticFeedback();

    // Filling

    /// The values of this run are there, or were given up. From now on some flags change only at the next
    /// start.
    static bool IsReady();
    static void SetReady();
    /// Asks the service. Its values arrive later.
    static void Init();
    /// Stores a received value and tells who built something from the old one.
    static void SetRemoteValue(std::string_view key, std::string_view value);
    /// Gives every flag without a value its default.
    static void UsingDefaults();
    /// For developers: takes over what the service holds now, all at once. False when it holds nothing.
    [[nodiscard]] static bool Refresh2RemoteConfig();
    /// A new version of the game starts some flags afresh.
    static void Refresh2DefaultConfig();
    /// Rebuilds everything that was read from flags once. A reader that fails is logged and costs nothing
    /// else.
    static void ParseOnNewValue();
    /// Drops stored flags that the game no longer knows.
    static void ClearNotSupportABConfig();

    // Who built something from a flag says here how to build it anew. Several effects of one flag run in the
    // order in which they were added.

    static void OnChanged(CONFIG_NAME flag, std::function<void()> effect);
    static void AddOwnEffects();   // at start: those on the save, the settings and the clock
    /// Runs in `ParseOnNewValue`, in the order given there. `name` is one of its steps.
    static void OnParse(std::string_view name, std::function<void()> parse);

    // Duels have a camera plan of their own, whose texts go before the flags

    static bool ReadPvpCameraBool(std::string_view pvpKey, CONFIG_NAME otherwise);
    static int ReadPvpCameraInt(std::string_view pvpKey, CONFIG_NAME otherwise);
    static float ReadPvpCameraFloat(std::string_view pvpKey, CONFIG_NAME otherwise);
    /// Gives none outside a real duel, and for keys that the plan leaves alone.
    static void UseDuelPlan(std::function<std::optional<std::string>(std::string_view pvpKey)> plan);

    // Copies of the save

    /// A save from elsewhere that is about to replace this one keeps this device's flags.
    static void SyncABTestOL();
    static void SyncABTestExternal();

    // Small helpers of the owners

    /// The range (low, high) that a value falls into. Ranges grow wider: one step long for the first ones.
    static std::pair<int, int> GetRangeValue(int value, int step, int most);
    static int ParseVersion(std::string_view version);   // "1.2.3" is 1002003; 0 for anything else

private:
    static void ForgetExtraLog();
    static std::string_view Text(CONFIG_NAME flag);   // until the next change of a flag
};

}   // namespace PZ
