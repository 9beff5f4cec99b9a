/*
 * Opens the windows around a match, such as the rewind offer, the match poster, the result and the
 * pause, and checks what they show and what they tell their opener. The tests run on a
 * WindowsGame, where a match is set up but not played, apart from two pause tests that need a
 * ControlledMatch. Callbacks append letters or words to a string, so one comparison checks which
 * answers came, in what order and how often. Windows are closed between rounds, because nodes are
 * looked up in the current window. The plot tests ask for the texts directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/avatar/collection/TourChestManager.h"
#include "game/career/entries/MapRules.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/WindowID.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/pause/Win_InGameSetting.h"
#include "game/match/windows/AutoPlotString.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/device/Profile.h"
#include "runtime/ui/UiBox.h"
#include "tests/game/match/WindowsGame.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace WindowID = Common::WindowID;

namespace {

/// A rewind offer, and a letter for each answer that it gives: declined, or free, medal, video, ticket.
struct Offer {
    // The callbacks keep a pointer to this object, so an Offer must stay where it was made and
    // live until its window has given its last answer.
    Offer(WindowsGame& game, const char* id, bool free) {
        window = game.Windows().OpenWindow<Win_UseEnergy>(id);
        // The value of the rewind type picks its letter from the string: 0 adds f, 1 adds m, 2
        // adds v and 3 adds t.
        window->InitWindow(
            free, {nullptr, [this] { Declined(); }},
            {nullptr, [this](Win_UseEnergy::RewindType type) { answers += "fmvt"[static_cast<int>(type)]; }},
            0);
        // Gives the window time to open before a test presses its buttons.
        game.Wait(1.2);
    }
    // Also called when the window was closed from outside, so it closes the window only if that is
    // still open.
    void Declined() {
        answers += 'd';
        if (window->IsOpen()) window->Close();   // the opener's part
    }
    // May become empty once the window is gone, so tests check it before they use it.
    rt::Ref<Win_UseEnergy> window;
    std::string answers;
};

}   // namespace

TEST(RewindOffer, EndsExactlyOnce) {
    WindowsGame game(19);
    // The second tap calls the handler directly, so it arrives even if the button no longer takes
    // touches. The window itself must ignore it.
    const auto twice = [&](Offer& offer) {
        game.Press("Sheet/Rewind");
        if (offer.window) offer.window->OnRewindButton();
    };
    // The answers column is the whole string expected at the end, so a second answer fails as
    // surely as a wrong one. Each case starts with 2 tickets, and only the rewind that is not free
    // takes one, leaving 1.
    const struct {
        const char* what;
        bool free;
        std::function<void(Offer&)> act;
        const char* answers;
        int ticketsLeft;
    } cases[] = {
        {"double tap", true, twice, "f", 2},
        {"double tap with tickets", false, twice, "t", 1},
        {"no thanks", false, [&](Offer&) { game.Press("Sheet/No"); }, "d", 2},
        {"time runs out", true, [](Offer&) {}, "d", 2},
        {"closed from outside", true, [&](Offer&) { game.Windows().CloseAllWindow(false); }, "d", 2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // Set again for each case, because an earlier one may have spent a ticket.
        RewindCoinData::SetCount(2);
        Offer offer(game, WindowID::Win_RewindConfirmSimple, one.free);
        EXPECT_EQ(offer.answers, "");
        one.act(offer);
        // Longer than the offer's own countdown. The case that does nothing is declined by it, and
        // in the others it must not add a late decline after the first answer.
        game.Wait(32);
        EXPECT_EQ(offer.answers, one.answers);
        EXPECT_EQ(RewindCoinData::Count(), one.ticketsLeft);
        EXPECT_FALSE(offer.window && offer.window->IsOpen());
    }
}

TEST(RewindOffer, CanBeTakenAndDeclinedInEveryTemplate) {
    WindowsGame game(19);
    // The templates look different but must hold both buttons under the same paths: Press throws
    // on a missing node, which ends the test.
    for (const char* id :
         {WindowID::Win_RewindConfirm, WindowID::Win_RewindConfirmSimple,
          WindowID::Win_RewindConfirmSeasonAward, WindowID::Win_RewindConfirmSeasonAwardAndBuff,
          WindowID::Win_RewindConfirmTraining, WindowID::Win_RewindConfirmCountStep,
          WindowID::Win_RewindConfirmBuff, WindowID::Win_RewindConfirmNew, WindowID::Win_RewindConfirmFree,
          WindowID::Win_RewindConfirmChallenge, WindowID::Win_RewindConfirmChallenge1,
          WindowID::Win_RewindConfirmJigsaw, WindowID::Win_RewindConfirmOuterBuild,
          WindowID::Win_RewindConfirmInstance})
        for (const auto& [button, answer] : {std::pair{"Sheet/Rewind", "f"}, {"Sheet/No", "d"}}) {
            Offer offer(game, id, true);
            game.Press(button);
            EXPECT_EQ(offer.answers, answer) << id;
            // Lets the answered offer go before the next one opens, since Press looks only at the
            // current window.
            game.Wait(1);
        }
}

TEST(RewindOffer, DecliningCostsWhatTheWindowNames) {
    using Awards = PZ::SeasonAwardManager;
    WindowsGame game(10);
    Awards::InitSeasonAward(1);
    // Raised before each round, so the four templates with two rounds each use scenes 11 to 18.
    // GoTo can only move forwards, so no scene can be used twice.
    int scene = 10;   // each has one first try
    for (const char* id : {WindowID::Win_RewindConfirmFree, WindowID::Win_RewindConfirmSimple,
                           WindowID::Win_RewindConfirmSeasonAward, WindowID::Win_RewindConfirmBuff})
        for (const bool isFirstTry : {true, false}) {
            SCOPED_TRACE(id);
            game.GoTo(++scene);
            PZ::GameDataEffective::Now().SnapshotMatchMode();
            Awards::BeginAttempt(scene);
            // The attempt has to be begun before it can be spoiled. Together the two calls leave a
            // match whose first try is already lost.
            if (!isFirstTry) Awards::InvalidateAttempt();
            PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(3);
            SyncIntData::SetInt(Srv::key_count, 2);
            // The offer opens here, so everything it is to show must be set above this line.
            Offer offer(game, id, true);
            game.Picture(rt::Format("offer{0}{1}", scene, isFirstTry ? "_at_stake" : ""));
            // The award is at stake only in the first try. In the other round the window must not
            // name it.
            EXPECT_EQ(game.Shows("Sheet/AtStake/Award"), isFirstTry);
            game.Press("Sheet/No");
            // Holds in both rounds: in one the decline gives the first clear away, in the other it
            // was gone before. The streak of 3 falls to 0 either way.
            EXPECT_FALSE(Awards::CanPreserveFirstClear());
            EXPECT_EQ(PZ::GameDataEffective::Now().SeasonWinningStreakCount(), 0);
            EXPECT_EQ(SyncIntData::GetInt(Srv::key_count), 2) << "only a rewind spends one";
            game.Wait(1);
        }
}

TEST(PreMatch, TellsEveryCareerMatchAndStartsItOnce) {
    WindowsGame game(1);
    for (int scene = 1; scene <= 60; ++scene) {
        SCOPED_TRACE(scene);
        game.GoTo(scene);
        const auto poster = game.Open<Win_MatchInfo>(WindowID::Win_MatchInfoSimple1);
        const std::string story = game.Says("Sheet/Notes/Story");
        // An opening brace left in the text would be a placeholder that was not filled in.
        EXPECT_TRUE(story.size() > 10 && story.find('{') == story.npos) << story;
        // Exactly one of the two is shown: both or neither fails.
        EXPECT_NE(game.Shows("Sheet/Clubs/Training"), game.Shows("Sheet/Clubs/Away"));
        const auto cornersOf = [&](const char* node) {
            return rt::UiBox::Of(game.Node(node)).WorldCorners();
        };
        // Corners 0 and 2 are opposite ones, so this compares the right edge of the title with the
        // left edge of the close button. They may touch but not overlap.
        EXPECT_LE(cornersOf("Sheet/Title/Competition")[2].x, cornersOf("Sheet/Close")[0].x);

        int starts = 0;
        poster->OnStartMatch.Add({nullptr, [&] { ++starts; }});
        game.Wait(0.5);
        game.Press("Sheet/Play");
        // After the first press neither a second one nor the back button may do anything. The
        // poster stays open, as closing it is left to whoever opened it.
        game.Press("Sheet/Play");
        game.PressBack();   // too late
        EXPECT_EQ(starts, 1);
        EXPECT_TRUE(poster->IsOpen());
        game.Windows().CloseAllWindow(false);
    }
}

TEST(PreMatch, AfterTheSemiFinalOfALegendaryTournamentComesItsFinal) {
    WindowsGame game(19);
    LocalDataBase::SetLegendarySeasonId(1);
    PZ::GameDataEffective::ChooseLegendaryMatchClub(0);
    // The index is saved once, before the loop. The first setup must lead to the semi-final and
    // the second to the final, with nothing else moving it on.
    LocalDataBase::SetLegendaryMatchIndex(PZ::GameData::LegendarySchedule::QuaterFinal);
    for (const char* round : {"SEMI-FINAL", "FINAL"}) {
        ASSERT_TRUE(PZ::GameDataEffective::SetupForLegendaryMatch(true));
        game.Open(WindowID::Win_MatchInfoSimple1);
        EXPECT_EQ(game.Says("Sheet/Title/Stage"), round);
        game.Windows().CloseAllWindow(false);
    }
}

TEST(Result, HasRoomForEachStarThatCouldBeWon) {
    WindowsGame game(7);
    // Each scene is paired with whether three stars can be won there. The slots must be missing in
    // scene 7, where they would promise a star that cannot be had.
    for (const auto& [scene, couldBeThree] : {std::pair(7, false), {12, true}, {26, true}}) {
        game.GoTo(scene);
        game.Open(WindowID::Win_DebriefingNew);
        EXPECT_EQ(game.Shows("Foot/Stars/Slots"), couldBeThree) << scene;
        game.Windows().CloseAllWindow(false);
    }
}

TEST(Pause, TellsItsOpenerOnceHowItWasLeft) {
    WindowsGame game(19);
    // An empty path stands for the back button. Restarting and leaving tell their own word first
    // and then cancel as well, so an opener must expect both calls.
    for (const auto& [button, expected] : {std::pair{"Bg/Resume", "cancel"},
                                           {"Bg/Close", "cancel"},
                                           {"", "cancel"},
                                           {"Bg/Ways/Restart", "restart cancel"},
                                           {"Bg/Ways/Leave", "exit cancel"}}) {
        const auto pause = game.Open<Win_InGameSetting>(WindowID::Win_InGameSettingSimple, true);
        std::string told;
        pause->OnRestartGame.Add({nullptr, [&] { told += "restart "; }});
        pause->OnExitGame.Add({nullptr, [&] { told += "exit "; }});
        pause->OnCancel.Add({nullptr, [&] { told += "cancel"; }});
        // Presses twice if the window is still open after the first time, as a double tap would.
        // The reference is checked before the window, because it may be empty by then.
        for (int press = 0; press < 2 && pause && pause->IsOpen(); ++press)
            *button ? game.Press(button) : game.PressBack();
        // A late or second call would still reach the string during this wait, before it is
        // compared.
        game.Wait(1);
        EXPECT_EQ(told, expected) << button;
    }
}

TEST(Pause, WarnsBeforeABuffOrAStreakIsLeftBehind) {
    struct Case {
        int scene;
        // A plain function pointer, so the preparations below can capture nothing and are given
        // the game instead.
        void (*prepare)(ControlledMatch&);
        const char* warning;
    };
    // Only the first entry names its type: the list takes it from there, and the second is built
    // from bare braces.
    for (const auto& [scene, prepare, warning] :
         {Case{19,
               [](ControlledMatch& game) {
                   game.Match().ballDestInput->BuffType = PZ::BallCharge::PowerByVideo;
               },
               WindowID::Win_QuitLevelConfirmBuff},
          {60,
           [](ControlledMatch& game) {
               PZ::MapRules::Fetch({"activity"});   // as the map would have
               EXPECT_TRUE(game.WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
               // Comes after the wait, because the rules of the activity have to be loaded when
               // the manager starts.
               TourChestManager::Instance().Init();
               PZ::GameDataEffective::Now().SetWinningStreakCount(2);
           },
           WindowID::Win_QuitLevelConfirm}}) {
        SCOPED_TRACE(warning);
        ControlledMatch game({.scene = scene},
                             "video_buff=1;0\njigsaw_activity_forcelevel=50\njigsaw_id=6\n"
                             "jigsaw_duration=2026-1-1,2099-12-31\n"
                             "season_award_mode=0");   // its warning goes first
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(3);
        prepare(game);
        game.PressBack();
        ASSERT_TRUE(game.ReachWindow(WindowID::Win_InGameSettingSimple));
        // The first round answers the warning with back and must return to the pause, with the
        // match still there and standing still. The second leaves, and the match must be gone.
        for (const bool leaves : {false, true}) {
            game.Press(WindowID::Win_InGameSettingSimple, "Leave");
            ASSERT_TRUE(game.ReachWindow(warning));
            game.Picture("leave");
            leaves ? game.Press(warning, "Leave") : game.PressBack();
            game.Wait(1.5);
            EXPECT_FALSE(game.IsOpen(warning));
            EXPECT_EQ(game.IsOpen(WindowID::Win_InGameSettingSimple), !leaves);
            // Has to stop the test on failure, since the next line and the next round use the
            // match. The next line asks for the match only when it was not left.
            ASSERT_EQ(PZ::Match::GetMatch() == nullptr, leaves);
            EXPECT_TRUE(leaves || !game.Match().Running());
        }
    }
}

TEST(Pause, TheQuestionNamesAllThatThePauseNamesAndLeavingTakesIt) {
    ControlledMatch game({.scene = 60},
                         "video_buff=1;0\njigsaw_activity_forcelevel=50\njigsaw_id=6\n"
                         "jigsaw_duration=2026-1-1,2099-12-31\n"
                         "outer_build_forcelevel=50\nouter_build_id=12\nouter_build_personal_term=33\n"
                         "outer_build_duration=2026-1-1,2099-12-31");
    ASSERT_TRUE(game.ReachDecision());
    PZ::MapRules::Fetch({"activity"});   // as the map would have
    ASSERT_TRUE(game.WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    TourChestManager::Instance().Init();
    PZ::GameDataEffective::Now().SetWinningStreakCount(2);
    OuterBuildManager::Instance().SetWinningStreak(3);
    game.Match().ballDestInput->BuffType = PZ::BallCharge::PowerByVideo;
    game.Wait(3);
    game.PressBack();
    // Waits for the window, then checks the same four parts below the given node, so pause and
    // question are held to one list. A failed ASSERT in here ends only this function, not the
    // test.
    const auto names = [&](const char* window, const std::string& stakes) {
        ASSERT_TRUE(game.ReachWindow(window));
        // One side is made a std::string so that the characters are compared and not the two
        // pointers.
        game.Picture(window == std::string(WindowID::Win_InGameSettingSimple) ? "pause" : "question");
        const rt::Object& shown = *Common::ViewManager::Instance().GetWindow(window)->Owner().Find(stakes);
        for (const char* part : {"AtStake/Stake/Sign/Factor", "AtStake/Stake/Second/Factor", "AtStake/Award",
                                 "Buffs/Signs/Power"})
            EXPECT_TRUE(shown.Find(part)->IsActiveInScene()) << window << ": " << part;
    };
    // The pause has to be checked before Leave is pressed, while it is the window in front.
    names(WindowID::Win_InGameSettingSimple, "Bg/Stakes");
    game.Press(WindowID::Win_InGameSettingSimple, "Leave");
    names(WindowID::Win_OuterBuildQuitConfirm, "Sheet/Stakes");
    game.Press(WindowID::Win_OuterBuildQuitConfirm, "Leave");
    game.Wait(1.5);
    // Leaving must take everything that was named: the streaks of 2 and 3 are both back at 0, and
    // the first clear can no longer be kept.
    EXPECT_EQ(PZ::GameDataEffective::Now().WinningStreakCount(), 0);
    EXPECT_EQ(OuterBuildManager::Instance().WinningStreak(), 0);
    EXPECT_FALSE(PZ::SeasonAwardManager::CanPreserveFirstClear());
}

TEST(Plot, WeighsTheLinesThatFit) {
    using namespace PZ::GameData;
    WindowsGame game(9);   // a league match at home
    // The conditions are held by pointer in the lines, so they must live as long as the list does.
    const PlotCondition league{PlotConditionId::league, 10, 0, PlotWeightType::Variable},
        home{PlotConditionId::home, 5, 0, PlotWeightType::Variable},
        fixedHome{PlotConditionId::home, 3, 0, PlotWeightType::Constant},
        away{PlotConditionId::away, 50, 0, PlotWeightType::Variable};
    std::vector<PlotString> lines;
    // Adds one line to those from earlier calls and writes the candidates as id and weight. The
    // result is read before the next line is added, which could move the list in memory.
    const auto poolWith = [&](const char* id, decltype(PlotString::Conditions) conditions) {
        lines.push_back({.Id = id, .Conditions = conditions});
        std::string pool;
        const int level = PZ::GameDataEffective::Now().Scene->Levels.back();
        for (const auto& one : PZ::AutoPlotString::Candidates(lines, PlotStringType::Opening, level))
            pool += rt::Format("{0}{1} ", one.line->Id, static_cast<int>(one.weight));
        return pool;
    };
    EXPECT_EQ(poolWith("a", {&league, &away}), "");
    // Variable weights add up, 10 for the league and 5 for home. In the next line the constant 3
    // replaces the sum instead of raising it.
    EXPECT_EQ(poolWith("b", {&league, &home}), "b15 ");
    EXPECT_EQ(poolWith("c", {&league, &fixedHome}), "b15 c3 ");
    // The lines b and c are still in the list but no longer offered: a line that fits by its fifth
    // condition displaces them. The empty places before it are skipped.
    EXPECT_EQ(poolWith("d", {nullptr, nullptr, nullptr, nullptr, &home}), "d5 ");
}

TEST(Plot, ALineTellsOnlyOfWhatTheMatchHas) {
    using namespace PZ::GameData;
    WindowsGame game(14);
    const PlotCondition tie{PlotConditionId::tie, 12, 0, PlotWeightType::Variable},
        wins{PlotConditionId::winning_streak_more_than_n, 25, 0, PlotWeightType::Variable};
    const std::vector<PlotString> lines{{.Id = "level", .Conditions = {&tie}},
                                        {.Id = "wins", .Conditions = {&wins}, .Params = {-1}}};
    const auto fitting = [&] {
        std::string pool;
        const int first = PZ::GameDataEffective::Now().Scene->Levels.front();
        for (const auto& one : PZ::AutoPlotString::Candidates(lines, PlotStringType::InMatch, first))
            pool += one.line->Id + " ";
        return pool;
    };
    // A career match fits both lines. The daily match has no streak to tell of, and with the
    // remote value below it loses the other line too.
    EXPECT_EQ(fitting(), "level wins ");
    ASSERT_TRUE(PZ::GameDataEffective::SetupForDailyChallenge(false, 0, false));
    EXPECT_EQ(fitting(), "level ") << "no match came before it";
    // Set before a new setup, so that the match set up below is built with it.
    PZ::ABTest::SetRemoteValue("daily_challenge_pk", "2,3,0,1");
    ASSERT_TRUE(PZ::GameDataEffective::SetupForDailyChallenge(false, 0, false));
    EXPECT_EQ(fitting(), "") << "nor does it show a score";
}

TEST(Plot, ALineComesAgainOnlyAfterTenOthersOrAllThatFit) {
    constexpr auto type = PZ::GameData::PlotStringType::InMatch;
    WindowsGame game(9);
    const int level = PZ::GameDataEffective::Now().Scene->Levels.front();
    const auto fitting =
        PZ::AutoPlotString::Candidates(PZ::GameData::GetPlotStringsByType(type), type, level).size();
    // With very few lines the rule below would ask for almost nothing, so the test insists on at
    // least six.
    ASSERT_GT(fitting, 5u);
    std::vector<std::string> told;
    for (int match = 0; match < 30; ++match) {
        const std::string text = PZ::AutoPlotString::Format(type, level);
        // Counts how many lines were told since the same text last came: 0 means just before, and
        // the size of the list means never.
        const auto since = std::find(told.rbegin(), told.rend(), text) - told.rbegin();
        EXPECT_TRUE(since == std::ssize(told) || since >= std::min<std::ptrdiff_t>(10, fitting - 1)) << text;
        told.push_back(text);
    }
}

TEST(Plot, AHerosNameIsNoPlaceholder) {
    WindowsGame game(9);
    // The name looks like two placeholders. It must come out letter for letter, so it may not be
    // formatted again after it was put in. Otherwise its {1} would be replaced by one of the
    // numbers passed below.
    PlayerSetting::SetHeroName("{mt}{1}");
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    EXPECT_THAT(match.FormatStringById(match.Scene->CommentStr, std::array{1, 2, 3, 4, 5}),
                testing::HasSubstr("{mt}{1}"));
}

TEST(Plot, WhoHasNoNameYetIsTheRookie) {
    WindowsGame game(9);
    PlayerSetting::SetHeroName("");
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    EXPECT_THAT(match.FormatStringById("Scene_6_news"), testing::HasSubstr("net: the rookie passes"));
    EXPECT_THAT(match.FormatStringById("Scene_3_news"), testing::HasSubstr(". The rookie is serious"));
    EXPECT_THAT(match.FormatStringById("Scene_9_comment"), testing::HasSubstr("Your task, rookie:"));
}
