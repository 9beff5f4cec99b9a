#pragma once

#include <functional>
#include <set>
#include <vector>

#include "runtime/web/Client.h"
#include "tools/common/wire/TestWorld.h"

/// Joins the running game to a `TestWorld`: link and web paths, on the game's own clock, without threads.
/// Whatever is sent arrives at the start of the next frame, and the answer within that frame.
///
/// Faults live here, never in the server. Other people are `TestPlayer`s on the same wire.
///
///     OpenedGame game;
///     TestWire wire;
///     wire.Silence(6);
class TestWire : public TestWorld {
public:
    /// As the server inside a game has them.
    static server::Settings Embedded(uint64_t seed = 1) {
        return {.pvpCheatEnable = true, .isEmbedded = true, .seed = seed};
    }

    /// Plugs itself into the game that runs.
    explicit TestWire(server::Settings settings = Embedded(), const std::string& database = {});
    /// Into the next game, when that one has ended: the world and its clock go on.
    void PlugIn();

    /// Nothing arrives on either side for so long; then all of it does. Web requests may run out of time.
    void Silence(double seconds);
    /// The game's link is lost; both sides notice.
    void Cut();
    /// New connections and web requests fail.
    void Refuse(bool refuses = true) { isRefusing = refuses; }
    /// Frames of this op vanish, in both directions.
    void Drop(Srv::OpCode op, bool drops = true);
    /// The game gets so many bytes a frame; 0: all.
    void Trickle(size_t bytes) { bytesPerFrame = bytes; }
    /// As if the server had sent them.
    void Inject(std::string_view bytes);
    /// This path is answered so, instead of by the world; none: by the world again.
    void Override(const std::string& path, std::optional<server::WebAnswer> answer);

    int Connections() const { return connections; }   // that the game has tried
    /// Every frame that the game has written, also those that were dropped.
    std::vector<std::pair<int, std::string>> sent;
    int CountSent(Srv::OpCode op) const;
    std::vector<std::string> askedPaths;

private:
    struct Pipe;
    class Socket;
    struct WebCall {
        rt::WebRequest request;
        std::function<void(rt::WebAnswer)> done;
        double since;
    };

    void Step();
    void Carry(Pipe& link);
    std::string WithoutDropped(Framing::Reader& reader, bool isFromGame);
    std::optional<rt::WebAnswer> AnswerOf(const WebCall& call);
    bool IsSilent() const;

    std::shared_ptr<TestWire*> plug;   // the game holds it weakly: either may end first
    std::weak_ptr<Pipe> pipe;          // of the game's newest socket
    std::vector<WebCall> calls;
    std::set<int> dropped;
    std::map<std::string, server::WebAnswer> overrides;
    double lastRealTime = 0, silentUntil = 0;
    size_t bytesPerFrame = 0;
    int connections = 0;
    bool isRefusing = false;
};
