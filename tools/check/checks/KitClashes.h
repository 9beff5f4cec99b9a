#pragma once

/// Who is not known by his shirt because the two sides' own kits clash.
namespace kitclashes {

/// Over all pairings of clubs and all of nations, with the player at home and away. False when it is more than
/// one in 25.
bool Check();

}   // namespace kitclashes
