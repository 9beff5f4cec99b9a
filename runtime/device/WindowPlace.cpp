/*
 * Writes a window's size, place and state as a line of text, reads it back, and moves it onto the
 * screens there are now. Unusable text gives a place of width 0, for which `FittedTo` takes size
 * and position from `First`.
 */
#include "runtime/device/WindowPlace.h"

#include <algorithm>
#include <cstdio>

#include "runtime/core/Text.h"

namespace rt {

namespace {

constexpr float shapeOfDesktop = 16.0f / 10, shapeOfPhone = 9.0f / 16;
constexpr float shareOfScreen = 0.9f;
constexpr int least = 200,
              most = 32767;   // of a size that somebody can have left, and of what a display takes

// Without the clamps, two negative overlaps, of rectangles apart in both directions, would
// multiply to a positive area.
float Common(const Rect& a, const Rect& b) {
    return std::max(0.0f, std::min(a.Right(), b.Right()) - std::max(a.x, b.x)) *
           std::max(0.0f, std::min(a.Top(), b.Top()) - std::max(a.y, b.y));
}

/// Along one edge of the screen.
void Fit(int& start, int& length, float freeStart, float free) {
    const bool isTooLong = float(length) > free;
    if (isTooLong) length = int(free * shareOfScreen);   // the frame of the window takes some, too
    const float spare = free - float(length);
    // What fits moves only as far as it must; what was shortened is centred: 2000 on a free 1920
    // becomes 1728, 96 from the edge.
    start = int(freeStart + (isTooLong ? spare / 2 : std::clamp(float(start) - freeStart, 0.0f, spare)));
}

}   // namespace

WindowPlace WindowPlace::First(const Rect& free) {
    // A narrow screen limits the height by its width: 1080 by 2400 gives 972 by 1728.
    const float height = shareOfScreen * std::min(free.height, free.width / shapeOfPhone);
    const float width = std::min(height * shapeOfDesktop, shareOfScreen * free.width);
    return {.x = int(free.x + (free.width - width) / 2),
            .y = int(free.y + (free.height - height) / 2),
            .width = int(width),
            .height = int(height)};
}

WindowPlace WindowPlace::FittedTo(std::span<const Rect> free) const {
    const auto share = [&](const Rect& screen) {
        return Common({float(x), float(y), float(width), float(height)}, screen);
    };
    // The first of equals wins, so a window that touches no screen goes to the first. `free` must
    // not be empty.
    const Rect& screen = *std::ranges::max_element(free, {}, share);
    WindowPlace fitted = *this;
    if (width == 0) {
        const WindowPlace first = First(screen);
        fitted.x = first.x, fitted.y = first.y, fitted.width = first.width, fitted.height = first.height;
    }
    Fit(fitted.x, fitted.width, screen.x, screen.width);
    Fit(fitted.y, fitted.height, screen.y, screen.height);
    return fitted;
}

std::string WindowPlace::ToText() const {
    return Format("{0}x{1}+{2}+{3}{4}{5}\n", width, height, x, y, isMaximized ? " maximized" : "",
                  isFull ? " full" : "");
}

WindowPlace WindowPlace::FromText(std::string_view text) {
    const std::string line(text.substr(0, 100));
    WindowPlace place;
    // The digit limits keep numbers within an int; a negative x, written as "+-8", is read back
    // too.
    const bool isWhole =
        std::sscanf(line.c_str(), "%5dx%5d+%6d+%6d", &place.width, &place.height, &place.x, &place.y) == 4;
    if (!isWhole || std::min(place.width, place.height) < least || std::max(place.width, place.height) > most)
        return {};
    place.isMaximized = line.find("maximized") != std::string::npos;
    place.isFull = line.find("full") != std::string::npos;
    return place;
}

}   // namespace rt
