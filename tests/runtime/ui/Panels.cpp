/*
 * Draws a panel over an ordinary button and checks that a tap acts once and stays off the game
 * below, and that the panel moves by its title.
 */
#include "runtime/ui/Panels.h"

#include <gtest/gtest.h>

#include "tests/runtime/ui/UiWorld.h"

TEST(UiPanels, ButtonActsOnceAndHidesTheGame) {
    UiWorld game;
    int below = 0, wins = 0;
    game.Make<rt::Button>("below", {0, 0, 1242, 2208}).Clicked.Add(rt::Delegate<>(nullptr, [&] { ++below; }));
    rt::Rect place{100, 100, 400, 300};
    rt::Panels::Drawing().Add(rt::Delegate<>(nullptr, [&] {
        for (int call = 0; call < 2; ++call)   // some callers draw more than once a frame
            rt::Panels::Window("Cheats", place, [&] {
                if (rt::Panels::Button("Win")) ++wins;
            });
    }));
    game.Step();
    game.Tap({300, 2208 - 200});
    EXPECT_EQ(wins, 1);
    EXPECT_EQ(below, 0);

    // Panels count y from the top, input from the bottom: 130 to 330 is 200 down, 300 to 400 is
    // 100 to the right.
    game.Drag({300, 2208 - 130}, {400, 2208 - 330});   // by its title
    EXPECT_EQ(place, (rt::Rect{200, 300, 400, 300}));
    game.Tap({150, 2208 - 150});
    EXPECT_EQ(below, 1);
}
