#pragma once

#include <string>
#include <vector>

namespace robot {

/// Which cutscenes the matches have shown.
class SeenCutscenes {
public:
    /// After each frame.
    void Watch();
    /// Lines that tell how often each opening, celebration and ending came, how soon a celebration came
    /// again, and how often he has cheered before the guests' fans at home.
    std::vector<std::string> Told() const;

private:
    struct Seen {
        std::string folder, name;
        int frames = 0, beforeGuests = 0;
    };
    std::vector<std::string> NamesIn(const std::string& folder) const;

    std::string playing;
    std::vector<Seen> seen;   // by time
};

}   // namespace robot
