// When each part of the HUD shows. How it looks and moves is in match/hud/.
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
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
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/EdgeMarks.h"
#include "game/match/hud/EventCoin.h"
#include "game/match/hud/ItemBoard.h"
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
#include "game/match/windows/Win_GoalBoard.h"
#include "game/match/windows/result/BaseDebriefing.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/draw/Camera.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace PZ {
namespace {

bool HasGoalBoard() {
    const auto& mode = CurrentMode();
    const bool hasName =
        PlayerSetting::HeroNameInputted() || GameData::InstanceHeroName() != GameData::DefaultName;
    return hasName && !GameData::IsTrainingStar(mode.MatchSceneId) && !mode.DailyChallenge && !mode.InPvP &&
           !mode.Minigame;
}

/// His mates have numbers, no names. Below a score a bare number would read as one.
std::string NameOnShirt(const PlayerInfo& man) {
    const auto* look = man.Get<AppearanceData>();
    const GameData::Club* club = GameDataEffective::Now().MyClub;
    return rt::Format("#{0} {1}",
                      look ? TeamAvatarHelper::GetNumberByCoatPath(look->KitInfo.CoatNumberPath) : 0,
                      club ? GameData::GetString(club->NameStr) : "");
}

std::string WithScore(const std::string& words, const GameData::Level& level) {
    const auto [home, guest] = StadiumBoard::HomeAndGuest(level);
    const int score[] = {home, guest};
    return GameDataEffective::Now().FormatStringById(words, score);
}

bool IsLastLevel() {
    return MatchLevels::CurrentLevel() && MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex();
}

GameData::Level AtTheWhistle(GameData::Level level) {
    const auto& scene = GameDataEffective::Now().Scene;
    level.Time = 90;
    level.MyScore = scene->MyScore;
    level.OppoScore = scene->OppoScore;
    return level;
}

}   // namespace

void GameView::ShowGameUI() {
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard1);
    match->ResetPlayersPose();
    match->ballDestInput->SetEnabled(true);
    if (!CurrentLevel() || CurrentLevel()->Time < 0) return ShowButtons(false);
    skipCineBtn->Owner().SetActive(match->IsCinematic());
    if (!PlayerSetting::hideUI()) ShowBoards();
    const Score before = std::exchange(told, {CurrentLevel()->MyScore, CurrentLevel()->OppoScore});
    const bool hasNews =
        (before.own < told.own || before.theirs < told.theirs) && MatchScoreBoard::IsAllowed();
    if (hasNews) StartCoroutine(TellGoals(before));
    StopCoroutine(delayShowButtonsCO);
    delayShowButtonsCO = StartCoroutine(DelayShowButtons());
    words->TellLevel(hasNews ? 3 : 0.5f);
}

rt::Routine GameView::DelayShowButtons() {
    co_await rt::Seconds(3);
    delayShowButtonsCO = {};
    ShowButtons(false);
}

void GameView::ShowBoards() {
    scoreBoard->Owner().SetActive(MatchScoreBoard::IsAllowed() && CurrentLevel() &&
                                  CurrentLevel()->Time >= 0);
    if (CurrentLevel()) StadiumBoard::Show(LevelAsTold());
    scoreMode->SetActive(GameDataEffective::Now().ScoreMode);
    heroStarPanel->Owner().SetActive(StarPanel::IsWanted());
    SetPvPInfoVisible(true);
}

void GameView::ShowButtons(bool manually) {
    if (!manually) _logicShowUI = true;
    StopCoroutine(delayShowButtonsCO);
    if (PlayerSetting::hideUI()) return;
    ShowBoards();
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
    if (teachesSaving && prepareBtn->Owner().IsActiveInScene())
        prepareBtn->Owner().GetOrAdd<LoadClickhint>().SetupTarget(*prepareBtn, {}, true, true);
}

void GameView::HideButtons(bool debugButtonsOnly, bool manually) {
    if (!manually) _logicShowUI = false;
    StopCoroutine(delayShowButtonsCO);
    developer->Hide();
    switchReplayBtn->Owner().SetActive(false);
    if (debugButtonsOnly) return;
    const std::initializer_list<rt::Component*> parts = {
        scoreBoard.Get(), exitButton.Get(), heroStarPanel.Get(), prepareBtn.Get(),
        pickups.Get(),    ticketBtn.Get(),  pvpInfo.Get()};
    for (rt::Component* part : parts)
        if (part != scoreBoard.Get() || !scoreBoard->IsRunning()) part->Owner().SetActive(false);
    scoreMode->SetActive(false);
    buffOffers->Hide();
    marks->Hide();
}

void GameView::SetPvPInfoVisible(bool visible) {
    if (pvpInfo) pvpInfo->Owner().SetActive(visible && DuelPanel::IsDuel());
}

void GameView::DisableGameMenu() {
    ingameMenu->SetActive(false);
}

void GameView::EnableGameMenu() {
    ingameMenu->SetActive(true);
}

GameData::Level GameView::LevelAsTold() const {
    GameData::Level level = *CurrentLevel();
    level.MyScore = std::min(level.MyScore, told.own);
    level.OppoScore = std::min(level.OppoScore, told.theirs);
    return level;
}

/// The digits flip as soon as the level is seen, and the commentator says what it means.
rt::Routine GameView::TellGoals(Score before) {
    co_await rt::Seconds(0.5f);
    const GameData::Level& level = *CurrentLevel();
    scoreBoard->ShowNewScore(level);
    CrowdVoice::OnUnseenGoal(before.theirs == level.OppoScore);
    words->ShowLine(WithScore(WordsForGoals(level, before), level));
}

/// Text id for those that have fallen while nobody watched.
std::string GameView::WordsForGoals(const GameData::Level& level, Score before) {
    constexpr int lateMinute = 80;
    const bool isOurs = before.own < level.MyScore;
    if (isOurs && before.theirs < level.OppoScore) return "Goals_Both";
    const int scored = isOurs ? level.MyScore : level.OppoScore, had = isOurs ? before.own : before.theirs;
    const int other = isOurs ? level.OppoScore : level.MyScore;
    const bool turnsMatch = scored >= other && had <= other;
    const char* meaning = scored == had + 2                        ? "Twice"
                          : turnsMatch && level.Time >= lateMinute ? "Late"
                          : scored < other                         ? "Reply"
                          : scored == other                        ? "Level"
                          : turnsMatch                             ? "Lead"
                                                                   : "Again";
    return rt::Format("{0}_{1}", isOurs ? "Own" : "Oppo", meaning);
}

void GameView::RefreshScore() {
    scoreBoard->Show(LevelAsTold(), {match->MyTeamColor, match->MyTeam2ndColor},
                     {match->OppoTeamColor, match->OppoTeam2ndColor});
}

void GameView::ShowCelebration() {
    const bool isOwnSide = CurrentLevelId() > 0 || CurrentLevelId() < -99'999;
    if (CurrentLevel()) scoreBoard->ShowGoal(*CurrentLevel(), isOwnSide);
    othersScoreLater = IsLastLevel() && MatchScoreBoard::OthersScoreAfter(*CurrentLevel());
    const bool isHeros = match->LastScorePlayerId == match->HeroDatabaseId && !match->LastOwnGoal;
    if (!isHeros || !HasGoalBoard()) return;
    words->EndCommentary();   // his card lies there
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_GoalBoard1);
}

void GameView::RunToWhistle() {
    if (!IsLastLevel() || MatchScoreBoard::OthersScoreAfter(*CurrentLevel())) return;
    scoreBoard->RunToWhistle(*CurrentLevel(), {});
    if (IsClockRunning()) scoreBoard->Owner().SetActive(true);   // in a scene nothing else of the HUD is seen
}

bool GameView::TellLaterGoals() {
    if (!std::exchange(othersScoreLater, false)) return false;
    scoreBoard->Owner().SetActive(true);
    scoreBoard->RunToWhistle(
        *CurrentLevel(),
        {this, [this] {
             const GameData::Level seen = CurrentLevel()->AfterGoal(true);
             const GameData::Level end = AtTheWhistle(seen);
             words->ShowLine(WithScore(WordsForGoals(end, {seen.MyScore, seen.OppoScore}), end));
         }});
    return true;
}

void GameView::OnReplay(const Entry& played) {
    StopBuff();
    scoreBoard->Owner().SetActive(false);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_GoalBoard1);
    OfferOtherView();
    SetPvPInfoVisible(false);
    const auto* page =
        dynamic_cast<const BaseDebriefing*>(Common::ViewManager::Instance().GetCurrentWindow());
    match->replayCameraGroup->covered = page ? page->CoveredShare() : 0;
    const bool isHeros = played.ScoredPlayerId == match->HeroDatabaseId && !played.IsOwnGoal;
    if (isHeros && match->remoteMatch->IsFilming())
        GoalFlashcardView::PrepareAgain();   // while the recorder starts
}

void GameView::OfferOtherView() {
    switchReplayBtn->Owner().SetActive(!match->remoteMatch->IsFilming());
}

/// Score, scorer and minute of that level's goal.
void GameView::TellGoalAgain(const Entry& played) {
    const GameData::Level* level = GameData::GetLevelById(played.LevelId());
    const PlayerInfo* scorer = match->GetPlayerInfoByDatabaseId(played.ScoredPlayerId, played.ScoredTeamId);
    if (level && level->Time >= 0 && MatchScoreBoard::IsAllowed()) {
        scoreBoard->Owner().SetActive(true);
        scoreBoard->Show(*level, {match->MyTeamColor, match->MyTeam2ndColor},
                         {match->OppoTeamColor, match->OppoTeam2ndColor});
        if (scorer) scoreBoard->ShowGoal(*level, true);
    }
    if (!scorer || played.IsOwnGoal) return;
    Win_GoalBoard::Goal goal{.minute = level ? level->GoalMinute() : -1};
    if (!scorer->IsHero) goal.scorer = NameOnShirt(*scorer);
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_GoalBoard1, std::any(goal));
}

bool GameView::IsClockRunning() const {
    return scoreBoard->IsRunning();
}

void GameView::PrepareGoalBoard() {
    if (HasGoalBoard() && ABTest::GoalFlashcardMode() == 1) GoalFlashcardView::Prepare();
}

/// `carrier`: who has touched the ball; -1 for the player's kick.
bool GameView::TryCollectStar(int carrier) {
    int index = 0;
    if (match->IsCinematic() || !HeroStarManager::Instance().TryCollect(carrier, index)) return false;
    OnHeroStarCollectionChanged(index);
    return true;
}

void GameView::OnHeroStarCollectionChanged(int index) {
    ++CoinCount;
    settlement->BookLateStar();
    if (CurrentMode().DailyChallenge) return Owner().GetBelow<DailyCoins>(true)->Show(true, CoinCount);
    match->ShowHeroMark();
    heroStarPanel->Fill(index);
}

/// The sign of a gate leaves the world for the score, which changes when it arrives.
void GameView::FlyToScore(rt::Object* sign) {
    const rt::Vec3 pixel = rt::Camera::Main()->WorldToPixels(sign->Place().Position());
    sign->SetParent(Owner(), false);
    sign->SetLayerBelow(Owner().Layer());
    sign->SetSiblingIndex(scoreMode->SiblingIndex() + 1);
    sign->Place().SetPosition({pixel.x, pixel.y, 0});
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
    pickups->Offer();
    buffOffers->Offer();
    buffOffers->ShowMinigameSkip();
    if (ItemManager::Instance().HasTutorial()) itemBoard->StartCoroutine(itemBoard->ShowItemTutorial());
    difficulty->OnAsked();
}

void GameView::OnInputBallKick(bool /*itemUsed*/, float, float) {
    ++UsedSteps;
    ++CurrentUsedSteps;
    pvpInfo->ShowStep(UsedSteps);
    itemBoard->Hide();
    match->ClearAllMark();   // the camera may come near a picked mate
    if (ABTest::MarkMainCharacterNamePlan() == 2) match->HideHeroName();
    words->ShowPlot(false);
    ShowButtons(false);
    pickups->Withdraw();
    buffOffers->Withdraw();
    TryCollectStar(-1);
    ++AdsManager::Instance().InterstitialInputAccumulator;

    const BallDestInput& input = *match->ballDestInput;
    const PlayerInfo* hero = match->GetPlayerInfoByDatabaseId(match->HeroDatabaseId, 0);
    const bool isHeros = hero && input.LastInput->playerid() == hero->PlayerId;
    const int wornTrail = ABTest::BallTrailAvatar();   // 1: the hero's kicks, 2: and every shot
    if (Ball* ball = match->GetBall()->GetBelow<Ball>())
        ball->EnableTrail(true, (input.HasShot() && wornTrail > 1) || (isHeros && wornTrail >= 1));
}

void GameView::OnMateTargeted(int playerId) {
    HideItemBoard();
    match->ShowSelectedMark(playerId);
    words->ShowPlot(true, "item_next_targetmate", true);
}

// ---- Items and buffs: each has its part of the HUD ----

void GameView::ShowItemBoard(const EngineMessages::PzInput& input) {
    itemBoard->Show(input);
}

void GameView::HideItemBoard() {
    itemBoard->Hide();
}

void GameView::OnItemChosen(std::optional<GameData::ItemID> item) {
    buffOffers->LockPowerShot(item && DecidesKick(BoostOf(*item)));
    ShowButtons(false);   // hiding the developer's would drop them if they are still on their way
    if (!item) return words->ShowPlot(false);
    HideButtons(true, false);
    words->ShowPlot(true, "item_desc_" + rt::ToLower(ItemManager::NameOf(*item)), true);
}

void GameView::StopBuff() {
    BuffOffers::StopAll();
}

}   // namespace PZ
