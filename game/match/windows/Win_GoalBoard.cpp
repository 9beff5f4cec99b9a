#include "game/match/windows/Win_GoalBoard.h"

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/gamedata/GameData.h"
#include "game/match/controller/GameView.h"
#include "game/match/windows/GoalFlashcardView.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "runtime/motion/ClipPlayer.h"

void Win_GoalBoard::Describe(rt::Fields<Win_GoalBoard>& saved) {
    saved("heroName", &Win_GoalBoard::heroName);
    saved("time", &Win_GoalBoard::time);
}

void Win_GoalBoard::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    ui::SetWritten(heroName, HeroAvatarConfig::PlayingHeroName());
    const PZ::GameData::Level* level = PZ::GameView::CurrentLevel();
    const bool hasMinute = level && level->Time >= 0;   // a shoot-out has none
    if (hasMinute) ui::SetText(time, rt::Format("{0}'", level->Time + 1));
    ui::Show(ui::ParentOf(time), hasMinute);
    auto* card = Owner().GetBelow<GoalFlashcardView>(true);
    if (card && card->SetShown(PZ::ABTest::GoalFlashcardMode() == 1))
        Owner().Find("nameboard")->SetActive(false);
    if (auto* motion = Get<rt::ClipPlayer>()) motion->Play("goal_board");
}
