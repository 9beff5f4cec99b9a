/*
 * Sets how loud the stands are and plays their claps and roars. `Follow` moves the level with the
 * engine's messages, `OnDecision` with the player's choices, and the static methods play or pick
 * single sounds. The two share `isBallLost`, which a last ditch sets and the next decision or the
 * end of the game clears. Claps and roars depend on `IsLoud`, the level of the crowd does not.
 */
#include "game/match/driver/CrowdVoice.h"

#include <array>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/game.pb.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Random.h"

namespace PZ {

namespace {

constexpr float quiet = 0.1f, rising = 1;   // of the stands; between them they follow play
constexpr float unseen = 0.25f;             // a roar while he thinks about the next ball

}   // namespace

bool CrowdVoice::IsLoud() {
    const int scene = CurrentMode().MatchSceneId;
    return GameData::IsFormalMatch(scene) && !GameData::IsTrainingStaduim(scene);
}

// Does not ask `IsLoud` itself; the callers here do so first.
void CrowdVoice::Applaud() {
    constexpr std::array applause{SoundID::Play_02_applause_1, SoundID::Play_02_applause_2,
                                  SoundID::Play_02_applause_3};
    SoundEffect::Instance().Play(rt::Random::Shared().Pick(applause));
}

// The first case that fits wins: a goal that draws level or overtakes at the end sounds late
// whatever the minute. Otherwise a level at minute 44 gives the early roar, one at 45 the usual
// one, as does a missing level.
SoundID CrowdVoice::RoarForGoal() {
    constexpr int halfTime = 45;
    if (!IsLoud()) return SoundID::NoviceClap;
    if (MatchLevels::IsEqualOrOvertakeFinally()) return SoundID::Play_02_goal_late;
    const GameData::Level* level = MatchLevels::CurrentLevel();
    return level && level->Time < halfTime ? SoundID::Play_02_goal_early : SoundID::Play_02_goal;
}

// Away from home, a goal against the player makes both sides of the comparison false, hence equal,
// and the hosts cheer. A missing scene counts as away.
void CrowdVoice::OnUnseenGoal(bool isOurs) {
    const auto& scene = GameDataEffective::Now().Scene;
    const bool isHosts = isOurs == (scene && scene->IsHome);
    if (IsLoud())
        SoundEffect::Instance().Play(isHosts ? SoundID::Play_02_goal : SoundID::Play_02_miss,
                                     {.volume = unseen});
}

void CrowdVoice::Follow(OpCode op) {
    SoundEffect& sound = SoundEffect::Instance();
    switch (op) {
        case OpCode::ScPzStartLastDitch:
            isBallLost = true;
            return;
        case OpCode::ScSfxShoot:
        case OpCode::ScSfxHeader:
            return sound.SetCrowd(rising);
        case OpCode::ScSfxShortPass:
        case OpCode::ScSfxHighPass:
            return sound.SetCrowd(SoundEffect::crowdAtPlay);
        // Forgotten here, so that a ball lost before the end earns no clap at a later decision.
        case OpCode::ScPzGameOver:
            isBallLost = false;
            return sound.SetCrowd(SoundEffect::crowdAtPlay);
        default:
            return;
    }
}

void CrowdVoice::OnDecision(const EngineMessages::PzInput& input, const Match& match) {
    // The flag is cleared before `IsLoud` is asked, so one lost ball is spent by one decision,
    // even where nobody claps.
    if (std::exchange(isBallLost, false) && IsLoud()) Applaud();
    const auto start = match.GetMatchConfig().matchstate();
    // The config tells how the level starts, not how play stands now, so corner and penalty count
    // for decision 0 only.
    const bool isFirst = input.sequenceid() == 0;
    if (isFirst && start == EngineMessages::Placement_Cornor && IsLoud()) Applaud();
    const bool isPenalty = isFirst && start == EngineMessages::Placement_Penalty;
    // The penalty is tested before the shot: the first shot from the spot holds the stands at 0.1
    // instead of 1.
    SoundEffect::Instance().SetCrowd(isPenalty                              ? quiet
                                     : input.func() == EngineMessages::SHOT ? rising
                                                                            : SoundEffect::crowdAtPlay);
}

}   // namespace PZ
