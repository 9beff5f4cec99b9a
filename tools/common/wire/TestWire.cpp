/*
 * Replaces the game's sockets and web client with objects in memory and drives the world from the
 * game's frame loop. What the game writes or asks is only stored at first. Step, once a frame,
 * moves the world's clock by the real time that has passed, carries bytes both ways for the newest
 * socket and answers the waiting web calls. The faults take effect there too, apart from Cut,
 * which acts at once.
 */
#include "tools/common/wire/TestWire.h"

#include <algorithm>

#include "game/net/link/ServerAddress.h"
#include "game/protocol/ServerWord.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "runtime/web/Socket.h"

// One connection, shared by the game's socket and the wire. The socket owns it and the wire only
// watches: when the game lets go of its socket, the line goes too, and the world closes it with
// its next tick.
struct TestWire::Pipe {
    rt::Socket::State state = rt::Socket::State::Connecting;
    std::shared_ptr<Line> line;
    // The readers keep an unfinished frame until the rest of it comes, so only whole frames are
    // filtered and passed on.
    Framing::Reader fromGame, fromServer;
    // Bytes wait in underWay until a frame's allowance lets them through; unread is what the game
    // can read now.
    std::string underWay, unread;   // to the game
    bool isClosing = false;
};

// Its methods touch nothing but the pipe. The world hears of a write or a close at the next Carry.
class TestWire::Socket : public rt::Socket {
public:
    State Now() const override { return pipe->state; }
    std::string Error() const override { return pipe->state == State::Failed ? "refused" : ""; }
    std::string Read() override { return std::exchange(pipe->unread, {}); }
    void Write(std::string_view bytes) override { pipe->fromGame.Add(bytes); }
    void CloseSending() override { pipe->isClosing = true; }

    const std::shared_ptr<Pipe> pipe = std::make_shared<Pipe>();
};

namespace {

server::WebRequest AsTheServerReadsIt(const rt::WebRequest& request) {
    // The sizeof counts the closing zero as well, so the search starts at index 9, inside the host
    // and past both slashes. An address without a path gives an empty rest instead of an exception
    // from substr.
    const size_t begin = std::min(request.address.find('/', sizeof "https://"), request.address.size());
    const std::vector<std::string> target = rt::Split(request.address.substr(begin), '?');
    server::WebRequest read{.method = request.form.empty() ? "GET" : "POST", .path = target[0]};
    if (target.size() > 1)
        for (const std::string& pair : rt::Split(target[1], '&')) {
            // The added "=" gives a name without a value its second half: "flag" becomes "flag="
            // and reads as an empty value. Decoding comes after the splitting, so an encoded "&"
            // or "=" stays within its field.
            const std::vector<std::string> halves = rt::Split(pair + "=", '=');
            read.fields[rt::PercentDecode(halves[0])] = rt::PercentDecode(halves[1]);
        }
    // Comes after the query, so a form field replaces a query field of the same name.
    for (const rt::FormField& field : request.form) read.fields[field.name] = field.value;
    for (const auto& [name, value] : request.headers)
        if (name == "Authorization") read.word = ServerWord::InHeader(value);
    return read;
}

}   // namespace

TestWire::TestWire(server::Settings settings, const std::string& database)
    : TestWorld(std::move(settings), database) {
    PlugIn();
}

void TestWire::PlugIn() {
    // Letting go of the old plug disables the hooks of an earlier PlugIn, which hold it weakly.
    // Otherwise two hooks could step the same wire in one frame.
    plug = std::make_shared<TestWire*>(this);
    // Calls of the game before are dropped, and their callbacks never run.
    calls.clear();
    // The real time between two games does not pass in the world, and a silence ends here.
    lastRealTime = silentUntil = rt::Clock::RealTime();
    const std::weak_ptr<TestWire*> weak = plug;
    ServerAddress::Use({.host = "wire.invalid"});
    rt::Socket::OpenWith([weak](const rt::Socket::Peer&) {
        auto socket = std::make_unique<Socket>();
        if (const auto wire = weak.lock()) {
            (*wire)->pipe = socket->pipe;
            ++(*wire)->connections;
        }
        return socket;
    });
    rt::WebClient::SendWith([weak](rt::WebRequest request, std::function<void(rt::WebAnswer)> done) {
        if (const auto wire = weak.lock())
            (*wire)->calls.push_back({std::move(request), std::move(done), rt::Clock::RealTime()});
    });
    rt::Frame::On(rt::Step::FinishedWork, [weak] {
        if (const auto wire = weak.lock()) (*wire)->Step();
    });
}

void TestWire::Step() {
    const double realTime = rt::Clock::RealTime();
    // The clock moves first, so what the world sends in this tick can still leave in this frame.
    MoveClock(realTime - std::exchange(lastRealTime, realTime), double(rt::Clock::UtcMilliseconds()) / 1000);
    if (const auto link = pipe.lock(); link && !IsSilent()) Carry(*link);
    // A callback may ask for something new, which would change the list under the loop. The loop
    // therefore owns the old list, and new calls wait for the next frame.
    for (WebCall& call : std::exchange(calls, {})) {
        if (auto answer = AnswerOf(call))
            call.done(std::move(*answer));
        else
            calls.push_back(std::move(call));
    }
}

void TestWire::Carry(Pipe& link) {
    using State = rt::Socket::State;
    // A connection that opens goes straight on, so bytes written while it was connecting reach the
    // world in this frame.
    if (link.state == State::Connecting) {
        if (!isRefusing) link.line = Open();
        link.state = isRefusing ? State::Failed : State::Open;
    }
    if (link.state != State::Open) return;
    if (const std::string bytes = WithoutDropped(link.fromGame, true); !bytes.empty())
        Write(*link.line, bytes);
    // Comes after the write, so the game's last words arrive before the hang-up.
    if (link.isClosing) HangUp(*link.line);

    link.fromServer.Add(std::exchange(link.line->arrived, {}));
    link.underWay += WithoutDropped(link.fromServer, false);
    // With 10 bytes a frame, 25 bytes take three frames: 10, 10 and 5. Both append and erase stop
    // at the end of the text.
    const size_t bytes = bytesPerFrame ? bytesPerFrame : link.underWay.size();
    link.unread.append(link.underWay, 0, bytes);
    link.underWay.erase(0, bytes);
    // The game learns of the loss only when everything sent before it has been handed over.
    if (!link.line->isOpen && link.underWay.empty()) link.state = State::Lost;
}

std::string TestWire::WithoutDropped(Framing::Reader& reader, bool isFromGame) {
    std::string bytes;
    while (const auto frame = reader.Next()) {
        // Noted before the filter, so a dropped frame counts as sent.
        if (isFromGame) sent.emplace_back(frame->op, frame->body);
        if (!dropped.contains(frame->op)) bytes += *Framing::Pack(frame->op, frame->body);
    }
    return bytes;
}

// None means that the call stays in the list and is tried again in the next frame.
std::optional<rt::WebAnswer> TestWire::AnswerOf(const WebCall& call) {
    if (isRefusing || !call.request.address.starts_with("https://wire.invalid:"))
        return rt::WebAnswer{.error = "refused"};
    // Stands before the test for silence, so time runs out during it: a call with 5 s fails within
    // a silence of 6 s.
    if (rt::Clock::RealTime() - call.since > call.request.seconds)
        return rt::WebAnswer{.error = "out of time"};
    if (IsSilent()) return std::nullopt;
    const server::WebRequest request = AsTheServerReadsIt(call.request);
    askedPaths.push_back(request.path);
    const auto fixed = overrides.find(request.path);
    const server::WebAnswer answer = fixed == overrides.end() ? Answer(request) : fixed->second;
    return rt::WebAnswer{.status = answer.status, .body = answer.body};
}

void TestWire::Silence(double seconds) {
    silentUntil = rt::Clock::RealTime() + seconds;
}

bool TestWire::IsSilent() const {
    return rt::Clock::RealTime() < silentUntil;
}

void TestWire::Cut() {
    const auto link = pipe.lock();
    // A socket that no frame has carried yet has no line, and Cut leaves it as it is.
    if (!link || !link->line) return;
    HangUp(*link->line);
    link->state = rt::Socket::State::Lost;
}

void TestWire::Drop(Srv::OpCode op, bool drops) {
    drops ? void(dropped.insert(op)) : void(dropped.erase(op));
}

void TestWire::Inject(std::string_view bytes) {
    // Goes in behind the filter, so Drop does not hold it back, but Trickle does. Without a socket
    // the bytes are lost.
    if (const auto link = pipe.lock()) link->underWay.append(bytes);
}

void TestWire::Override(const std::string& path, std::optional<server::WebAnswer> answer) {
    overrides.erase(path);
    if (answer) overrides[path] = std::move(*answer);
}

int TestWire::CountSent(Srv::OpCode op) const {
    return static_cast<int>(std::ranges::count(sent, op, &std::pair<int, std::string>::first));
}
