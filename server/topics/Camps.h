#pragma once

#include <string>

#include "server/world/World.h"

namespace server {

/// The camp match of the daily challenge: adds up, for each day (UTC), what players score for camp A and B.
class Camps : public Topic {
public:
    explicit Camps(World& world);

private:
    WebAnswer Add(const WebRequest& request);
    WebAnswer Result(const WebRequest& request) const;
    /// Every day from the asked one to yesterday, empty ones too: the game counts on their order.
    WebAnswer RangeResult(const WebRequest& request) const;
    std::string TotalsOf(int day) const;
    int Today() const;   // days since 1970

    World& world;
};

}   // namespace server
