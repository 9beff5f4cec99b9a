#pragma once

#include <string>
#include <vector>

namespace robot {

/// One that the game can name.
struct KnownWindow {
    std::string name, id;
    std::string noWayIn;   // why no player meets it; empty: he does
    /// He meets it in time, though perhaps no walk of the robot does.
    bool CanBeMet() const {
        return noWayIn.empty() || noWayIn.starts_with("Seldom") || noWayIn.starts_with("Only when");
    }
};
std::vector<KnownWindow> KnownWindows();

/// Prints the window ids that are not in this file, which runs with `--seen` have filled. False when one of
/// them has no reason in `no_way_in.txt`, or when a window that has one was seen.
bool ListUnseenWindows(const std::string& seenFile);

}   // namespace robot
