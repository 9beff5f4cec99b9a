#include "runtime/device/Screen.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace rt {
namespace {
Static<Screen> currentScreen;
Static<std::optional<Vec2>> requestedSize;
Static<int> displayRate;
}   // namespace

Screen Screen::Fitted(int windowWidth, int windowHeight) {
    Screen screen{std::max(windowWidth, 1), std::max(windowHeight, 2)};
    screen.shownWidth = std::min(screen.windowWidth, int(float(screen.windowHeight) * WidestShape));
    screen.left = (screen.windowWidth - screen.shownWidth) / 2;
    screen.width = std::max(screen.shownWidth, LeastWidth);
    screen.height = int(std::lround(double(screen.windowHeight) * screen.width / screen.shownWidth));
    return screen;
}

Vec2 Screen::ToGame(Vec2 windowPixel) const {
    return {(windowPixel.x - float(left)) * float(width) / float(shownWidth),
            windowPixel.y * float(height) / float(windowHeight)};
}

bool Screen::IsInWindow(Vec2 pixel) const {
    const float beside = float(left) * float(width) / float(shownWidth);
    return pixel.x >= -beside && pixel.x <= float(width) + beside && pixel.y >= 0 && pixel.y <= float(height);
}

const Screen& Screen::Current() {
    return *currentScreen;
}

void Screen::SetWindow(int width, int height) {
    const auto zoom = [](const Screen& screen) {
        return screen.width ? float(screen.width) / float(screen.shownWidth) : 1;
    };
    const Screen before = std::exchange(*currentScreen, Fitted(width, height));
    Profile& profile = Profile::Current();
    profile.screenWidth = currentScreen->width;
    profile.screenHeight = currentScreen->height;
    profile.dpi *= zoom(*currentScreen) / zoom(before);   // an inch stays an inch
}

int Screen::DisplayRate() {
    return *displayRate;
}

void Screen::SetDisplayRate(int pictures) {
    *displayRate = pictures;
}

void Screen::RequestSize(int width, int height) {
    *requestedSize = Vec2{float(width), float(height)};
}

std::optional<Vec2> Screen::TakeRequestedSize() {
    return std::exchange(*requestedSize, std::nullopt);
}

}   // namespace rt
