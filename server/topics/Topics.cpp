/*
 * Adds the server's ten topics to the world one by one, in an order that matters.
 */
#include "server/topics/Accounts.h"
#include "server/topics/Camps.h"
#include "server/topics/Copies.h"
#include "server/topics/Lookups.h"
#include "server/topics/Reports.h"
#include "server/topics/boards/Activities.h"
#include "server/topics/boards/Boards.h"
#include "server/topics/duels/Duels.h"
#include "server/topics/duels/Ladder.h"
#include "server/topics/guilds/Guilds.h"
#include "server/world/World.h"

namespace server {

/// A topic stands behind those that its constructor asks for.
void AddTopics(World& world) {
    world.Add<Accounts>();
    world.Add<Camps>();
    world.Add<Copies>();
    world.Add<Ladder>();
    world.Add<Duels>();
    world.Add<Guilds>();
    // Its second table script reads `guilds`, so it has to stay behind the topic of the guilds.
    world.Add<Activities>();
    world.Add<Boards>();
    world.Add<Lookups>();
    world.Add<Reports>();
}

}   // namespace server
