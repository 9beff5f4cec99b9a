#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace PZ {

/// What an event keeps in `EasySave` for one round. Rounds follow the device's clock, which may be wrong; so
/// a round that ends is put aside under a name, and can be taken back when the clock returns to it.
struct EventKeys {
    const char* asideKey;   // the text that holds the last two dozen rounds
    std::vector<const char*> numbers;
    std::vector<const char*> texts;   // their values hold neither ';' nor a line's end

    bool AreBlank() const;
    void Clear() const;

    /// A copy; it replaces an earlier one of that name.
    void PutAside(std::string_view round) const;
    /// Overwrites the keys and drops the copy. Nothing happens without one.
    void TakeBack(std::string_view round) const;
    std::vector<std::string> RoundsAside() const;   // the newest first
};

}   // namespace PZ
