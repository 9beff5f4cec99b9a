#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"

/// Lets whoever plays a level tell the server what he thinks of it: one mark for each start of the level, and
/// written comments. It lies among the developer's controls of the match's screen.
class LevelReview : public rt::Component {
public:
    static void Describe(rt::Fields<LevelReview>& saved);

    void OnLike(bool like);
    /// Hides it when it shows.
    void ShowCommentInput();
    void ShowButtons() { SetButtons(true); }
    void HideButtons() { SetButtons(false); }

private:
    void Start() override;
    void SetButtons(bool shown);
    void SetMarks(bool shown);
    void SendComment(const std::string& text);

    rt::Ref<rt::Button> _like, _diss, _commentBtn;
    rt::Ref<rt::TextField> _comment;
    int _levelid = 0;   // when the comment was begun
};
