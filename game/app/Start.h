#pragma once

/// Makes every package of the game known and asks for its first scene. What follows is told by the scenes.
/// The runtime must have its screen size; the next frame begins the game.
void OpenGame();
