#pragma once

#include "server/world/World.h"

namespace server {

/// Small questions of the web: the time, the place, the number behind a name.
class Lookups : public Topic {
public:
    explicit Lookups(World& world);
};

}   // namespace server
