#pragma once

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/scene/Component.h"

/// What a model was last dressed in. Whoever dresses teams adds and fills it.
class AppearanceData : public rt::Component {
public:
    PlayerKitPathInfo KitInfo;
    PlayerAppearancePathInfo AppearanceInfo;
};
