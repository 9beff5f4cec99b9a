#pragma once

#include <fstream>
#include <map>
#include <string>
#include <string_view>

namespace robot {

/// Notes each line that the game says beside the moment in which it says it, for one who reads whether it is
/// true; of the commentary also all that might have been drawn in its place ("or"). Names are put back into
/// braces, so that `sort` brings the moments of one line together.
class Lines {
public:
    explicit Lines(const std::string& file) : notes(file, std::ios::app) {}

    /// After each frame.
    void Watch();
    /// A line of the game's log, which tells what is in the draw.
    void Read(std::string_view log);

private:
    void NoteScorer();
    void Note(const std::string& line, const char* kind);

    std::ofstream notes;
    int frame = 0;
    std::map<int, std::string> scorers;   // of this match
    std::map<std::string, int> seen;      // the frame in which each was last on the screen
};

}   // namespace robot
