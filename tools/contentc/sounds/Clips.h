#pragma once

#include <string>
#include <vector>

#include "tools/contentc/frame/Job.h"

namespace content {

/// One clip as written: `sfx_shoot .26 -18~: ball`, for a song with its lines below.
struct Clip {
    std::string file;
    size_t row = 0;
    std::string name;
    double seconds = 0;
    double loudness = 0;
    std::string marks;   // "!" lowers the music, "~" varies the pitch, ">" dies away slowly
    bool isLoop = false;
    std::string recipe;
    std::vector<std::string> song;   // empty for a plain sound

    std::string Path() const;   // where it ships
};

/// All clips of `assets/sounds`. Throws `rt::DataError` with file and row.
std::vector<Clip> ReadClips(Job& sources);

}   // namespace content
