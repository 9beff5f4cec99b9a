#pragma once

#include <string_view>

namespace robot {

/// Something new on the road of the career, with the served flags.
struct Opening {
    enum Kind {
        Entry,   // of the map, below "Tour/Edges/"
        Sight,   // a window or a screen that comes by itself
        Offer,   // the same, but on a return to the map that nothing else has taken
        Boost    // a button of the match, at the next kick that suits it
    };
    int afterMatch = 0;
    Kind kind = Entry;
    std::string_view name;
};

inline constexpr Opening openings[] = {
    {1, Opening::Sight, "SelectRole_B"},
    {4, Opening::Sight, "OpenTourChest"},
    {8, Opening::Sight, "ChooseSeasonClub"},
    {8, Opening::Entry, "Hero/Player"},
    {8, Opening::Entry, "Left/Award"},
    {11, Opening::Sight, "MatchRecorder"},
    {13, Opening::Entry, "Left/Daily"},
    {15, Opening::Entry, "Right/Duel"},
    {15, Opening::Offer, "NewPvP"},
    {18, Opening::Entry, "Rewinds/Buy tickets"},
    {18, Opening::Entry, "Right/Store"},
    {18, Opening::Entry, "Right/Member"},
    {26, Opening::Entry, "Right/Cards"},
    {26, Opening::Offer, "NewCardCollection"},
    {28, Opening::Sight, "CardCollectionOpen"},
    {30, Opening::Boost, "Free2"},   // power shot
    {33, Opening::Entry, "Left/Road"},
    {33, Opening::Offer, "NewInstance"},
    {37, Opening::Entry, "Left/Minigame"},
    {37, Opening::Offer, "NewMinigame"},
    {45, Opening::Entry, "Right/Build"},
    {45, Opening::Offer, "NewOuterBuild"},
    {50, Opening::Entry, "Left/Jigsaw"},
    {50, Opening::Offer, "JigsawNewActivity"},
    {57, Opening::Offer, "VideoSkipTicket"},
    {85, Opening::Boost, "Free3"},    // wider aim
    {125, Opening::Boost, "Free1"},   // hero burst
};

}   // namespace robot
