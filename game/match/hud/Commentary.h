#pragma once

#include <string>
#include <vector>

#include "game/match/driver/Comment.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

namespace rt {
class UiText;
}

namespace PZ {

/// Shows the commentator's words: "Great pass!", "Goal!". A flag chooses among three looks: words that float
/// over the pitch, the banners of today, and the classic strip. A new text replaces the one on show. Banners
/// share their place with the written line and the words under `LastDitchBar`: one of them shows at a time.
class Commentary : public rt::Component {
public:
    using Kind = Comment::Kind;

    static void Describe(rt::Fields<Commentary>& saved);

    /// `player` is none for the ball. `lingers`: the player is aiming and has time to read.
    void Show(const std::string& text, Kind kind, rt::Object* player, bool lingers);
    /// The player has the ball again: what went wrong before is no news any more.
    void OnAsked();
    /// The banner on show stays until the next one.
    void Keep();
    void Hide();
    /// A banner is on show.
    bool IsSpeaking() const;

private:
    void Created() override;
    void LateUpdate() override;
    void ShowFloating(const std::string& text, Kind kind, rt::Object* player);
    void ShowGoalBanner(const std::string& text);
    void ShowBanner(const std::string& text, Kind kind, bool lingers);
    void ShowClassic(const std::string& text, Kind kind);
    void Stamp(rt::Object& banner, rt::Object& stamped, float stays);
    void FitToScreen();

    struct Banner {
        rt::Ref<rt::Object> plate;
        float y, height;   // as laid out
    };
    std::vector<Banner> banners;
    rt::Ref<rt::Object> plot;        // the commentator's written line
    rt::Ref<rt::Object> lastDitch;   // in the same place, when a ball is lost
    rt::Ref<rt::Object> commentary, commentaryNew, commentaryNewGoal, goalRainbow;
    rt::Ref<rt::UiText> commentaryText, commentaryNewText, goalRainbowText;
    std::vector<rt::Ref<rt::UiText>> commentaryNewGoalTexts;   // its shadow, then the word
    rt::Ref<rt::Object> commentaryBall;                        // the floating text that has no player
    Kind kind = Kind::Good;                                    // of the banner on show
    rt::Tween motion;
};

}   // namespace PZ
