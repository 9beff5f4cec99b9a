#pragma once

/// Makes the minigame's windows known, and opens it to the map.
void RegisterMinigame();
