#pragma once

#include <array>
#include <string_view>

namespace PZ::GameData {

/// What the game does differently in one ground. How it looks is told by its file in `assets/grounds/`.
struct Stadium {
    enum class Ink { White, Red, Black };
    enum class Tifo { None, InStand, ForHero };

    std::string_view name;   // of its scene
    bool isClubs = false;    // clubs may be at home there

    Ink marks = Ink::White;   // of what the player aims by: white is lost on sand, pale stone and ice
    bool isSand = false;
    bool isBarefoot = false;
    int weather = 1;        // of a training ground, as the scene tables count it
    bool isRainy = false;   // in any weather

    Tifo tifo = Tifo::None;       // a cloth hangs in the stand; the fans may unroll one for the hero, too
    bool hasRoomForTifo = true;   // at the walk-in
    int firstTake = 1;            // of the walk-in
    int boardPlan = 0;            // 0: as the flags say
    bool hasAdverts = true;       // only by one plan else
    bool hasFineNets = false;     // only devices with much memory show them
    bool isWorldCups = false;     // its ball, and fireworks in their own colours
    bool isFloodlit = false;
    bool isSpooky = false;        // the crowd neither roars nor whistles
    bool isFestive = false;       // in its music
    std::string_view tufts;       // picture of the grass from near; empty: it keeps its look
    std::string_view dressedAs;   // has the cloths of another; empty: its own
    /// Of stand and roof, for the match engine.
    std::array<float, 8> measures{0, 1, 62.3f, 42.25f, 42.25f, 62.3f, 47.24f, 2.5f};

    /// An ordinary ground when it has no row.
    static const Stadium& Named(std::string_view name);
};

}   // namespace PZ::GameData
