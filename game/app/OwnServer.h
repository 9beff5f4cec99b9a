#pragma once

#include <chrono>
#include <future>
#include <memory>
#include <string>

namespace server {
class Host;
}

/// Gives the game its server: the one that `server.json` in the config folder names, else one inside this
/// program, on the loopback. It must outlive the game's last save.
class OwnServer {
public:
    OwnServer();
    ~OwnServer();

    /// Begins to start it, on another thread: the window opens meanwhile.
    void Start();
    /// Before the save is opened. One that cannot start yet is tried again and again; until then the game
    /// plays offline, and the log has a line that says why.
    void HandToGame();

private:
    void LookForHost();

    std::future<std::unique_ptr<server::Host>> starting;   // none: `server.json` is there
    std::unique_ptr<server::Host> host;
    std::chrono::steady_clock::time_point nextTry;
    std::string whyNot;
};
