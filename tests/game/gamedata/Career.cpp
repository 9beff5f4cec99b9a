/*
 * Checks the rules of a career against the tables that ship: clubs, opponents, results, stars,
 * difficulty and daily chapters. A CareerGame starts with a given nation, progress, season and
 * club, and the tests then change the save or settings and ask the rules again. Some tests pin
 * single numbers, while others walk through all nations, clubs and scenes and name the match in
 * which a rule breaks.
 */
#include <gtest/gtest.h>

#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/assets/Settings.h"
#include "tests/game/gamedata/CareerGame.h"

using namespace PZ;
using namespace PZ::GameData;

namespace {

TEST(Career, OldSavesMoveToTodaysClubs) {
    struct Case {
        const char* what;
        CareerGame::Player player;
        const char* club;
    };
    // The fields of a player are nation, progress, season and club. With no club at progress 5 he
    // gets the youth team, at 12 he has outgrown it for a reserve side, and in season 2 a reserve
    // side gives way to its main club.
    const Case cases[] = {
        {"renamed", {"England", 12, 1, "Club_EnglishA_Harwick"}, "Club_EnglishA_HarwickTown"},
        {"beginner", {"England", 5, 1, ""}, "Club_Youth_Team"},
        {"left the youth team", {"England", 12, 1, "Club_Youth_Team"}, "Club_Reserve_EnglishA_HarwickTown"},
        {"grew out of the reserves",
         {"England", 25, 2, "Club_Reserve_GermanA_Falkwede"},
         "Club_GermanA_Falkwede"},
    };
    for (const auto& [what, player, club] : cases) {
        SCOPED_TRACE(what);
        // The old club is written to the save before the constructor calls Init(), so the move has
        // already happened when the save is read below.
        CareerGame game(player);
        EXPECT_EQ(EasySave::GetString("season_club", ""), club);
    }
}

TEST(Career, TheDisplacedClubIsOneThatThePlayerNeverMeets) {
    CareerGame game({"Spain", 25, 2, "Club_SpanishA_Costabrea"});
    const Competition& league = *GetCompetitionById("Comp_SpanishLeagueA");
    const Competition& cup = *GetCompetitionById(league.ChampionCupCompetitionId);
    // With an empty id the comparisons below would hold for every club and prove nothing.
    EXPECT_NE(DisplacedSeasonClubId(), "");
    for (const Scene* scene : GetScenesBySeason(2)) {
        // ClubOrderId is a place in the list of the match's own competition, so a champion cup
        // match has to be looked up in the cup and the others in the league. Each competition has
        // a displaced club of its own.
        if (IsClubChampionCupMatch(*scene)) {
            EXPECT_NE(cup.Clubs[scene->ClubOrderId], DisplacedSeasonChampionCupClubId());
        } else if (scene->MatchType == MatchType::league || IsLeagueCupMatch(*scene)) {
            EXPECT_NE(league.Clubs[scene->ClubOrderId], DisplacedSeasonClubId());
        }
    }
}

/// Each nation and each club plays every match in a competition, against somebody else, and no error is
/// logged.
TEST(Career, IsPlayableWithEveryNationAndClub) {
    CareerGame game;
    const auto expectPlayable = [](const Scene& scene, const std::string& own) {
        const Club *mine = GetMyClubByScene(scene), *other = GetOppoClubByScene(scene, false);
        // A failed ASSERT leaves just this lambda. That keeps the null pointers from being read
        // below, and the loops go on with the next match.
        ASSERT_TRUE(mine && other) << own << " in match " << scene.Id;
        EXPECT_EQ(mine->Id, own) << "in match " << scene.Id;
        EXPECT_NE(other->Id, own) << "in match " << scene.Id;
    };
    for (const Nation& nation : Loaded().Nations) {
        PlayerSetting::SetNationality(nation.Id);
        for (const Scene& scene : GetScenes())
            if (IsNationalType(scene.MatchType)) expectPlayable(scene, "National_" + nation.Id);
    }
    for (const Season& season : Loaded().Seasons) {
        GameProgress::SetSeasonID(season.Id);
        for (const Club& club : Loaded().Clubs) {
            const bool isAcademy = club.Id == YouthTeamId || club.Id == ReservesTeamId;
            // The comparison picks the clubs that fit the season. In season 1 those without a
            // mother club are skipped, which leaves the reserve sides; in later seasons those with
            // one are skipped.
            if (club.IsNationalTeam() || isAcademy || club.MotherClubId.empty() == (season.Id == 1)) continue;
            EasySave::SetString("season_club", club.Id);
            ChooseSeasonClub(&season, 0, club.EnumIndex);
            for (const Scene* scene : GetScenesBySeason(season.Id))
                if (IsFormalMatch(*scene) && !IsNationalType(scene->MatchType))
                    expectPlayable(*scene, club.Id);
        }
    }
}

/// England's players are Great Britain's, too. And whoever stands in comes once in a tournament.
TEST(Career, NoNationMeetsItselfOrAStandInTwice) {
    CareerGame game;
    const auto players = [](const Club& team) {
        return team.Nation == "United_Kingdom" ? std::string("England") : team.Nation;
    };
    for (const Nation& nation : Loaded().Nations) {
        PlayerSetting::SetNationality(nation.Id);
        std::vector<std::pair<const Scene*, const Club*>> met;
        for (const Scene& scene : GetScenes()) {
            if (!IsNationalType(scene.MatchType)) continue;
            const Club* other = GetOppoClubByScene(scene, false);
            EXPECT_NE(players(*other), players(*GetMyClubByScene(scene))) << "in match " << scene.Id;
            // Meeting the same team again is allowed in another season, in another tournament, or
            // at the same ClubOrderId, as in a second leg. It is an error when two different
            // places of one tournament turn out to be the same team.
            for (const auto& [match, opponent] : met)
                EXPECT_FALSE(match->SeasonId == scene.SeasonId && match->ClubOrderId != scene.ClubOrderId &&
                             IsSameNationMatch(match->MatchType, scene.MatchType) && opponent == other)
                    << nation.Id << " meets " << other->Id << " in " << match->Id << " and " << scene.Id;
            met.emplace_back(&scene, other);
        }
    }
    for (const Scene& scene : GetInstanceScenes()) {   // the women's
        const auto& teams = GetCompetitionById(scene.CompId)->Clubs;
        const auto playersAt = [&](int place) {
            // A negative place turns into a huge index, for which at() throws instead of reading
            // outside the list.
            return players(*GetClubById(teams.at(static_cast<size_t>(place))));
        };
        EXPECT_NE(playersAt(scene.MyClubOrderId), playersAt(scene.ClubOrderId)) << "in match " << scene.Id;
    }
}

TEST(Career, ResultsBeforeASceneStayWithinItsSeason) {
    CareerGame game;
    const auto& scenes = GetScenes();
    const Scene &first = scenes[20], &fourth = scenes[23], &sixth = scenes[25];   // won? draw, win, win, loss
    // The counts look at the matches before the given one, not at that match itself, and stop
    // where the season begins. Nothing of the season precedes scenes[20], so its count is 0.
    EXPECT_EQ(GetSceneWinCombo(first, {}), 0);
    // Before scenes[23] come a win, a draw and a win. Going back, the draw ends the run of wins at
    // 1, but all three are unbeaten.
    EXPECT_EQ(GetSceneWinCombo(fourth, {}), 1);
    EXPECT_EQ(GetSceneUnbeatenCombo(fourth), 3);
    EXPECT_EQ(GetSceneLoseCombo(sixth), 1);
    // Three matches are asked for, but only one of this season lies before scenes[21], and it was
    // won.
    EXPECT_EQ(GetRecentWinLose(scenes[21], 3, true), 1);
    EXPECT_EQ(GetSceneWinCombo(fourth, true), 0);   // the match before was away
    EXPECT_EQ(GetSeasonRemainRound(scenes[58]), 0);
}

TEST(Career, KindsOfMatches) {
    CareerGame game;
    game->ExpectError("Missing scene id 999");
    MatchMode duel;
    // The mode overrules the table: scene 1 is a training by itself, but in a duel it counts as a
    // formal match and its ground is no training ground.
    duel.InPvP = true;
    EXPECT_TRUE(IsTraining(1));
    EXPECT_FALSE(IsTraining(1, duel));
    EXPECT_TRUE(IsFormalMatch(1, duel));
    EXPECT_FALSE(IsTrainingStaduim(1, duel));
    EXPECT_TRUE(IsNationalMatch(GetScenes()[0], duel));
    EXPECT_TRUE(IsCupFinal(GetScenes()[59]));
    EXPECT_TRUE(Isknockout(GetScenes()[79]));
    EXPECT_FALSE(IsKeeperLevel(11000));
    EXPECT_EQ(GetSceneById(999), nullptr);
    EXPECT_EQ(game->Log().Count("Missing scene id 999"), 1);
}

TEST(Career, StarsOfOldVersionsAreTakenOverOnce) {
    CareerGame game({"England", 20, 1, ""});
    game->ExpectError("No record for scene 0");
    rt::Settings::SetInt("LevelStar1", 5);   // a training gives one at most
    rt::Settings::SetInt("LevelStar9", 2);
    // Scene 1 is credited with 1 of its 5 stars and scene 9 with its 2, which makes 3.
    EXPECT_EQ(Utils::GetAllLevelStarRecordCount(), 3);
    // The old settings have been taken over by now, so a later change to them adds nothing.
    rt::Settings::SetInt("LevelStar9", 3);
    EXPECT_EQ(Utils::GetAllLevelStarRecordCount(), 3);
    EXPECT_EQ(Utils::GetSeasonStarRecordCount(1), 3);
    EXPECT_EQ(Utils::GetSeasonStarRecordCount(2), 0);

    Utils::SetLevelStarRecordCount(0, 3);   // no such scene
    EXPECT_EQ(Utils::GetLevelStarRecordCount(0), 0);
    EXPECT_EQ(Utils::GetAllLevelStarRecordCount(), 3);
}

TEST(Career, DifficultyFollowsTheRank) {
    CareerGame game;
    LevelList list;
    // The list is read as a triangle with rows of one, two, three and four values. Place {1, 2} is
    // the second value of row 2, at index 1 + 1 = 2, which is 21; {3, 4} is at 6 + 3 = 9, which is
    // 43. A row beyond the list gives the last value, and {0, 0} the first.
    list.values = {1, 20, 21, 30, 31, 32, 40, 41, 42, 43};
    struct Case {
        LevelPlace place;
        int value;
    };
    for (auto [place, value] :
         {Case{{0, 1}, 1}, {{1, 2}, 21}, {{0, 3}, 30}, {{3, 4}, 43}, {{5, 6}, 43}, {{0, 0}, 1}})
        EXPECT_EQ(list.At(place), value);

    EasySave::SetString("sum_level_standard_difference1", "900.000");
    // The saved sum alone does not raise the rank. It counts only once videos have been watched,
    // and then gives rank 7.
    EXPECT_EQ(GetCurrentPlayerRank(), 0);   // no video watched yet
    EXPECT_EQ(GetCurrentPlayerRankConfig(false).levelsVariant, -1);
    EasySave::SetInt("video_rewind_count", 3);
    EXPECT_EQ(GetCurrentPlayerRank(), 7);
    EXPECT_GT(GetCurrentPlayerRankConfig(false).offsets.At({0, 1}), 0);
}

TEST(Career, WinsOfTheLastDaysCountWithoutToday) {
    CareerGame game;   // 1 June 2026
    EasySave::SetString("level_up_per_3_day", "20260520:50|20260530:4|20260531:8|20270101:90");
    // 20 May is too long ago and 2027 lies ahead, so two days remain: (4 + 8) / 2 = 6.
    EXPECT_EQ(GetLevelUpPer3Day(), 6);
    UpdateLevelUpPer3Day();
    UpdateLevelUpPer3Day();
    EXPECT_EQ(GetLevelUpPer3Day(), 6);
    // Two updates on one day share an entry, which reaches 2, and the entries out of range are
    // dropped. Today's 2 does not enter the average, which is still 6.
    EXPECT_EQ(EasySave::GetString("level_up_per_3_day", ""), "20260530:4|20260531:8|20260601:2");
}

TEST(Career, ChaptersOfTheDayAreThreeAndStay) {
    CareerGame game;
    const auto today = GetInstanceRotation1(3, false, 4);
    ASSERT_EQ(today.size(), 3u);
    // The first chapter is the day's own from the rotation; the others fill up to three. Asking
    // again on the same day must give the same list.
    EXPECT_EQ(today[0], GetInstanceRotation(3));
    for (int chapter : today) EXPECT_GT(chapter, 4);
    EXPECT_EQ(GetInstanceRotation1(3, false, 4), today);
    // Day 15 is like day 2, so from there on 13 days are taken off: 17 - 13 = 4.
    EXPECT_EQ(GetInstanceRotation(17), GetInstanceRotation(4));   // 14 days, then from the second
    EXPECT_EQ(GetClubTier("Club_Youth_Team"), 7 + 1 - 1);
}

TEST(Career, ALongNameIsCutWithoutHalfAnEmoji) {
    CareerGame game;
    EXPECT_EQ(HeroName(), "Player");
    std::string told;
    OnHeroNameChanged().Add(
        rt::Delegate<std::string>(nullptr, [&](const std::string& name) { told = name; }));
    SetHeroName("ABCDEFGHIJKL\U0001F600");   // an emoji counts four
    // Listeners are told the name as it was entered, while the stored one is cut. The emoji does
    // not fit behind the twelve letters and goes as a whole.
    EXPECT_EQ(told, "ABCDEFGHIJKL\U0001F600");
    EXPECT_EQ(HeroName(), "ABCDEFGHIJKL");
    EXPECT_EQ(PlayerSetting::HeroName(), "ABCDEFGHIJKL");
}

}   // namespace
