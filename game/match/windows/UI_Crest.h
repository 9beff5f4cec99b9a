#pragma once

#include "game/gamedata/career/Club.h"
#include "runtime/scene/Component.h"

/// Shows the sign of a team on the image beside it: a club's crest, a nation's flag.
class UI_Crest : public rt::Component {
public:
    /// Nothing for none.
    void Show(const PZ::GameData::Club* club);
};
