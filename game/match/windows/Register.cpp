/*
 * Ties the component classes of the match windows to the strings they are registered under, one
 * call to `rt::Register` for each. The header offers a single free function, so a caller needs
 * none of the window headers. The function takes nothing, returns nothing and has no branches:
 * whoever calls it registers the whole list at once. The class is given as a template argument, so
 * its declaration has to be included above.
 */
#include "game/match/windows/Register.h"

#include "game/match/pause/AttemptPrice.h"
#include "game/match/pause/Win_InGameSetting.h"
#include "game/match/pause/Win_QuitInstanceConfirm.h"
#include "game/match/pause/Win_QuitLevelConfirm.h"
#include "game/match/road/LostRunWords.h"
#include "game/match/road/Win_Instance2ndConfirm.h"
#include "game/match/road/Win_InstanceSettlement.h"
#include "game/match/windows/GoalFlashcardView.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/UI_Crest.h"
#include "game/match/windows/UI_KitPortrait.h"
#include "game/match/windows/Win_GoalBoard.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/match/windows/Win_MatchRecorder.h"
#include "game/match/windows/Win_Opening.h"
#include "game/match/windows/Win_ScoreBoard.h"
#include "game/match/windows/result/LevelCompleteBanner.h"
#include "game/match/windows/result/ReplayAngle.h"
#include "game/match/windows/result/Win_Debriefing.h"
#include "game/match/windows/result/Win_NewsDebriefing.h"
#include "game/match/windows/result/Win_PvPDebriefing.h"
#include "game/match/windows/rewind/EnableCountdown.h"
#include "game/match/windows/rewind/RestartCountdown.h"
#include "game/match/windows/rewind/RewindWithMedal.h"
#include "game/match/windows/rewind/UI_MissHeadline.h"
#include "game/match/windows/rewind/UI_MissPicture.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/match/windows/rewind/WinningStreakLostPanel.h"
#include "runtime/scene/Registry.h"

void RegisterMatchWindows() {
    // The string repeats the class name in each of these lines, but nothing ties the two together.
    // Renaming a class leaves its string as it was, and whatever looks the class up by that string
    // depends on it staying the same.
    rt::Register<AttemptPrice>("AttemptPrice");
    rt::Register<EnableCountdown>("EnableCountdown");
    rt::Register<LevelCompleteBanner>("LevelCompleteBanner");
    rt::Register<ReplayAngle>("ReplayAngle");
    rt::Register<RestartCountdown>("RestartCountdown");
    rt::Register<RewindWithMedal>("RewindWithMedal");
    rt::Register<UI_ClubSide>("UI_ClubSide");
    rt::Register<UI_Crest>("UI_Crest");
    rt::Register<GoalFlashcardView>("GoalFlashcardView");
    rt::Register<UI_KitPortrait>("UI_KitPortrait");
    rt::Register<UI_MissHeadline>("UI_MissHeadline");
    rt::Register<UI_MissPicture>("UI_MissPicture");
    // No header above bears this name: the class is declared in one of the others, so an include
    // that seems unused may be the one that brings it in.
    rt::Register<UI_Stakes>("UI_Stakes");
    rt::Register<Win_Debriefing>("Win_Debriefing");
    rt::Register<Win_GoalBoard>("Win_GoalBoard");
    rt::Register<Win_MatchRecorder>("Win_MatchRecorder");
    rt::Register<Win_InGameSetting>("Win_InGameSetting");
    rt::Register<Win_MatchInfo>("Win_MatchInfo");
    rt::Register<Win_NewsDebriefing>("Win_NewsDebriefing");
    rt::Register<Win_PvPDebriefing>("Win_PvPDebriefing");
    rt::Register<Win_Opening>("Win_Opening");
    rt::Register<Win_InstanceSettlement>("Win_InstanceSettlement");
    rt::Register<LostRunWords>("LostRunWords");
    rt::Register<Win_Instance2ndConfirm>("Win_Instance2ndConfirm");
    rt::Register<Win_QuitInstanceConfirm>("Win_QuitInstanceConfirm");
    rt::Register<Win_QuitLevelConfirm>("Win_QuitLevelConfirm");
    rt::Register<Win_ScoreBoard>("Win_ScoreBoard");
    rt::Register<Win_UseEnergy>("Win_UseEnergy");
    rt::Register<WinningStreakLostPanel>("WinningStreakLostPanel");
}
