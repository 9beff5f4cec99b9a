#pragma once

#include <array>
#include <string>

#include "game/net/link/CampScore.h"
#include "runtime/scene/Routine.h"
#include "runtime/web/Client.h"

/// The way to the camp-score service: one request, and once more on the other host when it fails.
namespace PZ::BattleServer {

/// Scheme, host and port. Both are the game's server, whose certificate `ServerAddress` has pinned, unless
/// they are set here.
struct Hosts {
    std::string NewHost, OldHost;
};
void UseHosts(Hosts hosts);

/// The new one first, unless the old one has answered last. Empty names: this game has no server.
std::array<std::string, 2> HostOrder();
rt::WebRequest Build(std::string url, const Utils::CampRequest& asked);
/// Calls `onOk` at most once; a failure only leaves lines in the log.
rt::Routine Send(Utils::CampRequest asked);

}   // namespace PZ::BattleServer
