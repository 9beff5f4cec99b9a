#pragma once

#include <chrono>

namespace rt {

/// Locks an open file or folder against other processes. False when one has it, also after this time: for a
/// process that has been killed holds its locks until the system has taken back its memory. What cannot be
/// locked at all counts as free.
[[nodiscard]] bool LockFile(int descriptor, std::chrono::milliseconds longestWait = std::chrono::seconds(2));

}   // namespace rt
