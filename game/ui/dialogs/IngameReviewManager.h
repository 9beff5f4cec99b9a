#pragma once

#include "game/foundation/Singleton.h"

/// The store's own rating form. The game is not told what the player does there.
class IngameReviewManager : public MonoSingleton<IngameReviewManager> {
public:
    void LaunchIngameRewiew();   // sic
};
