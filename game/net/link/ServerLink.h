#pragma once

#include <functional>

namespace Srv {
class LoadConfig;
class SyncData;
}   // namespace Srv

/// What the save wants from the game server. Until the real link is there, nobody answers.
class ServerLink {
public:
    virtual ~ServerLink() = default;
    /// Asks for the server's copy of the player's progress. `arrived` runs on the main thread, once or never.
    virtual void DownloadBackup(std::function<void(const Srv::SyncData& copy)> arrived) = 0;
    /// Asks for flag values, which the server chooses by what the request tells of the player.
    virtual void LoadRemoteConfig(const Srv::LoadConfig& request,
                                  std::function<void(const Srv::LoadConfig& values)> arrived) = 0;
};
