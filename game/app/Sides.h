#pragma once

/// Before the game opens. The crowd beside it, in the ink of the player's club. Few windows are so wide, and
/// the start does not wait for it.
void ShowSidesOnceWide();
