#pragma once

#include <future>
#include <memory>

namespace server {
class Host;
}

/// Gives the game its server: the one that `server.json` in the config folder names, else one inside this
/// program, on the loopback. It must outlive the game's last save.
class OwnServer {
public:
    /// Begins to start it, on another thread: the window opens meanwhile.
    OwnServer();
    ~OwnServer();

    /// Before the game opens. Without a server there is one line in the log, and the game plays offline.
    void HandToGame();

private:
    std::future<std::unique_ptr<server::Host>> starting;   // none: `server.json` is there
    std::unique_ptr<server::Host> host;
};
