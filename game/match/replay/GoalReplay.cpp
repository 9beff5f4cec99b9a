#include "game/match/replay/GoalReplay.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameData.h"
#include "game/level/effects/Ball.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/match/windows/GoalFlashcardView.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdBoardEffect.h"

namespace PZ {

namespace {
constexpr float speedOfWhole = 0.5f;
constexpr float penaltyToSave = -38.5f;   // the player keeps that goal
}   // namespace

GoalReplay::GoalReplay(Match& match, std::shared_ptr<const ReplayManager::Clip> clip)
    : match(match), clip(std::move(clip)) {
    match.InitMatch(this->clip->config, this->clip->level, true);
    match.HideHeroName();
    if (::Ball* look = match.BallLook(); look && !ABTest::ReplayTrail()) look->EnableTrail(false, false);
    ReadStory();
    Plan();
}

bool GoalReplay::IsOf(const ReplayManager::Clip& other) const {
    return clip.get() == &other && clip->config->tools().empty();
}

void GoalReplay::Begin(bool fills) {
    fillsScreen = fills;
    if (fillsScreen) GoalFlashcardView::Prepare();   // while the recorder starts
    ClearStadium();
    passed = 0;
    if (shots.empty())
        match.replayCameraGroup->ShowFar(Played().LastInputPos);
    else
        BeginShot(0);
    Advance(0);
}

/// As it was before the goal.
void GoalReplay::ClearStadium() {
    hasCelebrated = false;
    match.StopFireworks();
    for (const auto& boards : match.AdBoardEffects)
        if (boards) boards->ResetCelebrationEffect();
    if (const GameData::Level* level = GameData::GetLevelById(Played().LevelId()))
        StadiumSetup::ShowScore(level->MyScore, level->OppoScore, level->Time);
}

/// What the controller has noted while it was played.
GameView::Entry GoalReplay::Played() const {
    const auto& entries = GameView::Entries();
    const auto place = static_cast<size_t>(clip->levelIndex);
    return place < entries.size() ? entries[place] : GameView::Entry{};
}

void GoalReplay::ReadStory() {
    const GameView::Entry played = Played();
    const bool isSave = played.LastInputPos.x <= penaltyToSave;
    footage = Footage::Read(clip->frames, isSave);
    const PlayerInfo* scorer = match.GetPlayerInfoByDatabaseId(played.ScoredPlayerId, played.ScoredTeamId);
    story = GoalStory::Read(footage, played.GoalTime - clip->frames.front().Number(),
                            scorer ? scorer->PlayerId : -1);
}

void GoalReplay::Plan() {
    if (story) shots = PlanShots(footage, *story, match.replayCameraGroup->Aspect(), view);
}

void GoalReplay::TakeOtherView() {
    ++view;
    if (shots.empty()) return match.replayCameraGroup->ShowFar(Played().LastInputPos);
    Hide(false);
    Plan();
    shot = std::min(shot, shots.size() - 1);
    BeginShot(shot);
}

/// Whoever would stand in the way of the shot.
void GoalReplay::Hide(bool hides) {
    for (const int man : shots[shot].hidden)
        if (const auto* figure = match.GetPlayerById(man)) figure->Owner().SetActive(!hides);
}

void GoalReplay::BeginShot(size_t which) {
    Hide(false);
    shot = which;
    passed = 0;
    Hide(true);
    if (::Ball* look = match.BallLook()) look->ClearTrail();
    if (shots[shot].kind == ReplayShot::Kind::Scorer) ShowEnding();
}

bool GoalReplay::Advance(float seconds) {
    if (shots.empty()) return ShowWhole(seconds);
    passed += seconds;
    if (passed >= shots[shot].Seconds()) {
        if (shot + 1 == shots.size()) return false;
        BeginShot(shot + 1);
    }
    const ReplayPicture picture = shots[shot].At(passed);
    ShowMoment(picture.moment);
    match.replayCameraGroup->Show(picture, footage.isTurned, !fillsScreen);
    return true;
}

bool GoalReplay::ShowWhole(float seconds) {
    passed += seconds * speedOfWhole / RemoteMatch::FrameDt;
    if (passed > static_cast<float>(clip->frames.size() - 1)) return false;
    ShowMoment(passed);
    match.replayCameraGroup->TurnAfterBall();
    return true;
}

void GoalReplay::ShowMoment(float moment) {
    const auto before = static_cast<size_t>(moment);
    const EngineFrame &frame = clip->frames[before],
                      &next = clip->frames[std::min(before + 1, clip->frames.size() - 1)];
    match.UpdateFrame(frame, next, moment - std::floor(moment));
    if (story && moment >= static_cast<float>(story->goal) && !std::exchange(hasCelebrated, true))
        match.remoteMatch->CelebrateAgain(Played().LevelId(), !story->isSaved);
}

void GoalReplay::ShowEnding() {
    if (fillsScreen && match.gameView) match.gameView->TellGoalAgain(Played());
}

}   // namespace PZ
