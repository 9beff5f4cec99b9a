#pragma once

/// Makes the parts that all screens share known to templates and to the start of the game.
void RegisterGameUi();
