#pragma once

namespace content {

class Build;
class Job;

/// The player model with all that it wears, and the balls.
void DeclarePlayers(Build& build);
/// The atlas "LockRoom", from what `DeclarePlayers` has built.
void DeclareCatalogueIcons(Build& build);
void WriteBalls(Job& job);

}   // namespace content
