#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

/// Short name of a content; equal contents have equal digests.
std::string Digest(std::string_view bytes);

/// Empty digest when there is no such file.
std::string DigestOfFile(const std::string& path);

/// All files below whose path ends like this, sorted, as paths from `root`.
std::vector<std::string> ListFiles(const std::string& root, const std::string& folder,
                                   std::string_view ending);

/// False when there is no such file.
bool ReadFile(const std::string& path, std::string& content);
/// Leaves a file with this content alone.
void WriteFile(const std::string& path, std::string_view content);

}   // namespace content
