#pragma once

#include <functional>

/// What the save and the flags ask the design tables, which are loaded after them.
/// Whoever loads the tables hands this in; until then nothing is capped and no season is known.
struct CareerTables {
    int highestScene = 0;                          // 0: not loaded yet
    std::function<int(int scene)> seasonOfScene;   // id of the season, from 1
    std::function<bool(int scene)> isFormalMatch;

    static const CareerTables& Current();
    static void Supply(CareerTables tables);
};
