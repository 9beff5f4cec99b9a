#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

class TestWire;

/// Opens a window as whoever opens it in the game would: by its layout's name or its id, or "Pause". Throws
/// when it does not open by itself.
void ShowWindow(const std::string& window, TestWire& wire, bool isOther = false);
/// What that shows: for some windows one state is not all. Empty: it is.
std::string OtherStateOf(const std::string& window);

/// The same over the map; then the window's size and the language.
rt::Image DrawWindow(const std::vector<std::string>& words);
