#pragma once

#include <array>

#include "game/level/activities/ActivityManager.h"

/// Ranks won legendary matches, which follow the career's last match.
class LegendaryMatchManager : public ActivityManager<LegendaryMatchConfig, LegendaryMatchManager> {
public:
    bool Available() const override;
    bool CheckPrompt() const override;
};

/// Ranks players by the stars of their won matches.
class StarTournamentManager : public ActivityManager<StarTournamentConfig, StarTournamentManager> {
public:
    bool Available() const override;
};

/// Ranks guilds by the same stars.
class TeamTournamentManager : public ActivityManager<TeamTournamentConfig, TeamTournamentManager> {
public:
    bool Available() const override;
};

/// All four together, and the server's news of them.
namespace Activities {

/// Carnival, legendary match, star tournament, team tournament.
std::array<Activity*, 4> All();
/// The two that count stars.
std::array<Activity*, 2> Tournaments();
void Register();

/// Test rounds or real ones from now on. Forgets all that is stored of those, and asks anew.
void SwitchActivityDebug(bool debug);

}   // namespace Activities
