#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

namespace PZ {
class UI_LevelTour;
}

/// The whole game on a save that is thrown away, with a player who comes home to the career map: for pictures
/// and benchmarks.
class MapVisit {
public:
    struct Device {
        int width = 547, height = 972;
        std::string language = "en-US";
        std::string content = "";   // another folder than the shipped one
        bool otherStyle = false;    // home is the main menu

        /// What follows the first word: the window's size, the language, or both.
        static Device Of(const std::vector<std::string>& words);
    };
    explicit MapVisit(const Device& device);
    ~MapVisit();

    /// As a player who has won all before it, signed the first offers and seen what the way back shows.
    void PlayUpTo(int match);
    /// Ends with the first frame of the map.
    PZ::UI_LevelTour& ComeBack();
    /// How far the strip is scrolled, in its units.
    void ScrollTo(float height);
    float ScrolledTo() const;
    /// At least one frame.
    void Wait(float seconds);

private:
    std::string folder;
};

/// A window over the map, by its layout's name or its id, or "Pause"; then the window's size and the
/// language.
rt::Image DrawWindow(const std::vector<std::string>& words);
/// "road", "entries", "season" or "bag", then the window's size and the language. Makes its own window.
rt::Image DrawMap(const std::vector<std::string>& words);
