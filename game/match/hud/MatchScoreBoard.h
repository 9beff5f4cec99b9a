#pragma once

#include <array>

#include "game/gamedata/career/Scene.h"
#include "runtime/core/Delegate.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

namespace rt {
class UiText;
}

namespace PZ {

/// Clubs, score and minute at the top of the HUD. The home side stands on the left.
class MatchScoreBoard : public rt::Component {
public:
    using Colors = std::array<rt::Color, 2>;

    /// Trainings, duels, camp matches and minigames have none.
    static bool IsAllowed();

    void Show(const GameData::Level& level, const Colors& own, const Colors& opponent);
    void ShowGoal(const GameData::Level& level, bool isOwnSide);
    /// What has been scored since the last level: the board stood at the old score until now.
    void ShowNewScore(const GameData::Level& level);
    /// Others still score without the player, after his goal of this level.
    static bool OthersScoreAfter(const GameData::Level& level);
    /// After the last goal the clock runs on to the whistle, and those goals come in: `othersScored` when the
    /// last of them is there.
    void RunToWhistle(const GameData::Level& level, rt::Delegate<> othersScored);
    bool IsRunning() const { return clock.IsAlive(); }
    /// Out of the picture and back.
    void TweenScoreBoard(bool moveIn, rt::Delegate<> moveInCallback = {});

private:
    void ShowSide(bool isLeft, std::string_view club, int score, const Colors& colors);
    void ShowScore(bool isLeft, int score);   // a new one
    void ShowClock(const GameData::Level& level);
    rt::UiText& TimeLabel() const;
    rt::Object& ScoreLabel(bool isLeft) const;

    rt::Tween s, clock;
};

}   // namespace PZ
