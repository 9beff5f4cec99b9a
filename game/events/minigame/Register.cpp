/*
 * Registers both minigame windows by name, and gives the map what it needs to know whether the
 * event is open and how long it remains.
 */
#include "game/events/minigame/Register.h"

#include "game/career/entries/MapFeatures.h"
#include "game/events/minigame/Win_Minigame.h"
#include "game/level/events/EventFlags.h"
#include "runtime/scene/Registry.h"

void RegisterMinigame() {
    rt::Register<Win_Minigame>("Win_Minigame");
    rt::Register<Win_NewMinigame>("Win_NewMinigame");

    MapFeatures::Event& minigame = MapFeatures::Now().minigame;
    minigame.isOpen = PZ::EventFlags::MiniGameEnabled;
    minigame.remain = PZ::EventFlags::MiniGameRemain;
}
