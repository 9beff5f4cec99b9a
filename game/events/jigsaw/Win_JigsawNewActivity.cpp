/*
 * Opens the announcement and logs it with the player's progress. The main button closes the window
 * before it runs the opener's delegate, while the other button just closes.
 */
#include "game/events/jigsaw/Win_JigsawNewActivity.h"

#include "game/foundation/log/EventLog.h"
#include "game/net/save/GameProgress.h"

void Win_JigsawNewActivity::Describe(rt::Fields<Win_JigsawNewActivity>& saved) {
    saved("closeBtn", &Win_JigsawNewActivity::closeBtn);
    saved("continueBtn", &Win_JigsawNewActivity::continueBtn);
}

void Win_JigsawNewActivity::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto start = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    CloseOnClick(closeBtn);
    continueBtn->Clicked.Add({this, [this, start] {
                                  // A click on a window that is already closed must not run
                                  // `start` again.
                                  if (!IsOpen()) return;
                                  Close();
                                  start();
                              }});
    EventLog::LogEvent("jigsaw_start", "player_level", GameProgress::Progress());
}
