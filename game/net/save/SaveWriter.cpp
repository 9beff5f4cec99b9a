/*
 * Passes saves to a background thread through a single slot that the lock of `work` guards.
 * `Write` fills the slot, `Run` empties it, and the outcome returns through the same struct. The
 * thread and `Finish` wait on one condition variable, so signals go to all waiters: a single
 * wake-up could reach the wrong one.
 */
#include "game/net/save/SaveWriter.h"

#include "game/net/save/SaveFile.h"

static SaveWriter* newest = nullptr;

// `thread` is the last member, so the slot and the condition variable exist before `Run` uses
// them.
SaveWriter::SaveWriter() : thread([this] { Run(); }) {
    newest = this;
}

SaveWriter::~SaveWriter() {
    newest = nullptr;
    work.Lock()->isOver = true;
    changed.notify_all();
    thread.join();
}

void SaveWriter::Write(std::string payload, std::vector<std::string> paths) {
    {
        const auto shared = work.Lock();
        shared->payload = std::move(payload);
        shared->paths = std::move(paths);
        shared->isWaiting = true;
    }
    changed.notify_all();
}

std::optional<std::string> SaveWriter::TakeOutcome() {
    return std::exchange(work.Lock()->outcome, std::nullopt);
}

bool SaveWriter::IsBusy() {
    const auto shared = work.Lock();
    return shared->isWaiting || shared->isWriting;
}

bool SaveWriter::IsOneBusy() {
    return newest && newest->IsBusy();
}

void SaveWriter::Finish() {
    auto shared = work.Lock();
    shared.Wait(changed, [&] { return !shared->isWaiting && !shared->isWriting; });
}

void SaveWriter::Run() {
    while (true) {
        std::string payload;
        std::vector<std::string> paths;
        {
            auto shared = work.Lock();
            shared.Wait(changed, [&] { return shared->isWaiting || shared->isOver; });
            // Waiting work goes before the end: with both flags set, the record is still written
            // and the next round returns.
            if (!shared->isWaiting) return;
            payload = std::move(shared->payload);
            paths = std::move(shared->paths);
            // Both flags change under one lock, so that `Finish` cannot see a moment without work
            // before the files are written.
            shared->isWaiting = false;
            shared->isWriting = true;
        }
        const std::string image = SaveFile::Image(payload);
        std::string refusal;
        for (const std::string& path : paths)
            // A backup behind a main file that could not be written would be the newer of the two, and never
            // read
            if (refusal.empty()) refusal = SaveFile::TryWriteFile(path, image);
        {
            const auto shared = work.Lock();
            shared->isWriting = false;
            shared->outcome = std::move(refusal);
        }
        changed.notify_all();
    }
}
