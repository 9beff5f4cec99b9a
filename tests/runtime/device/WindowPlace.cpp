/*
 * Checks that a window's remembered place, read from text and fitted to the present screens, comes
 * back as the expected text; unreadable or impossible text counts as a first start.
 */
#include "runtime/device/WindowPlace.h"

#include <gtest/gtest.h>

#include <vector>

TEST(WindowPlace, FitsTheScreensOfToday) {
    const rt::Rect laptop{0, 30, 1366, 738}, desktop{0, 0, 1920, 1040}, upright{1920, 0, 1080, 1920};
    const struct {
        const char* what;
        std::string left;
        std::vector<rt::Rect> screens;
        // A first start takes nine tenths of the height, 0.9 * 1040 = 936, and 1.6 times that as
        // width, 1497, in the middle: (1040 - 936) / 2 = 52. The upright screen limits the width
        // instead, 0.9 * 1080 = 972. A place outside is pushed back: 1920 - 900 = 1020.
        std::string opens;
    } cases[] = {
        {"a first start", "", {desktop}, "1497x936+211+52"},
        {"on a small screen", "", {laptop}, "1062x664+151+66"},
        {"on one that stands", "", {upright}, "972x1728+1974+96"},
        {"as it was left", "700x900+40+10 maximized full", {desktop}, "700x900+40+10 maximized full"},
        {"on the second screen", "900x1200+2000+300", {desktop, upright}, "900x1200+2000+300"},
        {"which has gone", "900x1000+2000+300", {desktop}, "900x1000+1020+40"},
        {"the screen has shrunk", "1800x1000+60+20 maximized", {laptop}, "1229x664+68+67 maximized"},
        {"nonsense", "full of holes", {desktop}, "1497x936+211+52"},
        {"a size that nobody can leave", "0x900+5+5", {desktop}, "1497x936+211+52"},
        {"numbers beyond all bounds", "99999999999x-7+2147483648+1e9", {desktop}, "1497x936+211+52"},
        {"a place beyond them", "800x600+999999+-99999", {desktop}, "800x600+1120+0"},
    };
    for (const auto& [what, left, screens, opens] : cases)
        EXPECT_EQ(rt::WindowPlace::FromText(left).FittedTo(screens).ToText(), opens + "\n") << what;
}
