#include "runtime/device/Screen.h"

#include <gtest/gtest.h>

TEST(Screen, IsAPhonesWhateverTheWindow) {
    struct Case {
        int windowWidth, windowHeight, width, height;
    };
    const Case cases[] = {{547, 972, 1080, 1919},
                          {1242, 2208, 1242, 2208},
                          {1536, 2048, 1536, 2048},
                          {1920, 1080, 1080, 1440},
                          {5120, 1440, 1080, 1440}};
    for (auto [windowWidth, windowHeight, width, height] : cases) {
        SCOPED_TRACE(windowWidth);
        const auto screen = rt::Screen::Fitted(windowWidth, windowHeight);
        EXPECT_EQ(screen.width, width);
        EXPECT_EQ(screen.height, height);
        const rt::Vec2 middle = screen.ToGame({float(windowWidth) / 2, float(windowHeight) / 2});
        EXPECT_NEAR(middle.x, width / 2.0, 1);
        EXPECT_NEAR(middle.y, height / 2.0, 1);
    }
}
