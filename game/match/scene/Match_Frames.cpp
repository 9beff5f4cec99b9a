/*
 * Turns frames of the engine into what the scene shows: men, officials, ball and nets. UpdateFrame
 * is the way of live play; it blends two frames, then stirs the sand and reports the tick.
 * ShowStill, ShowMan and Flashback show recorded or single frames through the same posing code.
 * The ball has two masters: frames move it while its body is kinematic, and physics moves it
 * otherwise. Its velocity is noted with each frame so that physics can carry on from there.
 */
#include <cmath>
#include <cstring>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/FootprintManager.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/stadium/ground/GoalNet.h"
#include "runtime/physics/RigidBody.h"

using EngineMessages::FrameDetail;

namespace PZ {

namespace {

constexpr int posedBones = 16;
constexpr rt::Vec3 belowThePitch{0, -10, 0};

/// One list of numbers, read between two frames. They were checked when they arrived, so each list is as long
/// as its frame says.
class BlendedList {
public:
    using Numbers = flatbuffers::Vector<float>;
    using Reader = const Numbers* (FrameDetail::*)() const;

    // Without a coming frame, or without the list in it, the numbers of the present frame are
    // shown unblended. If the present list is missing, Size is 0 and nothing may be read.
    BlendedList(Reader read, const FrameDetail& frame, const FrameDetail* next, float share)
        : now((frame.*read)()), next(next ? (next->*read)() : nullptr), share(share) {
        // Lists of different lengths carry different numbers of men, so the same place could
        // belong to another man, and blending would mix the two.
        if (now && this->next && this->next->size() != now->size()) this->next = nullptr;
    }

    int Size() const { return now ? static_cast<int>(now->size()) : 0; }
    // `place` counts single numbers, not vectors, so the caller multiplies by three, or by four
    // for a rotation.
    rt::Vec3 Vector(int place) const {
        const rt::Vec3 here = VectorAt(*now, place);
        return next ? rt::Lerp(here, VectorAt(*next, place), share) : here;
    }
    rt::Quat Rotation(int place) const {
        const rt::Quat here = RotationAt(*now, place);
        return next ? rt::Lerp(here, RotationAt(*next, place), share) : here;
    }

private:
    static rt::Vec3 VectorAt(const Numbers& list, uint32_t place) {
        return Common::Extentions::ToSceneVector({list[place], list[place + 1], list[place + 2]});
    }
    static rt::Quat RotationAt(const Numbers& list, uint32_t place) {
        return Common::Extentions::ToSceneQuaternion(
            {list[place], list[place + 1], list[place + 2], list[place + 3]});
    }

    const Numbers *now, *next;
    float share;
};

/// `index` counts the men that the two lists carry.
void PoseMan(Common::PlayerBoneHolder& man, int index, const BlendedList& positions,
             const BlendedList& rotations) {
    // Each man takes 16 rotations of four numbers, 64 in all. Bone 3 of man 2 starts at (2 * 16 +
    // 3) * 4 = 140, and his position at 2 * 3 = 6.
    for (int bone = 0; bone < posedBones; ++bone)
        man.ApplyRotationOffset(static_cast<Common::BoneName>(bone),
                                rotations.Rotation((index * posedBones + bone) * 4));
    man.ApplyPositionOffset(positions.Vector(index * 3), 1);
}

}   // namespace

void Match::UpdateFrame(const EngineFrame& frame, const EngineFrame& next, float share) {
    if (!_ball) return;
    // With no coming frame, or a share of 0, there is nothing to blend, and the null pointer
    // spares the work everywhere below.
    const FrameDetail* coming = next && share > 0 ? &*next : nullptr;
    Pose(*frame, coming, share);
    if (isOnSand) StirSand();
    tools->TouchGatesAndBuffs();

    FrameCount = frame.Number();
    MatchLevels::NoteTick(FrameCount);
    // One frame may be drawn several times with a growing share, but its event goes out once. Any
    // change of number counts, a step back included. Listeners get the length of a tick in
    // seconds: 0.04 at 25 frames a second.
    if (PreFrame != FrameCount) OnUpdateFrame.Invoke(1.f / static_cast<float>(_AiFPS));
    PreFrame = FrameCount;
    shownFrame = frame;
}

void Match::ShowStill(const EngineFrame& frame) {
    if (!_ball) return;
    // The ball must be taken from physics first, or Pose would leave it where it is.
    TakeOverBallWithPhysics(false);
    Pose(*frame, nullptr, 0);
}

// `man` serves both as the id of the figure and as its place in the lists of the frame.
void Match::ShowMan(int man, const EngineFrame& frame) {
    PoseMan(*GetPlayerById(man), man, {&FrameDetail::PlayerPos, *frame, nullptr, 0},
            {&FrameDetail::PlayerRotation, *frame, nullptr, 0});
}

void Match::Pose(const FrameDetail& frame, const FrameDetail* next, float share) {
    tools->ShowFrame(frame, next, share);
    UpdatePlayerTransform(frame, next, share);
    UpdateOfficials(frame, next, share);
    // While physics moves the ball, neither its place nor the noted velocity is touched by frames.
    if (!_ballRigidbody || _ballRigidbody->IsKinematic()) UpdateBall(frame, next, share);
    UpdateNets(frame, next, share);
}

void Match::UpdatePlayerTransform(const FrameDetail& frame, const FrameDetail* next, float share) {
    const auto* counts = frame.Playercount();
    if (!counts) return;
    const BlendedList positions(&FrameDetail::PlayerPos, frame, next, share);
    const BlendedList rotations(&FrameDetail::PlayerRotation, frame, next, share);
    // The lists hold only the men who are on the pitch, so this counter runs on across the teams
    // and skips empty slots. With counts of 3 and 2, the first man of the second team is number 3.
    int carried = 0;
    for (int team = 0; team < std::min<int>(counts->size(), teamCount); ++team) {
        for (int slot = 0; slot < teamPlayerCount; ++slot) {
            Common::PlayerBoneHolder& man = *_players[team][slot];
            if (slot >= counts->Get(team)) {
                // The figure of an empty slot is not switched off but put ten units below the
                // pitch, out of sight.
                man.ApplyPositionOffset(belowThePitch, 1);
                continue;
            }
            PoseMan(man, carried++, positions, rotations);
        }
    }
}

/// Their list holds three places, and as many spare numbers behind them.
void Match::UpdateOfficials(const FrameDetail& frame, const FrameDetail* next, float share) {
    const BlendedList positions(&FrameDetail::OfficialPos, frame, next, share);
    const BlendedList rotations(&FrameDetail::OfficialRotation, frame, next, share);
    // Six numbers for each official: 18 give three men, whose places are read from the first nine.
    for (int index = 0; index < std::min(positions.Size() / 6, officialCount); ++index)
        PoseMan(*_officials[index], index, positions, rotations);
}

void Match::UpdateBall(const FrameDetail& frame, const FrameDetail* next, float share) {
    const BlendedList ball(&FrameDetail::BallPosRotation, frame, next, share);
    const rt::Vec3 position = ball.Vector(0);
    // The list holds three numbers of position, four of rotation and, from place 7, three of
    // velocity. A shorter list has no velocity, and it is worked out from the way since the last
    // place; that must happen before the ball is moved.
    _ballVelocity = ball.Size() >= 10 ? ball.Vector(7) : (position - GetBallPos()) / RemoteMatch::FrameDt;
    _ball->Place().SetPositionAndRotation(position, ball.Rotation(3));
}

void Match::UpdateNets(const FrameDetail& frame, const FrameDetail* next, float share) {
    const int count = frame.GoalNetVertices() ? static_cast<int>(frame.GoalNetVertices()->size()) : 0;
    if (count == 0) return;
    // Both nets share one list, half each: of 600 entries the second net starts at 300.
    for (int goal = 0; goal < 2; ++goal)
        _goalNets[goal]->UpdateVertices(frame, goal * count / 2, next, share);
}

void Match::StirSand() {
    for (int team = 0; team < teamCount; ++team)
        for (int slot = 0; slot < teamPlayerCount; ++slot)
            if (_playerInfos[team][slot]) StirSand(*_players[team][slot]);
}

/// Footprints, a cloud where he falls, a spray from the standing foot of a high kick.
void Match::StirSand(Common::PlayerBoneHolder& man) {
    using Common::BoneName;
    // Has to come before the velocities are read below.
    man.UpdateFootVelocity(1);
    const auto placeOf = [&](BoneName name) { return man.Bone(name).Place().Position(); };
    Effects& effects = Effects::Instance();
    const int databaseId = man.Get<PlayerInfo>()->PlayerData->playerid();
    const BoneName feet[] = {BoneName::left_ankle, BoneName::right_ankle};
    const float rising[] = {man.LeftFootVelocity().y, man.RightFootVelocity().y};
    for (int foot = 0; foot < 2; ++foot) {
        const rt::Vec3 place = placeOf(feet[foot]);
        // A foot prints on its way down, close to the ground. The puff of sand depends on the
        // print having been set.
        if (place.y < 0.1f && rising[foot] < 0 &&
            FootprintManager::Instance().AttachFootprint({place.x, 0, place.z}, databaseId, foot == 1))
            effects.TryAttachSandEffect(man.Owner());
        if (place.y < 0.3f && rising[foot] > 0 && placeOf(feet[1 - foot]).y > 0.7f)
            effects.TryAttachBarbEffect(man.Bone(feet[foot]));
    }
    // A neck below half a unit means that he lies. The check for a running effect keeps the cloud
    // from starting again with every frame, and the lower hand marks where he lands.
    if (placeOf(BoneName::neck).y < 0.5f && !effects.IsPlaying(EffectID::fx_sand_fall)) {
        const rt::Vec3 left = placeOf(BoneName::left_hand), right = placeOf(BoneName::right_hand);
        effects.Play(EffectID::fx_sand_fall, left.y < right.y ? left : right);
    }
}

void Match::RecordOrRelease(const EngineFrame& frame) {
    ReplayManager::Instance().Record(frame);
}

void Match::Flashback(int tick) {
    // Only an exact number will do; if the tick is no longer in the buffer, the picture stays as
    // it is.
    for (const EngineFrame& frame : ReplayManager::Instance().GetBuffer())
        if (frame.Number() == tick) return UpdateFrame(frame);
}

float Match::ExtractFloat(const uint8_t* bytes, int index) {
    float value = 0;
    // Copied byte by byte, since the buffer need not be aligned for floats. `index` counts floats:
    // 3 reads from byte 12.
    std::memcpy(&value, bytes + sizeof value * index, sizeof value);
    return value;
}

// ---- The ball ----

rt::Vec3 Match::GetBallPos() const {
    return _ball ? _ball->Place().Position() : rt::Vec3{};
}

void Match::SetBallPos(rt::Vec3 position) {
    _ball->Place().SetPosition(position);
    if (Ball* look = BallLook()) look->ClearTrail();   // it would lead here from where the ball was
}

// A config with fewer than three numbers puts the ball at the origin.
rt::Vec3 Match::BallStart() const {
    const auto& start = matchConfig->ball_position();
    return start.size() < 3 ? rt::Vec3{} : Common::Extentions::ToSceneVector({start[0], start[1], start[2]});
}

void Match::ResetBall() {
    SetBallPos(BallStart());
    if (Ball* look = BallLook()) look->EnableTrail(false, false);
}

Ball* Match::BallLook() const {
    return _ball ? _ball->Get<Ball>() : nullptr;
}

// Either way the body is given the velocity of the last frame, so a ball handed to physics flies
// on as it was moving.
void Match::TakeOverBallWithPhysics(bool usePhysics) {
    if (!_ballRigidbody) return;
    _ballRigidbody->SetKinematic(!usePhysics);
    _ballRigidbody->SetVelocity(_ballVelocity);
}

}   // namespace PZ
