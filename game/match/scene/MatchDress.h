#pragma once

#include <array>
#include <span>
#include <utility>
#include <vector>

namespace PZ {

class Match;
class PlayerInfo;

/// Dresses the men of a match for one level, after they have been placed. Lives for one set-up.
class MatchDress {
public:
    enum class Kind {
        Level,
        Plain,   // a recorded failure: kits only
    };
    using Men = std::span<PlayerInfo* const>;

    /// Chooses two kits that do not clash, and tells the match their colours.
    MatchDress(Match& match, Kind kind);

    void Teams();
    void Substitutes();
    /// The player's own look; a mate who has his number gets another.
    void Hero(Men own);
    /// May shorten the match's list of them. False when none was dressed.
    bool Legends(int team, Men men);
    void Officials();

private:
    /// Long sleeves and warm gloves for the next man.
    std::pair<bool, bool> NextSnowWear();

    Match& match;
    Kind kind;
    std::array<int, 2> kitIds{};
    int menInSnow = 0;
};

}   // namespace PZ
