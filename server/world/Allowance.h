#pragma once

#include <algorithm>

namespace server {

/// So much at once, and it grows back.
class Allowance {
public:
    Allowance(double burst, double perSecond) : burst(burst), perSecond(perSecond), left(burst) {}

    /// `now` in steady seconds. False when nothing is left.
    [[nodiscard]] bool Take(double now) {
        left = Left(now);
        since = now;
        if (left < 1) return false;
        --left;
        return true;
    }
    /// As good as new: it need not be kept.
    bool IsFull(double now) const { return Left(now) >= burst; }

private:
    double Left(double now) const { return std::min(burst, left + (now - since) * perSecond); }

    double burst, perSecond;
    double left, since = 0;
};

}   // namespace server
