/*
 * Carries a match from level to level against the engine. `Start` hooks up the engine's messages
 * and the player's kicks, and `Restart` then wipes the last level, builds the config for the next
 * and hands it to the match. Play begins in `OnStartLevel`, which `Restart` calls itself unless
 * the scene changes; then it raises `OnEntered` instead. `pauseUpdate` ties the ends together:
 * `Stop` sets it and `OnStartLevel` clears it.
 */
#include "game/match/driver/RemoteMatch.h"

#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/AppState.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/TrailEffect.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/GoalReplay.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/replay/RetryEffectManager.h"
#include "game/match/reports/DebugCineData.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace PZ {

namespace {

/// The level's own, unless the flag names another.
AiVersion ChooseAiVersion(const PZLevel::LevelData& level, int levelId) {
    // With "auto" only levels 11000 to 12999 can get version 1000, and only if the second flag is
    // on. Any other flag is read as version and subversion: "1200.3" gives 1200 and 3, "1200"
    // leaves the subversion 0. A part that is no number leaves its value alone.
    AiVersion chosen{level.AiVersion(), 0};
    const std::string flag = ABTest::AiVersion();
    if (flag == "auto") {
        if (ABTest::AutoLevelAI() && levelId >= 11000 && levelId < 13000) chosen.version = 1000;
        return chosen;
    }
    const std::vector<std::string> parts = rt::Split(flag, '.');
    if (int number = 0; !parts.empty() && rt::TryParse(parts[0], number)) chosen.version = number;
    if (int number = 0; parts.size() > 1 && rt::TryParse(parts[1], number)) chosen.subVersion = number;
    return chosen;
}

/// The opponents of a legendary match grow with the player's score.
float ExtraProperty() {
    // Whole steps of 20 points count, as the division drops the rest: a score of 59 gives 2 steps,
    // hence 0.2. Outside a legendary match, or with no score callback set, it is 0.
    const auto& totalScore = ContextCalls().legendaryTotalScore;
    if (!CurrentMode().IsLegendaryMatch || !totalScore) return 0;
    return 0.1f * static_cast<float>(totalScore() / 20);
}

void AddBuffs(EngineMessages::MatchConfig& config) {
    const BuffManager& buffs = BuffManager::Instance();
    config.set_buffherostrengthen(buffs.HasBuff(BuffID::HeroStrengthen));
    config.set_defaultlastditchtime(buffs.DefaultLastDitchTimeMS);
    // Left unset without the buff, so the engine can tell "none" from a time.
    if (const auto longer = buffs.BuffedLastDitchTimeMS()) config.set_bufflastditchtime(*longer);
}

/// The engine goes easy on those who still learn.
void MarkLearners(EngineMessages::MatchConfig& config) {
    const MatchMode& mode = CurrentMode();
    const int scene = mode.MatchSceneId;
    const bool isStar = GameData::IsTrainingStar(scene);
    // A training scene counts only if the next one is training too, so the last of a row is played
    // without this help.
    config.set_training(isStar || (GameData::IsTraining(scene) && GameData::IsTraining(scene + 1)));
    config.set_novice(isStar || (scene <= 3 && ABTest::NewbieFastfinish() && !mode.DailyLevels()));
}

}   // namespace

RemoteMatch::RemoteMatch(Match& match)
    : _match(match),
      eventList(std::make_unique<EngineMessages::InputData>()),
      animation(std::make_unique<EngineMessages::CineAnimData>()),
      _retryEffectManager(std::make_unique<RetryEffectManager>()) {}

RemoteMatch::~RemoteMatch() = default;

void RemoteMatch::Start() {
    Common::Connection::Instance().AddListener({this, &RemoteMatch::ReceiveMessage});
    kickListening = {_match.ballDestInput->OnInputBallKick, this,
                     &RemoteMatch::BallDestInput_OnInputBallKick};
}

// The kicks are unhooked before the match is destroyed, and the engine's messages before the
// buffers are emptied, so that nothing reaches this object afterwards. `Start` is needed to play
// again.
void RemoteMatch::Stop() {
    kickListening.Stop();
    _match.DestroyMatch();
    Common::Connection::Instance().RemoveListener({this, &RemoteMatch::ReceiveMessage});
    StopCameraGroups();
    GamePhase = GamePhase::Normal;
    replay.reset();
    ShowGlitch(false);
    _retryEffectManager->Clear();
    ReplayManager::Instance().ClearBuffer();

    // An update may be under way: it finds nothing more to do.
    gameMsgBuffer.clear();
    _frameBuffer.clear();
    pauseUpdate = true;
}

// Where and how the kick went does not matter here. Its real time is noted, and slow motion ends.
void RemoteMatch::BallDestInput_OnInputBallKick(bool, float, float) {
    lastInputKickRealtime = static_cast<float>(rt::Clock::RealTime());
    pace = 1;
}

// Gives a new config at each call and throws if there is no level. A playable level takes its AI
// version, extra strength and settings along; a cutscene is converted without them. The buffs go
// into both.
std::shared_ptr<EngineMessages::MatchConfig> RemoteMatch::GetMatchConfig(const LevelView& data) {
    if (!data) throw rt::Error("there is no level to play");
    const MatchSettings settings = CurrentMatchSettings();
    auto config = std::make_shared<EngineMessages::MatchConfig>();
    if (const PZLevel::LevelData* level = data.Level()) {
        *config = LoadLevelData::LevelConfig2MatchConfig(
            *level, ExtraProperty(), ChooseAiVersion(*level, data.Id()),
            GameData::NeedOfficial(CurrentMode().MatchSceneId), data.Id(), settings);
        config->set_mode(EngineMessages::PZ);
        // Setting the lowest bit makes any number odd, so the seed can't be 0.
        config->set_randomseed(rt::Random::Shared().Bits() | 1);   // 0: the engine counts, the same each day
    } else {
        *config = LoadLevelData::CineConfig2MatchConfig(*data.Cine());
        config->set_mode(EngineMessages::PlayCine);
    }
    AddBuffs(*config);
    // Comes after the buffs, since the text is made from the config as it stands. What the config
    // already held goes below the new text.
    config->set_configstring(LoadLevelData::ReadConfig(*config, settings.cheated) + "\n" +
                             config->configstring());
    return config;
}

// `switchScene` tells that the level opens in a new scene, `startOver` that the goals count from 0
// again. Without `startOver` the score is carried into the next level.
void RemoteMatch::Restart(bool switchScene, bool startOver) {
    _match.picture.SwitchToPzCamera();   // first: who was sent out of it comes back by the old level's ids
    ++levelCount;
    // Replaces the whole `DrivenLevel` part: buffered messages and frames, phase, pace and the
    // notes on the last miss. What must outlive a level, such as `ScoreCount`, has to be kept
    // outside it.
    BeginLevel();
    replay.reset();
    if (!switchScene) ShowAutoShoot(false);

    const LevelView data = MatchLevels::CurrentLevelData();
    _match.InitMatch(GetMatchConfig(data), data, false);
    PitchcraftCamera::Instance()->StartLevel();
    // Writes into the config that the match holds, so it has to follow `InitMatch`.
    MarkLearners(*_match.matchConfig);
    _match.PlayClimate(0, 0);
    if (switchScene) DebugCineData::Init();
    StopCameraGroups();

    ReplayManager::Instance().Reset();
    // `Comment::IsTrue` takes a scorer of 0 or above in team 0 as a goal. Left over from the last
    // level, it would make each save in this one untrue.
    _match.LastScorePlayerId = -1;
    CheerInStands(false, false);
    if (startOver) ScoreCount = 0;

    if (switchScene)
        OnEntered.Invoke();
    else
        OnStartLevel();

    NextAdBoards();
}

// Puts ball and outfits in place first, then lets time run, sets the camera and moves on by two
// frame lengths at once.
void RemoteMatch::OnStartLevel() {
    rt::Log::Info("[pauseUpdate] OnStartLevel => false");
    _match.GetBall()->SetParent(_match.Owner());   // a cutscene may have carried it off
    _match.ResetBall();
    _match.InitTeamVest();
    _match.InitCaptainFlag();
    _match.InitRefereeFlag(false);
    // Asked for only with the flag on and an effect worn that is not the "none" entry of the
    // catalogue.
    if (const auto* aura = AvatarManager::Instance().GetMyBodyVFXInfo(false);
        ABTest::BodyVFXAvatar() && aura && aura->Id != AvatarIds::NoBodyEffect)
        Effects::Instance().AttachEffect(aura->EffectId, _match.heroBoneHolder->Owner(), true);

    pauseUpdate = false;
    StartCameraForLevel();
    UpdateFrame(2 * FrameDt);

    // Each class of device has its own flag, and the other one has no say.
    if (!(AppState::IsHighEndDevice() ? ABTest::HighEndMatchBanner() : ABTest::LowEndMatchBanner()))
        Win_HighlightBanner::HideBanner();
    // Level 0 only: at later levels the limits would start again and give the player more time or
    // kicks.
    if (MatchLevels::LevelIndex() == 0 && !CurrentMode().RealPvP)
        StartDuelLimits();   // else the server has the clock
}

// A cutscene has its own cameras, so the match camera steps aside and the rest, aim and glow
// included, is skipped. For a played level the cutscene's cameras stop before the match camera
// takes over.
void RemoteMatch::StartCameraForLevel() {
    if (_match.IsCinematic()) {
        _match.picture.LeaveToOthers();
        if (_match.cineCameraGroup) _match.cineCameraGroup->StartCineCamera(MatchLevels::CurrentLevelId());
        return;
    }
    if (_match.cineCameraGroup) _match.cineCameraGroup->StopCineCamera();
    _match.picture.SwitchToPzCamera();
    PitchcraftCamera::Instance()->Arrive();
    FaceFirstDecision();   // known already behind an opening
    ShowAutoShoot(true);
}

void RemoteMatch::StopCameraGroups() {
    if (_match.cineCameraGroup) _match.cineCameraGroup->StopCineCamera();
    if (_match.replayCameraGroup) _match.replayCameraGroup->StopRelayCamera();
}

// The index moves first, so the sheet tested is the one about to show. With 5 plans, indices 3, 8
// and 13 log the event; with 3 plans or fewer none does.
void RemoteMatch::NextAdBoards() {
    constexpr int sponsorsSheet = 3;
    ++AdBoardEffect::Index();
    if (AdBoardEffect::ActualIndex() % AdBoardEffect::BoardPlanCount() == sponsorsSheet &&
        ABTest::RemoteSponsor())
        EventLog::LogEvent("billboard_show");
    for (const auto& boards : _match.AdBoardEffects)
        if (boards) boards->Refresh();
}

// Mode 1 plays against the clock: at real time 100 with a limit of 60 it ends at 160. Mode 2
// counts kicks and sets the time to now. Other modes change nothing.
void RemoteMatch::StartDuelLimits() {
    GameDataEffective& context = GameDataEffective::Now();
    const auto now = static_cast<float>(rt::Clock::RealTime());
    if (context.PvPMode == 1) context.PvPTimeLimit = now + static_cast<float>(ABTest::PvpTimeLimit());
    if (context.PvPMode == 2) {
        context.PvPTimeLimit = now;
        context.PvPTotalSteps = ABTest::PvpKicksTotalSteps();
    }
}

/// The glow of the hero's free forced shot, which he has in the first level only.
void RemoteMatch::ShowAutoShoot(bool show) {
    // Both ways ask the same questions, so hiding does nothing either once the buff is gone or
    // another level is current.
    if (!BuffManager::Instance().AutoForceShootAvailable() || !_match.heroBoneHolder) return;
    if (MatchLevels::LevelIndex() != MatchLevels::FirstPlayableLevelIndex()) return;
    // The glow has two parts, a trail and an attached effect. They are opened and closed as a
    // pair, so a new part belongs in both branches.
    if (show) {
        TrailEffect::Instance().OpenAutoShootTrailEffect(*_match.heroBoneHolder);
        Effects::Instance().AttachAutoShootEffect(_match.heroBoneHolder->Owner());
    } else {
        TrailEffect::Instance().CloseAutoShootTrailEffect(*_match.heroBoneHolder);
        Effects::Instance().DetachAutoShootEffect();
    }
}

}   // namespace PZ
