#pragma once

/// Makes every package of the game known.
void RegisterGame();

/// The same, and asks for the first scene. What follows is told by the scenes.
/// The runtime must have its screen size; the next frame begins the game.
void OpenGame();

/// Before `OpenGame`, for this run: main menu, energy, guilds and activities in place of the career map.
void ChooseOtherStyle();
