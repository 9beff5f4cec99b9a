/*
 * Plays a stored goal in the match's own scene. The constructor sets the scene up and fetches the
 * plan, Begin fits it to the room on the screen, and Advance, called with the time gone by, moves
 * through the shots until it returns false. Each shot names a moment of the clip, which is drawn
 * between two stored frames. Without shots the clip runs from end to end, and `passed` then counts
 * frames instead of seconds.
 */
#include "game/match/replay/GoalReplay.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameData.h"
#include "game/level/effects/Ball.h"
#include "game/match/cameras/Things.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "runtime/effects/ParticleSystem.h"

namespace PZ {

namespace {
constexpr float speedOfWhole = 0.5f;
constexpr float penaltyToSave = -38.5f;   // the player keeps that goal

/// Right behind a man they read as a part of him, and their stars would fly close past the next camera.
void PutOutFlames() {
    for (rt::Object* root : StadiumSetup::Roots())
        if (root->Name() == "fireworks_flame")
            for (rt::ParticleSystem* flame : root->AllBelow<rt::ParticleSystem>()) {
                flame->Stop();
                flame->Clear();
            }
}

/// A shot's lower tenth may lie behind the result's page.
ReplayCameraGroup::Band BandAbove(float covered) {
    constexpr float spare = 0.1f, room = 0.02f, highest = 0.5f;
    ReplayCameraGroup::Band band = ReplayCameraGroup::behindResult;
    // Solved for the bottom at which a tenth of the band's height, plus the bottom, just reaches
    // what is covered and a little room. With a top of 1 and 0.4 covered it is (0.42 - 0.1) / 0.9,
    // about 0.36. The clamp keeps it between the usual bottom and the middle of the screen.
    const float free = (covered + room - spare * band.top) / (1 - spare);
    band.bottom = rt::Clamp(free, band.bottom, highest);
    return band;
}

}   // namespace

GoalReplay::GoalReplay(Match& match, std::shared_ptr<const ReplayManager::Clip> clip)
    : match(match), clip(std::move(clip)) {
    // The parameter of the same name has been moved from, hence `this->clip` here and below.
    match.InitMatch(this->clip->config, this->clip->level, true);
    match.HideHeroName();
    if (::Ball* look = match.BallLook(); look && !ABTest::ReplayTrail()) look->EnableTrail(false, false);
    if (!this->clip->plan.valid()) return;   // a lost level
    // Waits if the plan is still being worked out.
    plan = this->clip->plan.get();
}

/// The window has another shape by now, or a result leaves less room than most.
void GoalReplay::PlanAgain() {
    if (!clip->plan.valid()) return;
    GoalPlan::Task task = TaskFor(match, Played());
    // A band lower than the usual one gets a smaller lens in proportion, a higher one no larger
    // than 1. Begin must therefore have set the band.
    task.around.lens = std::min(band.Height() / ReplayCameraGroup::behindResult.Height(), 1.f);
    // Planning here holds up the caller, so small differences are let pass: an aspect of 1.76
    // instead of 1.78 is, 1.6 isn't.
    if (std::abs(task.aspect / plan.task.aspect - 1) > 0.02f ||
        std::abs(task.around.lens - plan.task.around.lens) > 0.1f)
        plan = GoalPlan::Make(clip->frames, task);
}

GoalPlan::Task GoalReplay::TaskFor(const Match& match, const MatchLevels::Entry& played) {
    const PlayerInfo* scorer = match.GetPlayerInfoByDatabaseId(played.ScoredPlayerId, played.ScoredTeamId);
    return {.goalFrame = played.GoalTime,
            .scorer = scorer ? scorer->PlayerId : -1,
            .isOwnGoal = played.IsOwnGoal,
            .isSave = played.LastInputPos.x <= penaltyToSave,
            .aspect = match.replayCameraGroup->Aspect(),
            .around = {.things = ThingsOnGrass()}};
}

bool GoalReplay::IsOf(const ReplayManager::Clip& other) const {
    // The very same clip is meant, not an equal one.
    return clip.get() == &other && clip->config->tools().empty();
}

void GoalReplay::Begin(bool fills) {
    fillsScreen = fills;
    // The order matters: the band decides whether to plan again, the plan which shots there are,
    // and the stadium must be cleared before the first picture, which may already celebrate.
    band = fills ? ReplayCameraGroup::Band{} : BandAbove(match.replayCameraGroup->covered);
    PlanAgain();
    ClearStadium();
    passed = 0;
    if (Shots().empty())
        match.replayCameraGroup->ShowFar(Played().LastInputPos);
    else
        BeginShot(0);
    // Puts up the first picture at once, without letting time pass.
    Advance(0);
}

/// As it was before the goal.
void GoalReplay::ClearStadium() {
    // Lets ShowMoment celebrate once more.
    hasCelebrated = false;
    match.StopFireworks();
    for (const auto& boards : match.AdBoardEffects)
        if (boards) boards->ResetCelebrationEffect();
    if (const GameData::Level* level = GameData::GetLevelById(Played().LevelId())) StadiumBoard::Show(*level);
}

MatchLevels::Entry GoalReplay::Played() const {
    const auto& entries = MatchLevels::Entries();
    // A negative index becomes a huge number here and so gets the empty entry as well.
    const auto place = static_cast<size_t>(clip->levelIndex);
    return place < entries.size() ? entries[place] : MatchLevels::Entry{};
}

void GoalReplay::TakeOtherView() {
    if (Shots().empty()) return match.replayCameraGroup->ShowFar(Played().LastInputPos);
    view = 1 - view;
    // The other view may have fewer shots. The one on show begins anew, from its first picture.
    shot = std::min(shot, Shots().size() - 1);
    BeginShot(shot);
}

/// Who would stand in the way of a shot. Those whom the one before has left out are back.
void GoalReplay::LeaveOut(const std::vector<int>& men) {
    const auto show = [this](bool isShown) {
        for (const int man : leftOut)
            if (const auto* figure = match.GetPlayerById(man)) figure->Owner().SetActive(isShown);
    };
    // With the old list still in place; after the assignment the men of the shot before could no
    // longer be found.
    show(true);
    leftOut = men;
    show(false);
}

void GoalReplay::BeginShot(size_t which) {
    shot = which;
    passed = 0;
    LeaveOut(Shots()[shot].hidden);
    // The ball may jump to another moment here, and the trail behind it belongs to the shot
    // before.
    if (::Ball* look = match.BallLook()) look->ClearTrail();
    PutOutFlames();
    if (Shots()[shot].kind == ReplayShot::Kind::Scorer) ShowEnding();
}

bool GoalReplay::Advance(float seconds) {
    if (Shots().empty()) return ShowWhole(seconds);
    passed += seconds;
    // What is left over is dropped: a shot of 2 s that has come to 2.02 s is followed by the next
    // at 0. One call goes on by one shot at most.
    if (passed >= Shots()[shot].Seconds()) {
        if (shot + 1 == Shots().size()) return false;
        BeginShot(shot + 1);
    }
    const ReplayPicture picture = Shots()[shot].At(passed);
    ShowMoment(picture.moment);
    match.replayCameraGroup->Show(picture, plan.task.isSave, band);
    return true;
}

bool GoalReplay::ShowWhole(float seconds) {
    // Half of real speed, in frames: with a FrameDt of 0.01, 0.02 s are one frame.
    passed += seconds * speedOfWhole / RemoteMatch::FrameDt;
    if (passed > static_cast<float>(clip->frames.size() - 1)) return false;
    ShowMoment(passed);
    match.replayCameraGroup->TurnAfterBall();
    return true;
}

void GoalReplay::ShowMoment(float moment) {
    const auto before = static_cast<size_t>(moment);
    // Moment 12.25 is a quarter of the way from frame 12 to frame 13. The last frame is its own
    // successor.
    const EngineFrame &frame = clip->frames[before],
                      &next = clip->frames[std::min(before + 1, clip->frames.size() - 1)];
    match.UpdateFrame(frame, next, moment - std::floor(moment));
    // The exchange stands last so that the flag is set only once the goal is reached. A later shot
    // that goes over the same moment then doesn't celebrate again.
    if (plan.story && moment >= static_cast<float>(plan.story->goal) && !std::exchange(hasCelebrated, true))
        match.remoteMatch->CelebrateAgain(Played().LevelId(), !plan.story->isSaved);
}

void GoalReplay::ShowEnding() {
    // Otherwise the window over the picture is there, and nobody is told.
    if (fillsScreen) match.remoteMatch->OnGoalOfFilm.Invoke(Played());
}

}   // namespace PZ
