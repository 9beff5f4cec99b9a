/*
 * Checks how a window's size becomes the game's screen, and that the middle of the one stays the
 * middle of the other within a pixel.
 */
#include "runtime/device/Screen.h"

#include <gtest/gtest.h>

TEST(Screen, IsAPhonesWhateverTheWindow) {
    struct Case {
        int windowWidth, windowHeight, width, height, beside;
    };
    // For 1920 x 1080 the screen is 1080 x 1440, so a window pixel counts 1440 / 1080 = 1.333. The
    // window is then 2560 wide, which leaves (2560 - 1080) / 2 = 740 on either side.
    const Case cases[] = {{547, 972, 1080, 1919, 0},
                          {1242, 2208, 1242, 2208, 0},
                          {1536, 2048, 1536, 2048, 0},
                          {1920, 1080, 1080, 1440, 740},
                          {5120, 1440, 1080, 1440, 1188}};   // no wider than 21:9
    for (auto [windowWidth, windowHeight, width, height, beside] : cases) {
        SCOPED_TRACE(windowWidth);
        const auto screen = rt::Screen::Fitted(windowWidth, windowHeight);
        EXPECT_EQ(screen.width, width);
        EXPECT_EQ(screen.height, height);
        const rt::Vec2 middle = screen.ToGame({float(windowWidth) / 2, float(windowHeight) / 2});
        EXPECT_NEAR(middle.x, width / 2.0, 1);
        EXPECT_NEAR(middle.y, height / 2.0, 1);
        EXPECT_FLOAT_EQ(screen.Beside(), float(beside));
    }
}
