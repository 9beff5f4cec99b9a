/*
 * Decides whether the player has a running jigsaw term and reads what he has earned in it. The
 * term is rebuilt from save keys and remote flags on each call, so progress lives in the save.
 * `JigsawActivity` drives it: it tries to join, and failing that, checks whether the old term may
 * go, logs its end and renews. The ladder itself comes from `TourChestManager`.
 */
#include "game/avatar/collection/JigsawEvent.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/terms/PersonalTerm.h"

namespace PZ::JigsawEvent {

namespace {

int JigsawJoinLevel() {
    // A save without an install date counts as installed today. A forced level of 0 or less falls
    // back to the ordinary one.
    const bool isInstallDay = EasySave::GetInt(saveKey::installDate, Utils::Today()) == Utils::Today();
    const int ownLevel = isInstallDay ? ABTest::JigsawActivityForceLevel() : 0;
    return ownLevel > 0 ? ownLevel : ABTest::JigsawActivityLevel();
}

PersonalTerm JigsawTerm() {
    return {.startKey = "jigsaw_activity_start",
            .finishIdKey = "jigsaw_finish_id",
            .currentIdKey = "jigsaw_current_id",
            .announcedKey = saveKey::newJigsawActivityStart,
            .earned = {"jigsaw_aside",
                       {JigsawActivityCoinString, JigsawActivityUncollectCoinString, RecordCoinString,
                        saveKey::jigsawMultipled},
                       {}},
            .eventId = ABTest::JigsawId(),
            .days = ABTest::JigsawActivityDuration()};
}

/// Coins that wait keep it some days longer.
bool HasJigsawExpired(const PersonalTerm& term) {
    if (term.IsTakingPart() && !term.IsOver())
        return false;   // the clock has gone back: his pieces wait for it
    // Waiting coins hold the term until the keep period ends; with none waiting it expires at
    // once.
    return term.IsOver(ABTest::JigsawActivityKeep()) ||
           EasySave::GetInt(JigsawActivityUncollectCoinString, 0) == 0;
}

void LogJigsawEnd() {
    EventLog::LogEvent("jigsaw_end1",
                       {{"reward_id", TourChestManager::Instance().GetLastBonusIdForLog(true, false)},
                        {"level_beated", EasySave::GetInt(JigsawActivityCoinString, 0)}});
}

}   // namespace

bool JigsawActivity() {
    const PersonalTerm term = JigsawTerm();
    const Calendar calendar = Calendar::Jigsaw();
    if (!term.Join(calendar, JigsawJoinLevel())) {
        EasySave::SetInt(saveKey::gainedRewindTicket, 0);
        GameDataEffective::Now().SetWinningStreakCount(0);
        if (!HasJigsawExpired(term)) return false;
        // The log reads the coins, so it must come before `Renew`. A term that was never announced
        // ends unlogged.
        if (EasySave::GetInt(term.announcedKey, 0) == 1) LogJigsawEnd();
        EasySave::SetString("jigsaw_activity_finish", "1970-1-1");
        if (!term.Renew(calendar, JigsawJoinLevel())) return false;
    }
    // Having a term is not enough: an event without ladder steps counts as closed.
    return !TourChestManager::Instance().JigsawActivityBonuses().empty();
}

std::string JigsawActivityRemain() {
    return JigsawTerm().Remain();
}

int JigsawCurrentId() {
    return EasySave::GetInt("jigsaw_current_id", 0);
}

bool IsComplete() {
    return EasySave::GetInt(JigsawActivityCoinString, 0) >=
           TourChestManager::Instance().GetLastDailyChallengeBonus(true).Progress;
}

}   // namespace PZ::JigsawEvent
