#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace rt {
struct WebRequest;
}

/// Where the game's server is: the one inside the program, or the one that `server.json` names.
struct ServerAddress {
    std::string host;
    int port = 1235, webPort = 1236;
    std::string pin;        // SHA-256 of its certificate; empty: the usual check
    bool isNamed = false;   // by the player: its link is always in TLS, and he is told when it fails
    std::string word;       // that lets him in: `ServerWord`. Empty inside a game, and in lines of before

    /// What a career remembers it by, wherever it moves.
    const std::string& Name() const { return isNamed ? pin : host; }

    /// None: this game has no server, and nothing is ever sent.
    static const ServerAddress* Current();
    /// What the present server gets to know in place of a secret of this device: see `ServerSecret`. The one
    /// inside the game is the device's own, and gets the secret itself.
    static std::string SecretForIt(std::string_view secret);
    /// Tells who he is there, and proves nothing: for mails, which others may read.
    static std::string Fingerprint();
    /// What a login says: the device by its secret for this server, then the server's word.
    static std::string LoginId();
    /// Lets a request to the present server's web side in. One that goes anywhere else stays as it is.
    static void AddWord(rt::WebRequest& request);
    static void Use(ServerAddress address);

    /// None when there is no such file. Throws `rt::DataError` for one that names no server, or no pin.
    static std::optional<ServerAddress> Read(const std::string& path);
};
