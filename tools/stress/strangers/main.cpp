// A stranger with many ids and addresses attacks the server of two friends. `three_hosts.sh` builds the
// network and runs it:
//
//     strangers SERVER.JSON FRIENDS-NETWORK STRANGERS-NETWORK outside|store|places
//
// Outside he does not know the server's word, and must get nothing but his refusal. Else somebody has given
// it away: he fills the store and holds web connections with slow bytes, or takes all places. All the while a
// new friend has to get in.

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ssl/stream.hpp>
#include <asio/write.hpp>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "game/net/link/ServerAddress.h"
#include "game/protocol/Framing.h"
#include "game/protocol/ServerWord.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"

namespace {

using Clock = std::chrono::steady_clock;
using asio::ip::tcp;

ServerAddress server;
asio::io_context io;
asio::ssl::context tls(asio::ssl::context::tls_client);

double Now() {
    return std::chrono::duration<double>(Clock::now().time_since_epoch()).count();
}

void Sleep(double seconds) {
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

/// What it opens comes from there.
class Host {
public:
    explicit Host(const char* path) : network(open(path, O_RDONLY | O_CLOEXEC)) {
        if (network < 0) throw rt::Error(rt::Format("there is no network {0}", path));
    }

    /// Nothing when the server does not take it within 5 s.
    std::unique_ptr<asio::ssl::stream<tcp::socket>> Call(const std::string& from, int port) const {
        if (setns(network, CLONE_NEWNET) != 0) throw rt::Error("cannot enter the network");
        auto line = std::make_unique<asio::ssl::stream<tcp::socket>>(io, tls);
        tcp::socket& socket = line->next_layer();
        std::error_code error;
        const auto own = asio::ip::make_address(from);
        socket.open(own.is_v6() ? tcp::v6() : tcp::v4());
        const timeval patience{5, 0};
        setsockopt(socket.native_handle(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        setsockopt(socket.native_handle(), SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
        socket.bind({own, 0}, error);
        if (!error) socket.connect({asio::ip::make_address(server.host), static_cast<uint16_t>(port)}, error);
        if (!error) line->handshake(asio::ssl::stream_base::client, error);
        return error ? nullptr : std::move(line);
    }

private:
    int network;
};

/// The status of the answer; 0 without one.
int Post(const Host& host, const std::string& from, const std::string& path, const std::string& form,
         const std::string& word = server.word) {
    const auto line = host.Call(from, server.webPort);
    if (!line) return 0;
    std::error_code error;
    asio::write(*line,
                asio::buffer(rt::Format("POST {0} HTTP/1.1\r\nHost: a\r\nContent-Type: "
                                        "application/x-www-form-urlencoded\r\nContent-Length: "
                                        "{1}\r\nAuthorization: {2}\r\nConnection: close\r\n\r\n",
                                        path, form.size(), ServerWord::Header(word)) +
                             form),
                error);
    char begin[13] = "";   // "HTTP/1.1 200"
    size_t got = 0;
    while (!error && got < 12) got += line->read_some(asio::buffer(begin + got, 12 - got), error);
    return got == 12 ? std::atoi(begin + 9) : 0;
}

std::string CopyOf(const std::string& id, size_t bytes) {
    return "id=" + id + "&fileContent=" + std::string(bytes, 'x');
}

std::string NewId() {
    return rt::ToHex(rt::SecretBytes(16));
}

/// Somebody on the link.
class Player {
public:
    Player(const Host& host, const std::string& from, const std::string& name,
           const std::string& word = server.word)
        : line(host.Call(from, server.port)) {
        if (!line) return;
        line->next_layer().non_blocking(true);
        Srv::LoginInfo login;
        login.set_device_id(NewId() + word);
        login.set_hero_name(name);
        Send(Srv::LOGIN, login);
    }

    template <class Message>
    void Send(Srv::OpCode op, const Message& message) {
        std::error_code error;
        if (line)
            asio::write(*line, asio::buffer(*Framing::Pack(uint16_t(op), message.SerializeAsString())),
                        error);
    }
    bool HasLoggedIn() {
        for (const double end = Now() + 5; line && !hasLoggedIn && !isLost && Now() < end; Sleep(0.01))
            Hear();
        return hasLoggedIn;
    }
    /// Until the server has hung up.
    std::vector<int> HearAll() {
        for (const double end = Now() + 5; line && !isLost && Now() < end; Sleep(0.01)) Hear();
        return heard;
    }

private:
    void Hear() {
        char bytes[4096];
        std::error_code error;
        while (line && !error) reader.Add({bytes, line->read_some(asio::buffer(bytes), error)});
        isLost = error != asio::error::would_block;
        while (const auto frame = reader.Next()) {
            heard.push_back(frame->op);
            hasLoggedIn |= frame->op == Srv::LOGIN;
        }
    }

    std::unique_ptr<asio::ssl::stream<tcp::socket>> line;
    Framing::Reader reader;
    std::vector<int> heard;   // ops
    bool hasLoggedIn = false, isLost = false;
};

struct Evening {
    /// All that are free, or 512 of IPv6.
    static std::string StrangersAddress(int place) {
        if (IsNew()) return rt::Format("fd77::3:{0}", 1 + place % 512);
        return rt::Format("10.77.0.{0}", 3 + place % addresses);
    }
    static bool IsNew() { return server.host.find(':') != server.host.npos; }

    [[nodiscard]] bool GivesOnlyARefusal() const {
        const std::string wrong(ServerWord::Digits, '0');
        int links = 0, requests = 0;
        for (const double end = Now() + 15; Now() < end; ++links) {
            const std::string& word = links % 2 ? wrong : "";
            Player player(stranger, StrangersAddress(links), "Stranger", word);
            player.Send(Srv::PVP_MATCH_REQUEST, Srv::PvpMatchRequest());
            if (player.HearAll() != std::vector<int>{Srv::KICK_OUT}) return false;
            for (const char* path : {"/auto/save", "/auto/load", "/time", "/nowhere"})
                if (++requests;
                    Post(stranger, StrangersAddress(links), path, CopyOf(NewId(), 1000), word) != 401)
                    return false;
        }
        std::printf("stranger: %d links and %d requests without the word got a refusal, and nothing else\n",
                    links, requests);
        return links > 0;
    }

    /// His machine gets as many as every other.
    [[nodiscard]] bool KeepsPlacesFree() const {
        std::vector<std::unique_ptr<Player>> ids;
        for (int id = 0; id < 200; ++id) {
            ids.push_back(std::make_unique<Player>(stranger, StrangersAddress(id), "Stranger"));
            if (!ids.back()->HasLoggedIn()) ids.pop_back();
        }
        std::printf("stranger: of 200 ids from as many addresses %zu are in\n", ids.size());
        return ids.size() == 32;
    }

    /// Copies of one byte from every address, which then grow as far as they may.
    void FillStore() const {
        std::vector<std::pair<int, std::string>> taken;
        const auto save = [this](int place, const std::string& id, size_t bytes) {
            return Post(stranger, StrangersAddress(place), "/auto/save", CopyOf(id, bytes)) == 200;
        };
        for (const double end = Now() + 30; Now() < end && taken.size() < 20u * addresses;)
            if (const std::string id = NewId(); save(static_cast<int>(taken.size()), id, 1))
                taken.emplace_back(taken.size(), id);
        int grown = 0;
        for (const size_t bytes : {2000000, 250000, 65000})
            for (const double end = Now() + 30; const auto& [place, id] : taken)
                if (Now() < end) grown += save(place, id, bytes);
        std::printf("stranger: %zu copies taken, they have grown %d times\n", taken.size(), grown);
    }

    [[nodiscard]] bool LetsNewFriendIn(const char* when) const {
        Player newcomer(bosHost, bosAddress, "Newcomer");
        const bool isIn = newcomer.HasLoggedIn();
        const std::string id = NewId();
        int status = Post(bosHost, bosAddress, "/auto/save", CopyOf(id, 30000));
        if (status == 200) status = Post(bosHost, bosAddress, "/auto/save", CopyOf(id, 60000));
        std::printf("%s a new friend %s, and his copy %s\n", when, isIn ? "gets in" : "DOES NOT GET IN",
                    status == 200 ? "is kept" : "IS REFUSED");
        return isIn && status == 200;
    }

    [[nodiscard]] bool LetsNewFriendInBesideSlowBytes() const {
        std::vector<std::unique_ptr<asio::ssl::stream<tcp::socket>>> held;
        for (int place = 0; place < 100; ++place) {
            held.push_back(stranger.Call(StrangersAddress(place), server.webPort));
            std::error_code error;
            if (held.back()) asio::write(*held.back(), asio::buffer("GET /", 5), error);
        }
        return LetsNewFriendIn("while the web side is held,");
    }

    static constexpr int addresses = 250;
    const std::string bosAddress = IsNew() ? "fd77::2" : "10.77.0.2";
    const Host bosHost, stranger;
};

}   // namespace

int main(int count, char** words) {
    if (count < 5)
        return std::puts("strangers SERVER.JSON FRIENDS-NETWORK STRANGERS-NETWORK outside|store|places"), 2;
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    try {
        server = ServerAddress::Read(words[1]).value();
        const Evening evening{.bosHost = Host(words[2]), .stranger = Host(words[3])};
        const std::string attack = words[4];
        bool isFine = evening.LetsNewFriendIn("before the attack");
        if (attack == "outside") {
            isFine &= evening.GivesOnlyARefusal();
        } else if (attack == "places") {
            isFine &= evening.KeepsPlacesFree();
            isFine &= evening.LetsNewFriendIn("beside a stranger's ids");
        } else {
            evening.FillStore();
            isFine &= evening.LetsNewFriendIn("with a stranger's copies");
            isFine &= evening.LetsNewFriendInBesideSlowBytes();
        }
        if (!isFine) throw rt::Error("a stranger spoils the evening");
    } catch (const std::exception& error) {
        std::printf("FAILED: %s\n", error.what());
        return 1;
    }
    return 0;
}
