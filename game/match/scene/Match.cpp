#include "game/match/scene/Match.h"

#include "game/match/driver/RemoteMatch.h"
#include "game/protocol/game.pb.h"

namespace PZ {

Match::Match() : matchConfig(std::make_shared<EngineMessages::MatchConfig>()) {}
Match::~Match() = default;
void Match::Created() {
    current = this;
}
void Match::Start() {}
void Match::Update() {}
void Match::Paused(bool) {}
void Match::Disabled() {}
void Match::Destroyed() {}
void Match::Describe(rt::Fields<Match>&) {}
void Match::StartRemote() {}
void Match::Restart(bool, bool) {}
void Match::Stop() {}
void Match::DestroyMatch() {}
void Match::SetFreezeSimulation(bool) {}
float Match::DefaultTimeScale() const {
    return {};
}
void Match::OnMatchQuit() {}
void Match::InitMatch(std::shared_ptr<EngineMessages::MatchConfig>, const LevelView&, bool) {}
void Match::InitMatchForTestFailureCine(std::shared_ptr<EngineMessages::MatchConfig>,
                                        const PZLevel::CineData&) {}
bool Match::IsCinematic() const {
    return {};
}
void Match::UpdateFrame(const EngineFrame&) {}
void Match::RecordOrRelease(const EngineFrame&) {}
void Match::Flashback(int) {}
float Match::ExtractFloat(const uint8_t*, int) {
    return {};
}
rt::Vec3 Match::GetBallPos() const {
    return {};
}
void Match::SetBallPos(rt::Vec3) {}
void Match::ResetBall() {}
void Match::TakeOverBallWithPhysics(bool) {}
Common::PlayerBoneHolder* Match::GetPlayer(int, int) const {
    return {};
}
Common::PlayerBoneHolder* Match::GetSubstitute(int) const {
    return {};
}
Common::PlayerBoneHolder* Match::GetOfficial(int) const {
    return {};
}
PlayerInfo* Match::GetPlayerInfo(int, int) const {
    return {};
}
Common::PlayerBoneHolder* Match::GetPlayerById(int) const {
    return {};
}
PlayerInfo* Match::GetPlayerInfoByDatabaseId(int, int) const {
    return {};
}
PlayerInfo* Match::LastScorePlayerInfo() const {
    return {};
}
PlayerInfo* Match::LastAssistPlayerInfo() const {
    return {};
}
PlayerInfo* Match::HatterPlayerInfo() const {
    return {};
}
rt::Object* Match::GetNearestPlayerToBall(int) const {
    return {};
}
rt::Object* Match::GetNearestPlayerToPosition(int, rt::Vec3) const {
    return {};
}
int Match::GetPlayerProperty(int, int) const {
    return {};
}
bool Match::CheckPlayerOffside(int) const {
    return {};
}
int Match::GetInAnglePlayers(bool&) const {
    return {};
}
Match::UnseenMates Match::GetCantSeeButInAnglePlayers(int&) const {
    return {};
}
void Match::ShowAllPlayers() {}
void Match::EnablePlayerCollision(int) {}
void Match::ResetPlayersPose() {}
void Match::ResetPlayersRotation() {}
rt::Camera* Match::PlayCamera() const {
    return {};
}
bool Match::IsPlayCameraFollowing() const {
    return {};
}
float Match::PlayCameraHeight() const {
    return {};
}
rt::Camera* Match::CineCamera() const {
    return {};
}
bool Match::IsHeroAiming() const {
    return {};
}
void Match::ShowSelectingMark(int) {}
void Match::ShowSelectedMark(int) {}
void Match::ShowHintMarkExcept(int) {}
void Match::ClearAllMark() {}
void Match::ShowBallMark(int, rt::Quat) {}
void Match::HideBallMark() {}
void Match::ShowHeroNameInReplay() {}
void Match::HideHeroName() {}
void Match::InitTeamVest() {}
void Match::InitCaptainFlag() {}
void Match::InitRefereeFlag(bool) {}
std::string Match::DescribeHairTextures() {
    return {};
}
void Match::ClearCache() {}
void Match::ClearLoadingTextureCache() {}
void Match::PlayFireworks() {}
void Match::StopFireworks() {}

}   // namespace PZ
