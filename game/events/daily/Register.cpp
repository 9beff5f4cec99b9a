/*
 * Makes the components of the daily challenge and its camp match known to the scene registry under
 * their names, then hooks the feature into the map. The map's side gets plain functions in
 * `MapFeatures`, so it can ask for the state and set up the announcement without knowing the
 * window's class. `RegisterDailyChallenge` is the entry point and takes the camp match along.
 */
#include "game/events/daily/Register.h"

#include "game/career/entries/MapFeatures.h"
#include "game/events/camp/Win_ChooseMatchSide.h"
#include "game/events/camp/Win_PKInfo.h"
#include "game/events/camp/Win_PKMatchResult.h"
#include "game/events/camp/Win_PKShare.h"
#include "game/events/daily/DailyLook.h"
#include "game/events/daily/UI_DailyChallengePanel.h"
#include "game/events/daily/Win_DailyChallengeCalendar.h"
#include "game/events/daily/Win_Missions.h"
#include "game/events/daily/Win_NewActivity.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "runtime/scene/Registry.h"

static void RegisterCampMatch() {
    rt::Register<UI_CampPanel>("UI_CampPanel");
    rt::Register<UI_CampSign>("UI_CampSign");
    rt::Register<Win_ChooseMatchSide>("Win_ChooseMatchSide");
    rt::Register<Win_PKInfo>("Win_PKInfo");
    rt::Register<Win_PKMatchResult>("Win_PKMatchResult");
    rt::Register<Win_PKShare>("Win_PKShare");
}

void RegisterDailyChallenge() {
    rt::Register<UI_BadgePopup>("UI_BadgePopup");
    rt::Register<UI_LadderBar>("UI_LadderBar");
    rt::Register<DailyLook>("DailyLook");
    rt::Register<UI_DailyChallengePanel>("UI_DailyChallengePanel");
    rt::Register<Win_Missions>("Win_Missions");
    rt::Register<Win_NewActivity>("Win_NewActivity");
    rt::Register<Calendar>("Calendar");
    rt::Register<CalendarDayItem>("CalendarDayItem");
    rt::Register<Win_DailyChallengeCalendar>("Win_DailyChallengeCalendar");
    RegisterCampMatch();

    PZ::ABTest::OnParse("RefreshDailyChallengeSplash", PZ::DailyFlags::RefreshDailyChallengeSplash);
    MapFeatures::Daily& daily = MapFeatures::Now().daily;
    daily.isOpen = PZ::DailyFlags::DailyChallenge;
    // The function is stored, not its result, so a caller gets the time left at the moment it
    // asks.
    daily.remain = PZ::DailyFlags::DailyChallengeRemain;
    daily.setUpAnnouncement = [](Common::WindowBase& window, const MapFeatures::Done& afterClose,
                                 const MapFeatures::Done& showMatch) {
        // Another kind of window gives false and stays untouched. `AfterClose` is replaced only
        // when the caller passes something to run, while `ShowMatch` is set in either case.
        auto* announcement = dynamic_cast<Win_NewActivity*>(&window);
        if (!announcement) return false;
        if (afterClose) announcement->AfterClose = rt::Delegate<>(&window, afterClose);
        announcement->ShowMatch = rt::Delegate<>(&window, showMatch);
        return true;
    };
}
