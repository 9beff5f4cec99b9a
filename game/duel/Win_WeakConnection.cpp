/*
 * Opens and closes the hint of a slow server, and gives way to the dialog of a lost link. The
 * chosen layer is kept in a static, because it is needed before a window exists.
 */
#include "game/duel/Win_WeakConnection.h"

#include "game/duel/Win_CheckConnection.h"
#include "game/duel/WindowID.h"
#include "game/foundation/windows/ViewManager.h"
#include "runtime/core/Statics.h"

namespace {

constexpr const char* weakConnectionId = Common::WindowID::Win_WeakConnection;
rt::Static<bool> hintMatchRoot;

}   // namespace

bool Win_WeakConnection::IsShowing() {
    return Common::ViewManager::Exists() && Common::ViewManager::Instance().IsWindowOpen(weakConnectionId);
}

void Win_WeakConnection::Show() {
    if (IsShowing() || Win_CheckConnection::IsShowing()) return;
    Common::ViewManager::Instance().OpenWindow(weakConnectionId,
                                               {.onTop = true, .alwaysMatchWidth = *hintMatchRoot});
}

void Win_WeakConnection::Hide() {
    if (IsShowing()) Common::ViewManager::Instance().CloseWindow(weakConnectionId);
}

void Win_WeakConnection::SetMatchRoot(bool enabled) {
    // Stores the layer even if nothing shows, for the next `Show`. An open hint has to be closed
    // and opened again, as the layer is passed only on opening.
    if (std::exchange(*hintMatchRoot, enabled) == enabled || !IsShowing()) return;
    Hide();
    Show();
}

void Win_WeakConnection::Update() {
    Owner().SetAsLastSibling();
}
