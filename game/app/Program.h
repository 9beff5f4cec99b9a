#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/app/DirectMatch.h"

/// How a program that holds the whole game runs: in a window, or into memory for pictures and tests.
struct ProgramOptions {
    int frames = 0;        // 0: until the player leaves
    std::string picture;   // of the last frame
    int width = 1080, height = 1920;
    bool hasScreen = false;   // the size was given
    std::string language;     // "pt-BR"; empty: the device's
    bool hasWindow = true;
    bool otherStyle = false;
    std::optional<DirectMatch> match;   // opened at once, with a save that lasts for this run only

    static constexpr const char* Help =
        "  --other-style     main menu, energy, guilds and activities in place of the map; the same career\n"
        "  --scene N         opens match N of the career, with a save of its own\n"
        "  --practice        opens the shooting practice, with a save of its own\n"
        "  --tool NAME       the same for a developer's scene: Checks, Levels, Stadium, Explode, Kits, "
        "Banner\n"
        "  --frames N        ends after so many frames\n"
        "  --picture FILE    writes the last frame; draws into memory\n"
        "  --screen WxH      size of the window or picture\n"
        "  --language TAG    instead of the device's\n"
        "  --no-window       as with a picture, but without one\n";

    /// Takes what it knows off the command line; `other` gets the remaining words and says whether it knows
    /// them. Throws `rt::Error` when the arguments make no sense.
    static ProgramOptions Read(int count, char** words,
                               const std::function<bool(const std::string& word)>& other = {});
};

/// Opens the game and runs it to its end. `isThere`: frames count from the first one in which it is true;
/// none: from the start. Throws `rt::Error` when the game cannot go on.
void RunProgram(ProgramOptions options, const std::function<bool()>& isThere = {});
