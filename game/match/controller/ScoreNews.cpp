/*
 * Keeps the score that the player has been told apart from the score of the current level, and
 * announces the difference when he can see it. `told` is the shared state: StartAttempt sets it,
 * OnWon adds his own goal, and TellNewGoals moves it up to the level's score. After the last goal
 * the clock is started by RunToWhistle or, when others still score, by TellLaterGoals, which
 * depends on the flag that ShowCelebration sets. TellGoalAgain shows a played goal from its record
 * and leaves `told` alone.
 */
#include "game/match/controller/ScoreNews.h"

#include <algorithm>
#include <any>
#include <utility>

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/WindowID.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/windows/GoalFlashcardView.h"
#include "game/match/windows/Win_GoalBoard.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Format.h"

namespace PZ {
namespace {

bool HasGoalBoard() {
    const auto& mode = CurrentMode();
    const bool hasName =
        PlayerSetting::HeroNameInputted() || GameData::InstanceHeroName() != GameData::DefaultName;
    return hasName && !GameData::IsTrainingStar(mode.MatchSceneId) && !mode.DailyChallenge && !mode.InPvP &&
           !mode.Minigame;
}

/// His mates have numbers, no names. Below a score a bare number would read as one.
std::string NameOnShirt(const PlayerInfo& man) {
    const auto* look = man.Get<AppearanceData>();
    const GameData::Club* club = GameDataEffective::Now().MyClub;
    return rt::Format("#{0} {1}",
                      look ? TeamAvatarHelper::GetNumberByCoatPath(look->KitInfo.CoatNumberPath) : 0,
                      club ? GameData::GetString(club->NameStr) : "");
}

std::string WithScore(const std::string& words, const GameData::Level& level) {
    // The text gets home and guest, not own and theirs, in the order that HomeAndGuest finds for
    // this level.
    const auto [home, guest] = StadiumBoard::HomeAndGuest(level);
    const int score[] = {home, guest};
    return GameDataEffective::Now().FormatStringById(words, score);
}

bool IsLastLevel() {
    return MatchLevels::CurrentLevel() && MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex();
}

GameData::Level AtTheWhistle(GameData::Level level) {
    const auto& scene = GameDataEffective::Now().Scene;
    level.Time = 90;
    level.MyScore = scene->MyScore;
    level.OppoScore = scene->OppoScore;
    return level;
}

}   // namespace

ScoreNews::ScoreNews(Match& match, rt::Component& hud, MatchScoreBoard& scoreBoard, MatchWords& words)
    : match(match), hud(hud), scoreBoard(scoreBoard), words(words) {}

void ScoreNews::StartAttempt(bool isEntered) {
    const GameData::Level* level = MatchLevels::CurrentLevel();
    // On entering, `told` is 0:0, so goals in the level's opening score count as news: at 1:1
    // TellNewGoals finds goals of both teams. Starting over takes the level's score, and nothing
    // is new.
    told = isEntered || !level ? Score{} : Score{level->MyScore, level->OppoScore};
}

GameData::Level ScoreNews::LevelAsTold() const {
    GameData::Level level = *MatchLevels::CurrentLevel();
    // Each side is capped by itself: told 1:0 and a level at 2:1 give 1:0.
    level.MyScore = std::min(level.MyScore, told.own);
    level.OppoScore = std::min(level.OppoScore, told.theirs);
    return level;
}

void ScoreNews::RefreshScore() {
    ShowOnBoard(LevelAsTold());
}

void ScoreNews::ShowOnBoard(const GameData::Level& level) {
    scoreBoard->Show(level, {match.MyTeamColor, match.MyTeam2ndColor},
                     {match.OppoTeamColor, match.OppoTeam2ndColor});
}

bool ScoreNews::TellNewGoals() {
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    // `told` moves on even where the board is not allowed, so goals passed over here are not
    // announced later. The routine gets the old score because `told` no longer has it.
    const Score before = std::exchange(told, {level.MyScore, level.OppoScore});
    const bool hasNews =
        (before.own < told.own || before.theirs < told.theirs) && MatchScoreBoard::IsAllowed();
    if (hasNews) hud.StartCoroutine(TellGoals(before));
    return hasNews;
}

/// The digits flip as soon as the level is seen, and the commentator says what it means.
rt::Routine ScoreNews::TellGoals(Score before) {
    co_await rt::Seconds(0.5f);
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    scoreBoard->ShowNewScore(level);
    CrowdVoice::OnUnseenGoal(before.theirs == level.OppoScore);
    words.ShowLine(WithScore(WordsForGoals(level, before), level));
}

/// Text id for those that have fallen while nobody watched.
std::string ScoreNews::WordsForGoals(const GameData::Level& level, Score before) {
    constexpr int lateMinute = 80;
    const bool isOurs = before.own < level.MyScore;
    if (isOurs && before.theirs < level.OppoScore) return "Goals_Both";
    const int scored = isOurs ? level.MyScore : level.OppoScore, had = isOurs ? before.own : before.theirs;
    const int other = isOurs ? level.OppoScore : level.MyScore;
    // The scoring side was not ahead and now is at least level: 1:1 to 2:1 turns the match, 2:1 to
    // 3:1 does not.
    const bool turnsMatch = scored >= other && had <= other;
    // The first condition that holds decides, so the order matters: two goals at once are "Twice"
    // even in minute 85, and a late equaliser is "Late", not "Level". Our goal from 1:1 to 2:1
    // gives "Own_Late" in minute 85 and "Own_Lead" in minute 30.
    const char* meaning = scored == had + 2                        ? "Twice"
                          : turnsMatch && level.Time >= lateMinute ? "Late"
                          : scored < other                         ? "Reply"
                          : scored == other                        ? "Level"
                          : turnsMatch                             ? "Lead"
                                                                   : "Again";
    return rt::Format("{0}_{1}", isOurs ? "Own" : "Oppo", meaning);
}

// ---- His own goal ----

void ScoreNews::OnWon() {
    const GameData::Level* level = MatchLevels::CurrentLevel();
    // He needs no news of his own goal. Won at 1:0, `told` becomes 2:0; if the next level stands
    // at 2:1, only the opponents' goal is announced.
    if (level && !MatchLevels::SavePenaltyLevel()) told.own = level->MyScore + 1;
}

void ScoreNews::ShowCelebration() {
    const int id = MatchLevels::CurrentLevelId();
    const GameData::Level* level = MatchLevels::CurrentLevel();
    if (level) scoreBoard->ShowGoal(*level, id > 0 || id < -99'999);
    // IsLastLevel is false without a level, which keeps a null pointer from being dereferenced
    // here.
    othersScoreLater = IsLastLevel() && MatchScoreBoard::OthersScoreAfter(*level);
    const bool isHeros = match.LastScorePlayerId == match.HeroDatabaseId && !match.LastOwnGoal;
    if (!isHeros || !HasGoalBoard()) return;
    words.EndCommentary();   // his card lies there
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_GoalBoard1);
}

void ScoreNews::RunToWhistle() {
    // When others still score, TellLaterGoals starts the clock instead.
    if (!IsLastLevel() || MatchScoreBoard::OthersScoreAfter(*MatchLevels::CurrentLevel())) return;
    scoreBoard->RunToWhistle(*MatchLevels::CurrentLevel(), {});
    if (IsClockRunning()) scoreBoard->Owner().SetActive(true);   // in a scene nothing else of the HUD is seen
}

bool ScoreNews::TellLaterGoals() {
    // Taking the flag down here makes the news come once; a second call returns false.
    if (!std::exchange(othersScoreLater, false)) return false;
    scoreBoard->Owner().SetActive(true);
    scoreBoard->RunToWhistle(
        *MatchLevels::CurrentLevel(),
        {this, [this] {
             // He knows the score up to his own goal, so the line covers only what came after. If
             // his goal makes it 2:1 and the scene ends 2:2, the text is "Oppo_Late", since the
             // minute is set to 90.
             const GameData::Level seen = MatchLevels::CurrentLevel()->AfterGoal(true);
             const GameData::Level end = AtTheWhistle(seen);
             words.ShowLine(WithScore(WordsForGoals(end, {seen.MyScore, seen.OppoScore}), end));
         }});
    return true;
}

bool ScoreNews::IsClockRunning() const {
    return scoreBoard->IsRunning();
}

void ScoreNews::PrepareGoalBoard() {
    if (HasGoalBoard() && ABTest::GoalFlashcardMode() == 1) GoalFlashcardView::Prepare();
}

void ScoreNews::TellGoalAgain(const MatchLevels::Entry& played) {
    const GameData::Level* level = GameData::GetLevelById(played.LevelId());
    const PlayerInfo* scorer = match.GetPlayerInfoByDatabaseId(played.ScoredPlayerId, played.ScoredTeamId);
    if (level && level->Time >= 0 && MatchScoreBoard::IsAllowed()) {
        scoreBoard->Owner().SetActive(true);
        ShowOnBoard(*level);
        if (scorer) scoreBoard->ShowGoal(*level, true);
    }
    // An own goal has been shown on the board above, but gets no card.
    if (!scorer || played.IsOwnGoal) return;
    // Without a level the minute is -1. The scorer's name is filled in for mates only.
    Win_GoalBoard::Goal goal{.minute = level ? level->GoalMinute() : -1};
    if (!scorer->IsHero) goal.scorer = NameOnShirt(*scorer);
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_GoalBoard1, std::any(goal));
}

}   // namespace PZ
