#pragma once

#include "game/events/camp/UI_CampPanel.h"
#include "game/events/daily/DailyOffer.h"
#include "game/events/ladder/UI_BadgePopup.h"
#include "game/events/ladder/UI_LadderBar.h"

class UI_Confetti;
class Win_MatchInfo;

/// What the poster before a match shows more for the daily challenge: which way it starts today, and the
/// ladder, into which it counts the coins of the last win and whose steps it pays.
///
/// It lies hidden in every poster; the template binds `Open` and `ChooseSide` to that window.
class UI_DailyChallengePanel : public rt::Component {
public:
    static void Describe(rt::Fields<UI_DailyChallengePanel>& saved);

    void Open();
    /// `suggested`: 0 for camp A, 1 for camp B.
    void ChooseSide(int suggested);

private:
    Win_MatchInfo& Poster() const;
    void ShowOffer();
    void ShowSeason();
    void OnVideo(bool wasTicket);
    void OnMissions();

    // The ladder
    void RefreshItem(bool first);
    void CountOn() { StartCoroutine(IncreaseProgress(false)); }
    rt::Routine IncreaseProgress(bool first);
    void ShowPrize(std::shared_ptr<rt::Sprite> prize, const char* titleId);
    void CoinAnimation(int count);
    void LargeAnim();
    void SetInteractable(bool value);

    rt::Ref<StringID> Scene, challengeStr, remainTime;
    rt::Ref<rt::UiText> Time, challengeLevel;
    rt::Ref<rt::Button> startBtn, videoStart, missionsBtn;
    rt::Ref<rt::Object> timeBtn, endBtn;   // marks in the place of the button
    rt::Ref<rt::Object> coin;              // its copies fly to it
    rt::Ref<UI_LadderBar> dailyChallengeProgress;
    rt::Ref<rt::UiImage> challengeBonus;
    rt::Ref<UI_Confetti> lightMask;   // greets the next prize
    rt::Ref<UI_BadgePopup> badge;
    rt::Ref<UI_CampPanel> pkMode;

    DailyOffer offer;
};
