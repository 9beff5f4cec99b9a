#pragma once

#include "runtime/scene/Component.h"

class ProfilePic;
class PvpSessionData;
namespace rt {
class UiImage;
class UiText;
}   // namespace rt

namespace PZ {

class GameView;
class Match;

/// What a duel shows in place of the score board: both sides' faces, colours and scores, the clock, the
/// kicks.
class DuelPanel : public rt::Component {
public:
    static void Describe(rt::Fields<DuelPanel>& saved);
    static bool IsDuel();

    void StartMatch();
    void StartLevel(const GameView& view, const Match& match);
    /// Every frame of a duel.
    void Follow(const GameView& view, const Match& match);
    void ShowStep(int step);

private:
    void ShowScores(int own, int opponent);
    /// Whoever has lost the link: his face is grey, and the seconds run until he has lost the duel.
    void ShowAbsence(const PvpSessionData& duel);

    rt::Ref<ProfilePic> pvpMyPic, pvpOppoPic;
    rt::Ref<rt::UiImage> myNation, oppoNation;
    rt::Ref<rt::UiText> pvpMyScore, pvpOppoScore, pvpCountdown, currentStep;
    rt::Ref<rt::UiText> secondsToReturn;
};

}   // namespace PZ
