#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/career/entries/MapFeatures.h"
#include "game/career/entries/UI_MapEntry.h"
#include "game/foundation/windows/ViewManager.h"

namespace PZ {

class UI_LevelTour;

enum class PopupFlowType {
    PlayedScene,   // the first arrival at a match: announce what is new
    Normal,        // any other return: first go on with what the player came from
};

/// All that the career map does for one feature: what its entry shows, where a tap leads, and what is told
/// when the player is back. It lives as long as the map, whose component runs its routines.
class MapEntry {
public:
    using Next = std::function<void()>;

    MapEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
    virtual ~MapEntry() = default;
    virtual void SetUp() {}     // at each return to the map
    virtual void Refresh() {}   // then, and twice a second
    /// What is new, or what the player comes from. It calls `next` at once, hands it to a window or a flight,
    /// or drops it: then the entries behind it wait for the next return. What has been announced stands in
    /// the save; whoever opens an event by its entry needs no announcement, but for the jigsaw: a new one
    /// looks like the last one without its pieces.
    virtual void Tell(Next next, PopupFlowType flow) = 0;
    virtual bool IsFilling() const { return false; }   // coins fly in, and the map waits

protected:
    virtual void OnClick() = 0;

    static bool IsSet(const char* key);
    /// A window stands open: it has led to a chest, say, and so back to the map. Whatever opened now would
    /// cover it, or lie hidden behind it.
    static bool IsCovered();
    /// Notes `key` and opens the window, or leaves that to a later return: when something else is open or has
    /// been announced, or while packs are missing.
    void Announce(MapRules::Packs packs, const char* key, const char* window, Common::OpenOptions options,
                  Next afterClose);
    void ShowState(const MapFeatures::Event& event, MapRules::Packs packs);

    UI_LevelTour& map;
    rt::Ref<UI_MapEntry> button;
    const MapFeatures& features = MapFeatures::Now();
};

using MadeEntry = std::unique_ptr<MapEntry>;
MadeEntry MakeDuelEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
MadeEntry MakeRoadEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
/// The usual look, then the themes 3 to 6.
MadeEntry MakeDailyEntry(UI_LevelTour& map, std::vector<rt::Ref<UI_MapEntry>> looks);
MadeEntry MakeOuterBuildEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
MadeEntry MakeJigsawEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
MadeEntry MakeMinigameEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);
MadeEntry MakeCardsEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button);

}   // namespace PZ
