#pragma once

#include "server/world/World.h"

namespace server {

/// The two standing boards: players by this week's league, guilds by their members' levels. There is one
/// region, so the local boards are the global ones.
class Boards : public Topic {
public:
    explicit Boards(World& world);

private:
    void SendPlayers(const Sender& sender, Srv::OpCode op);
    void SendGuilds(const Sender& sender, Srv::OpCode op);

    World& world;
};

}   // namespace server
