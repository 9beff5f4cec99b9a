/*
 * Turns messages from the match engine into what the player hears, feels and sees. Frame messages
 * go straight on to be shown; the others first pass through the sounds, the crowd and the check
 * that ends a boost, and then a switch on the opcode picks a reaction of their own. A goal is
 * celebrated when its message comes, and the flag set there lets a later hit of the net show its
 * effect. The kind of goal is worked out from the last kick and the numbers of earlier decisions,
 * and counted in the save.
 */
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/SkillManager.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/reports/DebugCineData.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/stands/Crowd.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Random.h"

namespace PZ {

namespace {

SoundID OneOf(SoundID first, int count) {
    // Adds a random offset, bounded by `count`, to the first id. So the variants of a sound must
    // keep consecutive values in the enum.
    return static_cast<SoundID>(static_cast<int>(first) + rt::Random::Shared().Int(0, count));
}

/// By the speed at which the ball meets the grass.
float VolumeOfBounce(const BufferMessage& message) {
    constexpr float loudest = 9;                                    // m/s
    const auto* values = message.As<EngineMessages::IntValues>();   // cm/s
    // A bounce that brings no speed is played at full volume instead of being lost.
    if (!values || values->values().empty()) return 1;
    // An impact of 450 cm/s gives 450 / 900 = 0.5. From 900 cm/s upwards the volume stays at 1.
    return rt::Clamp01(static_cast<float>(values->values(0)) / (100 * loudest));
}

/// What is heard and felt of a message.
void PlaySounds(const BufferMessage& message, bool isCinematic) {
    SoundEffect& sound = SoundEffect::Instance();
    const auto kick = [&](SoundID id) {
        sound.Play(id);
        sound.Vibrate();
    };
    switch (message.Opcode) {
        case OpCode::ScSfxHeader:
            return kick(SoundID::sfx_head);
        case OpCode::ScSfxShortPass:
            return kick(OneOf(SoundID::sfx_shortpass_1, 2));
        case OpCode::ScSfxHighPass:
            return kick(SoundID::sfx_highpass);
        case OpCode::ScSfxShoot:
            return kick(SoundID::sfx_shoot);
        case OpCode::ScSfxSliding:
            return sound.Play(SoundID::sfx_tackle);
        case OpCode::ScSfxCollision:
            return sound.Play(SoundID::sfx_block_ball, {.apart = 0.1f});
        case OpCode::ScSfxDribble:
            return sound.Play(OneOf(SoundID::sfx_move_1, 6));
        case OpCode::ScSfxGoalnet:
            return sound.Play(SoundID::sfx_net);
        case OpCode::ScSfxBallBounce:
            return sound.Play(SoundID::sfx_ball_receive_1, {.volume = VolumeOfBounce(message)});
        case OpCode::ScSfxTouchGoal:   // a goal that is still closed
            return sound.Play(SoundID::sfx_hit_goalpost);
        case OpCode::ScPzHeroBurstStart:
            return sound.Play(SoundID::sfx_buff_speed_up);
        case OpCode::ScSfxDeflect:
            sound.Play(SoundID::sfx_catch_slow);
            // When penalties are being saved, a deflection is felt as strongly as a hit on the
            // woodwork.
            return GameDataEffective::Now().SavePenalty ? sound.MiddleVibrate() : sound.Vibrate();
        case OpCode::ScSfxWoodwork:
            sound.Play(SoundID::sfx_hit_goalpost);
            return sound.MiddleVibrate();
        case OpCode::ScSfxGoalMissed:
            if (CrowdVoice::IsLoud()) sound.Play(SoundID::Play_02_miss);
            return;
        case OpCode::ScSfxDeflectCheer:
            if (CrowdVoice::IsLoud()) sound.Play(SoundID::sfx_excitement);
            return;
        case OpCode::ScSfxFoul:
        case OpCode::ScSfxFoulCard:
            // Outside cinematics a foul stays silent here.
            if (isCinematic) sound.Play(SoundID::sfx_whistle_fault);
            return;
        default:
            return;
    }
}

/// The ball that a boost has sent on its way has arrived somewhere, at the latest with who touches it next.
/// A volley's kicker himself touches it only now.
bool EndsBoost(const BufferMessage& message, int kicker) {
    const OpCode op = message.Opcode;
    if (op == OpCode::ScLastTouchPlayer) {
        const auto* toucher = message.As<EngineMessages::IntValues>();
        // With kicker 7, a touch by 7 keeps the boost and a touch by 9 ends it. A touch that names
        // nobody ends it too, so the effects cannot hang on for want of an id.
        return !toucher || toucher->values().empty() || toucher->values(0) != kicker;
    }
    return op == OpCode::ScSfxCollision || op == OpCode::ScSfxDeflect || op == OpCode::ScSfxDribble ||
           op == OpCode::ScSfxWoodwork || op == OpCode::ScSfxGoalnet || op == OpCode::ScCommOverSideline;
}

void CountInSave(std::string_view key) {
    // A key that is not in the save yet reads as 0, so its first count stores 1.
    EasySave::SetInt(key, EasySave::GetInt(key, 0) + 1);
}

}   // namespace

void RemoteMatch::Handle(const BufferMessage& message) {
    // Frames leave before all the reactions below, which are meant for events only.
    if (message.Opcode == OpCode::FrameDetail) return VurireMatchAI_OnGetServerFrame(message.Frame);

    miss.Hear(message, _match, RecordFrameCount);
    // Sounds come before the switch, whose cases return. An opcode can therefore have both a sound
    // here and a visible reaction there, as the goal net does.
    PlaySounds(message, _match.IsCinematic());
    crowd.Follow(message.Opcode);
    const BallDestInput& input = *_match.ballDestInput;
    // While hero time lasts, the effects stay, whatever the ball touches.
    if (!input.IsHeroTime() && EndsBoost(message, input.LastInput->playerid())) {
        SkillManager::Instance().TryCleanUsingSkillEffect();
        KickEffects::StopCharges();
    }
    const auto* numbers = message.As<EngineMessages::IntValues>();
    switch (message.Opcode) {
        case OpCode::ScPzWaitInput:
            crowd.OnDecision(*message.As<EngineMessages::PzInput>(), _match);
            return _match.ballDestInput->WaitInput(*message.As<EngineMessages::PzInput>(), {});
        case OpCode::ScPzReplay:
            return OnStepReplayed(*numbers);
        case OpCode::ScPzRetry:
            return OnRetryAnswer(*numbers);
        case OpCode::ScPzGameOver:
            return OnGameOver(*message.As<EngineMessages::PzGameOver>());
        case OpCode::ScPzHeroBurstStart:
            return SetHeroBurst(true);
        case OpCode::ScPzHeroBurstEnd:
            return SetHeroBurst(false);
        case OpCode::ScSfxGoalScored:
            return OnGoalScored();
        case OpCode::ScSfxGoalnet:
            return ShowNetHit();
        case OpCode::ScSfxSliding:
            return ShowTackle(*numbers);
        case OpCode::ScSfxBallBounce:
            return Effects::Instance().TryAttachBallImpactVFX(_match.Owner(), _match.GetBallPos(), true);
        case OpCode::ScSfxGoalMissed:
        case OpCode::ScCommOverSideline:
            // The ball is handed to physics once the shot is lost; `OnRetryAnswer` takes it back
            // with false when the play is rewound.
            return _match.TakeOverBallWithPhysics(true);
        case OpCode::ScCineBallTouch:
            return ReplayManager::Instance().NoteTouch();
        case OpCode::ScLastTouchPlayer:
            if (numbers && !numbers->values().empty())
                ReplayManager::Instance().NoteTouch(numbers->values(0));
            // Also reached by a touch without an id, which only skips the note for the replay.
            if (Ball* look = _match.BallLook()) look->EnableTrail(true, false);
            return;
        case OpCode::ScCommCatch:
            return KickEffects::EnableBallTrail(_match, false);   // it would wag from his hands
        case OpCode::ScPlayerDribblePast:
            if (ABTest::RemoteAiDribbling())
                EventLog::LogEvent("ai_dribbling", "id", MatchLevels::CurrentLevelId());
            return;
        default:
            return;
    }
}

void RemoteMatch::OnGameOver(const EngineMessages::PzGameOver& message) {
    if (!message.win() && !_match.IsCinematic()) DebugCineData::Save(MatchLevels::CurrentLevelId());
    // Stays set until a rewind or a debug retry clears it.
    gameOverReceived = true;
    _aiFPS = message.fps();
}

void RemoteMatch::SetHeroBurst(bool on) {
    // The flag follows both messages; the trail is attached only for the start and merely stopped
    // for the end.
    HeroBurstBuff = on;
    constexpr EffectID trail = EffectID::fx_buff_capability_trail;
    if (!on) return Effects::Instance().Stop(trail);
    // The effect may not be created, so it is moved only if there is one. The offset is local to
    // the hero and lifts the trail half a unit above his origin.
    if (rt::Object* effect = Effects::Instance().AttachEffect(trail, _match.heroBoneHolder->Owner()))
        effect->Place().SetLocalPosition({0, 0.5f, 0});
}

void RemoteMatch::ShowTackle(const EngineMessages::IntValues& values) {
    const Common::PlayerBoneHolder* player =
        values.values().empty() ? nullptr : _match.GetPlayerById(values.values(0));
    // Without an id, or with one that no player has, neither effect is shown.
    if (!player) return;
    const rt::Vec3 place = player->Place().Position();
    Effects::Instance().TryAttachTackleEffect(_match.Owner(), player->Owner(), RecordFrameCount);
    // Keeps the player's x and z but puts the impact just above the ground, whatever height his
    // own origin has.
    Effects::Instance().TryAttachBallImpactVFX(_match.Owner(), {place.x, 0.01f, place.z}, false);
}

void RemoteMatch::ShowNetHit() {
    // Depends on `OnGoalScored` having run: a net message that comes before the goal shows
    // nothing. Variant 0 of the test turns the effect off, 1 picks the star, and any other value
    // the goal hit.
    if (!goalScored || ABTest::EffectGoal() == 0) return;
    const EffectID effect = ABTest::EffectGoal() == 1 ? EffectID::VFX_little_star : EffectID::VFX_goal_hit;
    Effects::Instance().Play(effect, _match.GetBallPos(), 0.5f, rt::Quat::Euler(0, 90, 0));
}

/// The goal as it is seen. Who has scored was told earlier.
void RemoteMatch::OnGoalScored() {
    SoundEffect& sound = SoundEffect::Instance();
    sound.Play(CrowdVoice::RoarForGoal());
    if (CrowdVoice::IsLoud() && MatchLevels::IsEqualOrOvertakeFinally()) sound.Play(SoundID::Inmatch_Goal);
    // In a cinematic the goal is heard but not felt.
    if (!_match.IsCinematic()) sound.LongVibrate();
    CelebrateInStadium(true);
    MatchLevels::CurrentEntry().GoalTime = _match.FrameCount;

    // From here on `ShowNetHit` may show its effect.
    goalScored = true;
    ++ScoreCount;
    if (ABTest::MarkMainCharacterNamePlan() == 2) _match.HideHeroName();
    _match.tools->HideOperators();
    _match.tools->HideBuffs();
    if (const GameData::Level* level = MatchLevels::CurrentLevel())
        StadiumBoard::Show(level->AfterGoal(true));
    CountKindOfGoal();
}

// Stands and fireworks run for any celebration, the advertising boards only for a goal.
// `CelebrateAgain` uses the same path.
void RemoteMatch::CelebrateInStadium(bool isGoal) {
    CheerInStands(true, false);
    _match.PlayFireworks();
    if (!isGoal) return;
    for (const auto& boards : _match.AdBoardEffects)
        if (boards) boards->CelebrationEffect();
}

void RemoteMatch::CheerInStands(bool standup, bool immediately) {
    // A scene may have no crowd, and then this does nothing.
    if (Crowd* crowd = Crowd::Instance()) crowd->ActiveCelebration(standup, immediately);
}

/// For the player's records.
void RemoteMatch::CountKindOfGoal() {
    const BallDestInput& input = *_match.ballDestInput;
    // The absolute values below make both ends of the pitch count alike. The box begins where |x|
    // reaches `penaltyAreaX`, as x is measured from the middle of the pitch.
    const rt::Vec3 kicked = input.LastHitBallPos;
    const bool isInBox =
        std::abs(kicked.z) <= Court::penaltyAreaHalfW && std::abs(kicked.x) >= Court::penaltyAreaX;
    // A position of exactly zero stands for no recorded kick. Without this check it would lie
    // outside the box and count as a long shot.
    if (kicked != rt::Vec3{} && !isInBox) CountInSave("longshot");
    // Comes after the long shot, which is counted in either mode.
    if (GameDataEffective::Now().SavePenalty) return;

    // The marks are -1 while no shot has come back, and the first decision has no shot before it.
    const int before = input.InputSequenceId() - 1;
    // With sequence id 0 this would be -1 and match a mark that was never set, so a first-time
    // goal would count as a rebound.
    if (before < 0) return;
    // A goal from decision 3 looks at decision 2: if that was the saved one, `save_shot` goes up.
    // If both marks name it, only the save counts.
    if (before == input.SavedInputSequenceId)
        CountInSave("save_shot");
    else if (before == input.WoodworkInputSequenceId)
        CountInSave("woodwork_shot");
}

}   // namespace PZ
