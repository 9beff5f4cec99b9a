/*
 * Registers the road's windows and components by class name, then fills function slots in
 * MapFeatures and ChestSources, so that map and chests reach the road through plain callables.
 */
#include "game/events/road/Register.h"

#include "game/avatar/collection/ChestSources.h"
#include "game/career/entries/MapFeatures.h"
#include "game/events/road/UI_ChapterPicture.h"
#include "game/events/road/UI_RoadClub.h"
#include "game/events/road/Win_ChapterInfoInstance.h"
#include "game/events/road/Win_MatchInfoInstance.h"
#include "game/events/road/Win_NewInstance.h"
#include "game/gamedata/FeatureTables.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/EventFlags.h"
#include "runtime/scene/Registry.h"

void RegisterRoad() {
    rt::Register<EventScreen>("EventScreen");
    rt::Register<Win_NewInstance>("Win_NewInstance");
    rt::Register<Win_ChapterInfoInstance>("Win_ChapterInfoInstance");
    rt::Register<Win_MatchInfoInstance>("Win_MatchInfoInstance");
    rt::Register<UI_ChapterPicture>("UI_ChapterPicture");
    rt::Register<UI_RoadClub>("UI_RoadClub");

    // Bound by reference, so the assignments below land in the shared MapFeatures object and not
    // in a copy.
    MapFeatures::Road& road = MapFeatures::Now().road;
    road.isOpen = PZ::EventFlags::ChampionRoad;
    // One unclaimed reward of either kind, rotation or main chapter, is enough.
    road.hasUncollectedReward = [] {
        return ChampionRoad::HasUncollectedRotation(true) || ChampionRoad::HasUncollectedRotation(false);
    };
    road.chapter = ChampionRoad::GetInstanceChapterProgress;
    road.unlockLevel = PZ::GameData::GetInstanceUnlockLevel;
    road.rotation = PZ::EventFlags::ChampionRoadRotation;
    // The result tells the caller whether next was taken over. For a window that is no EventScreen
    // it is false, and next is dropped without running.
    MapFeatures::Now().setAfterClose = [](Common::WindowBase& window, MapFeatures::Done next) {
        auto* screen = dynamic_cast<EventScreen*>(&window);
        if (screen) screen->AfterClose = std::move(next);
        return screen != nullptr;
    };
    ChestSources::Now().setChapterCollected = ChampionRoad::SetInstanceCollectedRotation;
}
