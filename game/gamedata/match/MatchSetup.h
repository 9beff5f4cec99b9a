#pragma once

#include "game/gamedata/GameDataEffective.h"
#include "runtime/core/Error.h"

/// The nine set-ups as functions: the context before goes in, the one of the next match comes out.
namespace PZ::MatchSetup {

/// The tables lack something that the match needs.
struct Missing : rt::Error {
    using rt::Error::Error;
};

GameDataEffective ForSeason(GameDataEffective context, int sceneId);
GameDataEffective ForDailyChallenge(GameDataEffective context, bool reverse, int progress, bool enter);
GameDataEffective ForMinigame(GameDataEffective context, int progress);
GameDataEffective ForInstance(GameDataEffective context, int sceneId);
GameDataEffective ForRealPvP(GameDataEffective context, const Srv::PvpMatchFound* found, int timeLimit);
GameDataEffective ForPvPMode(GameDataEffective context, int mode, int level);
GameDataEffective ForSelectLevel(GameDataEffective context, int levelId, int sceneId);
GameDataEffective ForLegendaryMatch(GameDataEffective context, bool forceGenerate);

}   // namespace PZ::MatchSetup
