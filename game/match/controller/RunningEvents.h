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
/// And a defeat would end the streak that multiplies its points.
bool HasBuildingStreak();
/// Leaving would end the streak that multiplies the jigsaw's coins.
bool HasJigsawStreak();
/// A defeat would cost the season's award for winning at the first try.
bool RisksFirstClear();

/// What a player loses who gives up. He is told before.
struct Stakes {
    bool streak = false, firstTry = false;
};
Stakes AtStake();
/// He has given up: a declined rewind, a new start, the game closed in the middle of the match.
void GiveUpStreaks();

/// Wins and defeats in a row are counted after the career's end and in legendary matches.
void CountCombo(bool won);

}   // namespace PZ::RunningEvents
