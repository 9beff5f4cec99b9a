/*
 * Fills in what is fixed for each of the four activities and ties the fields of the reward records
 * to their saved names. Each constructor hands its base a ready ActivityConfig with tag, opcodes
 * and windows, while the round's id, times, entries and rewards keep their defaults. The tag must
 * match a row in the table of ActivitySave, which throws for another. DebugMode is one value for
 * all four and is read anew with each request.
 */
#include "game/net/activities/ActivityConfig.h"

#include "game/foundation/windows/WindowID.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Statics.h"

namespace WindowID = Common::WindowID;

// The text is the key and the pointer is the member it belongs to, so a member can be renamed
// freely, but a changed text no longer matches data that uses the old one.
void CommonReward::Describe(rt::Fields<CommonReward>& saved) {
    saved("type", &CommonReward::type);
    saved("amount", &CommonReward::amount);
}

void ActivityEntry::Describe(rt::Fields<ActivityEntry>& saved) {
    saved("objective", &ActivityEntry::objective);
    saved("rewards", &ActivityEntry::rewards);
}

void ActivityEntries::Describe(rt::Fields<ActivityEntries>& saved) {
    saved("entries", &ActivityEntries::entries);
}

void ActivityRewards::Describe(rt::Fields<ActivityRewards>& saved) {
    saved("rewards", &ActivityRewards::rewards);
}

// Hands out a reference, so assigning to the result switches the mode for the next request.
int& ActivityConfig::DebugMode() {
    static rt::Static<int> mode;
    return *mode;
}

// The only constructor that sets Collecting, without which CollectionChanged and RewardStepChanged
// return at once. Ranking stays true by default, so a score is kept as well.
CarnivalConfig::CarnivalConfig()
    : ActivityConfig{.Tag = "carnival",
                     .Collecting = true,
                     .CodeLoad = Srv::CARNIVAL_LOAD,
                     .CodeScoreChange = Srv::CARNIVAL_SCORE_CHANGE,
                     .CodeLeaderboard = Srv::CARNIVAL_LEADERBOARD,
                     .CodeUnclaimed = Srv::CARNIVAL_UNCLAIMED,
                     .CodeClaim = Srv::CARNIVAL_CLAIM,
                     .CodeForceSettle = Srv::CARNIVAL_FORCE_SETTLE,
                     .WinIDProgress = WindowID::Win_CarnivalProgress,
                     .WinIDPrompt = WindowID::Win_CarnivalPrompt} {}

// The opcodes are called CHAMPION_LEAGUE here, but the save finds the activity by its tag.
// WinIDProgress keeps its default.
LegendaryMatchConfig::LegendaryMatchConfig()
    : ActivityConfig{.Tag = "legendary_match",
                     .CodeLoad = Srv::CHAMPION_LEAGUE_LOAD,
                     .CodeScoreChange = Srv::CHAMPION_LEAGUE_SCORE_CHANGE,
                     .CodeLeaderboard = Srv::CHAMPION_LEAGUE_LEADERBOARD,
                     .CodeUnclaimed = Srv::CHAMPION_LEAGUE_UNCLAIMED,
                     .CodeClaim = Srv::CHAMPION_LEAGUE_CLAIM,
                     .CodeForceSettle = Srv::CHAMPION_LEAGUE_FORCE_SETTLE,
                     .WinIDPrompt = WindowID::Win_LegendaryMatchPrompt} {}

// Names a progress window while Collecting stays false: the two are set independently.
StarTournamentConfig::StarTournamentConfig()
    : ActivityConfig{.Tag = "star_tournament",
                     .CodeLoad = Srv::STAR_TOURNAMENT_LOAD,
                     .CodeScoreChange = Srv::STAR_TOURNAMENT_SCORE_CHANGE,
                     .CodeLeaderboard = Srv::STAR_TOURNAMENT_LEADERBOARD,
                     .CodeUnclaimed = Srv::STAR_TOURNAMENT_UNCLAIMED,
                     .CodeClaim = Srv::STAR_TOURNAMENT_CLAIM,
                     .CodeForceSettle = Srv::STAR_TOURNAMENT_FORCE_SETTLE,
                     .WinIDProgress = WindowID::Win_StarTournamentProgress,
                     .WinIDPrompt = WindowID::Win_StarTournamentPrompt} {}

TeamTournamentConfig::TeamTournamentConfig()
    : ActivityConfig{.Tag = "team_tournament",
                     .CodeLoad = Srv::TEAM_TOURNAMENT_LOAD,
                     .CodeScoreChange = Srv::TEAM_TOURNAMENT_SCORE_CHANGE,
                     .CodeLeaderboard = Srv::TEAM_TOURNAMENT_LEADERBOARD,
                     .CodeUnclaimed = Srv::TEAM_TOURNAMENT_UNCLAIMED,
                     .CodeClaim = Srv::TEAM_TOURNAMENT_CLAIM,
                     .CodeForceSettle = Srv::TEAM_TOURNAMENT_FORCE_SETTLE,
                     .WinIDPrompt = WindowID::Win_TeamTournamentPrompt} {}
