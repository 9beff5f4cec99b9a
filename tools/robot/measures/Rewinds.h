#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "runtime/draw/View.h"

namespace robot {

class Figures;
class Notes;

/// Notes what a player has before a kick, and what of it a rewind doesn't give him back, or brings too much;
/// and how calmly the view goes there.
class Rewinds {
public:
    explicit Rewinds(Notes& notes) : notes(notes) {}

    /// After each frame.
    void Watch();
    /// He has seen all that the decision shows, and kicks.
    void NoteKick();

    static void Tell(const std::string& file, Figures& figures);

private:
    using Decision = std::pair<int, int>;   // level of the match, and its number there
    using Things = std::multiset<std::string>;
    void WatchView(bool rewinds);

    Notes& notes;
    int match = 0;   // its object
    bool hasRewound = false;
    std::map<Decision, Things> before;
    std::optional<rt::View> lastView;   // of the picture before
    float farthest = 0;                 // that it has gone to the next one, in this rewind
};

}   // namespace robot
