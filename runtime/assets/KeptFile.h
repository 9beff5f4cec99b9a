#pragma once

#include <functional>
#include <future>
#include <string>

namespace rt {

/// One small file that follows what the game knows. Old or new after a kill, never a part (`Files::Write`).
class KeptFile {
public:
    /// `text` tells its content as it is now.
    KeptFile(std::string path, int mode, std::function<std::string()> text);

    /// The file no longer holds that.
    void Change();
    void Flush();
    /// The same without waiting for the disk. What it refuses is tried again after the next change.
    void FlushSoon();
    /// Waits for what `FlushSoon` has begun.
    void FinishWriting();

private:
    const std::string path;
    const int mode;
    const std::function<std::string()> text;
    bool isChanged = false, isRefused = false;
    std::future<bool> writing;   // what was there when it began
};

}   // namespace rt
