// The level sequence: starting, restarting, advancing and rewinding entries.
#include <malloc.h>

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/engine/Connection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/effects/Effects.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/ScoreNews.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/hud/PickupButtons.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/hud/StarPanel.h"
#include "game/match/hud/StepBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/Rehearsal.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/SetPieces.h"
#include "game/match/stars/DailyCoins.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/GameProgress.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/draw/shading/Shader.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"

namespace PZ {
namespace {

// Closes every kind of debriefing without asking which one was open.
void CloseDebriefings() {
    namespace Id = Common::WindowID;
    for (const std::string_view window :
         {Id::Win_NewsDebriefing, Id::Win_DebriefingSimple, Id::Win_DebriefingChallenge,
          Id::Win_DebriefingTraining, Id::Win_DebriefingNew})
        Common::ViewManager::Instance().CloseWindow(window);
}

/// A threshold that the scene does not give is the sum of its levels'.
std::array<int, 3> RatingThresholdsOf(const GameData::Scene& scene) {
    std::array<int, 3> thresholds = scene.StarScore;
    for (const int id : scene.Levels) {
        const GameData::Level* level = id > 0 ? GameData::GetLevelById(id) : nullptr;
        // The test reads the scene's own value, not the running sum, which would shut out the
        // second level as soon as the first had added something. A scene with {0, 5, 0} and levels
        // with {2, 3, 4} and {1, 1, 1} gets {3, 5, 5}.
        for (size_t star = 0; level && star < thresholds.size(); ++star)
            if (scene.StarScore[star] < 1) thresholds[star] += level->StarScore[star];
    }
    return thresholds;
}

/// Without steps of its own a scene has those of its levels, and its number is a correction. In a legendary
/// match that counts never, once or for each level, the further the tournament has come.
int StepsOf(const GameData::Scene& scene) {
    if (scene.Steps >= 1) return ABTest::DailyChallengeCountStepSubLevel() ? 10 : scene.Steps;
    int steps = 0, levels = 0;
    // Each level after the first gives one step less than its own number: levels of 3, 4 and 2
    // steps make 3 + 3 + 1 = 7. Ids below 1 and unknown levels add nothing and are not counted in
    // `levels`.
    for (const int id : scene.Levels)
        if (const GameData::Level* level = id > 0 ? GameData::GetLevelById(id) : nullptr)
            steps += level->Steps - (levels++ > 0);
    if (!CurrentMode().IsLegendaryMatch) return steps + scene.Steps;
    const auto& totalScore = ContextCalls().legendaryTotalScore;
    const int score = totalScore ? totalScore() : 0;
    // scene.Steps is zero or negative here. With 7 steps from three levels and a correction of -1,
    // a high total score leaves 4, a middle one 6 and a low one 7. Without a callback the score
    // counts as 0.
    if (score >= ABTest::LegendaryMatchDifficultyHard()) return steps + levels * scene.Steps;
    return score < ABTest::LegendaryMatchDifficultyNormal() ? steps : steps + scene.Steps;
}

/// Pictures and shaders that the match does without. What was in use since the last one stays.
void ForgetMenus() {
    Common::ViewManager::Instance().ForgetUnusedWindows();
    SceneHelper::ForgetLeftScenes();
    rt::Shader::ForgetUnused();
    if (ProfilePicGenerater::Exists()) ProfilePicGenerater::Instance().ForgetMenus();
}

}   // namespace

void GameView::RestartGame(bool bSwitchScene) {
    auto& context = GameDataEffective::Now();
    // Read before ResetAttempt clears the count; the lost coins are shown only at the end.
    const bool hadCoins = CoinCount > 0;
    // Set before ResetAttempt and DelayRestartGame, since both read the member to tell a new scene
    // from another attempt at the same one.
    switchScene = bSwitchScene;
    // Until DelayRestartGame clears this, PlayOn does nothing, so closing the pause cannot resume
    // the old attempt.
    isRestarting = true;
    match->Pause();   // the old attempt has nothing more to say
    ResetAttempt();
    context.LastPlayedScene = context.DailyLevels() ? GameProgress::Progress() : context.MatchSceneId;
    match->ClearAllMark();
    words->ShowPlot(false);
    HideButtons(false, false);
    itemBoard->Hide();
    MatchReports::Start();

    // A new scene is restarted on the spot. Another attempt restarts in the fade's callback, and
    // there the real game is shown only if the player has not left meanwhile.
    if (switchScene)
        DelayRestartGame();
    else
        _fade->Play({this, [this] {
                         DelayRestartGame();
                         if (!isLeaving) ShowRealGame();
                     }});

    BuffManager::Instance().SetAutoForceShootAvailable(true);
    MatchReports::CountTimeSpent();
    if (!DailyFlags::DailyTraining()) context.DailyChallengeRewindCount = ABTest::DailyChallengeRewindCount();
    if (hadCoins && context.DailyChallenge) Owner().GetBelow<DailyCoins>(true)->Lost();
    pvpInfo->StartMatch();
    constexpr float belowFaces = 348;
    if (DuelPanel::IsDuel()) rt::UiBox::Of(*plotText).SetAnchoredPosition({0, -belowFaces});
}

void GameView::ResetAttempt() {
    isDecided = false;
    rewind->StartAttempt();
    CoinCount = MyScore = TotalScore = 0;
    ForgetHeroCounts();
    pickups->Clear();
    BuffOffers::StopAll();
    lastDitch->End();
    // `failed` and the set pieces outlast another attempt at the same scene; only a new scene
    // clears them.
    if (switchScene) {
        setPieces->StartMatch();
        failed = false;
    }
    MatchCutscene::ForgetWaiting();
}

void GameView::DelayRestartGame() {
    const auto& context = GameDataEffective::Now();
    CloseDebriefings();
    HeroStarManager& stars = HeroStarManager::Instance();
    HeroStarRecord.clear();
    stars.GeneratedCountInScene = 0;
    // Another attempt keeps the entries and rating thresholds of the first. After a failure
    // nothing below may run, because it dereferences the scene, which may be the very thing that
    // is missing.
    if (switchScene && !BuildEntryList()) return;

    RemainSteps = StepsOf(*context.Scene);
    UsedSteps = 0;
    // The entry is chosen before TakeEntry, which looks up the level at the current index.
    GoToEntry(FirstPlayableLevelIndex());
    countStepBoard->StartMatch(RemainSteps, RatingStarScores,
                               BuffManager::Instance().HasBuff(BuffID::ExtraHeroStar));
    TakeEntry();
    scoreNews->StartAttempt(switchScene);
    itemBoard->guidedItem.clear();

    if (switchScene) ForgetMenus();
    ReplayManager::Instance().Init();
    settlement->StartOver();
    isRestarting = false;
    // Ends the pause that RestartGame began.
    match->Resume();
    match->Restart(switchScene, true);
    if (switchScene) Rehearse(*match);
    scoreNews->PrepareGoalBoard();
    if (switchScene) malloc_trim(0);   // the heap's holes would add up over an evening
    match->OnMatchStart();
    PrepareNewLevel();
    heroStarPanel->StartMatch(GetRemainPlayableLevelCount());
    // OnInputBallKick adds to this with each kick. It starts from zero with a new scene and goes
    // on counting through repeated attempts.
    if (switchScene) AdsManager::Instance().InterstitialInputAccumulator = 0;
    Lookups::RequestCityInfo(false);
}

// The try block spans the whole body, so an error from any step, AppendEntry included, gives up
// the match and returns false instead of reaching the caller.
bool GameView::BuildEntryList() try {
    const auto& scene = GameDataEffective::Now().Scene;
    // Cleared before the scene is checked, so that a failed set-up does not leave the previous
    // match's entries behind.
    ClearEntries();
    if (!scene) throw rt::Error("no match is set up");
    for (const int id : scene->Levels) AppendEntry(id);
    if (FirstPlayableLevelIndex() < 0)
        throw rt::Error(rt::Format("scene {0} has no level to play", scene->Id));
    RatingStarScores = RatingThresholdsOf(*scene);
    return true;
} catch (const rt::Error& error) {
    match->GiveUp(error.what());
    return false;
}

/// Before the scene is set up for the entry: an opening without cutscenes shows the HUD inside that call.
void GameView::TakeEntry() {
    LookUpCurrentLevel();
    words->EndCommentary();
    // ShowButtons, through OfferReady, shows the ready button by this flag. A value left from the
    // last level would offer it before the engine has asked.
    awaitsKeeper = false;
    // The score starts before ShowScore, which reads it from the tools.
    match->tools->StartScore();
    ShowScore();
    countStepBoard->ShowGoals(FormatRemainPlayableLevels());
    PitchcraftCamera::Instance()->RefreshCameraParam();
}

// Both ways into a level, DelayRestartGame and StartLevelAtCurrentIndex, call this after
// match->Restart.
void GameView::PrepareNewLevel() {
    Effects::Instance().ClearAllTackleMarks();
    developer->SetupDebugLevelUI();
    rewind->StartLevel();
    buffOffers->StartLevel();
    if (CurrentLevel() && CurrentLevel()->Time >= 0) scoreNews->RefreshScore();
    words->StartLevel();
    pvpInfo->StartLevel(MyGoalCount, *match);
    if (duel) duel->OnRealPvPLevelStarted();
}

// False means that the last playable entry is over and nothing has been started. The clearing up
// is done either way.
bool GameView::NextLevel() {
    WinSettlement::CountCollected();
    heroStarPanel->EndLevel(HeroStarManager::Instance().LeftCount());
    words->ShowPlot(false);
    match->ClearAllMark();
    HideButtons(false, false);
    itemBoard->Hide();
    lastDitch->End();
    if (CurrentMode().InPvP) CurrentUsedSteps = 0;

    // Asked before the index is compared: a duel goes on by its own flow, so this returns true
    // even at the last entry.
    if (duel) {
        duel->OnLevelOver();
        return true;
    }
    if (LevelIndex() >= LastPlayableLevelIndex()) return false;
    PlayNextLevelTransition();
    return true;
}

void GameView::PlayNextLevelTransition() {
    _fade->Play({this, &GameView::DelayNextLevel});
}

void GameView::CancelTransition() {
    _fade->Hide();
}

void GameView::DelayNextLevel() {
    // The request is used up here. The index stays where it is, so the same entry starts once
    // more.
    if (!std::exchange(restartCurrentLevel, false)) {
        // Entries with a negative id are passed over. With ids 101, -5, -7, 102 the step from
        // index 0 ends at 3. The bound on the index keeps the search from running past the last
        // playable entry.
        do GoToEntry(LevelIndex() + 1);
        while (CurrentLevelId() < 0 && LevelIndex() < LastPlayableLevelIndex());
    }
    StartLevelAtCurrentIndex();
}

void GameView::StartLevelAtCurrentIndex() {
    if (!PlayableLevel()) {
        // The id is asked for only if the index has an entry; otherwise the report says "n/a".
        const bool isInside = static_cast<bool>(CurrentLevelData());
        return match->GiveUp(rt::Format("DelayNextLevel: no level data, index {0}/{1}, id {2}, value {3}",
                                        LevelIndex(), static_cast<int>(Entries().size()),
                                        isInside ? std::to_string(CurrentLevelId()) : "n/a",
                                        isInside ? "CineData" : "null"));
    }
    // This comes before ShowButtons, whose boards depend on the current level that is looked up
    // here.
    TakeEntry();
    ShowButtons(false);
    match->remoteMatch->CancelForceLOD3();
    LevelTimelineLoader::Instance().UnLoadPreTimeline();
    match->Restart(false, false);
    scoreNews->PrepareGoalBoard();
    PrepareNewLevel();
    heroStarPanel->StartLevel();
    setPieces->StartLevelStartTimeline();
}

// The text sets the goals so far against the scene's target, not the levels that remain: one goal
// of three gives "1 / 3". Without a scene the target is 0.
std::string GameView::FormatRemainPlayableLevels() const {
    const auto& scene = GameDataEffective::Now().Scene;
    return rt::Format("{0} / {1}", MyScore, scene ? scene->TargetScore : 0);
}

void GameView::OnGoal() {
    ++MyScore;
    NoteWin();
}

// Counts in MyGoalCount, which PrepareNewLevel hands to the duel panel, and leaves MyScore to
// OnGoal.
void GameView::OnLevelWon() {
    ++MyGoalCount;
    NoteWin();
}

void GameView::NoteWin() {
    scoreNews->OnWon();
    // Only the last playable entry decides a match, and in a duel none does.
    if (LevelIndex() != LastPlayableLevelIndex() || DuelPanel::IsDuel()) return;
    isDecided = true;
    // This hides just the developer's controls and the replay switch and leaves _logicShowUI
    // untouched. The exit is not among them and needs its own line.
    HideButtons(true, true);
    exitButton->Owner().SetActive(false);
}

}   // namespace PZ
