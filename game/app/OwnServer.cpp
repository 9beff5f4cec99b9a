#include "game/app/OwnServer.h"

#include "game/net/link/ServerAddress.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "server/host/Host.h"

namespace {

std::string ServerFile() {
    return rt::Folders::Config() + "/server.json";
}

}   // namespace

OwnServer::OwnServer() {
    if (rt::Files::Exists(ServerFile())) return;
    const server::Host::Options options{.folder = rt::Folders::Persistent() + "/server", .isEmbedded = true};
    starting = std::async(std::launch::async, [options] { return std::make_unique<server::Host>(options); });
}

OwnServer::~OwnServer() = default;

void OwnServer::HandToGame() {
    try {
        if (starting.valid()) {
            host = starting.get();
            const auto& [port, webPort, pin, linkTls] = host->Reach();
            ServerAddress::Use({"127.0.0.1", port, webPort, pin, linkTls});
        } else if (const auto named = ServerAddress::Read(ServerFile())) {
            ServerAddress::Use(*named);
        }
    } catch (const std::exception& error) {
        rt::Log::Error("no server, the game plays offline: {0}", error.what());
    }
}
