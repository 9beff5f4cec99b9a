/*
 * Works out where the game's folders lie and reads, writes, lists and deletes files, mostly
 * through plain system calls that leave their reason in `errno`. The XDG folders are found and
 * made on disk at their first request, then remembered in the shared `folders`; a root or data
 * folder set later reaches only those who ask afterwards. Writing fills a temporary file beside
 * the target, flushes it, renames it over the target and flushes the folder, in that order.
 * `Write` adds only the log line to what `TryWrite` does.
 */
#include "runtime/assets/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "runtime/assets/Home.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace fs = std::filesystem;

namespace rt {

namespace {

constexpr const char* gameName = "goalrush";

struct FolderNames {
    std::string data, persistent, config, state, cache, videos, save;
};
Static<FolderNames> folders;

/// As the desktop's rules say: the variable counts only when it holds an absolute path.
std::string UserFolder(const char* variable, const char* belowHome) {
    // With XDG_CONFIG_HOME=/cfg this gives "/cfg/goalrush". A relative value such as "cfg" is
    // ignored, because it would move with the working directory, and the result is then
    // "<home>/.config/goalrush".
    const char* set = std::getenv(variable);
    if (set && *set == '/') return std::string(set) + "/" + gameName;
    const std::string home = HomeFolder();
    return (home.empty() ? "/tmp" : home) + "/" + belowHome + "/" + gameName;
}

/// "$HOME/Videos" or "/media/films" from the desktop's list of the player's folders; a folder that he does
/// not want is his home there.
std::string VideosOfDesktop() {
    const std::string home = HomeFolder();
    const char* config = std::getenv("XDG_CONFIG_HOME");
    if (home.empty()) return "";
    std::ifstream list((config && *config == '/' ? config : home + "/.config") + "/user-dirs.dirs");
    constexpr std::string_view name = "XDG_VIDEOS_DIR=\"", below = "$HOME/";
    std::string folder;
    // There is no break after a match, so the last entry wins when the list names the folder
    // twice.
    for (std::string line; std::getline(list, line);) {
        if (!line.starts_with(name)) continue;
        // The prefix ends with the opening quote, at index 15 of its 16 characters. Without a
        // closing quote `rfind` finds that one, and 15 - 16 wraps to the largest size, so the rest
        // of the line is taken.
        folder = line.substr(name.size(), line.rfind('"') - name.size());
        if (folder.starts_with(below)) folder = home + "/" + folder.substr(below.size());
    }
    std::error_code missing;
    // The entry "$HOME/" becomes the home folder with a slash at its end. Comparing the texts
    // would miss that, so `equivalent` asks the file system whether both are the same folder.
    const bool isWanted = folder.starts_with('/') && fs::is_directory(folder, missing) &&
                          !fs::equivalent(folder, home, missing);
    return isWanted ? folder : "";
}

/// Beside the program.
std::string FindData() {
    // The variable wins over the place beside the program and is taken as it stands, without a
    // look at the disk.
    if (const char* set = std::getenv("GOALRUSH_DATA"); set && *set) return set;
    std::error_code ignored;
    return fs::read_symlink("/proc/self/exe", ignored).parent_path() / "content";
}

// Fills `folder` at the first call and returns it unchanged later. The path is remembered even
// when the folder cannot be made, so that failure is logged once and later writes report their
// own.
const std::string& Made(std::string& folder, const char* variable, const char* belowHome) {
    if (!folder.empty()) return folder;
    folder = UserFolder(variable, belowHome);
    std::error_code failed;
    fs::create_directories(folder, failed);
    if (failed) Log::Error("cannot make the folder {0}: {1}", folder, failed.message());
    return folder;
}

// Call it directly after the failed system call, before anything else can change `errno`. It
// returns false so that a caller can end a chain of conditions with it.
bool Report(const char* what, const std::string& path) {
    Log::Error("cannot {0} {1}: {2}", what, path, std::strerror(errno));
    return false;
}

/// Closes at the end of a scope.
struct Descriptor {
    int number;
    ~Descriptor() {
        if (number >= 0) close(number);
    }
};

// `write` may take only a part, for example 4096 of 10000 bytes; the loop then goes on with the
// remaining 5904. Empty content succeeds without a call.
bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        // A signal came before anything was written, so the same bytes are offered again.
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        content.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

// A rename changes the folder, not the file, so it needs a flush of its own to outlast a power
// cut.
bool FlushFolder(const std::string& folder) {
    const Descriptor opened{open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    // Some file systems know no flush of a folder; nothing more can be done there.
    return opened.number >= 0 && (fsync(opened.number) == 0 || errno == EINVAL);
}

}   // namespace

std::string HomeFolder() {
    if (const char* set = std::getenv("HOME"); set && *set) return set;
    std::error_code missing;
    const passwd* account = getpwuid(getuid());
    // An account may name a home that does not exist, as those of services often do; that counts
    // as none.
    return account && fs::is_directory(account->pw_dir, missing) ? account->pw_dir : "";
}

std::string FolderShown(const std::string& file) {
    const std::string folder = fs::path(file).parent_path();
    const std::string home = HomeFolder();
    // The slash keeps a neighbour apart: with the home /home/me, "/home/me/Videos/a.mp4" gives
    // "~/Videos", but a folder below /home/meg stays whole. So does the home folder itself.
    return !home.empty() && folder.starts_with(home + "/") ? "~" + folder.substr(home.size()) : folder;
}

const std::string& Folders::Data() {
    if (folders->data.empty()) folders->data = FindData();
    return folders->data;
}
const std::string& Folders::Persistent() {
    return Made(folders->persistent, "XDG_DATA_HOME", ".local/share");
}
const std::string& Folders::Config() {
    return Made(folders->config, "XDG_CONFIG_HOME", ".config");
}
const std::string& Folders::State() {
    return Made(folders->state, "XDG_STATE_HOME", ".local/state");
}
const std::string& Folders::Cache() {
    return Made(folders->cache, "XDG_CACHE_HOME", ".cache");
}
std::string Folders::Videos() {
    // Only `UseRoot` fills the stored path. Otherwise the desktop's list is read again at each
    // call, so a change there is seen while the game runs.
    return folders->videos.empty() ? VideosOfDesktop() : folders->videos;
}
const std::string& Folders::Save() {
    return folders->save;
}

// The first folder supplied wins and later calls do nothing. It is kept even when it cannot be
// made.
void Folders::SupplySave(const std::string& folder) {
    if (!folders->save.empty()) return;
    std::error_code failed;
    fs::create_directories(folder, failed);
    if (failed) Log::Error("cannot make the folder {0}: {1}", folder, failed.message());
    folders->save = folder;
}

void Folders::SetData(const std::string& folder) {
    folders->data = folder;
}

// Filled paths make `Made` return at once, so the folders have to be created here. Unlike there, a
// failure throws `filesystem_error`. The data and save folders stay as they are.
void Folders::UseRoot(const std::string& folder) {
    folders->persistent = folder + "/data";
    folders->config = folder + "/config";
    folders->state = folder + "/state";
    folders->cache = folder + "/cache";
    folders->videos = folder + "/videos";
    for (const std::string& made :
         {folders->persistent, folders->config, folders->state, folders->cache, folders->videos})
        fs::create_directories(made);
}

std::optional<std::string> Files::Read(const std::string& path) {
    const Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    struct stat info {};
    if (file.number < 0 || fstat(file.number, &info) != 0) {
        // A missing file is an ordinary answer for the caller, so it gives none without a log
        // line.
        if (errno != ENOENT) Report("read", path);
        return std::nullopt;
    }
    std::string content(static_cast<size_t>(info.st_size), '\0');
    size_t length = 0;
    // One `read` may bring less than was asked for. The size was taken at the start, so what is
    // appended meanwhile is left out.
    while (length < content.size()) {
        const ssize_t got = read(file.number, content.data() + length, content.size() - length);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) {
            Report("read", path);
            return std::nullopt;
        }
        if (got == 0) break;   // became shorter meanwhile
        length += static_cast<size_t>(got);
    }
    content.resize(length);
    return content;
}

bool Files::Exists(const std::string& path) {
    return access(path.c_str(), F_OK) == 0;
}

std::string Files::Unfinished(const std::string& path) {
    return path + ".tmp";
}

std::string Files::TryWrite(const std::string& path, std::string_view content, int mode) {
    const std::string folder = fs::path(path).parent_path().string();
    std::error_code ignored;
    // A failure here needs no handling: opening the temporary file then fails too and gives the
    // reason.
    if (!folder.empty()) fs::create_directories(folder, ignored);

    const std::string unfinished = Unfinished(path);
    const auto fail = [&] {
        // The reason is copied first, because `unlink` may overwrite `errno`.
        const std::string reason = std::strerror(errno);
        unlink(unfinished.c_str());   // a full disk gets its space back
        return reason;
    };
    {
        // The rights given to `open` count only for a new file and are cut by the umask, so
        // `fchmod` sets them exactly, before any content is in the file. The inner scope closes
        // the file before the rename.
        const Descriptor file{
            open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, static_cast<mode_t>(mode))};
        // One left by a kill may have wider rights
        const bool isWritten = file.number >= 0 && fchmod(file.number, static_cast<mode_t>(mode)) == 0 &&
                               WriteAll(file.number, content) && fsync(file.number) == 0;
        if (!isWritten) return fail();
    }
    // The content was flushed before this step. In the other order a power cut could leave the
    // final name on a file whose content never reached the disk.
    if (rename(unfinished.c_str(), path.c_str()) != 0) return fail();
    return FlushFolder(folder.empty() ? "." : folder) ? "" : std::strerror(errno);
}

bool Files::Write(const std::string& path, std::string_view content, int mode) {
    const std::string reason = TryWrite(path, content, mode);
    if (!reason.empty()) Log::Error("cannot write {0}: {1}", path, reason);
    return reason.empty();
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> files;
    std::error_code failed;
    // The forms with an error code are used because the plain constructor and `++` would throw. A
    // missing folder gives an empty list.
    for (fs::recursive_directory_iterator entry(folder, failed), end; !failed && entry != end;
         entry.increment(failed))
        if (entry->is_regular_file(failed)) files.push_back(entry->path().string());
    std::sort(files.begin(), files.end());
    return files;
}

bool Files::Delete(const std::string& path) {
    // A file that is already gone counts as deleted.
    return unlink(path.c_str()) == 0 || errno == ENOENT || Report("delete", path);
}

bool Files::DeleteTree(const std::string& folder) {
    std::error_code failed;
    fs::remove_all(folder, failed);
    if (failed) Log::Error("cannot delete {0}: {1}", folder, failed.message());
    return !failed;
}

bool Files::IsSafePart(std::string_view part) {
    const bool hasBadLetter = std::any_of(part.begin(), part.end(), [](char letter) {
        // Without the cast, bytes of UTF-8 letters such as "é" are negative where `char` is
        // signed, and would pass for control characters.
        return letter == '/' || letter == '\\' || letter == ':' || static_cast<unsigned char>(letter) < ' ';
    });
    return !hasBadLetter && part.find("..") == std::string_view::npos;
}

}   // namespace rt
