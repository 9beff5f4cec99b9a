#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/look/scenes/proof/Album.h"

/// One visit to a game of its own, and the pictures that it takes.
struct Visit {
    std::string name;
    std::function<void(Album& album)> pay;
};

/// Together they see all that a player can meet: the start, the map, every area, every window. A new window
/// is among them by itself.
std::vector<Visit> AllVisits();
