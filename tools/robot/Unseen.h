#pragma once

#include <string>

namespace robot {

/// Prints the window ids that are not in this file, which runs with `--seen` have filled. False when one of
/// them has no reason in `no_way_in.txt`, or when a window that has one was seen.
bool ListUnseenWindows(const std::string& seenFile);

}   // namespace robot
