#pragma once

#include <string>
#include <string_view>

#include "runtime/services/Script.h"

namespace rt {

/// Films the screen: the world as the cameras show it, without windows and HUD. The script may answer in its
/// place; where it says "local", a film is made and played here.
class Recorder {
public:
    struct Video {
        int width = 0, height = 0;
        int bitRate = 0;     // a second
        int frameRate = 0;   // a second
        bool hasSound = false;
        std::string encoder;
    };
    static bool IsAvailable();
    /// Within the player's folder for videos.
    static void SetUpSaveFolder(std::string_view name);
    static void SetUpVideo(const Video& video);

    /// The file is named by date and time, and then by `title`.
    static void Start(std::string_view title, ServiceReply reply);   // "started", "cancelled", "failed text="
    /// Films nothing more, from this moment on.
    static void Stop(ServiceReply reply);   // "stopped path=", "failed text="
    /// Nobody wants to film or to watch any more. An unfinished film leaves no file.
    static void GiveUp();
    /// Tells the player where the last one lies.
    static void ShareVideo(std::string_view text);
    /// Opens a film for playing. "prepared": the script plays it; "local": `FilmLoop` does; "failed".
    static void Prepare(std::string_view path, ServiceReply reply);
};

}   // namespace rt
