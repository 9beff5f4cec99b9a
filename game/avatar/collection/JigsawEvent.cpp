#include "game/avatar/collection/JigsawEvent.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/PersonalTerm.h"

namespace PZ::JigsawEvent {

namespace {

int JigsawJoinLevel() {
    const bool isInstallDay = EasySave::GetInt("install_date", Utils::Today()) == Utils::Today();
    return isInstallDay ? ABTest::JigsawActivityForceLevel() : ABTest::JigsawActivityLevel();
}

/// Coins that wait keep it some days longer.
bool HasJigsawExpired(const PersonalTerm& term) {
    if (Utils::GetUtcDate() < term.Start()) return false;   // the clock has gone back: his pieces wait for it
    return term.IsOver(ABTest::JigsawActivityKeep()) ||
           EasySave::GetInt(JigsawActivityUncollectCoinString, 0) == 0;
}

/// A term that a clock far ahead has begun would keep the jigsaw closed until that day. One without a coin is
/// taken back.
void TakeBackFutureJigsaw(const PersonalTerm& term) {
    if (Utils::GetUtcDate() >= term.Start() || EasySave::GetInt(JigsawActivityCoinString, 0) != 0 ||
        EasySave::GetInt(JigsawActivityUncollectCoinString, 0) != 0)
        return;
    EasySave::SetInt(term.currentIdKey, EasySave::GetInt(term.finishIdKey, 0));
    term.End();
}

void EndJigsaw(const PersonalTerm& term) {
    if (EasySave::GetInt("new_jigsaw_activity_start", 0) == 1)
        EventLog::LogEvent("jigsaw_end1",
                           {{"reward_id", TourChestManager::Instance().GetLastBonusIdForLog(true, false)},
                            {"level_beated", EasySave::GetInt(JigsawActivityCoinString, 0)}});
    term.End();
    EasySave::SetString("jigsaw_activity_finish", "1970-1-1");
    for (const char* key : {JigsawActivityCoinString, JigsawActivityUncollectCoinString, RecordCoinString,
                            "new_jigsaw_activity_start"})
        EasySave::SetInt(key, 0);
}

}   // namespace

bool JigsawActivity() {
    const PersonalTerm term = PersonalTerm::Jigsaw();
    TakeBackFutureJigsaw(term);
    if (term.Join(Calendar::Jigsaw(), JigsawJoinLevel()))
        return !TourChestManager::Instance().JigsawActivityBonuses().empty();
    EasySave::SetInt("gained_rewind_ticket", 0);
    GameDataEffective::Now().SetWinningStreakCount(0);
    if (HasJigsawExpired(term)) EndJigsaw(term);
    return false;
}

std::string JigsawActivityRemain() {
    return PersonalTerm::Jigsaw().Remain();
}

int JigsawCurrentId() {
    return EasySave::GetInt("jigsaw_current_id", 0);
}

bool IsComplete() {
    return EasySave::GetInt(JigsawActivityCoinString, 0) >=
           TourChestManager::Instance().GetLastDailyChallengeBonus(true).Progress;
}

}   // namespace PZ::JigsawEvent
