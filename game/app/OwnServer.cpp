/*
 * Runs a server inside this process and points ServerAddress at it, unless server.json exists:
 * then the address in that file is used. Start launches the host on a worker thread, HandToGame
 * waits for that first attempt, and a callback in every frame collects later ones through the same
 * future. So a server that fails at first can still come in while the game runs.
 */
#include "game/app/OwnServer.h"

#include <filesystem>
#include <utility>

#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerTrouble.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Frame.h"
#include "server/host/Host.h"

namespace {

using namespace std::chrono_literals;

constexpr auto untilNextTry = 3s;

std::string ServerFile() {
    return rt::Folders::Config() + "/server.json";
}

void UseNamedServer() {
    namespace fs = std::filesystem;
    std::error_code ignored;   // there may be none, or it is somebody else's
    // Whoever reads the word in it comes in, and players save it like any other file.
    fs::permissions(ServerFile(), fs::perms::owner_read | fs::perms::owner_write, ignored);
    try {
        if (const auto named = ServerAddress::Read(ServerFile())) ServerAddress::Use(*named);
    } catch (const rt::DataError& error) {
        ServerTrouble::Note(ServerTrouble::Kind::FileUnreadable, error.what());
    }
}

}   // namespace

OwnServer::OwnServer() = default;
OwnServer::~OwnServer() = default;

void OwnServer::Start() {
    if (rt::Files::Exists(ServerFile())) return;
    const server::Host::Options options{.folder = rt::Folders::Persistent() + "/server", .isEmbedded = true};
    starting = std::async(std::launch::async, [options] { return std::make_unique<server::Host>(options); });
}

void OwnServer::HandToGame() {
    if (!starting.valid()) Start();
    // Start leaves the future empty only when server.json is there.
    if (!starting.valid()) return UseNamedServer();
    starting.wait();
    LookForHost();
    rt::Frame::On(rt::Step::FinishedWork, [this] { LookForHost(); });
}

void OwnServer::LookForHost() {
    const auto now = std::chrono::steady_clock::now();
    if (host || now < nextTry) return;
    if (!starting.valid()) Start();
    if (!starting.valid() || starting.wait_for(0s) != std::future_status::ready) return;
    try {
        // get() empties the future even when it throws, so the first call after nextTry finds it
        // invalid and launches another attempt.
        host = starting.get();
        const server::Host::Contact& contact = host->Reach();
        ServerAddress::Use({"127.0.0.1", contact.port, contact.webPort, contact.pin});
    } catch (const std::exception& error) {
        nextTry = now + untilNextTry;
        // Attempts repeat every three seconds, but a line is logged only when the reason differs
        // from the last one.
        if (std::exchange(whyNot, error.what()) != error.what())
            rt::Log::Error("no server yet, the game plays offline: {0}", whyNot);
    }
}
