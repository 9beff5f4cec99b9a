/*
 * Sends analytics about the course of an attempt and keeps the count of seconds played. Start,
 * Fail and Win send their events at once, many of them behind remote flags, and Start and Win
 * share one report by type of match. They read the current scene and level when called, so they
 * must run before the game moves on. CountTimeSpent stands apart: it remembers its last reading
 * between calls and adds the difference to the save.
 */
#include "game/match/controller/MatchReports.h"

#include <cmath>

#include "game/foundation/AppState.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/services/Analytics.h"

namespace PZ::MatchReports {
namespace {

void ReportByType(std::string_view event) {
    if (!ABTest::RemoteLevelByType()) return;
    const auto& mode = CurrentMode();
    // The modes are tested in order and the first that fits gives the number: 1 for the daily
    // challenge, 2 for the champion road, 3 for a duel. A plain career match remains 0.
    const int type = mode.DailyChallenge ? 1 : mode.InInstance ? 2 : mode.InPvP ? 3 : 0;
    EventLog::LogEvent(event, {{"level", SceneCode()}, {"level_type", type}});
}

// Gathers a profile of the player into a single event: his absence, his pace, his progress and his
// saved counters.
void ReportUserTag() {
    const auto away = Utils::FromDateNumber(Utils::Today()) - PlayerSetting::LastLoginDate();
    std::vector<EventLog::Param> tag = {
        {"date_diff_last_active", static_cast<int>(away.count())},
        {"level_up_per_day", rt::ToIntClamped(std::nearbyint(GameData::GetLevelUpPer3Day()))},
        {"current_level", GameProgress::Progress()},
        {"player_rank", ABTest::AutoDifficultyRank4Log()},
        {"sum_level_standard_difference", ABTest::SumLevelStandardDifference4Log()}};
    // One string serves as the key in the save and as the name in the event, so renaming it
    // changes both. A counter that was never saved is reported as 0.
    for (const char* counter :
         {saveKey::videoRewindCount, saveKey::videoRewindLevelInterval, saveKey::videoLevelInterval,
          "video_vurire_count", "video_chest_count", "purchase"})
        tag.emplace_back(counter, EasySave::GetInt(counter, 0));
    EventLog::LogEvent("user_tag1", tag);
}

}   // namespace

// The plain event goes out without a flag. The one for a replay comes in addition to it, and needs
// the flag and a replayed scene of the main line.
void Start() {
    EventLog::LogEvent("level_start", "level", SceneCode());
    if (ABTest::RemoteSeasonAwardStats() && SeasonAwardManager::IsPlayedSceneMainLine() &&
        SeasonAwardManager::IsPlayedSceneReplay())
        EventLog::LogEvent("level_start_replay", "level", SceneCode());
    if (ABTest::RemoteUserTagStats()) ReportUserTag();
    ReportByType("level_start_by_type");
}

// The daily challenge reports its failure with the player's tier whatever the flag says. With the
// flag on, a second event follows, so a failed daily challenge may be told twice, under different
// names.
void Fail() {
    const bool isDaily = CurrentMode().DailyChallenge;
    if (isDaily) EventLog::LogEvent("daily_challenge_failed_2", "player_tier", StoredDifficulty::Tier());
    if (ABTest::RemoteLevelFail())
        EventLog::LogEvent("level_fail", {{"mode", isDaily ? 1 : 0}, {"level_id", SceneCode()}});
}

// Reports a finished scene, first by the plain event and then in detail for the main line. Goals
// and assists are read from MatchLevels, so this must be called before they are reset for another
// attempt.
void Win(int stars) {
    EventLog::LogEvent("level_up", "level", SceneCode());
    if (ABTest::RemoteSeasonAwardStats() && SeasonAwardManager::IsPlayedSceneMainLine())
        EventLog::LogEvent("level_up_award", {{"level", SceneCode()},
                                              {"is_replay", int{SeasonAwardManager::IsPlayedSceneReplay()}},
                                              {"goal_count", MatchLevels::HeroScores()},
                                              {"assist_count", MatchLevels::HeroAssists()},
                                              {"stars", stars},
                                              {"first_clear", SeasonAwardManager::GetFirstClearFlag()}});
    if (ABTest::RemoteHapticFeedback())
        EventLog::LogEvent("haptic_feedback", "value", SoundEffect::VibrateOn() ? 1 : 0);
    ReportByType("level_up_by_type");
}

void Milestone(int sceneId) {
    // Scenes 9, 27 and 45 have a social event, and the rest leave at the check below. Scene 27
    // sends adsevent_lv27 first and then fb_mobile_level_achieved.
    const char* socialEvent = sceneId == 9    ? "fb_mobile_complete_registration"
                              : sceneId == 27 ? "fb_mobile_level_achieved"
                              : sceneId == 45 ? "fb_mobile_achievement_unlocked"
                                              : nullptr;
    if (!socialEvent) return;
    EventLog::LogEvent(rt::Format("adsevent_lv{0}", sceneId));
    // The game's own event has gone out by now, so it isn't lost when the social service is not
    // ready. The social one is dropped then, not kept for later.
    if (!rt::SocialEvents::IsReady()) return;
    rt::SocialEvents::Event(socialEvent);
    rt::Log::Info("fblog:{0}", socialEvent);
}

void CountTimeSpent() {
    static rt::Static<int> lastActiveOfUserTimes;
    // Idle seconds are taken off the clock, leaving the active time. With 500 on the clock and 60
    // idle this is 440, and if the last mark was 400, then 40 are added. The fraction is cut from
    // the running clock and not from each difference, so the losses do not pile up over many
    // calls.
    const int active = static_cast<int>(rt::Clock::RealTime()) - AppState::Instance().IdleSeconds;
    // The exchange returns the old mark and stores the new one in the same step, so the same
    // seconds are not added twice.
    EasySave::SetInt(saveKey::timeSpent, EasySave::GetInt(saveKey::timeSpent, 0) + active -
                                             std::exchange(*lastActiveOfUserTimes, active));
    // Both records follow the save, so the total under this key is already the new one when they
    // are called.
    AdsManager::RecordLimitAdsCountLog(saveKey::timeSpent);
    AdsManager::RecordMixedLimitAdsCountLog(saveKey::timeSpent);
}

}   // namespace PZ::MatchReports
