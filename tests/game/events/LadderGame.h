/*
 * Brings a whole game to the map and gives the event tests their hands and eyes there. ReachMap
 * comes first, with the flags of the event under test; BeginAlbum may follow. After that a test
 * puts coins into the save, taps controls by name and reads texts from the current window. Save,
 * flags and clock are global, so these helpers write them directly and the game finds the values
 * when it next looks.
 */
#pragma once

#include <gtest/gtest.h>

#include "game/avatar/collection/TourChestManager.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/career/entries/MapRules.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/ui/UiText.h"
#include "tests/game/OpenedGame.h"
#include "tools/robot/Eyes.h"

// Noon by default keeps a test away from midnight, where a date begins or ends; pass 0 to stand
// right on it.
inline void SetClockTo(std::chrono::year_month_day day, int hour = 12) {
    const auto time = std::chrono::sys_days(day) + std::chrono::hours(hour);
    rt::ClockDriver::SetUtc(
        std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count());
}

/// A player on the map before match 9, with the events' pictures fetched and nothing else to be told.
class LadderGame : public testing::Test, public OpenedGame {
protected:
    // Flags are set before the map is entered, so that it is built with them. Chest progress 8 and
    // popup mark 9 fit progress 9, so neither a chest nor a match window is due on arrival.
    void ReachMap(std::initializer_list<std::pair<const char*, const char*>> flags) {
        ReachStartPage();
        PlayerSetting::SetHeroNameInputted(true);
        PZ::ABTest::SetRemoteValue("subpackage_download_remind", "10000;0");
        for (const auto& [key, value] : flags) PZ::ABTest::SetRemoteValue(key, value);
        GameProgress::SetProgress(9);
        SceneHelper::SignFirstOffer();
        LocalDataBase::SetTourChestProgress(8);
        rt::Settings::SetInt("popped_match_info", 9);
        SceneHelper::SwitchToMainMenu();
        ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity", "activityscene"}); }));
        Wait(3);
        Common::ViewManager::Instance().CloseAllWindow(false);
    }

    // The flags must be in place before Activate() reads them, and the pictures must have arrived
    // before a pack can be shown.
    void BeginAlbum() {
        for (const auto& [key, value] : {std::pair{"card_collection_event_id", "1"},
                                         {"card_collection_level", "5"},
                                         {"card_collection_calendar", "2026-1-1,2099-12-31"}})
            PZ::ABTest::SetRemoteValue(key, value);
        CardCollectionManager::Activate();
        ASSERT_TRUE(WaitUntil(CardCollectionManager::IsCardCollectionAssetReady));
    }

    /// Waits until a finger can reach the control, and taps it.
    void Press(std::string_view name) {
        const auto place = [name]() -> std::optional<rt::Vec2> {
            for (const robot::Pressable& control : robot::Pressables())
                if (control.name == name) return control.place;
            return std::nullopt;
        };
        if (!WaitUntil([&] { return place().has_value(); }, 15))
            throw rt::Error(std::string(name) + " cannot be pressed");
        // The place is looked up again at the moment of the tap, since the control may have moved.
        Tap(*place());
        Wait(0.5);
    }
    /// Or a pack of cards.
    void TakeChest() {
        Press("Open");
        // The condition does work of its own: at each look it taps whatever leads on, until the
        // map is the sole scene left.
        ASSERT_TRUE(WaitUntil([this] {
            for (const robot::Pressable& control : robot::Pressables())
                if (control.name == "Continue" || control.name == "Go on") Tap(control.place);
            return robot::SceneNames() == "LevelTour";
        }));
    }

    static rt::Object& InWindow(std::string_view path) {
        rt::Object* found = Common::ViewManager::Instance().GetCurrentWindow()->Owner().Find(path);
        // Throws, so that a wrong path ends the test with its name instead of a null access.
        if (!found) throw rt::Error(std::string(path) + " is not in the window");
        return *found;
    }
    static std::string Shown(std::string_view path) { return InWindow(path).Get<rt::UiText>()->Text(); }
    /// Collected, and waiting.
    static std::pair<int, int> Coins(bool isJigsaw) {
        return {EasySave::GetInt(TourChestManager::CoinKey(isJigsaw), 0),
                EasySave::GetInt(TourChestManager::UncollectedCoinKey(isJigsaw), 0)};
    }
    // Changes the save alone: no reward is paid here, even if the number passes a step. The
    // waiting coins are counted when the page opens.
    static void SetCoins(bool isJigsaw, int collected, int waiting) {
        EasySave::SetInt(TourChestManager::CoinKey(isJigsaw), collected);
        EasySave::SetInt(TourChestManager::UncollectedCoinKey(isJigsaw), waiting);
    }
};
