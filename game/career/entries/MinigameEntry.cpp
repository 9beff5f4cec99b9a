/*
 * Shows the minigame's button while the feature is open and decides what the player sees on
 * returning to the map. Tell reopens the activity after a finished or quit match, announces a new
 * event, or passes the turn on through next. A click and a return both end in
 * ShowMinigameActivity, which uses up the two flags in GameDataEffective that Tell had read.
 */
#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"

namespace PZ {

namespace {

class MinigameEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void SetUp() override { button->Show(features.minigame.isOpen()); }
    void Refresh() override { ShowState(features.minigame, {"activity", "activityscene"}); }

    void Tell(Next next, PopupFlowType flow) override {
        const GameDataEffective& context = GameDataEffective::Now();
        if (flow == PopupFlowType::Normal && (context.MinigameJustFinished || context.MinigameQuit) &&
            !IsCovered())
            return ShowMinigameActivity(next);   // also when its time has run out in the match
        if (!features.minigame.isOpen() || IsSet(announced)) return next();
        Announce({"activity", "activityscene"}, announced, Common::WindowID::Win_NewMinigame,
                 {.parameter = true, .onTop = true}, next);
    }

private:
    static constexpr const char* announced = saveKey::newMinigameStart;

    void OnClick() override {
        // A click counts as the announcement. It is noted before the packs are checked, so Tell
        // stays quiet later even if no window can open now.
        EasySave::SetInt(announced, 1);
        if (!MapRules::HasPacks({"activity", "activityscene"})) return;
        EventLog::LogEvent("minigame_click", "progress", GameProgress::Progress());
        // No chain waits behind a click, so the callback is empty.
        ShowMinigameActivity({});
    }

    void ShowMinigameActivity(Next afterClose) {
        // Cleared before the window opens, or the next normal return would bring the activity up
        // again.
        GameDataEffective::Now().MinigameJustFinished = GameDataEffective::Now().MinigameQuit = false;
        if (Common::WindowBase* window = map.Pop(Common::WindowID::Win_Minigame, {.onTop = true}))
            features.setAfterClose(*window, std::move(afterClose));
        else
            map.AfterClose(nullptr, afterClose);
    }
};

}   // namespace

MadeEntry MakeMinigameEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<MinigameEntry>(map, button);
}

}   // namespace PZ
