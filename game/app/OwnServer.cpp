#include "game/app/OwnServer.h"

#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerTrouble.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "server/host/Host.h"

namespace {

std::string ServerFile() {
    return rt::Folders::Config() + "/server.json";
}

void UseNamedServer() {
    try {
        if (const auto named = ServerAddress::Read(ServerFile())) ServerAddress::Use(*named);
    } catch (const rt::DataError& error) {
        ServerTrouble::Note(ServerTrouble::Kind::FileUnreadable, error.what());
    }
}

}   // namespace

OwnServer::OwnServer() {
    if (rt::Files::Exists(ServerFile())) return;
    const server::Host::Options options{.folder = rt::Folders::Persistent() + "/server", .isEmbedded = true};
    starting = std::async(std::launch::async, [options] { return std::make_unique<server::Host>(options); });
}

OwnServer::~OwnServer() = default;

void OwnServer::HandToGame() {
    if (!starting.valid()) return UseNamedServer();
    try {
        host = starting.get();
        const auto& [port, webPort, pin] = host->Reach();
        ServerAddress::Use({"127.0.0.1", port, webPort, pin});
    } catch (const server::FolderInUse&) {
        rt::Log::Info("another copy of the game runs already");   // the save will tell the player
    } catch (const std::exception& error) {
        rt::Log::Error("no server, the game plays offline: {0}", error.what());
    }
}
