#pragma once

/// One man in several postures, from both sides and at three sizes.
void DrawMen();
/// A glad man from near.
void DrawCloseUp();
/// The pitch with goal and ball; the aiming moment; open play with both teams.
void DrawPitchScene();
void DrawAim();
void DrawPlay();
