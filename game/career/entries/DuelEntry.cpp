/*
 * Shows the duel entry while its flag is on, announces it once, and brings the player into PvP,
 * waiting for the server if need be. Refresh also asks for the player's duel data to be reset once
 * a duel is over. Tell and OnClick share the save key that marks the duel as announced, so a tap
 * makes the announcement needless.
 */
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/duel/PvpFlags.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/GameTime.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"

namespace PZ {

namespace {

class DuelEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void Refresh() override {
        const bool isOpen = PvpFlags::PvpEnable();
        if (!isOpen) TryClearPvPDataWhenDisabled();
        // Goes on only when the visibility changes; otherwise the line below would be logged at
        // every refresh.
        if (button->IsShown() == isOpen) return;
        button->Show(isOpen);
        rt::Log::Info("[PvP] entry visible={0} pvpEnable={1} connected={2} loginIn={3}", isOpen, isOpen,
                      ServerLink::Connected(), ServerLink::IsServerReachable());
    }

    void Tell(Next next, PopupFlowType flow) override {
        // Without a server or an open duel there is nothing to tell, so the next entry gets its
        // turn at once.
        if (!ServerLink::IsServerReachable() || !PvpFlags::PvpEnable()) return next();
        const TourChestManager& chests = TourChestManager::Instance();
        if (flow == PopupFlowType::Normal && !IsCovered() &&
            (chests.HasPvpLevelBonus(false) || chests.HasPvpRankBonus()))
            return map.ShowPvP();
        if (IsSet(announced)) return next();
        Announce({"activity"}, announced, Common::WindowID::Win_NewPvP, {.parameter = true, .onTop = true},
                 next);
    }

private:
    static constexpr const char* announced = saveKey::pvpStart;

    /// A duel that only reads as closed, because the flags have not come, must not cost the player his rank.
    static void TryClearPvPDataWhenDisabled() {
        // Both must hold: flags fetched in this run, so that "closed" is real, and a server that
        // can take the request.
        if (!HasFetchedInThisRun() || !ServerLink::IsServerReachable()) return;
        const std::chrono::sys_days end = Calendar::Duel().end;
        // Waits one full day beyond the calendar's end. The stored end date marks this duel as
        // done, while a later duel has another end and is cleared in its turn.
        if (end == std::chrono::sys_days{} || Utils::NetworkNow() < end + std::chrono::days(1) ||
            EasySave::GetInt("pvp_cleared_calendar", 0) == Utils::ToDateNumber(end))
            return;
        // Noted before the request, as Refresh comes twice a second and would send it again.
        EasySave::SetInt("pvp_cleared_calendar", Utils::ToDateNumber(end));
        rt::Log::Info("[PvP] activity disabled, request clearing my pvp data");
        PvpNet::CheatResetData();
    }

    void OnClick() override {
        EasySave::SetInt(announced, 1);
        // Whether packs can come is judged here by the server, not by the device's network as in
        // the default.
        if (!MapRules::HasPacks({"activity"}, ServerLink::IsServerReachable())) {
            if (!ServerLink::IsServerReachable()) ui::Show(button->notification, false);
        } else if (ServerLink::IsConnectionAlive()) {
            map.ShowPvP();
        } else if (!enterPvPWaitRoutine) {
            if (MapRules::IsOnline()) ServerLink::EnsureConnection();
            enterPvPWaitRoutine = map.StartCoroutine(CoEnterPvPAfterReconnect());
        }
    }

    rt::Routine CoEnterPvPAfterReconnect() {
        int attempts = 0;
        // Waits at most three seconds, in unscaled time, so a slowed or paused game does not
        // stretch it. Frames with neither a connection nor an attempt under way are counted: the
        // first two try again, the third gives up.
        for (float waited = 0; waited < 3 && !ServerLink::IsServerReachable() && MapRules::IsOnline();
             waited += rt::Clock::UnscaledDeltaTime()) {
            if (!ServerLink::Connected() && !ServerLink::Connecting() && ++attempts > 2) break;
            ServerLink::Connect();
            co_await rt::NextFrame();
        }
        // The loop ends for several reasons, so the state is read afresh here. After a failure one
        // more attempt starts behind the notice, for the next tap.
        if (ServerLink::IsServerReachable() && MapRules::IsOnline()) {
            map.ShowPvP();
        } else {
            Win_NoConnection::Show("warning_can_not_connect");
            ServerLink::Connect();
        }
    }

    rt::RoutineHandle enterPvPWaitRoutine;
};

}   // namespace

MadeEntry MakeDuelEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<DuelEntry>(map, button);
}

}   // namespace PZ
