/*
 * Tracks whether a file lags behind the game's state and writes it, either at once or on a worker
 * thread. Both ways first collect the previous write, so two never overlap on one file.
 */
#include "runtime/assets/KeptFile.h"

#include <chrono>
#include <utility>

#include "runtime/assets/Files.h"

namespace rt {

KeptFile::KeptFile(std::string path, int mode, std::function<std::string()> text)
    : path(std::move(path)), mode(mode), text(std::move(text)) {}

void KeptFile::Change() {
    isChanged = true;
    isRefused = false;
}

void KeptFile::Flush() {
    FinishWriting();
    if (isChanged) isChanged = !Files::Write(path, text(), mode);
}

void KeptFile::FlushSoon() {
    if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    FinishWriting();
    if (!isChanged || isRefused) return;
    // Cleared before the worker starts, so a `Change` during the write is kept for the next one.
    // The text is made here, on the calling thread.
    isChanged = false;
    writing = std::async(std::launch::async, [path = path, text = text(), mode = mode] {
        return Files::Write(path, text, mode);
    });
}

void KeptFile::FinishWriting() {
    if (writing.valid() && !writing.get()) isChanged = isRefused = true;
}

}   // namespace rt
