/*
 * Builds the list of ladder steps when the window opens, one copied row for each, and marks those
 * that the coins have reached. The same pass counts rows and reached steps; from these two numbers
 * follow the slider's value, the height of the content and how far it is scrolled. In training the
 * coins come from a separate saved value, while the steps stay those of the daily ladder.
 */
#include "game/events/daily/Win_Missions.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/events/daily/DailyLook.h"
#include "game/events/ladder/Ladder.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/ScrollView.h"

void Win_Missions::Describe(rt::Fields<Win_Missions>& saved) {
    saved("closeBtn", &Win_Missions::closeBtn);
    saved("missionOrigin", &Win_Missions::missionOrigin);
    saved("slider", &Win_Missions::slider);
    saved("scrollRect", &Win_Missions::scrollRect);
    saved("currentProgress", &Win_Missions::currentProgress);
}

void Win_Missions::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // A parameter that is absent or not a bool counts as false.
    isTraining = TryParameterAs<bool>(parameter).value_or(false);
    CloseOnClick(closeBtn);
    const Ladder ladder = Ladder::Daily();
    const BonusLadder steps = ladder.Steps();
    const int coins = isTraining ? EasySave::GetInt(saveKey::dailyTrainingCoins, 0) : ladder.Collected();
    // Floats, because both numbers enter divisions below that must keep their fractions.
    float reached = 0, rows = 0;
    for (const DailyChallengeBonus& step : steps) {
        AddRow(step, static_cast<int>(rows++), coins >= step.Progress);
        if (coins >= step.Progress) ++reached;
    }

    const Ladder::Stretch stretch = ladder.NextStretch();
    currentProgress->SetText(stretch.Label(coins));
    rt::UiBox& track = rt::UiBox::Of(slider->Owner());
    const float rowHeight = missionOrigin->Size().y;
    track.SetHeight(rows * rowHeight);
    // With 5 rows, 2 reached and half of the next stretch done, the value is 2.5 / 5 = 0.5. An
    // empty ladder takes the other branch, which avoids a division by zero.
    slider->SetValue(reached < rows ? (reached + stretch.CalcProgress(coins)) / rows : 1);

    rt::UiBox& content = *scrollRect->content;
    // Leaves room for one row more than there are, plus the track's offset from the top. 5 rows of
    // 100 and an offset of -50 make 650.
    content.SetHeight((rows + 1) * rowHeight - track.AnchoredPosition().y);
    const float hidden = std::max(content.Size().y - content.ParentBox()->Size().y, 0.f);
    // Scrolls in proportion to the steps reached: with 250 hidden and 2 of 5 rows reached, by 250
    // * 2 / 6, about 83. A list that fits has nothing hidden and stays at 0.
    content.SetAnchoredPosition({0, hidden * reached / (rows + 1)});
}

void Win_Missions::AddRow(const DailyChallengeBonus& step, int place, bool isReached) {
    rt::Object& row = missionOrigin->Owner().Copy(missionOrigin->Owner().Parent());
    row.SetName(rt::Format("Step{0}", place + 1));
    row.SetActive(true);
    // Rows go downwards from the first: place 3 with a height of 100 lies 300 below it.
    rt::UiBox::Of(row).SetAnchoredPosition(missionOrigin->AnchoredPosition() -
                                           rt::Vec2{0, static_cast<float>(place) * missionOrigin->Size().y});
    row.Find("level/Text")->Get<rt::UiText>()->SetText(step.Level == 0 ? "∞" : std::to_string(step.Level));
    row.Find("level")->Get<rt::UiGraphic>()->SetColor(isReached ? inks::Sun.color : inks::Chalk.color);
    row.Find("Bg")->SetActive(isReached);
    row.Find("locker")->SetActive(!isReached);
    row.Find("Taken")->SetActive(isReached);
    row.Find("Coins")->Get<rt::UiText>()->SetText(std::to_string(step.Progress));
    // The order decides where several cases hold: a badge comes before cards, and level 0 before a
    // special bag.
    row.Find("Name")->Get<StringID>()->SetString(step.IsBadge()             ? "mission_badge"
                                                 : Ladder::CardSprite(step) ? "mission_cards"
                                                 : step.Level == 0          ? "mission_bag_again"
                                                 : step.RewardId() < -1     ? "mission_special_bag"
                                                                            : "mission_bag");
    // A reward id below -1 carries an avatar item's id with its sign turned, so -205 shows the
    // picture of item 205. The preview goes once the step is reached.
    const bool hasLook = !step.IsBadge() && !Ladder::CardSprite(step) && step.RewardId() < -1 && !isReached;
    row.Find("Look")->SetActive(hasLook);
    if (hasLook)
        row.Find("Look")->Get<rt::UiImage>()->SetSprite(
            AvatarManager::Instance().GetSpriteById(-step.RewardId()));
    rt::UiImage& bonus = *row.Find("bonus")->Get<rt::UiImage>();
    DailyLook::ShowReward(bonus, step, !isReached);
    // Comes after `ShowReward`, so that the training bag replaces the picture set there.
    if (isTraining && !step.IsBadge() && !Ladder::CardSprite(step))
        bonus.SetSprite(Ladder::Sprite("training_bag"));
}
