#pragma once

#include <deque>

#include "tools/common/wire/TestWorld.h"

namespace Srv {
class PvpMatchRequest;
}

/// Somebody on a `TestWorld` who is no game: sends messages and keeps what arrives. Answers are there when
/// `Send` returns. He is logged in from the start and keeps his link alive; the same name is the same
/// account.
///
///     TestPlayer ada(world, "Ada");
///     ada.Send(Srv::CREATE_GUILD, request);
///     const auto answer = ada.Take<Srv::CreateGuildRespone>(Srv::CREATE_GUILD);
class TestPlayer {
public:
    /// As a game of this version asks for an opponent.
    static Srv::PvpMatchRequest DuelRequest();

    TestPlayer(TestWorld& world, std::string name, std::string address = "127.0.0.1");

    /// On a new connection; what has not been taken is forgotten.
    void LogIn();
    void HangUp() { world.HangUp(*line); }
    bool IsConnected() const { return line->isOpen; }
    int Id() const { return id; }   // -1: the login was not answered
    std::string DeviceId() const;

    void Send(Srv::OpCode op);
    void Send(Srv::OpCode op, const Record::Message& message);
    void SendBytes(std::string_view bytes) { world.Write(*line, bytes); }

    /// The oldest of this op that has not been taken.
    template <class Message>
    std::optional<Message> Take(Srv::OpCode op) {
        Message message;
        const auto body = TakeBody(op);
        if (body && !Record::Parse(*body, message)) throw rt::Error("the server has sent another message");
        return body ? std::optional(message) : std::nullopt;
    }
    /// The newest; takes all of this op.
    template <class Message>
    std::optional<Message> TakeLast(Srv::OpCode op) {
        std::optional<Message> last;
        while (auto next = Take<Message>(op)) last = std::move(next);
        return last;
    }
    std::optional<std::string> TakeBody(Srv::OpCode op);
    /// The ops that wait, oldest first.
    std::vector<int> Waiting();
    void Forget();

protected:
    TestWorld& world;

private:
    void Collect();

    std::string name, address;
    std::shared_ptr<TestWorld::Line> line;
    std::deque<std::pair<int, std::string>> waiting;
    int id = -1;
};
