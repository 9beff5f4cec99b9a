/*
 * Registers the activities and then, each under a fixed name, the component classes of their menu
 * entries and windows and of the boards.
 */
#include "game/online/activities/Register.h"

#include "game/online/activities/UI_Activity.h"
#include "game/online/activities/Win_CommonLeaderboard.h"
#include "game/online/boards/UI_Ranking.h"
#include "runtime/scene/Registry.h"

void RegisterActivities() {
    Activities::Register();
    // Most of these activity classes are aliases of `OfActivity` instances, so the short name
    // exists at run time only as this string. A further alias needs a line of its own here.
    rt::Register<UI_Carnival>("UI_Carnival");
    rt::Register<UI_LegendaryMatch>("UI_LegendaryMatch");
    rt::Register<UI_StarTournament>("UI_StarTournament");
    rt::Register<UI_TeamTournament>("UI_TeamTournament");
    rt::Register<Win_CarnivalPrompt>("Win_CarnivalPrompt");
    rt::Register<Win_LegendaryMatchPrompt>("Win_LegendaryMatchPrompt");
    rt::Register<Win_StarTournamentPrompt>("Win_StarTournamentPrompt");
    rt::Register<Win_TeamTournamentPrompt>("Win_TeamTournamentPrompt");
    rt::Register<Win_CarnivalProgress>("Win_CarnivalProgress");
    rt::Register<Win_StarTournamentProgress>("Win_StarTournamentProgress");
    rt::Register<Win_CommonLeaderboard>("Win_CommonLeaderboard");
    rt::Register<Win_CommonReward>("Win_CommonReward");

    rt::Register<UI_BoardRow>("UI_BoardRow");
    rt::Register<UI_BoardList>("UI_BoardList");
    rt::Register<UI_Ranking>("UI_Ranking");
    rt::Register<UI_RankingTab>("UI_RankingTab");
    rt::Register<Win_RankPlayerMenu>("Win_RankPlayerMenu");
}
