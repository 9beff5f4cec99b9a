/*
 * Checks what surroundings a match gets: ground, light, weather, grass, seat colours and kits, and
 * the measures of the pitch. The tests set up a match in GameDataEffective and call
 * SceneSetting::GetStadiumbyLevel before they ask StadiumStatus and ClimateController, also where
 * they have no use for the returned path. For duels the same questions are asked from both sides,
 * since each player's game works out the answers by itself.
 */
#include "game/level/SceneSetting.h"

#include <gtest/gtest.h>

#include <set>
#include <tuple>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Colors.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "tests/game/OpenedGame.h"

using Climate = ClimateController::Climate;

TEST(SceneSetting, GroundAndWeatherFollowTheMatch) {
    OpenedGame game;
    game.ReachStartPage();
    PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    ASSERT_TRUE(match.SetupForSeason(10));
    // A copy of the opponent's club takes its place, so the cases can change its ground and
    // colours without touching the loaded table.
    PZ::GameData::Club host = *match.OppoClub;
    match.OppoClub = &host;
    // Away from home the opponent's ground counts, which is the one that the cases vary.
    match.Scene->IsHome = false;

    // Climate 4 gives rain and grass 4, while 5 gives snow and grass 5 for a club that has snow.
    // For one without, climate 7 ends as a dry night. Training shows that the named ground also
    // overrules the climate: 3 means night elsewhere and day there.
    const struct {
        const char* what;
        const char* home;    // the club's ground
        const char* named;   // by the scene
        int climate;
        bool hasSnow;
        const char* stadium;
        int light;
        Climate fall;
        int grass;   // 0: any dry one
    } cases[] = {
        {"the club's ground", "s2", "", 3, false, "s2", StadiumStatus::Night, Climate::None, 0},
        {"a ground that is no more", "s1", "", 4, false, "s2", StadiumStatus::Cloudy, Climate::Rain, 4},
        {"snow", "s2", "", 5, true, "s2", StadiumStatus::Cloudy, Climate::Snow, 5},
        {"no snow in the south", "s2", "", 7, false, "s2", StadiumStatus::Night, Climate::None, 0},
        {"training is by day", "s2", "city_training", 3, false, "city_training", StadiumStatus::Day,
         Climate::None, 2},
        {"a ground that does not ship", "s2", "worldcup_1930", 1, false, "s2", StadiumStatus::Day,
         Climate::None, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // Both fields get the same ground, so the result does not depend on which of them is read.
        host.HomeStadium = host.HomeStadiumNew = one.home;
        host.Snow = one.hasSnow;
        match.Scene->StadiumType = one.named;
        match.Scene->Climate = one.climate;
        match.Scene->Grass = 0;
        EXPECT_EQ(SceneSetting::GetStadiumbyLevel(10), std::string("Scenes/stadiums/") + one.stadium);
        EXPECT_EQ(StadiumStatus::TargetStatus(), one.light);
        EXPECT_EQ(ClimateController::TargetClimate(), one.fall);
        const int grass = StadiumStatus::GrassIndex();
        // A case with 0 accepts any grass from 1 to 3; the others name the exact one.
        EXPECT_TRUE(one.grass ? grass == one.grass : grass >= 1 && grass <= 3) << grass;
    }

    // Open colours: the default, a kit that has no table, and one too dark for the chairs.
    constexpr rt::Color open{0, 0, 0, 0}, red{1, 0, 0};
    // An alpha of 0 marks a colour as open. The first is set and stays red whatever its config
    // says; the other three are filled in by the configs -1, 2 and 0, which give the three hex
    // colours below in this order.
    host.StadiumColors = {red, open, open, open};
    host.StadiumColorConfigs = {1, -1, 2, 0};
    host.AvatarId = 987654;
    match.Scene->StadiumType = "s2";
    // The path is not needed here; the call is what works out the colours read below.
    SceneSetting::GetStadiumbyLevel(10);
    const std::vector wanted{red, rt::Color::Hex(0x59B1BC), rt::Color::Hex(0xFFFFFF),
                             rt::Color::Hex(0x405B84)};
    EXPECT_EQ(SceneSetting::CustomStadiumColors(), wanted);
}

/// Ada has id 1, Bo 2. Each tells sky, rain, grass, and what she and he wear.
TEST(SceneSetting, BothPlayersOfADuelSeeTheSame) {
    OpenedGame game;
    game.ReachStartPage();
    std::vector<const PZ::GameData::Club*> nations;
    // Goes by reference, since the test compares addresses: a club is taken only if it is the very
    // record that stands for its nation.
    for (const PZ::GameData::Club& club : PZ::GameData::Loaded().Clubs)
        if (PZ::GameData::GetNationalTeam(club.Nation, false) == &club) nations.push_back(&club);
    ASSERT_GT(nations.size(), 20u);

    std::set<std::tuple<int, Climate, int>> days;
    // Plays one side of a duel: it stores that player's id and nation, builds the message that
    // announces the opponent, and returns what this side would see.
    const auto seenBy = [&](int player, const PZ::GameData::Club& own, const PZ::GameData::Club& other,
                            int duel) {
        Srv::AccoutInfo account;
        account.set_playerid(player);
        AccountInfoSave::RefreshAccountInfo(account);
        PlayerSetting::SetNationality(own.Nation);
        Srv::PvpMatchFound found;
        found.set_match_id(duel);
        // With the ids 1 and 2, 3 - player is the other one.
        found.mutable_opponent()->set_uid(std::to_string(3 - player));
        found.mutable_opponent()->mutable_profile()->set_nationclub(other.AvatarId);
        EXPECT_TRUE(PZ::GameDataEffective::SetupForRealPvP(&found, 100));
        const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
        SceneSetting::GetStadiumbyLevel(match.MatchSceneId);
        const std::tuple day(StadiumStatus::TargetStatus(), ClimateController::TargetClimate(),
                             StadiumStatus::GrassIndex());
        days.insert(day);
        std::pair kits(match.MyTeamAvatarId, match.OppoTeamAvatarId);
        const auto shirt = [](int kit) { return TeamAvatarHelper::GetTeamCoatShortColor(kit).first; };
        // The two shirts have to be clearly apart in colour, also when a nation meets itself.
        EXPECT_GT(Common::Util::DistanceOfRGB(shirt(kits.first), shirt(kits.second), 1), 0.35f);
        // Each side names its own kit first. Swapping them for Bo puts Ada's kit first in both
        // results, so that they can be compared.
        if (player == 2) std::swap(kits.first, kits.second);
        return std::tuple(day, kits);
    };
    // Takes every ordered pair of nations, which is at least 441. The match id changes with the
    // outer loop, so the days can vary.
    for (size_t place = 0; place < nations.size(); ++place)
        for (const auto* other : nations) {
            const int duel = static_cast<int>(place);
            EXPECT_EQ(seenBy(1, *nations[place], *other, duel), seenBy(2, *other, *nations[place], duel))
                << nations[place]->Nation << " against " << other->Nation;
        }
    // Without this, a game that gave each duel the same day would pass as well.
    EXPECT_GT(days.size(), 5u);
}

TEST(SceneSetting, EveryMatchOfTheCareerCanBeEnteredFromTheMap) {
    OpenedGame game;
    game.ReachStartPage();
    PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // Loops over a copy of the scenes, so nothing that the calls below do to the tables can upset
    // the loop.
    for (const PZ::GameData::Scene& scene : std::vector(PZ::GameData::GetScenes())) {
        // The order is that of a player: progress, the signed offer, the map, then the match. The
        // ground must already be ready when the match asks for it.
        GameProgress::SetProgress(scene.Id);
        SceneHelper::SignFirstOffer();
        SceneHelper::SwitchToMainMenu();   // fetches the larger grounds in time
        ASSERT_TRUE(match.SetupForSeason(scene.Id)) << scene.Id;
        const std::string stadium = SceneSetting::GetStadiumbyLevel(scene.Id);
        ASSERT_TRUE(Common::ResourcesManager::Instance().CheckAssetIsReady(stadium)) << scene.Id << stadium;
    }
}

TEST(Court, LinesBelongToThePitchAndNotToTheGoal) {
    // The pitch reaches 55 along x and 36 along z, lines included. The point (60, 0, 40) is 5 and
    // 4 beyond, and the root of 25 + 16 is 6.403. Behind the goal line a point counts as in the
    // goal at height 1 in the middle, but not at height 0 and not 3.73 to the side.
    const struct {
        rt::Vec3 point;
        float distance;
        bool isInGoal;
    } cases[] = {{{55, 0, 36}, 0, false}, {{60, 0, 40}, 6.403f, false}, {{-56, 1, 0}, 1, true},
                 {{-55, 1, 0}, 0, false}, {{-56, 0, 0}, 1, false},      {{56, 1, 3.73f}, 1, false}};
    for (const auto& [point, distance, isInGoal] : cases) {
        EXPECT_EQ(Court::IsPointInCourt(point), distance == 0) << point.x;
        EXPECT_NEAR(Court::OutCourtDistance(point), distance, 0.001f) << point.x;
        EXPECT_EQ(Court::IsPointInGoal(point), isInGoal) << point.x;
    }
}
