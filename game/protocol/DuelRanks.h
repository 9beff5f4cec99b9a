#pragma once

/// The ranks of the duels, for game and server.
namespace DuelRanks {

constexpr int Tiers = 6;            // the last one, the elite, only counts stars
constexpr int DivisionsATier = 3;   // in all others
constexpr int StarsADivision = 3;

}   // namespace DuelRanks
