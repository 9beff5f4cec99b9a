/*
 * Holds what the map's entries share: the click hook, reads of the save, and the steps of an
 * announcement.
 */
#include "game/career/entries/MapEntry.h"

#include "game/career/map/UI_LevelTour.h"
#include "game/net/save/EasySave.h"

namespace PZ {

MapEntry::MapEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) : map(map), button(button) {
    // The virtual call sits in a lambda, so it runs at a tap, when the derived entry is complete.
    button->Clicked().Add(&map, [this] { OnClick(); });
}

bool MapEntry::IsSet(const char* key) {
    return EasySave::GetInt(key, 0) != 0;
}

bool MapEntry::IsCovered() {
    return Common::ViewManager::Instance().WindowCount() > 0;
}

void MapEntry::Announce(MapRules::Packs packs, const char* key, const char* window,
                        Common::OpenOptions options, Next afterClose) {
    if (!map.MayAnnounce()) return afterClose();
    if (!MapRules::AreLoaded(packs)) return;
    // Set after both checks, so that an announcement put off stays due.
    EasySave::SetInt(key, 1);
    Common::WindowBase* opened = map.Announce(window, std::move(options));
    // The event's window takes the next step if it can; otherwise the map does.
    if (!opened || !features.setAfterClose(*opened, afterClose))
        map.AfterClose(opened, std::move(afterClose));
}

void MapEntry::ShowState(const MapFeatures::Event& event, MapRules::Packs packs) {
    if (!button->IsShown()) return;
    button->ShowRemain(event.remain());
    button->ShowLoading(packs);
}

}   // namespace PZ
