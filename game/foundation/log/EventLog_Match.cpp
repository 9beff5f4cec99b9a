/*
 * Gathers samples of a running match in one fixed buffer and sends them as messages under an id
 * drawn when the match starts. StartMatchLog draws the id and empties the buffer, LogReplay fills
 * it, and FlushBuff sends what is there and empties it again. An id of 0 switches recording off
 * until the next start.
 */
#include <algorithm>
#include <array>

#include "game/foundation/log/EventLog.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"

namespace {

constexpr int version = 515;
constexpr int mostPlayers = 22;   // a sample has room for no more

struct MatchLog {
    EventLog::MatchLink link;
    int matchid = 0;   // 0: none yet, or one that is not recorded
    std::array<std::byte, 1024> replayBuff;
    size_t bufLength = 0;
    int frameCount = 0;
};
rt::Static<MatchLog> match;

void Send(int opCode, const google::protobuf::Message& message) {
    if (match->link.send) match->link.send(opCode, message);
}

/// The server keeps 32 bits. The product outgrows them after 60 hours, so it is made in 64.
int NewMatchId() {
    const auto clock = static_cast<int64_t>(rt::Clock::RealTime() * 10000);
    // Without the random part, 300000 seconds give 3000000000, which wraps to -1294967296. A
    // negative id will do, since the code compares ids only with 0.
    const auto id = static_cast<int32_t>(rt::Random::Shared().Int(1, 10000000) + clock);
    return id ? id : 1;   // 0 would mean: no match
}

}   // namespace

void EventLog::UseMatchLink(MatchLink link) {
    match->link = std::move(link);
}

void EventLog::StartMatchLog(int playercount0, int playercount1) {
    if (playercount0 + playercount1 > mostPlayers) {
        match->matchid = 0;
        return;
    }
    if (FirebaseID().empty()) LoadID();
    const auto ask = [](const std::function<int()>& value) { return value ? value() : 0; };
    match->matchid = NewMatchId();
    // Samples of the last match that nobody has flushed are dropped here.
    match->bufLength = 0;
    match->frameCount = 0;

    Srv::MatchThumbnailInfo info;
    info.set_version(version);
    info.set_matchid(match->matchid);
    // The id arrives in a later frame than LoadID, so a first match may go without this field.
    if (!FirebaseID().empty()) info.set_firebaseid(FirebaseID());
    // Two counts in one number: 11 against 11 gives 11 + 2816 = 2827.
    info.set_playercount(playercount0 + playercount1 * 256);
    // Level 5 in scene 2 gives 5 + 131072 = 131077. A callback that is not set counts as 0.
    info.set_levelid(ask(match->link.currentLevelId) + ask(match->link.currentSceneId) * 65536);
    Send(Srv::Match_Thumbnail_Info, info);
}

void EventLog::LogReplay(std::span<const std::byte> frame) {
    if (match->matchid == 0) return;
    if (match->bufLength + frame.size() <= match->replayBuff.size()) {
        std::copy(frame.begin(), frame.end(), match->replayBuff.begin() + match->bufLength);
        match->bufLength += frame.size();
        ++match->frameCount;
    }
    // Expects the next sample to be as long as this one: at 100 bytes the tenth fills 1000,
    // another would need 1100 of 1024, so ten go out together.
    if (match->bufLength + frame.size() >= match->replayBuff.size()) FlushBuff();
}

void EventLog::FlushBuff() {
    if (match->matchid == 0) {
        rt::Log::Error("{0}", "call StartMatchLog firstly");
        return;
    }
    if (match->frameCount == 0) return;
    Srv::MatchThumbnailFrame frames;
    frames.set_matchid(match->matchid);
    frames.set_framecount(match->frameCount);
    frames.set_framesinfo(match->replayBuff.data(), match->bufLength);
    Send(Srv::Match_Thumbnail_Frame, frames);
    match->bufLength = 0;
    match->frameCount = 0;
}

void EventLog::SendLevelResult(bool result) {
    if (match->matchid == 0) return;
    Srv::MatchThumbnailResult message;
    message.set_matchid(match->matchid);
    message.set_result(result);
    Send(Srv::Match_Thumbnail_Result, message);
}
