#include <gtest/gtest.h>

#include "tests/runtime/ui/UiWorld.h"

TEST(UiPointer, ButtonTakesTheClick) {
    UiWorld world;
    int clicks = 0;
    auto& button = world.Box("Go", {100, 100, 200, 100}).Add<rt::Button>();
    button.Clicked.Add(rt::Delegate<>(nullptr, [&] { ++clicks; }));

    world.Tap({150, 150});
    world.Tap({350, 150});
    EXPECT_EQ(clicks, 1);
}
