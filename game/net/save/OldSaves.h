#pragma once

#include <span>
#include <string_view>

namespace Srv {
class AllSettings;
}

/// Records that an earlier version has written. Whoever reads a save or a copy of one reads it here.
namespace OldSaves {

/// A key of `EasySave` or a flag that has another name by now. Its numbered ones, such as that of each
/// season, follow it.
struct RenamedKey {
    std::string_view old, now;
};

/// As `Record::Parse`, with the keys of today.
[[nodiscard]] bool Read(std::string_view payload, Srv::AllSettings& save);
/// For a record that came as something else than bytes.
void RenameKeys(Srv::AllSettings& save);
void RenameKeys(Srv::AllSettings& save, std::span<const RenamedKey> renamed);

}   // namespace OldSaves
