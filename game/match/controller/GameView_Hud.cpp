// When each part of the HUD shows. How it looks and moves is in match/hud/.
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/boosts/Boost.h"
#include "game/level/effects/Ball.h"
#include "game/match/WindowID.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchDifficulty.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/ScoreNews.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/EdgeMarks.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/hud/PickupButtons.h"
#include "game/match/hud/StarPanel.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/stars/DailyCoins.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/match/windows/GoalFlashcardView.h"
#include "game/match/windows/result/BaseDebriefing.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Camera.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"

namespace PZ {

// The boards appear at once and the buttons three seconds later, through DelayShowButtons. Without
// a current level, or with one whose Time is negative, nothing is told and ShowButtons runs
// straight away.
void GameView::ShowGameUI() {
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard1);
    match->ResetPlayersPose();
    match->ballDestInput->SetEnabled(true);
    if (!CurrentLevel() || CurrentLevel()->Time < 0) return ShowButtons(false);
    skipCineBtn->Owner().SetActive(match->IsCinematic());
    if (!PlayerSetting::hideUI()) ShowBoards();
    const bool hasNews = scoreNews->TellNewGoals();
    // At most one wait may be pending. Without this stop a second call would overwrite the handle,
    // and the first wait could no longer be stopped by HideButtons.
    StopCoroutine(delayShowButtonsCO);
    delayShowButtonsCO = StartCoroutine(DelayShowButtons());
    words->TellLevel(hasNews ? 3 : 0.5f);
}

rt::Routine GameView::DelayShowButtons() {
    co_await rt::Seconds(3);
    // The handle is cleared before ShowButtons, which stops whatever it refers to: that would be
    // this very routine, still running.
    delayShowButtonsCO = {};
    ShowButtons(false);
}

// Each board is set by its own condition, shown or hidden, so this can be called again at any
// moment of the level. It does not look at hideUI; both callers do that first.
void GameView::ShowBoards() {
    scoreBoard->Owner().SetActive(MatchScoreBoard::IsAllowed() && CurrentLevel() &&
                                  CurrentLevel()->Time >= 0);
    if (CurrentLevel()) StadiumBoard::Show(scoreNews->LevelAsTold());
    scoreMode->SetActive(GameDataEffective::Now().ScoreMode);
    heroStarPanel->Owner().SetActive(StarPanel::IsWanted());
    SetPvPInfoVisible(true);
}

// `manually` leaves _logicShowUI as it was. Otherwise the flag is set and the pending wait stopped
// even when the player's setting hides the HUD, so the game's own wish is recorded although
// nothing appears.
void GameView::ShowButtons(bool manually) {
    if (!manually) _logicShowUI = true;
    StopCoroutine(delayShowButtonsCO);
    if (PlayerSetting::hideUI()) return;
    ShowBoards();
    // NoteWin sets isDecided with the last win, and from then on no call of this method brings the
    // exit back until ResetAttempt clears it.
    exitButton->Owner().SetActive(!match->IsCinematic() && !isDecided);
    OfferReady();
    pickups->Owner().SetActive(true);
    developer->Show(match->IsCinematic());
    ticketBtn->Owner().SetActive(false);
}

/// Once the engine has asked, before all other buttons: the line above them is still to come.
void GameView::OfferReady() {
    prepareBtn->Owner().SetActive(awaitsKeeper);
    const bool teachesSaving = CurrentLevelId() == 31000 || CurrentLevelId() == 31010;
    // The button's own switch is not enough: a parent may be inactive, and the hint needs a target
    // that can be seen. GetOrAdd keeps one hint on the button however often the HUD is shown.
    if (teachesSaving && prepareBtn->Owner().IsActiveInScene())
        prepareBtn->Owner().GetOrAdd<LoadClickhint>().SetupTarget(*prepareBtn, {}, true, true);
}

// With `debugButtonsOnly` the boards and the player's buttons stay, and only the developer's
// controls and the replay switch go. The pending wait is stopped in both cases, or it would bring
// back what was just hidden.
void GameView::HideButtons(bool debugButtonsOnly, bool manually) {
    if (!manually) _logicShowUI = false;
    StopCoroutine(delayShowButtonsCO);
    developer->Hide();
    switchReplayBtn->Owner().SetActive(false);
    if (debugButtonsOnly) return;
    const std::initializer_list<rt::Component*> parts = {
        scoreBoard.Get(), exitButton.Get(), heroStarPanel.Get(), prepareBtn.Get(),
        pickups.Get(),    ticketBtn.Get(),  pvpInfo.Get()};
    // A score board that is still running is left alone; the other parts go regardless.
    for (rt::Component* part : parts)
        if (part != scoreBoard.Get() || !scoreBoard->IsRunning()) part->Owner().SetActive(false);
    scoreMode->SetActive(false);
    buffOffers->Hide();
    marks->Hide();
}

// `true` is only a request: outside a duel the panel is hidden all the same.
void GameView::SetPvPInfoVisible(bool visible) {
    if (pvpInfo) pvpInfo->Owner().SetActive(visible && DuelPanel::IsDuel());
}

void GameView::OnReplay(const Entry& played) {
    BuffOffers::StopAll();
    scoreBoard->Owner().SetActive(false);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_GoalBoard1);
    OfferOtherView();
    SetPvPInfoVisible(false);
    const auto* page =
        dynamic_cast<const BaseDebriefing*>(Common::ViewManager::Instance().GetCurrentWindow());
    // The cast gives null for any other kind of window and for none at all, and then nothing
    // counts as covered.
    match->replayCameraGroup->covered = page ? page->CoveredShare() : 0;
    const bool isHeros = played.ScoredPlayerId == match->HeroDatabaseId && !played.IsOwnGoal;
    if (isHeros && match->remoteMatch->IsFilming())
        GoalFlashcardView::PrepareAgain();   // while the recorder starts
}

void GameView::OfferOtherView() {
    switchReplayBtn->Owner().SetActive(!match->remoteMatch->IsFilming());
}

/// `carrier`: who has touched the ball; -1 for the player's kick.
bool GameView::TryCollectStar(int carrier) {
    int index = 0;
    // The cinematic test comes first, so that TryCollect is not even asked during one. On success
    // it fills `index` with the star for the panel.
    if (match->IsCinematic() || !HeroStarManager::Instance().TryCollect(carrier, index)) return false;
    OnHeroStarCollectionChanged(index);
    return true;
}

void GameView::OnHeroStarCollectionChanged(int index) {
    // Counted before anything is shown: with two coins so far, the daily challenge is handed 3.
    // That mode returns there, so the hero's mark and the star panel belong to the others.
    ++CoinCount;
    settlement->BookLateStar();
    if (CurrentMode().DailyChallenge) return Owner().GetBelow<DailyCoins>(true)->Show(true, CoinCount);
    match->ShowHeroMark();
    heroStarPanel->Fill(index);
}

/// The sign of a gate leaves the world for the score, which changes when it arrives.
void GameView::FlyToScore(rt::Object* sign) {
    // Taken while the sign still stands in the world; SetPosition below replaces that place with
    // the pixel.
    const rt::Vec3 pixel = rt::Camera::Main()->WorldToPixels(sign->Place().Position());
    sign->SetParent(Owner(), false);
    sign->SetLayerBelow(Owner().Layer());
    sign->SetSiblingIndex(scoreMode->SiblingIndex() + 1);
    sign->Place().SetPosition({pixel.x, pixel.y, 0});
    // The score is read on arrival, not on departure. If two signs are under way, the first to
    // land already shows the points of both, provided the tools have counted them.
    rt::MoveWorldTo(*sign, scoreModeText->Place().Position(), 1).OnComplete([this, sign] {
        ShowScore();
        sign->Destroy();
    });
}

void GameView::ShowScore() {
    scoreModeText->SetParam({match->tools->CurrentScore});
}

/// For a new decision, and again after each rewind.
void GameView::OnAsked() {
    lastDitch->End();   // he may strike a lost ball before anybody has it
    // The pickups are offered first, and what they return decides what the buffs may offer.
    buffOffers->Offer(pickups->Offer());
    buffOffers->ShowMinigameSkip();
    words->TellAgain();
    if (ItemManager::Instance().HasTutorial()) itemBoard->StartCoroutine(itemBoard->ShowItemTutorial());
    difficulty->OnAsked();
}

void GameView::OnInputBallKick(bool /*itemUsed*/, float, float) {
    // UsedSteps runs through the whole attempt, until DelayRestartGame clears it. CurrentUsedSteps
    // is cleared by NextLevel in PvP.
    ++UsedSteps;
    ++CurrentUsedSteps;
    pvpInfo->ShowStep(UsedSteps);
    itemBoard->Hide();
    match->ClearAllMark();   // the camera may come near a picked mate
    if (ABTest::MarkMainCharacterNamePlan() == 2) match->HideHeroName();
    words->ShowPlot(false);
    ShowButtons(false);
    // The kick ends the decision, so what OnAsked offered is taken back here.
    pickups->Withdraw();
    buffOffers->Withdraw();
    TryCollectStar(-1);
    ++AdsManager::Instance().InterstitialInputAccumulator;

    const BallDestInput& input = *match->ballDestInput;
    const PlayerInfo* hero = match->GetPlayerInfoByDatabaseId(match->HeroDatabaseId, 0);
    const bool isHeros = hero && input.LastInput->playerid() == hero->PlayerId;
    const int wornTrail = ABTest::BallTrailAvatar();   // 1: the hero's kicks, 2: and every shot
    // With plan 1 a mate's shot has no trail and the hero's pass has one. With plan 2 both have
    // one, but a mate's pass still has none. If the hero is not found, only a shot under plan 2
    // counts.
    if (Ball* ball = match->GetBall()->GetBelow<Ball>())
        ball->EnableTrail(true, (input.HasShot() && wornTrail > 1) || (isHeros && wornTrail >= 1));
}

void GameView::OnMateTargeted(int playerId) {
    itemBoard->Hide();
    match->ShowSelectedMark(playerId);
    words->ShowPlot(true, "item_next_targetmate", true);
}

void GameView::OnItemChosen(std::optional<GameData::ItemID> item) {
    // No item means that the choice was taken back, which also unlocks the power shot.
    buffOffers->LockPowerShot(item && DecidesKick(BoostOf(*item)));
    ShowButtons(false);   // hiding the developer's would drop them if they are still on their way
    if (!item) return words->ShowPlot(false);
    // Only the developer's controls and the replay switch disappear, but _logicShowUI, just set by
    // ShowButtons, becomes false again.
    HideButtons(true, false);
    words->ShowPlot(true, "item_desc_" + rt::ToLower(ItemManager::NameOf(*item)), true);
}

}   // namespace PZ
