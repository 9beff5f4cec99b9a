/*
 * Leads from the loaded match to the kick-off through a chain of cutscenes, each started by the
 * end of the one before. The walk-in may take several steps: the last path, kept in `walkIn`,
 * decides which comes next, and Begin must clear it first. After its last step come the choice of
 * sides and the kick-off cutscene, both optional, and then DoKickOff, which undoes the staging and
 * starts the level. Where a cutscene is not wanted its end handler is called directly, so the
 * order stays the same. A duel skips the cutscenes and waits for its server before the kick-off.
 */
#include "game/match/show/MatchOpening.h"

#include <algorithm>

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpNet.h"
#include "game/duel/WaitUpTo.h"
#include "game/foundation/AppState.h"
#include "game/foundation/Util.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/timeline/CutSceneSetting.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/scene/Match.h"
#include "game/match/show/CutsceneProps.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/ScoreBoard3D.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/motion/Director.h"

namespace PZ {
namespace {

using Cutscenes = LevelTimeLineConfig;

/// Outlives the match: the controller and the menus ask what came last.
struct WalkIn {
    std::string admissionPath;   // empty before the first step
    // Set by GetAdmissionTimeLine for cup finals and matches of nations. It stays false when that
    // returns early, as with the hero's tifo.
    bool isCupAdmission = false;
};
rt::Static<WalkIn> walkIn;

// Compares the scene name of the latest step, not its full path. During StartAdmissionTimeline
// that is the old step until the new path is assigned.
bool WalkInIs(std::initializer_list<std::string_view> names) {
    return std::ranges::count(names, CutsceneProps::SceneNameOf(walkIn->admissionPath)) > 0;
}

// From the second season on, the first home match always qualifies. Other home matches need a draw
// below 20: 19 passes, 20 does not.
bool FansGreetHero(const GameData::Scene& scene) {
    if (CurrentStadium().tifo != GameData::Stadium::Tifo::ForHero || !ABTest::HeroTifo() ||
        scene.SeasonId < 2)
        return false;
    return scene.IsFirstHomeMatch ||
           (scene.IsHome && Common::Util::RandomGet(CurrentMode().MatchSceneId, 100) < 20);
}

/// The titles name the hosts first, so their men walk on the left.
bool WalksOnTheRight() {
    const auto& scene = GameDataEffective::Now().Scene;
    return scene && !scene->IsHome;
}

/// Only the usual walk-in leads to the centre spot.
bool LeadsToKickOff() {
    // False in a duel too, where the path is left empty; this also rules out the choice of sides.
    return MatchOpening::NeedTimeline() && WalkInIs({"admission_1", "tifo3"});
}

/// The hero tosses the coin once a season, when he is captain or wears a legend's number.
bool TakeTurnToChooseSide() {
    const auto& context = GameDataEffective::Now();
    const GameData::Season* season = GameData::GetSeasonById(context.Scene->SeasonId);
    if (context.DailyLevels() || !season || !LeadsToKickOff()) return false;
    const bool isNational = GameData::IsNationalMatch(*context.Scene);
    // The number worn for club or nation is compared with the legend's number of that same side.
    const bool isLegend =
        isNational
            ? PlayerSeasonDataSave::GetNationNumberInSeason(season->Id) == season->LegendaryNationNumber
            : PlayerSeasonDataSave::GetClubNumberInSeason(season->Id) == season->LegendaryNumber;
    const std::string captainKey =
        (isNational ? saveKey::isNationalCaptainS : saveKey::isClubCaptainS) + std::to_string(season->Id);
    if (!isLegend && EasySave::GetInt(captainKey, 0) != 1) return false;
    // With season 2 stored, another match of season 2 is refused and season 3 passes. The new
    // value is written after all other checks, so a refusal does not use up the season's turn.
    if (EasySave::GetInt("last_choose_side_season", 0) >= season->Id) return false;
    EasySave::SetInt("last_choose_side_season", season->Id);
    return true;
}

void StartMatchSounds() {
    GameView::ActiveMatchBGM();
    GameView::ActiveMatchSoundEffect(!CurrentStadium().isSpooky);
}

}   // namespace

bool MatchOpening::TimelineMemorySupprot() {
    // The bound lies just above 1.5 GB: a device that reports 1536 MB gets no cutscenes.
    return rt::Profile::Current().memoryMB >= 1537;
}

bool MatchOpening::NeedTimeline() {
    // Training has walk-in cutscenes as well, so GetAdmissionTimeLine asks for the memory alone
    // and not for this.
    return TimelineMemorySupprot() &&
           (CurrentMode().IsLegendaryMatch || GameData::IsFormalMatch(CurrentMode().MatchSceneId));
}

bool MatchOpening::IsCeremony() {
    return walkIn->isCupAdmission;
}

// Picks the step that follows `walkIn->admissionPath`; empty means no cutscene. A final goes from
// the opening scene to the walk and then to the usual walk-in, a match of nations from tifo or
// flags to the anthem and then to the usual one. It also updates isCupAdmission, so calling it has
// an effect.
std::string MatchOpening::GetAdmissionTimeLine() {
    const auto& context = GameDataEffective::Now();
    if (!TimelineMemorySupprot() || context.NoviceSkipAdmission() || !context.Scene) return {};
    if (!MatchLevels::CurrentLevel() || MatchLevels::CurrentLevel()->Time < 1) return {};
    const GameData::Scene& scene = *context.Scene;
    const bool isFirstStep = walkIn->admissionPath.empty();
    // Goes before the cup steps, so the greeting replaces them. Its scene counts as a last step,
    // and no other walk-in follows.
    if (isFirstStep && FansGreetHero(scene)) return Cutscenes::GetHeroTifoTimeline();

    const bool isFinal = GameData::IsCupFinal(scene);
    const bool isOfNations =
        GameData::IsContinentalMatch(scene, false) || GameData::IsWorldMatch(scene, false);
    walkIn->isCupAdmission = isFinal || isOfNations;
    // Asked before the nations, so a final between nations takes the cup's way, without flags or
    // anthem.
    if (isFinal) {
        if (isFirstStep) return Cutscenes::GetCupEnterFieldOpenSceneTimeline();
        if (WalkInIs({"cup_enter_field_open_scene"})) return Cutscenes::GetCupEnterFieldWalkTimeline();
    } else if (isOfNations) {
        const bool hasRoomForTifo = scene.IsHome && CurrentStadium().hasRoomForTifo;
        if (isFirstStep)
            return hasRoomForTifo ? Cutscenes::GetNationalTimeline()
                                  : Cutscenes::GetNationalShowFlagTimeline();
        if (WalkInIs({"tifo", "national_show_flag"})) return Cutscenes::GetNationalAnthemTimeline();
    }
    // The usual walk-in, and also the closing step of both chains above once their own scenes have
    // been shown.
    return Cutscenes::GetAdmissionTimeLine(context.MatchSceneId);
}

// A path left from the match before would make the chain start in its middle.
void MatchOpening::Begin() {
    *walkIn = {};
    StartAdmissionTimeline();
}

// Runs once for each step of the walk-in; OnAdmissionTimeLineOver calls it again until a last step
// has been shown.
void MatchOpening::StartAdmissionTimeline() {
    GameView& view = *match.gameView;
    driver.pauseUpdate = true;
    if (CurrentMode().RealPvP) {
        // The empty path counts as a last step, so the call below runs through to
        // OnKickOffTimelineOver without a cutscene.
        walkIn->admissionPath.clear();
        view.ending->ResetDuel();
        StartMatchSounds();
        OnAdmissionTimeLineOver();
        if (!AppState::DebugLevels) view.StartCoroutine(view.CloseLoadingAfterMatchFrame());
        return;
    }
    // Only before the first step: later ones find the sounds running and the picture already in
    // use by a cutscene. The test must precede the assignment below.
    if (walkIn->admissionPath.empty()) {
        StartMatchSounds();
        if (!AppState::DebugLevels) view.CoverPicture(true);   // the pitch would flash before the walk-in
    }
    // Stored before the options are made, since WalkInIs has to see the new step there.
    const std::string path = walkIn->admissionPath = GetAdmissionTimeLine();
    if (path.empty()) return OnAdmissionTimeLineOver();
    TimeLineLoadParameter options = MatchCutscene::Staying(path, 1);
    // The hero's tifo is mirrored by chance. The other three are mirrored when the hero's team is
    // the guest, so that it walks on the right.
    options.zFlip =
        WalkInIs({"tifo3"})
            ? rt::Random::Shared().Int(0, 2) == 1
            : WalkInIs({"admission_1", "cup_enter_field_walk", "national_show_flag"}) && WalksOnTheRight();
    MatchCutscene{.path = path,
                  .options = options,
                  .loaded = {this, &MatchOpening::OnAdmissionTimeLineLoad},
                  .over = {this, &MatchOpening::OnAdmissionTimeLineOver}}
        .Play();
}

// The scene is dressed and the match gives up the picture before the cover and the loading windows
// go, so neither the bare pitch nor missing props are seen.
void MatchOpening::OnAdmissionTimeLineLoad() {
    Common::ViewManager::Instance().ViewRoot->SetActive(false);
    driver.CheckForceLOD3();
    DressWalkIn();
    match.picture.LeaveToOthers();
    match.gameView->CoverPicture(false);
    GameView::CloseLoadingWindows();
    ScoreBoard3D::SetTime("-");
    ScoreBoard3D::SetHomeScore(0);
    ScoreBoard3D::SetGuestScore(0);

    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    // Null for scenes other than admission_1, and without a director or setting. The window gets
    // the pointer even then, wrapped as a CutSceneSetting*.
    CutSceneSetting* takes =
        director && WalkInIs({"admission_1"}) ? director->Get<CutSceneSetting>() : nullptr;
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_Opening, false);   // of the step before
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Opening, std::any(takes));
    if (takes) takes->OnStart(!walkIn->isCupAdmission, WalksOnTheRight());   // last: it may end the cutscene
}

// Goes by the current step's scene name, because the props hang on objects within that scene.
// Steps not named here need nothing.
void MatchOpening::DressWalkIn() {
    const std::string_view scene = CutsceneProps::SceneNameOf(walkIn->admissionPath);
    if (WalkInIs({"cup_enter_field_open_scene", "cup_enter_field_walk"})) {
        CutsceneProps::SetupChampionCup(scene, "cup_ALL");
    } else if (WalkInIs({"tifo"})) {
        CutsceneProps::ShowNationTifo();
    } else if (WalkInIs({"national_show_flag", "national_anthem"})) {
        CutsceneProps::ShowNationFlags(scene);
    } else if (WalkInIs({"admission_1"})) {
        const rt::Object* referee = CutsceneProps::FindRoot(scene, "Holding the ball Walk");
        // The ball goes to an object below the referee. If he is not found, HandBallTo receives
        // null.
        CutsceneProps::HandBallTo(referee ? referee->FindBelow("Hedra002") : nullptr);
        match.InitRefereeFlag(true);
    } else if (WalkInIs({"trial"})) {
        // DoKickOff sets it back to 0.01.
        CastPlaneShadow::SetShadowY(0.02f);
    }
}

void MatchOpening::OnAdmissionTimeLineOver() {
    // Names the scenes that end the walk-in. A usual walk-in missing from this list would lead to
    // another step, and GetAdmissionTimeLine could choose the same scene again without end.
    const bool isLastStep = walkIn->admissionPath.empty() ||
                            WalkInIs({"admission_1", "tifo3", "coach_teaching", "coach_teaching_2",
                                      "coach_teaching_3", "trial", "pvp_pre_match_found", "training_mode"});
    if (!isLastStep) return StartAdmissionTimeline();
    CutsceneProps::TakeBallBack();
    StartChooseSideTimeline();
}

// Without the turn it goes straight to the kick-off cutscene, which has its own test and may be
// left out too.
void MatchOpening::StartChooseSideTimeline() {
    if (!TakeTurnToChooseSide()) return StartKickOffTimeline();
    const std::string path = Cutscenes::GetChooseSideTimeline();
    MatchCutscene{.path = path,
                  .options = {.skipTime = 0, .EnableHeroHeight = Cutscenes::KeepsHeroHeight(path)},
                  .over = {this, &MatchOpening::StartKickOffTimeline}}
        .Play();
}

void MatchOpening::StartKickOffTimeline() {
    if (!LeadsToKickOff()) return OnKickOffTimelineOver();
    const std::string path = Cutscenes::GetKickOffTimeline();
    // The scene name is copied into the callback, because `path` no longer exists when loading is
    // done.
    MatchCutscene{.path = path,
                  .options = MatchCutscene::Staying(path, 0),
                  .loaded = {this,
                             [scene = std::string(CutsceneProps::SceneNameOf(path))] {
                                 CutsceneProps::HandBallTo(CutsceneProps::FindRoot(scene, "ball_anchor"));
                             }},
                  .over = {this, &MatchOpening::OnKickOffTimelineOver}}
        .Play();
}

void MatchOpening::OnKickOffTimelineOver() {
    // In a duel both sides have to begin together, so the coroutine calls DoKickOff when the
    // server says so.
    if (match.gameView->duel)
        match.StartCoroutine(CoRealPvPWaitPlayingThenKickOff());
    else
        DoKickOff();
}

// Reached with or without cutscenes, so it resets everything the opening may have changed: ball,
// LOD, shadow height, hidden views and windows. The last cutscene is unloaded here, as the
// kick-off one stays loaded after its end.
void MatchOpening::DoKickOff() {
    CutsceneProps::TakeBallBack();
    LevelTimelineLoader::Instance().UnLoadPreTimeline();
    driver.CancelForceLOD3();
    CastPlaneShadow::SetShadowY(0.01f);
    if (match.gameView->duel) match.gameView->duel->MarkRealPvPGameplayStarted();
    SoundEffect::Instance().Stop(SoundID::Play_02_start);
    Common::ViewManager::Instance().ViewRoot->SetActive(true);
    GameView::CloseLoadingWindows();   // still there when no cutscene has played
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_Opening);
    driver.OnStartLevel();
    // After the ball is in its place: a free kick's cutscene is chosen by it.
    match.gameView->ShowRealGame();
    if (CurrentMode().RealPvP) {
        Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_PvPMatching, false);
        PvpLobbyLink::Now().UnloadTimeline();
    } else if (!AppState::DebugLevels) {
        match.gameView->StartCoroutine(match.gameView->NoTimelineFading());   // until the men have a pose
    }
    if (StadiumStatus* stadium = StadiumStatus::Instance()) stadium->ShowDayLight(false);
}

// Ready is sent once, if the session is open. Then either the session runs and the match kicks
// off, or it closes and DoKickOff is never called.
rt::Routine MatchOpening::CoRealPvPWaitPlayingThenKickOff() {
    constexpr float longest = 40;   // s
    const PvpSessionData& session = PvpNet::Session();
    // Still open but not yet running is the one state that counts as waiting. A closed session is
    // an answer as well, otherwise the waits below would not end after a lost connection.
    const auto isAnswered = [&session] { return session.IsRunning() || !session.IsOpen(); };
    if (session.IsOpen()) match.gameView->duel->SendRealPvPReady();
    co_await WaitUpTo(longest, isAnswered);
    if (!isAnswered()) rt::Log::Warning("RealPvP: wait Playing timeout, abort local match");
    // Covers both a closed session and 40 s without an answer.
    if (!session.IsRunning()) match.gameView->duel->HandleRealPvPDisconnected();
    // This wait has no limit. A session already closed passes it at once and fails the test below.
    co_await rt::Until(isAnswered);   // behind its dialog the duel may still begin
    if (session.IsRunning()) DoKickOff();
}

}   // namespace PZ
