// The lobby without a link: the dialog that offers the way home or another try, and what follows the try.
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/link/ServerLink.h"
#include "game/online/duel/UI_PvP.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "runtime/device/Profile.h"

static void ConnectLobby() {
    if (!ServerLink::Connected() && !ServerLink::Connecting()) ServerLink::Connect();
}

// Can be called again and again: checkConnectionShown lets only the first call open the dialog,
// and later calls merely start a connection if none stands or is under way.
void UI_PvP::EnsureLobbyCheckConnection() {
    if (returningToMainMenu) return;
    ConnectLobby();
    if (std::exchange(checkConnectionShown, true)) return;
    const rt::Delegate<> home(this, &UI_PvP::OnLobbyBackHome), retry(this, &UI_PvP::OnLobbyRetry);
    Win_CheckConnection::SetHandlers(home, retry);
    // If the lobby cannot open it as a child window, the dialog is shown directly with the same
    // two handlers.
    if (!OpenChildWindow(Common::WindowID::Win_CheckConnection, {}, matching || splashActive))
        Win_CheckConnection::Show(home, retry);
}

// Also wipes pendingLobbyAction and stops the reconnect wait, so a caller that still needs the
// action must copy it first.
void UI_PvP::ResolveCheckConnection() {
    checkConnectionShown = false;
    pendingLobbyAction = LobbyPendingAction::None;
    checkConnectionWait.Stop();
    Win_CheckConnection::Hide();
}

void UI_PvP::HandleServerDisconnected() {
    if (matching && !ServerLink::IsAppSuspended() && !PvpNet::Session().IsRunning())
        EnsureLobbyCheckConnection();
}

void UI_PvP::UpdateNetworkDialog() {
    if (checkConnectionShown && !returningToMainMenu) ConnectLobby();   // so that it can tell of the server
    if (!matching || returningToMainMenu) return;
    if (PvpNet::Session().IsRunning()) return checkConnectionShown ? ResolveCheckConnection() : void();
    // A device network alone is not enough; the link to the server must be alive too.
    const bool isOnline = rt::Profile::NetworkNow() != rt::Profile::Network::None;
    if (!ServerLink::IsAppSuspended() && !(isOnline && ServerLink::IsConnectionAlive()))
        EnsureLobbyCheckConnection();
}

void UI_PvP::OnLobbyRetry() {
    rt::Log::Info("PvP lobby: retry reconnect from disconnect dialog");
    // A wait is already running, so a second tap neither forces another reconnect nor starts a
    // second loop.
    if (checkConnectionWait) return;
    if (ServerLink::IsConnectionAlive()) return CompleteLobbyRetry();   // it has come back meanwhile
    ServerLink::ForceReconnect();
    checkConnectionWait = StartCoroutine(CoWaitLobbyReconnect());
}

// Sets no time limit of its own: it checks every 0.25 s until the link is alive or
// ResolveCheckConnection stops it.
rt::Routine UI_PvP::CoWaitLobbyReconnect() {
    while (!ServerLink::IsConnectionAlive()) {
        ConnectLobby();
        co_await rt::RealSeconds(0.25f);
    }
    // Cleared first, because CompleteLobbyRetry goes through ResolveCheckConnection, whose Stop()
    // would otherwise hit this routine while it is still running.
    checkConnectionWait = {};
    CompleteLobbyRetry();
}

void UI_PvP::CompleteLobbyRetry() {
    // Copied before ResolveCheckConnection resets it to None.
    const LobbyPendingAction action = pendingLobbyAction;
    ResolveCheckConnection();
    // A search under way goes before any remembered action.
    if (matching)
        RestartSearch();
    else if (action == LobbyPendingAction::History)
        OpenHistory();
    else if (action == LobbyPendingAction::Match)
        StartMatch();
    else if (!PvpNet::Session().IsOpen())
        PvpNet::LoadInfo();
}

/// The server has forgotten the search with the old link. The ticket is given back and taken again.
void UI_PvP::RestartSearch() {
    // matching stays true here, so the next successful retry comes back to this method.
    if (!ServerLink::IsConnectionAlive()) return EnsureLobbyCheckConnection();
    // StartMatch returns at once while matching is set.
    matching = false;
    StartMatch();
}

void UI_PvP::OnLobbyBackHome() {
    if (matching || PvpNet::Session().IsOpen()) {
        // Tells HandleMatchResult that the player called it off, so a voided match is not
        // announced as somebody's departure.
        localMatchCancel = true;
        PvpNet::CancelMatch(0);
    }
    if (PvpNet::Session().Active()) PvpNet::LeaveMatch();
    ReturnToIdle();
    Win_WeakConnection::Hide();
    PZ::GameDataEffective::Now().PvPQuit = false;
    ReturnToMainMenu();
}

// An open dialog wins over the rest: nothing restarts until the player taps. Otherwise a search is
// queued again, and an idle lobby reloads its info.
void UI_PvP::HandleConnectionRestoredAfterResume() {
    if (checkConnectionShown) {
        rt::Log::Info("[PvP] connection restored, waiting for player to tap retry");
    } else if (matching) {
        rt::Log::Warning("[PvP] reconnect after resume while matching, rejoin queue");
        RestartSearch();
    } else if (foundMatchId == 0 && !PvpNet::Session().IsOpen()) {
        PvpNet::LoadInfo();
    }
}

void UI_PvP::HandleReconnectTimedOut() {
    // Comes before the message, since it takes down the reconnect dialog and the matching window.
    DropDuel();
    Win_NoConnection::Show("warning_can_not_connect");
}
