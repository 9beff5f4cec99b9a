/*
 * Fills the board from the goal it is given, or from the current level when it is opened without
 * one. An empty scorer stands for the hero, and only then may the flashcard replace the nameboard.
 */
#include "game/match/windows/Win_GoalBoard.h"

#include <algorithm>

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/gamedata/GameData.h"
#include "game/match/state/MatchLevels.h"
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
    const PZ::GameData::Level* level = PZ::MatchLevels::CurrentLevel();
    const Goal goal =
        TryParameterAs<Goal>(parameter).value_or(Goal{.minute = level ? level->GoalMinute() : -1});
    const bool isHeros = goal.scorer.empty();
    ui::SetWritten(heroName, isHeros ? HeroAvatarConfig::PlayingHeroName() : goal.scorer);
    if (!isHeros && heroName) {   // a number and a club's name, which may be long
        rt::TextStyle style = heroName->Style();
        // Only ever shrinks: 40 bytes allow at most size 35. The length is in bytes, not letters.
        style.size = std::min(style.size, 1400 / static_cast<float>(goal.scorer.size()));
        heroName->SetStyle(style);
    }
    if (goal.minute > 0) ui::SetText(time, rt::Format("{0}'", goal.minute));
    // With no minute the whole frame around the time goes, not just its text.
    ui::Show(ui::ParentOf(time), goal.minute > 0);
    auto* card = Owner().GetBelow<GoalFlashcardView>(true);
    // SetShown is also called with false, so that a card on the template is put away for other
    // scorers.
    const bool hasCard = card && card->SetShown(isHeros && PZ::ABTest::GoalFlashcardMode() == 1);
    Owner().Find("nameboard")->SetActive(!hasCard);
    if (auto* motion = Get<rt::ClipPlayer>()) motion->Play("goal_board");
}
