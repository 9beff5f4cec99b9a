#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

/// Where the game keeps its files. Every path ends without a slash. Folders are made at first use.
/// The player's own folders follow the desktop's rules (XDG), so a save can be found, copied and put back.
class Folders {
public:
    static const std::string& Data();         // what ships; read only
    static const std::string& Persistent();   // ~/.local/share/goalrush: saves, shared pictures
    static const std::string& Config();       // ~/.config/goalrush: stored settings, device profile
    static const std::string& State();        // ~/.local/state/goalrush: logs, recorded calls
    static const std::string& Cache();        // ~/.cache/goalrush: may be deleted at any time

    /// The player's own folder for videos, as his desktop names it. Empty when he has none.
    static std::string Videos();

    /// Empty until start-up supplies it, then fixed for the run.
    static const std::string& Save();
    static void SupplySave(const std::string& folder);

    static void SetData(const std::string& folder);
    /// Everything below one folder: a test, or a second player on the same machine.
    static void UseRoot(const std::string& folder);
};

/// Files as the game needs them. No call throws; what fails is logged with its reason.
class Files {
public:
    static std::optional<std::string> Read(const std::string& path);
    static bool Exists(const std::string& path);

    /// After a power cut or a kill the file has its old or its new content, never a part: temporary file,
    /// flush, rename. Makes missing folders. `mode` as for chmod. Any thread, but one at a time for each
    /// file.
    [[nodiscard]] static bool Write(const std::string& path, std::string_view content, int mode = 0644);
    /// The same for who says himself what is wrong: logs nothing and gives the reason, "" for a success.
    [[nodiscard]] static std::string TryWrite(const std::string& path, std::string_view content, int mode);
    /// The temporary file of a write; a kill may leave it.
    static std::string Unfinished(const std::string& path);

    /// Full paths of all files below, sorted by path.
    static std::vector<std::string> List(const std::string& folder);
    static bool Delete(const std::string& path);
    /// Follows no links: a link below is removed, its target stays.
    static bool DeleteTree(const std::string& folder);

    /// Texts from outside (remote values, saves) may become parts of a path only when this holds:
    /// no separator, no "..", no root prefix, no control character.
    static bool IsSafePart(std::string_view part);
};

}   // namespace rt
