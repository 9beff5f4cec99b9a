/*
 * Connects the building event to the rest of the game at startup. It registers the component
 * classes by name, reloads the event's configuration when its flags change, and fills the hooks
 * through which the map and the chests ask about the event. Those callers thus need no knowledge
 * of OuterBuildManager.
 */
#include "game/events/build/Register.h"

#include "game/avatar/collection/ChestSources.h"
#include "game/career/entries/MapFeatures.h"
#include "game/events/build/UI_OuterBuildBuilding.h"
#include "game/events/build/UI_OuterBuildCard.h"
#include "game/events/build/UI_OuterBuildMultipleBar.h"
#include "game/events/build/Win_NewOuterBuild.h"
#include "game/events/build/Win_OuterBuild.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Registry.h"

void RegisterBuilding() {
    rt::Register<Win_OuterBuild>("Win_OuterBuild");
    rt::Register<Win_NewOuterBuild>("Win_NewOuterBuild");
    rt::Register<Win_OuterBuildInfo>("Win_OuterBuildInfo");
    rt::Register<UI_OuterBuildBuilding>("UI_OuterBuildBuilding");
    rt::Register<UI_OuterBuildSceneFit>("UI_OuterBuildSceneFit");
    rt::Register<UI_OuterBuildCard>("UI_OuterBuildCard");
    rt::Register<UI_OuterBuildMultipleBar>("UI_OuterBuildMultipleBar");

    using Build = OuterBuildManager;
    using Flag = PZ::ABTest::CONFIG_NAME;
    // Either flag can change which configuration applies, so both get the same handler.
    for (const Flag flag : {Flag::OuterBuildId, Flag::OuterBuildConfigNew})
        PZ::ABTest::OnChanged(flag, [] {
            if (Build::Instance().Loaded()) Build::Instance().LoadConfig();   // else at first use
        });

    // Held by reference, because the hooks must land in the shared entry and not in a copy.
    MapFeatures::OuterBuild& entry = MapFeatures::Now().outerBuild;
    entry.isOpen = PZ::EventFlags::OuterBuildEnabled;
    entry.remain = PZ::EventFlags::OuterBuildRemain;
    // The lambdas fetch the manager when they are called, so registering the hooks doesn't touch
    // it yet. Static functions, such as GetUncollectPoints, are assigned directly.
    entry.isCompleted = [] { return Build::Instance().HasSceneBuildCompleted(); };
    entry.canAffordUpgrade = [] { return Build::Instance().CanAffordAnyUpgrade(); };
    entry.uncollectedPoints = Build::GetUncollectPoints;
    entry.multiplier = [] { return Build::Instance().CurrentMultiplier(); };
    entry.gainPoints = [] { Build::Instance().GainUncollectPoints(); };
    ChestSources::Now().outerBuildCollection = [] { return Build::Instance().CollectionRewards(); };
    ChestSources::Now().outerBuildBonuses = [] { return Build::Instance().Bonuses(); };
}
