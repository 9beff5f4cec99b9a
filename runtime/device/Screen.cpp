/*
 * Maps the window to the pixels the game counts in. `SetWindow` fits two centred parts into it,
 * the column and the world, and scales the column to the game's width; the conversions and the
 * profile's size and dpi follow from that. Which part is shown depends on the wishes in `wanted`,
 * which change through `Set`.
 */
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

struct Wanted {
    bool isFilmed = false;
    int widened = 0, upright = 0;   // how many want it so
    int turns = 0;
};
Static<Wanted> wanted;

template <class T>
void Set(T& wish, T value) {
    // Must be asked before the wish changes. A second `Widened` leaves the view as it is and adds
    // no turn; an `Upright` on top adds one, and its end another.
    const bool before = Screen::ShowsWorld();
    wish = value;
    wanted->turns += Screen::ShowsWorld() != before;
}
}   // namespace

Screen Screen::Fitted(int windowWidth, int windowHeight) {
    // Raised to at least 1 by 2, since sizes taken from these are divisors later.
    Screen screen{std::max(windowWidth, 1), std::max(windowHeight, 2)};
    const auto middle = [&](float shape) {
        // For a shape of 0.5, a window of 1000 by 800 gives a part 400 wide that starts at 300; a
        // narrower window is filled from side to side.
        const int width = std::min(screen.windowWidth, int(float(screen.windowHeight) * shape));
        return Part{(screen.windowWidth - width) / 2, width};
    };
    screen.column = middle(WidestShape);
    screen.world = middle(WidestWorld);
    screen.width = std::max(screen.column.width, LeastWidth);
    // A column below the least width is enlarged, and the height grows by the same factor to keep
    // the proportions.
    screen.height = int(std::lround(double(screen.windowHeight) * screen.width / screen.column.width));
    return screen;
}

Vec2 Screen::ToGame(Vec2 windowPixel) const {
    return {(windowPixel.x - float(column.left)) * float(width) / float(column.width),
            windowPixel.y * float(height) / float(windowHeight)};
}

Vec2 Screen::ToWindow(Vec2 gamePixel) const {
    return {gamePixel.x * float(column.width) / float(width) + float(column.left),
            gamePixel.y * float(windowHeight) / float(height)};
}

bool Screen::IsInWindow(Vec2 pixel) const {
    // The bar beside the column in game pixels; the column is centred, so one width serves both
    // sides.
    const float beside = float(column.left) * float(width) / float(column.width);
    return pixel.x >= -beside && pixel.x <= float(width) + beside && pixel.y >= 0 && pixel.y <= float(height);
}

float Screen::Beside() const {
    if (column.width == 0 || wanted->upright > 0) return 0;
    return float(column.left - world.left) * float(width) / float(column.width);
}

bool Screen::IsAwayFromEdges(Vec2 pixel) {
    const auto isInside = [](float place, float from, float to) {
        return place > from + TOUCH_EDGE_GAP && place < to - TOUCH_EDGE_GAP;
    };
    const Profile& profile = Profile::Current();
    const float beside = currentScreen->Beside();
    return isInside(pixel.x, -beside, float(profile.screenWidth) + beside) &&
           isInside(pixel.y, 0, float(profile.screenHeight));
}

const Screen& Screen::Current() {
    return *currentScreen;
}

void Screen::SetWindow(int width, int height) {
    const auto zoom = [](const Screen& screen) {
        // Before the first size the zoom counts as 1, which keeps the division below from meeting
        // a zero.
        return screen.width ? float(screen.width) / float(screen.column.width) : 1;
    };
    const Screen before = std::exchange(*currentScreen, Fitted(width, height));
    Profile& profile = Profile::Current();
    profile.screenWidth = currentScreen->width;
    profile.screenHeight = currentScreen->height;
    // The dpi counts game pixels: when the zoom goes from 1 to 2, 160 becomes 320.
    profile.dpi *= zoom(*currentScreen) / zoom(before);   // an inch stays an inch
}

bool Screen::ShowsWorld() {
    return (wanted->isFilmed || wanted->widened > 0) && wanted->upright == 0;
}

Screen::Part Screen::Shown() {
    return ShowsWorld() ? currentScreen->world : currentScreen->column;
}

int Screen::Turns() {
    return wanted->turns;
}

void Screen::SetFilmed(bool isFilmed) {
    Set(wanted->isFilmed, isFilmed);
}

Screen::Widened::Widened() {
    Set(wanted->widened, wanted->widened + 1);
}
Screen::Widened::~Widened() {
    Set(wanted->widened, wanted->widened - 1);
}
Screen::Upright::Upright() {
    Set(wanted->upright, wanted->upright + 1);
}
Screen::Upright::~Upright() {
    Set(wanted->upright, wanted->upright - 1);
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

// Taking empties it, so a request is handed out once; a newer one made before that replaces the
// older.
std::optional<Vec2> Screen::TakeRequestedSize() {
    return std::exchange(*requestedSize, std::nullopt);
}

}   // namespace rt
