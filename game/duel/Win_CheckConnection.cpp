/*
 * Runs the dialog of a lost link, whose answers live in a static beside the window and not in it.
 * Callers can therefore swap them while it is open. `Show` opens the window if need be and stores
 * the answers; from then on each frame picks the words from the duel's session and the state of
 * the link. A button looks up its answer only when it is pressed, and `Hide` clears everything.
 */
#include "game/duel/Win_CheckConnection.h"

#include "game/duel/PvpNet.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/ServerLink.h"
#include "game/net/link/ServerTrouble.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Statics.h"

namespace {

constexpr const char* checkConnectionId = Common::WindowID::Win_CheckConnection;

struct ConnectionDialog {
    rt::Delegate<> backHomeHandler, retryHandler;
    bool matchRoot = false;
};
// Outlives the window. `matchRoot` is read only when the window opens, so it has to be set before
// `Show`.
rt::Static<ConnectionDialog> connectionDialog;

// Runs each frame, so the text is set only when its id changes.
void SetOnce(const rt::Ref<StringID>& label, std::string_view id, std::string_view place = {}) {
    if (label->Id() != id) label->SetString(std::string(id), {std::string(place)});
}

}   // namespace

void Win_CheckConnection::Describe(rt::Fields<Win_CheckConnection>& saved) {
    saved("backHomeBtn", &Win_CheckConnection::backHomeBtn);
    saved("retryBtn", &Win_CheckConnection::retryBtn);
    saved("words", &Win_CheckConnection::words);
    saved("retryWords", &Win_CheckConnection::retryWords);
}

bool Win_CheckConnection::IsShowing() {
    return Common::ViewManager::Exists() && Common::ViewManager::Instance().IsWindowOpen(checkConnectionId);
}

void Win_CheckConnection::Show(rt::Delegate<> onBackHome, rt::Delegate<> onRetry) {
    if (!IsShowing())
        Common::ViewManager::Instance().OpenWindow(
            checkConnectionId, {.onTop = true, .alwaysMatchWidth = connectionDialog->matchRoot});
    SetHandlers(std::move(onBackHome), std::move(onRetry));
}

void Win_CheckConnection::SetHandlers(rt::Delegate<> onBackHome, rt::Delegate<> onRetry) {
    connectionDialog->backHomeHandler = std::move(onBackHome);
    connectionDialog->retryHandler = std::move(onRetry);
}

// Clears the state even when no window is open. The layer goes with it: `SetMatchRoot` is needed
// again before the next `Show`.
void Win_CheckConnection::Hide() {
    *connectionDialog = {};
    if (IsShowing()) Common::ViewManager::Instance().CloseWindow(checkConnectionId);
}

void Win_CheckConnection::SetMatchRoot(bool enabled) {
    // The new value is stored in any case. The answers stay, but the window comes back only with
    // another `Show`.
    if (std::exchange(connectionDialog->matchRoot, enabled) != enabled && IsShowing())
        Common::ViewManager::Instance().CloseWindow(checkConnectionId, false);
}

void Win_CheckConnection::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_QuitPvPConfirm, false);
    ui::OnClick(backHomeBtn, this, &Win_CheckConnection::OnBackHome);
    ui::OnClick(retryBtn, this, &Win_CheckConnection::OnRetry);
}

void Win_CheckConnection::Update() {
    // Each frame, because a window opened later would otherwise lie above it.
    Owner().SetAsLastSibling();
    TellHowServerIs();
}

/// Attempts fail or succeed while it is open. A link that is up says nothing yet about a duel that runs.
void Win_CheckConnection::TellHowServerIs() {
    const PvpSessionData& duel = PvpNet::Session();
    if (duel.IsOpen() && duel.IsWaiting()) return SetOnce(words, "check_connection_off");
    // While a duel runs, a living link is not enough: the last state must also be younger than
    // `FreshState`.
    const bool isAnswering =
        ServerLink::IsConnectionAlive() &&
        (!duel.IsRunning() || duel.SecondsSinceStateRealtime() < PvpSessionData::FreshState);
    // Stays true once set. If the link is up from the start, the words are left as they are and
    // the button offers a retry; after one silent frame, the next answer counts as a return and
    // the button offers to go on.
    wasSilent |= !isAnswering;
    const bool isBack = isAnswering && wasSilent;
    SetOnce(retryWords, isBack ? "check_connection_go_on" : "check_connection_retry");
    if (isAnswering) return isBack ? SetOnce(words, "check_connection_back") : void();
    const auto trouble = duel.IsRunning() ? std::nullopt : ServerTrouble::Now();
    trouble ? SetOnce(words, trouble->id, trouble->place) : SetOnce(words, "check_connection_words");
}

void Win_CheckConnection::OnBackHome() {
    if (!IsOpen()) return;
    // Copied first, since `Hide` empties the static. Hiding comes before the call, so that a
    // dialog which the handler shows anew keeps its answers.
    const rt::Delegate<> backHome = connectionDialog->backHomeHandler;
    Hide();
    backHome();
}

void Win_CheckConnection::OnRetry() {
    if (!IsOpen()) return;
    // Locks the button before the handler runs, as that may already hide the dialog.
    StartCoroutine(CoolDown());
    ServerTrouble::TryAgain();
    const rt::Delegate<> retry = connectionDialog->retryHandler;   // it may hide the dialog
    retry();
}

rt::Routine Win_CheckConnection::CoolDown() {
    retryBtn->SetInteractable(false);
    co_await rt::RealSeconds(RetryAttemptSeconds);
    retryBtn->SetInteractable(true);
}
