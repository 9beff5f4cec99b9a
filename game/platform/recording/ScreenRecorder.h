#pragma once

#include <string>
#include <string_view>

#include "game/foundation/Singleton.h"
#include "runtime/core/Delegate.h"

/// Records the screen into a video and shares it. That is a service of the phone; the desktop's says it has
/// none. Each callback comes at most once, on the main thread, and never after its owner has ended.
class ScreenRecorder : public Common::Singleton<ScreenRecorder> {
public:
    static bool IsEnable();
    void Init();

    /// Older systems ask for the right to write first.
    void StartRecording(rt::Delegate<> onStart, rt::Delegate<> onFailed);
    /// Without a video `onPathQuery` gets an empty path.
    void StopRecording(rt::Delegate<> onStop, rt::Delegate<std::string> onPathQuery);
    void ShareVideo(std::string_view text);

private:
    void RequestPermission();
    void Record();
    void Fail();

    bool isSetUp = false;
    rt::Delegate<> onStartRecord, OnFailed, onStopRecord;
    rt::Delegate<std::string> onVideoPathQuery;
};
