/*
 * Registers the jigsaw's components by name and gives the map its hooks in `MapFeatures`: whether
 * the event is open, what time remains and how to prepare its window. The last of these passes on
 * the kind of opening and the action to run on confirmation.
 */
#include "game/events/jigsaw/Register.h"

#include "game/avatar/collection/JigsawEvent.h"
#include "game/career/entries/MapFeatures.h"
#include "game/events/CareerOverText.h"
#include "game/events/jigsaw/UI_JigsawRemain.h"
#include "game/events/jigsaw/Win_JigsawActivity.h"
#include "game/events/jigsaw/Win_JigsawActivityInfo.h"
#include "game/events/jigsaw/Win_JigsawNewActivity.h"
#include "runtime/scene/Registry.h"

void RegisterJigsaw() {
    rt::Register<CareerOverText>("CareerOverText");
    rt::Register<UI_JigsawPiece>("UI_JigsawPiece");
    rt::Register<UI_JigsawRemain>("UI_JigsawRemain");
    rt::Register<Win_JigsawActivity>("Win_JigsawActivity");
    rt::Register<Win_JigsawActivityInfo>("Win_JigsawActivityInfo");
    rt::Register<Win_JigsawNewActivity>("Win_JigsawNewActivity");

    MapFeatures::Jigsaw& jigsaw = MapFeatures::Now().jigsaw;
    jigsaw.isOpen = PZ::JigsawEvent::JigsawActivity;
    jigsaw.remain = PZ::JigsawEvent::JigsawActivityRemain;
    jigsaw.setUpWindow = [](Common::WindowBase& opened, int openType,
                            const MapFeatures::Done& confirmAction) {
        // The cast to a reference throws `std::bad_cast` for another window, so the caller must
        // pass a `Win_JigsawActivity`.
        auto& window = dynamic_cast<Win_JigsawActivity&>(opened);
        window.openType = openType;
        window.confirmAction = rt::Delegate<>(&window, confirmAction);
    };
}
