#pragma once

/// First thing in a program that holds the game. A fresh page of the heap costs 8 microseconds, which the
/// first screens would pay in the middle of a frame. So would each portrait and each render target later on:
/// they use old pages again. Only the largest blocks have pages of their own, which go back to the system
/// with them.
void WarmHeap();
