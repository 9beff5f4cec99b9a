#pragma once

namespace rt {

/// What has just come isn't seen before it is ready: until then the screen keeps its picture, and the game's
/// clock stands. In its first frame nothing is ready, for code may place things by sizes that only the layout
/// gives them.
class PageTurn {
public:
    /// A window or a screen has come.
    static void Begin();
    /// In each frame in which something of it is still missing, such as a portrait. It waits a quarter of a
    /// second at most; without a beginning nothing does.
    static void Wait();
};

}   // namespace rt
