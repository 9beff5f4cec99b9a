/*
 * Keeps a list of wait functions and, when switched on, runs them in the order of adding, each
 * blocking the caller until its worker is idle.
 */
#include "runtime/core/LockStep.h"

#include <vector>

#include "runtime/core/Statics.h"

namespace rt {
namespace {

struct Workers {
    bool isOn = false, waitsForWriters = true;
    std::vector<std::function<void()>> waits;
};
Static<Workers> workers;

}   // namespace

void LockStep::SetOn(bool on) {
    workers->isOn = on;
}

void LockStep::AddWorker(std::function<void()> waitUntilIdle) {
    workers->waits.push_back(std::move(waitUntilIdle));
}

void LockStep::AddWriter(std::function<void()> waitUntilIdle) {
    // The flag is read at each wait, so leaving out writers also covers those added earlier.
    AddWorker([wait = std::move(waitUntilIdle)] {
        if (workers->waitsForWriters) wait();
    });
}

void LockStep::LeaveOutWriters() {
    workers->waitsForWriters = false;
}

void LockStep::Settle() {
    if (!workers->isOn) return;
    for (const auto& wait : workers->waits) wait();
}

}   // namespace rt
