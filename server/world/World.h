#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/protocol/Framing.h"
#include "game/protocol/KickReason.h"
#include "game/protocol/Record.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "server/world/Allowance.h"
#include "server/world/OwnersNews.h"
#include "server/world/Settings.h"
#include "server/world/Store.h"
#include "server/world/Web.h"

namespace Srv {
enum OpCode : int;
class LoginInfo;
}   // namespace Srv

namespace server {

enum class ConnectionId : int64_t {};   // never used twice
enum class AccountId : int {};          // the game's `playerId`, from 1

struct Moment {
    double steady = 0;   // seconds that never jump: for waits
    int64_t utc = 0;     // seconds since 1970: for days and weeks
    double uptime = 0;   // like `steady`, but goes on while the machine sleeps
};

/// Who has sent a message, whatever the message says.
struct Sender {
    ConnectionId connection;
    AccountId account;
};

/// Where somebody comes from. One machine can take on every free address of a network, and friends may share
/// one: limits hold for the machine, and whatever lasts also for its address, which gets room for two.
struct Origin {
    bool IsHere() const;   // on this machine, which is free of these limits

    std::string address;
    std::string machine;   // its network card; where nobody knows that, its address again or a part of it
};

/// Where frames leave. Neither call may call back into the world.
class Outbox {
public:
    virtual ~Outbox() = default;
    virtual void Send(ConnectionId to, std::string_view frame) = 0;
    /// The world has forgotten this connection. What was sent before still gets its chance.
    virtual void Close(ConnectionId connection) = 0;
};

/// One subject of the rules. Its constructor takes the `World`, defines its tables and says which ops and web
/// paths are its own; `AddTopics` lists them all.
class Topic {
public:
    virtual ~Topic() = default;
    virtual void Tick() {}                    // ten times a second; after a jump of the clock only once
    virtual void LoggedIn(const Sender&) {}   // behind the answer
    /// His link has closed, also for a newer one of his own: then before that one's `LoggedIn`.
    virtual void Left(const Sender&) {}
    /// The server did, for 5 s or more: its machine has slept, or the program was stopped. What has come
    /// meanwhile is handled afterwards.
    virtual void StoodStill() {}
};

/// All rules of the server. It has no socket, thread or clock: each call brings the moment.
///
/// One message, web request or tick of a topic is one transaction. What it sends leaves only after the
/// commit; when it throws, nothing is stored or sent, and that connection alone is closed.
class World {
public:
    /// Throws `StoreError` when the database is a newer server's.
    World(Store& store, Outbox& outbox, Settings settings, Moment now);
    ~World();

    // From the network

    void Opened(ConnectionId connection, const std::string& address, Moment now);
    void Received(ConnectionId connection, std::string_view bytes, Moment now);
    void Closed(ConnectionId connection, Moment now);
    void Tick(Moment now);
    WebAnswer Answer(const WebRequest& request, Moment now);
    bool IsInvited(std::string_view word) const;

    // For topics: while they are made

    template <class T>
    void Add() {
        topics.push_back(std::make_unique<T>(*this));
    }
    /// `handle` gets the messages of this op from those who are logged in.
    template <class T, class Message>
    void On(Srv::OpCode op, T* topic, void (T::*handle)(const Sender&, const Message&)) {
        On<Message>(op, std::bind_front(handle, topic));
    }
    template <class Message>
    void On(Srv::OpCode op, std::function<void(const Sender&, const Message&)> handle) {
        OnBody(op, [handle = std::move(handle)](const Sender& sender, std::string_view body) {
            handle(sender, Parse<Message>(body));
        });
    }
    /// For ops whose body does not matter.
    template <class T>
    void On(Srv::OpCode op, T* topic, void (T::*handle)(const Sender&)) {
        OnBody(op, [=](const Sender& sender, std::string_view) { (topic->*handle)(sender); });
    }
    void OnBody(Srv::OpCode op, std::function<void(const Sender&, std::string_view body)> handle);
    void OnWeb(std::string_view method, std::string_view path,
               std::function<WebAnswer(const WebRequest&)> answer);

    // For topics: while they work

    /// Another topic; in a constructor only an earlier one.
    template <class T>
    T& Get() const {
        for (const auto& topic : topics)
            if (T* found = dynamic_cast<T*>(topic.get())) return *found;
        throw rt::Error("the world has no topic " + rt::NameOf(typeid(T)));
    }
    Moment Now() const { return now; }

    /// Nothing for a connection that is gone. A body above `Framing::LongestBody` throws: see `Shorten`.
    void Send(ConnectionId to, Srv::OpCode op, const Record::Message& message);
    void Send(ConnectionId to, Srv::OpCode op);
    /// To whoever is online as this account; else nothing.
    void Send(AccountId to, Srv::OpCode op, const Record::Message& message);
    std::optional<ConnectionId> ConnectionOf(AccountId account) const;
    const std::map<AccountId, ConnectionId>& Online() const { return online; }
    Origin OriginOf(ConnectionId connection) const { return links.at(connection).from; }
    Origin OriginAt(const std::string& address) const;
    /// Calls `dropLastRow` until the message fits into a frame.
    static void Shorten(const Record::Message& message, const std::function<void()>& dropLastRow);

    /// For a change of the topic's own members that holds only if what it has written does.
    void AfterCommit(std::function<void()> change) { afterCommit.push_back(std::move(change)); }

    /// For the terminal of a server that runs on its own: once a minute about each subject. Never a secret.
    template <class... Values>
    void TellOwner(const std::string& subject, std::string_view text, const Values&... values) {
        if (settings.tellOwner)
            AfterCommit(
                [=, this, line = rt::Format(text, values...)] { news.Tell(subject, line, now.steady); });
    }

    /// Throws `NoRoom` when too many of them have come from there lately.
    void CountNewSecret(const Origin& from);

    Store& store;
    const Settings settings;
    rt::Random chance;

private:
    struct Link {
        Origin from;
        double deadline;   // for the login, then for the next frame
        Allowance frames;
        Framing::Reader reader;
        std::optional<AccountId> account;
    };

    template <class Message>
    static Message Parse(std::string_view body) {
        Message message;
        if (!Record::Parse(body, message)) throw BadRequest("a body that does not parse");
        return message;
    }
    void Handle(ConnectionId connection, Link& link, const Framing::Reader::Frame& frame);
    void MoveOn(Moment to);
    void LimitGuests(const Origin& newest);
    void LogIn(ConnectionId connection, Link& link, const Srv::LoginInfo& given);
    std::optional<AccountId> WhoMustLeave(AccountId newcomer, const Origin& from) const;
    void TellOwnerOfTwoMachines(AccountId account, const Origin& older, const Origin& newer);
    void Transact(const std::function<void()>& work);
    /// Each in a transaction of its own; one that fails costs the others nothing.
    void TellTopics(const std::function<void(Topic&)>& tell);
    void Drop(ConnectionId connection, std::string_view why);
    /// Tells the player first.
    void TurnAway(ConnectionId connection, KickReason reason, std::string_view why, std::string_view ip = {});

    void TellOwnerOfRefusal(const Origin& from, std::string_view why);

    Outbox& outbox;
    Moment now;
    OwnersNews news;
    std::map<int, std::function<void(const Sender&, std::string_view)>> handlers;
    std::map<std::string, std::function<WebAnswer(const WebRequest&)>> paths;   // by "GET /time"
    std::map<ConnectionId, Link> links;
    std::map<AccountId, ConnectionId> online;
    std::map<std::string, Allowance> newSecrets, webRequests;        // by machine; the first by address too
    std::vector<std::pair<ConnectionId, std::string>> uncommitted;   // frames
    std::vector<std::function<void()>> afterCommit;
    std::vector<std::unique_ptr<Topic>> topics;
};

/// Makes every topic, in `server/topics/Topics.cpp`.
void AddTopics(World& world);

}   // namespace server
