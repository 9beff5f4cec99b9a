/*
 * Samples the running level into small byte frames and hands them to EventLog. OnLevelStart
 * decides whether the level is recorded and sets the frame's length; UpdateFrame then fills
 * `_framebuf` at the chosen rate, ball first and players after it. `_record` is the switch they
 * share: a won level turns it off, a lost one leaves it on.
 */
#include "game/match/reports/MatchThumbnail.h"

#include <algorithm>
#include <cmath>

#include "game/engine/FrameBall.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"

namespace {

bool IsSceneRecorded() {
    const int scene = MatchThumbnail::SceneOfLevel();
    // Both bounds belong to the range. An unknown level comes as -1, below any range that starts
    // at 0.
    return scene >= PZ::ABTest::UploadMinSceneId() && scene <= PZ::ABTest::UploadMaxSceneId();
}

}   // namespace

void MatchThumbnail::Describe(rt::Fields<MatchThumbnail>& saved) {
    saved("match", &MatchThumbnail::match);
}

int MatchThumbnail::SceneOfLevel() {
    const PZ::GameData::Level* level = PZ::MatchLevels::CurrentLevel();
    return level ? level->SceneId : -1;
}

std::byte MatchThumbnail::Float2Byte(float value, float scale) {
    if (!std::isfinite(value)) return {};
    // With scale 55, x = 28.875 is half of 57.75 and gives 1.5 * 0.5 * 255, about 191.
    return static_cast<std::byte>(rt::ToIntClamped((value / (scale * 1.05f) + 1) * 0.5f * 255) & 255);
}

void MatchThumbnail::Created() {
    match->OnMatchStartEvent.AddListener(+[] {
        if (IsSceneRecorded()) EventLog::LoadID();
    });
    match->OnLevelStartEvent.AddListener(this, &MatchThumbnail::OnLevelStart);
    match->OnLevelSucceedEvent.AddListener(this, &MatchThumbnail::OnLevelSucceed);
    // It goes on recording: a rewind is the same level.
    match->OnLevelFailedEvent.AddListener({this, [this](int) {
                                               if (_record) EventLog::SendLevelResult(false);
                                           }});
}

void MatchThumbnail::OnLevelStart(int) {
    // Off first, so that the early returns below leave the level unrecorded.
    _record = false;
    const PZLevel::LevelData* level = PZ::MatchLevels::PlayableLevel();
    if (!level || !IsSceneRecorded()) return;
    const int homeplayercount = static_cast<int>(flatbuffers::VectorLength(level->Team1Players()));
    const int awayplayercount = static_cast<int>(flatbuffers::VectorLength(level->Team2Players()));
    // Three bytes for the ball and two for a player: 11 against 11 gives 3 + 2 * 22 = 47, the most
    // the buffer holds.
    framebufLength = 3 + 2 * (homeplayercount + awayplayercount);
    if (framebufLength > presetframebufLength) return;
    _record = true;
    EventLog::StartMatchLog(homeplayercount, awayplayercount);
    _lastTime = 0;
    _frameinterval = 1 / PZ::ABTest::UploadReplayFrameRate();
}

void MatchThumbnail::OnLevelSucceed(int) {
    // A second success without a new level start sends nothing.
    if (!std::exchange(_record, false)) return;
    EventLog::FlushBuff();
    EventLog::SendLevelResult(true);
}

void MatchThumbnail::UpdateFrame(const EngineFrame& frame) {
    if (!_record) return;
    const double now = rt::Clock::RealTime();
    if (now < _lastTime + _frameinterval) return;
    // Steps by the interval, not to `now`, so that the rate does not drift: with an interval of 1
    // s, a frame at 11.3 after 10 sets 11, and the next is due at 12. After a stall the lower
    // bound leaves one picture to catch up, not a burst.
    _lastTime = std::clamp(_lastTime + _frameinterval, now - _frameinterval, now);
    const rt::Vec3 ball = BallIn(frame);
    _framebuf[0] = Float2Byte(ball.x, CourtHalfLength);
    _framebuf[1] = Float2Byte(ball.z, CourtHalfWidth);
    _framebuf[2] = Float2Byte(ball.y, MaxBallHeight);
    UpdatePlayerTransform(frame, 3);
    EventLog::LogReplay(std::span(_framebuf).first(static_cast<size_t>(framebufLength)));
}

void MatchThumbnail::UpdatePlayerTransform(const EngineFrame& frame, int offset) {
    const auto* places = frame->PlayerPos();
    // Three values a player, of which the third is skipped. The bound on `offset` leaves room for
    // both bytes when the frame has more men than the level.
    for (unsigned place = 0; place + 1 < flatbuffers::VectorLength(places) && offset < framebufLength - 1;
         place += 3) {
        _framebuf[offset++] = Float2Byte(places->Get(place), CourtHalfLength);
        _framebuf[offset++] = Float2Byte(places->Get(place + 1), CourtHalfWidth);
    }
}
