/*
 * Answers whether duels are open and how long the season and the next ticket still take. Two of
 * the answers also write the save: PvpEnable clears the season's progress once it is over, and
 * PvpCDRemain hands out a due ticket and starts the next wait. The save key pvpRefresh holds the
 * UTC second at which the next ticket is due, with 0 for no wait.
 */
#include "game/duel/PvpFlags.h"

#include "game/duel/PvpTickets.h"
#include "game/foundation/Deadline.h"
#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "runtime/device/Profile.h"

namespace PZ::PvpFlags {

/// Only the network's time ends a season: the server keeps his tier, and a look at the map with a wrong clock
/// would make each chest of his ranks due again.
bool PvpEnable() {
    const Calendar season = Calendar::Duel();
    // The comparison is strict: progress equal to the duel level does not open duels yet.
    if (season.IsOpen() && GameProgress::Progress() > ABTest::PvpLevel()) return true;
    // An end that equals the default date means that no season is known, which must not count as
    // one that is over.
    const bool isOver = season.end != Utils::sys_days() && Utils::NetworkNow() >= season.end;
    if (!isOver || Utils::NetworkTime() == Utils::sys_seconds()) return false;
    // This runs on every call after the season's end; it writes fixed values, so repeating it
    // changes nothing more.
    EasySave::SetInt(saveKey::pvpBonusLevel, 0);
    EasySave::SetInt("pvp_exp", 0);
    EasySave::SetInt(saveKey::pvpBonusRank, 1);
    EasySave::DeleteInt(PvpTickets::CountKey);
    EasySave::DeleteInt(saveKey::pvpRefresh);
    return false;
}

std::string PvpRemain() {
    return Calendar::Duel().Remain();
}

std::string PvpCDRemain() {
    const int now = Utils::GetUTCTimeStamp(Utils::NetworkNow()),
              next =
                  Utils::GetUTCTimeStamp(Utils::NetworkNow() + std::chrono::hours(ABTest::PvpPlayLimitCD()));
    int due = Utils::CredibleDeadline(EasySave::GetInt(saveKey::pvpRefresh, 0), now, next - now);
    const bool isOnline = Utils::NetworkTime() != Utils::sys_seconds() &&
                          rt::Profile::NetworkNow() != rt::Profile::Network::None;
    if (due < now && isOnline && PvpTickets::Count() < ABTest::PvpPlayLimitMaxCount()) {
        // With 0 no wait was running, so this call only starts one and gives nothing. Otherwise
        // one ticket is given and the wait starts from now: due at 10:00, asked at 15:00 with two
        // hours between tickets, the next is due at 17:00.
        if (due != 0) PvpTickets::GrantMatchTicket();
        due = next;
        EasySave::SetInt(saveKey::pvpRefresh, due);
    }
    return Utils::FormatRemainSeconds(due - now, true, false);
}

}   // namespace PZ::PvpFlags
