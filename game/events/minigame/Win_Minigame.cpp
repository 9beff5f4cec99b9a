/*
 * Shows a round of minigames as a grid of numbered covers that fade away, one for each win, and
 * offers a chest when all are gone. Opening reads the wins, fills the texts and lays the covers
 * still needed; the last fade, or the lack of any, leads to the reward check. The save holds the
 * wins, the wins whose covers have already gone, and whether the reward was claimed. A second
 * window announces the event and can lead on to the first.
 */
#include "game/events/minigame/Win_Minigame.h"

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/events/EventFlags.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

namespace {

constexpr const char* minigameClaimed = saveKey::minigameRewardClaimed;   // outlives every term

int MinigamesWon() {
    // Held to the size of the grid, so that equality with `GRID_COUNT` means done and no cell
    // index runs past the end.
    return std::clamp(EasySave::GetInt(saveKey::minigameProgress, 0), 0, Win_Minigame::GRID_COUNT);
}

rt::Tween FadeOutCell(rt::Object& cell, float delay) {
    rt::UiGroup& cover = *cell.Get<rt::UiGroup>();
    return rt::AnimateNumber(&cover, 1, 0, 1, [&cover](float alpha) { cover.alpha = alpha; }).SetDelay(delay);
}

}   // namespace

void Win_Minigame::Describe(rt::Fields<Win_Minigame>& saved) {
    saved.Inherit<EventScreen>();
    saved("playBtn", &Win_Minigame::playBtn);
    saved("strLevel", &Win_Minigame::strLevel);
    saved("txtProgress", &Win_Minigame::txtProgress);
    saved("sliderProgress", &Win_Minigame::sliderProgress);
    saved("gridRoot", &Win_Minigame::gridRoot);
    saved("cellTemplate", &Win_Minigame::cellTemplate);
    saved("allDone", &Win_Minigame::allDone);
    saved("reward", &Win_Minigame::reward);
    saved("prize", &Win_Minigame::prize);
}

void Win_Minigame::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    const int won = MinigamesWon();
    playBtn->Clicked.Add(this, &Win_Minigame::StartMinigame);
    txtProgress->SetText(rt::Format("{0}/{1}", won, GRID_COUNT));
    sliderProgress->SetValue(static_cast<float>(won) / GRID_COUNT);
    strLevel->SetString("level_n", {won + 1});
    ui::Show(playBtn, !IsDone());
    CountDown(PZ::EventFlags::MiniGameRemain);
    ui::Show(allDone, IsDone());
    const BonusLadder& rewards = TourChestManager::Instance().MinigameBonuses;
    // The reward holds its item negated, so an Id of -12 shows item 12; an empty list gives 0.
    const int item = rewards.empty() ? 0 : -rewards.front().Id;
    ShowItem(reward, item);
    prize->SetString("minigame_prize", {StringLoader::Instance()[UI_CollectionCell::KindOfItem(item)]});
    // Has to follow the prize text above, which it replaces.
    if (EasySave::GetInt(minigameClaimed, 0) != 0) HideReward();
    ShowCells(won);
}

bool Win_Minigame::IsDone() const {
    return MinigamesWon() == GRID_COUNT;
}

void Win_Minigame::OnOver() {
    ui::Show(playBtn, false);
}

/// Row by row, as one reads.
rt::Object& Win_Minigame::AddCell(int index) {
    rt::Object& cell = cellTemplate->Copy(*gridRoot);
    cell.SetName("Cell" + std::to_string(index + 1));
    cell.SetActive(true);
    const rt::Vec2 share{1.f / GRID_WIDTH, 1.f / GRID_HEIGHT};
    const int along = index % GRID_WIDTH,
              column = LanguageSetting::IsRightToLeft() ? GRID_WIDTH - 1 - along : along;
    // Anchors count upwards from the bottom, so the rows are turned over. On a grid four wide and
    // three high, index 5 lies in column 1 of the middle row, with its corner at 1/4 and 1/3; read
    // from right to left, it lies in column 2.
    const rt::Vec2 corner = share * rt::Vec2{static_cast<float>(column),
                                             static_cast<float>(GRID_HEIGHT - 1 - index / GRID_WIDTH)};
    rt::UiBox::Of(cell).SetAnchors(corner, corner + share);
    cell.GetBelow<rt::UiText>(true)->SetText(std::to_string(index + 1));
    return cell;
}

void Win_Minigame::ShowCells(int won) {
    // A record above the wins is cut down to them, so that no cell still to be won is left out.
    const int seen = std::clamp(EasySave::GetInt(saveKey::minigameUnlocked, 0), 0, won);
    // Covers that have already gone are not made again.
    for (int index = seen; index < GRID_COUNT; ++index) {
        rt::Object& cell = AddCell(index);
        cell.Find("Next")->SetActive(index == won);
        if (index >= won) continue;
        // New wins fade one after another: with 2 seen and 5 won, cells 2, 3 and 4 start after
        // 0.5, 0.6 and 0.7 seconds. The last one leads to the reward.
        rt::Tween fade = FadeOutCell(cell, 0.5f + 0.1f * static_cast<float>(index - seen));
        if (index == won - 1) fade.OnComplete([this] { CheckMinigameReward(); });
    }
    // With nothing to fade, no tween would make this check.
    if (seen == won) return CheckMinigameReward();
    // Stored while the fades still run, so closing early does not bring the covers back.
    EasySave::SetInt(saveKey::minigameUnlocked, won);
}

void Win_Minigame::HideReward() {
    ui::Show(ui::ParentOf(reward), false);
    prize->SetString("minigame_prize_won");
    ui::Show(prize, !IsDone());   // it speaks of the round that goes on
}

void Win_Minigame::CheckMinigameReward() {
    // The window may have closed during the fade that leads here.
    if (!IsOpen() || MinigamesWon() < GRID_COUNT || EasySave::GetInt(minigameClaimed, 0) != 0) return;
    // The claim is noted through the callback alone; until that has run, each opening with a full
    // grid offers the chest again.
    OpenChest({.sceneId = 1,
               .type = ChestType::Minigame,
               .noteClaimed = [] { EasySave::SetInt(minigameClaimed, 1); },
               .afterwards =
                   [this] {
                       HideReward();
                       if (MinigamesWon() == 0) Close();   // his time was up, and the map has cleared it
                   }});
}

void Win_Minigame::StartMinigame() {
    // The setup comes before the closing, so a refusal leaves the window open.
    if (!IsOpen() || !PZ::GameDataEffective::SetupForMinigame(MinigamesWon())) return;
    CloseWithoutAnim();
    SceneHelper::StartMatch();
}

void Win_NewMinigame::Describe(rt::Fields<Win_NewMinigame>& saved) {
    saved.Inherit<EventScreen>();
    saved("playBtn", &Win_NewMinigame::playBtn);
}

void Win_NewMinigame::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    CountDown(PZ::EventFlags::MiniGameRemain);
    playBtn->Clicked.Add(this, [this, start = TryParameterAs<bool>(parameter).value_or(true)] {
        // Without a parameter the button leads to the grid; with false it acts as the close
        // button.
        start ? GiveWayTo(Common::WindowID::Win_Minigame) : closeBtn->Click();
    });
}
