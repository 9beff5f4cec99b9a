/*
 * Drives VurireMatchAI against the scripted engine: what it sends, how the engine's messages reach
 * the listeners, and how starting and stopping can fail. Replies come from another thread, so the
 * tests wait for a condition instead of checking straight after a call. Library and connection are
 * shared by the whole program, so each game installs its own script before it starts the engine.
 */
#include "game/engine/VurireMatchAI.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "game/engine/Connection.h"
#include "game/protocol/game.pb.h"
#include "runtime/assets/Files.h"
#include "tests/TestGame.h"
#include "tests/game/engine/ScriptedEngine.h"

using Common::Connection;
using Common::GameMessage;
using Common::VurireMatchAI;

namespace {

/// A game with a running scripted engine.
struct EngineGame : TestGame {
    // The order matters: library, data folder and data file must be in place when StartEngine is
    // called, and a match can be started only after the engine reports ready.
    explicit EngineGame(const std::string& script = "") {
        VurireMatchAI::UseLibrary(ScriptedEngine::Library(script));
        rt::Folders::SetData(Folder());
        EXPECT_TRUE(rt::Files::Write(Folder() + "/data/res.dat", "clips"));
        VurireMatchAI::StartEngine({});
        EXPECT_TRUE(WaitUntil([] { return VurireMatchAI::IsReady(); }));
    }
};

/// Notes the ops it gets; the first `failures` of them end in an error.
struct Ear : rt::Referable {
    explicit Ear(int failures = 0) : failures(failures) {}
    void Hear(const GameMessage& message) {
        // Throws before the op is noted, so heard holds only the messages that went through.
        if (failures-- > 0) throw rt::Error("ear ache");
        heard.push_back(OpCode{message.OpCode});
    }
    int failures;
    std::vector<OpCode> heard;
};

}   // namespace

TEST(VurireMatchAI, SendsWhatTheEngineExpects) {
    EngineGame game;
    VurireMatchAI::DoStep();
    VurireMatchAI::ChangeConfigs({});
    VurireMatchAI::RestoreStamina(3, 0.5f);
    VurireMatchAI::SetBallPosition({1, 2, 3});

    const auto sent = ScriptedEngine::Received();
    ASSERT_EQ(sent.size(), 4u);
    EXPECT_EQ(sent[0].op, OpCode::RequestData);
    EXPECT_EQ(sent[0].body, "\x10\x01");
    EXPECT_EQ(sent[1].op, OpCode::CsUpdateFootballConfigList);
    EXPECT_EQ(sent[1].body, "");
    EngineMessages::FloatValues numbers;
    ASSERT_TRUE(numbers.ParseFromString(sent[2].body));
    // The value goes first and the player second, the reverse of the call's arguments.
    EXPECT_THAT(numbers.values(), testing::ElementsAre(0.5f, 3));
    ASSERT_TRUE(numbers.ParseFromString(sent[3].body));
    EXPECT_THAT(numbers.values(), testing::ElementsAre(1, 3, 2));   // the engine has z up
}

TEST(VurireMatchAI, OneFailingListenerCostsNobodyElseAMessage) {
    EngineGame game("frames 3");
    game.ExpectError("ear ache");
    // A thousand failures outlast the four messages here, so this one never recovers. It is added
    // first, so its error comes before the good one's turn.
    Ear broken(1000), good;
    Connection::Instance().AddListener({&broken, &Ear::Hear});
    Connection::Instance().AddListener({&good, &Ear::Hear});
    VurireMatchAI::StartMatch({});
    for (int i = 0; i < 3; ++i) VurireMatchAI::DoStep();
    // The reply to StartMatch and three frames make four; the log must show as many errors, one
    // for each.
    EXPECT_TRUE(game.WaitUntil([&] { return good.heard.size() == 4; }));
    EXPECT_EQ(good.heard.front(), OpCode::StartMatch);
    EXPECT_EQ(game.Log().Count("ear ache"), 4);
}

TEST(VurireMatchAI, FramesOfTheLevelBeforeNeverReachTheNewOne) {
    EngineGame game("frames 100");
    Ear ear;
    VurireMatchAI::StartMatch({});
    // Requests half of the script's hundred frames without waiting for them, so some may still be
    // on their way when the second match starts.
    for (int i = 0; i < 50; ++i) VurireMatchAI::DoStep();
    Connection::Instance().AddListener({&ear, &Ear::Hear});
    VurireMatchAI::StartMatch({});   // the engine may still send all fifty
    VurireMatchAI::DoStep();
    // The ear joined after the first start, so it may hear just two messages: the second
    // StartMatch and the one frame asked for since.
    EXPECT_TRUE(game.WaitUntil([&] { return ear.heard.size() == 2; }));
    EXPECT_THAT(ear.heard, testing::ElementsAre(OpCode::StartMatch, OpCode::FrameDetail));
    // The scripted engine numbers its matches in the reply to StartMatch, and this is its second.
    EXPECT_EQ(VurireMatchAI::EngineMatchId(), 2);
}

TEST(VurireMatchAI, DamagedFramesAreLeftOut) {
    EngineGame game("frames 2");
    game.ExpectError("a damaged frame");
    Ear ear;
    Connection::Instance().AddListener({&ear, &Ear::Hear});
    alignas(16) const uint8_t junk[64] = {16, 0, 0, 0, 255, 255, 255, 127};
    // Handed straight to the connection, past the engine. The ear must hear only three messages
    // afterwards: the start and two real frames.
    Connection::Instance().Receive(static_cast<uint16_t>(OpCode::FrameDetail), junk, sizeof junk);
    VurireMatchAI::StartMatch({});
    for (int i = 0; i < 2; ++i) VurireMatchAI::DoStep();
    EXPECT_TRUE(game.WaitUntil([&] { return ear.heard.size() == 3; }));
    EXPECT_EQ(game.Log().Count("damaged frame"), 1);
}

TEST(VurireMatchAI, QuittingWaitsThreeSecondsForAnEngineThatHangs) {
    for (const bool hangs : {false, true}) {
        EngineGame game("frames 100");
        if (hangs) game.ExpectError("did not end in time");
        VurireMatchAI::StartMatch({});
        VurireMatchAI::DoStep();
        // Set before the shutdown, so that the engine's thread finds the flag when it has handled
        // STOP.
        if (hangs) ScriptedEngine::Hang();
        VurireMatchAI::ShutDownEngine();
        // Needed in both rounds: the next round replaces the global engine, which the old thread
        // must no longer be using.
        ScriptedEngine::LetGo();
    }
}

TEST(VurireMatchAI, TellsTypedEvents) {
    // The script has no frame lines, so a single step plays it to the end.
    EngineGame game(R"(
        MatchScoreChanged MatchScoreChanged { goalInfo { playerid: 309 assistid: -1 } }
        ScSfxGoalScored IntValues { values: 4 }
        ScSfxShoot
        ScOffside)");
    struct Told : rt::Referable {
        void Score(const EngineMessages::MatchScoreChanged& score) { scorer = score.goalinfo().playerid(); }
        void Sound(OpCode op, const EngineMessages::IntValues* values) {
            // A sound without a body arrives with a null pointer and is noted as -1.
            sounds.emplace_back(op, values ? values->values(0) : -1);
        }
        void Offside() { ++offsides; }
        int scorer = 0, offsides = 0;
        std::vector<std::pair<OpCode, int>> sounds;
    } told;
    VurireMatchAI::OnMatchScoreChanged.AddListener(&told, &Told::Score);
    VurireMatchAI::OnSfx.AddListener(&told, &Told::Sound);
    VurireMatchAI::OnOffsideEvent.AddListener(&told, &Told::Offside);
    VurireMatchAI::StartMatch({});
    VurireMatchAI::DoStep();
    // The offside is the last line of the script, so once it has arrived the score and both sounds
    // have been told as well.
    EXPECT_TRUE(game.WaitUntil([&] { return told.offsides == 1; }));
    EXPECT_EQ(told.scorer, 309);
    EXPECT_THAT(told.sounds, testing::ElementsAre(std::pair(OpCode::ScSfxGoalScored, 4),
                                                  std::pair(OpCode::ScSfxShoot, -1)));
}

TEST(VurireMatchAI, WithoutItsDataTheEngineDoesNotStartAndTheGameIsTold) {
    TestGame game;
    VurireMatchAI::OnStartFailed = {};   // the windows of games before this one
    VurireMatchAI::UseLibrary(ScriptedEngine::Library(""));
    // Unlike EngineGame this writes no data/res.dat into the folder, and the start has to fail
    // over it.
    rt::Folders::SetData(game.Folder());
    struct Told : rt::Referable {
        void Hear(const std::string& text) { why = text; }
        std::string why;
    } told;
    VurireMatchAI::OnStartFailed.AddListener(&told, &Told::Hear);
    VurireMatchAI::StartEngine({});
    game.Step(2);
    EXPECT_THAT(told.why, testing::HasSubstr("data/res.dat"));
    // Ten more steps give a repeated attempt or message time to show: the engine must still not be
    // ready and the log must hold one entry.
    game.Step(10);
    EXPECT_FALSE(VurireMatchAI::IsReady());
    EXPECT_EQ(game.Log().Count("copyfail"), 1);
}
