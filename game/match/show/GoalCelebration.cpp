/*
 * Turns the engine's goal message into a record on the match, an order to the engine, a camera cut
 * with the goal card and, after the level, a cutscene. The record is written first, because the
 * steps after it read the scorer and the assist from the match and not from the message. The
 * chosen celebration and its flip are kept from the goal until StartCelebrateTimeline, and are
 * dropped when the next goal arrives. Having none is a normal state: the engine then gets an order
 * for the scorer alone.
 */
#include "game/match/show/GoalCelebration.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/engine/Connection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/ScoreNews.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/show/CelebrationChoice.h"
#include "game/match/show/CutsceneProps.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/MatchOpening.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {
namespace {

// Men of side 0 by their distance to the centre, nearest first; empty slots are left out. The
// caller passes the scorer's own place, so he stands at distance 0 and heads the list. Equal
// distances keep the order of the slots.
std::vector<const PlayerInfo*> MatesAround(const Match& match, rt::Vec3 centre) {
    std::vector<const PlayerInfo*> mates;
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot)
        if (const PlayerInfo* mate = match.GetPlayerInfo(0, slot)) mates.push_back(mate);
    std::ranges::stable_sort(
        mates, {}, [&](const PlayerInfo* mate) { return rt::Length(mate->Place().Position() - centre); });
    return mates;
}

void RateGoal(const GameView& view, bool isHeros) {
    RatingStarManager& rating = RatingStarManager::Instance();
    if (!rating.Available()) return;
    rating.AddScore(RatingStarManager::goal, false, isHeros);
    // Steps left over count only in the last playable level: with 3 remaining, step_score is added
    // three times.
    if (MatchLevels::LevelIndex() != MatchLevels::LastPlayableLevelIndex()) return;
    for (int step = 0; step < view.RemainSteps; ++step)
        rating.AddScore(RatingStarManager::step_score, false, false);
}

}   // namespace

void GoalCelebration::OnMatchScoreChanged(const EngineMessages::MatchScoreChanged& message) {
    const EngineMessages::GoalInfo& goal = message.goalinfo();
    rt::Log::Info("assist: {1} >>> {0}", goal.playerid(), goal.assistid());
    // An id below 1 is dropped before anything is written, so the record of the previous goal
    // stays as it was.
    if (goal.playerid() < 1) return rt::Log::Error("goal player database id error: {0}", goal.playerid());

    // An own goal is credited to the man of side 0 nearest to the ball. If there is none, the id
    // from the message is used.
    const rt::Object* nearest = goal.own_goal() ? match.GetNearestPlayerToBall(0) : nullptr;
    match.LastScorePlayerId = nearest ? nearest->Get<PlayerInfo>()->PlayerData->playerid() : goal.playerid();
    match.LastScoreTeamId = goal.teamid();
    match.LastOwnGoal = goal.own_goal();
    match.LastAssistPlayerId = goal.assistid();
    MatchLevels::CurrentEntry().ScoredPlayerId = match.LastScorePlayerId;
    MatchLevels::CurrentEntry().ScoredTeamId = match.LastScoreTeamId;
    MatchLevels::CurrentEntry().IsOwnGoal = match.LastOwnGoal;

    if (goal.teamid() == 0) {
        MatchLevels::CountForHero(match.LastScorePlayerId == match.HeroDatabaseId,
                                  match.LastAssistPlayerId == match.HeroDatabaseId);
        match.gameView->OnGoal();
    }
    // Stands after CountForHero so that this goal can count too. Three goals of the hero name him,
    // two give -1.
    match.HatterPlayerId = MatchLevels::HeroScores() >= 3 ? match.HeroDatabaseId : -1;
    DelayGoalValidated();
}

void GoalCelebration::DelayGoalValidated() {
    const auto& context = GameDataEffective::Now();
    // A goal of the other team has no scorer here, and then nobody is ordered to celebrate.
    const PlayerInfo* scorer =
        match.LastScoreTeamId == 0 ? match.GetPlayerInfoByDatabaseId(match.LastScorePlayerId, 0) : nullptr;
    celebration.reset();
    // A cinematic match gets its card at once. Otherwise the card comes at the end of the camera
    // routine that Celebrate starts. A level with a penalty to save, or an assist id below -1,
    // gets neither.
    if (match.IsCinematic())
        ShowInHud();
    else if (scorer && match.LastAssistPlayerId >= -1 && !context.SavePenalty)
        Celebrate(*scorer);

    // Rating and stars are for goals of side 0, also when no celebration was ordered above.
    if (match.LastScoreTeamId == 0) {
        RateGoal(*match.gameView, scorer && scorer->IsHero && !match.LastOwnGoal);
        GrantBonusStar();
        if (context.ScoreMode) {
            ++HeroStarManager::Instance().CollectionCount;
            match.gameView->OnHeroStarCollectionChanged(0);
        }
    }
    BuffOffers::TakeSignsOff();
}

/// The engine's order: 0, the mood, x and z of the place, 0, then who takes part.
void GoalCelebration::Celebrate(const PlayerInfo& scorer) {
    EngineMessages::FloatValues order;
    const GameData::Level* level = MatchLevels::CurrentLevel();
    // The goal of the last level has time whatever was spent before. An earlier one must fit into
    // the waiting that is left, and must not belong to a shoot-out.
    const bool isLast = MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex(),
               hasTime = isLast || (MatchCutscene::HasTimeFor(MatchCutscene::longestCelebration) &&
                                    !(level && level->IsShootOut()));
    if (hasTime && NeedCeleTimeline() && level && level->Time > 0) ChooseCelebration(scorer, order);
    // The ids begin at index 5 in both forms of the message, so the short form fills the first
    // five values with 0 and then names the scorer alone.
    if (!celebration) {
        order.mutable_values()->Resize(5, 0);
        order.add_values(static_cast<float>(scorer.PlayerId));
    }
    // Sent now and not from the routine below, which first waits until the goal has been seen.
    Common::Connection::Instance().WriteMessage(OpCode::CsCelebration, order);
    match.picture.Promise(DelayCelebrationCamera());
    ReplayManager::Instance().MarkGoalTime();
}

void GoalCelebration::ChooseCelebration(const PlayerInfo& scorer, EngineMessages::FloatValues& order) {
    const bool isLegend = std::ranges::count(match.LegendIds[0], scorer.PlayerId) > 0;
    const rt::Vec3 centre = scorer.Place().Position();
    const auto [type, chosen] = CelebrationChoice::Choose(
        match, centre, scorer.PlayerData->gender() == EngineMessages::Female, isLegend);
    // Leaves both the order and the celebration empty, which Celebrate takes as the sign to send
    // the short form.
    if (!chosen) return;
    // Kept by value, because StartCelebrateTimeline needs it only after the level has been won.
    celebration = *chosen;
    match.gameView->developer->DebugCelebrationTimeline(chosen->Timeline);

    celebrationZFlip = CelebrationChoice::IsMirrored(*chosen, centre);
    // A hasty celebration takes place at the ball, which already lies on the right side. The
    // others use the staged place with z turned over when mirrored: 20 becomes -20.
    rt::Vec3 place = type == EngineMessages::Hasty ? match.GetBallPos() : chosen->CelebratePos;
    if (type != EngineMessages::Hasty && celebrationZFlip) place.z = -place.z;
    rt::Log::Info("Celebrate timeline: {0} flipped: {1}", chosen->Timeline, celebrationZFlip);

    for (const float value : {0.f, static_cast<float>(type), place.x, place.z, 0.f}) order.add_values(value);
    const std::vector<const PlayerInfo*> mates = MatesAround(match, centre);
    // PlayerCount + 2 men at most, the nearest first: a PlayerCount of 3 names five, the scorer
    // included. A smaller team simply names fewer.
    for (int mate = 0; mate < std::min<int>(chosen->PlayerCount + 2, std::ssize(mates)); ++mate)
        order.add_values(static_cast<float>(mates[mate]->PlayerId));
}

// Without a pause the cut comes 0.55 s after goalScored and the card 0.3 s later, 0.85 s in all,
// within the 2 s that the level still lasts.
rt::Routine GoalCelebration::DelayCelebrationCamera() {
    constexpr float inTheNet = 0.55f, untilCard = 0.3f;          // s; the level ends 2 s after its goal
    const auto isRunning = [this] { return match.Running(); };   // nothing may open over the pause
    co_await rt::Until([this] { return driver.goalScored; });
    co_await rt::Seconds(inTheNet);
    // Asked after the fixed wait, since a pause may have begun during it.
    co_await rt::Until(isRunning);
    // Looked up only here, so that no pointer to him is carried across the waits above.
    const PlayerInfo* scorer = match.LastScorePlayerInfo();
    CarnivalManager::Instance().HideLeftOne();
    // After a game over only the cut to the scorer is left out; the card still follows.
    if (driver.GameOverReceived()) {
        rt::Log::Warning("<color=#ffff00>already game over</color>");
    } else if (scorer) {
        match.picture.SwitchToScorer(scorer->Owner());
    }
    co_await rt::Seconds(untilCard);
    co_await rt::Until(isRunning);
    ShowInHud();
}

/// The clock waits for the celebration's own scene: until then he runs.
void GoalCelebration::ShowInHud() {
    match.gameView->scoreNews->ShowCelebration();
    // With a celebration, OnCelebrateTimelineLoaded starts the clock instead. Both look at the
    // same field, so one goal does not start it twice.
    if (!celebration) match.gameView->scoreNews->RunToWhistle();
}

void GoalCelebration::CelebrateSave() {
    SoundEffect::Instance().Play(CrowdVoice::RoarForGoal());
    driver.CelebrateInStadium(false);
    match.picture.Promise(TurnToKeeper());
}

/// He has the picture until the level is over.
rt::Routine GoalCelebration::TurnToKeeper() {
    co_await rt::Seconds(1);   // until he is on his feet again
    co_await rt::Until([this] { return match.Running(); });
    match.gameView->words->EndCommentary();   // the praise would lie across him
    match.picture.SwitchToScorer(match.GetPlayer(0, 0)->Owner());
}

/// Under the newer rule the first goal of a match is a star by itself.
void GoalCelebration::GrantBonusStar() {
    HeroStarManager& stars = HeroStarManager::Instance();
    if (!ABTest::NewStarRule() || ABTest::SimpleStarRule() != ABTest::SimpleStar::Three ||
        !stars.Available() || stars.BonusStarGenerated ||
        MatchLevels::LevelIndex() != MatchLevels::FirstPlayableLevelIndex())
        return;
    const rt::Vec3 ball = match.GetBallPos();
    HeroStar* star =
        stars.GenerateBonusStar(match, HeroStarManager::GenerateMode::Pitch, {55, ball.y, ball.z});
    // Without a star nothing is counted, and BonusStarGenerated is not touched here.
    if (!star) return;
    // Collected as soon as it is made, without a man reaching it; its object stays for another 1.5
    // s.
    star->DoCollect();
    stars.CountStar();
    match.gameView->OnHeroStarCollectionChanged(0);
    star->Owner().DestroyAfter(1.5f);
}

// Asked when the celebration is chosen and again at the end of the level, so it relies on the
// stored ids of the last goal. Under CelebrationOnlyHero the hero must have scored, or have given
// the assist while there are celebrations for assists.
bool GoalCelebration::NeedCeleTimeline() const {
    if (!MatchOpening::NeedTimeline() || CurrentMode().RealPvP) return false;
    if (!ABTest::CelebrationOnlyHero() || match.LastScorePlayerId == match.HeroDatabaseId) return true;
    return match.LastAssistPlayerId == match.HeroDatabaseId &&
           !GameData::GetCelebrationsByNewType(GameData::CelebrationNewType::assist).empty();
}

// Plays the chosen celebration, else the closing scene of a trial that ends, else nothing. With an
// empty path, Play calls the ending at once, so the match goes on in all three cases.
void GoalCelebration::StartCelebrateTimeline(bool endMatch) {
    match.HideHeroName();
    MatchCutscene cutscene{
        .options = {.AutoUnLoad = false},   // on show until the wipe or the ending covers it
        .takesCamera = true,
        .loaded = {this, &GoalCelebration::OnCelebrateTimelineLoaded},
        .over = {match.gameView->ending.get(), &MatchEnding::OnCelebrateTimelineOver}};
    if (NeedCeleTimeline() && celebration) {
        // The timeline's name stands twice, as folder and as file: "run" gives ".../run/run".
        cutscene.path = rt::Format("TimeLineResources/Timeline/celebration/{0}/{1}/{1}", celebration->Type,
                                   celebration->Timeline);
        cutscene.options.zFlip = celebrationZFlip;
        // The place goes in as staged, with the flip beside it; in the order to the engine z is
        // already turned.
        cutscene.options.anchorS = celebration->CelebratePos;
        cutscene.options.anchorE = celebration->ahchorE;
    } else if (endMatch && MatchOpening::TimelineMemorySupprot() &&
               GameData::IsTrial(CurrentMode().MatchSceneId)) {
        cutscene.path = LevelTimeLineConfig::GetTrainingEndTimeline();
    }
    // Both flags are set before Play, which may call the ending before it returns. Set afterwards,
    // they would undo what OnCelebrateTimelineOver has just cleared.
    celebrating = !cutscene.path.empty();
    if (celebrating) driver.pauseUpdate = true;
    cutscene.Play();
}

void GoalCelebration::OnCelebrateTimelineLoaded() {
    if (celebration) match.gameView->scoreNews->RunToWhistle();
    namespace Id = Common::WindowID;   // he has the picture to himself
    for (const std::string_view card : {Id::Win_GoalBoard, Id::Win_GoalBoard1})
        Common::ViewManager::Instance().CloseWindow(card);
    const PlayerInfo* scorer = match.LastScorePlayerInfo();
    if (!scorer) return;
    if (const auto* look = scorer->Get<AppearanceData>())
        LevelTimelineLoader::Instance().ApplyAppearanceToShooter(look->KitInfo, look->AppearanceInfo);
    driver.CheckForceLOD3();
    // Only timelines with "withball" in their name take the ball. Without an anchor HandBallTo
    // leaves it where it is; ClearStage brings it back.
    if (celebration && celebration->Timeline.find("withball") != std::string::npos)
        CutsceneProps::HandBallTo(scorer->Owner().FindBelow("ball_anchor"));
}

}   // namespace PZ
