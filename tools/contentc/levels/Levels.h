#pragma once

namespace content {

class Build;
class Check;

/// Playable levels and cutscenes: `assets/situations/*.json` in the field names of "level.fbs", and
/// `levels.csv`, the one place where level ids are made. In the same way who sits where in a stadium
/// (`assets/dressing/`) and the hints that teach aiming (`assets/tutorials/`).
void DeclareLevels(Build& build);

/// Every level is whole and has what the game cannot do without.
void CheckLevels(Check& check);

}   // namespace content
