#pragma once

/// First thing in a program that holds the game. A fresh page of the heap costs 8 microseconds, which the
/// first screens would pay in the middle of a frame. From here on, large blocks that find no free room get
/// pages of their own, which go back to the system with them.
void WarmHeap();
