/*
 * Spells each scene's path in one place, as a compile-time constant without a file extension.
 */
#pragma once

/// Scenes by path. `rt::Scenes` loads them.
struct ScenePath {
    static constexpr const char* Boot = "Scenes/UI/Boot";
    static constexpr const char* Start = "Scenes/UI/Start";
    static constexpr const char* WatchLevel = "Scenes/UI/WatchLevel";
    static constexpr const char* MainMenuSimple = "Scenes/UI/MainMenuSimple";
};
