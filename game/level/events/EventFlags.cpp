/*
 * Decides whether the champion road, the minigame and the building event are open, from remote
 * settings and the save. Minigame and building each have a personal term: the player joins it, and
 * it is renewed when it is over. The rotation of the champion road goes by a configured start date
 * instead, under which its lists are put aside and taken back.
 */
#include "game/level/events/EventFlags.h"

#include "game/foundation/GameTime.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/terms/PersonalTerm.h"

namespace PZ {

namespace {

PersonalTerm MiniGameTerm() {
    // Put together at each call, so the event id and the length are those configured at that
    // moment.
    return {.startKey = "minigame_start",
            .finishIdKey = "minigame_finish_id",
            .currentIdKey = "minigame_current_id",
            .announcedKey = saveKey::newMinigameStart,
            .earned = {"minigame_aside", {saveKey::minigameProgress, saveKey::minigameUnlocked}, {}},
            .eventId = ABTest::MiniGameId(),
            .days = ABTest::MiniGamePersonalTerm()};
}

}   // namespace

bool EventFlags::ChampionRoad() {
    // The progress has to be beyond the configured level: with 5 the road opens at 6.
    return ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::ChampionRoadLevel) < GameProgress::Progress();
}

int EventFlags::ChampionRoadRotation() {
    const std::chrono::sys_days start = ChampionRoadRotationStart();
    // A start in 1970 counts as no date and switches the rotation off, whatever layout is
    // configured.
    const int layout = std::chrono::year_month_day(start).year() == std::chrono::year(1970)
                           ? 0
                           : ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::ChampionRoadRotation);
    const EventKeys lists{
        "champion_road_aside",
        {},
        {"champion_road_finish_rotation", "champion_road_collected_rotation", "champion_road_random_rotation",
         saveKey::championRoadRotations, saveKey::championRoadRotationsDate}};
    // The start date names the round, so lists put aside under it can be taken back when the same
    // round is open again.
    const std::string round = std::to_string(Utils::ToDateNumber(start));
    if (layout != 0 && Utils::GetUtcDate() >= start) {
        lists.TakeBack(round);
        return layout;
    }
    // Lists that still hold something are stored before the loop below deletes them. With layout 0
    // they are deleted without that.
    if (layout != 0 && !lists.AreBlank()) lists.PutAside(round);   // the clock may have gone back
    for (const char* key : lists.texts) EasySave::DeleteString(key);
    return 0;
}

std::chrono::sys_days EventFlags::ChampionRoadRotationStart() {
    return Utils::StringToDate(ABTest::ReadFromPrefs(ABTest::CONFIG_NAME::ChampionRoadRotationStart));
}

int EventFlags::ChampionRoadRotationId() {
    // On the start date itself the difference is 0 and the result 1; three days later it is 4, and
    // before the start 0 or less.
    return static_cast<int>((Utils::FromDateNumber(Utils::Today()) - ChampionRoadRotationStart()).count()) +
           1;
}

bool EventFlags::MiniGameEnabled() {
    constexpr int switchedOff = 9999;
    if (ABTest::MiniGameLevel() == switchedOff) return false;
    const PersonalTerm term = MiniGameTerm();
    const Calendar calendar = Calendar::MiniGame();
    const int level = ABTest::MiniGameLevel();
    if (term.Join(calendar, level)) return true;
    const GameDataEffective& context = GameDataEffective::Now();
    const bool isJustBack =
        context.MinigameJustFinished || context.MinigameQuit;   // what he won is still due
    // Just back from a game the answer is false for now; a later call, with both flags down, can
    // renew the term.
    return term.IsOver() && !isJustBack && term.Renew(calendar, level);
}

int EventFlags::MiniGameCurrentId() {
    return EasySave::GetInt(MiniGameTerm().currentIdKey, 0);
}

std::string EventFlags::MiniGameRemain() {
    return MiniGameTerm().Remain();
}

bool EventFlags::OuterBuildEnabled() {
    OuterBuildManager& build = OuterBuildManager::Instance();
    if (!ABTest::SimpleStyle()) return false;   // there it has no place
    if (ABTest::OuterBuildId() <= 0 || !build.HasValidConfig()) return false;
    const PersonalTerm term = OuterBuildManager::Term();
    // Kept for the comparison at the end: if joining or renewing moves the start, the streak in
    // memory is that of another term.
    const std::chrono::sys_days startBefore = term.Start();
    const Calendar calendar = Calendar::OuterBuild();
    const int level = ABTest::OuterBuildForceLevel();
    bool isOpen = term.Join(calendar, level);
    if (!isOpen && term.IsOver()) {
        // Noted before the renewal, while the save still holds the old term's buildings and
        // points.
        build.NoteLapse();
        isOpen = term.Renew(calendar, level);
    }
    if (term.Start() != startBefore) build.LoadWinningStreak();   // it is the term's
    return isOpen;
}

int EventFlags::OuterBuildCurrentId() {
    return EasySave::GetInt(OuterBuildManager::Term().currentIdKey, 0);
}

std::string EventFlags::OuterBuildRemain() {
    return OuterBuildManager::Term().Remain();
}

bool EventFlags::OuterBuildMultiplierEnabled() {
    return ABTest::OuterBuildMultiplierPlan() != 0;
}

}   // namespace PZ
