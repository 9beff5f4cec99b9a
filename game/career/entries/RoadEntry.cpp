/*
 * Runs the champion road's button, its notification mark and what it tells on a return. Refresh
 * raises the mark for a refresh time that has passed and for an unlocked chapter without saved
 * progress; opening the road or its poster takes the mark away. Tell goes on with a match just
 * played or a reward still waiting before it announces a start or an end. Two saved keys, started
 * and ended, take turns so that each opening and closing is told once.
 */
#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"

namespace PZ {

namespace {

/// The champion road.
class RoadEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void SetUp() override { button->Show(road.isOpen()); }

    void Refresh() override {
        if (!button->IsShown()) return;
        const int refresh = EasySave::GetInt(saveKey::championRoadRefresh, 0);
        // Raises the mark once for each wait. With refresh at 1000, a call at 999 sets cooling,
        // the one at 1000 clears it and shows the mark, and the one at 1001 does nothing here, so
        // a mark that a click has removed is not brought back by this branch.
        if (refresh == 0 || Utils::GetUTCTimeStamp(Utils::NetworkNow()) < refresh)
            cooling = true;
        else if (std::exchange(cooling, false))
            ui::Show(button->notification, true);

        const int chapter = road.chapter(), unlockLevel = road.unlockLevel(chapter);
        // HasInt asks whether the key exists, not for its value, so a saved progress of 0 also
        // counts as begun and ends the reminder.
        if (unlockLevel == 0 || GameProgress::Progress() < unlockLevel ||
            EasySave::HasInt(saveKey::championRoadProgress + std::to_string(chapter)))
            return;
        // The season flag is raised once per chapter, the mark at each refresh. With 2 stored and
        // chapter 3 unlocked, the first call raises the flag and stores 3; later calls only show
        // the mark.
        if (rt::Settings::GetInt("champion_road_notification") < chapter) {
            UI_LevelTour::Shared().NewInstanceSeason = true;
            rt::Settings::SetInt("champion_road_notification", chapter);
        }
        ui::Show(button->notification, true);
    }

    void Tell(Next next, PopupFlowType flow) override {
        if (!road.isOpen()) return IsSet(started) && !IsSet(ended) ? PopupNewInstance(false, next) : next();
        const GameDataEffective& context = GameDataEffective::Now();
        if (flow == PopupFlowType::Normal && !IsCovered() &&
            (context.InstanceJustFinished || context.InstanceQuit || road.hasUncollectedReward()))
            return ShowInstance(next);
        IsSet(started) ? next() : PopupNewInstance(true, next);
    }

private:
    static constexpr const char *started = saveKey::championRoadStart, *ended = "champion_road_end";

    void PopupNewInstance(bool start, Next afterClose) {
        if (!map.MayAnnounce()) return afterClose();
        if (!MapRules::AreLoaded({"activity"})) return;
        // Cleared only after both checks have passed. Had a postponed ending already cleared
        // started, Tell would find no ending left to announce.
        EasySave::SetInt(start ? ended : started, 0);
        Announce({}, start ? started : ended, Common::WindowID::Win_NewInstance,
                 {.parameter = start, .onTop = true}, afterClose);
    }

    /// The poster of the chapter that he has just played.
    void ShowInstance(Next afterCR) {
        ui::Show(button->notification, false);
        Common::WindowBase* window =
            map.Pop(Common::WindowID::Win_MatchInfoInstance,
                    {.parameter = EasySave::GetInt(saveKey::championRoadPlayedSeason, 1)});
        // Without a window nothing would ever call back, so the chain is carried on at once.
        window ? (void)features.setAfterClose(*window, afterCR) : afterCR();
    }

    void OnClick() override {
        EasySave::SetInt(started, 1);
        if (MapRules::HasPacks({"activity"})) {
            ui::Show(button->notification, false);
            const bool hasTabs = road.rotation() == 1 || road.rotation() == 3;
            map.Pop(hasTabs ? Common::WindowID::Win_ChapterInfoInstance1
                            : Common::WindowID::Win_ChapterInfoInstance);
        } else if (!MapRules::IsOnline()) {
            // Offline the click takes the mark away as well; online with packs still missing, it
            // stays.
            ui::Show(button->notification, false);
        }
    }

    const MapFeatures::Road& road = features.road;
    // Starts as true, so a refresh time that ran out before the entry was made still shows the
    // mark once.
    bool cooling = true;   // its next day has not been announced
};

}   // namespace

MadeEntry MakeRoadEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<RoadEntry>(map, button);
}

}   // namespace PZ
