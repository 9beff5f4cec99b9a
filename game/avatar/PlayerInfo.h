#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace EngineMessages {
class PlayerData;
}

namespace PZ {

/// Which player of the running level a model stands for. The match adds it to the skin and fills it anew for
/// every level.
class PlayerInfo : public rt::Component {
public:
    /// His record in the level's configuration; its `playerid` is the database id. None for a substitute.
    std::shared_ptr<const EngineMessages::PlayerData> PlayerData;
    int TeamId = 0;   // 0 is the player's side
    /// Place on the pitch: side 0 from 0, side 1 goes on behind it. Substitutes count from 11, so one of them
    /// may share it with an opponent.
    int PlayerId = 0;
    bool IsHero = false;
};

}   // namespace PZ
