#pragma once

#include <vector>

#include "game/match/windows/result/BaseDebriefing.h"
#include "game/ui/texts/StringID.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// The result of a won match, below its last cutscene: the stars, the news, the way on. With the parameter 1
/// it counts the coins of a daily challenge instead.
class Win_Debriefing : public BaseDebriefing {
public:
    static void Describe(rt::Fields<Win_Debriefing>& saved);

    void OnOpen(const std::any& parameter) override;
    /// A video has tripled the coins of a camp match.
    void OnTripleReward();

private:
    void Destroyed() override { seq.Kill(); }
    void OnLeft() override;

    void ShowLevel();
    void ShowStars(bool asCoins);
    void ShowCoins();
    void ShowCampReward();
    void TellWhereCoinsAre();
    void LeaveRowToNext();
    void ShowPlainStars();
    void BindButtons();
    void ShowNews();

    void PlayStarAnimation(int count);
    void Reveal(rt::UiImage& star, size_t burst);
    rt::Routine IncreaseCoin(int final);
    rt::Routine SoundStars(int count);
    void OfferRecording();
    void OpenSettlement();
    void Continue();

    rt::Ref<rt::Button> GotoMainmenu, GotoSelectLevel, continueBtn, moreBtn;
    rt::Ref<rt::Object> bg, starStage, stage, exp, Buttons, hardMark, superhardMark;
    rt::Ref<rt::Object> starSlots;   // outlines of the stars that there were to win
    rt::Ref<rt::UiImage> extraStar, starL, starM, starR;
    rt::Ref<rt::UiImage> starLight;                  // flashes behind each star
    std::vector<rt::Ref<rt::Object>> starParticle;   // burst when shown: left or single, right, middle
    rt::Ref<StringID> level;
    rt::Ref<rt::UiText> newsStr;

    int finalStar = 0, recordStar = 0;
    /// Read before leaving, which sets the career up again.
    enum class Series { None, Chapter, Minigame } goesOn = Series::None;
    rt::Tween seq;
};
