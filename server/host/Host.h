#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace server {

/// A `World` on the network: its folder, both listeners, and the one thread that serves them.
class Host {
public:
    struct Options {
        std::string folder;   // made when it is missing
        std::string listen = "127.0.0.1";
        int port = 0, webPort = 0;   // 0: the system chooses
        bool isEmbedded = false;
        std::chrono::seconds longestWebRequest{30};
        bool linkTls = false;   // the login is a secret: always, when other machines can reach the host
        std::function<void(const std::string& line)> tellOwner;   // as in `Settings`; on the host's thread
    };
    /// What a game needs to reach it.
    struct Contact {
        int port = 0, webPort = 0;
        std::string pin;    // SHA-256 of the certificate
        std::string word;   // `ServerWord`; inside a game empty
    };

    /// Listens when it returns. Throws when the folder is in use, a port is taken, or database, settings or
    /// certificate cannot be read. Inside a game a damaged database makes room for a new one.
    explicit Host(const Options& options);
    /// Everything that was answered is on the disk already.
    ~Host();

    const Contact& Reach() const { return contact; }

private:
    class Running;

    Contact contact;
    std::unique_ptr<Running> running;
};

/// What the network calls this machine.
std::string MachineName();

/// Where other machines may reach it, the likeliest first. Empty without a network.
std::vector<std::string> AddressesForOthers();

}   // namespace server
