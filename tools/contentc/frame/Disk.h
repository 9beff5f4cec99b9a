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

/// Only one build at a time works on a folder; the others wait here.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);   // made if it is missing
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int descriptor;
};

}   // namespace content
