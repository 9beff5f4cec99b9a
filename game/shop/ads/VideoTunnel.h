#pragma once

#include <string_view>

/// Where in the game a rewarded video is offered. Analytics knows both the names and the numbers.
enum class VideoTunnel {
    none,
    level_id_rewind,
    number,
    bonus_tour_chest,
    daily_challenge_rewind,
    daily_challenge_start,
    transfer,
    transfer_refresh,
    skip_ticket,
    power_shoot,
    champion_road_level_rewind,
    champion_road_play_again,
    champion_road_level_rewind2,
    skip_ticket_1,
    skip_ticket_2,
    transfer_add_club,
    pvp_triple_points,
    pvp_extra_play,
    pvp_level_rewind,
    daily_challenge_triple_collectibles,
    champion_road_rotation_chapter,
    leveltour_replay,
    minigame_rewind,
    minigame_skip,
    anlge_expansion,   // sic
    capability_up,
    card_collection_bag,
    bonus_card_tour_chest,
    level_id_rewind1 = 100,
};

std::string_view NameOf(VideoTunnel tunnel);
VideoTunnel VideoTunnelNamed(std::string_view name);   // throws `rt::Error` for an unknown one
