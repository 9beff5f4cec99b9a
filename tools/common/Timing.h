/*
 * Reads clocks in milliseconds and picks quantiles from measured values.
 */
#pragma once

#include <algorithm>
#include <ctime>
#include <vector>

inline double Milliseconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

inline double ThreadMilliseconds() {
    return Milliseconds(CLOCK_THREAD_CPUTIME_ID);
}

/* Rounds the rank down and does not interpolate: of ten values, a share of 0.95 takes index 8. */
inline double Quantile(std::vector<double> values, double share) {
    std::ranges::sort(values);
    return values.empty() ? 0 : values[static_cast<size_t>(share * static_cast<double>(values.size() - 1))];
}
