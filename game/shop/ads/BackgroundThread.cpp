/*
 * Runs a timer thread that hands a growing number of seconds to the main thread, which saves it.
 * Start and stop belong on the main thread, where the queued writes also run, because the shared
 * flag between them is a plain bool.
 */
#include "game/shop/ads/BackgroundThread.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "game/foundation/MonoHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"

void BackgroundThread::StartBackgroundSave() {
    if (saveThread.joinable()) return;
    isRunning = std::make_shared<bool>(true);
    saveThread = std::jthread([isRunning = isRunning](const std::stop_token& stop) {
        std::mutex mutex;
        std::condition_variable_any woken;
        std::unique_lock lock(mutex);
        const auto isStopped = [&] { return stop.stop_requested(); };
        // A timeout gives false and queues a write, a stop gives true and ends the loop. The
        // writes carry 2, 4, 6 and so on.
        for (int totalSeconds = interval;
             !woken.wait_for(lock, stop, std::chrono::seconds(interval), isStopped); totalSeconds += interval)
            Common::MonoHelper::AddTaskToMainThread([isRunning, totalSeconds] {
                if (!*isRunning) return;
                EasySave::SetInt(saveKey::ivTime, totalSeconds);
                PlayerSetting::Save();
            });
    });
}

void BackgroundThread::StopBackgroundSave() {
    // Cleared before the key is deleted, or a write still in the queue would bring the key back.
    if (isRunning) *isRunning = false;
    saveThread = {};   // wakes it and waits
    EasySave::DeleteInt(saveKey::ivTime);
    PlayerSetting::MarkLocalDirtyFlag();
}
