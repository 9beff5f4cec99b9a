#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/level/activities/Activities.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// Tells what an activity is about, and how long it runs.
class ActivityPrompt : public Common::WindowBase {
public:
    static void Describe(rt::Fields<ActivityPrompt>& saved);
    void OnOpen(const std::any& parameter) override;

protected:
    virtual Activity& Manager() const = 0;

private:
    rt::Ref<rt::Button> closeBtn, okBtn;
    rt::Ref<StringID> time;
};

/// Of the current step, what the player has been shown; outlives the windows. More waits to be counted up.
float& ShownCollection(const Activity& activity);

/// The current step of an activity that collects. Counts up what was collected since it was last seen.
class ActivityProgress : public Common::WindowBase {
public:
    static void Describe(rt::Fields<ActivityProgress>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

protected:
    virtual Activity& Manager() const = 0;

private:
    void Claim();
    void GoToBoard();
    void Refresh();
    void ShowRewards(const std::vector<CommonReward>& given);
    void ShowCount();
    float& currentCollection() const { return ShownCollection(Manager()); }

    std::vector<rt::Ref<rt::UiImage>> rewards;   // each on the plate of its slot
    std::vector<rt::Ref<rt::UiText>> rewardAmounts;
    rt::Ref<rt::Slider> progress;
    rt::Ref<rt::UiText> progressText, debugId;
    rt::Ref<rt::Object> allClearText, stepUI;
    rt::Ref<rt::Button> claimBtn, boardBtn, closeBtn;
    int targetCollection = 0, objective = 0;
};

/// A window or a panel, for one of the four.
template <class Screen, class TManager>
class OfActivity : public Screen {
protected:
    Activity& Manager() const override { return TManager::Instance(); }
};

using Win_CarnivalPrompt = OfActivity<ActivityPrompt, CarnivalManager>;
using Win_LegendaryMatchPrompt = OfActivity<ActivityPrompt, LegendaryMatchManager>;
using Win_StarTournamentPrompt = OfActivity<ActivityPrompt, StarTournamentManager>;
using Win_TeamTournamentPrompt = OfActivity<ActivityPrompt, TeamTournamentManager>;
using Win_CarnivalProgress = OfActivity<ActivityProgress, CarnivalManager>;
using Win_StarTournamentProgress = OfActivity<ActivityProgress, StarTournamentManager>;
