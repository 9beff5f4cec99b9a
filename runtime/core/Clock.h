#pragma once

#include <cstdint>

namespace rt {

/// Every clock of the game. Nothing else may ask the system for the time.
///
/// Frame values are constant within a frame. Game time is unscaled time x the time scale and stands while the
/// app is suspended; real time always runs. Tests set all of them (`ClockDriver`).
class Clock {
public:
    static int64_t Frame();

    static float DeltaTime();   // game seconds of this frame
    static double GameTime();   // since start
    static float UnscaledDeltaTime();
    static double UnscaledTime();
    static double RealTime();   // since start, read live, also from other threads

    static float TimeScale();
    static void SetTimeScale(float scale);   // counts from the next frame
    static float FixedDeltaTime();           // 0.02 s unless the shooting practice has changed it
    static void SetFixedDeltaTime(float seconds);

    /// Milliseconds since 1970, UTC. May jump when somebody sets the clock of the machine.
    static int64_t UtcMilliseconds();
    static int64_t UtcSeconds() { return UtcMilliseconds() / 1000; }
    /// Offset of local time in force at that moment, not today's.
    static int ZoneOffsetSeconds(int64_t utcSeconds);
};

/// What drives the clocks: the frame in the game, a test in tests.
class ClockDriver {
public:
    /// Real clock: takes the system's time; one frame counts at most 0.333 s.
    static void NextFrame();
    /// Exact length of the next frame, without that limit.
    static void NextFrame(double seconds);
    /// The app was away: the time until now counts as real time only.
    static void LeaveOutTimeAway();

    /// From now on real time and UTC move only with `NextFrame(seconds)` and these calls.
    static void UseManualTime(int64_t utcMilliseconds);
    static void AdvanceRealTime(double seconds);
    static void SetUtc(int64_t utcMilliseconds);
    static void SetZone(const char* name);   // "Europe/Berlin"; null = the system's
    /// Back to the state of a fresh start.
    static void Reset();
};

}   // namespace rt
