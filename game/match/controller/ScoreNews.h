#pragma once

#include <string>

#include "game/gamedata/career/Scene.h"
#include "game/match/state/MatchLevels.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

namespace PZ {

class Match;
class MatchScoreBoard;
class MatchWords;

/// What the player knows of the score. Between levels and after his last goal others play and score: he hears
/// of that when the picture is back. The controller owns it.
class ScoreNews : public rt::Referable {
public:
    /// `hud`: its routines run there.
    ScoreNews(Match& match, rt::Component& hud, MatchScoreBoard& scoreBoard, MatchWords& words);

    /// `isEntered`: afresh. Who starts over has heard how it stands.
    void StartAttempt(bool isEntered);
    /// The current one, with no more goals than he knows of.
    GameData::Level LevelAsTold() const;
    void RefreshScore();
    /// Once the level is seen. False when nothing has fallen.
    bool TellNewGoals();

    // ---- His own goal ----

    void OnWon();
    void ShowCelebration();
    /// After the last goal the clock runs on, unless others still score.
    void RunToWhistle();
    /// What others score between the player's last goal and the whistle: once his cheering is over. False
    /// when nobody does.
    bool TellLaterGoals();
    /// On its way to the final whistle.
    bool IsClockRunning() const;
    void PrepareGoalBoard();
    /// In a film: score, scorer and minute of that level's goal.
    void TellGoalAgain(const MatchLevels::Entry& played);

private:
    struct Score {
        int own = 0, theirs = 0;
    };
    rt::Routine TellGoals(Score before);
    static std::string WordsForGoals(const GameData::Level& level, Score before);
    void ShowOnBoard(const GameData::Level& level);

    Match& match;
    rt::Component& hud;
    rt::Ref<MatchScoreBoard> scoreBoard;
    MatchWords& words;
    Score told;
    bool othersScoreLater = false;   // without the player, before the whistle; not told yet
};

}   // namespace PZ
