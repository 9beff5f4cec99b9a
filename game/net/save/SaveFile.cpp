/*
 * Stores a save as a digest followed by its payload, and finds the best file to start from. Image
 * and Payload are the two directions of that format, and the write functions take a finished
 * image. Find goes through the candidates in order of preference and tells a missing file, a
 * damaged one and one that will not open apart, because the caller must treat them differently.
 * The folder lock keeps a second game out.
 */
#include "game/net/save/SaveFile.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <memory>

#include "runtime/assets/Files.h"
#include "runtime/core/FileLock.h"
#include "runtime/core/Log.h"

namespace SaveFile {

using rt::Files;

namespace {

constexpr std::string_view salt = "goalrush-save";   // every build must know the saves of the others
// The length of an MD5 digest, and so the offset at which the payload begins.
constexpr size_t hashBytes = 16;

struct Descriptor {
    int number;
    ~Descriptor() {
        if (number >= 0) close(number);
    }
};

// Refused means that the file may be sound but could not be opened or examined; errno then holds
// the reason. Damaged means that it opened but did not give all its bytes.
enum class Reading { Missing, Refused, Damaged, Good };

Reading ReadAll(const std::string& path, std::string& content) {
    const Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    // With ENOTDIR a part of the path is no folder, so the file cannot exist either.
    if (file.number < 0) return errno == ENOENT || errno == ENOTDIR ? Reading::Missing : Reading::Refused;
    struct stat info {};
    if (fstat(file.number, &info) != 0) return Reading::Refused;
    if (!S_ISREG(info.st_mode)) {
        // No call has failed here, so the reason that Find turns into text has to be set by hand.
        errno = EISDIR;
        return Reading::Refused;
    }
    content.resize(static_cast<size_t>(info.st_size));
    size_t length = 0;
    while (length < content.size()) {
        const ssize_t got = read(file.number, content.data() + length, content.size() - length);
        if (got < 0 && errno == EINTR) continue;
        // Zero means that the file ended before the size it had reported.
        if (got <= 0) return Reading::Damaged;
        length += static_cast<size_t>(got);
    }
    return Reading::Good;
}

bool IsEmptyFile(const std::string& path) {
    struct stat info {};
    // A missing file is not an empty one: stat fails and the answer is false.
    return stat(path.c_str(), &info) == 0 && info.st_size == 0;
}

}   // namespace

Lock::Lock(const Paths& paths) {
    std::error_code ignored;
    std::filesystem::create_directories(paths.folder, ignored);
    descriptor = open(paths.folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // A folder that cannot be opened does not count as taken, since that says nothing about
    // another game.
    isTaken = descriptor >= 0 && !rt::LockFile(descriptor);
}

Lock::~Lock() {
    if (descriptor >= 0) close(descriptor);
}

std::string HashBuffer(std::string_view payload) {
    std::string digest(hashBytes, '\0');
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> md5(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit_ex(md5.get(), EVP_md5(), nullptr);
    EVP_DigestUpdate(md5.get(), payload.data(), payload.size());
    EVP_DigestUpdate(md5.get(), salt.data(), salt.size());
    EVP_DigestFinal_ex(md5.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
    return digest;
}

std::string Image(std::string_view payload) {
    // A payload of 100 bytes becomes an image of 116.
    return HashBuffer(payload).append(payload);
}

std::string TryWriteFile(const std::string& path, std::string_view image) {
    const std::string reason = Files::TryWrite(path, image, 0600);
    if (reason.empty()) return {};
    rt::Log::Error("SafeWriteFile failed: {0}, error: {1}", path, reason);
    return path + ": " + reason;
}

bool SafeWriteFile(const std::string& path, std::string_view image) {
    return TryWriteFile(path, image).empty();
}

std::optional<std::string_view> Payload(std::string_view image) {
    if (image.size() < hashBytes) return std::nullopt;
    const std::string_view payload = image.substr(hashBytes);
    if (HashBuffer(payload) != image.substr(0, hashBytes)) return std::nullopt;
    // Only a view into the image, which must outlive it.
    return payload;
}

bool LoadHashedFile(const std::string& path, std::string& image, std::string_view& payload) {
    if (ReadAll(path, image) != Reading::Good) return false;
    const auto verified = Payload(image);
    // Points into the caller's image, so that string must stay unchanged while the payload is in
    // use.
    if (verified) payload = *verified;
    return verified.has_value();
}

Search Find(const Paths& paths, const std::function<bool(std::string_view payload)>& accept) {
    Search search;
    // Two empty files are what ClearLocalBackup leaves. Searching on would bring the erased career
    // back from one of the other files.
    if (IsEmptyFile(paths.Main()) && IsEmptyFile(paths.Backup())) return search;
    for (const std::string& path :
         {paths.Main(), paths.Backup(), Files::Unfinished(paths.Main()), Files::Unfinished(paths.Backup()),
          paths.ReplacedCareer(), paths.DeveloperCopy()}) {
        std::string image;
        const Reading read = ReadAll(path, image);
        if (read == Reading::Missing) continue;
        if (read == Reading::Refused) {
            // Taken before the log call, which could change errno.
            const std::string reason = std::strerror(errno);
            rt::Log::Error("cannot open the save {0}: {1}", path, reason);
            // Ends the search instead of trying the next file: this one may hold the newest
            // career, and an older one must not take its place.
            return {Found::CannotOpen, path, {}, search.hadBackup, reason};
        }
        if (path == paths.Backup()) search.hadBackup = true;
        const auto payload = Payload(image);
        // The digest is checked before accept runs, so only whole payloads reach the decoder.
        if (read == Reading::Good && payload && accept(*payload))
            return {Found::Save, path, std::move(image), search.hadBackup};
        if (path.ends_with(".tmp")) continue;   // a part of a write that never counted
        rt::Log::Warning("the save {0} is damaged", path);
        search.found = Found::Damaged;
    }
    return search;
}

void MakeEqual(const Paths& paths, std::string_view image) {
    for (const std::string& path : {paths.Main(), paths.Backup()}) {
        std::string content;
        const bool isEqual = ReadAll(path, content) == Reading::Good && content == image;
        // Files that already match are not written again. If Main refuses, Backup is left as it
        // is.
        if (!isEqual && !SafeWriteFile(path, image)) return;   // the next save tries again
    }
}

std::string KeepDamaged(const Paths& paths) {
    std::string kept;
    // Main comes last, so its new name is the one returned when both were moved.
    for (const std::string& path : {paths.Backup(), paths.Main()}) {
        std::string aside = path + ".bad";
        // The first is kept as ".bad", the next as ".2.bad" and then ".3.bad", so no earlier one
        // is overwritten.
        for (int number = 2; Files::Exists(aside); ++number) aside = rt::Format("{0}.{1}.bad", path, number);
        if (std::rename(path.c_str(), aside.c_str()) == 0) kept = aside;
    }
    return kept;
}

void ClearLocalBackup(const Paths& paths) {
    // Emptied rather than deleted, since Find takes missing files as a reason to look further.
    for (const std::string& path : {paths.Main(), paths.Backup()})
        (void)SafeWriteFile(path, "");   // leaves no unfinished file either
}

}   // namespace SaveFile
