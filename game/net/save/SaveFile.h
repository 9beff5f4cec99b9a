#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Save files: a digest of 16 bytes, then the record. The digest finds damage; it keeps nobody from cheating.
/// Plain functions, any thread.
namespace SaveFile {

/// Where a player's files lie.
struct Paths {
    std::string folder;            // without a slash at the end
    std::string developerFolder;   // gets one more copy in developer mode

    std::string Main() const { return folder + "/player2.dat"; }
    std::string Backup() const {
        return folder + "/player.dat";
    }   // same bytes, written behind the main file
    std::string CloudCopy() const { return folder + "/player1.dat"; }   // downloaded, until it is adopted
    std::string AutomaticCopy() const {
        return folder + "/player3.dat";
    }   // the same, uploaded without asking
    std::string ReplacedCareer() const { return folder + "/player4.dat"; }   // by the cloud copy
    std::string DeveloperCopy() const { return developerFolder + "/player2.dat"; }
};

/// Keeps other copies of the game out of a player's folder, until it or its process ends.
class Lock {
public:
    explicit Lock(const Paths& paths);
    ~Lock();
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

    /// Another one has it. A folder that cannot be locked at all counts as free.
    bool IsTaken() const { return isTaken; }

private:
    int descriptor = -1;
    bool isTaken = false;
};

std::string Image(std::string_view payload);
/// 16 bytes.
std::string HashBuffer(std::string_view payload);

/// After a kill, a power cut or on a full disk the file has its old or its new content, never a part.
/// False when the new one is not safe; logged.
[[nodiscard]] bool SafeWriteFile(const std::string& path, std::string_view image);
/// The same; gives file and reason, "" for a success.
[[nodiscard]] std::string TryWriteFile(const std::string& path, std::string_view image);

/// The record, borrowed from `image`; none when that is damaged.
std::optional<std::string_view> Payload(std::string_view image);
/// The record of a file, borrowed from `image`; false when the file is missing or damaged.
[[nodiscard]] bool LoadHashedFile(const std::string& path, std::string& image, std::string_view& payload);

enum class Found {
    Save,         // accepted
    Nothing,      // a new player
    Damaged,      // there are files, and none is good
    CannotOpen,   // a file is there and the system keeps it from us: it may be the player's only save
};
struct Search {
    Found found = Found::Nothing;
    std::string path;    // the accepted file, or the one that cannot be opened
    std::string image;   // its content
    bool hadBackup = false;
    std::string reason;   // why it cannot be opened
};
/// Tries the main file, its backup, what an interrupted write left, the career that a copy has replaced, and
/// the developer's copy. The first one whose digest fits and that `accept` can read is the save.
Search Find(const Paths& paths, const std::function<bool(std::string_view payload)>& accept);

/// Makes the main file and its backup equal again after a crash between the two. Otherwise a second crash and
/// a lost main file could cost more than one save.
void MakeEqual(const Paths& paths, std::string_view image);

/// Moves damaged files aside as "*.bad", later ones as "*.2.bad" and so on, so that a new player's first save
/// does not replace them. Gives where the main file lies now, or the backup where there was no other.
std::string KeepDamaged(const Paths& paths);

/// Leaves files that mean "new player" to the next start.
void ClearLocalBackup(const Paths& paths);

}   // namespace SaveFile
