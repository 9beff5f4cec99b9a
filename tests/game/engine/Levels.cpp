/*
 * Follows level data from a packed blob to the match configuration the engine receives. One helper
 * fills the static level store with flatbuffers and a text header, another makes players; the
 * tests then load levels by id and convert them together with the global player list. Because
 * store and list are shared, a test sets what it needs before it loads or converts. Two tests
 * stand apart from the store: one on changing a flatbuffer in place, one on deriving roles from
 * places in a formation.
 */
#include <gmock/gmock.h>

#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "tests/TestGame.h"

namespace {

using testing::ElementsAre;

/// Three levels; the second has lost its last eight bytes.
void FillStore() {
    std::vector<uint8_t> blob;
    std::string header = "id,offset,length\n";
    // The sign picks the kind of table: 7 and 8 become levels, -3 a cutscene, and loading is
    // expected to tell them apart by the id alone.
    for (const int id : {7, 8, -3}) {
        flatbuffers::FlatBufferBuilder builder;
        const PZLevel::Vector3 ball(10, 0.11f, -5), player(20, 0, 3);
        if (id > 0) {
            // The player and the vector are finished before the level's builder opens, as
            // flatbuffers does not allow nested building. Both teams then share the one vector by
            // its offset.
            PZLevel::LevelPlayerDataBuilder one(builder);
            one.add_StartPosition(&player);
            one.add_FormationPosition(&player);
            const auto players = builder.CreateVector(std::vector{one.Finish()});
            PZLevel::LevelDataBuilder level(builder);
            level.add_BallPosition(&ball);
            level.add_Team1Players(players);
            level.add_Team2Players(players);
            level.add_Team2DatabaseId(25);
            builder.Finish(level.Finish());
        } else {
            PZLevel::CineDataBuilder cine(builder);
            cine.add_BallPosition(&ball);
            cine.add_CineCameraPos(&ball);
            builder.Finish(cine.Finish());
        }
        // Header and blob use the same shortened length, so level -3 still begins exactly where
        // its offset says and only level 8 is damaged.
        const size_t length = builder.GetSize() - (id == 8 ? 8 : 0);
        header += rt::Format("{0},{1},{2}\n", id, blob.size(), length);
        blob.insert(blob.end(), builder.GetBufferPointer(), builder.GetBufferPointer() + length);
    }
    // The animation names mix both line endings and close with a newline, which is why an empty
    // third name is expected later.
    LoadLevelData::Fill(blob, header, "idle\r\nwalk\n");
}

Common::PlayerData Man(int id, int team, int order) {
    Common::PlayerData man;
    man.Id = id;
    man.TeamId = team;
    man.FormationOrder = order;
    return man;
}

}   // namespace

TEST(Levels, ABrokenOneIsRefusedByNameAndTheOthersLoad) {
    TestGame game;
    game.ExpectError("level 8 cannot be used");
    FillStore();
    // The refused level keeps its id in the list, so being listed does not mean that LoadLevel
    // succeeds.
    EXPECT_THAT(LoadLevelData::GetLevelIDInBuff(), ElementsAre(7, 8, -3));
    EXPECT_EQ(game.Log().Count("level 8 cannot be used"), 1);
    EXPECT_TRUE(LoadLevelData::LoadLevel(7).Level());
    EXPECT_TRUE(LoadLevelData::LoadLevel(-3).Cine());
    EXPECT_THROW(LoadLevelData::LoadLevel(8), rt::Error);
    EXPECT_THAT(LoadLevelData::Anims(), ElementsAre("idle", "walk", ""));
}

TEST(Levels, OnlyFieldsThatAreStoredCanBeChanged) {
    // Stores one value, tries to overwrite it in place, and returns whether that worked together
    // with the value read afterwards.
    const auto change = [](int stored, int wanted) {
        flatbuffers::FlatBufferBuilder builder;
        PZLevel::LevelDataBuilder fields(builder);
        fields.add_AiVersion(stored);
        builder.Finish(fields.Finish());
        auto* level = flatbuffers::GetMutableRoot<PZLevel::LevelData>(builder.GetBufferPointer());
        const bool isChanged = level->mutate_AiVersion(wanted);
        return std::pair(isChanged, level->AiVersion());
    };
    EXPECT_EQ(change(105, 110), std::pair(true, 110));
    EXPECT_EQ(change(104, 110), std::pair(false, 104));   // a default is not stored
    // Even writing the value that is already read back reports false: the result tells whether the
    // field is stored, not whether the level now holds the wanted value.
    EXPECT_EQ(change(104, 104), std::pair(false, 104));
}

TEST(Levels, BecomeMatchesInTheEnginesAxes) {
    TestGame game;
    game.ExpectError("level 8 cannot be used");
    FillStore();
    // The own men are listed against their formation order, 4 before 2, so taking the first in the
    // list would give 301 instead of 302.
    Common::MatchData::Players() = {Man(301, 1, 4), Man(302, 1, 2), Man(401, 11, 1)};
    MatchSettings settings;
    // The negative value leaves no line behind: the own player's text below holds just the pass
    // weight, and the opponent gets neither.
    settings.heroLines = {{"ai_pass_weight", 0.5f}, {"min_shot_odds", -1.0f}};
    const LevelView level = LoadLevelData::LoadLevel(7);
    const auto config =
        LoadLevelData::LevelConfig2MatchConfig(*level.Level(), 0.2f, {105, 0}, true, 7, settings);

    // The second and third axes change places: the stored (10, 0.11, -5) becomes (10, -5, 0.11),
    // with the height last.
    EXPECT_THAT(config.ball_position(), ElementsAre(10, -5, 0.11f));
    const auto& own = config.team_data(0).players(0);
    const auto& opponent = config.team_data(1).players(0);
    EXPECT_EQ(own.playerid(), 302);        // first by his place in the formation
    EXPECT_EQ(opponent.playerid(), 401);   // team ids end at 11
    EXPECT_THAT(own.start_position(), ElementsAre(20, 3, 0));
    // Both teams are stored at (20, 0, 3), which turns into (20, 3, 0). The opponent is then
    // mirrored through the centre, so both ground axes change sign and the height stays.
    EXPECT_THAT(opponent.start_position(), ElementsAre(-20, -3, 0));
    EXPECT_EQ(own.configstring(), "\"ai_pass_weight\" \"0.5\"\n");
    EXPECT_EQ(opponent.configstring(), "");
    EXPECT_EQ(own.role(), 8);   // AM, by his place
    // Missing shot parameters still give three zeros, while a missing momentum leaves its list
    // empty.
    EXPECT_THAT(config.shootparam(), ElementsAre(0, 0, 0));
    EXPECT_EQ(config.ball_momentum_size(), 0);
}

TEST(Levels, AManWithoutAPlaceIsLeftOutAndTheHeroStaysHimself) {
    TestGame game;
    game.ExpectError("player 0 has no place");
    Common::MatchData::Players() = {Man(301, 1, 1), Man(302, 1, 2)};
    flatbuffers::FlatBufferBuilder builder;
    const PZLevel::Vector3 place;
    std::vector<flatbuffers::Offset<PZLevel::LevelPlayerData>> players;
    for (const PZLevel::Vector3* start : {static_cast<const PZLevel::Vector3*>(nullptr), &place}) {
        PZLevel::LevelPlayerDataBuilder man(builder);
        // Without this call the field is absent from the table and reads back as null, which
        // differs from a start at the origin such as the second man has.
        if (start) man.add_StartPosition(start);
        man.add_FormationPosition(&place);
        players.push_back(man.Finish());
    }
    const auto team = builder.CreateVector(players);
    PZLevel::LevelDataBuilder level(builder);
    level.add_BallPosition(&place);
    level.add_Team1Players(team);
    // This index counts the stored players. Once player 0 is left out, the same man stands at
    // index 0 of the configuration, so the hero's index has to be moved along with him.
    level.add_HeroId(1);
    builder.Finish(level.Finish());
    const auto config = LoadLevelData::LevelConfig2MatchConfig(
        *flatbuffers::GetRoot<PZLevel::LevelData>(builder.GetBufferPointer()), 0, {105, 0}, true, 7, {});
    ASSERT_EQ(config.team_data(0).players_size(), 1);
    // It is 302, not 301: the man left out still uses up his turn in the formation order.
    EXPECT_EQ(config.team_data(0).players(config.heroid()).playerid(), 302);
}

TEST(Formation, GivesRolesByPlace) {
    struct Case {
        const char* what;
        std::vector<Common::FormationEntry> entries;
        std::vector<int> roles;
    };
    // An entry is a role, -1 when still open, and a place. In these cases x grows from the own
    // goal line at -1 towards the other goal, and y is positive on the left.
    const Case cases[] = {
        {"left midfield, striker, right back",
         {{-1, {0.1f, 0.7f}}, {-1, {0.7f, -0.9f}}, {-1, {-0.3f, -0.7f}}},
         {6, 9, 3}},
        {"on his goal line he is the keeper", {{-1, {-0.96f, 0.02f}}}, {0}},
        {"a little off it he is not", {{-1, {-0.9f, 0}}}, {1}},
        {"there is a keeper already", {{0, {0, 0}}, {-1, {-1, 0}}}, {0, 1}},
        {"the first of eleven always is",
         std::vector<Common::FormationEntry>(11, {-1, {0.9f, 0}}),
         {0, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9}},
    };
    for (const auto& [what, entries, roles] : cases) {
        SCOPED_TRACE(what);
        Common::Formation formation{entries, ""};
        // Arrange writes the roles into the entries themselves, so they are read back from the
        // same formation.
        formation.Arrange(false, true);
        std::vector<int> given;
        for (const auto& entry : formation.Entrys) given.push_back(entry.Role);
        EXPECT_EQ(given, roles);
    }
    // The tags count from 1 although the entries count from 0, and places are printed with two
    // decimals. Role 0 is written as GK and 5 as CM.
    Common::Formation two{{{0, {0.5f, -0.25f}}, {5, {0, 0}}}, ""};
    EXPECT_EQ(two.ToString(),
              "<p1>\n<position>0.50,-0.25</position>\n<role>GK</role>\n</p1>\n"
              "<p2>\n<position>0.00,0.00</position>\n<role>CM</role>\n</p2>\n");
}
