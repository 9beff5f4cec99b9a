#pragma once

/// Who is not known by his shirt because the two sides' own kits clash.
namespace kitclashes {

/// Over all pairings of clubs and all of nations, of those whom the player meets at home and away: his own
/// side keeps its kits. False when it is more than one in 25.
bool Check();

}   // namespace kitclashes
