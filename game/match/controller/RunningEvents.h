#pragma once

/// What the career and the live events have at stake in the match that is set up. Settlement, rewind offers
/// and the HUD ask the same questions.
namespace PZ::RunningEvents {

bool IsCareerMatch();
/// The scene has not been won before.
bool IsFrontier();
/// A first win, or any win after the career's end.
bool CountsForStreaks();
/// The jigsaw runs, has its pictures and has not given its last prize.
bool JigsawWantsCoins();
/// In a career match: the building event runs, has its pictures and is not finished.
bool IsBuilding();

/// What a player loses who gives up, by leaving, a new start or a declined rewind. The pause, the question
/// before he leaves and the offer all name this.
struct Stakes {
    bool building = false, jigsaw = false;   // the row of wins, which multiplies the points and coins of both
    bool firstTry = false;                   // the season's award for it
    bool boosts = false;                     // of this match

    bool Streak() const { return building || jigsaw; }
};
Stakes AtStake();
/// Takes it. The boosts go with the attempt.
void GiveUpStreaks();

/// Wins and defeats in a row are counted after the career's end and in legendary matches.
void CountCombo(bool won);

}   // namespace PZ::RunningEvents
