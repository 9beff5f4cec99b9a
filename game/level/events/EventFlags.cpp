#include "game/level/events/EventFlags.h"

#include "game/foundation/GameTime.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/PersonalTerm.h"

namespace PZ {

namespace {

/// A term that a clock far ahead has begun would keep its event closed until that day.
void TakeBackFutureTerm(const PersonalTerm& term) {
    if (Utils::GetUtcDate() >= term.Start()) return;
    EasySave::SetInt(term.currentIdKey, EasySave::GetInt(term.finishIdKey, 0));
    term.End();
}

bool HasEarnedForBuilding() {
    using Build = OuterBuildManager;
    return Build::GetCurrentPoints() > 0 || Build::GetUncollectPoints() > 0 ||
           !EasySave::GetString(Build::OuterBuildBuildingLevelsSaveKey, "").empty();
}

}   // namespace

bool EventFlags::ChampionRoad() {
    return ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::ChampionRoadLevel) < GameProgress::Progress();
}

int EventFlags::ChampionRoadRotation() {
    const std::chrono::sys_days start = ChampionRoadRotationStart();
    const bool hasBegun =
        std::chrono::year_month_day(start).year() != std::chrono::year(1970) && Utils::GetUtcDate() >= start;
    if (const int layout = hasBegun ? ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::ChampionRoadRotation) : 0)
        return layout;
    for (const char* key :
         {"champion_road_finish_rotation", "champion_road_collected_rotation",
          "champion_road_random_rotation", "champion_road_rotations", "champion_road_rotations_date"})
        EasySave::DeleteString(key);
    return 0;
}

std::chrono::sys_days EventFlags::ChampionRoadRotationStart() {
    return Utils::StringToDate(ABTest::ReadFromPrefs(ABTest::CONFIG_NAME::ChampionRoadRotationStart));
}

int EventFlags::ChampionRoadRotationId() {
    return static_cast<int>((Utils::FromDateNumber(Utils::Today()) - ChampionRoadRotationStart()).count()) +
           1;
}

bool EventFlags::MiniGameEnabled() {
    constexpr int switchedOff = 9999;
    if (ABTest::MiniGameLevel() == switchedOff) return false;
    const PersonalTerm term = PersonalTerm::MiniGame();
    if (EasySave::GetInt("minigame_progress", 0) == 0) TakeBackFutureTerm(term);
    if (term.Join(Calendar::MiniGame(), ABTest::MiniGameLevel())) return true;
    if (!term.IsOver()) return false;
    term.End();
    for (const char* key : {"minigame_progress", "minigame_unlocked", "new_minigame_start"})
        EasySave::SetInt(key, 0);
    return false;
}

int EventFlags::MiniGameCurrentId() {
    return EasySave::GetInt(PersonalTerm::MiniGame().currentIdKey, 0);
}

std::string EventFlags::MiniGameRemain() {
    return PersonalTerm::MiniGame().Remain();
}

bool EventFlags::OuterBuildEnabled() {
    OuterBuildManager& build = OuterBuildManager::Instance();
    if (ABTest::OuterBuildId() <= 0 || !build.HasValidConfig()) return false;
    const PersonalTerm term = PersonalTerm::OuterBuild();
    if (!HasEarnedForBuilding()) TakeBackFutureTerm(term);
    if (term.Join(Calendar::OuterBuild(), ABTest::OuterBuildForceLevel())) return true;
    if (!term.IsOver()) return false;
    term.End();
    build.ResetPeriod();
    return false;
}

int EventFlags::OuterBuildCurrentId() {
    return EasySave::GetInt(PersonalTerm::OuterBuild().currentIdKey, 0);
}

std::string EventFlags::OuterBuildRemain() {
    return PersonalTerm::OuterBuild().Remain();
}

bool EventFlags::OuterBuildMultiplierEnabled() {
    return ABTest::OuterBuildMultiplierPlan() != 0;
}

}   // namespace PZ
