#pragma once

#include <optional>

/// Remembers that a downloaded save has moved the career forward, until the chests on the way are paid.
class ProgressJumpMarker {
public:
    /// The scene jumped to.
    static std::optional<int> TryGet();
    static void Set(int targetProgress);   // from 1; anything else is ignored
    static void Clear();

private:
    static constexpr const char* Key = "progress_jump_to";
};
