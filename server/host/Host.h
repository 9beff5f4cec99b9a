#pragma once

#include <memory>
#include <string>

namespace server {

/// A `World` on the network: its folder, both listeners, and the one thread that serves them.
class Host {
public:
    struct Options {
        std::string folder;   // made when it is missing
        std::string listen = "127.0.0.1";
        int port = 0, webPort = 0;   // 0: the system chooses
        bool isEmbedded = false;
    };
    /// What a game needs to reach it.
    struct Contact {
        int port = 0, webPort = 0;
        std::string pin;   // SHA-256 of the certificate
        bool linkTls = false;
    };

    /// Listens when it returns. Throws when the folder is in use, a port is taken, or database, settings or
    /// certificate cannot be read.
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

}   // namespace server
