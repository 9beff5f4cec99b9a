/*
 * Passes the score and time of a match to the text labels of the board that was enabled last. That
 * board is held in a static reference, so the static setters need no object from their caller.
 */
#include "game/stadium/boards/ScoreBoard3D.h"

#include <string>

#include "game/gamedata/GameDataEffective.h"
#include "runtime/core/Statics.h"
#include "runtime/text/TextMesh.h"

static rt::Static<rt::Ref<ScoreBoard3D>> scoreBoard;

void ScoreBoard3D::Describe(rt::Fields<ScoreBoard3D>& saved) {
    saved("homeScoreText", &ScoreBoard3D::homeScoreText);
    saved("guestScoreText", &ScoreBoard3D::guestScoreText);
    saved("timeText", &ScoreBoard3D::timeText);
}

/// Only its children hide: a root that is switched off would stay so when the ground is shown again.
void ScoreBoard3D::Enabled() {
    *scoreBoard = this;
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // Also switches the children back on when an ordinary match follows a duel or shoot-out.
    for (rt::Object* part : Owner().Children()) part->SetActive(!match.InPvP && !match.PKMode());
}

bool ScoreBoard3D::ScoreBoardExist() {
    return scoreBoard->Get() != nullptr;
}

void ScoreBoard3D::Write(rt::Ref<rt::TextMesh> ScoreBoard3D::*label, std::string_view text) {
    // The member pointer chooses the label. Without a board, or with that label unset, the text is
    // dropped silently.
    if (const ScoreBoard3D* board = scoreBoard->Get(); board && board->*label) (board->*label)->SetText(text);
}

void ScoreBoard3D::SetHomeScore(int score) {
    Write(&ScoreBoard3D::homeScoreText, std::to_string(score));
}

void ScoreBoard3D::SetGuestScore(int score) {
    Write(&ScoreBoard3D::guestScoreText, std::to_string(score));
}

void ScoreBoard3D::SetTime(std::string_view text) {
    Write(&ScoreBoard3D::timeText, text);
}
