#pragma once

#include <condition_variable>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "runtime/core/Locked.h"

/// Writes saves on a thread of its own, because a flush to the disk can take longer than a frame.
/// Only the newest record counts: one that still waits is replaced.
class SaveWriter {
public:
    SaveWriter();
    ~SaveWriter();   // writes what still waits

    /// Writes the record to all these files, in this order.
    void Write(std::string payload, std::vector<std::string> paths);

    /// Outcome of the last write, told once: "" when every file holds the record, else file and reason.
    std::optional<std::string> TakeOutcome();
    bool IsBusy();
    /// Whether any is. Main thread.
    static bool IsOneBusy();
    /// Waits until nothing is left to write.
    void Finish();

private:
    struct Work {
        std::string payload;
        std::vector<std::string> paths;
        bool isWaiting = false;
        bool isWriting = false;
        bool isOver = false;
        std::optional<std::string> outcome;
    };
    void Run();

    rt::Locked<Work> work;
    std::condition_variable changed;
    std::thread thread;
};
