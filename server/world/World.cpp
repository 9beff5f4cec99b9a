/*
 * Keeps the links, logins and web requests of the server and hands their work to the topics. Bytes
 * come in through Received, are cut into frames and reach the handler of their op by Handle; web
 * requests take the way of Answer. What a handler sends waits until Transact has committed, so
 * nobody hears of what was rolled back. `links` knows connections and `online` the logged-in
 * accounts; LogIn and Closed keep the two in step. Entry points call MoveOn first, since deadlines
 * and allowances are reckoned from `now`.
 */
#include "server/world/World.h"

#include <algorithm>
#include <set>

#include "game/protocol/ServerSecret.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Address.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Log.h"
#include "server/topics/Accounts.h"

namespace server {

namespace {

constexpr size_t idDigits = 32;
constexpr double longestLogin = 30, longestSilence = 150;   // s
constexpr size_t mostPlayers = 512, mostGuests = 256;       // a guest has not logged in yet
constexpr size_t mostOfOneMachine = 32;                     // of each
constexpr double standstill = 5;                            // s: every game has missed the server by then
// These are patterns to be copied, not spent themselves. A link may send 200 frames at once and
// then 50 a second; 64.0 / 3600 gives a machine one new secret back in about 56 seconds.
const Allowance framesOfLink(200, 50);
const Allowance secretsOfMachine(64, 64.0 / 3600), secretsOfAddress(128, 128.0 / 3600);
const Allowance webRequestsOfMachine(10, 10);

// try_emplace copies `fresh` only when there is no entry yet. Hence Tick may throw away entries
// that are full again: a missing one behaves the same.
bool TakeFrom(std::map<std::string, Allowance>& spent, const std::string& whose, const Allowance& fresh,
              double now) {
    return spent.try_emplace(whose, fresh).first->second.Take(now);
}

}   // namespace

bool Origin::IsHere() const {
    return rt::IsThisMachine(address);
}

// Without a card the address itself stands for the machine, and both limits then fall on the same
// name.
Origin World::OriginAt(const std::string& address) const {
    const std::string card = settings.machineAt ? settings.machineAt(address) : "";
    return {address, card.empty() ? address : card};
}

World::World(Store& store, Outbox& outbox, Settings given, Moment now)
    : store(store),
      settings(std::move(given)),
      chance(settings.seed),
      outbox(outbox),
      now(now),
      news(settings.tellOwner) {
    // It has to be known before the topics define their tables, whose steps may use it. It refers
    // to the world's own settings, so no statement may call it once the world is gone.
    store.AddFunction("as_sent_here", [&pin = settings.pin](std::string_view digest) {
        return pin.empty() ? std::string(digest) : DigestOfSecret(ServerSecret::For(pin, digest));
    });
    Transact([this] { AddTopics(*this); });
}

World::~World() {
    while (!topics.empty()) topics.pop_back();   // later ones lean on earlier ones
}

// Must not be nested: SQLite refuses BEGIN inside a transaction. After the commit first the
// waiting changes run, then the frames go out in the order in which they were sent; those for a
// link that is closed by now are left out.
void World::Transact(const std::function<void()>& work) {
    try {
        store.Begin();
        work();
        store.Commit();
    } catch (...) {
        store.RollBack();
        uncommitted.clear();
        afterCommit.clear();
        throw;
    }
    for (const auto& change : std::exchange(afterCommit, {})) change();
    for (const auto& [to, frame] : std::exchange(uncommitted, {}))
        if (links.contains(to)) outbox.Send(to, frame);
}

// Each topic gets a transaction of its own, so one that fails loses its own work alone and the
// others are still told.
void World::TellTopics(const std::function<void(Topic&)>& tell) {
    for (const auto& topic : topics) {
        try {
            Transact([&] { tell(*topic); });
        } catch (const std::exception& error) {
            const Topic& failed = *topic;
            rt::Log::Error("server: {0} failed: {1}", rt::NameOf(typeid(failed)), error.what());
        }
    }
}

/// Between two calls lies hardly more than a tick, unless the machine has slept or the program was stopped.
void World::MoveOn(Moment to) {
    // `now` is already the new moment when the topics hear of a standstill. Drop passes `now`
    // itself to Closed, which makes 0 here.
    const double passed = to.uptime - std::exchange(now, to).uptime;
    if (passed >= standstill) TellTopics(&Topic::StoodStill);
}

// --- The link

void World::Opened(ConnectionId connection, const std::string& address, Moment moment) {
    MoveOn(moment);
    const Origin from = OriginAt(address);
    // The first deadline is for the login. Every accepted frame then moves it to 150 seconds
    // ahead.
    links.emplace(connection, Link{from, now.steady + longestLogin, framesOfLink});
    LimitGuests(from);
}

/// Whoever has come takes the place of an older guest from his own machine when that has enough, else from
/// the most crowded one: nobody else can be kept out by links that say nothing.
void World::LimitGuests(const Origin& newest) {
    std::map<std::string_view, std::vector<ConnectionId>> guests;   // by machine, the oldest first
    for (const auto& [connection, link] : links)
        if (!link.account) guests[link.from.machine].push_back(connection);
    // Of equal crowds the one with the oldest guest is greatest, as the id is negated: three
    // guests from link 7 on give (3, -7), three from link 12 on (3, -12), and link 7 has to go.
    const auto crowd = [](const auto& group) {
        return std::pair(group.second.size(), -static_cast<int64_t>(group.second.front()));
    };
    // The newcomer is among the links already, so `at` finds his group. The machine that the
    // server runs on is spared the first limit, not the second.
    if (const auto& his = guests.at(newest.machine); !newest.IsHere() && his.size() > mostOfOneMachine)
        Drop(his.front(), "its machine has newer ones");
    else if (links.size() - online.size() > mostGuests)
        Drop(std::ranges::max_element(guests, {}, crowd)->second.front(), "too many have not logged in");
}

void World::Received(ConnectionId connection, std::string_view bytes, Moment moment) {
    MoveOn(moment);
    const auto found = links.find(connection);
    if (found == links.end()) return;
    Link& link = found->second;
    link.reader.Add(bytes);
    // The try lies around the loop, so the first bad frame ends the reading. NotInvited and NoRoom
    // are BadRequests themselves and must be caught before it. Each catch closes the link and
    // erases it: `link` must not be used after that.
    try {
        while (const auto frame = link.reader.Next()) Handle(connection, link, *frame);
        if (link.reader.IsBroken()) throw BadRequest("a frame without an op");
    } catch (const NotInvited& error) {
        TurnAway(connection, KickReason::NotInvited, error.what());
    } catch (const NoRoom& error) {
        TurnAway(connection, error.told, error.what());
    } catch (const BadRequest& error) {
        Drop(connection, error.what());
    } catch (const std::exception& error) {
        rt::Log::Error("server: a message failed: {0}", error.what());
        TurnAway(connection, KickReason::ServerFailed, "its message failed");
    }
}

void World::Handle(ConnectionId connection, Link& link, const Framing::Reader::Frame& frame) {
    if (!link.frames.Take(now.steady)) throw TooManyRequests("too many frames");
    if (frame.op == Srv::LOGIN) {
        LogIn(connection, link, Parse<Srv::LoginInfo>(frame.body));
    } else if (!link.account) {
        throw BadRequest("no login first");
    } else if (const auto handler = handlers.find(frame.op); handler != handlers.end()) {
        Transact([&] { handler->second({connection, *link.account}, frame.body); });
    } else if (frame.op != Srv::HEART_BEAT) {
        rt::Log::Info("server: no topic takes message {0}", frame.op);
    }
    // Even a frame that no topic takes is a sign of life.
    link.deadline = now.steady + longestSilence;
}

bool World::IsInvited(std::string_view word) const {
    return rt::IsSameSecret(word, settings.word);
}

/// Behind the device's id stands the server's word. Nobody is counted or looked up without it.
void World::LogIn(ConnectionId connection, Link& link, const Srv::LoginInfo& given) {
    const std::string_view id = given.device_id();
    // Of 40 characters the first 32 are the id and the last 8 the word. With fewer than 32 the
    // word is empty; without the min, substr would throw for a start beyond the end.
    if (!IsInvited(id.substr(std::min(id.size(), idDigits)))) throw NotInvited();
    if (link.account) throw BadRequest("a second login");
    Srv::LoginInfo login = given;
    // The word is cut off before Accounts sees the login.
    login.mutable_device_id()->resize(std::min(id.size(), idDigits));
    AccountId account{};
    std::optional<AccountId> leaving;
    Transact([&] {
        account = Get<Accounts>().LogIn(login, link.from);
        // `leaving` is the account itself in two cases: it is online, and the new link replaces
        // the old one; or it is not, and WhoMustLeave has chosen the newcomer. The second throws
        // within the transaction, so whatever the login wrote is undone and no answer goes out.
        leaving = online.contains(account) ? account : WhoMustLeave(account, link.from);
        if (leaving == account && !online.contains(account))
            throw NoRoom("all places are taken", KickReason::Full);
        if (leaving == account) TellOwnerOfTwoMachines(account, OriginOf(online.at(account)), link.from);
        Srv::AccoutInfo answer;
        answer.set_playerid(static_cast<int>(account));
        Send(connection, Srv::LOGIN, answer);
    });
    // The old link must go before `online` gets the new one, because Closed erases the entry by
    // account and would take the new one with it. It must also wait for the commit, since Closed
    // opens transactions of its own.
    if (leaving == account)
        TurnAway(online.at(account), KickReason::OtherMachine, "the same id has logged in again",
                 link.from.address);
    else if (leaving)
        TurnAway(online.at(*leaving), KickReason::Full, "another player takes its place");
    link.account = account;
    online[account] = connection;
    // The answer to the login went out with the commit above, so whatever the topics send now
    // comes after it.
    TellTopics([&](Topic& topic) { topic.LoggedIn({connection, account}); });
}

/// When there is no room the newest account of the most crowded machine, which may be the newcomer's own.
std::optional<AccountId> World::WhoMustLeave(AccountId newcomer, const Origin& from) const {
    // The newcomer is counted in advance. With 32 others from his machine he makes 33, and the
    // highest account id among them leaves, which may be his.
    std::map<std::string_view, std::set<AccountId>> players{{from.machine, {newcomer}}};
    for (const auto& [account, connection] : online)
        players[links.at(connection).from.machine].insert(account);
    const auto& his = players.at(from.machine);
    if (!from.IsHere() && his.size() > mostOfOneMachine) return *his.rbegin();
    if (online.size() < mostPlayers) return std::nullopt;
    // Of equal crowds the one with the highest account id loses it: with five players each and
    // newest accounts 90 and 120, account 120 leaves.
    const auto crowd = [](const auto& group) {
        return std::pair(group.second.size(), *group.second.rbegin());
    };
    return crowd(*std::ranges::max_element(players, {}, crowd)).second;
}

/// His own newer link replaces the older. From another address it may be a second machine with a copied id.
void World::TellOwnerOfTwoMachines(AccountId account, const Origin& older, const Origin& newer) {
    if (older.address != newer.address)
        TellOwner(rt::Format("two machines of {0}", account),
                  "{0} is at {1} now, so {2} is sent away: are these two machines with one id?",
                  Get<Accounts>().NameForOwner(account), newer.address, older.address);
}

void World::TellOwnerOfRefusal(const Origin& from, std::string_view why) {
    news.Tell("refused " + from.machine, rt::Format("{0} is refused: {1}", from.address, why), now.steady);
}

void World::Closed(ConnectionId connection, Moment moment) {
    MoveOn(moment);
    // The link is taken out before the topics hear of it, so nothing they send goes to it. A
    // second call for the same connection, as may follow a Drop, finds nothing and returns.
    const auto gone = links.extract(connection);
    if (!gone || !gone.mapped().account) return;
    const Sender sender{connection, *gone.mapped().account};
    online.erase(sender.account);
    TellTopics([&](Topic& topic) { topic.Left(sender); });
}

void World::Drop(ConnectionId connection, std::string_view why) {
    rt::Log::Info("server: connection {0} is closed: {1}", static_cast<int64_t>(connection), why);
    outbox.Close(connection);
    Closed(connection, now);
}

// The connection must still be in `links`, or `at` throws. The farewell goes straight to the
// outbox: through Send it would wait for a commit, and by then the link is gone.
void World::TurnAway(ConnectionId connection, KickReason reason, std::string_view why, std::string_view ip) {
    Srv::KickOutMessage told;
    told.set_reason_code(static_cast<int>(reason));
    told.set_reason_msg(std::string(why));
    told.set_ip(std::string(ip));
    if (const Link& link = links.at(connection); !link.account) TellOwnerOfRefusal(link.from, why);
    outbox.Send(connection,
                Framing::Pack(static_cast<uint16_t>(Srv::KICK_OUT), Record::Encode(told)).value());
    Drop(connection, why);
}

void World::Tick(Moment moment) {
    MoveOn(moment);
    // Gathered first, because Drop erases from the map that the loop walks.
    std::vector<ConnectionId> silent;
    for (const auto& [connection, link] : links)
        if (now.steady >= link.deadline) silent.push_back(connection);
    for (const ConnectionId connection : silent) Drop(connection, "silent for too long");
    for (auto* spent : {&newSecrets, &webRequests})
        std::erase_if(*spent, [&](const auto& entry) { return entry.second.IsFull(now.steady); });
    TellTopics(&Topic::Tick);
    news.Tick(now.steady);
}

void World::OnBody(Srv::OpCode op, std::function<void(const Sender&, std::string_view)> handle) {
    const bool isNew = handlers.emplace(op, std::move(handle)).second;
    RT_ASSERT(isNew);
}

// A message too long for a frame throws, and inside a handler that undoes all its work. Answers
// that can grow should pass through Shorten before.
void World::Send(ConnectionId to, Srv::OpCode op, const Record::Message& message) {
    auto frame = Framing::Pack(static_cast<uint16_t>(op), Record::Encode(message));
    if (!frame) throw rt::Error(rt::Format("the answer {0} is too long", static_cast<int>(op)));
    uncommitted.emplace_back(to, std::move(*frame));
}

void World::Send(ConnectionId to, Srv::OpCode op) {
    uncommitted.emplace_back(to, *Framing::Pack(static_cast<uint16_t>(op), {}));
}

// For an account that is not online nothing is sent and nothing is kept for later.
void World::Send(AccountId to, Srv::OpCode op, const Record::Message& message) {
    if (const auto connection = ConnectionOf(to)) Send(*connection, op, message);
}

std::optional<ConnectionId> World::ConnectionOf(AccountId account) const {
    const auto found = online.find(account);
    if (found == online.end()) return std::nullopt;
    return found->second;
}

// Each call of `dropLastRow` has to make the message smaller, or this does not end.
void World::Shorten(const Record::Message& message, const std::function<void()>& dropLastRow) {
    while (message.ByteSizeLong() > Framing::LongestBody) dropLastRow();
}

void World::CountNewSecret(const Origin& from) {
    if (from.IsHere()) return;
    // Both allowances are charged, whichever refuses: the first is taken before the `if`, the
    // second stands first in the condition. The "at " keeps the two entries apart when the address
    // also serves as the machine's name.
    const bool isAddressFine = TakeFrom(newSecrets, "at " + from.address, secretsOfAddress, now.steady);
    if (!TakeFrom(newSecrets, from.machine, secretsOfMachine, now.steady) || !isAddressFine)
        throw NoRoom("too many new secrets", KickReason::TooManyNew);
}

// --- The web

void World::OnWeb(std::string_view method, std::string_view path,
                  std::function<WebAnswer(const WebRequest&)> answer) {
    const bool isNew = paths.emplace(rt::Format("{0} {1}", method, path), std::move(answer)).second;
    RT_ASSERT(isNew);
}

WebAnswer World::Answer(const WebRequest& request, Moment moment) {
    MoveOn(moment);
    // Without the word a request is answered before it is charged to an allowance or its path is
    // looked up.
    if (!IsInvited(request.word)) {
        if (settings.tellOwner) TellOwnerOfRefusal(OriginAt(request.address), NotInvited().what());
        return {401};
    }
    const Origin from = OriginAt(request.address);
    if (!from.IsHere() && !TakeFrom(webRequests, from.machine, webRequestsOfMachine, now.steady))
        return {429};
    const auto path = paths.find(request.method + " " + request.path);
    if (path == paths.end()) return {404};
    try {
        WebAnswer answer;
        // The answer is returned after the commit, so a commit that fails gives 503 and not a
        // success that was never stored. TooManyRequests is a BadRequest and must be caught first,
        // or it would become 400.
        Transact([&] { answer = path->second(request); });
        return answer;
    } catch (const TooManyRequests& error) {
        TellOwnerOfRefusal(from, error.what());
        return {429, error.what()};
    } catch (const BadRequest& error) {
        return {400, error.what()};
    } catch (const std::exception& error) {
        rt::Log::Error("server: {0} failed: {1}", path->first, error.what());
        return {dynamic_cast<const StoreError*>(&error) ? 503 : 500};
    }
}

}   // namespace server
