#pragma once

/// One man in several postures, from both sides and at three sizes.
void DrawMen();
/// A glad man from near.
void DrawCloseUp();
