/*
 * Gives the tags as compile-time C strings. The values are what counts, and their spelling can
 * differ from the constant's: BgMusic holds "BGMusic", Vest holds "vest".
 */
#pragma once

/// The tags that objects are found by.
namespace Tags {

inline constexpr const char* Ground = "Ground";
inline constexpr const char* Ball = "Ball";
inline constexpr const char* Match = "Match";
inline constexpr const char* Formation = "Formation";
inline constexpr const char* BgMusic = "BGMusic";
inline constexpr const char* InGame = "InGame";
inline constexpr const char* Hero = "Hero";
inline constexpr const char* FinalShooter = "FinalShooter";
inline constexpr const char* Vest = "vest";

}   // namespace Tags
