#include <algorithm>
#include <map>
#include <span>

#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/Court.h"
#include "game/level/SceneSetting.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/Inks.h"
#include "runtime/core/Text.h"

namespace PZ {

namespace {

/// From where, and how readily, the mates shoot by themselves. Training keeps the level's own.
void SendShotTuning() {
    const MatchMode& mode = CurrentMode();
    const LevelView data = MatchLevels::CurrentLevelData();
    if (GameData::IsTraining(mode.MatchSceneId) || !data.Level()) return;

    const auto [farther, leastOdds, mostOdds] = GameData::GetShootConfigNewVideoRewind();
    std::map<std::string, float> values{
        {"idealShotDistance", std::min(data.Level()->IdealShotDistance() + farther, 28.f)},
        {"min_shot_odds", leastOdds},
        {"max_shot_odds", mostOdds},
    };
    const auto overrides = ABTest::AiMatchconfig();
    if (!mode.InInstance && overrides.size() == ABTest::AiMatchconfigKeys.size())
        for (size_t key = 0; key < overrides.size(); ++key)
            if (overrides[key].first != -1) values[ABTest::AiMatchconfigKeys[key]] = overrides[key].first;

    std::vector<std::pair<std::string, std::string>> configs;
    for (const auto& [key, value] : values) configs.emplace_back(key, rt::ToText(value));
    Common::VurireMatchAI::ChangeConfigs(configs);
}

}   // namespace

/// From the engine's request to the sector on the grass.
rt::Routine BallDestInput::DelayWaitInput(std::shared_ptr<const EngineMessages::PzInput> input,
                                          EngineFrame frame) {
    Waitinput = true;
    ballPos = CalculateCameraPoseByInput(*input, frame);

    // A shot in bullet time is aimed while play still runs up to it.
    while (int64_t{input->framecount()} - _match->FrameCount >= 2 &&
           !(AIForceShoot && ABTest::BulletTimeNew()))
        co_await rt::NextFrame();

    distanceLimit = input->distancelimit();
    _match->PauseClimate();
    usualSector = SectorOf(*CurrentInput, ballPos, MenOf({}));
    PlaceMask();
    SetupHeroTime(ballPos, false);
    if (_inputStep != INPUT_STATE::SAVE_PENALTY)   // a quick keeper is ready before he is asked
        _inputStep =
            frame && preInput ? INPUT_STATE::WAITING_INPUT_WITH_NO_SLIDE : INPUT_STATE::WAITING_INPUT;
    heroTimeFrameCount = frame ? frame.Number() : _match->FrameCount;

    OnAsked.Invoke();
    if (InputSequenceId() <= 0) {
        SendShotTuning();
        MutateFormationConfig();
    }
    const bool deflects = AdsManager::Instance().IsRewardAdLoaded() ? deflectDirectionConfig.second
                                                                    : deflectDirectionConfig.first;
    Common::VurireMatchAI::ChangeConfigs({{"enable_new_deflect_direction", deflects ? "true" : "false"}});

    while (_match->PreFrame != _match->FrameCount) co_await rt::NextFrame();
    PlayCamera().HijackCamera(false, false);
}

float BallDestInput::HalfAngle() {
    constexpr float narrowest = 10;   // whatever the flags say, a swipe must find its way through
    const BuffManager& buffs = BuffManager::Instance();
    const bool isWidened = buffs.SightAngle() != buffs.DefaultSightAngle;
    const float extra = isWidened ? 0 : 0.5f * static_cast<float>(ABTest::SlideAngleExtra());
    return rt::Clamp(buffs.SightAngle() + extra, narrowest, MaxSlideAngle);
}

/// The engine names its middle, and grows as far as what belongs to the decision needs: all of the goal where
/// a shot makes sense, and the hint's man, who may run to the ball from aside. While the goal is locked it
/// holds the gates in its place, and turns to the nearest where growing is not enough.
BallDestInput::Sector BallDestInput::SectorOf(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                              const Men& men) const {
    constexpr float range = 30, room = 1.5f, widest = 70;   // m; degrees beside a post, and to either side
    const float half = HalfAngle(), most = std::max(half, widest);
    float middle = request.angle(), low = -half, high = half;
    const auto holds = [&](std::span<const rt::Vec3> places, float beside) {
        float left = low, right = high;
        for (const rt::Vec3 place : places) {
            const float aside = rt::DeltaAngle(middle, Yaw::Of(place - ball));
            left = std::min(left, aside - beside);
            right = std::max(right, aside + beside);
        }
        if ((right - left) / 2 > most) return false;
        low = left, high = right;
        return true;
    };
    const auto gates = GatesAhead(request, ball, men);
    for (const rt::Vec3& gate : gates)
        if (!holds({&gate, 1}, besideEdge) && &gate == &gates.front()) middle = Yaw::Of(gate - ball);
    const bool isNear = Length(Common::Extentions::ToXZVector(Court::GoalCenter - ball)) <= range;
    const bool holdsGoal = gates.empty() && isNear && holds(Court::GoalPosts, room);
    if (const int mate = request.targetid(); mate >= 0 && mate < std::ssize(men[0]))
        holds({&men[0][static_cast<size_t>(mate)], 1}, room);
    return {middle + (low + high) / 2, (high - low) / 2, holdsGoal};
}

std::vector<rt::Vec3> BallDestInput::GatesAhead(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                                const Men& men) const {
    return _match->tools->GatesToPass(ball, static_cast<int>(request.playerid()), men[0]);
}

rt::Routine BallDestInput::ShowArrowWithDelay() {
    const float delay = _tutorialHint->HintDelay;
    co_await rt::Seconds(delay);
    if (!std::exchange(_delayTutorialRuning, false)) co_return;
    ShowArrowOfBall();
    if (delay > 0) EventLog::LogEvent("tutorial_show", "sublevel", _sublevel);
}

/// A frame later, so that the tap on the button is no dive.
rt::Routine BallDestInput::DelayEnableSavePenalty() {
    co_await rt::NextFrame();
    _touchTrack->SetActive(true);
    _inputStep = INPUT_STATE::SAVE_PENALTY;
}

}   // namespace PZ
