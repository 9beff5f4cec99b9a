#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/assets/TemporaryFolder.h"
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
        int firstWidth = 0, firstHeight = 0;   // while a page opens; 0: the same
        std::string language = "en-US";
        std::string content = "";          // another folder than the shipped one
        bool otherStyle = false;           // home is the main menu
        std::function<void()> atLoading;   // while the game's first page is on its way

        /// What follows the first word: the window's size, or two, the language, or both.
        static Device Of(const std::vector<std::string>& words);
        /// Once the page is open.
        void TakeLastSize(MapVisit& visit) const;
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
    /// Frame by frame; throws when it does not come within a minute.
    static void Await(const std::function<bool()>& isThere, const char* what);

private:
    rt::TemporaryFolder folder;
};

/// "road", "entries", "end", "season" or "bag", then the window's size and the language. Makes its own
/// window.
rt::Image DrawMap(const std::vector<std::string>& words);
