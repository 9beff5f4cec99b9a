#pragma once

#include "runtime/scene/Component.h"

class ProfilePic;
namespace rt {
class UiImage;
class UiText;
}   // namespace rt

namespace PZ {

class Match;

/// What a duel shows in place of the score board: both sides' faces, colours and scores, the clock, the
/// kicks.
class DuelPanel : public rt::Component {
public:
    static void Describe(rt::Fields<DuelPanel>& saved);
    static bool IsDuel();

    void StartMatch();
    void StartLevel(int goals, const Match& match);
    /// Every frame of a duel. `score`: his own, as a server's duel tells it.
    void Follow(int score, const Match& match);
    void ShowStep(int step);

private:
    void ShowScores(int own, int opponent);

    rt::Ref<ProfilePic> pvpMyPic, pvpOppoPic;
    rt::Ref<rt::UiImage> myNation, oppoNation;
    rt::Ref<rt::UiText> pvpMyScore, pvpOppoScore, pvpCountdown, currentStep;
    int opponentsScore = 0;   // as it shows
};

}   // namespace PZ
