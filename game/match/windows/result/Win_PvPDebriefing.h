#pragma once

#include <memory>

#include "game/match/windows/result/BaseDebriefing.h"

class ProfilePic;
class PvPTierInfo;
class StringID;
class UI_Confetti;
namespace rt {
class Animator;
class Slider;
class UiImage;
class UiText;
}   // namespace rt
namespace Srv {
class PvpMatchResult;
}

/// The result of a duel: both scores, and what has become of the player's rank. Match and lobby may both hear
/// of it; whoever wins `PvpLobbyLink::ClaimOpen` opens the window.
class Win_PvPDebriefing : public BaseDebriefing {
public:
    static void Describe(rt::Fields<Win_PvPDebriefing>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void ShowPlayers();
    void ShowBackground();
    void SetPoints(int value);
    void ApplyRankSprites();
    void ShowRankAfter(int stars);
    int RankChange() const;   // above 0: promoted
    rt::Routine CoPlayPvpSettlement();
    void PlayStarStep(int index, bool isGained);
    void OnContinue();

    rt::Ref<rt::UiText> myScoreText, oppoScoreText, myName, oppoName, pointsText;
    rt::Ref<StringID> outcome;
    rt::Ref<rt::Object> opponentLeft;   // why an equal score, or a lower one, has won
    rt::Ref<rt::Button> continueBtn;
    rt::Ref<ProfilePic> myProfile, myProfileBig, oppoProfile;
    rt::Ref<rt::UiImage> myNation, oppoNation;
    rt::Ref<PvPTierInfo> tierInfo;
    rt::Ref<rt::UiImage> rank1, rank2, rank3;   // after a fall, before, after a rise
    rt::Ref<rt::Animator> rankAnimator, eliteStarAnimator;
    rt::Ref<UI_Confetti> sliderAnim;
    rt::Ref<rt::Slider> points;

    std::shared_ptr<const Srv::PvpMatchResult>
        result;   // its own copy: leaving the match wipes the session's
};
