#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

class TestWire;

/// Opens a window as whoever opens it in the game would: by its layout's name or its id, or "Pause". Throws
/// when it does not open by itself. `isEmpty`: it has nothing of the player's.
void ShowWindow(const std::string& window, TestWire& wire, bool isEmpty = false);
/// By its name.
bool CanBeEmpty(const std::string& window);

/// The same over the map; then the window's size and the language.
rt::Image DrawWindow(const std::vector<std::string>& words);
