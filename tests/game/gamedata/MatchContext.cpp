/*
 * Prepares matches of every mode through the setup functions of GameDataEffective and looks at the
 * one context that Now() returns. Since the modes share this object, the tests check what a setup
 * writes and also what it leaves alone. Describe() puts a prepared match into one line, and
 * WholeCareer() gathers such lines for all scenes, so that two runs can be compared as lists of
 * texts. What must outlast a restart goes through the save.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/ui/ThemeManager.h"
#include "tests/game/gamedata/CareerGame.h"

using namespace PZ;
using namespace PZ::GameData;

namespace {

using Context = GameDataEffective;

/// What a player sees of the next match.
std::string Describe(const Context& context) {
    // The last part is the stadium. If the scene names none, it is the home stadium of the side
    // that plays at home, which is the player's club only when IsHome is set.
    return rt::Format("{0}: {1}, {2} ({3}) - {4} ({5}), {6}", context.MatchSceneId, context.Competition->Id,
                      context.MyClub->Id, context.MyTeamAvatarId, context.OppoClub->Id,
                      context.OppoTeamAvatarId,
                      context.Scene->StadiumType.empty()
                          ? (context.Scene->IsHome ? context.MyClub : context.OppoClub)->ActuallyHomeStadium()
                          : context.Scene->StadiumType);
}

/// Plays through all seasons. After the first, the player of a reserve side moves up.
std::vector<std::string> WholeCareer() {
    // The walk overwrites the club in the save, so the first one is kept here and put back at the
    // end.
    const std::string firstClub = EasySave::GetString("season_club", "");
    std::vector<std::string> matches;
    // The loop runs over a copy of the scenes, so nothing a setup does to the list can disturb it.
    for (const GameData::Scene& scene : std::vector(GetScenes())) {
        // The save has to stand at this scene before the club is looked up, chosen and used by the
        // setup.
        GameProgress::SetProgress(scene.Id);
        GameProgress::SetSeasonID(scene.SeasonId);
        // Only reserve sides have a mother club. Once it has been saved, the condition is false
        // for the rest of the career.
        if (const Club* club = GetCurrentSeasonClub(); scene.SeasonId > 1 && !club->MotherClubId.empty())
            EasySave::SetString("season_club", club->MotherClubId);
        ChooseSeasonClub(GetSeasonById(scene.SeasonId), 0, 0);
        EXPECT_TRUE(Context::SetupForSeason(scene.Id)) << scene.Id;
        const Context& context = Context::Now();
        matches.push_back(Describe(context));
        EXPECT_FALSE(context.Scene->Levels.empty()) << matches.back();
        for (int kit : {context.MyTeamAvatarId, context.OppoTeamAvatarId})
            EXPECT_TRUE(Common::Util::IsCsvExist(Common::Util::FileName("teamAvatar/{0}.csv", kit)))
                << matches.back();
        // The other matches are exempt from having two different clubs and two different kits.
        if (!IsFormalMatch(scene)) continue;
        EXPECT_NE(context.MyClub, context.OppoClub) << matches.back();
        EXPECT_NE(context.MyTeamAvatarId, context.OppoTeamAvatarId) << matches.back();
    }
    // Back to the start, so that a second walk on the same save begins like the first.
    GameProgress::SetProgress(1);
    GameProgress::SetSeasonID(1);
    EasySave::SetString("season_club", firstClub);
    return matches;
}

TEST(MatchContext, EveryCareerMatchIsWholeAndTheSameAfterARestart) {
    // The first player starts in a reserve side and so moves up on the way; the others begin in a
    // main club.
    const CareerGame::Player players[] = {
        {"England", 1, 1, "Club_Reserve_EnglishA_HarwickTown"},
        {"Japan", 1, 1, "Club_SpanishA_Costabrea"},
        {"Brazil", 1, 1, "Club_GermanA_Zandermeer"},
        {"Canada", 1, 1, "Club_ItalianA_Portofiorito"},
        {"France", 1, 1, "Club_FrenchA_Belcorre"},
    };
    for (const auto& player : players) {
        SCOPED_TRACE(player.nationality);
        CareerGame game(player);
        const auto before = WholeCareer();
        // Stops here if scenes are missing, since two equally short lists would still compare as
        // equal below.
        ASSERT_EQ(before.size(), 200u);
        // The log is read before the restart, because that replaces the game it is reached
        // through.
        EXPECT_EQ(game->Log().Count("Illegal!"), 0);
        EXPECT_EQ(game->Log().Count("no displacement"), 0);
        game.Restart();
        // The restart keeps only the save, so equal lists mean that no choice hangs on something
        // held in memory.
        EXPECT_EQ(WholeCareer(), before);
    }
}

/// All modes on, all end states set.
Context Marked() {
    // Starts from a copy of the present context and turns on whatever a setup might clear. The 7
    // and the 33 serve as marks: where they are still found afterwards, nothing has written to the
    // field.
    Context context = Context::Now();
    context.IsLegendaryMatch = context.DailyChallenge = context.DailyTraining = context.InInstance = true;
    context.Minigame = context.JigsawActivity = context.InPvP = context.RealPvP = true;
    context.PvPMode = 7;
    context.DailyChallengeQuit = context.MinigameQuit = context.MinigameJustFinished = context.PvPQuit = true;
    context.LastPlayedScene = 33;
    context.PvPAIName = "Someone";
    context.StadiumData = nullptr;
    return context;
}

// Turns the switches into names, so that a failed comparison shows which ones differ.
// DailyChallengeQuit is left out because the test checks it separately for all cases.
std::set<std::string> FlagsOf(const Context& context) {
    std::set<std::string> flags;
    const auto add = [&](bool on, const char* name) {
        if (on) flags.insert(name);
    };
    add(context.IsLegendaryMatch, "legendary");
    add(context.DailyChallenge, "daily");
    add(context.DailyTraining, "training");
    add(context.InInstance, "road");
    add(context.Minigame, "minigame");
    add(context.JigsawActivity, "jigsaw");
    add(context.InPvP, "duel");
    add(context.RealPvP, "real");
    add(context.MinigameQuit, "minigameQuit");
    add(context.PvPQuit, "duelQuit");
    return flags;
}

TEST(MatchContext, ASetUpChangesOnlyWhatItNames) {
    using Flags = std::set<std::string>;
    struct Case {
        const char* what;
        bool (*setUp)();
        Flags flags;   // left or set
        int pvpMode;
        ThemeManager::Theme theme;
    };
    using enum ThemeManager::Theme;
    // A row lists the flags that are on afterwards, and any other was cleared. A season match, for
    // instance, clears the modes but leaves "real" and both quit flags, while a minigame also
    // clears its own quit flag. Christmas2026 is the theme set beforehand, so a row with it
    // expects the theme to be left alone, just as a PvPMode of 7 means that the mode was not
    // touched.
    const Case cases[] = {
        {"season",
         [] { return Context::SetupForSeason(12); },
         {"real", "minigameQuit", "duelQuit"},
         0,
         Common},
        {"daily",
         [] { return Context::SetupForDailyChallenge(false, 3, false); },
         {"daily", "real", "minigameQuit", "duelQuit"},
         0,
         DailyChallenge},
        {"minigame",
         [] { return Context::SetupForMinigame(3); },
         {"minigame", "real", "duelQuit"},
         0,
         DailyChallenge},
        {"road",
         [] { return Context::SetupForInstance(5); },
         {"road", "training", "real", "minigameQuit", "duelQuit"},
         0,
         Christmas2026},
        {"duel",
         [] { return Context::SetupForPvP(); },
         {"duel", "real", "training", "minigameQuit", "duelQuit"},
         1,
         Christmas2026},
        {"real duel",
         [] { return Context::SetupForRealPvP(nullptr, 60); },
         {"duel", "real", "training", "minigameQuit", "duelQuit"},
         1,
         Christmas2026},
        {"AI duel",
         [] { return Context::SetupForPvPMode(1, 1); },
         {"training", "minigameQuit", "duelQuit"},
         1,
         Common},
        {"level",
         [] { return Context::SetupForSelectLevel(11000, 9); },
         {"real", "minigameQuit", "duelQuit"},
         0,
         Common},
        {"legendary",
         [] { return Context::SetupForLegendaryMatch(true); },
         {"legendary", "daily", "training", "road", "minigame", "jigsaw", "duel", "real", "minigameQuit",
          "duelQuit"},
         7,
         Christmas2026},
    };
    CareerGame game({"Spain", 12, 1, "Club_SpanishA_Costabrea"});
    // The legendary case needs a season and a club in the save, so they are chosen before the
    // loop.
    LocalDataBase::SetLegendarySeasonId(1);
    LocalDataBase::SetLegendaryMatchIndex(-1);
    Context::ChooseLegendaryMatchClub(0);
    for (const auto& [what, setUp, flags, pvpMode, theme] : cases) {
        SCOPED_TRACE(what);
        // Marked anew for each case, or a flag cleared by one setup would be missing in the next.
        Context::Now() = Marked();
        ThemeManager::Instance().SetEffectiveTheme(Christmas2026);

        ASSERT_TRUE(setUp());

        const Context& context = Context::Now();
        EXPECT_EQ(FlagsOf(context), flags);
        EXPECT_EQ(context.PvPMode, pvpMode);
        EXPECT_EQ(ThemeManager::Instance().EffectiveTheme(), theme);
        // These two outlast every setup in the table, whichever mode it prepares.
        EXPECT_EQ(context.LastPlayedScene, 33);
        EXPECT_TRUE(context.DailyChallengeQuit);
        EXPECT_TRUE(context.MyClub && context.OppoClub && context.Scene);
    }
}

TEST(MatchContext, AMatchThatCannotBePreparedChangesNothing) {
    CareerGame game({"Spain", 12, 1, "Club_SpanishA_Costabrea"});
    game->ExpectError("Missing scene id");
    game->ExpectError("No match: ");
    // A valid match has to be in place first, so that there is something the failures could spoil.
    ASSERT_TRUE(Context::SetupForSeason(12));
    std::string told;
    Context::SetupFailed().Add(
        rt::Delegate<std::string>(nullptr, [&](const std::string& text) { told = text; }));

    // The career has 200 scenes, so 201 is the first id past its end. The failure returns false
    // and also tells the listeners which id it was.
    EXPECT_FALSE(Context::SetupForSeason(201));
    EXPECT_NE(told.find("201"), told.npos);
    EXPECT_FALSE(Context::SetupForInstance(999));
    EXPECT_EQ(Context::Now().MatchSceneId, 12);
    // The mode is still off, so the failed setup has not been applied halfway.
    EXPECT_FALSE(Context::Now().InInstance);
}

TEST(MatchContext, LevelsOfADuelArriveInAnyOrder) {
    CareerGame game;
    ASSERT_TRUE(Context::SetupForPvP());
    Context& duel = Context::Now();
    for (int index : {2, 1, 2, 3}) duel.EnqueueRealPvPLevel(DuelLevel{index, 11000 + index});
    // Four levels arrive, but the second one with index 2 is a repeat and is not queued.
    EXPECT_EQ(duel.RealPvPLevelQueue.size(), 3u);
    EXPECT_EQ(duel.TryDequeueRealPvPLevel()->index, 2);
    EXPECT_EQ(duel.TryDequeueRealPvPLevel()->index, 3);   // 1 came too late
    EXPECT_FALSE(duel.TryDequeueRealPvPLevel());
    // Level 3 has been handed out already, so an earlier one is not even queued.
    duel.EnqueueRealPvPLevel(DuelLevel{1, 11001});
    EXPECT_TRUE(duel.RealPvPLevelQueue.empty());
}

TEST(MatchContext, ATimedDuelBeginsWithItsLevelAndGoesRound) {
    CareerGame game;
    const auto all = GetPvPTimeScene()->Levels;
    const int count = static_cast<int>(all.size());
    // The level counts from 1: level 2 starts at position 1, and the last level at count - 1. Both
    // 0 and a number past the end start at the beginning.
    for (auto [level, start] : {std::pair{0, 0}, {1, 0}, {2, 1}, {count, count - 1}, {count + 1, 0}}) {
        SCOPED_TRACE(level);
        ASSERT_TRUE(Context::SetupForPvPMode(1, level));
        auto expected = all;
        // The levels before the start move to the end in their old order: a, b, c with start 1
        // becomes b, c, a.
        std::rotate(expected.begin(), expected.begin() + start, expected.end());
        EXPECT_EQ(Context::Now().Scene->Levels, expected);
    }
}

TEST(MatchContext, ALegendaryMatchIsDrawnOnceAndKept) {
    CareerGame game({"Spain", 60, 3, "Club_SpanishA_Costabrea"});
    LocalDataBase::SetLegendarySeasonId(1);
    LocalDataBase::SetLegendaryMatchIndex(-1);
    Context::ChooseLegendaryMatchClub(1);
    // With true the setup moves on to the next match, here from -1 to the first; with false it
    // prepares the present one again.
    ASSERT_TRUE(Context::SetupForLegendaryMatch(true));
    const auto first = Describe(Context::Now());
    const auto levels = Context::Now().Scene->Levels;
    EXPECT_EQ(levels.size(), 2u);

    // After this only the save can supply the same opponent, kits and levels.
    game.Restart();
    ASSERT_TRUE(Context::SetupForLegendaryMatch(false));
    EXPECT_EQ(Describe(Context::Now()), first);
    EXPECT_EQ(Context::Now().Scene->Levels, levels);

    LocalDataBase::SetLegendaryMatchLevelIds("11000,999999");   // an update has dropped the second
    ASSERT_TRUE(Context::SetupForLegendaryMatch(false));
    // The saved id without a level must not reach the scene, although the setup as a whole
    // succeeds.
    EXPECT_EQ(std::ranges::count(Context::Now().Scene->Levels, 999999), 0);

    for (int draw = 0; draw < 40; ++draw) {
        // Scene 0 discards the drawn match, so each round has to draw again. Forty rounds give a
        // scene that is no formal match many chances to turn up.
        LocalDataBase::SetLegendaryMatchSceneId(0);
        ASSERT_TRUE(Context::SetupForLegendaryMatch(false));
        EXPECT_TRUE(PZ::GameData::IsFormalMatch(*Context::Now().Scene));
    }
    // Together with the match set up first, these six make seven, the last being the final.
    for (int match = 1; match <= 6; ++match) EXPECT_TRUE(Context::SetupForLegendaryMatch(true)) << match;
    ASSERT_TRUE(Context::SetupForLegendaryMatch(true));   // after the final
    // The step past the final still succeeds, but it ends the tournament: the mode is off, the
    // club is forgotten and the season is another one.
    EXPECT_FALSE(Context::Now().IsLegendaryMatch);
    EXPECT_NE(LocalDataBase::LegendarySeasonId(), 1);
    EXPECT_EQ(LocalDataBase::LegendaryMatchClubId(), "");
}

TEST(MatchContext, NoServedValueLeavesADailyChallengeWithoutLevelsOrClubs) {
    CareerGame game({"Spain", 12, 1, "Club_SpanishA_Costabrea"});
    // A first setup without served values gives the opponent and the scene to compare with.
    ASSERT_TRUE(Context::SetupForDailyChallenge(false, 0, true));
    const Club* opponent = Context::Now().OppoClub;
    const int scene = Context::Now().MatchSceneId;
    ABTestSave::SetString("daily_challenge_levelorder", "2");
    ABTestSave::SetString("daily_challenge_pk", "2,0,0,0");
    // The text is made for this very scene, so it does apply, but -2 is no place in a list of
    // clubs. The opponent stays the one from before.
    ABTestSave::SetString("daily_challenge_club_orders", rt::Format("{0}:-2|0", scene));
    ASSERT_TRUE(Context::SetupForDailyChallenge(false, 0, true));
    // One level is left in spite of the served order and the zeros.
    EXPECT_EQ(Context::Now().Scene->Levels.size(), 1u);
    EXPECT_EQ(Context::Now().OppoClub, opponent);
}

TEST(MatchContext, TrainingWithoutVestsWearsTheFixedKits) {
    CareerGame game;
    // Has to be saved before the setup, which picks the kits. Scene 1 is a training, where both
    // sides then get these fixed numbers.
    ABTestSave::SetString("training_vest_available", "false");
    ASSERT_TRUE(Context::SetupForSeason(1));
    EXPECT_EQ(Context::Now().MyTeamAvatarId, 9999);
    EXPECT_EQ(Context::Now().OppoTeamAvatarId, 19999);
}

}   // namespace
