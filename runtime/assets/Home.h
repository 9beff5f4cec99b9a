#pragma once

#include <string>

namespace rt {

/// The player's home folder. A program that no session has started may have to ask the list of accounts.
/// Empty when he has none: then his folders lie in /tmp.
std::string HomeFolder();

/// Where a file of his lies, as he reads it: "~/Videos/Goalrush".
std::string FolderShown(const std::string& file);

}   // namespace rt
