// The controller's life: what it links and listens to, and its work in each frame.
#include "game/match/controller/GameView.h"

#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/WindowID.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/MatchDifficulty.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/ScoreNews.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/hud/Commentary.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/EdgeMarks.h"
#include "game/match/hud/EventCoin.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/hud/PickupButtons.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/hud/StarPanel.h"
#include "game/match/hud/StepBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/show/GoalCelebration.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/MatchOpening.h"
#include "game/match/show/SetPieces.h"
#include "game/match/stars/DailyCoins.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/ui/Splash.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace PZ {

// Carries the match controller from creation to destruction: wiring buttons, building helpers,
// subscribing to events, and handling each frame, pause and quit. `Created` prepares what needs no
// match; `Start` then finds the match, builds the helpers and subscribes to the pitch and the
// driver before play begins. Subscriptions kept in `listening` last until `Destroyed` clears them.
// When there is no match, `Start` returns early and `Update`, `Paused` and `Quitting` do nothing.
// `isDecided` splits the leaving paths: a decided match is booked, an undecided one puts the
// streaks aside.
void GameView::Describe(rt::Fields<GameView>& saved) {
    saved("ingameMenu", &GameView::ingameMenu);
    saved("exitButton", &GameView::exitButton);
    saved("prepareBtn", &GameView::prepareBtn);
    saved("switchReplayBtn", &GameView::switchReplayBtn);
    saved("skipCineBtn", &GameView::skipCineBtn);
    saved("ticketBtn", &GameView::ticketBtn);
    saved("fade", &GameView::_fade);
    saved("scoreBoard", &GameView::scoreBoard);
    saved("scoreMode", &GameView::scoreMode);
    saved("scoreModeText", &GameView::scoreModeText);
    saved("countStepBoard", &GameView::countStepBoard);
    saved("heroStarPanel", &GameView::heroStarPanel);
    saved("plotText", &GameView::plotText);
    saved("paidEnergy", &GameView::paidEnergy);
    saved("commentary", &GameView::commentary);
    saved("lastDitch", &GameView::lastDitch);
    saved("marks", &GameView::marks);
    saved("jigsawCoin", &GameView::jigsawCoin);
    saved("itemBoard", &GameView::itemBoard);
    saved("pickups", &GameView::pickups);
    saved("buffOffers", &GameView::buffOffers);
    saved("pvpInfo", &GameView::pvpInfo);
    saved("developer", &GameView::developer);
}

// Both members are const, so they have to be made here. They receive a controller that is still
// under construction; the other helpers need the match as well and wait for `Start`.
GameView::GameView()
    : rewind(std::make_unique<Rewind>(*this)), settlement(std::make_unique<WinSettlement>(*this)) {}

// Defaulted here and not in the header, because the header only forward-declares the types behind
// its unique_ptrs, and deleting them needs the full definitions.
GameView::~GameView() = default;

// Goes through the match and keeps no pointer of its own, so it is null without a match and also
// while the match has no controller linked.
GameView* GameView::Current() {
    const Match* match = Match::GetMatch();
    return match ? match->gameView.Get() : nullptr;
}

// Runs before `match` is set, so nothing called from here may use it directly.
void GameView::Created() {
    GameDataEffective::Now().SnapshotMatchMode();
    SeasonAwardManager::BeginAttempt(CurrentMode().MatchSceneId);
    // -1 is also the tick of a fresh match record. That record outlives the controller and could
    // still hold the tick of an earlier match.
    NoteTick(-1);
    WireButtons();
    rt::AppLife::Closing().Add(this, &GameView::NameTheLoss);
    HideButtons(false, false);
    itemBoard->Hide();
    if (GameDataEffective::Now().IsNoviceScene()) ingameMenu->SetActive(false);
    if (GameDataEffective::Now().PKMode()) {   // where the score board would be
        rt::UiBox& counter = rt::UiBox::Of(Owner().GetBelow<DailyCoins>(true)->Owner());
        // The shift is added to the position given by the layout, so it may run only once per
        // controller: a second run would move the counter by 500 instead of 250.
        counter.SetAnchoredPosition(counter.AnchoredPosition() + rt::Vec2{0, 250});
    }
}

// The lambdas read `ending` and `match` when a button is pressed, not when it is wired: neither is
// set yet when `Created` calls this.
void GameView::WireButtons() {
    exitButton->Clicked.Add(this, &GameView::QuitGame);
    skipCineBtn->Clicked.Add(this, &GameView::OnSkipCine);
    switchReplayBtn->Clicked.Add({this, [this] { ending->ShowReplay(); }});
    ticketBtn->Clicked.Add({this, [] {
                                Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_InGameStore,
                                                                           std::any(false));
                            }});
    // Hiding the button along with the flag means that one showing of it sends the message once.
    prepareBtn->Clicked.Add({this, [this] {
                                 Common::Connection::Instance().WriteMessage(OpCode::CsSkipPrepare);
                                 awaitsKeeper = false;
                                 prepareBtn->Owner().SetActive(false);
                                 match->ballDestInput->ResetSave();
                             }});
}

// The order matters: `ScoreNews` takes `*words`, `ListenToPitch` stores a pointer to `words`, and
// `ListenToDriver` dereferences `match->remoteMatch`, so it follows `StartRemote`. Play begins
// only after everything listens.
void GameView::Start() {
    match = Match::GetMatch();
    if (!match) return;   // the layout alone, in a test or a picture
    words = std::make_unique<MatchWords>(*match, *this, *commentary, *plotText, *paidEnergy);
    scoreNews = std::make_unique<ScoreNews>(*match, *this, *scoreBoard, *words);
    difficulty = std::make_unique<MatchDifficulty>(*match, *developer);
    ListenToPitch();
    match->StartRemote();
    ListenToDriver();
    // `duel` is set only on this branch. Elsewhere it stays null, which `UpdateDuel` and
    // `OnGameFail` use to tell the two kinds of match apart.
    if (CurrentMode().InPvP) {
        duel = Owner().Add<DuelFlow>();
        duel->Begin(*this, *match);
    } else {
        RestartGame(true);
    }
    StadiumAdsSwitch::Instance().ShowAdBoardInfo(true, false);
    Splash::SendStartUpEvent();
}

/// What is asked, aimed, passed and taken.
void GameView::ListenToPitch() {
    // Entries in `listening` end when the list is cleared; handlers added with `+=` or `Add` are
    // not in it. Several entries hold a raw pointer to `words`, so `words` must not be replaced
    // while they live.
    BallDestInput& input = *match->ballDestInput;
    listening.emplace_back(input.OnAsked, this, &GameView::OnAsked);
    listening.emplace_back(input.OnInputBallKick, this, &GameView::OnInputBallKick);
    listening.emplace_back(input.OnMateTargeted, this, &GameView::OnMateTargeted);
    listening.emplace_back(input.OnVideoBuffAtWork, buffOffers.Get(), &BuffOffers::ShowActivatedBuff);
    listening.emplace_back(input.OnAdvice, words.get(), &MatchWords::Advise);
    listening.emplace_back(pickups->OnAdvice, words.get(), &MatchWords::Advise);
    listening.emplace_back(itemBoard->OnChosen, this, &GameView::OnItemChosen);
    // `close` is handed on to `ShowShop`, which runs it when the shop closes, or at once if no
    // shop opens.
    itemBoard->OnShopWanted += {this, [this](const std::string& what, rt::Delegate<> close) {
                                    ShowShop(true, what, std::move(close));
                                }};
    listening.emplace_back(buffOffers->OnPowerShot, itemBoard.Get(), &ItemBoard::ShowAgain);
    // The lambda looks up `difficulty` when the event fires.
    buffOffers->OnTeamStronger += {this, [this] { difficulty->ApplyDifficulty(); }};
    PitchTools& tools = *match->tools;
    listening.emplace_back(tools.OnGatePassed, this, &GameView::FlyToScore);
    listening.emplace_back(tools.OnGatesTakenBack, this, &GameView::ShowScore);
    listening.emplace_back(tools.OnGoalSwitched, words.get(), &MatchWords::TellGoalSwitched);
    listening.emplace_back(tools.OnPickUp, pickups.Get(), &PickupButtons::Collect);
    listening.emplace_back(tools.OnPickUpTakenBack, pickups.Get(), &PickupButtons::TakeBack);
    listening.emplace_back(HeroStarManager::Instance().OnTakenByBall, this,
                           &GameView::OnHeroStarCollectionChanged);
    RatingStarManager::Instance().OnScoreChanged.Add(
        this, [this](RatingStarManager::Term, int score) { countStepBoard->ShowScore(score); });
}

// Subscribes the four shows to the driver's news. Each must be built before its subscription,
// since the entries keep raw pointers to them, and `words` must already exist for its penalty
// event.
void GameView::ListenToDriver() {
    RemoteMatch& driver = *match->remoteMatch;
    opening = std::make_unique<MatchOpening>(*match, driver);
    setPieces = std::make_unique<SetPieces>(*match, driver);
    celebration = std::make_unique<GoalCelebration>(*match, driver);
    ending = std::make_unique<MatchEnding>(*match, driver);
    listening.emplace_back(driver.OnEntered, opening.get(), &MatchOpening::Begin);
    listening.emplace_back(Common::VurireMatchAI::OnMatchScoreChanged, celebration.get(),
                           &GoalCelebration::OnMatchScoreChanged);
    listening.emplace_back(words->OnPenaltySaved, celebration.get(), &GoalCelebration::CelebrateSave);
    listening.emplace_back(driver.OnMessage, this, &GameView::ConsumeMessage);
    listening.emplace_back(driver.OnReplay, this, &GameView::OnReplay);
    listening.emplace_back(driver.OnGoalOfFilm, scoreNews.get(), &ScoreNews::TellGoalAgain);
}

// Some of the events belong to singletons or classes that outlive this controller, so the
// subscriptions go first. The ambient sound is a singleton's too and would play on after the
// match.
void GameView::Destroyed() {
    listening.clear();
    SoundEffect::Instance().StopEnvironment();
}

// Labels are refreshed about twice a second, a duel in every frame. The timer drops any excess:
// with frames of 0.2 s it reaches 0.6 on the third, refreshes and starts again from 0.
void GameView::Update() {
    if (!match) return;
    timer += rt::Clock::DeltaTime();
    if (timer > 0.5f) {
        timer = 0;
        ShowTicketCount();
        developer->Refresh();
    }
    if (DuelPanel::IsDuel() && !isLeaving) UpdateDuel();
}

void GameView::ShowTicketCount() {
    // The label is found by name at each call, so the button's layout must keep a child called
    // "Count" that carries a `UiText`.
    ticketBtn->Owner().FindBelow("Count")->Get<rt::UiText>()->SetText(
        std::to_string(RewindCoinData::Count()));
}

void GameView::OnUpdate() {
    developer->ShowTick();
    // `CanPause` has to be tested first: when it is false, `TakeBackBelow` is not called and the
    // key press is left alone.
    if (CanPause() && Common::TakeBackBelow()) QuitGame();   // else the key belongs to the newest window
    StadiumAdsSwitch::Instance().UpdateCameraRef(nullptr);
    marks->Follow(*match);
}

// Shared by the back key and the return to the app, so both refuse the pause in the same
// situations.
bool GameView::CanPause() const {
    namespace Id = Common::WindowID;
    const auto isOpen = [](std::string_view id) { return Common::ViewManager::Instance().IsWindowOpen(id); };
    // Covers the wait before the exit button appears. With the delay routine running, no film and
    // the match undecided, the pause is allowed although the button is still hidden. `isDecided`
    // matters only here: a visible exit button allows the pause in either case.
    const bool isButtonDue = delayShowButtonsCO && !match->IsCinematic() && !isDecided;   // play has begun
    return !buffOffers->videoPlaying && (exitButton->Owner().IsActiveInScene() || isButtonDue) &&
           !isLeaving && !pauseMenu && !asksForEnergy && !isOpen(Id::Win_InGameSettingSimple) &&
           !isOpen(Id::Win_RewindConfirmCountStep) && !isOpen(Id::Win_InGameStore);
}

void GameView::TryIngameMenu() {
    if (CanPause()) QuitGame();
}

void GameView::Paused(bool paused) {
    if (!match) return;
    // Coming back to the app opens the pause menu, so that play does not run on unattended. A duel
    // gets no menu.
    if (!paused && GameDataEffective::Now().PvPMode == 0) TryIngameMenu();
    // An undecided match needs both directions, to take the streaks off and to put them back. A
    // decided one acts only on the way out.
    if (!isDecided) return SetStreaksAside(paused);
    if (paused) settlement->Book();   // he may not come back
}

/// They are off the save while the game is away, so that ending it cannot dodge a defeat.
void GameView::SetStreaksAside(bool aside) {
    const auto& context = GameDataEffective::Now();
    if (!RunningEvents::IsCareerMatch() || !RunningEvents::IsFrontier()) return;
    // Deleting touches only the save; coming back writes what the context reports. If that is a
    // streak of 4, the key vanishes on leaving and holds 4 again on return; if the app ends in
    // between, it stays deleted.
    if (aside) {
        EasySave::DeleteInt(saveKey::winningStreak);
        EasySave::DeleteInt(saveKey::seasonWinningStreak);
    } else {
        EasySave::SetInt(saveKey::winningStreak, context.WinningStreakCount());
        EasySave::SetInt(saveKey::seasonWinningStreak, context.SeasonWinningStreakCount());
    }
    // Stands before the early return because it has to hear of both leaving and coming back.
    OuterBuildManager::Instance().HandleAppPause(aside);
    if (!aside) return;
    PlayerSetting::MarkLocalDirtyFlag();   // a deleted value alone is never written
    PlayerSetting::SaveBeforeLeaving();    // no frame follows
}

/// Whoever closes the game after the last goal has won the match, also when the ball has yet to be seen in
/// the net; before, he gives it up.
void GameView::Quitting() {
    // Leaving already under way, or a driver that was never started, leaves nothing to settle. A
    // pause followed by quitting gets here after `Paused` has done the same work, so both branches
    // must bear being run twice.
    if (!match || isLeaving || !match->remoteMatch) return;
    isDecided ? settlement->Book() : SetStreaksAside(true);
}

}   // namespace PZ
