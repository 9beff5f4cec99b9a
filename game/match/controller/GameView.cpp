// Stands in until the controller is there.
#include "game/match/controller/GameView.h"

namespace PZ {

void GameView::Describe(rt::Fields<GameView>&) {}
GameView* GameView::Current() {
    return {};
}
void GameView::RestartGame(bool) {}
bool GameView::NextLevel() {
    return {};
}
void GameView::PlayNextLevelTransition() {}
void GameView::RewindGame(RemoteMatch&) {}
RemoteMatch& GameView::PrepareRetry() {
    throw 0;
}
void GameView::RetryByConsume() {}
void GameView::OnUpdate() {}
std::string GameView::FormatRemainPlayableLevels() const {
    return {};
}
bool GameView::IsEqualOrOvertakeFinally() const {
    return {};
}
bool GameView::CountStepAvailable() const {
    return {};
}
void GameView::ConsumeMessage(OpCode, const google::protobuf::MessageLite*) {}
void GameView::AutoCommentary(std::string_view, rt::Color, rt::Object*, bool) {}
void GameView::ShowRealGame() {}
void GameView::OnCelebrationTimelineOver(bool) {}
void GameView::ShowLevelComplete() {}
void GameView::StartReplayFading() {}
rt::Routine GameView::NoTimelineFading() {
    co_return;
}
rt::Routine GameView::CloseLoadingAfterMatchFrame() {
    co_return;
}
void GameView::CloseLoadingWindows() {}
void GameView::ActiveMatchBGM() {}
void GameView::ActiveMatchSoundEffect(bool) {}
void GameView::SwitchToPzCamera() {}
void GameView::SwitchToFaileCamera() {}
void GameView::ShowGameUI() {}
void GameView::ShowButtons(bool) {}
void GameView::HideButtons(bool, bool) {}
void GameView::ShowPlot(bool, std::string_view, bool) {}
void GameView::SetPvPInfoVisible(bool) {}
void GameView::ShowCelebration() {}
void GameView::OnHeroStarCollectionChanged(int, rt::Object*) {}
void GameView::JigsawCoinAnim() {}
void GameView::DisableGameMenu() {}
void GameView::EnableGameMenu() {}
void GameView::ShowItemBoard(const EngineMessages::PzInput&) {}
void GameView::HideItemBoard() {}
void GameView::CollectBuff(PZLevel::BuffType, rt::Vec2) {}
void GameView::EnableBuff() {}
void GameView::DisableBuff() {}
void GameView::EnableVideoBuff() {}
void GameView::DisableVideoBuff() {}
void GameView::EnableCapabilityUp() {}
void GameView::ShowActivatedBuff(int) {}
void GameView::ShowMinigameSkip() {}
void GameView::StopBuff() {}
bool GameView::ApplyDifficulty() {
    return {};
}
void GameView::MutatePlayerProperty(int, int, float, bool) {}
void GameView::RegulateAutoDifficultyRange(bool) {}
void GameView::LowerDifficultyAfterVideoRewind() {}
void GameView::OnGameFail(bool) {}
void GameView::LoseSomethingAndRetry() {}
void GameView::RetryStep(bool) {}
bool GameView::NoRewind() const {
    return {};
}
bool GameView::ShowBuffLost() const {
    return {};
}
bool GameView::OuterBuildRewindEligible() const {
    return {};
}
bool& GameView::HasFreeRewind() {
    throw 0;
}
int GameView::GetNewbieRewindCount() {
    return {};
}
bool GameView::HasFirstKickRewind() const {
    return {};
}
Common::WindowBase* GameView::ShowShop(bool, std::string_view, rt::Delegate<>) {
    return {};
}
void GameView::OnGameWin(int, int) {}
void GameView::QuitGame() {}
void GameView::ExitGame() {}
void GameView::Back2Levels(bool, bool) {}
void GameView::LogNewbieLevel1(std::string_view) {}
void GameView::Created() {}
void GameView::Start() {}
void GameView::Update() {}
void GameView::Paused(bool) {}
void GameView::Focused(bool) {}
void GameView::Destroyed() {}

}   // namespace PZ
