// From the opening to the result, and every way out in between.
#include <gtest/gtest.h>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/career/entries/MapRules.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/AppState.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/effects/Effects.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/controller/Rewind.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/show/GoalCelebration.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/windows/PlotMoment.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/stands/Crowd.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/assets/Files.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Frame.h"
#include "runtime/text/TextMesh.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiText.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

using Names = std::vector<std::string>;
using PZ::MatchLevels;
namespace Window = Common::WindowID;

/// With them a win in one go is at stake, which has its own offer and its own warning.
const std::string noAwards = "season_award_mode=0";

// Wins level after level and returns true with the decision of the last playable level open and
// unanswered. A match with one playable level returns at its first decision, with nothing won.
// False means that a decision was not reached, a win failed or the index did not grow.
[[nodiscard]] bool ReachLastLevel(ControlledMatch& game) {
    while (game.ReachDecision()) {
        const int level = MatchLevels::LevelIndex();
        if (level == MatchLevels::LastPlayableLevelIndex()) return true;
        // The index has to grow before the next round. Otherwise the loop could take the level
        // just won for a new one and win it again.
        if (!game.WinLevel() || !game.WaitUntil([&] { return MatchLevels::LevelIndex() > level; }))
            return false;
    }
    return false;
}

TEST(MatchFlow, OpensWithTheCutscenesOfItsOccasion) {
    // One opening: the scene, the memory of the device and the cutscenes expected in just this
    // order. An empty list means that none may play.
    struct Case {
        const char* what;
        int scene, memoryMB;
        Names cutscenes;
    };
    // The first two rows differ by one megabyte and so pin the limit: 1537 still plays the
    // cutscenes, 1536 plays none.
    const Case cases[] = {
        {"league", 9, 1537, {"admission_1", "admission_2"}},
        {"too little memory", 9, 1536, {}},
        {"first training", 1, 4096, {}},
        {"third training", 3, 4096, {"coach_teaching_2"}},
        {"cup final",
         20,
         4096,
         {"cup_enter_field_open_scene", "cup_enter_field_walk", "admission_1", "admission_2"}},
    };
    for (const auto& [what, scene, memoryMB, cutscenes] : cases) {
        SCOPED_TRACE(what);
        ControlledMatch game({.scene = scene, .levels = {11001}});
        // The memory is set before the game is stepped towards its first decision, because the
        // choice of cutscenes has to see it.
        rt::Profile::Current().memoryMB = memoryMB;
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_EQ(game.Cutscenes(), cutscenes);
        // Whatever has played, no window may be left over and the ball must hang directly below
        // the match, where play expects it.
        EXPECT_EQ(Common::ViewManager::Instance().WindowCount(), 0);
        EXPECT_EQ(game.Match().GetBall()->Parent(), &game.Match().Owner());
    }
}

TEST(MatchFlow, TheKeeperSetsUpTheWallThatStandsThere) {
    for (const auto& [what, level, cutscene] : {std::tuple("in front of the goal", 11028, true),
                                                {"with a wall of two", 11080, false},
                                                {"near the halfway line", 11204, false}}) {
        ControlledMatch game({.scene = 12, .levels = {level}}, noAwards);
        ASSERT_TRUE(game.ReachDecision());
        // The count is compared with a bool, so true asks for exactly one. A cutscene that plays
        // twice fails as well as one that is missing.
        EXPECT_EQ(std::ranges::count(game.Cutscenes(), "freekick_gk_middle"), cutscene) << what;
    }
}

TEST(MatchFlow, TheBoardMarksHisOwnSide) {
    // In scene 9 his side is on the left, in scene 10 on the right. Both marks are looked at, as a
    // board that marks both sides would pass half of the test.
    for (const auto& [scene, own, other] : {std::tuple(9, "left", "right"), {10, "right", "left"}}) {
        ControlledMatch game({.scene = scene});
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(1);
        EXPECT_TRUE(game.HudShows(rt::Format("ScoreBoard/{0}/own", own))) << scene;
        EXPECT_FALSE(game.HudShows(rt::Format("ScoreBoard/{0}/own", other))) << scene;
    }
}

TEST(MatchFlow, SkipsCinematicEntriesAndEndsAfterTheLastPlayableOne) {
    // Entries of -1 are cinematic and keep their place in the index: the playable levels are
    // number 1 and number 3. The last -1 comes after the final decision and must not hold up the
    // result.
    ControlledMatch game({.scene = 9, .levels = {-1, 11008, -1, 11009, -1}});
    game.ExpectError("Missing level id -1");   // no match of the career has one
    ASSERT_TRUE(game.ReachDecision());
    EXPECT_EQ(MatchLevels::LevelIndex(), 1);
    EXPECT_EQ(game.HudSays("ScoreBoard/bg_timeboard"), "7'");

    ASSERT_TRUE(ReachLastLevel(game));
    EXPECT_EQ(MatchLevels::LevelIndex(), 3);
    EXPECT_EQ(game.HudSays("ScoreBoard/bg_timeboard"), "52'");
    // In scene 9 the right side belongs to the opponents, so this 1 is a goal of theirs and not
    // the one for the level just won.
    EXPECT_EQ(game.HudSays("ScoreBoard/right/score1"), "1");

    ASSERT_TRUE(game.WinLevel());
    EXPECT_TRUE(game.ReachWindow(Window::Win_DebriefingNew));
}

TEST(MatchFlow, AWonMatchEndsInOrderAndReplaysItsGoalsForEver) {
    // The last level is reached before anything subscribes. The callbacks then write down only
    // what belongs to the end of the match, and story can be compared as a whole.
    ControlledMatch game({.scene = 9}, "timeline_meet_legend=false");
    ASSERT_TRUE(ReachLastLevel(game));
    Names story;
    game.Match().OnLevelSucceedEvent += {nullptr, [&](int) { story.push_back("level finished"); }};
    game.Match().OnMatchSucceedEvent += {nullptr, [&] {
                                             // The score board has no event here. Whether its
                                             // window is open is looked up at the moment the match
                                             // succeeds, so its entry comes before that of the
                                             // success or is missing.
                                             if (game.IsOpen(Window::Win_ScoreBoard1))
                                                 story.push_back("score board");
                                             story.push_back("match succeeded");
                                         }};
    LevelTimelineLoader::Instance().OnTimeLinePrepare.Add({nullptr, [&] {
                                                               // The result is noted by the first cutscene prepared
                                                               // after the success, and only if its window is open
                                                               // by then. A later cutscene no longer finds "match
                                                               // succeeded" as the newest entry and adds no second
                                                               // result.
                                                               if (story.back() == "match succeeded" &&
                                                                   game.IsOpen(Window::Win_DebriefingNew))
                                                                   story.push_back("result");
                                                               story.push_back("cutscene");
                                                           }});
    // The camera line is counted further down, and one from an earlier celebration must not answer
    // for this one.
    game.Log().Clear();

    // With the older messages forgotten, at(0) is the celebration of this goal. If none was sent,
    // at throws and the test fails there.
    game.ForgetSent();
    game.TellGoal();
    const auto party = game.SentAs<EngineMessages::FloatValues>(OpCode::CsCelebration).at(0);
    EXPECT_EQ(party.values(1), static_cast<float>(EngineMessages::Excited));   // it wins the match
    EXPECT_EQ(party.values(5), static_cast<float>(game.Match().GetMatchConfig().heroid()));
    EXPECT_GE(party.values_size(), 8);
    EngineMessages::IntValues header;   // seen after the goal was told; the scorer still gets his camera
    header.add_values(0);
    header.add_values(game.Match().HeroDatabaseId);
    game.Tell(OpCode::ScLastTouchPlayer, header.SerializeAsString());
    EXPECT_TRUE(game.WaitUntil([&] { return game.Log().Count("CelebrationCamera Active") > 0; }, 2));
    game.Wait(3);   // while he runs the clock stands
    EXPECT_NE(game.HudSays("ScoreBoard/bg_timeboard/time"), "90'");
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().GamePhase == PZ::GamePhase::Replay; }, 30));

    // One cutscene follows the finished level, one comes with the result and one after it. The
    // order matters: the board is open before the success is told, and the result comes only after
    // it.
    EXPECT_EQ(story, (Names{"level finished", "cutscene", "score board", "match succeeded", "result",
                            "cutscene", "cutscene"}));
    const Names cutscenes = game.Cutscenes();
    ASSERT_EQ(cutscenes.size(), 3u);
    // Either variant is allowed here, but the kinds must come in this order.
    EXPECT_TRUE(cutscenes[1] == "w1" || cutscenes[1] == "win2") << cutscenes[1];
    EXPECT_TRUE(cutscenes[2] == "l1" || cutscenes[2] == "l2") << cutscenes[2];
    EXPECT_EQ(GameProgress::Progress(), 10);

    std::vector<int> clips;
    // A clip is noted only when it differs from the one before: 0 0 1 1 0 becomes 0, 1, 0. The
    // third entry equals the first when the two goals have been shown and the replay begins again.
    ASSERT_TRUE(game.WaitUntil(
        [&] {
            const int clip = ReplayManager::Instance().CurrentReplayClip();
            if (clips.empty() || clips.back() != clip) clips.push_back(clip);
            return clips.size() == 3;
        },
        60));
    EXPECT_EQ(clips[2], clips[0]);
}

/// Match 12 is lost 2-3 although he has scored all that he could.
TEST(MatchFlow, AfterTheLastCheeringTheClockRunsToNinetyAndTheOthersScoreOnItsWay) {
    // The score is taken from the scene and not written here as numbers, so the test follows the
    // data of the match.
    ControlledMatch game({.scene = 12, .levels = {11000}}, "plot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    const auto isWhistled = [&] { return game.HudSays("ScoreBoard/bg_timeboard/time") == "90'"; };
    const PZ::GameData::Scene& scene = *PZ::GameDataEffective::Now().Scene;
    const std::string own = std::to_string(scene.MyScore), other = std::to_string(scene.OppoScore);
    // The commentator names the home side first. With 2 for him and 3 for the others this is "2-3"
    // at home and "3-2" away.
    const std::string end = scene.IsHome ? own + "-" + other : other + "-" + own;
    game.TellGoal();
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([&] { return game.View().celebration->celebrating; }, 5));
    // Stepped frame by frame, because the final score may not be given away in a single frame of
    // the cheering.
    for (; game.View().celebration->celebrating; game.Step())
        ASSERT_EQ(game.HudSays("Plot").find(end), std::string::npos) << "while they cheer";
    game.Step(2);
    const rt::Transform& eye = PZ::PitchcraftCamera::Instance()->ControlCamera->Place();
    // The factor drops the height of the view. The stands are judged by the level direction, which
    // is normalised again since it has become shorter.
    const rt::Vec3 ahead = eye.Forward() * rt::Vec3{1, 0, 1};
    EXPECT_EQ(Crowd::Instance()->SideBehind(eye.Position(), rt::Normalized(ahead)),
              scene.IsHome ? Crowd::Away : Crowd::Home);   // of those who score now
    // Only when the clock says 90' must the others' goals be on the board, and in the words of the
    // commentator too.
    ASSERT_TRUE(game.WaitUntil(isWhistled, 5));
    EXPECT_EQ(game.HudSays("ScoreBoard/left/score0"), scene.IsHome ? own : other);
    EXPECT_EQ(game.HudSays("ScoreBoard/right/score1"), scene.IsHome ? other : own);
    const std::string line = game.HudSays("Plot");
    EXPECT_NE(line.find(end), line.npos) << line;
}

TEST(MatchFlow, TheClockInTheStadiumIsThatOfTheHud) {
    ControlledMatch game({.scene = 20, .levels = {11000}}, noAwards);
    ASSERT_TRUE(game.ReachDecision());
    const rt::Object* board = rt::Object::FindInScenes("scoreboard/face/time");
    // Not each stadium needs to have such a clock. Without one there is nothing to compare, and
    // the message asks for another scene instead of blaming the clock.
    ASSERT_TRUE(board) << "choose another match";
    const auto inStadium = [&] { return board->Get<rt::TextMesh>()->Text(); };
    const auto isWhistled = [&] {
        const std::string minute = game.HudSays("ScoreBoard/bg_timeboard/time");   // "55'"
        // The last character, the minute mark, is cut off and ":00" put in its place: "55'" must
        // stand beside "55:00". An empty HUD clock is let pass, as it shows no time to compare.
        EXPECT_TRUE(minute.empty() || inStadium() == minute.substr(0, minute.size() - 1) + ":00")
            << inStadium() << " beside " << minute;
        return minute == "90'";
    };
    game.TellGoal();
    ASSERT_TRUE(game.WinLevel());
    // The comparison sits inside the condition, so it is made each time the wait asks and not only
    // once at the whistle.
    ASSERT_TRUE(game.WaitUntil(isWhistled, 30));
    ASSERT_TRUE(game.ReachWindow(Window::Win_DebriefingNew));
    // Asked once more with the result open: the clock of the stadium has to keep its last time.
    EXPECT_EQ(inStadium(), "90:00");
}

TEST(MatchFlow, WhatTheOpponentsScoreBetweenTwoLevelsIsSeenAndTold) {
    ControlledMatch game({.scene = 9}, noAwards + "\nplot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    // Both levels are kept as copies. The comparison then does not depend on what CurrentLevel
    // returns after the index has moved on.
    const PZ::GameData::Level first = *MatchLevels::CurrentLevel();
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([] { return MatchLevels::LevelIndex() == 1; }, 20));
    const PZ::GameData::Level second = *MatchLevels::CurrentLevel();
    // The match must have an opponents' goal between its first two levels, or the wait below would
    // prove nothing.
    ASSERT_GT(second.OppoScore, first.OppoScore) << "choose another match";
    const auto theirs = [&] { return game.HudSays("ScoreBoard/right/score1"); };   // he is at home
    // Just after the change of level the board still has the old score. The new one has to come
    // while he can see it, within five seconds, and the commentator must name it at the same time.
    EXPECT_EQ(theirs(), std::to_string(first.OppoScore));
    ASSERT_TRUE(game.WaitUntil([&] { return theirs() == std::to_string(second.OppoScore); }, 5));
    const std::string line = game.HudSays("Plot");
    EXPECT_NE(line.find(rt::Format("{0}-{1}", second.MyScore, second.OppoScore)), line.npos) << line;
    game.Wait(4);
    EXPECT_NE(game.HudSays("Plot"), line) << "then the commentator goes on";
}

/// Before the second question of this match the engine plays a pass, which the commentator praises.
TEST(MatchFlow, ALevelsLineComesOnceWhenHeIsAskedAndStays) {
    ControlledMatch game({.scene = 81}, noAwards + "\nplot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    game.TellGoal();
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([] { return MatchLevels::LevelIndex() == 1; }, 20));
    ASSERT_TRUE(game.ReachPlay());
    int lines = 0, comments = 0;
    bool hasLine = false, hasComment = false;
    // Ten seconds are looked at frame by frame, since a line that flickers or overlaps a comment
    // for one frame would escape a longer step.
    for (int frame = 0; frame < 10 * 60; ++frame) {
        game.Step();
        const bool isAsked =
            game.Match().ballDestInput->InputStep() != PZ::BallDestInput::INPUT_STATE::INPUT_NONE;
        // exchange stores what is shown now and returns what was shown before. A line is counted
        // only when it appears, so one that stays for 300 frames counts once.
        const bool hadLine = std::exchange(hasLine, game.HudShows("Plot"));
        const bool hadComment = std::exchange(hasComment, game.HudShows("Comments/CommentaryNew"));
        lines += hasLine && !hadLine;
        comments += hasComment && !hadComment;
        // Two rules in one: the line of the level may be seen only while he is asked, and not
        // together with a comment.
        ASSERT_FALSE(hasLine && (hasComment || !isAsked)) << "frame " << frame;
    }
    EXPECT_TRUE(hasLine);
    EXPECT_EQ(lines, 1);
    // The praise for the pass has to occur once. Without it the two would never have competed for
    // their place and the rule above would not have been tested.
    EXPECT_EQ(comments, 1) << "choose another match";
}

TEST(MatchFlow, HowABallWasLostIsSaidBeforeTheWordsOfItsBar) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    // His aiming is ended first, because while he aims the bar of a lost ball is not shown at all.
    game.Match().ballDestInput->FinishInput(0);
    Names story;
    for (const OpCode said : {OpCode::ScCommInterception, OpCode::ScCommClearance}) {
        game.Driver().ConsumeMessage({said});
        // story is empty only in the first round, so the bar is started once, right after the
        // interception. The clearance is then told while the bar is under way.
        if (story.empty()) game.Driver().ConsumeMessage({OpCode::ScPzStartLastDitch});
        for (int frame = 0; frame < 2 * 60; ++frame) {
            game.Step();
            // Both texts are joined without a gap. If they were seen together, the joined text
            // would be an entry of its own and story would not match.
            const std::string seen = game.HudSays("Comments/CommentaryNew") + game.HudSays("LastDitch/Words");
            if (story.empty() || story.back() != seen) story.push_back(seen);
        }
    }
    EXPECT_EQ(story, (Names{"Cut out!", "Your team fights for the ball", "Cleared!", ""}));
}

TEST(MatchFlow, WhoAimsSeesNoBarOfALostBall) {   // it lies where he is advised
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    PZ::BallDestInput& input = *game.Match().ballDestInput;
    const auto loseBall = [&] { game.Driver().ConsumeMessage({OpCode::ScPzStartLastDitch}); };
    // The same message is sent twice, with only the state of the input changed in between: it must
    // be ignored while he aims and show the bar once he has finished.
    loseBall();
    EXPECT_FALSE(game.HudShows("LastDitch"));
    input.FinishInput(0);
    loseBall();
    EXPECT_TRUE(game.HudShows("LastDitch"));
    // Being asked again has to take down a bar that is already there, not only keep a new one from
    // opening.
    input.OnAsked.Invoke();
    EXPECT_FALSE(game.HudShows("LastDitch"));
}

TEST(MatchFlow, GoalsThatNobodyWatchedAreToldOnceByWhatTheyMean) {
    // A row says where the news is due: at the start of the match or at the second level, and in
    // the second case whether he has scored a goal of his own before it.
    const struct {
        int scene;
        bool isFirstLevel, scoresBefore;
        const char* words;
    } cases[] = {
        {10, true, false, "Oppo_Lead"},  {11, true, false, "Own_Lead"}, {14, true, false, "Goals_Both"},
        {27, false, false, "Own_Lead"},   // after a penalty that he has saved
        {9, false, true, "Oppo_Level"},   // his own goal was no news
        {12, false, true, "Oppo_Twice"},
    };
    for (const auto& [scene, isFirstLevel, scoresBefore, words] : cases) {
        SCOPED_TRACE(scene);
        ControlledMatch game({.scene = scene}, noAwards + "\nplot_text=true");
        if (!isFirstLevel) {
            ASSERT_TRUE(game.ReachDecision());
            // His goal is told only where the row wants one. In match 27 the first level is won
            // without any, so the news there speaks of the other goals alone.
            if (scoresBefore) game.TellGoal();
            ASSERT_TRUE(game.WinLevel());
            ASSERT_TRUE(game.WaitUntil([] { return MatchLevels::LevelIndex() == 1; }, 20));
        }
        ASSERT_TRUE(game.ReachPlay());
        ASSERT_TRUE(game.WaitUntil([&] { return !game.HudSays("Plot").empty(); }, 5));
        const PZ::GameData::Level& level = *MatchLevels::CurrentLevel();
        // The numbers go into the words in the order of the board, home side first, whichever side
        // is his.
        const auto [home, guest] = PZ::StadiumBoard::HomeAndGuest(level);
        const std::string news =
            PZ::GameDataEffective::Now().FormatStringById(words, std::array{home, guest});
        EXPECT_EQ(game.HudSays("Plot"), news);
        EXPECT_EQ(game.HudSays("ScoreBoard/left/score0"), std::to_string(home));
        EXPECT_EQ(game.HudSays("ScoreBoard/right/score1"), std::to_string(guest));
        // The rest asks whether the news is repeated when the same start is played again, which
        // only the rows with news at the start can show.
        if (!isFirstLevel) continue;
        game.View().RestartGame(false);
        // The old line has to vanish before a new one is waited for. Otherwise the line still
        // standing there would be taken for that of the second start.
        ASSERT_TRUE(game.WaitUntil([&] { return game.HudSays("Plot").empty(); }, 5));
        ASSERT_TRUE(game.WaitUntil([&] { return !game.HudSays("Plot").empty(); }, 10));
        EXPECT_NE(game.HudSays("Plot"), news) << "he knows";
    }
}

/// Match 57: 1-1 away from home, then 4-3 on penalties.
TEST(MatchFlow, AShootOutTellsItsScoreAtEachKickAndInTheResult) {
    ControlledMatch game({.scene = 57}, noAwards + "\nplot_text=true");
    // He plays away, so the other side's number goes in first. Own 2 and other 3 are read as
    // "3-2".
    const auto inWords = [](const char* id, int own, int other) {
        return PZ::GameDataEffective::Now().FormatStringById(id, std::array{other, own});
    };
    ASSERT_TRUE(game.ReachDecision());
    // What is said before a kick, with the shoot-out score as it stands before that kick.
    struct Kick {
        const char* words;
        int own, other;
    };
    // Traced: at 2-3 he can level, and his goal makes it 3-3. The save that follows leaves 3-3,
    // and the next kick can win. That last goal makes 4-3, which the result below writes as "3-4"
    // because he is away.
    for (const auto& [words, own, other] :
         {Kick{"ShootOut_Level", 2, 3}, {"ShootOut_Save", 3, 3}, {"ShootOut_Win", 3, 3}}) {
        SCOPED_TRACE(words);
        const int level = MatchLevels::LevelIndex();
        ASSERT_TRUE(game.WinLevel());
        ASSERT_TRUE(game.WaitUntil([&] { return MatchLevels::LevelIndex() > level; }, 30));
        ASSERT_TRUE(game.ReachDecision());
        const std::string line = inWords(words, own, other);
        EXPECT_TRUE(game.WaitUntil([&] { return game.HudSays("Plot") == line; }, 5)) << game.HudSays("Plot");
        EXPECT_EQ(game.HudSays("ScoreBoard/penalties"), rt::Format("{0}-{1} on penalties", other, own));
        // The kicks of the shoot-out have their own place. The ordinary score has to stay 1-1
        // throughout.
        for (const char* score : {"ScoreBoard/left/score0", "ScoreBoard/right/score1"})
            EXPECT_EQ(game.HudSays(score), "1");
    }
    for (const std::string& cutscene : game.Cutscenes())
        EXPECT_EQ(cutscene.find("penalty"), cutscene.npos) << "no foul has led to it";

    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.ReachWindow(Window::Win_ScoreBoard1));
    const rt::Object& board = Common::ViewManager::Instance().GetWindow(Window::Win_ScoreBoard1)->Owner();
    const auto says = [&](const char* part) { return board.FindBelow(part)->GetBelow<rt::UiText>()->Text(); };
    // Here too the shoot-out is written apart, and the final score below keeps its 1.
    EXPECT_EQ(says("Penalties"), "3-4 on penalties");
    EXPECT_EQ(board.Find("Board/Final/Score/Home")->Get<rt::UiText>()->Text(), "1");
}

TEST(MatchFlow, TheBallIsSeenInTheNetBeforeItsScorerIs) {
    ControlledMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    const auto isScorerSeen = [&] { return game.Log().Count("CelebrationCamera Active") > 0; };
    // The goal is told without the ball being in the net yet. For two seconds the camera must wait
    // for that message, however long the goal has been known.
    game.TellGoal(false);
    EXPECT_FALSE(game.WaitUntil(isScorerSeen, 2));
    game.Tell(OpCode::ScSfxGoalScored);
    // The two waits follow each other, so together they allow the camera from 0.4 to 0.9 s after
    // the ball is in the net.
    EXPECT_FALSE(game.WaitUntil(isScorerSeen, 0.4f));
    EXPECT_TRUE(game.WaitUntil(isScorerSeen, 0.5f));
}

TEST(MatchFlow, ASavedPenaltyIsASuccessAndToldOnce) {
    ControlledMatch game({.scene = 12, .levels = {31000}});
    ASSERT_TRUE(game.ReachDecision());
    // The big praise has a place of its own on the HUD. The ordinary comment must stay empty, or
    // the save would be told twice.
    const auto isPraised = [&] { return game.HudShows("Comments/CommentaryNewGoal"); };
    game.Tell(OpCode::ScCommDeflect);
    EXPECT_TRUE(game.WaitUntil(isPraised, 1));
    EXPECT_FALSE(game.HudShows("Comments/CommentaryNew"));
    // Once the camera shows the keeper the praise has to be gone. Only then does the catch follow,
    // which must not bring it back.
    ASSERT_TRUE(game.WaitUntil([&] { return game.Match().picture.ShowsScorer(); }, 4));
    EXPECT_FALSE(isPraised()) << "it would lie across the keeper";
    game.Tell(OpCode::ScCommCatch);   // he has parried it first
    EXPECT_FALSE(game.WaitUntil(isPraised, 0.5));
}

TEST(MatchFlow, OnlyAGoalIsWrittenOnTheBoards) {
    ControlledMatch game({.scene = 27}, "celebration_change_billboards=4");   // a penalty to save
    ASSERT_TRUE(game.ReachDecision());
    const auto saysGoal = [&] {
        // A single board is enough. Its first material is looked at, and the path of the texture
        // tells whether it shows a goal picture.
        for (const auto& group : game.Match().AdBoardEffects)
            for (const rt::MeshRenderer* board : group->Owner().AllBelow<rt::MeshRenderer>())
                if (board->materials.front()->values.GetTexture("_MainTex")->Path().find("/goal_") !=
                    std::string::npos)
                    return true;
        return false;
    };
    // The celebration without a goal comes first. After the other one the boards could still carry
    // its pictures and spoil the answer.
    for (const bool isGoal : {false, true}) {
        game.Driver().CelebrateAgain(MatchLevels::CurrentLevelId(), isGoal);
        EXPECT_EQ(saysGoal(), isGoal);
    }
}

TEST(MatchFlow, TheFirstResultStaysUntilNext) {
    ControlledMatch game({.scene = 1, .levels = {11000}}, noAwards);
    ASSERT_TRUE(game.ReachDecision());
    // Set before the level is won, and the next line makes sure that the scene counts as one for
    // novices, since the rule below is tested for that case.
    SyncIntData::SetInt(Srv::select_role, 0);
    ASSERT_TRUE(PZ::GameDataEffective::Now().IsNoviceScene());
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.ReachWindow(Window::Win_DebriefingNew));
    const auto isLeft = [] { return !PZ::Match::GetMatch(); };
    // A full minute without a press must not leave the match. The wait is expected to run out, so
    // its false is the success.
    EXPECT_FALSE(game.WaitUntil(isLeft, 60));   // the cheering ends long before
    EXPECT_TRUE(game.IsOpen(Window::Win_DebriefingNew));
    EXPECT_FALSE(game.View().switchReplayBtn->Owner().IsActiveInScene()) << "it has one button";
    game.Press(Window::Win_DebriefingNew, "Next");
    // After the press the match has to be gone within one and a half seconds, which shows that the
    // button and not the time has ended it.
    EXPECT_TRUE(game.WaitUntil(isLeft, 1.5));
}

TEST(MatchFlow, EachResultIsCelebratedAndSaysFullTimeWhereItsStarsCome) {
    for (const auto& [flags, result] :
         {std::pair("", Window::Win_DebriefingNew), {"news_debriefing=true", Window::Win_NewsDebriefing}}) {
        SCOPED_TRACE(result);
        ControlledMatch game({.scene = 13, .levels = {11000}}, flags);
        ASSERT_TRUE(game.ReachDecision());
        ASSERT_TRUE(game.WinLevel());
        const auto& windows = Common::ViewManager::Instance();
        // The wait names the window of the row, because the flag decides which of the two results
        // opens.
        ASSERT_TRUE(game.WaitUntil([&] { return windows.IsWindowOpen(result); }, 30));
        game.Wait(0.3);
        EXPECT_TRUE(Effects::Instance().IsPlaying(EffectID::Effect_Win));
        EXPECT_TRUE(SoundEffect::Instance().IsSoundPlaying(SoundID::LevelComplete));
        const auto* window = windows.GetWindow(result);
        const rt::Object* words = window->Owner().Find("Foot/FullTime");
        if (!words) continue;   // the newspaper has no place for them
        const rt::Object& stars = *window->Owner().Find("Foot/Stars");
        EXPECT_TRUE(words->IsActive());
        // At 0.3 s the words stand where the stars will come and the stars are fully transparent.
        // After another 1.4 s, at 1.7 s, it must be the other way round.
        EXPECT_EQ(stars.Get<rt::UiGroup>()->alpha, 0);
        game.Wait(1.4);
        EXPECT_FALSE(words->IsActive());
        EXPECT_EQ(stars.Get<rt::UiGroup>()->alpha, 1);
    }
}

TEST(MatchFlow, ATrialEndsWithItsScoreAndATrainingWithout) {
    for (const auto& [scene, hasScore] : {std::pair(3, false), {4, true}}) {
        ControlledMatch game({.scene = scene}, noAwards);
        ASSERT_TRUE(ReachLastLevel(game));
        ASSERT_TRUE(game.WinLevel());
        ASSERT_TRUE(game.ReachWindow(Window::Win_DebriefingNew));
        // The score board is looked for while the result is open: the trial of scene 4 has both,
        // the training of scene 3 only the result.
        EXPECT_EQ(game.IsOpen(Window::Win_ScoreBoard1), hasScore) << scene;
    }
}

TEST(MatchFlow, TheWinningGoalCannotBeLostByEscapeOrByClosingTheGame) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(ReachLastLevel(game));
    // The exit button has to be there first. Then a refused Escape can only come from the goal and
    // not from a pause that was not yet allowed.
    game.Wait(2);
    ASSERT_TRUE(game.HudShows("Menu/Exit"));

    game.TellGoal();
    game.PressBack();
    EXPECT_FALSE(game.IsOpen(Window::Win_InGameSettingSimple));
    // The game is closed before WinLevel is called. The progress must already be counted by the
    // goal itself, and nothing may be left unsaved.
    rt::AppLife::Quit();
    game.Step();

    EXPECT_EQ(GameProgress::Progress(), 10);
    EXPECT_FALSE(PlayerSetting::IsDirty());
}

TEST(MatchFlow, EscapePausesFromTheFirstFrameOfPlayOn) {
    ControlledMatch game({.scene = 12, .levels = {11000}});
    // ReachPlay stops earlier than the exit button appears, which the next line makes sure of.
    // Escape has to work without the button.
    ASSERT_TRUE(game.ReachPlay());
    ASSERT_FALSE(game.HudShows("Menu/Exit"));
    game.PressBack();
    ASSERT_TRUE(game.ReachWindow(Window::Win_InGameSettingSimple));
    game.Wait(4);   // the button comes meanwhile
    // The button that comes up during the pause must not set the match going again.
    EXPECT_FALSE(game.Match().Running());
    game.Press(Window::Win_InGameSettingSimple, "Resume");
    EXPECT_TRUE(game.WaitUntil([&] { return game.Match().Running() && game.HudShows("Menu/Exit"); }, 3));
}

TEST(MatchFlow, WhoStartsOverReadsWhatWouldHaveHelped) {
    // Each row gives the scene, whether he shoots or passes, and the texts that must be told in
    // their order when he starts over.
    for (const auto& [scene, shoots, told] : {std::tuple(1, true, Names{"Lesson_PassFirst"}),
                                              {1, false, Names{"Lesson_Room"}},
                                              {3, true, Names{"Lesson_Again"}},   // a free kick
                                              {4, false, Names{"Lesson_StartOver"}},
                                              {9, true, Names{"Lesson_StartOver", "Lesson_PassFirst"}},
                                              {9, false, Names{"Lesson_StartOver", "Lesson_Room"}},
                                              {46, true, Names{"Lesson_StartOver"}}}) {   // it dares him
        SCOPED_TRACE(testing::Message() << scene << shoots);
        ControlledMatch game({.scene = scene}, noAwards + "\nplot_text=true");
        ASSERT_TRUE(game.ReachDecision());
        const rt::Vec3 mate = game.Match().GetPlayer(0, 2)->Place().Position();
        // The kick is entered straight into the input: a shot at the goal, at x = 55, or a pass to
        // the place of a team mate. The loss then follows from the kick that the advice is about.
        game.Match().ballDestInput->HitTest(shoots, shoots ? rt::Vec3{55, 1, 0} : mate, {});
        game.TellLoss();
        ASSERT_TRUE(game.ReachDecision());
        game.Wait(1);
        std::string words;
        // Several texts stand on lines of their own. Scene 9 after a shot gives
        // "Lesson_StartOver", a line break and "Lesson_PassFirst", each as its words.
        for (const std::string& id : told)
            words += (words.empty() ? "" : "\n") + StringLoader::Instance().GetString(id);
        // The level's own text is added only after a single lesson and only if it has one. Two
        // lessons leave no room for it.
        if (const std::string& lesson = MatchLevels::CurrentLevel()->PlotStr;
            told.size() == 1 && !lesson.empty())
            words += "\n" + PZ::GameDataEffective::Now().FormatStringById(lesson);
        EXPECT_EQ(game.HudSays("Plot"), words);
    }
}

TEST(MatchFlow, WhoStartsOverWithAShotIsNotToldToPass) {
    ControlledMatch game({.scene = 3}, "plot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    PZ::BallDestInput& input = *game.Match().ballDestInput;
    // The question is copied before it is altered, so the input that the game still holds is not
    // changed under it. The copy takes the place of a second decision in the same level.
    auto second = std::make_shared<EngineMessages::PzInput>(*input.CurrentInput);   // after a rebound
    second->set_sequenceid(1);
    second->set_func(EngineMessages::LONGPASS);
    input.CurrentInput = second;
    input.HitTest(true, {55, 1, 0}, {});
    // The kick is moved back to x = 20, which is 35 from the goal at 55, far enough for the advice
    // to be a pass.
    input.LastHitBallPos.x = 20;
    game.TellLoss();
    // The advice really is to pass. Without this check the missing text below could also mean that
    // no advice was found.
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().miss.advice == PZ::Miss::Advice::Pass; }, 1));
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(1);
    // The first question after the new start is a shot and no pass. So only the reason and the
    // level's own text may be read, and the advice is held back.
    EXPECT_EQ(game.HudSays("Plot"),
              StringLoader::Instance().GetString("Lesson_Again") + "\n" +
                  PZ::GameDataEffective::Now().FormatStringById(MatchLevels::CurrentLevel()->PlotStr));
}

TEST(MatchFlow, WhoStartsOverWithAPassReadsHowToShootWhenHeMay) {
    ControlledMatch game({.scene = 1}, "plot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    PZ::BallDestInput& input = *game.Match().ballDestInput;
    // Turns the present question into a shot with sequence 1. It serves twice: for the shot that
    // is lost, and for the later question at which the lesson is due.
    const auto askForShot = [&] {
        auto second = std::make_shared<EngineMessages::PzInput>(*input.CurrentInput);
        second->set_sequenceid(1);
        second->set_func(EngineMessages::SHOT);
        input.CurrentInput = second;
    };
    askForShot();
    input.HitTest(true, {55, 1, 0}, {});
    // At x = 35 he is 20 from the goal, and the catch told next makes it a shot that the keeper
    // has held.
    input.LastHitBallPos = {35, 0, 0};
    game.Driver().ConsumeMessage({OpCode::ScCommCatch});
    game.TellLoss();
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(1);
    const std::string lesson = StringLoader::Instance().GetString("Lesson_Corner");
    // The level begins with a pass, where a lesson about shooting would be of no use. It has to
    // wait for the first question that allows a shot.
    EXPECT_EQ(game.HudSays("Plot").find(lesson), std::string::npos) << game.HudSays("Plot");
    // The line of the start is taken down first, so that what is read after OnAsked can only be
    // the lesson.
    PZ::GameView::Current()->words->ShowPlot(false);
    askForShot();
    input.OnAsked.Invoke();
    EXPECT_EQ(game.HudSays("Plot"), lesson);
}

TEST(MatchFlow, TheDailyMatchSaysThatItStartsOver) {
    ControlledMatch game({.scene = 20, .levels = {11000}}, noAwards + "\nplot_text=true");
    ASSERT_TRUE(game.ReachDecision());
    // The running match is turned into a daily one after its first decision. The loss that follows
    // then has to be treated by the rules of the daily match.
    ASSERT_TRUE(PZ::GameDataEffective::SetupForDailyChallenge(false, 3, true));
    game.TellLoss();
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(1);
    const std::string reason = StringLoader::Instance().GetString("Lesson_StartOver");
    EXPECT_TRUE(game.HudSays("Plot").starts_with(reason)) << game.HudSays("Plot");
}

TEST(MatchFlow, TheSheetWithARewindTellsWhatToKnowOfTheLastKick) {
    using enum OpCode;
    // A kick, whether an item was used for it, how it was lost and the text that the sheet must
    // contain. An empty text means that its line is hidden.
    const struct {
        bool shoots, byItem;
        OpCode call;
        const char* lesson;
    } cases[] = {{true, false, ScCommMissFar, "Lesson_PassFirst"},
                 {true, false, ScCommOffside, ""},   // of a rebound
                 {false, false, ScCommInterception, "Lesson_Room"},
                 {true, true, ScCommMissNear, "item_name_forceshoot"}};
    for (const auto& [shoots, byItem, call, lesson] : cases) {
        SCOPED_TRACE(testing::Message() << lesson << int(call));
        // With an award at stake a loss on the first level already brings an offer. Without one
        // this level would start over and there would be no sheet to read.
        ControlledMatch game({.scene = 9});   // an award is at stake
        ASSERT_TRUE(game.ReachDecision());
        const rt::Vec3 mate = game.Match().GetPlayer(0, 2)->Place().Position();
        PZ::BallDestInput& input = *game.Match().ballDestInput;
        if (byItem) input.UseItem(PZ::GameData::ItemID::ForceShoot, true);
        input.HitTest(shoots, shoots ? rt::Vec3{55, 1, 0} : mate, {});
        // How the kick was lost is told before the loss itself, because the sheet draws its lesson
        // from it. The first two rows have the same kick and differ only in this.
        game.Driver().ConsumeMessage({call});
        game.TellLoss();
        ASSERT_TRUE(game.WaitUntil([] { return Common::ViewManager::Instance().GetCurrentWindow(); }, 10));
        const rt::Object& window = Common::ViewManager::Instance().GetCurrentWindow()->Owner();
        const rt::Object* line = window.Find("Sheet/Lesson");
        ASSERT_TRUE(line);
        // The first character of an empty text is 0, so this asks for the line exactly where the
        // row names a lesson.
        ASSERT_EQ(line->IsActive(), *lesson != 0);
        if (!line->IsActive()) continue;
        const std::string said = line->Get<rt::UiText>()->Text();
        // The lesson may stand among other words, so it is searched for and not compared with the
        // whole line.
        EXPECT_NE(said.find(StringLoader::Instance().GetString(lesson)), said.npos) << said;
    }
}

TEST(MatchFlow, ThePauseNamesWhatItsWaysOutCost) {
    // Exactly one of the two parts may be seen. With no award it is the cost, with a win in one go
    // still possible it is what is at stake.
    for (const auto& [flags, shown, hidden] :
         {std::tuple(noAwards, "Cost", "Stakes"), {std::string(), "Stakes", "Cost"}}) {
        ControlledMatch game({.scene = 9}, flags);
        ASSERT_TRUE(game.ReachDecision());
        game.PressBack();
        ASSERT_TRUE(game.ReachWindow(Window::Win_InGameSettingSimple));
        const rt::Object& sheet = Common::ViewManager::Instance().GetCurrentWindow()->Owner();
        EXPECT_TRUE(sheet.FindBelow(shown)->IsActiveInScene()) << shown;
        EXPECT_FALSE(sheet.FindBelow(hidden)->IsActiveInScene()) << hidden;
    }
}

TEST(MatchFlow, ClosingTheWindowFirstNamesWhatItTakesAndThenEndsTheGame) {
    // An empty answer means that the window is closed again instead of a button being pressed.
    // Both ways have to end the game.
    for (const auto& [awards, wins, answer] :
         {std::tuple(noAwards, 0, ""), {noAwards, 1, "Leave"}, {std::string(), 0, ""}}) {
        // With no awards and no wins there is nothing to lose, and the first close ends the game
        // at once. The other two rows have to ask.
        const bool takesSomething = wins > 0 || awards.empty();   // the row, or the first try
        ControlledMatch game({.scene = 9},
                             awards +
                                 "\njigsaw_config=5\njigsaw_activity_forcelevel=0\njigsaw_id=1\n"
                                 "jigsaw_personal_term=35\njigsaw_duration=2026-1-1,2099-12-31");
        ASSERT_TRUE(game.ReachDecision());
        // The rules of the activity are loaded before the streak is set, so that a row of wins has
        // something to count for when the window is closed.
        PZ::MapRules::Fetch({"activity"});
        ASSERT_TRUE(game.WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
        PZ::GameDataEffective::Now().SetWinningStreakCount(wins);
        // Two closes, one step apart, must still leave the question open. A double click would
        // otherwise answer it before it was read.
        for (int half = 0; half < 2; ++half) {   // of a double click
            rt::AppLife::CloseWindow();
            game.Step();
            ASSERT_EQ(rt::AppLife::HasEnded(), !takesSomething);
            if (!takesSomething) break;
        }
        if (!takesSomething) continue;
        game.Wait(1);
        // The window is looked up anew for each answer, as the question is closed by "Stay" and
        // opened again by the next close.
        const auto answers = [&](const char* button) {
            const Common::WindowBase& question = *Common::ViewManager::Instance().GetCurrentWindow();
            EXPECT_TRUE(question.Owner().FindBelow("Stakes")->IsActiveInScene());
            game.Press(question.WindowId.c_str(), button);
            game.Wait(0.5);
        };
        answers("Stay");
        EXPECT_TRUE(game.Match().Running());
        // Asked again after "Stay". This time a second passes before the next close, so it is no
        // double click but an answer, and the game ends.
        rt::AppLife::CloseWindow();
        game.Step();
        game.Wait(1);
        *answer ? answers(answer) : rt::AppLife::CloseWindow();
        game.Step();
        EXPECT_TRUE(rt::AppLife::HasEnded());
    }
}

TEST(MatchFlow, ThePauseResumesRestartsOrLeaves) {
    for (const std::string choice : {"Resume", "Restart", "Leave"}) {
        SCOPED_TRACE(choice);
        ControlledMatch game({.scene = 9}, noAwards);
        ASSERT_TRUE(ReachLastLevel(game));
        game.Wait(2);
        // The streak is the stake of this test: a restart gives it up, while going on or leaving
        // for the map keeps it.
        PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(3);
        game.ForgetSent();

        const auto isStreakSaved = [&] {
            const auto saved = rt::Files::Read(rt::Folders::Save() + "/player2.dat");
            return saved && saved->find("season_winning_streak\x10") != std::string::npos;   // with its value
        };
        PlayerSetting::Save();
        // The file is read from disk right after, so the writing must have finished before.
        PlayerSetting::FinishWriting();
        EXPECT_TRUE(isStreakSaved());
        // Both ways in which the game can end or be put aside are tried. Each has to leave a file
        // without the streak; playing on and saving again then puts it back for the next one.
        for (const auto& end :
             {std::function([] { rt::Frame::Quit(); }), std::function([] { rt::Frame::Pause(true); })}) {
            end();
            EXPECT_FALSE(isStreakSaved()) << "ending the game now would dodge a defeat";
            rt::Frame::Pause(false);
            PlayerSetting::Save();
        }
        // Nobody presses Escape here. The menu has to come from the break just made, and the match
        // must stand behind it.
        ASSERT_TRUE(game.ReachWindow(Window::Win_InGameSettingSimple));
        EXPECT_FALSE(game.Match().Running());
        const auto corners =
            rt::UiBox::Of(*Common::ViewManager::Instance().GetCurrentWindow()->Owner().FindBelow(choice))
                .WorldCorners();
        const rt::Vec3 button = (corners[0] + corners[2]) / 2;
        // The second tap lands where the button was or still is. It must not do anything more,
        // hence the single StartMatch below.
        for (int tap = 0; tap < 2; ++tap) game.Tap({button.x, button.y});
        game.Wait(1.5);

        EXPECT_FALSE(game.IsOpen(Window::Win_InGameSettingSimple));
        EXPECT_EQ(game.Sent(OpCode::StartMatch).size(), choice == "Restart" ? 1u : 0u);
        // The restart counts as a defeat and brings the streak to 0. The value in memory is
        // otherwise still 3, although the file was written without it.
        EXPECT_EQ(PZ::GameDataEffective::Now().SeasonWinningStreakCount(), choice == "Restart" ? 0 : 3);
        ASSERT_EQ(PZ::Match::GetMatch() == nullptr, choice == "Leave");
        // After "Leave" there is no match any more, and the checks below would have nothing to
        // ask.
        if (choice == "Leave") continue;
        EXPECT_TRUE(game.Match().Running());
        EXPECT_EQ(MatchLevels::LevelIndex(), choice == "Restart" ? 0 : 1);
    }
}

TEST(MatchFlow, WhoTookTheBallStandsThereInRedUntilTheRewind) {
    ControlledMatch game({.scene = 9, .levels = {11008, 11003}}, noAwards);
    ASSERT_TRUE(ReachLastLevel(game));
    // Gathers the men of both teams of whom at least one part is drawn singled out. It is used
    // with the sheet open and again after the rewind.
    const auto reds = [&] {
        std::vector<int> men;
        for (int team = 0; team < PZ::Match::teamCount; ++team)
            for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
                const auto parts = game.Match().GetPlayer(team, slot)->Owner().AllBelow<rt::MeshRenderer>();
                if (std::ranges::any_of(
                        parts, [](const auto* part) { return part->block.Number("_SingledOut") > 0; }))
                    men.push_back(game.Match().GetPlayerInfo(team, slot)->PlayerId);
            }
        return men;
    };
    game.KickAsSuggested();
    game.Wait(1);   // his run-up, and some of the ball's way
    const int keeper = game.Match().GetPlayerInfo(1, 0)->PlayerId;
    EngineMessages::IntValues touch;
    // The last touch is put on the opponents' keeper before the deflection is told, since it
    // decides who is blamed for the lost ball.
    touch.add_values(keeper);
    game.Tell(OpCode::ScLastTouchPlayer, touch.SerializeAsString());
    game.Tell(OpCode::ScCommDeflect);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().miss.frame > 0; }));
    // The place is noted when the miss has just been recorded. Play goes on for half a second, and
    // the sheet must still show the ball within 1 of this place.
    const rt::Vec3 ball = game.Match().GetBallPos();
    game.Wait(0.5);
    game.TellLoss();
    ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
    EXPECT_FALSE(game.HudShows("Comments/CommentaryNew")) << "an earlier word lies across him";
    EXPECT_EQ(reds(), std::vector{keeper});
    EXPECT_LT(rt::Length(game.Match().GetBallPos() - ball), 1) << "where it was then";

    game.Press(Window::Win_RewindConfirmSimple, "Rewind");
    ASSERT_TRUE(game.ReachDecision());
    // The rewind has to undo what was done for the picture: no man stays red, and the ball has its
    // ordinary size again.
    EXPECT_TRUE(reds().empty());
    EXPECT_EQ(game.Match().GetBall()->Place().LocalScale(), (rt::Vec3{1, 1, 1}));
    game.KickAsSuggested();
    // The save of the first try must not colour this one. If it were remembered, the shot that
    // goes wide now would still be told as saved.
    game.Driver().ConsumeMessage({OpCode::ScCommMissFar});
    EXPECT_EQ(game.Driver().miss.words, "MissFar_1") << "only the first try was saved";
}

TEST(MatchFlow, ARewindPlaysBackwardsAndAsksTheLostDecisionAgain) {
    ControlledMatch game({.scene = 9, .levels = {11008, 11003}}, noAwards + "\nrewind_steps=0");
    ASSERT_TRUE(ReachLastLevel(game));
    // The first kick of this level leads to a second question. The rewind below has to return to
    // that one, sequence 1, and not to the start of the level.
    game.KickAsSuggested();
    ASSERT_TRUE(game.ReachDecision());
    const PZ::BallDestInput& input = *game.Match().ballDestInput;
    ASSERT_EQ(input.InputSequenceId(), 1);
    // Place, frame and last answer are noted at the question, before the losing kick. They are the
    // measure of what the rewind must bring back.
    const rt::Vec3 ball = game.Match().GetBallPos();
    const int askedAt = game.Match().FrameCount;
    const std::string answered = input.LastInput->SerializeAsString();

    game.KickOutOfPlay();
    ASSERT_TRUE(game.WaitUntil([&] { return game.IsOpen(Window::Win_RewindConfirmSimple); }, 15));
    game.ForgetSent();
    game.Wait(1);
    // While the offer stands no more data may be requested, so the match waits where it was lost.
    EXPECT_TRUE(game.Sent(OpCode::RequestData).empty());
    const auto recorded = static_cast<float>(ReplayManager::Instance().GetBuffer().size());
    rt::Object& man = game.Match().Owner();
    // Two marks, one in the very frame of the question and one a frame later. The first belongs to
    // what is kept, the second to what is undone.
    for (const int frame : {askedAt, askedAt + 1}) Effects::Instance().TryAttachTackleEffect(man, man, frame);

    game.Press(Window::Win_RewindConfirmSimple, "Rewind");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().GamePhase == PZ::GamePhase::Retry; }));
    // A longer recording is played faster, up to a limit: 100 frames give 1.2 + 0.5 = 1.7, and 400
    // or more give 3.2.
    EXPECT_NEAR(game.Driver().TimeScale(), 1.2f + std::min(recorded, 400.f) / 200, 0.011f);
    const auto& meter = *PZ::PitchcraftCamera::Instance()->Get<MeasureFrameTime>();
    EXPECT_FALSE(meter.IsEnabled()) << "how slow a rewind is says nothing of play";
    // shown holds the frame seen last and starts at the greatest number, so the first comparison
    // passes. From then on the frame may stand still or go back but not forward.
    for (int shown = INT32_MAX; game.Driver().GamePhase == PZ::GamePhase::Retry; game.Step())
        ASSERT_LE(game.Match().FrameCount, std::exchange(shown, game.Match().FrameCount));
    EXPECT_EQ(game.Sent(OpCode::CsPzRetry), Names{"\x0A\x01\x01"});
    const auto difficulty = game.SentAs<EngineMessages::FloatValues>(OpCode::CsSetupDifficulty);
    ASSERT_EQ(difficulty.size(), 1u);
    const float written = PZ::MatchLevels::PlayableLevel()->Difficulty();
    ASSERT_LT(written, 0);
    // The written difficulty is below 0. It has to be sent back as it is and not moved by a
    // rewind.
    EXPECT_EQ(difficulty[0].values(0), written) << "an easy level stays as easy as it is";

    ASSERT_TRUE(game.ReachDecision());
    EXPECT_TRUE(meter.IsEnabled());
    EXPECT_EQ(input.InputSequenceId(), 1);
    // Not only the question returns but also the state it was asked in: the ball lies where it was
    // and the earlier answer is unchanged.
    EXPECT_LT(rt::Length(game.Match().GetBallPos() - ball), 0.001f);
    EXPECT_EQ(input.LastInput->SerializeAsString(), answered) << "a hero's pass gives its man a power shot";
    EXPECT_EQ(EasySave::GetInt("rewind_count", 0), 1);
    EXPECT_EQ(std::ranges::count(man.Children(), "VFX_tackle_mark2", &rt::Object::Name), 1)
        << "only the later tackle was taken back";
    EXPECT_TRUE(game.HudShows("Menu/Exit"));
    game.KickAsSuggested();
    game.Wait(0.3);
    // The new recording begins one frame after the question. Frames of the lost try may not stay
    // in front of it, or a replay would show them.
    EXPECT_EQ(ReplayManager::Instance().GetBuffer().at(0).Number(), askedAt + 1);
}

TEST(MatchFlow, EachRewindMakesAHardLevelEasierUntilATenthOfItIsLeft) {
    ControlledMatch game({.scene = 9, .levels = {11008, 12160}}, noAwards + "\nauto_difficulty_down=3");
    ASSERT_TRUE(ReachLastLevel(game));
    const float written = MatchLevels::PlayableLevel()->Difficulty();
    // The two limits make the steps below come true: from 0.4 upwards the first step stays above a
    // tenth, and up to 0.6 the second would fall below it.
    ASSERT_GT(written, 0.4f);
    ASSERT_LT(written, 0.6f);
    // A rewind takes 0.3 off. From 0.5 it goes to 0.2, then -0.1 would follow, so a tenth, 0.05,
    // is told instead and told again the third time.
    for (const float left : {written - 0.3f, written / 10, written / 10}) {
        game.KickOutOfPlay();
        ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
        // Forgotten just before the press, so that exactly one difficulty must be sent for each
        // rewind.
        game.ForgetSent();
        game.Press(Window::Win_RewindConfirmSimple, "Rewind");
        ASSERT_TRUE(game.ReachDecision());
        const auto told = game.SentAs<EngineMessages::FloatValues>(OpCode::CsSetupDifficulty);
        ASSERT_EQ(told.size(), 1u);
        EXPECT_NEAR(told[0].values(0), left, 0.001f);
    }
}

TEST(MatchFlow, AStarThatWasTakenBeforeARewindIsKeptAndHeIsToldSoOnce) {
    ControlledMatch game({.scene = 9}, noAwards + "\nplot_text=true");
    ASSERT_TRUE(ReachLastLevel(game));
    HeroStar* star = game.Match().Owner().GetBelow<HeroStar>();
    ASSERT_TRUE(star);
    game.KickAsSuggested();
    star->DoCollect();
    // Two losses in a row: the first rewind is followed by the words about the star, the second by
    // none. The star itself has to stay collected both times.
    for (const std::string& words : {StringLoader::Instance().GetString("Star_Kept"), std::string()}) {
        game.TellLoss();
        ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
        game.Press(Window::Win_RewindConfirmSimple, "Rewind");
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_EQ(game.HudSays("Plot"), words);
        EXPECT_TRUE(star->Collected);
    }
}

TEST(MatchFlow, AMissWithoutARewindStartsTheMatchOverOnce) {
    // A way to go without the rewind: whether one is offered at all and what is done with the
    // offer.
    struct Case {
        const char* what;
        bool isOffered;
        std::function<void(ControlledMatch&)> answer;
    };
    // The last two rows give no answer: one lets the time of the offer run out, the other has its
    // window closed from outside. Both have to count as a refusal.
    const Case cases[] = {
        {"nothing at stake yet", false, [](ControlledMatch&) {}},
        {"declined", true, [](ControlledMatch& game) { game.Press(Window::Win_RewindConfirmSimple, "No"); }},
        {"too late", true, [](ControlledMatch& game) { game.Wait(32); }},
        {"gone undecided", true, [](ControlledMatch&) { Common::ViewManager::Instance().CloseAllWindow(); }},
    };
    for (const auto& [what, isOffered, answer] : cases) {
        SCOPED_TRACE(what);
        ControlledMatch game({.scene = 9}, noAwards + "\nplot_text=true");
        // With awards switched off a loss on the first level has nothing to offer, so that row
        // stays there and the others go to the last level.
        ASSERT_TRUE(isOffered ? ReachLastLevel(game) : game.ReachDecision());
        game.ForgetSent();
        game.TellLoss();
        // The offer must be there within a tenth of a second or not come at all. The result is
        // compared with the row, so an unwanted offer fails too.
        ASSERT_EQ(game.ReachWindow(Window::Win_RewindConfirmSimple, 0.1), isOffered);
        answer(game);
        game.Wait(1);

        ASSERT_TRUE(game.ReachDecision());
        EXPECT_EQ(MatchLevels::LevelIndex(), 0);
        // One start and one failure are allowed. Closing the window and running out of time could
        // otherwise each start the match over.
        EXPECT_EQ(game.Sent(OpCode::StartMatch).size(), 1u);
        EXPECT_EQ(EasySave::GetInt("failed_in_scene", 0), 1);
        game.Wait(1);
        const std::string reason = StringLoader::Instance().GetString("Lesson_StartOver");
        EXPECT_TRUE(game.HudSays("Plot").starts_with(reason)) << game.HudSays("Plot");
    }
}

TEST(MatchFlow, ALossOnTheRoadWaitsForTheFocusAndIsTakenBackForFree) {
    ControlledMatch game({.scene = 9}, noAwards);
    ASSERT_TRUE(ReachLastLevel(game));
    SyncIntData::SetInt(Srv::key_count, 3);
    // The match is turned into one on the road, and the snapshot is taken after the flag is set,
    // so that the offer below follows the new mode.
    PZ::GameDataEffective::Now().InInstance = true;
    PZ::GameDataEffective::Now().SnapshotMatchMode();
    game.TellLoss();
    ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmInstance));
    rt::AppLife::GainFocus();
    // From here the game has no focus. Forty seconds go by, and the offer has to be still there
    // because its time stands.
    rt::AppLife::LoseFocus();
    game.Wait(40);
    EXPECT_TRUE(game.IsOpen(Window::Win_RewindConfirmInstance));
    rt::AppLife::GainFocus();
    // With the focus back the time runs again. When it is over the question is put a second time
    // instead of the match being lost.
    ASSERT_TRUE(game.ReachWindow(Window::Win_Instance2ndConfirm, 40)) << "its time has passed";
    game.Press(Window::Win_Instance2ndConfirm, "Rewind");
    ASSERT_TRUE(game.ReachDecision());
    EXPECT_GT(game.Match().ballDestInput->InputSequenceId(), -1);
    EXPECT_EQ(MatchLevels::LevelIndex(), MatchLevels::LastPlayableLevelIndex());
    // The keys are what a rewind elsewhere can use up. This one was for free, so all three must be
    // left.
    EXPECT_EQ(SyncIntData::GetInt(Srv::key_count), 3);
}

TEST(MatchFlow, AWinAfterAMissCountsAlsoWithoutARewind) {
    // Without an offer the match starts over by itself, with one it is declined. Both have to lead
    // to the same first level, from which it is won after all.
    for (const bool isOffered : {false, true}) {
        ControlledMatch game({.scene = 9}, noAwards);
        ASSERT_TRUE(isOffered ? ReachLastLevel(game) : game.ReachDecision());
        game.TellLoss();
        if (isOffered) {
            ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
            game.Press(Window::Win_RewindConfirmSimple, "No");
        }
        game.Wait(1);
        ASSERT_TRUE(ReachLastLevel(game));
        ASSERT_TRUE(game.WinLevel());
        ASSERT_TRUE(game.WaitUntil([] { return GameProgress::Progress() == 10; }, 30));
        // A match that was failed and then won is counted once, however the failure was dealt
        // with.
        EXPECT_EQ(EasySave::GetInt("failed_finish_count", 0), 1);
    }
}

TEST(MatchFlow, TodaysFreeRewindsAreForTheCareer) {
    // A kind of match, given by the flag that switches it on, the window its offer must use and
    // the keys left after the rewind. No flag means the career.
    struct Case {
        bool PZ::MatchMode::*mode;
        const char* window;
        int left;
    };
    const Case cases[] = {{nullptr, Window::Win_RewindConfirmFree, 2},
                          {&PZ::MatchMode::DailyChallenge, Window::Win_RewindConfirmChallenge, 3},
                          {&PZ::MatchMode::InInstance, Window::Win_RewindConfirmInstance, 3}};
    for (const auto& [mode, window, left] : cases) {
        SCOPED_TRACE(window);
        ControlledMatch game({.scene = 9}, noAwards);
        ASSERT_TRUE(ReachLastLevel(game));
        PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
        if (mode) context.*mode = true;
        // Both stocks are set to 3 in each kind of match. So it can be seen which one the rewind
        // takes from and that the other is left alone.
        context.DailyChallengeRewindCount = 3;
        SyncIntData::SetInt(Srv::key_count, 3);
        // The free rewinds go by the clock of the server. Without a known time the career would
        // not offer one.
        PZ::Utils::SetNetworkTime(PZ::Utils::NetworkNow());
        game.TellLoss();
        ASSERT_TRUE(game.ReachWindow(window));
        game.Press(window, "Rewind");
        game.Wait(0.5);
        EXPECT_EQ(SyncIntData::GetInt(Srv::key_count), left);
        // The career takes a key, 3 to 2, and the daily match one of its own rewinds, 3 to 2. On
        // the road both stay at 3.
        EXPECT_EQ(context.DailyChallengeRewindCount, context.DailyChallenge ? 2 : 3);
    }
}

TEST(MatchFlow, TheCommentatorHasWordsForEveryAttempt) {
    ControlledMatch game({.scene = 9}, noAwards + "\nplot_text=true");
    // Twenty starts of the same match are tried, because words that are used up or not chosen
    // would leave the line empty only after some of them.
    for (int attempt = 0; attempt < 20; ++attempt) {
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_TRUE(game.WaitUntil([&] { return !game.HudSays("Plot").empty(); }, 3)) << attempt;
        game.View().RestartGame(false);
        game.Wait(1);
    }
}

TEST(MatchFlow, TheWayOfALostBallBeginsAtTheManWhoKickedIt) {
    ControlledMatch game({.scene = 9}, noAwards);
    ASSERT_TRUE(ReachLastLevel(game));
    // The place of the ball is noted before the kick. It is where the man stood when he kicked,
    // and the measure for where he is shown later.
    const rt::Vec3 ball = game.Match().GetBallPos();
    const int player = game.Match().ballDestInput->CurrentInput->playerid();
    game.KickOutOfPlay();   // until it is out, he runs on for nearly 3 m
    ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
    const rt::Vec3 man = game.Match().GetPlayerById(player)->Place().Position();
    // Only the distance on the ground counts. The limit of 1.5 lies well below the way he has run
    // by then, so a man left where he ran to would fail.
    EXPECT_LT(std::hypot(man.x - ball.x, man.z - ball.z), 1.5f);
}

TEST(MatchFlow, EscapeReachesTheNewestWindowAndGivesNoRunUp) {
    ControlledMatch game({.scene = 9}, noAwards);
    ASSERT_TRUE(ReachLastLevel(game));
    game.TellLoss();
    ASSERT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSimple));
    // Each window is opened on top of the offer. The message box has to close on Escape, the
    // second question must stay, and neither press may reach the pause behind them.
    for (const char* window : {Window::Win_MessageBox, Window::Win_Instance2ndConfirm}) {
        ASSERT_TRUE(Common::ViewManager::Instance().OpenWindow(
            window, {.parameter = Win_MessageBox::Parameter{"alert_title", "alert_title"}}));
        game.Wait(1);
        game.PressBack();
        game.Wait(1);
        EXPECT_EQ(game.IsOpen(window), window == Window::Win_Instance2ndConfirm);
        EXPECT_FALSE(game.IsOpen(Window::Win_InGameSettingSimple));
    }
}

TEST(MatchFlow, TheOfferNamesWhatIsAtStake) {
    ControlledMatch game({.scene = 9},
                         "video_buff=2;0\njigsaw_config=5\njigsaw_activity_forcelevel=0\njigsaw_id=1\n"
                         "jigsaw_personal_term=35\njigsaw_duration=2026-1-1,2099-12-31");
    ASSERT_TRUE(game.ReachDecision());
    // Worked out anew at each call, since the lines below change one condition after another and
    // ask again.
    const auto offered = [&] { return PZ::RewindOffer::GetRewindDialog(game.Match()); };
    EXPECT_FALSE(game.View().rewind->NoRewind());
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmSeasonAward);

    // With the attempt no longer valid the award is gone, and as nothing else is at stake there is
    // no offer. The steps below add the other stakes one by one.
    PZ::SeasonAwardManager::InvalidateAttempt();
    EXPECT_TRUE(game.View().rewind->NoRewind());

    PZ::MapRules::Fetch({"activity"});
    ASSERT_TRUE(game.WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    PZ::GameDataEffective::Now().SetWinningStreakCount(1);
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmJigsaw);
    // The streak is taken back, or it would still be at stake when the charged balls are tried.
    PZ::GameDataEffective::Now().SetWinningStreakCount(0);

    game.Match().ballDestInput->BuffType = PZ::BallCharge::PowerByRewind;
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmNew);
    EXPECT_FALSE(offered().isFree);

    game.Match().ballDestInput->BuffType = PZ::BallCharge::PowerByVideo;
    EXPECT_FALSE(game.View().rewind->NoRewind());
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmBuff);

    // A free rewind needs a key, the time of the server, a network and the right to one today. The
    // lines below take away one of the last three at a time and expect the offer to fall back.
    SyncIntData::SetInt(Srv::key_count, 1);   // counted by the server's clock
    PZ::Utils::SetNetworkTime({});
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmBuff);
    PZ::Utils::SetNetworkTime(PZ::Utils::NetworkNow());
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmFree);
    rt::Profile::Current().network = rt::Profile::Network::None;
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmBuff);
    // The network is given back before the next condition is taken away, so that the last answer
    // has only one cause.
    rt::Profile::Current().network = rt::Profile::Network::Local;
    PZ::Rewind::HasFreeRewind() = false;
    EXPECT_EQ(offered().window, Window::Win_RewindConfirmBuff);
    EXPECT_FALSE(offered().isFree);
}

TEST(MatchFlow, AnOffsideIsShownBeforeTheOffer) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(ReachLastLevel(game));
    // The offside travels inside the message of the loss, so the cutscene and the offer come from
    // the same message and have to be put in order.
    EngineMessages::PzGameOver offside;
    offside.set_offside(true);
    game.Tell(OpCode::ScPzGameOver, offside.SerializeAsString());
    game.Wait(0.5);
    EXPECT_EQ(game.Cutscenes().back(), "offside");
    // Half a second after the loss the cutscene is on and the offer must still wait. It then has
    // five seconds to come.
    EXPECT_FALSE(game.IsOpen(Window::Win_RewindConfirmSeasonAward));
    EXPECT_TRUE(game.ReachWindow(Window::Win_RewindConfirmSeasonAward, 5));
}

TEST(MatchFlow, TheCommentaryKeepsToWhatHasHappened) {
    // Two calls in their order, whether the ball went in, and the words that must be left on the
    // HUD after both.
    struct Case {
        OpCode first, second;
        bool isIn;
        const char* said;
    };
    using enum OpCode;
    const Case cases[] = {
        {ScCommPass, ScCommMissFar, false, "Well wide!"},
        {ScCommWoodwork, ScCommMissFar, false, "Off the frame!"},
        {ScCommDeflect, ScCommMissNear, false, "Saved!"},
        {ScCommWoodwork, ScCommDeflect, true, "Off the frame!"},
    };
    ControlledMatch game({.scene = 12});
    ASSERT_TRUE(game.ReachDecision());
    for (const auto& [first, second, isIn, said] : cases) {
        SCOPED_TRACE(said);
        PZ::BallDestInput& input = *game.Match().ballDestInput;
        // The marks of a save and of the woodwork are cleared, or the words for one pair would
        // depend on the pair before it.
        input.SavedInputSequenceId = input.WoodworkInputSequenceId = -1;
        game.Match().LastScorePlayerId = isIn ? 1 : -1;
        game.Driver().ConsumeMessage({first});
        game.Driver().ConsumeMessage({second});
        EXPECT_EQ(game.HudSays("Comments/CommentaryNew"), said);
    }
    game.Match().LastScorePlayerId = -1;
    game.Driver().miss = {};
    // A save and then a clearance of the rebound: the words of the save have to stay, as they
    // belong to his kick.
    for (const OpCode told : {ScCommDeflect, ScCommClearance}) game.Driver().ConsumeMessage({told});
    EXPECT_EQ(game.Driver().miss.words, "SaveNormal_1")
        << "a rewind is offered for the kick, not for its rebound";
    game.Driver().ConsumeMessage({ScCommOffside});
    EXPECT_EQ(game.Driver().miss.words, "Offside_1") << "but the whistle has the last word";

    // "Only 14 metres to the goal" invites a shot.
    PZ::BallDestInput& input = *game.Match().ballDestInput;
    const PZ::PlotMoment moment(*PZ::GameDataEffective::Now().Scene, *MatchLevels::CurrentLevel(), false);
    for (const bool isInReach : {false, true}) {
        // For the first round the direction is turned 90 degrees away from the goal and for the
        // second straight at it. The distance is the same, so only the direction can decide.
        input.InputAngle = input.BallGoalAngle + (isInReach ? 0.f : 90.f);
        EXPECT_EQ(moment.Test(PZ::GameData::PlotConditionId::kick_distance_less_than_n, 200).has_value(),
                  isInReach);
    }
    // Told directly that a new question is asked, the driver must drop the words of the kick
    // before.
    game.Driver().ConsumeMessage({ScPzWaitInput, input.CurrentInput});
    EXPECT_EQ(game.Driver().miss.words, "") << "each kick has words of its own";
}

TEST(MatchFlow, ALevelThatIsNotThereLeadsBackWithAMessage) {
    ControlledMatch game({.scene = 9, .levels = {11008, 7}});
    // The error is announced before the match is stepped, since the missing level is met on the
    // way to the alert.
    game.ExpectError("the match cannot go on");
    ASSERT_TRUE(game.ReachWindow(Window::Win_AlertBox));
    game.Press(Window::Win_AlertBox, "Yes");
    EXPECT_TRUE(game.WaitUntil([] { return !PZ::Match::GetMatch(); }));
    // The progress is still that of this match. Leaving through the message may not count as a
    // win, which would make it 10.
    EXPECT_EQ(GameProgress::Progress(), 9);
}

TEST(MatchFlow, ADuelOpensItsResultOnceAfterItsCutsceneOrAfterTwentySeconds) {
    for (const bool cutsceneEnds : {true, false}) {
        SCOPED_TRACE(cutsceneEnds);
        ControlledMatch game({.scene = 9});
        ASSERT_TRUE(game.ReachDecision());
        // The match is turned into a duel and given a lost result before its ending is started,
        // because the cutscene and the words follow that result.
        PZ::GameDataEffective::Now().RealPvP = true;
        Srv::PvpMatchResult loss;
        loss.set_result(Srv::PVP_RESULT_LOSS);
        PvpNet::Session().ApplyResult(loss);
        int opened = 0;
        // The ending is triggered twice on purpose. Both calls hand over a callback, and the
        // result may still open only once.
        for (int told = 0; told < 2; ++told)
            game.View().ending->TriggerRealPvPEndTimeline({nullptr, [&] { ++opened; }});
        // With the callback cleared the end of the cutscene is told to nobody. Only the time limit
        // is then left to open the result.
        if (!cutsceneEnds) LevelTimelineLoader::Instance().ClearCallback(false);
        EXPECT_EQ(game.Cutscenes().back(), "pvp_post_match_lost");
        EXPECT_EQ(game.HudSays("Comments/CommentaryNew"), "You lose");

        // Counted in frames, 60 to the second. After 19 s only a cutscene that has ended may have
        // opened the result; after 21 s the limit of 20 has passed and it must be open in both
        // cases.
        game.Step(19 * 60);
        EXPECT_EQ(opened, cutsceneEnds ? 1 : 0);
        game.Step(2 * 60);
        EXPECT_EQ(opened, 1);
    }
}

TEST(MatchFlow, OnlyADeveloperHasButtonsToDumpAndWinALevel) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    game.View().ShowButtons(false);
    EXPECT_FALSE(game.HudShows("Menu/Developer"));
    PZ::AppState::Instance().ShowDebugInfo = true;
    // The buttons are shown anew after the switch, since the first call was made while it was off
    // and has left them hidden.
    game.View().ShowButtons(false);
    game.Step();
    game.Picture("hud_developer");
    EXPECT_NE(game.HudSays("Menu/Developer").find("Lv 9-11008"), std::string::npos);

    game.PressHud("Menu/Developer/DumpConfig");
    game.Wait(0.5);
    // The press has to write exactly one file with this ending, which is counted in the folder
    // itself.
    EXPECT_EQ(std::ranges::count_if(rt::Files::List(rt::Folders::Persistent()),
                                    [](const std::string& file) { return file.ends_with(".config"); }),
              1);
    game.PressHud("Menu/Developer/QuickWin");
    // The quick win has to go the way of an ordinary one, on to the next level, and not just close
    // the question.
    EXPECT_TRUE(game.WaitUntil([] { return MatchLevels::LevelIndex() == 1; }));
}

}   // namespace
