#pragma once

#include <string>
#include <vector>

/// A career match that opens right after the start, past every menu: for developers, tools and tests. It
/// moves the career there, so give the game a save of its own.
struct DirectMatch {
    int scene = 1;
    std::vector<int> levels;   // in place of the scene's own
    bool isPractice = false;   // the shooting practice instead; the career stays where it is
    std::string tool;          // or that scene below "Scenes/Tools/"

    /// Before the game has started.
    void Ask() const;
    /// By the start, in place of its first scene. False when none was asked for. Throws `rt::Error` for a
    /// match or a tool that does not exist.
    static bool Open();
};
