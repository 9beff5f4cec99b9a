/*
 * Keeps a constant table with one row for each ground that differs from the ordinary, and finds
 * rows by scene name. A row names just what sets it apart; whatever it leaves out comes from the
 * defaults in the struct, so changing a default there changes these rows too. The table is built
 * at compile time and is not written to afterwards, so references into it stay good for the whole
 * run.
 */
#include "game/gamedata/match/Stadium.h"

#include <algorithm>

namespace PZ::GameData {

using Ink = Stadium::Ink;
using Tifo = Stadium::Tifo;
static constexpr std::array ofS2{1.f, 1.f, 65.5f, 37.7f, 44.25f, 58.95f, 12.f, 1.88f},
    ofS3{1.f, 1.f, 68.98f, 42.67f, 46.6f, 65.f, 14.1f, 1.4f};

// clang-format off
static constexpr Stadium stadiums[] = {
    {.name = "s1", .isClubs = true, .tufts = "grass_height_map.png"},
    {.name = "s1_new", .isClubs = true, .hasRoomForTifo = false, .tufts = "grass_detail2.png"},
    {.name = "s2", .isClubs = true, .tifo = Tifo::ForHero, .tufts = "grass_detail.tga", .measures = ofS2},
    {.name = "s3", .isClubs = true, .tifo = Tifo::ForHero, .tufts = "grass_detail2.png", .measures = ofS3},
    {.name = "s3_rain", .tifo = Tifo::InStand, .measures = ofS3},
    {.name = "worldcup_2026", .isClubs = true, .boardPlan = 4, .isWorldCups = true, .tufts = "grass_detail2.png"},
    {.name = "stadium_training", .hasAdverts = false, .tufts = "grass_detail.tga"},
    {.name = "city_training", .isClubs = true, .hasFineNets = true, .tufts = "grass_detail.tga"},
    {.name = "playground", .isClubs = true, .tufts = "grass_detail.tga"},
    {.name = "beach", .marks = Ink::Red, .isSand = true, .isBarefoot = true, .isRainy = true, .boardPlan = 4},
    {.name = "beach_street", .marks = Ink::Red, .isSand = true, .boardPlan = 4},
    {.name = "beach_ingame", .marks = Ink::Red, .isSand = true, .boardPlan = 4},
    {.name = "brazil_street", .marks = Ink::Black, .hasRoomForTifo = false, .firstTake = 3},
    {.name = "iceberg", .marks = Ink::Black},
    {.name = "cyberpunk_city", .boardPlan = 1},
    {.name = "halloween", .isSpooky = true},
    {.name = "christmas", .weather = 3, .isFloodlit = true, .isFestive = true},
    {.name = "newyear_2026", .weather = 2, .dressedAs = "s3"},
};
// clang-format on

const Stadium& Stadium::Named(std::string_view name) {
    // Static because the caller gets a reference to it, which must outlive this call.
    static constexpr Stadium ordinary;
    // The name must match exactly, letter case included; of two rows with one name the first would
    // win.
    const Stadium* row = std::ranges::find(stadiums, name, &Stadium::name);
    return row == std::end(stadiums) ? ordinary : *row;
}

}   // namespace PZ::GameData
