#pragma once

#include <array>

#include "game/foundation/windows/WindowBase.h"
#include "game/match/buffs/BuffSlots.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class UI_ClubSide;

/// The poster before a match: competition, both clubs, the story, and the button that starts it.
///
/// The opener has set the match up, listens to `OnStartMatch`, closes the window and loads. A daily challenge
/// may hand over an `rt::Delegate<>`, which runs half a second after the close button.
class Win_MatchInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_MatchInfo>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    /// Out of sight until the other window closes; then the start button works again.
    void HideBehind(Common::WindowBase* other);
    /// For who has set the match up after the start button: a camp has been chosen.
    void StartNow();

    rt::Callbacks<> OnStartMatch;              // once
    bool diableChooseMatchSideClose = false;   // sic

private:
    enum Side { Home, Away };
    enum CampChoice { Free, First, Second, Drawn };   // what a daily scene says of it
    template <class T>
    using BySide = std::array<rt::Ref<T>, 2>;

    // What it shows
    void ChooseTitle();
    void ShowLegendaryTitle();
    void ShowTitle();
    void ShowStage();
    void RefreshHeroGoalPanel();
    void ShowClubs();
    void ShowFlags(Side mine, Side theirs);
    void ShowBuffs();
    void ShowStory();

    // What it does
    void OnStartButton();
    void StartDailyChallenge();
    void TakeStartBack();
    void OnCloseButton();

    rt::Ref<rt::Button> closeBtn, startBtn, videoStart, timeBtn, endBtn;
    rt::Ref<rt::Object> startBtnExtra, videoStartExtra, timeBtnExtra, endBtnExtra;
    rt::Ref<StringID> Scene, Season;
    rt::Ref<rt::UiText> Competition, CompetitionInfo;   // the title and the line below it
    rt::Ref<rt::UiText> Competition1, CompetitionInfo1, Competition3, CompetitionInfo3, Competition5,
        CompetitionInfo5;   // the same in the looks of events
    rt::Ref<rt::UiText> Time, commentStr, heroGoalText;
    BySide<UI_ClubSide> sides;
    rt::Ref<UI_ClubSide> trainingSide;   // in place of both
    rt::Ref<rt::UiText> trainingTeam;
    BySide<StringID> IsHome;
    BySide<rt::UiText> Team;
    BySide<rt::UiImage> Flag;
    rt::Ref<rt::Object> extraPanel, buffPanel, loadingMask, training, hardMark, superhardMark, heroGoalPanel;
    BuffSlots buffs;
    rt::BoundCall openDailyPanel, chooseSide;   // of the daily challenge's panel

    rt::Delegate<> after;
    bool dailyChallenge = false;
    int camp = 0;   // of the daily challenge: where he stands on the poster, until he chooses another
    bool startClicked = false;
};
