/*
 * Shows the steps and goals left, and a score bar with stars standing along it. StartMatch sets
 * the bar's range and must come before ShowScore, which only moves the value within it.
 */
#include "game/match/hud/StepBoard.h"

#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiText.h"

namespace PZ {

void StepBoard::Describe(rt::Fields<StepBoard>& saved) {
    saved("remainSteps", &StepBoard::remainSteps);
    saved("remainGoals", &StepBoard::remainGoals);
    saved("ratingStarScore", &StepBoard::ratingStarScore);
    saved("ratingStars", &StepBoard::ratingStars);
}

void StepBoard::StartMatch(int steps, const std::array<int, 3>& starScores, bool hasExtraStar) {
    remainSteps->SetText(std::to_string(steps));
    const auto full = static_cast<float>(starScores[2]);
    ratingStarScore->SetRange(0, full);
    ratingStarScore->SetValue(0);
    for (const int star : {0, 1, 2}) {
        // The third star's score is the full bar: scores of 100, 200 and 400 put the stars at
        // 0.25, 0.5 and 1. A full score of zero puts them all at 0 instead of dividing by it.
        const rt::Vec2 anchor{full > 0 ? static_cast<float>(starScores[star]) / full : 0, 0.5f};
        rt::UiBox::Of(*ratingStars[star]->Parent()).SetAnchors(anchor, anchor);
    }
    // The parent shows whether a fourth star can be won at all; the star on it stays off at the
    // start.
    ratingStars[3]->Parent()->SetActive(hasExtraStar);
    ratingStars[3]->SetActive(false);
}

void StepBoard::ShowScore(int score) {
    ratingStarScore->SetValue(static_cast<float>(score));
}

void StepBoard::ShowGoals(std::string_view goals) {
    remainGoals->SetText(goals);
}

}   // namespace PZ
