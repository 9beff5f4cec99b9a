#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace rt {

/// One TCP connection, for the main thread. No call waits: name look-up, connecting, reading and writing
/// happen elsewhere, and the owner asks once a frame. Destroying it drops the connection.
class Socket {
public:
    struct Peer {
        std::string host;
        int port = 0;
        bool noDelay = false;
        bool usesTls = false;
        std::string pin;   // as in `WebClient::Pin`; empty: the usual check
    };
    enum class State { Connecting, Open, Failed, Lost };      // `Failed`: it never was open
    enum class Fault { NoAnswer, NoTls, OtherCertificate };   // that has kept it from opening

    /// Begins to connect, to each address of the host in turn. Never through a proxy.
    static std::unique_ptr<Socket> Open(const Peer& peer);
    /// Tests and tools put something else in the network's place. Lasts until the game ends.
    static void OpenWith(std::function<std::unique_ptr<Socket>(const Peer&)> open);

    virtual ~Socket() = default;

    virtual State Now() const = 0;
    /// Why it has failed or was lost. Empty when the peer has closed it.
    virtual std::string Error() const = 0;
    virtual Fault FaultAtOpening() const { return Fault::NoAnswer; }   // once `Failed`
    /// What has arrived since the last call, also before a loss.
    virtual std::string Read() = 0;
    virtual void Write(std::string_view bytes) = 0;
    /// Tells the peer, behind the last write, that no more will come.
    virtual void CloseSending() = 0;
};

}   // namespace rt
