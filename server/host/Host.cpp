/*
 * Runs a `World` behind two TCP listeners, one for the game link and one for the web. The
 * constructor locks the folder, opens the database, builds the world, listens and queues the first
 * waits, and starts the thread last; from then on the world is touched only by handlers on that
 * thread, so it needs no mutex. Bytes from a link go through `Read` to the world, which answers
 * through `Send` and `Close`. A timer drives the world's ticks and picks up links to shut and
 * accepting that had failed. Free functions at the end find the machine's name and addresses.
 */
#include "server/host/Host.h"

#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>
#include <asio/posix/stream_descriptor.hpp>
#include <asio/post.hpp>
#include <asio/ssl/stream.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <csignal>
#include <cstdio>
#include <random>
#include <thread>

#include "runtime/core/Address.h"
#include "runtime/core/Log.h"
#include "server/host/Folder.h"
#include "server/host/Neighbours.h"
#include "server/host/WebListener.h"
#include "server/world/World.h"

namespace server {

namespace {

using asio::ip::tcp;

// For each link, 1048576 bytes. A peer that reads too slowly is dropped instead of filling the
// memory.
constexpr size_t mostUnsent = 1 << 20;
constexpr std::chrono::milliseconds tickLength(100);

/// The machine's own clocks, not the game's: those stand still or run fast in tests and pictures.
Moment MomentNow() {
    using namespace std::chrono;
    // Unlike the steady clock, this one goes on while the machine sleeps.
    timespec sinceBoot{};
    clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
    return {duration<double>(steady_clock::now().time_since_epoch()).count(),
            duration_cast<seconds>(system_clock::now().time_since_epoch()).count(),
            duration<double>(seconds(sinceBoot.tv_sec) + nanoseconds(sinceBoot.tv_nsec)).count()};
}

// What the host knows overrules the file. The `|=` only ever turns the setting on: outside a game
// the file's own value stays.
Settings SettingsFor(const Host::Options& options, const Identity& identity) {
    Settings settings = Settings::Read(options.folder);
    settings.tellOwner = options.tellOwner;
    settings.isEmbedded = options.isEmbedded;
    settings.pvpCheatEnable |= options.isEmbedded;
    if (!options.isEmbedded) {
        settings.name = MachineName();
        settings.pin = identity.pin;
        settings.word = identity.word;
    }
    settings.seed = std::random_device()();
    settings.machineAt = MachineAt;
    return settings;
}

/// A game would stay without duels for good, and its player has never heard of the file.
Store OpenStore(const Host::Options& options) {
    const std::string path = options.folder + "/server.db";
    try {
        return Store(path);
    } catch (const DamagedStore& error) {
        if (!options.isEmbedded) throw;
        rt::Log::Error("server: {0}; it now lies in {1}.bad, and a new one begins", error.what(), path);
        // The side files must move along with the database, or the new one would find a log that
        // belongs to the old. One that doesn't exist fails to rename, which is ignored.
        for (const char* ending : {"", "-wal", "-shm"})
            std::rename((path + ending).c_str(), (path + ".bad" + ending).c_str());
    }
    return Store(path);
}

/// Programs that the game starts do not inherit it.
tcp::acceptor Listen(asio::io_context& io, const std::string& address, int port) {
    try {
        tcp::acceptor acceptor(io, {asio::ip::make_address(address), static_cast<uint16_t>(port)});
        fcntl(acceptor.native_handle(), F_SETFD, FD_CLOEXEC);
        acceptor.non_blocking(true);
        return acceptor;
    } catch (const std::system_error& error) {
        if (error.code() == asio::error::address_in_use)
            throw rt::Error(rt::Format(
                "port {0} is taken. A server runs on this machine already, perhaps another user's", port));
        throw rt::Error(
            rt::Format("cannot listen on {0}, port {1}: {2}", address, port, error.code().message()));
    }
}

/// One game's link, plain or in TLS. What waits on it keeps it alive.
struct Connection {
    Connection(ConnectionId id, tcp::socket accepted) : id(id), socket(std::move(accepted)) {}

    // `use` is a generic lambda, compiled once for each kind of stream, so reading and writing are
    // written only once.
    template <class Use>
    void WithStream(Use use) {
        tls ? use(*tls) : use(socket);
    }

    const ConnectionId id;
    tcp::socket socket;
    // Refers to `socket`, so it is declared after it and destroyed before it.
    std::optional<asio::ssl::stream<tcp::socket&>> tls;
    std::array<char, 8192> arrived;
    // `sending` is in the hands of a write and must not change until that ends; new frames gather
    // in `waiting`.
    std::string sending, waiting;
};

}   // namespace

class Host::Running : Outbox {
public:
    // Members are built in the order of their declaration below, not of this list. The lock comes
    // first, so that no other host has the database open; the world needs both store and identity.
    Running(const Options& options, Contact& contact)
        : lock(options.folder),
          store(OpenStore(options)),
          identity(Identity::Load(options)),
          world(store, *this, SettingsFor(options, identity), MomentNow()),
          acceptor(Listen(io, options.listen, options.port)) {
        if (options.linkTls || !rt::IsThisMachine(options.listen)) PrepareTls();
        tcp::acceptor webSocket = Listen(io, options.listen, options.webPort);
        // Read back from the sockets, since port 0 has let the system choose.
        contact = {acceptor.local_endpoint().port(), webSocket.local_endpoint().port(), identity.pin,
                   identity.word};
        web.emplace(webSocket.release(), identity, options.longestWebRequest,
                    WebListener::Rules{
                        [this](const WebRequest& request) { return world.IsInvited(request.word); },
                        [this](const WebRequest& request) { return world.Answer(request, MomentNow()); }});
        // A duplicate, because `webWork` closes its descriptor at its end, and `web` must keep its
        // own.
        webWork.assign(fcntl(web->Descriptor(), F_DUPFD_CLOEXEC, 0));
        // These three only queue their first wait. No handler runs before the thread below does,
        // when everything is built.
        Accept();
        WaitForWeb();
        Tick();
        thread = std::jthread([this] { Run(); });
    }
    // Makes `run` return. The destructor of `thread` then joins it, before the members that
    // handlers use are gone.
    ~Running() override { io.stop(); }

private:
    using Link = std::shared_ptr<Connection>;

    void Run() {
        sigset_t all;
        sigfillset(&all);
        pthread_sigmask(SIG_BLOCK, &all,
                        nullptr);   // signals are the program's; a broken pipe is an error here
        // An exception leaves `run`, but the queue remains and `run` may simply be called again: a
        // failing handler costs no more than its own work.
        while (!io.stopped()) {
            try {
                io.run();
            } catch (const std::exception& error) {
                rt::Log::Error("server: {0}", error.what());
            }
        }
    }

    void Tick() {
        timer.expires_after(tickLength);
        timer.async_wait([this](std::error_code) {
            // Sets the next wait first, so that an exception from the world cannot end the
            // ticking.
            Tick();
            world.Tick(MomentNow());
            ServeWeb();
            for (const Link& link : std::exchange(ending, {})) Shut(*link);
            if (std::exchange(acceptsLater, false)) Accept();
        });
    }

    // --- The web

    void WaitForWeb() {
        webWork.async_wait(webWork.wait_read, [this](std::error_code) {
            ServeWeb();
            WaitForWeb();
        });
    }

    // Posts itself while `Work` returns true, instead of looping, so that links and timer get
    // their turn in between. Several callers lead here; the flag keeps it to one posted call at a
    // time.
    void ServeWeb() {
        if (!web->Work() || std::exchange(isWebPosted, true)) return;
        asio::post(io, [this] {
            isWebPosted = false;
            ServeWeb();
        });
    }

    // --- The link

    void PrepareTls() {
        tls.emplace(asio::ssl::context::tls_server);
        SSL_CTX_set_min_proto_version(tls->native_handle(), TLS1_2_VERSION);
        // The server's own file holds certificate and key in one text, and each of these calls
        // picks out its part.
        tls->use_certificate_chain(asio::buffer(identity.certificate));
        tls->use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
    }

    void Accept() {
        acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
            acceptsLater = bool(error);   // out of descriptors, perhaps: trying at once would only spin
            if (error) return;
            // Waits for the next one before greeting this one, so that an exception in `Greet`
            // cannot end the accepting. After an error `Tick` calls `Accept` again.
            Accept();
            // Numbers are not used twice, so a late `Lose` cannot hit a newer connection.
            Greet(std::make_shared<Connection>(ConnectionId{++lastConnection}, std::move(socket)));
        });
    }

    void Greet(const Link& link) {
        std::error_code error;
        const tcp::endpoint peer = link->socket.remote_endpoint(error);
        // The peer has gone already. The world has not heard of it, and dropping the last pointer
        // closes the socket.
        if (error) return;
        links[link->id] = link;
        // Told before the TLS handshake, so one that fails has to go through `Lose`, which tells
        // the world of the end. The link is in `links` by then, for the world may close it from
        // within this call.
        world.Opened(link->id, peer.address().to_string(), MomentNow());
        fcntl(link->socket.native_handle(), F_SETFD, FD_CLOEXEC);
        link->socket.set_option(tcp::no_delay(true), error);
        if (!tls) return Read(link);
        link->tls.emplace(link->socket, *tls)
            .async_handshake(asio::ssl::stream_base::server,
                             [this, link](std::error_code failed) { failed ? Lose(link->id) : Read(link); });
    }

    void Read(const Link& link) {
        link->WithStream([&](auto& stream) {
            stream.async_read_some(asio::buffer(link->arrived),
                                   [this, link](std::error_code error, size_t bytes) {
                                       if (error) return Lose(link->id);
                                       world.Received(link->id, {link->arrived.data(), bytes}, MomentNow());
                                       // The world may have closed the link while it took the
                                       // bytes; then nothing more is read from it.
                                       if (links.contains(link->id)) Read(link);
                                   });
        });
    }

    void Write(const Link& link) {
        // One write at a time, or the pieces of two could mix. If A is under way when B and C are
        // sent, these gather and leave together once A has ended.
        if (!link->sending.empty() || link->waiting.empty()) return;
        link->sending.swap(link->waiting);
        link->WithStream([&](auto& stream) {
            asio::async_write(stream, asio::buffer(link->sending),
                              [this, link](std::error_code error, size_t) {
                                  link->sending.clear();
                                  error ? Lose(link->id) : Write(link);
                              });
        });
    }

    // A read and a write of one link can both fail, so this may run twice for an id. `Close` then
    // finds nothing, but the world is told again.
    void Lose(ConnectionId id) {
        Close(id);
        world.Closed(id, MomentNow());
    }

    void Send(ConnectionId to, std::string_view frame) override {
        const auto found = links.find(to);
        if (found == links.end()) return;
        // A copy of the pointer, since `Close` below takes the entry out of the map.
        const Link link = found->second;
        link->waiting.append(frame);
        if (link->waiting.size() + link->sending.size() <= mostUnsent) return Write(link);
        // Takes the link out of `links` at once, so further frames to it are dropped even before
        // the posted `Lose` runs.
        Close(to);
        asio::post(io, [this, to] { Lose(to); });   // the world is busy now
    }

    /// A last frame that is under way gets until the next tick: it tells why.
    void Close(ConnectionId connection) override {
        const auto gone = links.extract(connection);
        if (!gone) return;
        gone.mapped()->sending.empty() ? Shut(*gone.mapped()) : ending.push_back(gone.mapped());
    }

    // Closing cancels what still waits on the socket; those handlers run with an error and let go
    // of the link.
    static void Shut(Connection& link) {
        std::error_code ignored;
        link.socket.close(ignored);
    }

    // Destroyed last, so the folder is given up only after the database is closed.
    FolderLock lock;
    Store store;
    const Identity identity;
    World world;
    std::optional<asio::ssl::context> tls;
    asio::io_context io{1};
    tcp::acceptor acceptor;
    std::map<ConnectionId, Link> links;
    std::vector<Link> ending;
    int64_t lastConnection = 0;
    bool acceptsLater = false;
    std::optional<WebListener> web;
    asio::posix::stream_descriptor webWork{io};
    bool isWebPosted = false;
    asio::steady_timer timer{io};
    std::jthread thread;   // last: ends first
};

// `contact` is declared before `running` in the class, so it exists when this fills it.
Host::Host(const Options& options) : running(std::make_unique<Running>(options, contact)) {}

// Stands here because `Running` is incomplete in the header, and its pointer could not be
// destroyed there.
Host::~Host() = default;

std::string MachineName() {
    char name[256] = "";
    // The last byte is never written and stays zero, so even a name that was cut off has an end.
    gethostname(name, sizeof name - 1);
    return name;
}

std::vector<std::string> AddressesForOthers() {
    std::vector<std::string> found;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return found;
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        // An interface may have no address at all, so null is tested first. Only IPv4 addresses of
        // interfaces that are up are kept, without loopback.
        if (!each->ifa_addr || each->ifa_addr->sa_family != AF_INET || !(each->ifa_flags & IFF_UP) ||
            each->ifa_flags & IFF_LOOPBACK)
            continue;
        const auto* address = reinterpret_cast<const sockaddr_in*>(each->ifa_addr);
        found.push_back(asio::ip::address_v4(ntohl(address->sin_addr.s_addr)).to_string());
    }
    freeifaddrs(first);

    // Of several, the one that faces the way out. This only asks the system for its route, and sends nothing.
    asio::io_context io;
    asio::ip::udp::socket route(io, asio::ip::udp::v4());
    std::error_code none;
    route.connect({asio::ip::make_address("192.0.2.1"), 9}, none);
    if (none) return found;
    const std::string outward = route.local_endpoint(none).address().to_string();
    // Moves the match to the front and leaves the others in order: of A, B, C with B facing out,
    // B, A, C remains. Without a match nothing changes.
    std::ranges::stable_partition(found, [&](const std::string& address) { return address == outward; });
    return found;
}

}   // namespace server
