#pragma once

#include <string>
#include <string_view>

#include "game/foundation/Singleton.h"
#include "runtime/core/Delegate.h"

/// Records the screen into a video and shares it. Each callback comes at most once, on the main thread, and
/// never after its owner has ended.
class ScreenRecorder : public Common::Singleton<ScreenRecorder> {
public:
    static bool IsEnable();
    /// For the window's present size.
    void Init();

    /// Older systems ask for the right to write first. The file's name tells `title`.
    void StartRecording(std::string title, rt::Delegate<> onStart, rt::Delegate<> onFailed);
    /// Without a video `onPathQuery` gets an empty path.
    void StopRecording(rt::Delegate<> onStop, rt::Delegate<std::string> onPathQuery);
    /// Nobody wants to record or to watch any more. Of an unfinished recording no video is left.
    void GiveUpRecording();
    void ShareVideo(std::string_view text);

private:
    void RequestPermission();
    void Record();
    void Fail();

    std::string title;
    rt::Delegate<> onStartRecord, OnFailed, onStopRecord;
    rt::Delegate<std::string> onVideoPathQuery;
};
