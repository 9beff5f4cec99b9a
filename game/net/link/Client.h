#pragma once

#include <memory>
#include <string>

#include "game/net/link/MessagePool.h"
#include "game/protocol/Framing.h"
#include "game/protocol/Record.h"
#include "runtime/core/Delegate.h"
#include "runtime/web/Socket.h"

namespace Common {

/// Framed messages over one TCP connection. It knows no op and no login, and never connects again by itself.
/// Main thread: what the network has done becomes known in `DispatchMessage`.
class Client {
public:
    explicit Client(bool nodelay = false) : _nodelay(nodelay) {}

    bool Connected() const { return _connected; }
    bool Connecting() const { return _connecting; }

    /// Nothing of an earlier connection is sent or delivered after this.
    void ConnectAsync(rt::Socket::Peer peer);
    /// The same, and waits for the outcome: not for a game that shows frames.
    bool Connect(const std::string& host, int port);
    /// Why the last attempt has not come to a connection.
    struct Failure {
        rt::Socket::Fault fault = rt::Socket::Fault::NoAnswer;
        std::string reason;
    };
    const Failure& LastFailure() const { return lastFailure; }
    /// Ends the sending behind the last write, and forgets who listens to `OnDisconnectEvent`.
    void Disconnect();
    /// At once, and nobody is told.
    void DropConnectionForReconnect();

    /// Sees a loss before `DispatchMessage` does.
    bool IsSocketAlive() const;
    bool IsTcpClientAlive() const;   // and the device has a network

    /// Dropped, with a line in the log, while not connected and when it is too long for a frame.
    void WriteMessage(uint16_t op) { WriteBody(op, {}); }
    void WriteMessage(uint16_t op, const Record::Message& message, bool compress = false);
    void WriteBody(uint16_t op, std::string_view body);

    /// Once a frame. Hands over all that has arrived, and only then tells of a loss.
    void DispatchMessage();

    rt::Callbacks<GameMessage> OnReceiveMessage;
    rt::Callbacks<std::string> OnDisconnectEvent;   // "host:reason"

private:
    void FinishConnecting();
    void OnDisconnected(const std::string& reason);

    std::unique_ptr<rt::Socket> socket;
    Framing::Reader reader;
    MessagePool _messagePool;
    std::string _host;
    Failure lastFailure;
    int _readGeneration = 0;   // counts drops: a listener may replace the connection
    bool _nodelay;
    bool _connected = false, _connecting = false;
};

}   // namespace Common
