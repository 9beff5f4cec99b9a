#pragma once

/// Components of players and of the poster look, and their steps of the start.
void RegisterAvatar();
