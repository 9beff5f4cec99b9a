#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/level/timeline/TimeLineLoadParameter.h"

/// Names the cutscene of each situation, by the path of its scene. When a situation arises is the callers'
/// matter; they compare these paths as texts. An empty path means: none.
class LevelTimeLineConfig {
public:
    static std::string FullPath(std::string_view name);

    // Before the match
    static std::string GetAdmissionTimeLine(int sceneId);
    static std::string GetChooseSideTimeline() { return FullPath("choose_side"); }
    static std::string GetKickOffTimeline();   // as for penalties
    static std::string GetCupEnterFieldOpenSceneTimeline() { return FullPath("cup_enter_field_open_scene"); }
    static std::string GetCupEnterFieldWalkTimeline() { return FullPath("cup_enter_field_walk"); }
    static std::string GetNationalAnthemTimeline() { return FullPath("national_anthem"); }
    static std::string GetNationalTimeline();
    static std::string GetNationalTifoTimeline() { return FullPath(nationalTimeline[0]); }
    static std::string GetNationalShowFlagTimeline() { return FullPath(nationalTimeline[1]); }
    static std::string GetHeroTifoTimeline() { return FullPath("tifo3"); }

    // In it
    static std::string GetFightTimeline() { return FullPath(freeKickTimeline[3]); }
    /// By the ball's angle as the goal sees it, in degrees.
    static std::string GetFreekickTimeline(float angle);
    /// They take turns, also across matches: each call moves on.
    static std::string GetPenaltyKickTimeLine();

    // After it
    static std::string GetLevelWinTimeLine();   // as for penalties
    static std::string GetLevelFlatTimeLine();
    static std::string GetLevelLoseTimeLine();
    static std::string GetHattrickTimeline() { return FullPath(hattrickTimeline); }
    static std::string GetOppoLegendTimeline();   // the same for the same match
    static std::string GetEndCup2ndTimeline() { return FullPath(endCup2ndTimeline); }
    static std::string GetEndCupKneelTimeline() { return FullPath(endCupKneelTimeline); }
    static std::string GetEndCupManagerComfortTimeline() { return FullPath(endCupManagerComfortTimeline); }
    static std::string GetOlympicMedalTimeline(int rank);   // 0 silver, 1 gold
    static std::string GetEndLeagueTimeline();
    static std::string GetLevelLeaveTimeline();
    static std::string GetTrainingEndTimeline();   // also a trial's; they take turns, too

    // Elsewhere
    static std::string GetTransferPlayerTimeline(bool joggling) {
        return FullPath(joggling ? "Joggling" : "transfer_player");
    }
    static std::string GetTransferReturnTimeline() { return FullPath("transfer_return"); }
    static std::string GetSignContractTimeline() { return FullPath("sign_contract"); }
    static std::string GetCollectPlayerTimeline() { return FullPath("headliner_reveal"); }
    static std::string GetPvPPreMatchFoundTimeline() { return FullPath(pvpPreMatchFoundTimeline); }
    static std::string GetPvPPreMatchSearchTimeline() { return FullPath(pvpPreMatchSearchTimeline); }
    /// `result`: a `Srv::PvpResult`, but none.
    static std::string GetPvPPostMatchTimeline(int result) {
        return FullPath(pvpPostMatchTimelines.at(result - 1));
    }

    /// Path and options; all who ask for one season get the same options.
    using MenuTimeline = std::pair<std::string, std::shared_ptr<TimeLineLoadParameter>>;
    static MenuTimeline GetMainMenuTimelineBySeason(int seasonId);
    static MenuTimeline GetCurrentMainMenuTimeline();
    static MenuTimeline GetLegendaryMatchMainMenuTimeline();

    /// Paths of those in which the hero keeps his own height.
    static std::vector<std::string> EnableHeroHeightTimelines();
    static bool KeepsHeroHeight(std::string_view path);

    // Training vests: two plans, each with the colour of our side and of the other
    static constexpr rt::Color limeVest = rt::Color::Hex(0xB1E350), blueVest = rt::Color::Hex(0x8FBED8);
    static constexpr std::pair<rt::Color, rt::Color> TeamVestColors[] = {{limeVest, blueVest},
                                                                         {blueVest, limeVest}};
    static int TeamVestPlan();
    static void SetTeamVestPlan(int plan);
    static rt::Color MyTeamVestColor() { return TeamVestColors[TeamVestPlan()].first; }
    static rt::Color OppTeamVestColor() { return TeamVestColors[TeamVestPlan()].second; }

    // Names, not paths
    template <size_t Count>
    using Names = std::array<std::string_view, Count>;
    static constexpr Names<3> penaltyKickTimeLine{"penalty_kick", "var", "penalty_foul"};
    static constexpr Names<6> trainingEndTimelines{"training_won",     "training_coach", "training_lane",
                                                   "training_juggler", "training_line",  "training_goal"};
    static constexpr Names<4> freeKickTimeline{"freekick_gk", "freekick_gk_left", "freekick_gk_middle",
                                               "fight"};
    static constexpr Names<2> meetTimelines{"meet_teammate", "meet_headliner"};

private:
    static constexpr Names<1> admissionTimelines{"admission_1"};
    static constexpr Names<2> nationalTimeline{"tifo", "national_show_flag"};
    static constexpr Names<4> kickOffTimelines{"admission_2", "kickoff_word", "kickoff_face",
                                               "kickoff_whistle"};
    static constexpr Names<4> endMatchWinTimelines{"w1", "win_fans", "win2", "win_keeper"},
        awayWinTimelines{"w1", "win_fans_away", "win2", "win_keeper"};
    static constexpr Names<2> endMatchFlatTimelines{"d1", "draw2"};
    static constexpr Names<1> endMatchLoseTimelines{"ef2"};
    static constexpr Names<2> olympicGoldMedalTimelines{"cup_2nd_medal", "olympic_gold_medal"};
    static constexpr Names<2> endLeagueTimeline{"endleague", "endleague2"};
    static constexpr Names<2> leaveMatchTimelines{"l1", "l2"}, leaveAwayTimelines{"l1_away", "l2_away"};
    static constexpr std::string_view hattrickTimeline = "hattrick";
    static constexpr std::string_view endCup2ndTimeline = "end_fail2";
    static constexpr std::string_view endCupKneelTimeline = "kneel";
    static constexpr std::string_view endCupManagerComfortTimeline = "manager_comfort";
    static constexpr std::string_view pvpPreMatchFoundTimeline = "pvp_pre_match_found";
    static constexpr std::string_view pvpPreMatchSearchTimeline = "pvp_pre_match_search";
    static constexpr Names<3> pvpPostMatchTimelines{"pvp_post_match_lost", "pvp_post_match_drawn",
                                                    "pvp_post_match"};
};
