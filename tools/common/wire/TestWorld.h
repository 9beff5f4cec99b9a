#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "server/world/World.h"

/// The server's rules without a network, on a clock that moves by hand. It begins at noon of 1 June 2026 UTC,
/// a Monday, like a `TestGame`.
class TestWorld : server::Outbox {
public:
    /// One connection, seen from its client. Letting go of it closes it with the next tick.
    struct Line {
        server::ConnectionId id{};
        std::string arrived;   // from the server, not yet taken
        bool isOpen = false;
        bool keepsAlive = false;   // a heartbeat is sent for it before every tick that it needs one
        double lastSent = 0;
    };

    /// No path: the database lies in memory.
    explicit TestWorld(server::Settings settings = {}, const std::string& database = {});
    ~TestWorld() override;

    std::shared_ptr<Line> Open(const std::string& address = "127.0.0.1");
    void Write(Line& line, std::string_view bytes);
    void HangUp(Line& line);
    server::WebAnswer Answer(const server::WebRequest& request) { return world->Answer(request, now); }

    /// Ten ticks a second.
    void Pass(double seconds);
    /// One tick at its end: for hours and weeks.
    void Jump(double seconds);
    /// The server's machine does; what comes next wakes it.
    void Sleep(double seconds);
    /// As after a kill: only the database stays.
    void Restart();

    server::Store store;
    std::optional<server::World> world;   // always there

protected:
    /// Ticks when one is due.
    void MoveClock(double seconds, double utc);

private:
    void Send(server::ConnectionId to, std::string_view frame) override;
    void Close(server::ConnectionId connection) override;
    void Tick();

    server::Moment now;
    double exactUtc, nextTick = 0;
    int64_t lastLine = 0;
    std::map<server::ConnectionId, std::weak_ptr<Line>> lines;   // the open ones
};
