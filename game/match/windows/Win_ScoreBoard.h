#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;
class UI_Crest;

/// Who plays whom, at the top of the screen; after the match the final score. The home side stands left.
/// Its parameter is a `ScoreBoardType`.
class Win_ScoreBoard : public Common::WindowBase {
public:
    enum class ScoreBoardType { Opening, Cinematics, PostGame };
    static void Describe(rt::Fields<Win_ScoreBoard>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    void ShowTeams();
    void ShowScore(ScoreBoardType type);
    void ShowCamps();

    rt::Ref<rt::UiBox> board;   // hangs below the notch
    rt::Ref<rt::UiText> competitionName, team0, team1, score;
    rt::Ref<rt::UiGraphic> color00, color01, color10, color11;   // side, then main or second colour
    rt::Ref<rt::Object> top, bg1;
    rt::Ref<rt::Object> normalBoard, pkBoard;

    // The final whistle: the score becomes the headline.
    rt::Ref<rt::Object> finalBoard;
    rt::Ref<rt::UiText> finalScore0, finalScore1;
    rt::Ref<StringID> penalties;
    rt::Ref<UI_Crest> crest0, crest1;
    rt::Ref<rt::Object> own0, own1;   // underlines the player's

    // The camp match
    rt::Ref<rt::Slider> slider;
    rt::Ref<rt::UiImage> nation0, nation1;
    rt::Ref<UI_Crest> uniform, uniform1;
    rt::Ref<rt::UiGraphic> team0Main, team1Main;
    rt::Ref<rt::UiText> score0, score1;
};
