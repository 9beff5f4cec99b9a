/*
 * Turns one TCP socket into whole messages by polling. `ConnectAsync` only opens it;
 * `DispatchMessage` then settles the pending attempt, cuts the arrived bytes into frames, queues
 * them in the pool and hands them to the listeners before it tells of a loss. `_readGeneration`
 * rises with every drop and ties these steps together, since a listener may drop or replace the
 * connection in the middle of them.
 */
#include "game/net/link/Client.h"

#include <thread>

#include "game/foundation/Util.h"
#include "runtime/core/Log.h"
#include "runtime/device/Profile.h"

namespace Common {

using SocketState = rt::Socket::State;

void Client::ConnectAsync(rt::Socket::Peer peer) {
    // Comes first, so that half a frame left in `reader` cannot be joined to the first bytes of
    // the new connection.
    DropConnectionForReconnect();
    peer.noDelay = _nodelay;
    _host = peer.host;
    socket = rt::Socket::Open(peer);
    _connecting = true;
}

bool Client::Connect(const std::string& host, int port) {
    rt::Log::Info("Client.Connect {0}:{1}", host, port);
    ConnectAsync({host, port});
    for (FinishConnecting(); _connecting; FinishConnecting())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return _connected;
}

void Client::FinishConnecting() {
    const SocketState state = socket->Now();
    if (state == SocketState::Connecting) return;
    _connecting = false;
    // A socket that opened and is already lost still counts as connected: `DispatchMessage` then
    // reads its last bytes and reports the loss in the usual way.
    _connected = state != SocketState::Failed;
    if (_connected) return rt::Log::Info("async connect succeed.");
    // Has to be copied before the reset, which takes the socket and its error away.
    lastFailure = {socket->FaultAtOpening(), socket->Error()};
    rt::Log::Info("async connect failed |{0}", lastFailure.reason);
    socket.reset();
}

void Client::Disconnect() {
    if (!socket) return;
    // With `_connected` false, `DispatchMessage` returns early, so nothing more is read or
    // reported although the socket still exists.
    _connected = _connecting = false;
    OnDisconnectEvent.Clear();
    socket->CloseSending();
}

void Client::DropConnectionForReconnect() {
    ++_readGeneration;
    _connected = _connecting = false;
    socket.reset();
    reader = {};
}

bool Client::IsSocketAlive() const {
    return _connected && socket->Now() == SocketState::Open;
}

bool Client::IsTcpClientAlive() const {
    return rt::Profile::NetworkNow() != rt::Profile::Network::None && IsSocketAlive();
}

void Client::WriteMessage(uint16_t op, const Record::Message& message, bool compress) {
    const std::string body = Record::Encode(message);
    WriteBody(op, compress ? Util::GZipCompress(body) : body);
}

void Client::WriteBody(uint16_t op, std::string_view body) {
    if (!_connected) return rt::Log::Info("no connect before write msg");
    if (const auto frame = Framing::Pack(op, body))
        socket->Write(*frame);
    else
        rt::Log::Error("message {0} is too long to send: {1} bytes", op, body.size());
}

void Client::DispatchMessage() {
    if (_connecting) FinishConnecting();
    if (!_connected) return;
    const bool isLost =
        socket->Now() == SocketState::Lost;   // before reading, so that no last byte is missed
    reader.Add(socket->Read());
    while (const auto frame = reader.Next())
        _messagePool.Append(frame->op,
                            {reinterpret_cast<const uint8_t*>(frame->body.data()), frame->body.size()});

    // If the second of five messages makes a listener reconnect, the number has changed and the
    // other three are skipped instead of reaching listeners of the new connection.
    const int generation = _readGeneration;
    _messagePool.Dispatch([&](const GameMessage& message) {
        if (generation == _readGeneration) OnReceiveMessage.RaiseGuarded(message);
    });
    // The socket is now gone or a new one, so `isLost` and the state of `reader` no longer belong
    // together.
    if (generation != _readGeneration) return;
    if (reader.IsBroken())
        OnDisconnected("a frame without an op");
    else if (isLost)
        OnDisconnected(socket->Error().empty() ? "bytesRead > 0" : socket->Error());
}

void Client::OnDisconnected(const std::string& reason) {
    rt::Log::Info("OnDisconnected from {0} {1} for {2}", _host, _readGeneration, reason);
    // Dropped before the listeners hear of it: one that connects again at once keeps its new
    // connection.
    DropConnectionForReconnect();
    OnDisconnectEvent.RaiseGuarded(_host + ":" + reason);
}

}   // namespace Common
