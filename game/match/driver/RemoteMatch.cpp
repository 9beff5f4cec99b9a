#include "game/match/driver/RemoteMatch.h"

#include "game/protocol/game.pb.h"

namespace PZ {

RemoteMatch::RemoteMatch(Match& match) : _match(match) {}
RemoteMatch::~RemoteMatch() = default;
void RemoteMatch::Start() {}
void RemoteMatch::Stop() {}
void RemoteMatch::Restart(bool, bool) {}
void RemoteMatch::OnStartLevel() {}
std::shared_ptr<EngineMessages::MatchConfig> RemoteMatch::GetMatchConfig(const LevelView&) {
    return {};
}
void RemoteMatch::UpdateFrame(float) {}
void RemoteMatch::ClearGameBuffer(bool) {}
void RemoteMatch::PlayLastFrameDetail() {}
void RemoteMatch::ReceiveMessage(const Common::GameMessage&) {}
void RemoteMatch::ConsumeMessage(const BufferMessage&) {}
void RemoteMatch::StartReplay(bool, rt::Delegate<>) {}
rt::Routine RemoteMatch::DelayStartReplay() {
    co_return;
}
void RemoteMatch::SwitchReplayCamera() {}
void RemoteMatch::DoRetryAnimation(std::vector<EngineFrame>) {}
void RemoteMatch::DebugRetry() {}
void RemoteMatch::CheckForceLOD3() {}
void RemoteMatch::CancelForceLOD3() {}
void RemoteMatch::LogFPS() const {}

}   // namespace PZ
