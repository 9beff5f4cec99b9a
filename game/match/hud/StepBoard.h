#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Slider;
class UiText;
}   // namespace rt

namespace PZ {

/// Kicks and goals that are left, and the bar of rating stars, for matches that count steps. It is kept up to
/// date, but no mode shows it today.
class StepBoard : public rt::Component {
public:
    static void Describe(rt::Fields<StepBoard>& saved);

    void StartMatch(int steps, const std::array<int, 3>& starScores, bool hasExtraStar);
    void ShowScore(int score);
    void ShowGoals(std::string_view goals);

private:
    rt::Ref<rt::UiText> remainSteps, remainGoals;
    rt::Ref<rt::Slider> ratingStarScore;
    /// Three by score and the buff's, each on a parent that is placed.
    std::vector<rt::Ref<rt::Object>> ratingStars;
};

}   // namespace PZ
