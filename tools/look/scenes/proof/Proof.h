#pragma once

#include <string>
#include <vector>

/// Draws all that a player can meet in three sizes and three languages, as numbered sheets in `folder`. With
/// an earlier proof among the words only what differs, before and after; other words choose visits by name,
/// sizes, and languages or "all". Prints all faults: false when there are some, or something could not be
/// drawn.
bool DrawProof(std::vector<std::string> words, const std::string& folder);
