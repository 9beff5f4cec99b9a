// Duels from the lobby's button to the way back, with the real server on a wire that fails.
#include <gmock/gmock.h>

#include <cmath>

#include "game/duel/PvpFallbackLevels.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/match/WindowID.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/Script.h"
#include "runtime/ui/UiText.h"
#include "tests/game/duel/DuelWire.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/wire/TestPlayer.h"
#include "tools/robot/Footballer.h"

namespace {

namespace Id = Common::WindowID;
using testing::ElementsAre;

// Plays duels through the lobby's own buttons against a real server in the process, and checks
// windows, HUD, tickets, sent messages and the player's record. A test usually goes from SetUp's
// lobby through Search and KickOff to a result and back to the lobby, while the wire drops,
// silences, cuts or refuses what passes. TakeOverClock swaps the server's game states for the
// test's own, after which deadline and TellState decide how much time the client sees. TestPlayer
// stands in for a second human where one is needed. The parameterised suite at the end crosses the
// stages of a duel with the faults of the link.
class DuelPlay : public testing::Test, public ControlledMatch {
protected:
    // The career scene given here is the one ExpectAnOrdinaryCareerMatch looks for again after a
    // duel. The advert frequency of 9999 is lowered to 1 by the one test that is about adverts.
    // The settings go to the wire, so a derived fixture can run the same duels on a server set up
    // differently.
    explicit DuelPlay(const server::Settings& settings = TestWire::Embedded())
        : ControlledMatch({.scene = 17},
                          "pvp_level=15\npvp_duration=2026-1-1,2099-12-31\ninterstitial_frequency_win="
                          "9999\nplot_text=true"),
          wire(settings) {}

    // Enters a career match first and leaves it for the lobby, so a test begins with no match
    // view, nothing loading and no window open. A fatal failure here keeps googletest from running
    // the test body.
    void SetUp() override {
        ASSERT_TRUE(ReachPlay());
        PlayerSetting::SetNationality("Spain");
        LocalDataBase::SetTourChestProgress(100);
        EasySave::SetInt("pvp_start", 1);
        View().Back2Levels(false, true);
        ASSERT_TRUE(Reaches(IsInLobby));
    }

    /// In real time, like all that a duel waits for.
    void Wait(double seconds) { Step(static_cast<int>(std::lround(seconds / frameLength))); }
    /// In long frames.
    template <class Condition>
    [[nodiscard]] bool Reaches(Condition condition, double longest = 30) {
        // The condition is checked before a step, so one that already holds costs no frame. Time
        // is counted in nominal steps of 0.1, not read from the clock: the default of 30 allows
        // about 300 steps before it gives up.
        for (double passed = 0; !condition(); passed += 0.1) {
            if (passed > longest) return false;
            Step(1, 0.1);
        }
        return true;
    }
    // Gives the first active node of that name, or null when the scene is not loaded or the node
    // is hidden. An inactive match under one root does not end the search through the others.
    static rt::Object* Shown(const char* scenePath, std::string_view node) {
        const rt::Scene* scene = rt::Scenes::Find(scenePath);
        if (!scene) return nullptr;
        for (rt::Object* root : scene->Roots())
            if (rt::Object* found = root->FindBelow(node); found && found->IsActiveInScene()) return found;
        return nullptr;
    }
    // Neither a match view nor a scene change in progress. It says nothing about windows, so it
    // also holds while a message is open over the lobby.
    static bool IsAtRest() { return !PZ::GameView::Current() && !SceneHelper::IsLoading(); }
    // Also demands that no window is open. A test that expects a message must therefore press it
    // away before it waits for this.
    static bool IsInLobby() {
        return IsAtRest() && Shown("Scenes/UI/PvP", "FindOpponent") &&
               Common::ViewManager::Instance().WindowCount() == 0;
    }
    // Open windows do not matter here, unlike in IsInLobby, so whoever goes on from the map may
    // have to close some first.
    static bool IsOnMap() { return IsAtRest() && Shown("Scenes/UI/LevelTour", "Edges"); }
    // The view alone is there while the match still waits for its start; only the question to the
    // player shows that play has begun.
    static bool HasKickedOff() { return PZ::GameView::Current() && robot::Footballer::IsAsked(); }

    // Lets 1.6 s pass in 16 long frames before the click. Call it only in the lobby, because the
    // button that is found is used at once.
    void Search() {
        Step(16, 0.1);
        Click(Shown("Scenes/UI/PvP", "FindOpponent")->Path());
    }
    // For the question whether to leave, which may take up to 5 s to appear. The half seconds
    // before and after the press give the window time to open and to close.
    void Answer(const char* button) {
        ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm, 5));
        Step(5, 0.1);
        Press(Id::Win_QuitPvPConfirm, button);
        Step(5, 0.1);
    }
    // Ends at the first decision of the player. Alone on the server he gets his opponent from
    // there; a test that wants a human one sends her request right after Search instead.
    void KickOff() {
        Search();
        ASSERT_TRUE(Reaches(HasKickedOff));
        ASSERT_TRUE(ReachDecision());
    }
    /// From here on the test tells the states. The last one arrives now.
    void TakeOverClock(double secondsLeft) {
        // From now on the server's own states are lost on the way, so they cannot contradict the
        // time the test tells.
        wire.Drop(Srv::PVP_GAME_STATE);
        deadline = rt::Clock::RealTime() + secondsLeft;
        TellState();
    }
    // Sends the time left until the deadline and plays the frame in which it arrives. That frame
    // is taken off beforehand: with 3 s to go the message says 3000 ms less one frame. After the
    // deadline the number is negative. TakeOverClock must have set the deadline.
    void TellState() {
        wire.TellState(PvpNet::Session().MatchId,
                       int((deadline - rt::Clock::RealTime() - frameLength) * 1000));
        Step();
    }
    // Keeps the link alive while time passes. Each round plays exactly one frame, since TellState
    // steps as well; the first state goes out in the 30th frame and then one in every 30.
    void WaitWithStatesUntil(double moment) {
        for (int frame = 1; rt::Clock::RealTime() < moment; ++frame) frame % 30 ? Step() : TellState();
    }
    // Lets time pass without telling a state, so once the clock is taken over this is silence for
    // the client.
    void WaitUntilTime(double moment) { Wait(moment - rt::Clock::RealTime()); }
    // Keeps the order of sending and repetitions, so a test can check both. Clear wire.sent first
    // if earlier reports must not count.
    std::vector<int> FinalReports() const {
        std::vector<int> ops;
        for (const auto& [op, body] : wire.sent)
            if (op == Srv::PVP_SCORE_REPORT || op == Srv::PVP_SUB_LEVEL_FINISH || op == Srv::PVP_GAME_FINISH)
                ops.push_back(op);
        return ops;
    }
    // Shows that nothing of a duel sticks to the career. It can start from the lobby or from the
    // map, and closes whatever windows are left on the map before it starts the match.
    void ExpectAnOrdinaryCareerMatch() {
        if (IsInLobby()) Click(Shown("Scenes/UI/PvP", "Close")->Path());
        ASSERT_TRUE(Reaches(IsOnMap));
        Common::ViewManager::Instance().CloseAllWindow(false);
        // Without this the reports and heartbeats of the duel before would be counted against the
        // career match.
        wire.sent.clear();
        SceneHelper::StartMatch();
        ASSERT_TRUE(ReachDecision());
        EXPECT_FALSE(PZ::CurrentMode().RealPvP || PZ::CurrentMode().InPvP || HudShows("PvPInfo"));
        EXPECT_EQ(PZ::CurrentMode().MatchSceneId, 17);
        EXPECT_EQ(wire.CountSent(Srv::PVP_SCORE_REPORT) + wire.CountSent(Srv::PVP_HEARTBEAT), 0);
    }

    // Constructed after the ControlledMatch base and destroyed before it, as for any member.
    DuelWire wire;
    // A moment on rt::Clock::RealTime, in seconds. It means nothing until TakeOverClock has set
    // it, and tests count from it to say how long after the end something may happen.
    double deadline = 0;
};

// A robot plays the duel to its end. The score the client added up must then equal the one in the
// server's result, and the career's counters must still be zero.
TEST_F(DuelPlay, AWholeDuelCountsTheSameOnBothEndsAndLeavesTheCareerAlone) {
    KickOff();
    Picture("duel_kick_off");
    robot::Hand hand([this] { Step(); });
    robot::Footballer footballer(hand, {}, 1);
    while (!PvpNet::Session().Result) {
        // The result ends this wait too, because after the last kick no further question may come
        // and the wait would run into its 20 s.
        ASSERT_TRUE(WaitUntil([] { return robot::Footballer::IsAsked() || PvpNet::Session().Result; }, 20));
        if (robot::Footballer::IsAsked()) footballer.Answer();
        Step();
    }
    EXPECT_GT(View().TotalScore, 10);
    EXPECT_EQ(PvpNet::Session().Result->my_score(), View().TotalScore);
    EXPECT_EQ(Log().Count("use fallback level"), 0);
    Wait(0.6);
    Picture("duel_end");
    ASSERT_TRUE(ReachWindow(Id::Win_PvPDebriefing));
    Wait(3);
    Picture("duel_result");
    Press(Id::Win_PvPDebriefing, "Next");
    ASSERT_TRUE(Reaches(IsInLobby));
    // The other tests find 8 tickets when a duel did not count, so this is the price of one duel.
    EXPECT_EQ(PvpTickets::Count(), 7);
    EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 0);
    for (const char* count : {"current_level_failed_time", "failed_in_scene", "team_goals"})
        EXPECT_EQ(EasySave::GetInt(count, 0), 0) << count;
    ExpectAnOrdinaryCareerMatch();
}

TEST_F(DuelPlay, AChanceThatComesAgainSaysWhyAndShowsWhatTheEngineSuggests) {
    KickOff();
    EXPECT_EQ(HudSays("PvPInfo/Step"), "Goal +10");
    // Looks the hint up anew at every call, because it does not exist before the first failure and
    // appears only with the repeated chance.
    const auto hint = [this] { return Match().Owner().GetBelow<PZ::TutorialHint>(); };
    EXPECT_FALSE(hint());
    const int level = PZ::MatchLevels::CurrentLevelId();
    KickOutOfPlay();
    // The end of the failed chance has to arrive first. Otherwise ReachDecision could be content
    // with the decision that was just answered.
    ASSERT_TRUE(WaitUntil([&] { return Driver().GameOverReceived(); }, 10));
    ASSERT_TRUE(ReachDecision());
    Wait(2);
    Picture("duel_again");
    EXPECT_EQ(PZ::MatchLevels::CurrentLevelId(), level);
    EXPECT_THAT(HudSays("Plot"), testing::HasSubstr("the same chance again"));
    ASSERT_TRUE(hint());
    const EngineMessages::PzInput& asked = *Match().ballDestInput->CurrentInput;
    // The suggestion is compared as a way from the ball, not as a place on the pitch, so the
    // ball's position is subtracted from the hint's second point. Height is left out.
    const rt::Vec3 way = hint()->PointAt(1) - Match().GetBallPos();
    EXPECT_NEAR(way.x, asked.vec(3), 0.1);
    EXPECT_NEAR(way.z, asked.vec(4), 0.1);
}

// Follows one silence against the clock. The hint comes between 2.45 and 2.55 s after the last
// state. A state that arrives at 5.3 s removes it and starts the count again, so the freeze, seen
// between 10.85 and 10.97 s, comes about 5.6 s after that state.
TEST_F(DuelPlay, SilenceBringsTheHintThenTheFreezeAndOnlyThePlayerEndsThat) {
    KickOff();
    TakeOverClock(90);
    const double last = rt::Clock::RealTime();
    const auto at = [&](double seconds) { WaitUntilTime(last + seconds); };
    at(2.45);
    EXPECT_FALSE(Win_WeakConnection::IsShowing());
    at(2.55);
    EXPECT_TRUE(Win_WeakConnection::IsShowing());
    Picture("duel_hint");
    // One frame early, because TellState plays the frame in which its message arrives; the new
    // silence thus begins at 5.3 s.
    at(5.3 - frameLength);
    TellState();
    Step();
    EXPECT_FALSE(Win_WeakConnection::IsShowing() || Match().freezeSimulation());

    at(10.4);
    // The chance is lost just before the freeze, so that its end falls into the frozen time. It
    // must neither be reported there nor get lost.
    KickOutOfPlay();
    at(10.85);
    EXPECT_FALSE(Match().freezeSimulation());
    at(10.97);
    EXPECT_TRUE(Win_CheckConnection::IsShowing() && !Win_WeakConnection::IsShowing());
    // Both are compared later: the frame count must stand still throughout the freeze, and by 15 s
    // exactly one new connection must have been tried.
    const int frame = Match().FrameCount, connections = wire.Connections();
    wire.sent.clear();
    at(11.85);
    EXPECT_EQ(wire.Connections(), connections);
    at(15);
    Picture("duel_frozen");
    EXPECT_EQ(wire.Connections(), connections + 1);
    EXPECT_EQ(Match().FrameCount, frame);
    EXPECT_EQ(wire.CountSent(Srv::PVP_SCORE_REPORT), 0);
    // Reads which text the button carries at that moment. The label follows the link: it offers to
    // go on once a state has arrived, and to retry after three more seconds of silence.
    const auto retry = [] {
        const auto* dialog = Common::ViewManager::Instance().GetWindow(Id::Win_CheckConnection);
        return dialog->Owner().FindBelow("Yes")->Find("Face/Words")->Get<StringID>()->Id();
    };
    // A state alone does not end the freeze. It changes the button, and the dialog stays until the
    // player presses it.
    TellState();
    Step();
    EXPECT_EQ(retry(), "check_connection_go_on");
    at(18);
    EXPECT_EQ(retry(), "check_connection_retry");

    wire.sent.clear();
    Press(Id::Win_CheckConnection, "Yes");
    Wait(0.3);
    EXPECT_FALSE(Win_CheckConnection::IsShowing());
    EXPECT_GT(Match().FrameCount, frame);
    // The lost chance is followed up only now, with a single start of a level.
    EXPECT_EQ(wire.CountSent(Srv::PVP_SUB_LEVEL_START), 1);
    EXPECT_TRUE(HudShows("Menu/Exit"));
}

TEST_F(DuelPlay, WhatWasOpenWhenTheLinkFailsIsGoneWhenPlayGoesOn) {
    KickOff();
    TakeOverClock(90);
    for (const char* window : {Id::Win_InGameSettingSimple, Id::Win_QuitPvPConfirm}) {
        SCOPED_TRACE(window);
        // The two windows are opened in different ways: the back key brings the pause menu, and
        // closing the application's window brings the question whether to leave.
        window == Id::Win_QuitPvPConfirm ? rt::AppLife::CloseWindow() : PressBack();
        ASSERT_TRUE(ReachWindow(window));
        ASSERT_TRUE(ReachWindow(Id::Win_CheckConnection, 10));
        EXPECT_FALSE(IsOpen(window) || Match().Running());
        // The link has to be alive again before the press, so that play can go on at once and 0.3
        // s are enough.
        TellState();
        Press(Id::Win_CheckConnection, "Yes");
        Wait(0.3);
        EXPECT_FALSE(IsOpen(Id::Win_CheckConnection));
        EXPECT_TRUE(Match().Running());
    }
}

TEST_F(DuelPlay, AnOpponentWithoutALinkIsGreyAndHisSecondsRun) {
    KickOff();
    wire.Drop(Srv::PVP_GAME_STATE);
    const rt::Object& side = *View().Owner().FindBelow("PvPInfo")->Find("right");
    // Begins and ends with an opponent who is present, so both the change to grey and the way back
    // are seen. 17 and 16 show that the number follows the states.
    for (const int seconds : {0, 17, 16, 0}) {
        wire.TellState(PvpNet::Session().MatchId, 50000, 0, seconds);
        Step(2);
        Picture("away_" + std::to_string(seconds));
        EXPECT_EQ(side.Find("Face/Picture")->Get<rt::UiGraphic>()->isGrey, seconds > 0);
        EXPECT_EQ(side.Find("Away")->IsActive(), seconds > 0);
        const std::string told = side.Find("Away/Text")->Get<rt::UiText>()->Text();
        // With 0 seconds the label is hidden and its old text does not matter.
        EXPECT_TRUE(seconds == 0 || told == std::to_string(seconds)) << told;
    }
}

// The same score of 20 is told twice. Only the first time is it a change, so only then may the
// number be enlarged after 0.2 s; after 0.6 s more it must be back at its normal size in both
// cases.
TEST_F(DuelPlay, AnOpponentsGoalMakesHisScoreJumpOnce) {
    KickOff();
    wire.Drop(Srv::PVP_GAME_STATE);
    const rt::Object& score = *View().Owner().FindBelow("PvPInfo")->Find("right/score");
    Srv::PvpGameState state;
    state.set_match_id(PvpNet::Session().MatchId);
    state.set_state(Srv::PVP_MATCH_STATE_PLAYING);
    state.set_remaining_ms(50000);
    state.set_opponent_public_score(20);
    for (const bool isNew : {true, false}) {
        wire.Tell(Srv::PVP_GAME_STATE, state);
        Wait(0.2);
        Picture(rt::Format("duel_their_goal{0}", isNew));
        EXPECT_EQ(score.Place().LocalScale().x > 1.3f, isNew);
        Wait(0.6);
        EXPECT_FLOAT_EQ(score.Place().LocalScale().x, 1);
    }
}

// The kick is 3 s old when the time runs out. The client then holds its final reports back, with
// the clock at 0.0 and no exit button, until the engine has told how the kick ended.
TEST_F(DuelPlay, AKickInFlightStillCountsWhenTheTimeIsUp) {
    wire.Drop(Srv::PVP_RECONNECT_RESPONSE);   // after it the final reports would be repeated
    KickOff();
    TakeOverClock(30);
    // What the coming goal is worth; the same 3 has to turn up in the score report and in the end
    // of the level.
    Match().tools->CurrentScore = 3;
    KickAsSuggested();
    TakeOverEngine();
    // Sets the deadline to 3 s after the kick, however long the steps between took. If 0.5 s have
    // passed since the kick, 2.5 s are left.
    TakeOverClock(3 - (rt::Clock::RealTime() - Driver().LastInputKickRealtime()));
    WaitWithStatesUntil(deadline + 2);
    EXPECT_EQ(wire.CountSent(Srv::PVP_SUB_LEVEL_FINISH) + wire.CountSent(Srv::PVP_GAME_FINISH), 0);
    EXPECT_FALSE(HudShows("Menu/Exit"));
    EXPECT_EQ(HudSays("PvPInfo/Clock"), "0.0");

    // What is listed from here on was sent because of the goal and the end of the engine's play.
    wire.sent.clear();
    TellGoal();
    Tell(OpCode::ScPzGameOver, "\x10\x01");
    WaitWithStatesUntil(deadline + 5);
    // Exactly these three, once each and in this order.
    EXPECT_THAT(FinalReports(), ElementsAre(11409, 11408, 11411));
    EXPECT_EQ(wire.LastSent<Srv::PvpScoreReport>(Srv::PVP_SCORE_REPORT).raw_score(), 3);
    const auto finish = wire.LastSent<Srv::PvpSubLevelFinish>(Srv::PVP_SUB_LEVEL_FINISH);
    EXPECT_TRUE(finish.success() && finish.level_score() == 3 && finish.hero_goals() == 1);
}

// The kick is 2 s old at the deadline, so at first it is waited for as in the test of the goal. As
// soon as the receiver would be asked for his decision there is nothing left in flight, and the
// duel ends without that question.
TEST_F(DuelPlay, APassThatHasArrivedWhenTheTimeIsUpEndsTheDuel) {
    KickOff();
    TakeOverClock(30);
    KickAsSuggested();
    TakeOverEngine();
    TakeOverClock(2 - (rt::Clock::RealTime() - Driver().LastInputKickRealtime()));
    WaitWithStatesUntil(deadline + 0.5);
    EXPECT_EQ(wire.CountSent(Srv::PVP_GAME_FINISH), 0);
    Match().ballDestInput->Waitinput = true;   // its receiver is asked
    WaitWithStatesUntil(deadline + 0.8);
    EXPECT_GT(wire.CountSent(Srv::PVP_GAME_FINISH), 0);
}

// Here the kick is 6 s old at the deadline, against 3 s in the test where it still counts. The
// reports therefore go out within 0.1 s, with no success and no score.
TEST_F(DuelPlay, AnOldKickIsNotWaitedForAndAResultThatNeverComesLeadsToTheLobby) {
    KickOff();
    KickAsSuggested();
    TakeOverEngine();
    TakeOverClock(6 - (rt::Clock::RealTime() - Driver().LastInputKickRealtime()));
    PressHud("Menu/Exit");   // the pause stops no clock
    WaitWithStatesUntil(deadline - 0.05);
    EXPECT_EQ(wire.CountSent(Srv::PVP_GAME_FINISH), 0);
    WaitWithStatesUntil(deadline + 0.1);
    EXPECT_EQ(wire.CountSent(Srv::PVP_GAME_FINISH), 2);   // again when the server has confirmed the duel
    const auto finish = wire.LastSent<Srv::PvpSubLevelFinish>(Srv::PVP_SUB_LEVEL_FINISH);
    EXPECT_TRUE(!finish.success() && finish.level_score() == 0);
    Wait(1);
    Picture("duel_time_up");
    EXPECT_FALSE(IsOpen(Id::Win_InGameSettingSimple) || Match().Running());

    // The client gives up on the result by itself. It has to be in the lobby at most 3 s after
    // this moment, and it must not have reported that the player left.
    WaitWithStatesUntil(deadline + 5.9);
    EXPECT_TRUE(Reaches(IsInLobby, 3));
    EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 0);
}

TEST_F(DuelPlay, GivingUpIsAskedFirstAndAnAbsenceIsCheckedWithTheServer) {
    KickOff();
    // The silence outlasts the absence by half a second. The player is back after 4 s; 0.3 s later
    // the server still cannot answer and play must stand, and 0.5 s after that the 4.5 s are over
    // and it must run.
    wire.Silence(4.5);
    rt::Frame::Pause(true);
    rt::ClockDriver::AdvanceRealTime(4);
    rt::Frame::Pause(false);
    Wait(0.3);
    EXPECT_FALSE(Match().Running());
    Wait(0.5);
    EXPECT_TRUE(Match().Running());

    // The order matters: after "Stay" the next round first checks that play runs again, and
    // "Leave" ends the duel.
    for (const char* answer : {"Stay", "Leave"}) {
        EXPECT_TRUE(Match().Running());
        PressBack();
        ASSERT_TRUE(ReachWindow(Id::Win_InGameSettingSimple));
        Picture("duel_pause");
        Press(Id::Win_InGameSettingSimple, "Leave");
        ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm));
        EXPECT_FALSE(Match().Running());
        // The question alone must not give the duel up; only the answer may.
        EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 0);
        Press(Id::Win_QuitPvPConfirm, answer);
        Wait(1);
    }
    ASSERT_TRUE(Reaches(IsInLobby));
    Wait(1);
    EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 1);
    EXPECT_EQ(PvpNet::MyStats()->total_losses(), 1);
    EXPECT_EQ(PvpTickets::Count(), 7);
}

TEST_F(DuelPlay, AfterAnAbsencePlayWaitsForTheServerWhateverHeClosesMeanwhile) {
    KickOff();
    for (const auto& [window, button] :
         {std::pair(Id::Win_InGameSettingSimple, "Resume"), {Id::Win_QuitPvPConfirm, "Stay"}}) {
        SCOPED_TRACE(window);
        window == Id::Win_QuitPvPConfirm ? rt::AppLife::CloseWindow() : PressBack();
        ASSERT_TRUE(ReachWindow(window));
        // Of these 5 s the absence takes 4. The window is closed while the server is still silent,
        // and that must not start play; 2 s later the silence is over and play goes on without
        // another press.
        wire.Silence(5);
        rt::Frame::Pause(true);
        rt::ClockDriver::AdvanceRealTime(4);
        rt::Frame::Pause(false);
        Press(window, button);
        Wait(0.5);
        EXPECT_FALSE(IsOpen(window) || Match().Running());
        Wait(2);
        EXPECT_TRUE(Match().Running());
    }
}

// The first request to close is held back by the question, even with the pause menu already open.
// "Stay" keeps the game alive and "Leave" ends it within one step, after a single message that he
// gives up.
TEST_F(DuelPlay, ClosingTheWindowFirstAsksAsLeavingDoesAndThenEndsTheGame) {
    KickOff();
    PressBack();
    ASSERT_TRUE(ReachWindow(Id::Win_InGameSettingSimple));
    for (const char* answer : {"Stay", "Leave"}) {
        rt::AppLife::CloseWindow();
        Step();
        ASSERT_FALSE(rt::AppLife::HasEnded());
        ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm));
        EXPECT_FALSE(Match().Running());
        Wait(1);
        EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 0);
        Press(Id::Win_QuitPvPConfirm, answer);
        Step();
        // Made a std::string so that the texts are compared and not two pointers.
        EXPECT_EQ(rt::AppLife::HasEnded(), answer == std::string("Leave"));
    }
    EXPECT_EQ(wire.CountSent(Srv::PVP_ESCAPE), 1) << "the other one need not wait for him";
}

// The opponent sends extreme numbers and a name made of markup, a format placeholder and a
// character that turns the direction of text. Levels and gates are no better. The duel must still
// be playable to its end and be won when she leaves.
TEST_F(DuelPlay, GoesOnWithAHostileOpponentUnknownLevelsAndGatesWithoutANumber) {
    for (const int wild : {INT32_MIN, INT32_MAX}) {
        SCOPED_TRACE(wild);
        TestPlayer mallory(wire, "Mallory");
        Srv::PvpMatchRequest request = TestPlayer::DuelRequest();
        request.set_hero_name("<size=900>{0}%s\u202E");
        Srv::ProfilePicInfo& card = *request.mutable_profile();
        const Srv::ProfilePicInfo own = PvpProtoUtil::BuildMyProfilePic();
        // Goes through the message's description, so an int32 field that is added to the profile
        // later is covered without a change here.
        for (int field = 0; field < card.GetDescriptor()->field_count(); ++field)
            if (const auto* number = card.GetDescriptor()->field(field); number->type() == number->TYPE_INT32)
                card.GetReflection()->SetInt32(&card, number, wild);
        card.set_headid(own.headid());   // so that it is drawn
        card.set_hairid(own.hairid());
        card.set_faceid(own.faceid());
        // The server does not hear the requests for levels, so the test alone decides which levels
        // the client is told.
        wire.Drop(Srv::PVP_NEXT_LEVEL_REQUEST);
        wire.sent.clear();
        Search();
        mallory.Send(Srv::PVP_MATCH_REQUEST, request);
        ASSERT_TRUE(Reaches([&] { return wire.CountSent(Srv::PVP_NEXT_LEVEL_REQUEST) > 0; }));
        // No level has this number, so the client has to choose one of its own fallback levels,
        // which is checked after the kick-off.
        wire.TellLevel(0, wild);
        ASSERT_TRUE(Reaches([&] { return wire.CountSent(Srv::PVP_READY) > 0; }));
        Srv::PvpReady ready;
        ready.set_match_id(PvpNet::Session().MatchId);
        mallory.Send(Srv::PVP_READY, ready);
        ASSERT_TRUE(ReachDecision());
        Picture(rt::Format("duel_hostile{0}", wild > 0));
        EXPECT_THAT(PvpFallbackLevels::GetAllLevels(), testing::Contains(PZ::MatchLevels::CurrentLevelId()));

        // NAN leaves this level without a gate, while the huge but finite number in the next one
        // still gives a gate. The loop over the gates expects just that: 0, then 1, then 0 for the
        // level nobody told.
        wire.TellLevel(1, 13000, NAN);
        wire.TellLevel(2, 13001, wild * 1e100);
        wire.TellLevel(wild, 13002);
        // A state of another match that says the time is up. It must not end this one.
        wire.TellState(ready.match_id() + 1, 0);
        for (const size_t gates : {0, 1, 0}) {   // the third is a fallback level again
            mallory.Send(Srv::PVP_HEARTBEAT, ready);
            ASSERT_TRUE(WinLevel());
            // Waits until the next level has taken back the end of the last one, or the gates of
            // the old level would be counted.
            ASSERT_TRUE(WaitUntil([&] { return !Driver().GameOverReceived(); }, 2));
            Wait(1);
            EXPECT_EQ(Match().tools->Owner().AllBelow<OperatorTool>().size(), gates);
        }
        if (wild > 0) {   // he leaves while the wipe brings the next level
            ASSERT_TRUE(WinLevel());
            Wait(0.6);
        }
        mallory.Send(Srv::PVP_ESCAPE, ready);
        Wait(1);
        Picture(rt::Format("duel_opponent_left{0}", wild > 0));
        EXPECT_TRUE(IsOpen(Id::Win_NoConnection));
        ASSERT_TRUE(ReachWindow(Id::Win_PvPDebriefing));
        EXPECT_FALSE(IsOpen(Id::Win_NoConnection)) << "the result says it, too";
        EXPECT_EQ(PvpNet::Session().Result->result(), Srv::PVP_RESULT_WIN);
        // Three levels were won, from index 0 on. With INT32_MAX a fourth was won as well, but she
        // left during the wipe, so the index must not have moved on.
        EXPECT_EQ(PZ::MatchLevels::LevelIndex(), 3);
        Press(Id::Win_PvPDebriefing, "Next");
        ASSERT_TRUE(Reaches(IsInLobby));
    }
}

// She cancels at two moments: when the client asks for its first level, and when it has said that
// it is ready. Both times a message must appear, the lobby must follow by itself and all 8 tickets
// must remain.
TEST_F(DuelPlay, AnOpponentWhoLeavesBeforeTheKickOffCostsNoTicket) {
    TestPlayer ada(wire, "Ada");
    for (const Srv::OpCode after : {Srv::PVP_NEXT_LEVEL_REQUEST, Srv::PVP_READY}) {
        wire.sent.clear();
        Search();
        ada.Send(Srv::PVP_MATCH_REQUEST, TestPlayer::DuelRequest());
        ASSERT_TRUE(Reaches([&] { return wire.CountSent(after) > 0; }));
        ada.Send(Srv::PVP_CANCEL_MATCH);
        EXPECT_TRUE(ReachWindow(Id::Win_NoConnection, 5));
        Step(5, 0.1);
        Picture("duel_opponent_gone");
        ASSERT_TRUE(Reaches(IsInLobby));
        EXPECT_EQ(PvpTickets::Count(), 8);
    }
}

// The server does not hear that the client is ready, so the duel cannot start. No second player is
// connected here, and leaving is free at each of the moments; in the last part nothing is pressed
// and the client must find its way out alone.
TEST_F(DuelPlay, AServerThatNeverKicksOffHoldsNobody) {
    wire.Drop(Srv::PVP_READY);
    // Paired, match view loaded, readiness sent: three points on the way to a kick-off at which
    // the player may want to leave.
    const std::function<bool()> moments[] = {
        [] { return PvpNet::Session().Active(); },
        [] { return PZ::GameView::Current() != nullptr; },
        [this] { return wire.CountSent(Srv::PVP_READY) > 0; },
    };
    for (const auto& hasCome : moments) {
        // The place in the array names the failing moment; it works because the loop takes the
        // elements by reference.
        SCOPED_TRACE(&hasCome - moments);
        wire.sent.clear();
        Search();
        ASSERT_TRUE(Reaches(hasCome, 60));
        PressBack();
        Answer("Leave");
        ASSERT_TRUE(Reaches(IsInLobby, 10));
        EXPECT_EQ(PvpTickets::Count(), 8);
    }
    Search();
    ASSERT_TRUE(Reaches([] { return PZ::GameView::Current() != nullptr; }));
    ASSERT_TRUE(Reaches(IsInLobby, 60)) << "by itself";
    EXPECT_EQ(PvpTickets::Count(), 8);
}

// The first press closes the question. The second must not be taken as a new wish to leave that
// opens it again.
TEST_F(DuelPlay, TwoQuickEscapesLeaveTheQuestionOfLeavingClosed) {
    wire.Drop(Srv::PVP_READY);
    Search();
    ASSERT_TRUE(Reaches([this] { return wire.CountSent(Srv::PVP_READY) > 0; }, 60));
    PressBack();
    ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm, 5));
    Wait(0.5);
    for (int press = 0; press < 2; ++press) PressBack();
    EXPECT_FALSE(Common::ViewManager::Instance().IsWindowOpen(Id::Win_QuitPvPConfirm));
}

// The question is opened before the start and left unanswered while the duel begins. It must stay,
// and hold the play back, until the player has answered.
TEST_F(DuelPlay, TheQuestionOfLeavingOutlastsTheKickOff) {
    Search();
    ASSERT_TRUE(Reaches([] { return PZ::GameView::Current() != nullptr; }));
    PressBack();
    ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm, 5));
    ASSERT_TRUE(Reaches([] { return PvpNet::Session().IsRunning(); }, 60));
    Wait(3);
    ASSERT_TRUE(Common::ViewManager::Instance().IsWindowOpen(Id::Win_QuitPvPConfirm));
    EXPECT_FALSE(Match().Running());
    Press(Id::Win_QuitPvPConfirm, "Stay");
    Wait(1);
    EXPECT_TRUE(Match().Running());
}

// The request to close comes when the opponent is found but the match is not there yet. It is
// neither obeyed at once nor forgotten: the question waits in the match, and "Leave" then ends the
// game.
TEST_F(DuelPlay, WhoeverClosesTheWindowInTheLobbyMayAnswerOnceTheMatchIsThere) {
    TestPlayer ada(wire, "Ada");
    Search();
    ada.Send(Srv::PVP_MATCH_REQUEST, TestPlayer::DuelRequest());
    ASSERT_TRUE(Reaches([] { return PvpNet::Session().Active(); }));
    rt::AppLife::CloseWindow();
    ASSERT_TRUE(Reaches([] { return PZ::GameView::Current() != nullptr; }));
    Wait(0.5);
    ASSERT_FALSE(rt::AppLife::HasEnded());
    Press(Id::Win_QuitPvPConfirm, "Leave");
    Step();
    EXPECT_TRUE(rt::AppLife::HasEnded());
}

TEST_F(DuelPlay, LeavingBeforeTheKickOffIsAskedAndCostsATicketWhileSomebodyWaits) {
    TestPlayer ada(wire, "Ada");
    // Starts every case alike with 8 tickets and a human opponent, and returns at the given
    // moment. The check against a bot makes sure that somebody really is kept waiting.
    const auto meets = [this, &ada](const std::function<bool()>& moment) {
        EasySave::SetInt(PvpTickets::CountKey, 8);
        wire.sent.clear();
        Search();
        ada.Send(Srv::PVP_MATCH_REQUEST, TestPlayer::DuelRequest());
        ASSERT_TRUE(Reaches(moment));
        EXPECT_FALSE(PvpNet::Session().MatchInfo->opponent_is_bot());
    };
    const std::function<bool()> isPaired = [] { return PvpNet::Session().Active(); };
    const std::function<bool()> isLoading = [] { return PZ::GameView::Current() != nullptr; };
    const std::function<bool()> isReady = [] { return PvpNet::Session().ReadyAt.has_value(); };
    // The wire falls silent for the given seconds once the moment has come, then "later" seconds
    // pass before the player wants to leave. The question must announce the price by the id in
    // "words", and "tickets" is what he has afterwards.
    struct Case {
        const char* what;
        const std::function<bool()>& moment;
        double later, silence;
        const char* words;
        int tickets;
    };
    // Leaving has its price while the start can still be expected: 6 s after readiness it costs a
    // ticket, after 10.2 s it is free. If the server has been silent, it is free after 5.5 s
    // already.
    const Case cases[] = {
        {"paired", isPaired, 0, 0, "pvp_withdraw_costs", 7},
        {"loading", isLoading, 0, 0, "pvp_withdraw_costs", 7},
        {"ready", isReady, 6, 0, "pvp_withdraw_costs", 7},
        {"ready for long", isReady, 10.2, 0, "pvp_withdraw_free", 8},
        {"no word from the server", isReady, 5.5, 20, "pvp_withdraw_free", 8},
    };
    for (const auto& [what, moment, later, silence, words, tickets] : cases) {
        SCOPED_TRACE(what);
        meets(moment);
        wire.Silence(silence);
        Wait(later);
        for (const std::string answer : {"Stay", "Leave"}) {
            // Only for "Stay", since "Leave" after closing the window would end the application
            // and with it the test.
            const bool closesWindow = answer == "Stay" && tickets == 7;   // which costs the same
            closesWindow ? rt::AppLife::CloseWindow() : PressBack();
            ASSERT_TRUE(ReachWindow(Id::Win_QuitPvPConfirm, 5));
            EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                        testing::Contains(testing::Property(&StringID::Id, words)));
            Picture(rt::Format("duel_withdraw_{0}", what));
            EXPECT_TRUE(PvpNet::Session().IsOpen());
            Answer(answer.c_str());
        }
        ASSERT_TRUE(Reaches(IsInLobby));
        EXPECT_EQ(PvpTickets::Count(), tickets);
        // Ends the silence early, so that the server learns of the withdrawal and can release her.
        // The tickets are counted again afterwards, because its answer must not change the price
        // that was shown.
        wire.Silence(0);
        Wait(1);
        EXPECT_TRUE(ada.Take<Srv::PvpMatchResult>(Srv::PVP_MATCH_RESULT)) << "she is free";
        EXPECT_EQ(PvpTickets::Count(), tickets);
    }
    ada.Forget();
    meets(isLoading);
    // Quitting while the match loads skips the question. The ticket must be settled at once,
    // because no later step of this run could do it.
    rt::Frame::Quit();
    Step();
    EXPECT_FALSE(PvpTickets::IsPending()) << "the next start would give it back";
    EXPECT_EQ(PvpTickets::Count(), 7);
    EXPECT_TRUE(ada.Take<Srv::PvpMatchResult>(Srv::PVP_MATCH_RESULT));
}

// Before the kick-off either side's line can fail. The player must see whose it is while he waits
// and read it again in the message at the end, and in none of the three cases does he lose a
// ticket.
TEST_F(DuelPlay, WhoeverIsGoneBeforeTheKickOffIsSeenAndNamed) {
    TestPlayer ada(wire, "Ada");
    struct Case {
        const char* what;
        bool isOwnLine, doesAdaLeave;
    };
    for (const auto& [what, isOwnLine, doesAdaLeave] : {Case{"hers", false, true},
                                                        {"his, and she leaves", true, true},
                                                        {"his, and she waits", true, false}}) {
        SCOPED_TRACE(what);
        // In the first case she hangs up, so she has to come back before the next one.
        ada.LogIn();
        wire.sent.clear();
        Search();
        ada.Send(Srv::PVP_MATCH_REQUEST, TestPlayer::DuelRequest());
        ASSERT_TRUE(Reaches([] { return PvpNet::Session().Active(); }, 1)) << "whatever came between them";
        ASSERT_TRUE(Reaches([&] { return wire.CountSent(Srv::PVP_READY) > 0; }));
        Wait(1);
        const auto away = [] {
            return Common::ViewManager::Instance().GetWindow(Id::Win_PvPMatching)->Owner().Find("Other/Gone");
        };
        EXPECT_FALSE(away()->IsActiveInScene());
        if (isOwnLine) {
            // Refusing comes before the cut, or the client could be connected again at once.
            wire.Refuse();
            wire.Cut();
            Wait(1);
            if (doesAdaLeave) ada.Send(Srv::PVP_CANCEL_MATCH);
            Wait(5);
            ASSERT_TRUE(Win_CheckConnection::IsShowing());
            Picture("duel_is_off");
            EXPECT_THAT(Common::ViewManager::Instance()
                            .GetWindow(Id::Win_CheckConnection)
                            ->Owner()
                            .AllBelow<StringID>(),
                        testing::Contains(testing::Property(&StringID::Id, "check_connection_off")));
            wire.Refuse(false);   // the rest goes by itself
        } else {
            ada.HangUp();
            Wait(6);
            Picture("duel_waits_for_the_other");
            ASSERT_TRUE(away()->IsActiveInScene());
            // The time that is left for her to return, as shown 6 s after she hung up.
            EXPECT_EQ(away()->Find("Text")->Get<rt::UiText>()->Text(), "29");
        }
        // IsInLobby would not do here, because the message that is expected counts as an open
        // window.
        ASSERT_TRUE(Reaches(IsAtRest, 60) && ReachWindow(Id::Win_NoConnection, 5));
        Wait(1);
        Picture(rt::Format("duel_void_by_{0}", what));
        EXPECT_THAT(
            Common::ViewManager::Instance().GetWindow(Id::Win_NoConnection)->Owner().AllBelow<StringID>(),
            testing::Contains(testing::Property(&StringID::Id, isOwnLine ? "own_line_gone" : "oppo_left")));
        ASSERT_TRUE(Reaches(IsInLobby));
        EXPECT_EQ(PvpTickets::Count(), 8);
    }
}

// The player goes home while the line is dead, so he cannot see how the duel ended. At his next
// visit a message has to tell him, and it speaks of a lost star only if he had any: with 0 it must
// be the plain text, with 2 the other one.
TEST_F(DuelPlay, ADuelThatWasLostWithTheLinkIsToldAtTheNextVisit) {
    for (const int stars : {0, 2}) {
        SCOPED_TRACE(stars);
        PvpNet::CheatSetTier(1, 1, stars);
        KickOff();
        wire.Refuse();
        wire.Cut();
        ASSERT_TRUE(ReachWindow(Id::Win_CheckConnection, 20));
        Step(5, 0.1);
        Press(Id::Win_CheckConnection, "No");
        ASSERT_TRUE(Reaches(IsOnMap));
        wire.Refuse(false);
        // Time for the connection to return and for the duel to be over before he looks in again.
        Wait(30);
        SceneHelper::SwitchToPvP();
        ASSERT_TRUE(ReachWindow(Id::Win_AlertBox, 40));
        Step(10, 0.1);
        Picture(rt::Format("duel_lost_with_the_link{0}", stars));
        EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                    testing::Contains(
                        testing::Property(&StringID::Id, stars ? "pvp_line_loss_star" : "pvp_line_loss")));
        Press(Id::Win_AlertBox, "Yes");
        ASSERT_TRUE(Reaches(IsInLobby));
    }
}

// Runs the duels with default server settings in place of the embedded ones.
struct DuelOnAFriendsServer : DuelPlay {
    DuelOnAFriendsServer() : DuelPlay(server::Settings{}) {}
};

// The kick-off has taken a ticket, 7 of 8. The server then restarts in the middle of the duel, and
// the ticket must come back with a message that names the reason, whether the client reconnects at
// once or the player returns much later.
TEST_F(DuelOnAFriendsServer, ThatFailsCostsNoTicketAndTheLobbySaysWhy) {
    for (const bool isSoonBack : {true, false}) {
        SCOPED_TRACE(isSoonBack);
        Search();
        ASSERT_TRUE(Reaches(HasKickedOff, 60));
        EXPECT_EQ(PvpTickets::Count(), 7);
        // Set before the restart and the cut, so that a client that is to stay away finds no open
        // door in between.
        wire.Refuse(!isSoonBack);
        wire.Restart();
        wire.Cut();
        if (!isSoonBack) {   // he goes home, and looks in later
            ASSERT_TRUE(ReachWindow(Id::Win_CheckConnection, 20));
            Step(5, 0.1);
            Press(Id::Win_CheckConnection, "No");
            ASSERT_TRUE(Reaches(IsOnMap));
            wire.Refuse(false);
            wire.Jump(3600);
            SceneHelper::SwitchToPvP();
        }
        ASSERT_TRUE(ReachWindow(Id::Win_AlertBox, 40));
        Step(10, 0.1);
        Picture(rt::Format("duel_void{0}", isSoonBack));
        EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                    testing::Contains(testing::Property(&StringID::Id, "pvp_server_failed")));
        EXPECT_EQ(PvpTickets::Count(), 8);
        Press(Id::Win_AlertBox, "Yes");
        ASSERT_TRUE(Reaches(IsInLobby));
    }
}

// The script is set in the constructor, which runs before SetUp and so before the first match.
struct DuelPlayWithAdverts : DuelPlay {
    DuelPlayWithAdverts() { Script("ads.interstitial.load: loaded"); }
};

// The three adverts end in three ways: closed after a while, failed, and opened without ever
// closing. The result has to appear within 31 s each time, so the last one cannot hold it up.
TEST_F(DuelPlayWithAdverts, TheResultComesAfterItsAdvertAlsoWhenThatNeverEnds) {
    TestPlayer ada(wire, "Ada");
    PZ::ABTest::SetRemoteValue("interstitial_frequency_win", "1");
    StartAdverts(*this);
    int adverts = 0;
    for (const char* advert : {"opened; closed after 3", "failed code=3", "opened"}) {
        SCOPED_TRACE(advert);
        Script(std::string("ads.interstitial.show: ") + advert);
        Step(30, 1);   // the advert before is long enough ago
        Search();
        ada.Send(Srv::PVP_MATCH_REQUEST, TestPlayer::DuelRequest());
        ASSERT_TRUE(Reaches([] { return PvpNet::Session().Active(); }));
        Srv::PvpReady ready;
        ready.set_match_id(PvpNet::Session().MatchId);
        ada.Send(Srv::PVP_READY, ready);
        ASSERT_TRUE(Reaches(HasKickedOff));
        ada.Send(Srv::PVP_ESCAPE, ready);
        // The script counts all the adverts shown so far, so the expected number grows with each
        // round.
        ++adverts;
        ASSERT_TRUE(Reaches([&] { return rt::ServiceScript::Count("ads.interstitial.show") == adverts; }));
        ASSERT_TRUE(ReachWindow(Id::Win_PvPDebriefing, 31));
        Press(Id::Win_PvPDebriefing, "Next");
        ASSERT_TRUE(Reaches(IsInLobby));
    }
}

// ---- Every fault at every state ----

enum class DuelState { Searching, Meeting, Loading, Waiting, Playing, TimeUp };
// A silence keeps the connection but lets nothing through, a cut breaks it, and the refusals also
// keep the client from coming back. ServerForgets restarts the server, which is then free to be
// reached again.
enum class LinkFault { ShortSilence, LongSilence, Cut, RefusedAWhile, RefusedForGood, ServerForgets };

// One instance per stage of a duel; the test itself goes through the faults, so every fault meets
// every stage.
class DuelFaults : public DuelPlay, public testing::WithParamInterface<DuelState> {
protected:
    // Some stages are recognised by what was sent or logged since the search began. The sent
    // messages and the log must therefore be cleared before it, or an earlier duel would satisfy
    // them. TimeUp means the last 150 ms of play.
    bool IsIn(DuelState state) {
        switch (state) {
            case DuelState::Searching:
                return wire.CountSent(Srv::PVP_MATCH_REQUEST) > 0;
            case DuelState::Meeting:
                return PvpNet::Session().Active();
            case DuelState::Loading:
                return PZ::GameView::Current();
            case DuelState::Waiting:
                return Log().Count("send ready") > 0;
            case DuelState::Playing:
                return HasKickedOff();
            case DuelState::TimeUp:
                return PvpNet::Session().IsPlaying() && PvpNet::Session().RemainingMsNow() < 150;
        }
        return false;
    }
    void Suffer(LinkFault fault) {
        using enum LinkFault;
        if (fault == ShortSilence || fault == LongSilence)
            return wire.Silence(fault == ShortSilence ? 8 : 50);
        // Also takes back an earlier refusal for the faults that need none. It stands before the
        // cut, so the first attempt to reconnect already meets it.
        wire.Refuse(fault == RefusedAWhile || fault == RefusedForGood);
        fault == ServerForgets ? wire.Restart() : wire.Cut();
    }
    /// Kicks no ball, but answers every window. Counts those that show a result.
    int SitItOut(LinkFault fault) {
        int results = 0;
        double nextPress = 0;
        const double begin = rt::Clock::RealTime();
        while (!IsInLobby() && !IsOnMap()) {
            const double passed = rt::Clock::RealTime() - begin;
            // The comma lets one statement record the failure and still return the count.
            if (passed > 200) return ADD_FAILURE() << "it waits for ever", results;
            // After 12 s the server can be reached again; until then attempts to reconnect fail.
            if (fault == LinkFault::RefusedAWhile && passed > 12) wire.Refuse(false);
            if (IsOpen(Id::Win_PvPDebriefing)) {
                ++results;
                Step(10, 0.1);
                Press(Id::Win_PvPDebriefing, "Next");
            } else if (Win_CheckConnection::IsShowing() && passed > nextPress) {
                Step(5, 0.1);
                // The link may have recovered during the half second before, and then there is no
                // button left to press.
                if (Win_CheckConnection::IsShowing())
                    Press(Id::Win_CheckConnection,
                          fault == LinkFault::RefusedForGood && passed > 15 ? "No" : "Yes");
                // Two seconds between presses give a retry time to work before the next one.
                nextPress = passed + 2;
            }
            Step(1, 0.4);
        }
        return results;
    }
};

// Compares three things after each fault: the duels the server has booked, the tickets that are
// gone and the results that were shown. A duel that was not booked must cost nothing.
TEST_P(DuelFaults, CostATicketOnlyForADuelThatTheServerCountsAndAlwaysLeadOut) {
    using enum LinkFault;
    int bookedBefore = 0;
    // RefusedForGood comes last because SitItOut then answers "No", which can end on the map,
    // while Search needs the lobby. ExpectAnOrdinaryCareerMatch can start from either.
    for (const LinkFault fault :
         {ShortSilence, LongSilence, Cut, RefusedAWhile, ServerForgets, RefusedForGood}) {
        SCOPED_TRACE(static_cast<int>(fault));
        EasySave::SetInt(PvpTickets::CountKey, 5);
        wire.sent.clear();
        Log().Clear();
        Search();
        // Up to 130 s, since for TimeUp nearly the whole duel has to pass first.
        ASSERT_TRUE(Reaches([&] { return IsIn(GetParam()); }, 130));
        Suffer(fault);
        const int results = SitItOut(fault);
        // The line must work again before the statistics are asked for, and the 2 s after that let
        // the server's answer arrive.
        wire.Refuse(false);
        wire.Silence(0);
        PvpNet::LoadInfo();
        Step(20, 0.1);
        const Srv::PvpPlayerStats& stats = *PvpNet::MyStats();
        const int booked = stats.total_wins() + stats.total_draws() + stats.total_losses();
        // The statistics grow over the whole test, so the booking of this round is the difference.
        // With 1 duel booked before and 2 now, 1 was counted and 4 of the 5 tickets remain.
        const int counted = booked - std::exchange(bookedBefore, booked);
        EXPECT_EQ(PvpTickets::Count(), 5 - counted);
        EXPECT_EQ(results, fault == RefusedForGood ? 0 : counted);   // he has gone home
        EXPECT_FALSE(PvpTickets::IsPending() || PvpNet::Session().Active());
        // The next fault would start from whatever state this one has left behind, and its
        // failures would say little.
        if (HasFailure()) return;
    }
    ExpectAnOrdinaryCareerMatch();
}

// The index is the place in the list given to the suite, so these names must keep the same order
// as its values. googletest allows only letters, digits and underscores in them.
std::string NameOfState(const testing::TestParamInfo<DuelState>& state) {
    constexpr const char* names[] = {"Searching", "Meeting", "Loading", "Waiting", "Playing", "TimeUp"};
    return names[state.index];
}

INSTANTIATE_TEST_SUITE_P(At, DuelFaults,
                         testing::Values(DuelState::Searching, DuelState::Meeting, DuelState::Loading,
                                         DuelState::Waiting, DuelState::Playing, DuelState::TimeUp),
                         NameOfState);

}   // namespace
