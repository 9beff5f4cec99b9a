/*
 * Tells whether a condition of a story line holds at a moment of a match, and with what number.
 * Test is the way in: MeasureFor looks for a number to compare, first in score and level, then in
 * the career, then on the pitch, and a condition without one goes to Holds for a yes or no. Two
 * kinds of none must be kept apart: no Measure means that the condition compares nothing here,
 * while a Measure without a value means that its number cannot be had, which fails the test at
 * once.
 */
#include "game/match/windows/PlotMoment.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/LoadLevelData.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/ClimateController.h"

namespace PZ {
namespace {

/// Of the newest matches, how many in a row have at least one.
int StreakOf(const std::vector<int>& records) {
    // Counts from the back to the first match with none: 1, 0, 2, 1 gives 2. An empty list gives
    // 0, and one without a zero its whole length.
    return static_cast<int>(
        std::find_if(records.rbegin(), records.rend(), [](int count) { return count <= 0; }) -
        records.rbegin());
}

/// The tables tell no results there; the save counts them.
bool IsBeyondCareer() {
    return GameProgress::RawProgress() > ABTest::MaxSceneId() || CurrentMode().IsLegendaryMatch;
}

// Test turns these down while the score is hidden. A new condition that reads the score has to be
// added here too, or a line could give the score away.
bool AsksForScore(GameData::PlotConditionId condition) {
    using enum GameData::PlotConditionId;
    constexpr std::array all{tie,
                             lead,
                             lag_behind,
                             winning_ball,
                             equalizer,
                             self_goals_n,
                             self_goals_more_than_n,
                             self_goals_less_than_n,
                             oppo_goals_n,
                             oppo_goals_more_than_n,
                             oppo_goals_less_than_n,
                             self_lag_behind_gap_n,
                             self_lag_behind_gap_more_than_n,
                             self_lead_gap_n,
                             self_lead_gap_more_than_n,
                             total_goals_n,
                             total_goals_more_than_n};
    return std::ranges::find(all, condition) != all.end();
}

}   // namespace

// The level holds the score before the goal. With `isWon` the player's side gets one more, and
// every comparison of scores below uses that sum.
PlotMoment::PlotMoment(const GameData::Scene& scene, const GameData::Level& level, bool isWon)
    : scene(scene),
      level(level),
      own(level.MyScore + (isWon ? 1 : 0)),
      theirs(level.OppoScore),
      isScoreShown(MatchScoreBoard::IsAllowed()),
      match(Match::GetMatch()) {}

// The result is the number for the text, not only a yes: 0 for a condition that has none, else the
// measured value rounded. The comparison comes before the rounding, so 24.6 passes "more than 24"
// and is told as 25.
std::optional<int> PlotMoment::Test(Id condition, float n) const {
    if (!isScoreShown && AsksForScore(condition)) return std::nullopt;
    const auto measure = MeasureFor(condition);
    // Nothing to compare, so `n` plays no part.
    if (!measure) return Holds(condition) ? std::optional(0) : std::nullopt;
    if (!measure->value) return std::nullopt;
    const float value = *measure->value;
    const bool passes = measure->wanted == Is::Equal  ? value == n
                        : measure->wanted == Is::More ? value > n
                                                      : value < n;
    return passes ? std::optional(static_cast<int>(std::lround(value))) : std::nullopt;
}

std::optional<PlotMoment::Measure> PlotMoment::MeasureFor(Id condition) const {
    using enum GameData::PlotConditionId;
    using namespace GameData;
    const auto equal = [](std::optional<float> value) { return Measure{value, Is::Equal}; };
    const auto more = [](std::optional<float> value) { return Measure{value, Is::More}; };
    const auto less = [](std::optional<float> value) { return Measure{value, Is::Less}; };

    // clang-format off
    switch (condition) {
    // Both limits are strict: in minute 30 neither "before 30" nor "after 30" holds.
    case before_n_minutes:                 return less(level.Time);
    case after_n_minutes:                  return more(level.Time);
    case self_goals_n:                     return equal(own);
    case self_goals_more_than_n:           return more(own);
    case self_goals_less_than_n:           return less(own);
    case oppo_goals_n:                     return equal(theirs);
    case oppo_goals_more_than_n:           return more(theirs);
    case oppo_goals_less_than_n:           return less(theirs);
    case hero_goals_n:                     return equal(MatchLevels::HeroScores());
    case hero_goals_more_than_n:           return more(MatchLevels::HeroScores());
    case hero_goals_less_than_n:           return less(MatchLevels::HeroScores());
    case hero_assists_n:                   return equal(MatchLevels::HeroAssists());
    case hero_assists_more_than_n:         return more(MatchLevels::HeroAssists());
    case hero_assists_less_than_n:         return less(MatchLevels::HeroAssists());
    // Gaps have a sign. At 1 to 3 the player's side lags by 2 and leads by -2, so "lead by more
    // than n" fails for any n from 0 up.
    case self_lag_behind_gap_n:            return equal(theirs - own);
    case self_lag_behind_gap_more_than_n:  return more(theirs - own);
    case self_lead_gap_n:                  return equal(own - theirs);
    case self_lead_gap_more_than_n:        return more(own - theirs);
    case total_goals_n:                    return equal(own + theirs);
    case total_goals_more_than_n:          return more(own + theirs);
    default:                               break;
    }
    // clang-format on
    if (const auto measure = MeasureOfCareer(condition)) {
        // Outside the career the value is dropped but the Measure is kept, so that Test fails
        // there and does not go on to Holds.
        const bool isOfCareer = !CurrentMode().DailyLevels();   // nothing came before any other match
        return isOfCareer ? measure : Measure{std::nullopt, measure->wanted};
    }
    // Without a match there is no pitch to measure. Such a condition falls through to Holds, which
    // turns it down.
    return match ? MeasureOnPitch(condition) : std::nullopt;
}

std::optional<PlotMoment::Measure> PlotMoment::MeasureOfCareer(Id condition) const {
    using enum GameData::PlotConditionId;
    using namespace GameData;
    const auto equal = [](std::optional<float> value) { return Measure{value, Is::Equal}; };
    const auto more = [](std::optional<float> value) { return Measure{value, Is::More}; };
    // Within the career the streaks are worked out from the scenes, beyond it they come from the
    // counters in the save. The lambdas put off that work until a condition asks for it.
    const auto wins = [&] {
        return IsBeyondCareer() ? LocalDataBase::Data().win_combo() : GetSceneWinCombo(scene, std::nullopt);
    };
    const auto losses = [&] {
        return IsBeyondCareer() ? LocalDataBase::Data().lose_combo() : GetSceneLoseCombo(scene);
    };
    // The save's counter does not tell home from away, so beyond the career there is no value.
    const auto winsAt = [&](bool isHome) {
        return IsBeyondCareer() ? std::nullopt : std::optional<float>(GetSceneWinCombo(scene, isHome));
    };
    // With no match on record there is no value, which differs from 0 goals: "0 goals in the last
    // match" must not hold before the first one.
    const auto lastGoals = [] {
        const std::vector<int> goals = LocalDataBase::HeroGoalRecords();
        return goals.empty() ? std::nullopt : std::optional<float>(goals.back());
    };

    // clang-format off
    switch (condition) {
    case winning_streak_n:                 return equal(wins());
    case winning_streak_more_than_n:       return more(wins());
    case losing_streak_n:                  return equal(losses());
    case losing_streak_more_than_n:        return more(losses());
    // Beyond the career the count of wins serves here as well.
    case unbeaten_streak_n:                return equal(IsBeyondCareer() ? wins() : GetSceneUnbeatenCombo(scene));
    case last_match_self_lead_gap_n:       return equal(LastMatchGap());
    case hero_goal_streak_n:               return equal(StreakOf(LocalDataBase::HeroGoalRecords()));
    case hero_goal_streak_more_than_n:     return more(StreakOf(LocalDataBase::HeroGoalRecords()));
    case last_match_hero_goal_n:           return equal(lastGoals());
    case last_match_hero_goal_more_than_n: return more(lastGoals());
    case hero_assist_streak_n:             return equal(StreakOf(LocalDataBase::HeroAssistRecords()));
    case hero_assist_streak_more_than_n:   return more(StreakOf(LocalDataBase::HeroAssistRecords()));
    case home_win_streak_n:                return equal(winsAt(true));
    case away_win_streak_n:                return equal(winsAt(false));
    case recent_5_win_n:                   return equal(GetRecentWinLose(scene, 5, true));
    case recent_5_lose_n:                  return equal(GetRecentWinLose(scene, 5, false));
    // After 47 goals this is 3. From 50 goals on it is 0 or less, so a line that asks for a
    // positive number no longer fits.
    case n_to_reach_carrier_50_goals:      return equal(50 - SyncIntData::GetInt(Srv::goal_count));
    case carrier_match_n:                  return equal(scene.Id);
    case season_remain_round_n:            return equal(GetSeasonRemainRound(scene));
    default:                               return std::nullopt;
    }
    // clang-format on
}

std::optional<PlotMoment::Measure> PlotMoment::MeasureOnPitch(Id condition) const {
    const rt::Vec3 ball = match->GetBallPos();
    // No value unless the input is waiting for a kick and the angle test lets the goal through.
    // Both distance conditions then fail, the one for "less" too.
    const auto toGoal = [&]() -> std::optional<float> {   // for a kick that can be aimed there
        constexpr rt::Vec3 goal{55, 0, 0};
        const BallDestInput& aim = *match->ballDestInput;
        return aim.Waitinput && !aim.AngleTest(goal) ? std::optional(Length(ball - goal)) : std::nullopt;
    };
    switch (condition) {
        case Id::kick_distance_more_than_n:
            return Measure{toGoal(), Is::More};
        case Id::kick_distance_less_than_n:
            return Measure{toGoal(), Is::Less};
        case Id::kick_distance_to_sideline_less_than_n:
            // The field reaches 36 to either side of z = 0. A ball at z = -30.5 is 5.5 away and
            // counts as 6, so "less than 6" fails and "less than 7" holds.
            return Measure{std::ceil(36 - std::abs(ball.z)), Is::Less};
        case Id::kick_distance_to_defenser_less_than_n: {
            const rt::Object* nearest = match->GetNearestPlayerToBall(1);
            if (!nearest) return Measure{std::nullopt, Is::Less};
            // Rounded up like the distance to the sideline, so 2.1 is not "less than 3".
            return Measure{std::ceil(Length(nearest->Place().Position() - ball)), Is::Less};
        }
        // Counts the opponents in the half of the goal that is attacked, where x is above 0. Empty
        // slots and inactive men do not count. With none there the value is 0, which still passes
        // "less than 1".
        case Id::kick_backcourt_defenser_less_than_n: {
            float defenders = 0;
            for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
                const auto* man = match->GetPlayer(1, slot);
                if (man && man->Owner().IsActive() && man->Place().Position().x > 0) ++defenders;
            }
            return Measure{defenders, Is::Less};
        }
        default:
            return std::nullopt;
    }
}

// Scene ids run on without a gap, so the match before has the id below. The first scene and the
// first of a season have none. The sign is the player's: a 1 to 3 gives -2.
std::optional<float> PlotMoment::LastMatchGap() const {
    const GameData::Scene* last = scene.Id > 1 ? GameData::GetSceneById(scene.Id - 1) : nullptr;
    if (!last || last->SeasonId != scene.SeasonId) return std::nullopt;
    return last->MyScore - last->OppoScore;
}

bool PlotMoment::Holds(Id condition) const {
    // The minute from which a goal counts as late; minute 80 itself does.
    constexpr int lateMinute = 80;
    switch (condition) {
        case Id::tie:
            return own == theirs;
        case Id::lead:
            return own > theirs;
        case Id::lag_behind:
            return own < theirs;
        case Id::winning_ball:
            // Ahead by exactly one goal, late in the match. For news the goal just scored is
            // already counted in.
            return own - theirs == 1 && level.Time >= lateMinute;
        case Id::equalizer:
            return own == theirs && level.Time >= lateMinute;
        case Id::home:
            // On neutral ground neither this nor `away` holds.
            return scene.IsHome && !scene.IsNeutral;
        case Id::away:
            return !scene.IsHome && !scene.IsNeutral;
        case Id::rain:
            return ClimateController::TargetClimate() == ClimateController::Climate::Rain;
        default:
            // The competition can be told without a match. HoldsOnPitch uses the pointer
            // unchecked, so the test for it has to come first. A condition known to none of these
            // functions ends here as false.
            return IsCompetition(condition) || (match && HoldsOnPitch(condition));
    }
}

// Answers from the state with which the match was set up, from the place of the ball and, for a
// cine, from what follows it. A cine has no kick of its own to judge, so fouls, a lost ball and
// open play are read from the next level.
bool PlotMoment::HoldsOnPitch(Id condition) const {
    using State = PZLevel::MatchStateEnum;
    const auto state = static_cast<State>(match->GetMatchConfig().matchstate());
    const bool isCine = match->GetMatchConfig().mode() == EngineMessages::PlayCine;
    const float x = match->GetBallPos().x;
    // The man of the player's side who is nearest to the ball is taken for the kicker. May be
    // null, so both uses test it first.
    const auto kicker = [&]() -> const PlayerInfo* {
        const rt::Object* nearest = match->GetNearestPlayerToBall(0);
        return nearest ? nearest->GetBelow<PlayerInfo>(true) : nullptr;
    };
    const auto next = NextPlace();
    // The place in the scene's list also serves as an index into the loaded entries. False when
    // there is no next level, when it lies beyond those entries or when its data is missing.
    const auto nextBeginsWith = [&](State wanted) {
        const auto& levels = MatchLevels::Entries();
        const PZLevel::LevelData* data = next && *next < levels.size() ? levels[*next].Data.Level() : nullptr;
        return data && data->MatchState() == wanted;
    };
    switch (condition) {
        case Id::corner:
            return state == State::PlacementCornor;
        case Id::freekick:
            return state == State::PlacementFreeKick || state == State::PlacementFreeKickNoWall;
        case Id::throwin:
            return state == State::PlacementThrowin;
        case Id::penalty:
            return state == State::PlacementPenalty;
        case Id::kick_gk:
            return kicker() && kicker()->PlayerId == 0;
        case Id::hero_kick_off:
            return kicker() && kicker()->IsHero;
        case Id::kick_backcourt:
            // The three zones leave no gap: -30 and 30 themselves belong to the midfield.
            return x < -30;
        case Id::kick_midfield:
            return std::abs(x) <= 30;
        case Id::kick_forecourt:
            return x > 30;
        case Id::lose_ball:
            return isCine && OpponentScoresNext();
        case Id::ball_in_play:
            if (!isCine) return state == State::Playing;
            // A negative id in the scene's list counts as open play without a look at its data.
            // The bound is tested first, because after the last level the place equals the size.
            return next && *next < scene.Levels.size() &&
                   (scene.Levels[*next] < 0 || nextBeginsWith(State::Playing));
        case Id::foul_penalty:
            return isCine && nextBeginsWith(State::PlacementPenalty);
        case Id::foul_freekick:
            return isCine && nextBeginsWith(State::PlacementFreeKick);
        default:
            return false;
    }
}

/// In the scene's list; beyond it for the last level, none for a level that is not in it.
std::optional<size_t> PlotMoment::NextPlace() const {
    const auto found = std::ranges::find(scene.Levels, level.Id);
    if (found == scene.Levels.end()) return std::nullopt;
    // In a list of 7, 8, 9 level 8 gives 2, the place of 9, and level 9 gives 3, which is the
    // size. Callers must compare with the size before they use it as an index.
    return static_cast<size_t>(found - scene.Levels.begin()) + 1;
}

// Each level holds the score at its start, so a higher one for the opponent in the next level
// means a goal in between. After the last level the scene's final score takes that part: 1 in the
// level and 2 in the scene is a goal still to come.
bool PlotMoment::OpponentScoresNext() const {
    const auto next = NextPlace();
    if (!next) return false;
    if (*next == scene.Levels.size()) return scene.OppoScore > level.OppoScore;
    const GameData::Level* following = GameData::GetLevelById(scene.Levels[*next]);
    // No such level in the tables counts as no goal.
    return following && following->OppoScore > level.OppoScore;
}

/// Conditions on the competition are named like the kinds of match. Those on olympic and youth matches never
/// hold.
bool PlotMoment::IsCompetition(Id condition) const {
    using Type = GameData::MatchType;
    // One condition covers both stages of the cup, so it cannot be matched by name as below.
    if (condition == Id::world_cup)
        return scene.MatchType == Type::world_cup_group || scene.MatchType == Type::world_cup_knockout;
    // Keeps the index below within the types that have a condition of their own.
    if (!Between(scene.MatchType, Type::league, Type::world_cup_final)) return false;
    constexpr std::string_view typeNames[] = {MATCH_TYPES(ENUM_TEXT)};
    // The list of names starts at prize_goldenglobe, so its value is taken off to get an index.
    // This relies on the types being numbered without gaps, in the order of that list.
    const int place = static_cast<int>(scene.MatchType) - static_cast<int>(Type::prize_goldenglobe);
    // Compares the spelling, so a condition and its match type have to be renamed together.
    return NamesOf(condition)[static_cast<size_t>(condition)] == typeNames[place];
}

}   // namespace PZ
