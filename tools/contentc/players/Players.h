#pragma once

namespace content {

class Build;
class Job;

/// The player model with all that it wears, and the balls.
void DeclarePlayers(Build& build);
void WriteBalls(Job& job);

}   // namespace content
