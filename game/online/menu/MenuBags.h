#pragma once

/// The two bags of the main menu, as they are opened: one, or all of its kind.
struct MenuBags {
    static void OpenMatchBag();
    static void OpenStarBag();
};
