/*
 * Sends a player's like or dislike of a level, and any written comment, to the server. A vote
 * hides both marks until the next level start shows them again. The comment field is hidden at
 * first, toggled by ShowCommentInput, and passes its text to SendComment when editing ends.
 */
#include "game/match/reports/LevelReview.h"

#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/link/GameConnection.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "runtime/device/Profile.h"

void LevelReview::Describe(rt::Fields<LevelReview>& saved) {
    saved("_like", &LevelReview::_like);
    saved("_diss", &LevelReview::_diss);
    saved("_commentBtn", &LevelReview::_commentBtn);
    saved("_comment", &LevelReview::_comment);
    saved.Method("OnLike", &LevelReview::OnLike);
    saved.Method("ShowCommentInput", &LevelReview::ShowCommentInput);
    saved.Method("ShowButtons", &LevelReview::ShowButtons);
    saved.Method("HideButtons", &LevelReview::HideButtons);
}

void LevelReview::Start() {
    if (PZ::Match* match = PZ::Match::GetMatch())
        match->OnLevelStartEvent.AddListener({this, [this](int) { SetMarks(true); }});
    _comment->Ended.Add(this, &LevelReview::SendComment);
    ui::Show(_comment, false);
}

void LevelReview::SetMarks(bool shown) {
    ui::Show(_like, shown);
    ui::Show(_diss, shown);
}

void LevelReview::SetButtons(bool shown) {
    SetMarks(shown);
    ui::Show(_commentBtn, shown);
}

void LevelReview::OnLike(bool like) {
    Srv::LevelMark mark;
    mark.set_levelid(PZ::MatchLevels::CurrentLevelId());
    mark.set_device(rt::Profile::Current().deviceName);
    mark.set_like(like);
    GameConnection::IgnoreFail().Send(Srv::LEVEL_MARK, mark);
    SetMarks(false);
}

void LevelReview::ShowCommentInput() {
    ui::Show(_comment, !ui::IsShown(_comment));
    // Kept for SendComment, so a comment typed across a level change still goes to the level that
    // was current when the field was last toggled. OnLike needs no such copy, as it sends at once.
    _levelid = PZ::MatchLevels::CurrentLevelId();
}

void LevelReview::SendComment(const std::string& text) {
    // An empty text sends nothing and leaves the field as it is.
    if (text.empty()) return;
    const rt::Profile& device = rt::Profile::Current();
    Srv::LevelReview review;
    review.set_levelid(_levelid);
    review.set_device(device.deviceName == "<unknown>" ? device.model : device.deviceName);
    review.set_comment(text);
    GameConnection::IgnoreFail().Send(Srv::LEVEL_REVIEW, review);
    // Cleared as well as hidden, so the next comment starts blank.
    _comment->SetText("");
    ui::Show(_comment, false);
}
