#pragma once

#include <optional>

namespace PZ {

class GameView;

/// All that a match pays: the stars that are due, what was collected on the pitch, goals and assists,
/// records, rows of wins, coins, and the way on. Whoever changes a reward does it here.
///
/// A win is booked and saved as soon as the player sees it, so that nothing can take it from him while they
/// celebrate. What the ball takes after that is added, until the result shows. The controller owns it. It
/// opens no window.
class WinSettlement {
public:
    explicit WinSettlement(GameView& view) : view(view) {}

    // ---- When: further calls of an attempt only add the stars that were taken since ----

    /// The winning goal is seen, or the player leaves the game after it. Nothing before the match is decided.
    void Book();
    /// The engine has ended a level with success. Books a saved penalty, or a lesson without a goal.
    void EndLevel();
    /// The ball has taken one. Nothing while the match is not booked.
    void BookLateStar();
    /// The result may show. Books a duel, which nothing decides before.
    void Finish();
    void StartOver();

    // ---- What was collected on the pitch ----

    /// What was taken in the level that has just been won counts for the match. A second call adds nothing.
    static void CountCollected();
    static void DropCollected();

    // ---- The stars ----

    struct Stars {
        int match = 1;
        int record = 1;   // the scene's best, this match included
    };
    static constexpr int crown = 4;   // as a count, under the rule that grades the steps
    /// Of the match as it stands. `view`: none outside a match.
    static Stars CountStars(const GameView* view);

    /// A video after a camp match pays its coins twice more.
    static int CoinsByVideo(int coins) { return coins * 2; }
    static void AddDailyCoins(int more);

    /// The steps of a first booking. Saves nothing.
    void Settle(Stars stars) const;

private:
    void BookWhatIsNew();
    void SaveCollected() const;
    void AddStars(Stars stars, int more) const;

    void RecordCareerWin(int recordStar) const;
    void RaiseStreaks() const;
    void MoveOn(int stars) const;
    void FinishDailyChallenge(int coins) const;
    void RecordDay() const;
    void RecordGoals() const;

    GameView& view;
    std::optional<int> bookedStars;   // none until the win is booked
    bool isFinished = false;          // nothing is added any more
    bool wasWriteFailing = false;     // before the win was booked
};

}   // namespace PZ
