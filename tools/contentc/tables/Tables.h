#pragma once

#include <vector>

#include "tools/contentc/tables/CsvText.h"
#include "tools/contentc/tables/LevelPool.h"
#include "tools/contentc/tables/Texts.h"
#include "tools/contentc/tables/World.h"

namespace content {

class Build;

/// Design tables: the invented world from `assets/world`, and the hand-written ones from `assets/tables`.
void DeclareTables(Build& build);

using CsvTexts = std::vector<CsvText>;

// Each turns its part of the sources into tables.

CsvTexts WriteTeams(const World& world, Texts& texts);
CsvTexts WriteKits(const World& world);
/// Scenes, levels and seasons of the career, the champion road, daily challenges, minigames and duels.
CsvTexts WriteCareer(Job& job, const World& world, LevelPool& levels, Texts& texts);
CsvTexts WriteCommentary(Job& job, Texts& texts);
CsvTexts WriteSquads(Job& job);

/// The atlas "AdLogo": one crest a club.
void DrawCrests(Job& job);

}   // namespace content
