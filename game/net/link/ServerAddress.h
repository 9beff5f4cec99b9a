#pragma once

#include <optional>
#include <string>

/// Where the game's server is: the one inside the program, or the one that `server.json` names.
struct ServerAddress {
    std::string host;
    int port = 1235, webPort = 1236;
    std::string pin;   // SHA-256 of its certificate; empty: the usual check
    bool linkTls = false;
    bool isNamed = false;   // by the player: he is told when it fails

    /// None: this game has no server, and nothing is ever sent.
    static const ServerAddress* Current();
    static void Use(ServerAddress address);

    /// None when there is no such file. Throws `rt::DataError` for one that names no server.
    static std::optional<ServerAddress> Read(const std::string& path);
};
