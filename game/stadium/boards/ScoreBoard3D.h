#pragma once

#include <string_view>

#include "runtime/scene/Component.h"

namespace rt {
class TextMesh;
}

/// The scoreboard that stands in a ground. The match writes to it whether the ground has one or not. Duels
/// and shoot-outs count otherwise: there it hides.
class ScoreBoard3D : public rt::Component {
public:
    static void Describe(rt::Fields<ScoreBoard3D>& saved);

    static bool ScoreBoardExist();
    static void SetHomeScore(int score);
    static void SetGuestScore(int score);
    static void SetTime(std::string_view text);

private:
    void Enabled() override;
    static void Write(rt::Ref<rt::TextMesh> ScoreBoard3D::*label, std::string_view text);

    rt::Ref<rt::TextMesh> homeScoreText, guestScoreText, timeText;
};
