/*
 * Gives the build its digests, sorted file lists, whole-file reads and writes, and a lock on a
 * folder. A missing file or folder is an ordinary answer here, an empty digest, an empty list or
 * false, while a failed write throws.
 */
#include "tools/contentc/frame/Disk.h"

#include <fcntl.h>
#include <openssl/sha.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include "runtime/core/Error.h"
#include "runtime/core/FileLock.h"

namespace fs = std::filesystem;

namespace content {

std::string Digest(std::string_view bytes) {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
    std::string text;
    // Keeps 12 of the 32 bytes as 24 hex digits, high half first: 0xA7 becomes "a7".
    for (int place = 0; place < 12; ++place) {
        text += "0123456789abcdef"[hash[place] >> 4];
        text += "0123456789abcdef"[hash[place] & 15];
    }
    return text;
}

std::string DigestOfFile(const std::string& path) {
    std::string content;
    // An empty file still has a digest of 24 digits, so an empty string can stand for a missing
    // one.
    return ReadFile(path, content) ? Digest(content) : std::string();
}

std::vector<std::string> ListFiles(const std::string& root, const std::string& folder,
                                   std::string_view ending) {
    std::vector<std::string> files;
    const fs::path start = fs::path(root) / folder;
    if (!fs::is_directory(start)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(start)) {
        if (!entry.is_regular_file()) continue;
        std::string path = fs::relative(entry.path(), root).generic_string();
        if (path.ends_with(ending)) files.push_back(std::move(path));
    }
    // The iterator promises no order, and callers digest these lists.
    std::sort(files.begin(), files.end());
    return files;
}

bool ReadFile(const std::string& path, std::string& content) {
    // Opened at its end, so that `tellg` gives the size; a failed `tellg` gives -1, which counts
    // as 0 below.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return false;
    content.resize(static_cast<size_t>(std::max<std::streamoff>(file.tellg(), 0)));
    file.seekg(0);
    file.read(content.data(), static_cast<std::streamsize>(content.size()));
    return bool(file);
}

void WriteFile(const std::string& path, std::string_view content) {
    std::error_code ignored;
    // For a missing file `file_size` returns the largest possible number, which equals no
    // content's size. Comparing sizes first spares reading an old file that must differ.
    if (fs::file_size(path, ignored) == content.size()) {
        std::string old;
        if (ReadFile(path, old) && old == content) return;
    }
    fs::create_directories(fs::path(path).parent_path());
    // Renamed into place: a game that runs meanwhile never reads half a file
    const std::string unfinished = path + ".new";
    std::ofstream file(unfinished, std::ios::binary | std::ios::trunc);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    // Closed before the test, so that an error in flushing the last bytes shows too and the old
    // file stays in place.
    file.close();
    if (!file) throw rt::DataError(path, "cannot be written");
    fs::rename(unfinished, path);
}

FolderLock::FolderLock(const std::string& folder) {
    fs::create_directories(folder);
    descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    while (!rt::LockFile(descriptor)) continue;
}

FolderLock::~FolderLock() {
    close(descriptor);
}

}   // namespace content
