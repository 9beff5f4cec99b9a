/*
 * Keeps frame times, real time, uptime and UTC, with one switch between the system's clocks and
 * values set by hand. `NextFrame` measures or is given the length of a frame and passes it to
 * `Advance`; the frame getters then read the result from `times`. That struct has no lock and
 * belongs to one thread, while the atomics and the zone's lock serve callers on others.
 */
#include "runtime/core/Clock.h"

#include <unicode/timezone.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <memory>
#include <mutex>

#include "runtime/core/Uptime.h"

namespace {

using Steady = std::chrono::steady_clock;

// Limits game time only: at scale 1, a measured frame of 2 s moves unscaled time by 2 s and game
// time by 0.333 s.
constexpr double longestGameFrame = 0.333;

/// Values of the current frame; main thread.
struct FrameTimes {
    int64_t frame = 0;
    float delta = 0, unscaledDelta = 0;
    double game = 0, unscaled = 0;
    double realAtFrame = 0;
    float scale = 1;
    float fixedDelta = 0.02f;
};

// Clocks are values, not objects: tests reset them through `ClockDriver::Reset`.
FrameTimes times;
const Steady::time_point processStart = Steady::now();
std::atomic<double> realOffset{0};   // real time = process time + this, on the real clock
std::atomic<bool> manual{false};
std::atomic<double> manualReal{0};
std::atomic<double> manualSlept{0};
std::atomic<int64_t> manualUtc{0};

// Held while the zone is used as well, because `SetZone` destroys the old one.
std::mutex zoneLock;
std::unique_ptr<icu::TimeZone> zone;

double ProcessTime() {
    return std::chrono::duration<double>(Steady::now() - processStart).count();
}

void Advance(double seconds, double gameSeconds) {
    ++times.frame;
    times.unscaledDelta = static_cast<float>(seconds);
    times.unscaled += seconds;
    times.delta = static_cast<float>(gameSeconds * double(times.scale));
    times.game += gameSeconds * double(times.scale);
}

}   // namespace

namespace rt {

int64_t Clock::Frame() {
    return times.frame;
}
float Clock::DeltaTime() {
    return times.delta;
}
double Clock::GameTime() {
    return times.game;
}
float Clock::UnscaledDeltaTime() {
    return times.unscaledDelta;
}
double Clock::UnscaledTime() {
    return times.unscaled;
}
double Clock::RealTime() {
    return manual ? manualReal.load() : ProcessTime() + realOffset;
}
float Clock::TimeScale() {
    return times.scale;
}
// A negative scale counts as 0: game time can stand, but not run backwards.
void Clock::SetTimeScale(float scale) {
    times.scale = std::max(scale, 0.0f);
}
float Clock::FixedDeltaTime() {
    return times.fixedDelta;
}
void Clock::SetFixedDeltaTime(float seconds) {
    times.fixedDelta = std::max(seconds, 0.0001f);   // a step of no length would never catch up
}

int64_t Clock::UtcMilliseconds() {
    if (manual) return manualUtc;
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int Clock::ZoneOffsetSeconds(int64_t utcSeconds) {
    const std::lock_guard guard(zoneLock);
    if (!zone) zone.reset(icu::TimeZone::createDefault());
    int32_t raw = 0, summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    // ICU takes and returns milliseconds; false says that the moment is UTC. Berlin in summer
    // gives 3600000 + 3600000, so 7200 s.
    zone->getOffset(static_cast<UDate>(utcSeconds) * 1000, false, raw, summer, error);
    return U_SUCCESS(error) ? (raw + summer) / 1000 : 0;
}

void ClockDriver::NextFrame() {
    const double now = Clock::RealTime();
    // Real time falls back when manual time begins at 0; such a frame has no length.
    const double seconds = std::max(now - times.realAtFrame, 0.0);
    times.realAtFrame = now;
    Advance(seconds, std::min(seconds, longestGameFrame));
}

void ClockDriver::NextFrame(double seconds) {
    // Manual real time moves along with the frame. On the real clock only the mark below moves, so
    // the next measured frame starts from here.
    if (manual) AdvanceRealTime(seconds);
    times.realAtFrame = Clock::RealTime();
    Advance(seconds, seconds);
}

void ClockDriver::LeaveOutTimeAway() {
    times.realAtFrame = Clock::RealTime();
}

void ClockDriver::UseManualTime(int64_t utcMilliseconds) {
    manualReal = manualSlept = 0;
    manualUtc = utcMilliseconds;
    // Last, so that a thread which sees the switch also finds the values set above.
    manual = true;
}

void ClockDriver::AdvanceRealTime(double seconds) {
    // One writer: the thread that drives the clocks.
    manualReal = manualReal + seconds;
    manualUtc = manualUtc + std::llround(seconds * 1000);
}

void ClockDriver::SetUtc(int64_t utcMilliseconds) {
    manualUtc = utcMilliseconds;
}

void ClockDriver::SetZone(const char* name) {
    const std::lock_guard guard(zoneLock);
    zone.reset(name ? icu::TimeZone::createTimeZone(name) : icu::TimeZone::createDefault());
}

void ClockDriver::Reset() {
    manual = false;
    // Real time starts again near 0, in step with the cleared `realAtFrame`. Otherwise the first
    // measured frame would contain the whole life of the process.
    realOffset = -ProcessTime();
    times = {};
    SetZone(nullptr);
}

double UptimeSeconds() {
    if (manual) return manualReal + manualSlept;
    timespec sinceBoot{};
    // This clock also counts the time the machine is suspended, which the steady clock on Linux
    // does not.
    clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
    return static_cast<double>(sinceBoot.tv_sec) + static_cast<double>(sinceBoot.tv_nsec) * 1e-9;
}

// Plays a suspended machine: after 60 s, uptime and UTC are 60 s further, but real time has not
// moved.
void SleepForTest(double seconds) {
    manualSlept = manualSlept + seconds;
    manualUtc = manualUtc + std::llround(seconds * 1000);
}

}   // namespace rt
