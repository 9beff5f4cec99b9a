/*
 * Plays every level and cutscene of the built content through football::Match, from the loaded
 * buffer over the match configuration to the simulation. The data folder is set first, then the
 * players and the level store are loaded, since the conversion draws on them. A level has to halt
 * and a cutscene has to be over within about a thousand frames.
 */
#include <gtest/gtest.h>

#include <set>

#include "football/Match.h"
#include "football/link/ReadSetup.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/engine/ToolShapes.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "runtime/assets/Files.h"
#include "tests/TestGame.h"
#include "tools/common/ShippedMotions.h"

/// Whatever the tables name can be played: the player is soon asked, and cutscenes come to their end.
TEST(ShippedLevels, AskThePlayerSoon) {
    UseShippedMotions();
    TestGame game;
    rt::Folders::SetData(BUILD_DIR "/content");
    Common::MatchData::Load();
    LoadLevelData::InitFlatBuffCache();
    int cutscenes = 0;
    football::Match match;
    for (const int id : LoadLevelData::GetLevelIDInBuff()) {
        SCOPED_TRACE(id);
        const LevelView view = LoadLevelData::LoadLevel(id);
        EngineMessages::MatchConfig config;
        if (view.Cine()) {
            config = LoadLevelData::CineConfig2MatchConfig(*view.Cine());
            config.set_mode(EngineMessages::PlayCine);
            ++cutscenes;
        } else {
            config = LoadLevelData::LevelConfig2MatchConfig(*view.Level(), 0, {105, 0}, true, id, {});
            config.set_mode(EngineMessages::PZ);
            AddToolShapes(config);
            // The score mode is global, so this also catches a value left over from the level
            // before.
            EXPECT_EQ(PZ::GameDataEffective::Now().ScoreMode,
                      view.Level()->OriScore() < view.Level()->TarScore());
        }
        std::set<int> men;
        for (const auto& team : config.team_data())
            for (const auto& man : team.players())
                EXPECT_TRUE(men.insert(man.playerid()).second) << "the game finds a man by his id";
        // One match object serves all levels, so Start has to clear whatever the last one left.
        match.Start(football::ReadSetup(config));
        while (match.Now().frame <= 1000 && match.Now().play.phase == football::Phase::Playing) match.Step();
        // The frame limit ends the loop for a level that never stops; its phase is then still
        // Playing and fails here.
        EXPECT_EQ(match.Now().play.phase, view.Cine() ? football::Phase::Over : football::Phase::Halted);
    }
    // Without these counts an empty store would pass, as the loop would check nothing.
    EXPECT_EQ(cutscenes, 2);
    EXPECT_GE(LoadLevelData::GetLevelIDInBuff().size(), 288u);
}
