/*
 * Plays a written script in place of the real match engine, behind the same table of C functions.
 * The script becomes a list of lines; the game's messages go through a locked queue to the thread
 * inside Run, which plays lines when RequestData asks for frames and answers through the reader
 * callback. All of this lives in one global Engine that Library replaces, so the old thread must
 * have left before a new script is set. Hang and LetGo control whether that thread may return
 * after STOP.
 */
#include "tests/game/engine/ScriptedEngine.h"

#include <google/protobuf/text_format.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"

namespace {

using Reader = void (*)(uint16_t opCode, const void* body, int size);

// Goes through the numbers until one carries this text. A misspelt op throws while the script is
// read, before an engine has started.
OpCode OpOf(const std::string& name) {
    for (int number = 0; number <= 5001; ++number)
        if (EnumText(OpCode(number)) == name) return OpCode(number);
    throw std::invalid_argument("no op '" + name + "'");
}

/// "IntValues { values: 9 }" in its wire form.
std::string BodyOf(const std::string& text) {
    // No text gives an empty body, which Tell later passes on as a null pointer with size 0.
    if (text.empty()) return {};
    const size_t brace = text.find('{');
    const std::string type(rt::Trim(text.substr(0, brace)));
    const auto* descriptor =
        google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("EngineMessages." + type);
    if (!descriptor) throw std::invalid_argument("no message '" + type + "'");
    const std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
    // The last closing brace ends the message, so nested ones stay whole: "A { b { c: 1 } }"
    // leaves " b { c: 1 } " for the parser.
    const std::string fields = text.substr(brace + 1, text.rfind('}') - brace - 1);
    if (!google::protobuf::TextFormat::ParseFromString(fields, message.get()))
        throw std::invalid_argument("cannot read '" + text + "'");
    return message->SerializeAsString();
}

// The kind decides which fields count: frames for Frames, op for Wait, op and body for Message.
struct Line {
    enum Kind { Frames, Wait, Message } kind;
    int frames = 0;
    OpCode op = OpCode::None;
    std::string body;
};

std::vector<Line> ReadScript(const std::string& script) {
    std::vector<Line> lines;
    for (const std::string& raw : rt::Split(script, '\n')) {
        const std::string text(rt::Trim(raw));
        if (text.empty() || text[0] == '#') continue;
        const size_t blank = text.find(' ');
        const std::string word = text.substr(0, blank);
        // An op standing alone has no blank after it; the whole text is then the word and the rest
        // stays empty.
        const std::string rest = blank == text.npos ? "" : text.substr(blank + 1);
        if (word == "frames")
            lines.push_back({Line::Frames, rt::ToInt(rest)});
        else if (word == "wait")
            lines.push_back({Line::Wait, 0, OpOf(rest)});
        else
            lines.push_back({Line::Message, 0, OpOf(word), BodyOf(rest)});
    }
    return lines;
}

// The lock guards the queue, the record of received messages and the three flags. The match fields
// belong to the engine's thread and go without it. The callbacks are read unlocked, so both must
// be set before Run begins.
struct Engine {
    std::vector<Line> lines;
    Reader reader = nullptr;
    void (*notify)(uint16_t) = nullptr;

    std::mutex lock;
    std::condition_variable changed;
    std::deque<ScriptedEngine::Sent> queue;
    std::vector<ScriptedEngine::Sent> received;
    bool hangs = false;
    bool hasStopped = false;
    // Covers the time between taking a message and finishing it, when the queue may be empty
    // although work goes on.
    bool isWorking = false;

    // The match, on the engine's thread
    EngineMessages::MatchConfig config;
    size_t next = 0;
    int framesLeft = 0;   // of the line that is being played
    int frame = 0;
    int matches = 0;
    OpCode waitsFor = OpCode::None;

    void Tell(OpCode op, const std::string& body = {}) {
        reader(static_cast<uint16_t>(op), body.empty() ? nullptr : body.data(),
               static_cast<int>(body.size()));
    }
    void StartMatch(const std::string& body);
    void Play(int frames);
    void SendFrame();
    bool Handle(const ScriptedEngine::Sent& message);   // false: STOP
};
std::unique_ptr<Engine> engine;

void Engine::StartMatch(const std::string& body) {
    config.ParseFromString(body);
    next = 0;
    framesLeft = frame = 0;
    waitsFor = OpCode::None;
    EngineMessages::IntValues reply;
    reply.add_values(0);
    // The count is not reset with the rest, so the first match of an engine is 1 and the next 2,
    // which lets the game tell their messages apart.
    reply.add_values(++matches);
    Tell(OpCode::StartMatch, reply.SerializeAsString());
}

void Engine::SendFrame() {
    ++frame;
    flatbuffers::FlatBufferBuilder builder;
    // The ball moves 0.02 along x per frame, so it is 1 away from its start after 50 frames.
    const float rolled = static_cast<float>(frame) * 0.02f;
    std::vector<float> ball(10, 0.0f), places, turns;
    // A configuration without a ball position, as an empty start message gives, leaves the ball at
    // zero.
    for (int axis = 0; axis < 3 && axis < config.ball_position_size(); ++axis)
        ball[size_t(axis)] = config.ball_position(axis);
    ball[0] += rolled;
    ball[6] = 1;
    std::vector<int> counts;
    for (const auto& team : config.team_data()) {
        counts.push_back(team.players_size());
        for (const auto& player : team.players()) {
            // Compares addresses to find the first team. The second has both ground axes negated,
            // so a start of (-20, -3, 0) is sent as (20, 3, 0). Each player needs three start
            // values.
            const float side = &team == &config.team_data(0) ? 1.0f : -1.0f;
            places.insert(places.end(), {side * player.start_position(0), side * player.start_position(1),
                                         player.start_position(2)});
            // Sixteen turns of four numbers each, so every player adds 64 values, all meaning no
            // rotation.
            for (int bone = 0; bone < 16; ++bone) turns.insert(turns.end(), {0, 0, 0, 1});
        }
    }
    // The vectors have to be complete before the detail table is opened, since flatbuffers cannot
    // build one inside the other.
    const auto ballAt = builder.CreateVector(ball);
    const auto countsAt = builder.CreateVector(counts);
    const auto placesAt = builder.CreateVector(places);
    const auto turnsAt = builder.CreateVector(turns);
    EngineMessages::FrameDetailBuilder detail(builder);
    detail.add_BallPosRotation(ballAt);
    detail.add_Playercount(countsAt);
    detail.add_PlayerPos(placesAt);
    detail.add_PlayerRotation(turnsAt);
    detail.add_FrameCount(frame);
    builder.Finish(detail.Finish());
    // The pointer leads into the local builder, so the reader has to use or copy the frame before
    // it returns.
    reader(static_cast<uint16_t>(OpCode::FrameDetail), builder.GetBufferPointer(),
           static_cast<int>(builder.GetSize()));
}

// Plays until the requested frames are used up, a wait begins or the list ends. With "frames 2"
// and then an op, the first Play(1) sends one frame and stops; the second sends the other and also
// tells the op, because messages cost no frames.
void Engine::Play(int frames) {
    while (waitsFor == OpCode::None && next < lines.size()) {
        const Line& line = lines[next];
        if (line.kind == Line::Frames) {
            if (frames == 0) return;
            // Zero means the line has not begun. A line cut short keeps its remainder, and next
            // stays on it for the following request.
            if (framesLeft == 0) framesLeft = line.frames;
            SendFrame();
            --frames;
            if (--framesLeft > 0) continue;
        } else if (line.kind == Line::Message) {
            Tell(line.op, line.body);
        } else {
            waitsFor = line.op;
        }
        ++next;
    }
}

bool Engine::Handle(const ScriptedEngine::Sent& message) {
    // Ends the wait but plays nothing by itself; the lines after it come with a request for
    // frames.
    if (message.op == waitsFor) waitsFor = OpCode::None;
    if (message.op == OpCode::StartMatch) StartMatch(message.body);
    if (message.op != OpCode::RequestData) return true;
    EngineMessages::InputData input;
    input.ParseFromString(message.body);
    // STOP goes before the frame count, so a message that holds both sends no more frames.
    for (const auto& event : input.events())
        if (event.func() == EngineMessages::STOP) return false;
    Play(input.need_framecount());
    return true;
}

// Kept outside Engine and atomic, so that LetGo can watch it without the lock.
std::atomic<bool> isRunning = false;

int Run(const char*, int) {
    // Clears the flag on every way out of Run. It is destroyed after the guard inside the loop, so
    // once the flag is false this thread no longer touches the engine.
    struct Presence {
        Presence() { isRunning = true; }
        ~Presence() { isRunning = false; }
    } const presence;
    engine->notify(1);
    for (;;) {
        std::unique_lock guard(engine->lock);
        engine->isWorking = false;
        engine->changed.notify_all();
        engine->changed.wait(guard, [] { return !engine->queue.empty(); });
        engine->isWorking = true;
        const ScriptedEngine::Sent message = std::move(engine->queue.front());
        engine->queue.pop_front();
        // The message is handled unlocked: a reader that sends something from its callback would
        // otherwise block in Send.
        guard.unlock();
        if (engine->Handle(message)) continue;
        guard.lock();
        engine->hasStopped = true;
        engine->changed.notify_all();
        engine->changed.wait(guard, [] { return !engine->hangs; });
        return 0;
    }
}

void WaitUntilIdle() {
    std::unique_lock guard(engine->lock);
    // After STOP nobody empties the queue any more, so hasStopped has to end the wait as well.
    engine->changed.wait(guard,
                         [] { return engine->hasStopped || (engine->queue.empty() && !engine->isWorking); });
}

void Send(uint16_t op, const void* body, int size) {
    const std::lock_guard guard(engine->lock);
    engine->queue.push_back({OpCode(op), std::string(static_cast<const char*>(body), size_t(size))});
    // Noted when it is sent, not when it is handled, so Received is complete even if the thread
    // lags behind.
    engine->received.push_back(engine->queue.back());
    engine->changed.notify_all();
}

}   // namespace

const EngineLibrary& ScriptedEngine::Library(std::string script) {
    engine = std::make_unique<Engine>();
    engine->lines = ReadScript(script);
    // One table serves every script, because its functions capture nothing and look up the global
    // engine on each call.
    static const EngineLibrary library = {
        .match_init = Run,
        .set_assets_path = [](const char*, int) {},
        .set_logger = [](void (*)(const char*)) {},
        .set_message_reader = [](Reader reader) { engine->reader = reader; },
        .set_notify_port = [](void (*notice)(uint16_t)) { engine->notify = notice; },
        .send_message = Send,
        .get_cpu_freq = [](int) { return 0; },
        .wait_until_idle = WaitUntilIdle,
    };
    return library;
}

std::vector<ScriptedEngine::Sent> ScriptedEngine::Received() {
    const std::lock_guard guard(engine->lock);
    return engine->received;
}

void ScriptedEngine::Hang() {
    const std::lock_guard guard(engine->lock);
    engine->hangs = true;
}

void ScriptedEngine::LetGo() {
    {
        // The inner block gives the lock back before the loop below. Held any longer, it would
        // keep Run from waking out of its wait, and the loop would never end.
        const std::lock_guard guard(engine->lock);
        engine->hangs = false;
        engine->changed.notify_all();
    }
    while (isRunning) std::this_thread::yield();
}
