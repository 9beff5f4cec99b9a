// Many duels at once on a real host of its own, on the loopback. All players share the bench's thread, so the
// rest of the process's time is the host's.

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <deque>
#include <map>

#include "game/protocol/Framing.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "server/host/Host.h"
#include "tools/common/Timing.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

double SecondsOn(clockid_t clock = CLOCK_MONOTONIC) {
    return Milliseconds(clock) / 1000;
}

// One instance is shared by all players; it needs no lock, since they run on one thread.
struct DuelLoad {
    std::vector<double> answers;   // s that each took
    double longestGap = 0;         // between two states of a duel
    // Each player counts his own result, so a duel that ends normally adds 2.
    int results = 0;               // of duels that were played to their end
};

/// Says what a game says, as often: lobby, search, duel, and all of it again.
class LoadDuellist {
public:
    // Connects and sends the login, then returns without waiting. From there on each step is taken
    // in Hear, as the answer to something the host has sent.
    LoadDuellist(const server::Host::Contact& server, DuelLoad& load)
        : descriptor(socket(AF_INET, SOCK_STREAM, 0)), load(load) {
        const sockaddr_in host{AF_INET, htons(uint16_t(server.port)), {htonl(INADDR_LOOPBACK)}};
        if (connect(descriptor, reinterpret_cast<const sockaddr*>(&host), sizeof host) != 0)
            throw rt::Error("the host refuses a link");
        // Small frames leave at once. Otherwise the kernel could hold one back until the previous
        // one is acknowledged, and that delay would count as the host's.
        const int on = 1;
        setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        Srv::LoginInfo login;
        login.set_device_id(rt::ToHex(rt::SecretBytes(16)) + server.word);
        Ask(Srv::LOGIN, login, Srv::LOGIN);
    }
    // The object owns its socket; a copy would close it a second time.
    LoadDuellist(const LoadDuellist&) = delete;
    ~LoadDuellist() { close(descriptor); }

    // To be called when poll has reported the link, since the read blocks. The bytes may end
    // within a frame or hold several: the reader keeps the remainder for the next call. A count of
    // 0 means that the host has closed the link.
    void Read() {
        char bytes[4096];
        const ssize_t count = read(descriptor, bytes, sizeof bytes);
        if (count <= 0) throw rt::Error("a link is lost");
        reader.Add({bytes, size_t(count)});
        while (const auto frame = reader.Next()) Hear(frame->op, frame->body);
    }

    const int descriptor;

private:
    template <class Message>
    static Message Parsed(std::string_view body) {
        Message message;
        if (!Record::Parse(body, message)) throw rt::Error("the host has sent nonsense");
        return message;
    }
    template <class Message>
    Message OfDuel() const {
        Message message;
        message.set_match_id(duel);
        return message;
    }
    // MSG_NOSIGNAL turns a write to a closed link into an error that can be thrown here, where
    // SIGPIPE would end the whole process.
    void Send(Srv::OpCode op, const Record::Message& message) {
        const std::string frame = *Framing::Pack(uint16_t(op), Record::Encode(message));
        if (send(descriptor, frame.data(), frame.size(), MSG_NOSIGNAL) != ssize_t(frame.size()))
            throw rt::Error("a link is lost");
    }
    // Notes the time under the op of the expected answer, before sending, so that Hear can find
    // it. Questions of the same kind are matched in the order they were asked, which suits the two
    // level requests that Load sends in a row.
    void Ask(Srv::OpCode op, const Record::Message& message, Srv::OpCode answer) {
        askedAt[answer].push_back(SecondsOn());
        Send(op, message);
    }

    void Hear(int op, std::string_view body) {
        // States and other messages that nobody asked for find an empty queue and aren't timed.
        if (auto& asked = askedAt[op]; !asked.empty()) {
            load.answers.push_back(SecondsOn() - asked.front());
            asked.pop_front();
        }
        // Answers without a case here, such as PVP_MATCH_RESPONSE, are only timed; the duel itself
        // begins with PVP_MATCH_FOUND.
        switch (op) {
            case Srv::PVP_MATCH_RESULT:
                load.results += Parsed<Srv::PvpMatchResult>(body).reason() == Srv::PVP_END_NORMAL;
                // However the duel ended, the player returns to the lobby and seeks the next one.
                [[fallthrough]];
            case Srv::LOGIN:
                return OpenLobby();
            case Srv::PVP_LOAD_INFO_RESPONSE:
                return Seek();
            case Srv::PVP_MATCH_FOUND:
                return Load(Parsed<Srv::PvpMatchFound>(body));
            case Srv::PVP_GAME_STATE:
                return Play(Parsed<Srv::PvpGameState>(body));
        }
    }

    void OpenLobby() {
        Srv::PvpLoadInfoRequest request;
        request.set_level(20);
        Ask(Srv::PVP_LOAD_INFO_REQUEST, request, Srv::PVP_LOAD_INFO_RESPONSE);
    }
    void Seek() {
        Srv::PvpMatchRequest request = TestPlayer::DuelRequest();
        request.set_hero_name("Runner");
        request.mutable_profile()->set_headid(descriptor);
        Ask(Srv::PVP_MATCH_REQUEST, request, Srv::PVP_MATCH_RESPONSE);
    }
    void Load(const Srv::PvpMatchFound& found) {
        duel = found.match_id();
        // Starts the gap here, so that a late first state counts as well.
        lastStateAt = SecondsOn();
        beats = levels = 0;
        hasFinished = false;
        // Asks for the levels 0 and 1, so that one is in hand while the other is played; each
        // finished level then asks for one more.
        AskForLevel();
        AskForLevel();
        Send(Srv::PVP_READY, OfDuel<Srv::PvpReady>());
    }
    void AskForLevel() {
        auto request = OfDuel<Srv::PvpNextLevelRequest>();
        request.set_index(levels++);
        Ask(Srv::PVP_NEXT_LEVEL_REQUEST, request, Srv::PVP_NEXT_LEVEL_RESPONSE);
    }

    /// The states are his clock: two a second.
    void Play(const Srv::PvpGameState& state) {
        const double now = SecondsOn();
        // Stores the new time and yields the old one. It stands before the return below, so states
        // while waiting or after the finish count for the gap too.
        load.longestGap = std::max(load.longestGap, now - std::exchange(lastStateAt, now));
        if (state.state() == Srv::PVP_MATCH_STATE_WAITING || hasFinished) return;
        if (++beats == 1) Send(Srv::PVP_GAME_STARTED, OfDuel<Srv::PvpGameStarted>());
        auto report = OfDuel<Srv::PvpScoreReport>();
        report.set_seq(beats);
        // Two levels asked for give 20 to 22 points; from beat 17 on, with three, it is 30 to 32.
        report.set_raw_score(10 * levels + descriptor % 3);
        Send(Srv::PVP_SCORE_REPORT, report);
        if (beats % 4 == 0) Send(Srv::PVP_HEARTBEAT, OfDuel<Srv::PvpHeartbeat>());
        // At two states a second a level lasts 8 seconds, and the heartbeat above goes out every
        // 2.
        if (beats % 16 == 0) {
            Send(Srv::PVP_SUB_LEVEL_FINISH, OfDuel<Srv::PvpSubLevelFinish>());
            Send(Srv::PVP_SUB_LEVEL_START, OfDuel<Srv::PvpSubLevelStart>());
            AskForLevel();
        }
        if (state.state() != Srv::PVP_MATCH_STATE_FINISHING) return;
        // Further states are ignored until Load begins another duel, so the finish is sent once.
        hasFinished = true;
        Ask(Srv::PVP_RECONNECT_REQUEST, OfDuel<Srv::PvpReconnectRequest>(), Srv::PVP_RECONNECT_RESPONSE);
        Send(Srv::PVP_GAME_FINISH, OfDuel<Srv::PvpGameFinish>());
    }

    DuelLoad& load;
    Framing::Reader reader;
    std::map<int, std::deque<double>> askedAt;   // by the op of the answer
    int64_t duel = 0;
    double lastStateAt = 0;
    int beats = 0, levels = 0;
    bool hasFinished = false;
};

/// The players come within two seconds, play one duel to its end and begin the next.
void ServerHoldsDuels(benchmark::State& state) {
    constexpr size_t players = 200;
    constexpr double seconds = 120, arrivalSeconds = 2;
    const rt::TemporaryFolder folder;
    const server::Host host({folder.path});
    // The process's time less that of the calling thread, which plays all the duellists.
    const auto hostSeconds = [] {
        return SecondsOn(CLOCK_PROCESS_CPUTIME_ID) - SecondsOn(CLOCK_THREAD_CPUTIME_ID);
    };
    const double start = SecondsOn(), hostBefore = hostSeconds();
    DuelLoad load;
    // A deque leaves its elements in place as it grows; a duellist can be neither copied nor
    // moved, so a vector wouldn't do.
    std::deque<LoadDuellist> duellists;
    std::vector<pollfd> links;
    for (auto _ : state)
        for (double passed = 0; passed < seconds; passed = SecondsOn() - start) {
            // Lets in at most one player a pass, evenly spread: with 50 links open the next is due
            // at 2 * 50 / 200 = 0.5 s.
            if (links.size() < players && passed >= arrivalSeconds * double(links.size()) / players)
                links.push_back({duellists.emplace_back(host.Reach(), load).descriptor, POLLIN});
            // Waits 5 ms at most, so that arrivals and the end of the run are noticed even when
            // the host is silent.
            poll(links.data(), links.size(), 5);
            // Link and duellist share an index, as both are added together. An error or hangup
            // also leads to Read, which then throws.
            for (size_t link = 0; link < links.size(); ++link)
                if (links[link].revents) duellists[link].Read();
        }
    // 200 results mean 100 duels, one for each player. The run has to be long enough for a first
    // duel and too short for a second to end.
    if (load.results != players) return state.SkipWithError("not every duel was played to its end");

    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["answers"] = double(load.answers.size());
    state.counters["answer_99_ms"] = 1000 * Quantile(load.answers, 0.99);
    state.counters["answer_worst_ms"] = 1000 * Quantile(load.answers, 1);
    state.counters["longest_gap_s"] = load.longestGap;
    state.counters["percent_of_a_core"] = 100 * (hostSeconds() - hostBefore) / seconds;
    // Linux gives the peak in kilobytes; it covers host and players together.
    state.counters["process_mb"] = double(usage.ru_maxrss) / 1024;
}
BENCHMARK(ServerHoldsDuels)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}   // namespace
