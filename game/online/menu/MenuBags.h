#pragma once

/// The two bags of the main menu, as they are opened: one, or all that wait.
struct MenuBags {
    static void OpenMatchBag();
    static void OpenStarBag();
};
