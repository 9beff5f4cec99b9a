/*
 * Runs the server's World in the same process and is its outbox too: what the World sends while it
 * handles a call lands in the line before that call returns. Clients own their lines, and the map
 * only watches them. Time moves only when a caller moves it, and a tick follows when one is due.
 */
#include "tools/common/wire/TestWorld.h"

#include <cmath>

#include "game/protocol/message.pb.h"

namespace {
constexpr int64_t firstNoon = 1780315200;
constexpr double tickSeconds = 0.1;
}   // namespace

TestWorld::TestWorld(server::Settings settings, const std::string& database)
    : store(database), now{0, firstNoon}, exactUtc(firstNoon) {
    world.emplace(store, static_cast<Outbox&>(*this), std::move(settings), now);
}

TestWorld::~TestWorld() {
    while (!lines.empty()) Close(lines.begin()->first);
}

std::shared_ptr<TestWorld::Line> TestWorld::Open(const std::string& address) {
    const auto line =
        std::make_shared<Line>(Line{.id = server::ConnectionId{++lastLine}, .lastSent = now.steady});
    line->isOpen = true;
    // Registered before the World hears of it, because a greeting from Opened would look the line
    // up in Send, where an unknown id throws.
    lines[line->id] = line;
    world->Opened(line->id, address, now);
    return line;
}

void TestWorld::Write(Line& line, std::string_view bytes) {
    line.lastSent = now.steady;
    if (line.isOpen) world->Received(line.id, bytes, now);
}

void TestWorld::HangUp(Line& line) {
    Close(line.id);
    world->Closed(line.id, now);
}

void TestWorld::Send(server::ConnectionId to, std::string_view frame) {
    if (const auto line = lines.at(to).lock()) line->arrived.append(frame);
}

void TestWorld::Close(server::ConnectionId connection) {
    // An unknown id gives an empty node, so closing twice does no harm.
    const auto gone = lines.extract(connection);
    if (const auto line = gone ? gone.mapped().lock() : nullptr) line->isOpen = false;
}

void TestWorld::Pass(double seconds) {
    // The time is cut into equal parts near 0.1 s: 0.32 s becomes three jumps of about 0.107 s,
    // and 0.04 s is one jump.
    const long ticks = std::max(std::lround(seconds / tickSeconds), 1L);
    for (long tick = 0; tick < ticks; ++tick) Jump(seconds / double(ticks));
}

void TestWorld::Jump(double seconds) {
    MoveClock(seconds, exactUtc + seconds);
}

void TestWorld::Sleep(double seconds) {
    // The steady time stands still, and nothing ticks before the clock moves again.
    now.uptime += seconds;
    exactUtc += seconds;
}

void TestWorld::MoveClock(double seconds, double utc) {
    exactUtc = utc;
    // Rounding to microseconds keeps small errors from adding up over many steps. The 0.001 keeps
    // a time just below a full second from being cut down to the second before.
    now = {std::round((now.steady + seconds) * 1e6) / 1e6, static_cast<int64_t>(utc + 0.001),
           now.uptime + seconds};
    if (now.steady + 1e-4 < nextTick) return;
    // Counted from now, not from the time that was due, so a jump of a week makes one tick and no
    // backlog.
    nextTick = now.steady + tickSeconds;
    Tick();
}

void TestWorld::Tick() {
    // A copy, because closing a line removes it from the map during the loop.
    for (const auto& [id, weak] : std::map(lines)) {
        const auto line = weak.lock();
        if (!line) {
            Close(id);
            world->Closed(id, now);
        } else if (line->keepsAlive && now.steady - line->lastSent >= 60) {
            Write(*line, *Framing::Pack(Srv::HEART_BEAT, {}));
        }
    }
    world->Tick(now);
}

void TestWorld::Restart() {
    while (!lines.empty()) Close(lines.begin()->first);
    // Copied first: emplace destroys the old World and its settings with it.
    server::Settings settings = world->settings;
    world.emplace(store, static_cast<Outbox&>(*this), std::move(settings), now);
}
