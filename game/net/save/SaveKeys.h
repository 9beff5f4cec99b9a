#pragma once

/// Keys of `EasySave` that several features use. One that only its own feature knows stays there.
/// The text is in every save: one that changes needs a row in `OldSaves.cpp`.
namespace saveKey {

// The player and his days
constexpr const char* installDate = "install_date";
constexpr const char* lastLoginDate = "last_login_date";
constexpr const char* dailyLoginCount = "daily_login_count";
constexpr const char* ipClub = "ip_club";
constexpr const char* defaultShoe = "default_shoe";

// The career
constexpr const char* seasonClub = "season_club";
constexpr const char* historyClubs1 = "history_clubs1";   // those that have made offers
constexpr const char* clubChampionCupLevel2Season = "club_champion_cup_level2_season";
constexpr const char* isClubCaptainS = "is_club_captain_s";           // and the season
constexpr const char* isNationalCaptainS = "is_national_captain_s";   // and the season
constexpr const char* winningStreak = "winning_streak";
constexpr const char* seasonWinningStreak = "season_winning_streak";
constexpr const char* seasonWinningStreakMax = "season_winning_streak_max";
constexpr const char* sameClubCount = "same_club_count";
constexpr const char* differentClubCount = "different_club_count";
constexpr const char* differentTop5Club = "different_top5_club";
constexpr const char* heading = "heading";
constexpr const char* instanceGoals = "instance_goals";       // and the season
constexpr const char* instanceAssists = "instance_assists";   // and the season
constexpr const char* newBadgeCollected = "new_badge_collected";
constexpr const char* newTrophyCollected = "new_trophy_collected";
constexpr const char* transferTargetsForceHint = "transfer_targets_force_hint";
constexpr const char* transferTargetsEnableTmp = "transfer_targets_enable_tmp";
constexpr const char* transferTargetsLogedLevel = "transfer_targets_loged_level";   // sic

// Difficulty
constexpr const char* difficultyLevel = "difficulty_level";
constexpr const char* diffDownRewind = "diff_down_rewind";
constexpr const char* difficultyTier = "difficulty_tier";
constexpr const char* failedInScene = "failed_in_scene";
constexpr const char* failedInPhase = "failed_in_phase";
constexpr const char* failedInDailyChallenge = "failed_in_daily_challenge";
constexpr const char* currentLevelFailedTime = "current_level_failed_time";
constexpr const char* sumLevelStandardDifference1 = "sum_level_standard_difference1";

// Rewinds
constexpr const char* rewindCount = "rewind_count";
constexpr const char* freeRewindRefresh = "free_rewind_refresh";
constexpr const char* gainedRewindTicket = "gained_rewind_ticket";   // 1: tickets are shown from now on
constexpr const char* videoRewindCount = "video_rewind_count";
constexpr const char* videoOldRewindCount = "video_old_rewind_count";   // as far as an older rule counted
constexpr const char* videoRewindChance = "video_rewind_chance";
constexpr const char* videoRewindLevelInterval = "video_rewind_level_interval";

// Daily challenge
constexpr const char* dailyChallengeEventId = "daily_challenge_event_id";
constexpr const char* dailyChallengeVariant = "daily_challenge_variant";
constexpr const char* dailyChallengeProgress = "daily_challenge_progress";
constexpr const char* dailyChallengeActuallyProgress = "daily_challenge_actually_progress";
constexpr const char* dailyChallengeUsedStart = "daily_challenge_used_start";   // the day that has none left
constexpr const char* dailyChallengeSide = "daily_challenge_side";
constexpr const char* dailyChallengeCoins = "daily_challenge_coins";
constexpr const char* dailyChallengeUncollectCoins = "daily_challenge_uncollect_coins";
constexpr const char* dailyChallengeSaveMonthly = "daily_challenge_save_monthly";
constexpr const char* dailyTrainingCoins = "daily_training_coins";
constexpr const char* lastDailyChallengeAddDate = "last_daily_challenge_add_date";
constexpr const char* lastDailyChallengeFinishDate = "last_daily_challenge_finish_date";
constexpr const char* newActivityStart = "new_activity_start";   // its announcement is due
constexpr const char* newActivityEnd = "new_activity_end";
constexpr const char* clickedDc = "clicked_dc";   // 1: its entry was tapped

// Jigsaw and minigame
constexpr const char* jigsawActivityCoins = "jigsaw_activity_coins";
constexpr const char* jigsawActivityUncollectCoins = "jigsaw_activity_uncollect_coins";
constexpr const char* newJigsawActivityStart = "new_jigsaw_activity_start";   // its announcement is due
constexpr const char* jigsawMultipled = "jigsaw_multipled";                   // sic
constexpr const char* minigameProgress = "minigame_progress";
constexpr const char* minigameUnlocked = "minigame_unlocked";
constexpr const char* minigameRewardClaimed = "minigame_reward_claimed";   // outlives every term
constexpr const char* newMinigameStart = "new_minigame_start";
constexpr const char* newOuterbuildStart = "new_outerbuild_start";

// Champion road
constexpr const char* championRoadStart = "champion_road_start";
constexpr const char* championRoadProgress = "champion_road_progress";   // and the chapter
constexpr const char* championRoadPlayedSeason = "champion_road_played_season";
constexpr const char* championRoadStarRecord = "champion_road_star_record";   // and the chapter
constexpr const char* championRoadUnlockedLevel = "champion_road_unlocked_level";
constexpr const char* championRoadRefresh = "champion_road_refresh";
constexpr const char* championRoadRotations = "champion_road_rotations";
constexpr const char* championRoadRotationsDate = "champion_road_rotations_date";
constexpr const char* lastPlayInstanceSeason = "last_play_instance_season";   // the heroine's kit

// Duels
constexpr const char* pvpStart = "pvp_start";
constexpr const char* pvpRefresh = "pvp_refresh";          // when the next tickets come
constexpr const char* pvpBonusLevel = "pvp_bonus_level";   // last bag taken
constexpr const char* pvpBonusRank = "pvp_bonus_rank";     // next tier whose chest is due

// Adverts and store
constexpr const char* rvCount = "rv_count";   // rewarded videos
constexpr const char* ivCount = "iv_count";   // interstitials
constexpr const char* ivTime = "iv_time";     // seconds of an interstitial that is open
constexpr const char* interstitialCount = "interstitial_count";
constexpr const char* ecpmDrop = "ecpm_drop";
constexpr const char* ecpmLastIv = "ecpm_last_iv";
constexpr const char* earnNewltv = "earn_newltv";     // of the first day
constexpr const char* earnNew7ltv = "earn_new7ltv";   // of the first week
constexpr const char* timeSpent = "time_spent";       // in matches
constexpr const char* videoLevelInterval = "video_level_interval";
constexpr const char* videoSkipTicketInterval = "video_skip_ticket_interval";
constexpr const char* videoSkipTicketPreference = "video_skip_ticket_preference";
constexpr const char* removeadButtonid = "removead_buttonid";
constexpr const char* removeadLimit = "removead_limit";
constexpr const char* removeadPopup = "removead_popup";
constexpr const char* adjustTrackerToken = "adjust_tracker_token";
constexpr const char* umpAllowed = "ump_allowed";
constexpr const char* umpDenied = "ump_denied";

}   // namespace saveKey
