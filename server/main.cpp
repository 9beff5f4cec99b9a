// The server as a program of its own, for players on several machines. docs/server.md tells more.

#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <ctime>
#include <string>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "server/host/Host.h"

namespace {

constexpr const char* usage =
    "server --folder DIR [options]\n"
    "  --listen ADDRESS   127.0.0.1 unless given; 0.0.0.0 for all of this machine\n"
    "  --port N           of the game link, 1235; 0 lets the system choose\n"
    "  --web-port N       1236\n";

/// On the server's thread.
void TellOwner(const std::string& line) {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    char clock[16] = "";
    std::strftime(clock, sizeof clock, "%H:%M:%S", localtime_r(&now, &local));
    std::fprintf(stderr, "%s  %s\n", clock, line.c_str());
}

/// Ctrl+S stops a terminal, and whoever writes to it then waits: all players would, for one thread serves
/// them. Lines are lost instead.
void NeverWaitForTerminal() {
    if (!isatty(STDERR_FILENO)) return;
    const int own = open("/proc/self/fd/2", O_WRONLY | O_NONBLOCK | O_NOCTTY);   // the shell's stays as it is
    if (own < 0) return;
    dup2(own, STDERR_FILENO);
    close(own);
}

server::Host::Options ReadOptions(int count, char** words) {
    server::Host::Options options{.port = 1235, .webPort = 1236, .linkTls = true, .tellOwner = TellOwner};
    for (int place = 1; place < count; place += 2) {
        const std::string word = words[place], value = place + 1 < count ? words[place + 1] : "";
        const auto takePort = [&](int& port) {
            if (!rt::TryParse(value, port) || port < 0 || port > 65535)
                throw rt::Error(word + " needs a port");
        };
        if (word == "--folder")
            options.folder = value;
        else if (word == "--listen")
            options.listen = value;
        else if (word == "--port")
            takePort(options.port);
        else if (word == "--web-port")
            takePort(options.webPort);
        else
            throw rt::Error(word + " is no option");
    }
    if (options.folder.empty()) throw rt::Error("which folder?");
    return options;
}

std::vector<std::string> AddressesBehind(const std::string& listen) {
    if (listen != "0.0.0.0" && listen != "::") return {listen};
    const std::vector<std::string> found = server::AddressesForOthers();
    if (!found.empty()) return found;
    std::fputs("This machine is in no network: only its own games reach the server.\n", stderr);
    return {"127.0.0.1"};
}

/// The file itself goes to the standard output, all else beside it.
void TellPlayers(const std::string& listen, const server::Host::Contact& contact) {
    const std::vector<std::string> addresses = AddressesBehind(listen);
    std::fprintf(stderr,
                 "The server runs until Ctrl+C, on the TCP ports %d and %d.\n"
                 "Whoever has this line comes in, and nobody else: give it only to friends.\n"
                 "Everybody who plays here, you too, saves it whole as ~/.config/goalrush/server.json%s:\n\n",
                 contact.port, contact.webPort,
                 addresses.size() > 1
                     ? "\n(this machine has several addresses: the first that the others reach)"
                     : "");
    // Without "linkTls" an older game would send its secret openly.
    for (const std::string& host : addresses)
        std::printf(
            "{\"host\": \"%s\", \"port\": %d, \"webPort\": %d, \"pin\": \"%s\", \"word\": \"%s\", "
            "\"linkTls\": true}\n",
            host.c_str(), contact.port, contact.webPort, contact.pin.c_str(), contact.word.c_str());
    std::fflush(stdout);
    std::fputs("\n", stderr);
}

/// What ends the server in order; from now on only `sigwait` hears of it. Behind `nohup` a closed terminal is
/// no reason.
sigset_t TakeEnds() {
    sigset_t ends;
    sigemptyset(&ends);
    for (const int end : {SIGTERM, SIGINT}) sigaddset(&ends, end);
    struct sigaction hangUp {};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler != SIG_IGN) sigaddset(&ends, SIGHUP);
    sigprocmask(SIG_BLOCK, &ends, nullptr);
    return ends;
}

}   // namespace

int main(int count, char** words) {
    server::Host::Options options;
    try {
        options = ReadOptions(count, words);
    } catch (const rt::Error& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
        return 2;
    }
    const sigset_t ends = TakeEnds();
    try {
        const server::Host host(options);
        TellPlayers(options.listen, host.Reach());
        NeverWaitForTerminal();
        int received = 0;
        sigwait(&ends, &received);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The server cannot start: %s\n", error.what());
        return 1;
    }
    return 0;
}
