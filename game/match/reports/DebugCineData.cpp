/*
 * Gathers ball touches and player animations in one shared capture and, after a lost level, packs
 * them into a FlatBuffer, compresses it and sends it to the server. The Add methods append while
 * play runs; Save counts the loss and, from the threshold on, writes the capture out, uploads it
 * and empties the lists. Ticks are stored as they arrive and made relative to the earliest one
 * only on writing. Finding that earliest tick and cutting off late touches both rely on entries
 * arriving in tick order.
 */
#include "game/match/reports/DebugCineData.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

#include "game/foundation/Util.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/link/GameConnection.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Camera.h"

namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

constexpr int mostCineTicks = 1000;
constexpr int mostCinePlayers = 64;
constexpr float swipePointsKept = 10;

/// All vectors in the scene's axes.
struct Capture {
    // Field order matters: AddBallTouch fills this by position and WriteTouches unpacks it the
    // same way.
    struct BallTouch {
        int tick;
        PZLevel::Vector3 position, momentum, rotation;
        float bias;
    };
    struct Anim {
        int id, tick;
        PZLevel::Vector3 position;
        float angle;
    };
    using Team = std::map<int, std::vector<Anim>>;   // by a player's index

    std::vector<BallTouch> BallTouchList;
    std::array<Team, 2> PlayerAnimList;
    // Survives Reset, so once the threshold is reached, further losses upload too, until Init.
    // With a threshold of 3 the first two losses are only counted.
    int LevelFailureCount = 0;
    PZLevel::Vector3 CameraPos;
};
rt::Static<Capture> capture;

// Swaps the second and third components, so (1, 2, 3) becomes (1, 3, 2). A list shorter than three
// gives the default vector instead of a read past its end.
PZLevel::Vector3 ConvertVector3(const google::protobuf::RepeatedField<float>& engine) {
    return engine.size() < 3 ? PZLevel::Vector3() : PZLevel::Vector3(engine[0], engine[2], engine[1]);
}

// Needs at least one ball touch, which Save checks. A player's list is never empty here, since
// AddAnimation creates it and appends in one step. Starting from the frame of the loss means the
// result can't exceed it, so the length in WriteCine can't be negative.
int FirstTick(int frame) {
    int first = std::min(frame, capture->BallTouchList.front().tick);
    for (const Capture::Team& team : capture->PlayerAnimList)
        for (const auto& [index, anims] : team) first = std::min(first, anims.front().tick);
    return first;
}

auto WriteTouches(FlatBufferBuilder& out, int start, int end) {
    std::vector<Offset<PZLevel::CineBallTouchData>> touches;
    for (const auto& [tick, position, momentum, rotation, bias] : capture->BallTouchList) {
        if (tick > end) break;
        touches.push_back(
            PZLevel::CreateCineBallTouchData(out, tick - start, &position, &momentum, &rotation, bias));
    }
    return out.CreateVector(touches);
}

/// Up to the first who begins too late. One of whom nothing was told has no animations.
auto WriteTeam(FlatBufferBuilder& out, const Capture::Team& team, int start, int end) {
    std::vector<Offset<PZLevel::CinePlayerData>> players;
    // Walks indices rather than map entries, so a gap gets a player without animations and the
    // place in the vector equals the index: with players 0 and 2 known, three are written.
    for (int index = 0; !team.empty() && index <= team.rbegin()->first; ++index) {
        const auto found = team.find(index);
        const std::span<const Capture::Anim> anims =
            found == team.end() ? std::span<const Capture::Anim>() : found->second;
        const Capture::Anim first = anims.empty() ? Capture::Anim{} : anims.front();
        if (first.tick > end) break;
        std::vector<Offset<PZLevel::CineAnimData>> list;
        for (const auto& [id, tick, position, angle] : anims)
            list.push_back(PZLevel::CreateCineAnimData(out, 0, id, tick - start, &position, angle));
        players.push_back(PZLevel::CreateCinePlayerData(out, index, false, &first.position, first.angle,
                                                        out.CreateVector(list)));
    }
    return out.CreateVector(players);
}

/// A cutscene has no place for a swipe: its points travel as sounds, x as the tick and y as the op.
auto WriteSwipe(FlatBufferBuilder& out, std::span<const rt::Vec2> swipe) {
    std::vector<Offset<PZLevel::CineSfxData>> points;
    float sum = 0;
    for (const rt::Vec2 point : swipe) {
        // Thins a long swipe evenly to about ten points. With 20 points the sum grows by 0.5, so
        // every second one is kept; with 5 it grows by 2 and all stay. An empty swipe never
        // reaches the division.
        if (sum >= static_cast<float>(points.size()))
            points.push_back(
                PZLevel::CreateCineSfxData(out, rt::ToIntClamped(point.x), rt::ToIntClamped(point.y)));
        sum += swipePointsKept / static_cast<float>(swipe.size());
    }
    return out.CreateVector(points);
}

std::string WriteCine(const DebugCineData::Loss& loss) {
    const int start = FirstTick(loss.frame);
    // The cap drops the end, not the beginning: a start of 200 and a loss at frame 1500 give 1000
    // ticks, and touches after tick 1200 are left out.
    const int totalTick = std::min(loss.frame - start, mostCineTicks);
    FlatBufferBuilder out;
    // FlatBuffers can't build one table or vector inside another, so the children are finished
    // before the root that refers to them.
    const auto touches = WriteTouches(out, start, start + totalTick);
    const auto team1 = WriteTeam(out, capture->PlayerAnimList[0], start, start + totalTick);
    const auto team2 = WriteTeam(out, capture->PlayerAnimList[1], start, start + totalTick);
    const auto swipe = WriteSwipe(out, loss.swipe);
    out.Finish(PZLevel::CreateCineData(out, totalTick, false, &capture->BallTouchList.front().position,
                                       touches, loss.team1DatabaseId, loss.team2DatabaseId, team1, team2, 0,
                                       swipe, loss.heroId, &capture->CameraPos, loss.cameraFov));
    return {reinterpret_cast<const char*>(out.GetBufferPointer()), out.GetSize()};
}

}   // namespace

bool DebugCineData::Enabled() {
    return PZ::ABTest::FailureUploadThreshold() < 100;
}

void DebugCineData::Init() {
    *capture = {};
}

void DebugCineData::Reset() {
    if (!Enabled()) return;
    rt::Log::Info("[DebugCineData] Reset");
    capture->BallTouchList.clear();
    capture->PlayerAnimList = {};
}

void DebugCineData::AddBallTouch(const EngineMessages::CineBallTouch& touch) {
    if (!Enabled()) return;
    capture->BallTouchList.push_back({touch.tick(), ConvertVector3(touch.position()),
                                      ConvertVector3(touch.momentum()), ConvertVector3(touch.rotation()),
                                      touch.bias()});
}

void DebugCineData::AddAnimation(const EngineMessages::CineAnimData& animation) {
    // Sizes are checked before the fixed positions are read: info holds team, index, id and tick;
    // spatial_info holds a position and then the angle.
    if (animation.info_size() < 4 || animation.spatial_info_size() < 4 || !Enabled()) return;
    const int team = animation.info(0), index = animation.info(1);
    // Team picks one of two array slots. The limit on index also bounds the loop in WriteTeam,
    // which runs up to the highest one.
    if (team < 0 || team > 1 || index < 0 || index >= mostCinePlayers) return;
    capture->PlayerAnimList[team][index].push_back({animation.info(2), animation.info(3),
                                                    ConvertVector3(animation.spatial_info()),
                                                    animation.spatial_info(3)});
}

void DebugCineData::SetCameraPos(rt::Vec3 position) {
    capture->CameraPos = {position.x, position.y, position.z};
}

void DebugCineData::Save(int levelId) {
    const PZ::Match* match = PZ::Match::GetMatch();
    const PZLevel::LevelData* level = PZ::MatchLevels::PlayableLevel();
    if (!match || !level || !match->PlayCamera()) return;
    Save({levelId, match->FrameCount, level->Team1DatabaseId(), level->Team2DatabaseId(), level->HeroId(),
          match->PlayCamera()->fieldOfView, match->ballDestInput->gestures});
}

void DebugCineData::Save(const Loss& loss) {
    // While switched off, the increment is skipped and losses aren't counted. A loss without
    // touches still counts, though nothing is sent for it.
    if (!Enabled() || ++capture->LevelFailureCount < PZ::ABTest::FailureUploadThreshold()) return;
    rt::Log::Info("[DebugCineData] Save");
    if (capture->BallTouchList.empty()) return;
    const std::string cine = WriteCine(loss);
    rt::Log::Info("[DebugCineData] raw bytes len: {0}", cine.size());
    SendToServer(loss.levelId, Common::Util::GZipCompress(cine));
    Reset();
}

void DebugCineData::SendToServer(int levelId, std::string bytes) {
    rt::Log::Info("[DebugCineData] SendToServer level id: {0}, bytes len: {1}", levelId, bytes.size());
    Srv::FailureCine upload;
    upload.set_level_id(levelId);
    upload.set_cine_bytes(std::move(bytes));
    upload.set_version(static_cast<int>(Common::Util::VersionStrToNum(rt::Profile::Current().appVersion)));
    GameConnection::IgnoreFail().Send(Srv::FAILURE_UPLOAD, upload);
}
