#pragma once

#include "game/online/activities/ActivityWindows.h"

/// The entry of one activity on the main menu: seen while it is offered, with the time left. It leads to the
/// steps or to the board. On an empty screen it opens an ended round once by itself, and announces the
/// running one when no entry has such a result in this visit.
class UI_Activity : public rt::Component {
public:
    static void Describe(rt::Fields<UI_Activity>& saved);

protected:
    virtual Activity& Manager() const = 0;
    virtual bool IsOffered() const { return Manager().Available(); }

private:
    void Start() override;
    void Update() override;
    void AutoRefresh();
    bool MayInterrupt() const;
    bool HasResults() const;
    void OpenProgress();
    void OpenActivity();
    bool OpenLeaderboardForClaim(bool manualClick);

    rt::Ref<rt::Object> _UIPanel, progressUI, collectingHint, rankingUI, noConnection, rewardHint;
    rt::Ref<rt::Button> _progressButton, _leaderboardButton;
    rt::Ref<rt::UiText> time, rewardCount;
    rt::Ref<rt::UiText> collected;   // towards the current step
    rt::Ref<rt::UiText> rank;        // not every panel has one
    bool everOpened = false;
    float untilRefresh = 0;   // s
};

using UI_Carnival = OfActivity<UI_Activity, CarnivalManager>;
using UI_StarTournament = OfActivity<UI_Activity, StarTournamentManager>;
using UI_TeamTournament = OfActivity<UI_Activity, TeamTournamentManager>;

class UI_LegendaryMatch : public OfActivity<UI_Activity, LegendaryMatchManager> {
    bool IsOffered() const override;
};
