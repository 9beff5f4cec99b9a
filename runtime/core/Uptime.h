#pragma once

namespace rt {

/// A clock for hours, not for frames: it also counts what the machine slept, which `Clock::RealTime` leaves
/// out. Nobody can set it. Only the difference of two readings means anything.
double UptimeSeconds();

/// On manual time: the machine sleeps with the game open.
void SleepForTest(double seconds);

}   // namespace rt
