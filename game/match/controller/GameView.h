#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Event.h"
#include "game/gamedata/Items.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/OpCode.h"
#include "runtime/scene/Component.h"

namespace google::protobuf {
class MessageLite;
}
namespace rt {
class Button;
}
namespace Common {
class WindowBase;
}
namespace EngineMessages {
class PzGameOver;
class PzInput;
}   // namespace EngineMessages
class StringID;
class Win_InGameSetting;

namespace PZ {

class BuffOffers;
class Commentary;
class DeveloperControls;
class DuelFlow;
class DuelPanel;
class EdgeMarks;
class EventCoin;
class GoalCelebration;
class ItemBoard;
class LastDitchBar;
class Match;
class MatchDifficulty;
class MatchEnding;
class MatchOpening;
class MatchScoreBoard;
class MatchWords;
class PickupButtons;
class Rewind;
class ScoreNews;
class ScreenFade;
class SetPieces;
class StarPanel;
class StepBoard;
class WinSettlement;

/// How the attempt at the match stands.
struct Attempt {
    int TotalScore = 0;    // what the goals of score levels were worth
    int MyScore = 0;       // goals of this attempt
    int MyGoalCount = 0;   // levels won in this match
    int RemainSteps = 0;
    int UsedSteps = 0, CurrentUsedSteps = 0;   // kicks in the match and in this entry
    std::array<int, 3> RatingStarScores{};
    int CoinCount = 0;                  // stars or coins taken on the pitch
    std::vector<bool> HeroStarRecord;   // of the levels before this one
};

/// The controller of a match: runs a scene as a list of entries, reacts to the engine's messages, rules the
/// HUD, offers rewinds and leaves. What a win pays is `WinSettlement`'s.
///
/// It stands on the HUD's canvas in the scene "InGame" and lives as long as that. Others reach it through
/// `Match::gameView`. It answers for its levels, too, which are class-wide and outlive it, and for how the
/// attempt stands. See docs/controller.md.
class GameView : public rt::Component, public MatchLevels, public Attempt {
public:
    GameView();
    ~GameView() override;
    static void Describe(rt::Fields<GameView>& saved);
    /// None outside a match.
    static GameView* Current();

    // ---- Its rooms, from the start of the match on ----

    std::unique_ptr<MatchWords> words;
    std::unique_ptr<ScoreNews> scoreNews;
    std::unique_ptr<MatchDifficulty> difficulty;
    std::unique_ptr<MatchOpening> opening;
    std::unique_ptr<SetPieces> setPieces;
    std::unique_ptr<GoalCelebration> celebration;
    std::unique_ptr<MatchEnding> ending;

    // ---- The level sequence ----

    /// `bSwitchScene`: the scene is entered afresh, so the list is built and the opening plays.
    void RestartGame(bool bSwitchScene);
    /// Ends the current entry. False: the match is over.
    bool NextLevel();
    /// His side has scored. A match that this wins can no longer be left or lost, before the engine ends the
    /// level.
    void OnGoal();
    void OnLevelWon();
    bool IsDecided() const { return isDecided; }
    void PlayNextLevelTransition();
    void CancelTransition();   // and the level that it would start
    void OnUpdate();           // each frame in which the match runs

    // ---- Cutscenes, fades, sound ----

    void ShowRealGame();
    /// Fanfare and confetti for the match, unless he has lost it; and the words, if the result has a place
    /// for them. `result`: none when it did not open.
    void ShowLevelComplete(const Common::WindowBase* result);
    void CoverPicture(bool isCovered);
    void StartReplayFading();
    rt::Routine NoTimelineFading();
    rt::Routine CloseLoadingAfterMatchFrame();
    static void CloseLoadingWindows();
    static void ActiveMatchBGM();
    static void ActiveMatchSoundEffect(bool start);

    // ---- HUD ----

    void ShowGameUI();
    void ShowButtons(bool manually);
    void HideButtons(bool debugButtonsOnly, bool manually);
    void SetPvPInfoVisible(bool visible);
    /// A film keeps the views that it began with.
    void OfferOtherView();
    void OnHeroStarCollectionChanged(int index);

    rt::Ref<rt::Button> exitButton, prepareBtn, switchReplayBtn;

    // ---- Items and buffs ----

    void ShowTicketCount();   // of those that pay for a rewind
    rt::Ref<ItemBoard> itemBoard;
    rt::Ref<BuffOffers> buffOffers;

    // ---- Failure and rewind ----

    const std::unique_ptr<Rewind> rewind;
    void OnGameFail(bool isOffside);
    bool failed = false;   // a level of this match was lost, whether rewound or not
    void UncountStep();
    void LoseSomethingAndRetry();

    // ---- Steps back and forth without an offer, mostly for developers ----

    void RetryStep(bool debug);
    void ReplayStep();
    void OnQuickWin();
    rt::Ref<DeveloperControls> developer;

    // ---- Winning and leaving ----

    const std::unique_ptr<WinSettlement> settlement;   // of this match: all that a win pays
    /// Pays a win with these stars, whatever was taken. Play itself books through `settlement`.
    void OnGameWin(int finalStar, int recordStar);
    void QuitGame();   // the pause
    void ExitGame();
    /// `initiative`: the player chose to leave. `pvp`: to the duel lobby instead of the map.
    void Back2Levels(bool initiative, bool pvp);
    static void LogNewbieLevel1(std::string_view step);

    // ---- Duel ----

    rt::Ref<DuelFlow> duel;   // none unless a server runs the match

private:
    // Life
    void Created() override;
    void Start() override;
    void Update() override;
    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;
    void ListenToPitch();
    void ListenToDriver();
    void WireButtons();
    static void SetStreaksAside(bool aside);
    bool CanPause() const;
    void TryIngameMenu();

    // Levels
    void ResetAttempt();
    void DelayRestartGame();
    bool BuildEntryList();
    void TakeEntry();
    void NoteWin();
    void PrepareNewLevel();
    void DelayNextLevel();
    void StartLevelAtCurrentIndex();
    std::string FormatRemainPlayableLevels() const;

    // Messages
    void ConsumeMessage(OpCode opCode, const google::protobuf::MessageLite* message);
    void OnGoalSeen();
    void ShowEventCoin();
    void OnLastTouch(int databaseId);
    void OnDecision(const EngineMessages::PzInput& input);
    void OnRetryAnswered();
    void OnLevelOver(const EngineMessages::PzGameOver& end);
    void OnOffside();
    void OnPass(OpCode opCode, int databaseId);

    // Cutscenes
    void OnTimelineOffsideOver();
    rt::Routine PlayReplayBgm();

    // HUD
    void ShowBoards();
    void OfferReady();
    rt::Routine DelayShowButtons();
    void OnAsked();
    void OnInputBallKick(bool itemUsed, float, float);
    void OnMateTargeted(int playerId);
    void OnItemChosen(std::optional<GameData::ItemID> item);
    void FlyToScore(rt::Object* sign);
    void ShowScore();
    void OnReplay(const Entry& played);
    bool TryCollectStar(int carrier);
    /// Pauses the match until `close`.
    void ShowShop(bool ShowRetryVideo, std::string_view tunnel, rt::Delegate<> close);
    void OnSkipCine();

    // Failure
    void StartOffsideTimeline();
    void DialogWarningEnergy();
    void InterruptPlay();
    void _LoseSomethingAndRetry();
    void BeginAgain();
    void LoseSomethingOnFail();

    // Leaving
    void NameTheLoss();
    void OpenPause();
    void PlayOn();
    void RestartFromMenu();
    void CloseMatch();

    // Duel
    void UpdateDuel();
    void FailDuelLevel();
    void RestartRealPvPLevel();

    rt::Ref<Match> match;
    std::vector<Common::Listening> listening;

    // The HUD's parts, linked by its layout
    rt::Ref<ScreenFade> _fade;
    rt::Ref<MatchScoreBoard> scoreBoard;
    rt::Ref<StepBoard> countStepBoard;
    rt::Ref<StarPanel> heroStarPanel;
    rt::Ref<Commentary> commentary;
    rt::Ref<LastDitchBar> lastDitch;
    rt::Ref<EdgeMarks> marks;
    rt::Ref<EventCoin> jigsawCoin;
    rt::Ref<PickupButtons> pickups;
    rt::Ref<DuelPanel> pvpInfo;
    rt::Ref<rt::Object> ingameMenu, plotText, scoreMode, paidEnergy;
    rt::Ref<StringID> scoreModeText;
    rt::Ref<rt::Button> skipCineBtn, ticketBtn;

    bool switchScene = false;
    bool restartCurrentLevel = false;   // the next transition plays this entry again
    bool isDecided = false;             // the last level is won
    bool isRestarting = false;          // until the wipe covers the screen
    bool startsOver = false;            // by his own wish, from the pause
    bool asksForEnergy = false;
    bool isLeaving = false;
    bool awaitsKeeper = false;   // to say that he is ready; the engine does not hear it before it has asked
    bool _logicShowUI = false;
    rt::RoutineHandle delayShowButtonsCO;
    float timer = 0;   // since the labels were last refreshed

    rt::Ref<Win_InGameSetting> pauseMenu;   // also while it slides away
};

}   // namespace PZ
