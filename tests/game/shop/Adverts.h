#pragma once

#include "game/platform/consent/UmpManager.h"
#include "game/shop/ads/AdsManager.h"
#include "tests/TestGame.h"

/// For a test that has not gone through the game's start: afterwards a video is ready. One takes 1.3 s.
inline void StartAdverts(TestGame& game) {
    UmpManager::Instance();
    AdsManager::Instance().Init();
    game.Step(5);
}
