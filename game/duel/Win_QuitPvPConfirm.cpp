/*
 * Asks before a duel is left and keeps the sentence about the cost up to date while the question
 * stands. The opener passes the deed itself as the window's parameter; `OnOpen` binds it to the
 * confirm button.
 */
#include "game/duel/Win_QuitPvPConfirm.h"

#include "game/duel/PvpNet.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/ui/texts/StringID.h"
#include "runtime/device/AppLife.h"
#include "runtime/ui/Controls.h"

Win_QuitPvPConfirm* Win_QuitPvPConfirm::Current() {
    return Common::ViewManager::Instance().GetWindow<Win_QuitPvPConfirm>(
        Common::WindowID::Win_QuitPvPConfirm);
}

void Win_QuitPvPConfirm::Describe(rt::Fields<Win_QuitPvPConfirm>& saved) {
    saved("closeBtn", &Win_QuitPvPConfirm::closeBtn);
    saved("confirmBtn", &Win_QuitPvPConfirm::confirmBtn);
    saved("words", &Win_QuitPvPConfirm::words);
}

void Win_QuitPvPConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    // With no parameter of this type the delegate is empty. The lambda keeps its own copy.
    const auto quit = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    confirmBtn->Clicked.Add({this, [this, quit] {
                                 // Ignores a click that comes once the window is no longer open.
                                 if (!IsOpen()) return;
                                 quit();
                                 CloseWithoutAnim();
                                 // Read at the click, so it can still be set through `Current`
                                 // after opening.
                                 if (endsGame) rt::AppLife::Quit();
                             }});
    // Sets the words at once, not only with the first update.
    OnUpdate(0);
}

void Win_QuitPvPConfirm::OnUpdate(float /*deltaTime*/) {
    // Asked each frame, since the duel may kick off while the question is open; a running duel
    // goes before the cost of withdrawing.
    const char* cost = PvpNet::Session().IsRunning() ? "pvp_quit_words"
                       : PvpNet::WithdrawingCosts()  ? "pvp_withdraw_costs"
                                                     : "pvp_withdraw_free";
    if (words->Id() != cost) words->SetString(cost);
}
