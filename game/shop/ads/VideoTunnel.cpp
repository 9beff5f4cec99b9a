/*
 * Translates between tunnels and their names through one table whose positions are the enum's
 * values. `level_id_rewind1`, at 100, lies outside the table, so both directions treat it apart.
 */
#include "game/shop/ads/VideoTunnel.h"

#include <algorithm>
#include <string>

#include "runtime/core/Error.h"

// The order must match the enum from 0 to 27: an entry inserted here alone would shift the names
// of all that follow. A new tunnel goes at the end of both, because the numbers are known outside
// the game. The spelling counts too, "anlge_expansion" included, since lookups compare the whole
// text.
constexpr std::string_view tunnelNames[] = {"none",
                                            "level_id_rewind",
                                            "number",
                                            "bonus_tour_chest",
                                            "daily_challenge_rewind",
                                            "daily_challenge_start",
                                            "transfer",
                                            "transfer_refresh",
                                            "skip_ticket",
                                            "power_shoot",
                                            "champion_road_level_rewind",
                                            "champion_road_play_again",
                                            "champion_road_level_rewind2",
                                            "skip_ticket_1",
                                            "skip_ticket_2",
                                            "transfer_add_club",
                                            "pvp_triple_points",
                                            "pvp_extra_play",
                                            "pvp_level_rewind",
                                            "daily_challenge_triple_collectibles",
                                            "champion_road_rotation_chapter",
                                            "leveltour_replay",
                                            "minigame_rewind",
                                            "minigame_skip",
                                            "anlge_expansion",
                                            "capability_up",
                                            "card_collection_bag",
                                            "bonus_card_tour_chest"};

std::string_view NameOf(VideoTunnel tunnel) {
    // Value 3 gives "bonus_tour_chest". A value beyond the table gives the name for 100, and so
    // does a negative one, which turns into a huge number in this cast.
    const auto place = static_cast<size_t>(tunnel);
    return place < std::size(tunnelNames) ? tunnelNames[place] : "level_id_rewind1";
}

VideoTunnel VideoTunnelNamed(std::string_view name) {
    if (name == "level_id_rewind1") return VideoTunnel::level_id_rewind1;
    const auto* found = std::ranges::find(tunnelNames, name);
    if (found == std::end(tunnelNames)) throw rt::Error("no video tunnel " + std::string(name));
    // The distance from the start of the table is the value: "transfer" is found at place 6 and
    // becomes `VideoTunnel::transfer`.
    return static_cast<VideoTunnel>(found - tunnelNames);
}
