/*
 * Brings the match into the program: it runs the register function of each part of the match, then
 * fills in two callbacks on outside singletons, through which ads and level timelines reach match
 * code.
 */
#include "game/match/Register.h"

#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/buffs/Register.h"
#include "game/match/controller/Register.h"
#include "game/match/input/Register.h"
#include "game/match/reports/Register.h"
#include "game/match/scene/Register.h"
#include "game/match/show/CutsceneProps.h"
#include "game/match/stars/Register.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/windows/Register.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/scene/Registry.h"

void RegisterMatch() {
    RegisterMatchScene();
    RegisterBuffs();
    RegisterStars();
    RegisterMatchWindows();
    RegisterMatchInput();
    RegisterMatchController();
    RegisterMatchReports();
    // A function rather than a value, so the level id is looked up on each call and not frozen at
    // registration.
    AdsManager::Instance().currentLevelId = [] { return PZ::MatchLevels::CurrentLevelId(); };
    LevelTimelineLoader::Instance().showTrophy = PZ::CutsceneProps::SetupChampionCup;
}
