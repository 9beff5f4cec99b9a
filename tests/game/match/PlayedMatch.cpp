/*
 * Drives a whole game through a match and lets a test listen to the engine or speak in its place.
 * What the game sends passes through one shared record on its way to the engine, and what a test
 * tells the game enters through the connection. A match must be reached before its driver, ball or
 * camera is used, since these are found through the match.
 */
#include "tests/game/match/PlayedMatch.h"

#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/input/BallDestInput.h"
#include "game/protocol/frame_generated.h"
#include "runtime/draw/Camera.h"

namespace {

struct Wire {
    std::vector<std::pair<OpCode, std::string>> sent;
    bool isCut = false;
};
Wire wire;   // outlives the game, which speaks to the engine as it ends

// Keeps the message before asking whether the line is cut, so `Sent` also shows what the engine no
// longer gets. A body without bytes is kept as an empty string.
void SendOverWire(uint16_t opCode, const void* body, int size) {
    wire.sent.emplace_back(OpCode{opCode}, size > 0 ? std::string(static_cast<const char*>(body), size) : "");
    if (!wire.isCut) EngineLibrary::Football().send_message(opCode, body, size);
}

std::string BytesOfBallFrame(int number, float aside = 0) {
    flatbuffers::FlatBufferBuilder builder;
    // The vector must be finished before the table is begun, as FlatBuffers cannot build one
    // inside the other. Number 7 puts the ball at x = 0.7.
    const auto ball =
        builder.CreateVector<float>({static_cast<float>(number) / 10, aside, 0.11f, 0, 0, 0, 1});
    EngineMessages::FrameDetailBuilder frame(builder);
    frame.add_BallPosRotation(ball);
    frame.add_FrameCount(number);
    builder.Finish(frame.Finish());
    return {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()};
}

bool AfterCutscenes(bool isThere) {
    LevelTimelineLoader& cutscenes = LevelTimelineLoader::Instance();
    if (!cutscenes.IsBusy()) return isThere;
    // The step that stops a cutscene counts as not there yet, whatever `isThere` says, so the
    // condition is judged anew afterwards.
    cutscenes.StopTimeLine(false);
    return false;
}

}   // namespace

EngineFrame FrameOfBall(int number) {
    const std::string bytes = BytesOfBallFrame(number);
    return EngineFrame({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

PlayedMatch::PlayedMatch(const DirectMatch& which, const Device& device) : OpenedGame(device) {
    // The record is shared by all matches of the process: without this, a new one would begin with
    // old messages.
    wire = {};
    static EngineLibrary heard = EngineLibrary::Football();
    // Only sending is replaced; the other functions stay the engine's own. This has to stand
    // before the match is asked for, or its first messages would be missed.
    heard.send_message = SendOverWire;
    Common::VurireMatchAI::UseLibrary(heard);
    which.Ask();
}

PlayedMatch::~PlayedMatch() {
    wire.isCut = false;   // the engine must hear that the game ends
}

bool PlayedMatch::ReachMatch() {
    return WaitUntil([] { return PZ::Match::GetMatch() && PZ::Match::GetMatch()->remoteMatch; }, 30);
}

bool PlayedMatch::ReachPlay() {
    return ReachMatch() &&
           WaitUntil([&] { return AfterCutscenes(!Driver().pauseUpdate && Match().FrameCount > 0); }, 30);
}

bool PlayedMatch::ReachDecision() {
    using State = PZ::BallDestInput::INPUT_STATE;
    const auto isAsked = [&] {
        return AfterCutscenes(Match().ballDestInput->InputStep() == State::WAITING_INPUT);
    };
    // A set piece has a cutscene of its own, while the engine asks already.
    for (int tries = 0; tries < 3; ++tries) {
        if (!ReachMatch() || !WaitUntil(isAsked, 30)) return false;
        Wait(1.5);
        // The question must still stand after the pause; if a cutscene came in between, the search
        // begins again.
        if (isAsked()) return true;
    }
    return false;
}

void PlayedMatch::SwipeTo(rt::Vec3 place) {
    const auto pixel = [&](rt::Vec3 world) {
        const rt::Vec3 seen = Match().PlayCamera()->WorldToPixels(world);
        return rt::Vec2{seen.x, seen.y};
    };
    Drag(pixel(Match().GetBallPos()), pixel(place), 8);
}

std::vector<std::string> PlayedMatch::Sent(OpCode op) {
    std::vector<std::string> bodies;
    for (const auto& [sentOp, body] : wire.sent)
        if (sentOp == op) bodies.push_back(body);
    return bodies;
}

void PlayedMatch::ForgetSent() {
    wire.sent.clear();
}

void PlayedMatch::TakeOverEngine() {
    wire.isCut = true;
    Step(2);   // what it still had to say
    Driver().Restart(false, false);
    ForgetSent();
}

void PlayedMatch::Tell(OpCode op, const std::string& body) {
    Common::Connection& connection = Common::Connection::Instance();
    connection.Receive(static_cast<uint16_t>(op), body.data(), static_cast<int>(body.size()));
    // Hands the message on now, without waiting for the next step of the game.
    connection.OnUpdate();
}

void PlayedMatch::TellFrames(int first, int last, OpCode op, float aside) {
    for (int number = first; number <= last; ++number) Tell(op, BytesOfBallFrame(number, aside));
}
