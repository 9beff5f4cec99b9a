// What plays behind the result window.
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/show/CutsceneProps.h"
#include "game/match/show/GoalCelebration.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/MatchOpening.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/MatchDay.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"

namespace PZ {
namespace {

// True just for a cup tie lost on goals while SeasonRank() is 0. The comparison is strict: 1:1
// gives false, and ChooseEndMatchTimeline goes on to its general cutscenes. The context's Scene
// must be set.
bool IsKnockedOutOfCup(const GameDataEffective& context) {
    const GameData::Scene& scene = *context.Scene;
    return scene.MyScore < scene.OppoScore && context.SeasonRank() == 0 &&
           (GameData::IsLeagueCupMatch(scene) || GameData::IsClubChampionCupMatch(scene) ||
            GameData::IsContinentalMatch(scene, true) || GameData::IsWorldMatch(scene, true));
}

// The path is all that OnEndMatchTimelineLoaded has to go by, since ChooseEndMatchTimeline may
// have swapped a ceremony in without keeping a rank. Ranks 0 and 1 are recognised.
bool IsMedalCeremony(const std::string& path) {
    return path == LevelTimeLineConfig::GetOlympicMedalTimeline(0) ||
           path == LevelTimeLineConfig::GetOlympicMedalTimeline(1);
}

/// A trial ends with its goal's cutscene.
bool IsTrainingSession() {
    const int scene = CurrentMode().MatchSceneId;
    return MatchOpening::TimelineMemorySupprot() && GameData::IsTraining(scene) && !GameData::IsTrial(scene);
}

}   // namespace

std::string& MatchEnding::endLeagueTimelineScene() {
    static rt::Static<std::string> scene;
    return *scene;
}

// Runs from the `loaded` callbacks, so the match keeps the picture until a cutscene is ready to
// take it. OnEndLeagueTimelineOver lifts the forced LOD again.
void MatchEnding::TakeStage() {
    driver.CheckForceLOD3();
    match.picture.LeaveToOthers();
}

// Entry to the closing chain: end cutscene, OnEndMathOver, perhaps the walk-off, then
// OnLeaveTimelineOver. The two flags get their defaults before the branches, because the duel, the
// training and the cup exits overwrite them.
void MatchEnding::StartEndMatchTimeline() {
    endLeagueTimelineScene().clear();
    needLeave = true;
    staysOnPicture = false;
    if (CurrentMode().RealPvP) return StartDuelTimeline();
    if (IsTrainingSession()) return StartTrainingTimeline();
    // Without cutscenes the same chain is run through at once: OnEndMathOver, StartLeaveTimeline
    // and OnLeaveTimelineOver pass straight on to OnEndLeagueTimelineOver, which starts the replay
    // if there is a clip.
    if (!MatchOpening::NeedTimeline()) return OnEndMathOver();
    ChooseEndMatchTimeline();
    // Stays set through the whole chain, the lingering picture included, until
    // OnEndLeagueTimelineOver clears it.
    driver.pauseUpdate = true;
    MatchCutscene{.path = endMatchTimeline,
                  .options = MatchCutscene::Staying(endMatchTimeline, 0),
                  .loaded = {this, &MatchEnding::OnEndMatchTimelineLoaded},
                  .over = {this, &MatchEnding::OnEndMathOver}}
        .Play();
}

// There is no walk-off here. AutoUnLoad off and the Linger mode keep the last picture up, and
// staysOnPicture makes OnLeaveTimelineOver offer the replay instead of starting it.
void MatchEnding::StartTrainingTimeline() {
    needLeave = false;
    staysOnPicture = true;
    driver.pauseUpdate = true;
    MatchCutscene{
        .path = LevelTimeLineConfig::GetTrainingEndTimeline(),
        .options = {.canSKip = false, .AutoUnLoad = false, .DirectorWrapMode = rt::Director::Wrap::Linger},
        .loaded = {this, &MatchEnding::TakeStage},
        .over = {this, &MatchEnding::OnEndMathOver}}
        .Play();
}

// The order of the branches is the priority: a repeated ending, then the hat-trick, the cup exit,
// the legend, and last the plain result. It may also clear needLeave, so it has to run after
// StartEndMatchTimeline has set the default.
void MatchEnding::ChooseEndMatchTimeline() {
    using Cutscenes = LevelTimeLineConfig;
    const auto& context = GameDataEffective::Now();
    const int own = context.Scene->MyScore, other = context.Scene->OppoScore;
    // Holds while there are fewer meeting records for this match than legends on the other side:
    // with three legends, a count of 2 still passes and 3 does not.
    const bool meetsLegend =
        match.OppoLegend && ABTest::TimelineMeetLegend() && !context.DailyLevels() &&
        Utils::GetMeetLegendRecordCount(context.MatchSceneId) < std::ssize(match.LegendIds[1]);
    // A path left from an earlier ending is kept, so a repeat shows the same cutscene whatever the
    // new score. The exception is the lost final, which goes on to the medal ceremony.
    if (!endMatchTimeline.empty()) {   // played again without leaving
        if (endMatchTimeline == Cutscenes::GetEndCup2ndTimeline())
            endMatchTimeline = Cutscenes::GetOlympicMedalTimeline(0);
        // The walk-off is not repeated either.
        needLeave = false;
    } else if (own >= 1 && own >= other && match.HatterPlayerId >= 0 && !context.InPvP) {
        endMatchTimeline = Cutscenes::GetHattrickTimeline();
    } else if (IsKnockedOutOfCup(context)) {
        // A lost final and an earlier exit differ in cutscene, but neither is followed by the
        // walk-off.
        endMatchTimeline = GameData::IsCupFinal(*context.Scene) ? Cutscenes::GetEndCup2ndTimeline()
                                                                : Cutscenes::GetEndCupKneelTimeline();
        needLeave = false;
    } else {
        // The legend goes before the result, so at 2:0 his cutscene replaces the winning one. A
        // hat-trick scored in a 3:4 defeat also ends up here, unless it was a cup exit.
        endMatchTimeline = meetsLegend    ? Cutscenes::GetOppoLegendTimeline()
                           : own > other  ? Cutscenes::GetLevelWinTimeLine()
                           : own == other ? Cutscenes::GetLevelFlatTimeLine()
                                          : Cutscenes::GetLevelLoseTimeLine();
    }
}

// The props can be set up only now, because they are looked up by name in the loaded scene.
// Cutscenes not named here need none.
void MatchEnding::OnEndMatchTimelineLoaded() {
    TakeStage();
    const std::string_view scene = CutsceneProps::SceneNameOf(endMatchTimeline);
    if (IsMedalCeremony(endMatchTimeline)) {
        CutsceneProps::SetupMedal(GameDataEffective::Now().SeasonRank());
        CutsceneProps::SetupChampionCup("cup_2nd_medal", "cup_ALL");
    } else if (scene == "end_fail2") {
        CutsceneProps::SetupChampionCup(scene, "hold_cup_animation");
    } else if (scene == "hattrick") {
        CutsceneProps::HandBallTo(CutsceneProps::FindRoot(scene, "ball_anchor"));
    }
}

// Reached after a cutscene and also without one, so ball and medals are cleared away whether or
// not they were handed out.
void MatchEnding::OnEndMathOver() {
    CutsceneProps::TakeBallBack();
    CutsceneProps::RemoveMedals();
    needLeave ? StartLeaveTimeline() : OnLeaveTimelineOver();
}

void MatchEnding::StartLeaveTimeline() {
    if (!MatchOpening::NeedTimeline()) return OnLeaveTimelineOver();
    const std::string path = LevelTimeLineConfig::GetLevelLeaveTimeline();
    driver.pauseUpdate = true;
    MatchCutscene{.path = path,
                  .options = MatchCutscene::Staying(path, 0),
                  .loaded = {this, &MatchEnding::TakeStage},
                  .over = {this, &MatchEnding::OnLeaveTimelineOver}}
        .Play();
}

// Comes by twice when the picture lingers. The first pass leaves it loaded, offers the replay and
// reports the duel's end; the second comes from ShowReplay with the flag cleared, unloads the
// cutscene and goes on to the replay.
void MatchEnding::OnLeaveTimelineOver() {
    if (!staysOnPicture) {
        LevelTimelineLoader::Instance().UnLoadPreTimeline();
        return OnEndLeagueTimelineOver();
    }
    const bool isFirst = GameDataEffective::Now().IsNoviceScene();   // it has one button
    if (ReplayManager::Instance().HasReplayClip() && !isFirst) match.StartCoroutine(OfferReplay());
    FireRealPvPEndTimelineDone();
}

rt::Routine MatchEnding::OfferReplay() {
    co_await rt::NextFrame();
    match.gameView->OfferOtherView();
}

// The flag is cleared before the call, otherwise OnLeaveTimelineOver would take the lingering
// branch again and offer the replay instead of starting it.
void MatchEnding::ShowReplay() {
    if (!std::exchange(staysOnPicture, false)) return driver.SwitchReplayCamera();
    OnLeaveTimelineOver();
}

void MatchEnding::GoToReplay() {
    // Comes before the stop: should stopping lead into OnEndMathOver, no walk-off may start from
    // there.
    needLeave = false;
    LevelTimelineLoader::Instance().StopTimeLine(true);
    if (staysOnPicture) ShowReplay();
}

void MatchEnding::StartEndLeagueTimeline() {
    endLeagueTimelineScene().clear();
    if (!MatchOpening::NeedTimeline()) return OnEndLeagueTimelineOver();
    const auto& context = GameDataEffective::Now();
    const bool isOlympic = GameData::IsOlympicMatch(*context.Scene, true);
    const std::string path = isOlympic ? LevelTimeLineConfig::GetOlympicMedalTimeline(context.SeasonRank())
                                       : LevelTimeLineConfig::GetEndLeagueTimeline();
    const std::string scene(CutsceneProps::SceneNameOf(path));
    // Serves as a switch as well: OnEndLeagueTimelineLoaded takes an empty name for the medal
    // ceremony and a filled one for the cup celebration.
    if (!isOlympic) endLeagueTimelineScene() = scene;
    driver.pauseUpdate = true;
    // The callback holds its own copy of the scene name, since the local one is gone by the time
    // loading ends.
    MatchCutscene{.path = path,
                  .options = {.canSKip = false},
                  .loaded = {this, [this, scene] { OnEndLeagueTimelineLoaded(scene); }},
                  .over = {this, &MatchEnding::OnEndLeagueTimelineOver}}
        .Play();
}

void MatchEnding::OnEndLeagueTimelineLoaded(const std::string& scene) {
    TakeStage();
    if (endLeagueTimelineScene().empty()) {
        CutsceneProps::SetupMedal(GameDataEffective::Now().SeasonRank());
        CutsceneProps::HideCup(scene);
    } else {
        MatchDay::HasLoserLeft() = true;
        CutsceneProps::SetupChampionCup(scene, "cup_walk_animation");
        CutsceneProps::SetupChampionCup(scene, "hold_cup_animation");
    }
    // OnEndLeagueTimelineOver puts the height back to 0.01.
    CastPlaneShadow::SetShadowY(0.2f);   // they stand on a box
}

// The common exit of all closing cutscenes, and of the case where none is played. It undoes what
// TakeStage and the ceremonies have changed and hands the pitch to the replay.
void MatchEnding::OnEndLeagueTimelineOver() {
    GameView& view = *match.gameView;
    CutsceneProps::RemoveMedals();
    driver.CancelForceLOD3();
    CastPlaneShadow::SetShadowY(0.01f);
    rt::Log::Info("[pauseUpdate] OnEndLeagueTimelineOver => false");
    // Goes before the single step of 0.02 s, which is meant to run on a driver that is no longer
    // paused.
    driver.pauseUpdate = false;
    driver.UpdateFrame(0.02f);
    match.ShowAllPlayers();
    if (ReplayManager::Instance().HasReplayClip()) {
        if (CurrentMode().RealPvP) match.Resume();
        driver.StartReplay(false);
        if (MatchOpening::NeedTimeline()) view.StartReplayFading();
    }
    FireRealPvPEndTimelineDone();
}

// ---- Duels ----

void MatchEnding::ResetDuel() {
    realPvPEndTimelineDone = {};
    realPvPEndTimelineStarted = realPvPEndTimelineFinished = realPvPEndTimelineTimeoutStarted = false;
    match.gameView->celebration->celebrating = false;
}

// May be called repeatedly: it does nothing until the server's result is there, and the exchange
// lets the cutscene start once until ResetDuel.
void MatchEnding::StartDuelEndWhenKnown() {
    if (!CurrentMode().RealPvP || realPvPEndTimelineFinished || !PvpNet::Session().Result) return;
    if (!std::exchange(realPvPEndTimelineStarted, true)) StartEndMatchTimeline();
}

/// The player's own hero and his opponent, whatever the result.
void MatchEnding::StartDuelTimeline() {
    const auto& context = GameDataEffective::Now();
    // The result must have arrived; StartDuelEndWhenKnown checks that before it comes here.
    const int result = PvpNet::Session().Result->result();
    const bool won = result == Srv::PVP_RESULT_WIN, isDrawn = result == Srv::PVP_RESULT_DRAW;
    needLeave = false;
    staysOnPicture = true;
    endMatchTimeline = LevelTimeLineConfig::GetPvPPostMatchTimeline(result);
    MatchWords& words = *match.gameView->words;
    // Running commentary ends first, so that the verdict below is not cut off with it. A draw gets
    // neither words nor sound.
    words.EndCommentary();
    words.ShowPlot(false);
    TimeLineLoadParameter options = MatchCutscene::Staying(endMatchTimeline, 0);
    options.canSKip = false;
    options.DirectorWrapMode = rt::Director::Wrap::Linger;
    if (!isDrawn) {
        won ? words.AutoCommentary("you_win", Comment::Kind::Goal)
            : words.AutoCommentary("you_lose", Comment::Kind::Bad);
        SoundEffect::Instance().Play(won ? SoundID::LevelCompleteChampion : SoundID::ui_pvp_fail);
    }
    options.ForceTeamAvatarBind = true;
    options.enableLod = false;
    options.MyTeamAvatarId = context.MyTeamAvatarId;
    options.OppTeamAvatarId = context.OppoTeamAvatarId;
    driver.pauseUpdate = true;
    MatchCutscene{.path = endMatchTimeline,
                  .options = options,
                  .loaded = {this, &MatchEnding::TakeStage},
                  .over = {this, &MatchEnding::OnEndMathOver}}
        .Play();
}

// Outside a duel, or once its ending is finished, `done` runs at once. While one callback is
// waiting, a later one is dropped.
void MatchEnding::TriggerRealPvPEndTimeline(rt::Delegate<> done) {
    if (!CurrentMode().RealPvP || realPvPEndTimelineFinished) return done();
    if (!realPvPEndTimelineDone) realPvPEndTimelineDone = done;
    // During a goal celebration the cutscene is not started from here, but the timeout below
    // already runs.
    if (!realPvPEndTimelineStarted && !match.gameView->celebration->celebrating) {
        if (!PvpNet::Session().Result) return;
        StartDuelEndWhenKnown();
    }
    if (!std::exchange(realPvPEndTimelineTimeoutStarted, true))
        match.StartCoroutine(RealPvPEndTimelineTimeout());
}

rt::Routine MatchEnding::RealPvPEndTimelineTimeout() {
    constexpr float longest = 20;   // s
    // Counts unscaled time, so slow motion or a stopped time scale does not stretch the 20 s. The
    // loop also ends as soon as the callback has been run or dropped.
    for (float waited = 0; waited < longest && realPvPEndTimelineDone;
         waited += rt::Clock::UnscaledDeltaTime())
        co_await rt::NextFrame();
    if (!realPvPEndTimelineDone) co_return;
    rt::Log::Warning("RealPvP: end timeline callback timeout, open debriefing anyway");
    FireRealPvPEndTimelineDone();
}

// The finished flag is set first, so a callback that calls TriggerRealPvPEndTimeline again is
// answered at once. The member is emptied before the call, which keeps a second pass from running
// the same callback.
void MatchEnding::FireRealPvPEndTimelineDone() {
    realPvPEndTimelineFinished = true;
    std::exchange(realPvPEndTimelineDone, {})();
}

}   // namespace PZ
