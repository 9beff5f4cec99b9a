#pragma once

#include "server/world/World.h"

namespace server {

/// What games tell of their levels: marks, comments, thumbnails, lost plays. Nothing is answered; the newest
/// thousand lie in the table `reports`, for whoever tunes the levels.
class Reports : public Topic {
public:
    explicit Reports(World& world);

private:
    template <class Message>
    void Take(Srv::OpCode op);

    World& world;
};

}   // namespace server
