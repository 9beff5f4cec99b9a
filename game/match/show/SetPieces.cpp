#include "game/match/show/SetPieces.h"

#include "game/avatar/PlayerInfo.h"
#include "game/foundation/MonoHelper.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchOpening.h"
#include "game/protocol/game.pb.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {

static rt::Routine DelayPlayPenaltyTimelineSound(rt::Ref<GameView> view, float delay) {
    co_await rt::Seconds(delay);
    if (view) SoundEffect::Instance().Play(SoundID::sfx_whistle_fault);
}

void SetPieces::StartLevelStartTimeline() {
    GameView& view = *match.gameView;
    const EngineMessages::MatchState state = match.GetMatchConfig().matchstate();
    const int index = MatchLevels::LevelIndex();
    const GameData::Level* level = MatchLevels::CurrentLevel();
    const bool isShootOut = level && level->IsShootOut();   // no foul has led to its kicks
    // The clock of a duel does not stop for a cutscene.
    if (MatchOpening::NeedTimeline() && !shown.contains(index) && !isShootOut && !view.duel) {
        const bool hasTime = MatchCutscene::HasTimeFor(MatchCutscene::longestSetPiece);
        if (hasTime && state == EngineMessages::Placement_Penalty) {
            shown.insert(index);
            const bool savesFreeKick = match.GetBallPos().x > -40 && GameDataEffective::Now().SavePenalty;
            return savesFreeKick ? StartFreeKickTimeline(true) : StartPenaltyTimeline();
        }
        if (hasTime && state == EngineMessages::Placement_FreeKick && HasWall()) {
            shown.insert(index);
            return StartFreeKickTimeline(false);
        }
        if (IsWalkInDue()) {
            view.HideButtons(false, false);
            shown.insert(index);
            return view.opening->StartAdmissionTimeline();   // its kick-off comes back here
        }
    }
    if (const std::string walkIn = MatchOpening::GetAdmissionTimeLine(); !walkIn.empty())
        LevelTimelineLoader::UnLoadScene(walkIn);
    view.ShowGameUI();
}

/// The cutscene shows how the keeper sets one up, of four men. From far out there are fewer.
bool SetPieces::HasWall() const {
    constexpr float farthest = 12, halfWidth = 3;   // m from the ball, and beside its way to the goal
    const rt::Vec3 ball = match.GetBallPos(), way = Normalized(Court::GoalCenter - ball);
    int men = 0;
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const PlayerInfo* opponent = match.GetPlayerInfo(1, slot);
        if (!opponent || !opponent->Owner().IsActive()) continue;
        const rt::Vec3 off = opponent->Place().Position() - ball;
        const float ahead = Dot(off, way);
        men += ahead > 0 && ahead < farthest && Length(off - way * ahead) < halfWidth;
    }
    return men > 3;
}

/// After a first entry that plays before the kick-off.
bool SetPieces::IsWalkInDue() {
    if (MatchLevels::LevelIndex() != 1 || CurrentMode().InPvP) return false;
    const GameData::Level* first = GameData::GetLevelById(MatchLevels::Entries()[0].LevelId());
    return first && first->Time <= 0;
}

void SetPieces::StartFreeKickTimeline(bool reverse) {
    const rt::Vec3 fromGoal = match.GetBallPos() - rt::Vec3{reverse ? -55.f : 55.f, 0, 0};
    const float angle = rt::SignedAngle({-1, 0, 0}, fromGoal, {0, 1, 0});
    PlaySetPieceTimeline(LevelTimeLineConfig::GetFreekickTimeline(reverse ? -angle : angle));
}

void SetPieces::StartPenaltyTimeline() {
    const std::string path = LevelTimeLineConfig::GetPenaltyKickTimeLine();
    PlaySetPieceTimeline(path);
    const auto is = [&](std::string_view name) { return path.find(name) != path.npos; };
    const float whistle = is("penalty_foul") ? 2.0f : is("var") ? 2.1f : 0.4f;
    Common::MonoHelper::StartCoroutine(DelayPlayPenaltyTimelineSound(match.gameView, whistle));
}

void SetPieces::PlaySetPieceTimeline(const std::string& path) {
    match.gameView->HideButtons(false, false);   // a pause under the cutscene would be resumed by its end
    match.Pause();
    MatchCutscene{.path = path,
                  .takesCamera = true,
                  .loaded = {&driver, &RemoteMatch::CheckForceLOD3},
                  .over = {this, &SetPieces::OnSetPieceTimelineOver}}
        .Play();
}

void SetPieces::OnSetPieceTimelineOver() {
    driver.CancelForceLOD3();
    match.picture.SwitchToPzCamera();
    match.Resume();
    // Now, or they stand in the rest pose for a moment.
    driver.UpdateFrame(2 * RemoteMatch::FrameDt);
    match.gameView->ShowGameUI();
}

}   // namespace PZ
