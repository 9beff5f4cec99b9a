#pragma once

#include <memory>
#include <thread>

#include "runtime/scene/Component.h"

/// Counts the seconds of an interstitial into "iv_time", for the next start to report should the game end
/// during it. Its thread only waits and counts; the main thread writes.
class BackgroundThread : public rt::Component {
public:
    static constexpr int interval = 2;   // seconds

    void StartBackgroundSave();
    void StopBackgroundSave();   // returns at once

private:
    void Created() override { Owner().Persist(); }

    std::shared_ptr<bool> isRunning;   // of one count: writes that are still queued ask it
    std::jthread saveThread;
};
