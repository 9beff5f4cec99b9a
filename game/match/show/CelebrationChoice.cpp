#include "game/match/show/CelebrationChoice.h"

#include <algorithm>
#include <deque>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/controller/MatchLevels.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

using GameData::Celebration;
using Occasion = GameData::CelebrationNewType;

/// Timelines, also of earlier matches: none of them comes again so soon.
rt::Static<std::deque<std::string>> lastOnes;

bool IsLastLevel() {
    return MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex();
}

/// A side that is still not ahead may hurry back; one that loses in the end has little to cheer.
EngineMessages::CelebrationType MoodOfGoal() {
    const GameData::Scene& scene = *GameDataEffective::Now().Scene;
    if (IsLastLevel())
        return scene.MyScore < scene.OppoScore ? EngineMessages::Unexcited : EngineMessages::Excited;
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    const bool hurries = level.MyScore + 1 <= level.OppoScore && rt::Random::Shared().Int(0, 2) == 1;
    return hurries ? EngineMessages::Hasty : EngineMessages::Excited;
}

/// An equaliser, or the lead after having been behind.
bool TurnsMatch(const GameData::Level& level) {
    if (level.OppoScore == level.MyScore + 1) return true;
    const auto wasBehind = [](const MatchLevels::Entry& entry) {
        const GameData::Level* earlier =
            entry.LevelId() > 0 ? GameData::GetLevelById(entry.LevelId()) : nullptr;
        return earlier && earlier->MyScore < earlier->OppoScore;
    };
    const auto& entries = MatchLevels::Entries();
    return level.MyScore == level.OppoScore &&
           std::any_of(entries.begin(), entries.begin() + MatchLevels::LevelIndex(), wasBehind);
}

bool VisitsFormerClub() {
    const auto& context = GameDataEffective::Now();
    return !context.Scene->IsHome && context.OppoClub &&
           std::ranges::any_of(GameData::HistoryClubs(), [&](const GameData::HistoryClub& former) {
               return former.club && former.club->EnumIndex == context.OppoClub->EnumIndex;
           });
}

}   // namespace

std::vector<Occasion> CelebrationChoice::GetSuitableTypes(const Match& match) {
    const GameData::Scene& scene = *GameDataEffective::Now().Scene;
    const GameData::Level& level = *MatchLevels::CurrentLevel();
    const MatchLevels::Entry& entry = MatchLevels::CurrentEntry();
    const bool byHero = match.LastScorePlayerId == match.HeroDatabaseId;
    const bool isFromFar = rt::Length(entry.LastInputPos - rt::Vec3{55, 0, 0}) > 23;

    const std::pair<Occasion, bool> rules[] = {
        {Occasion::sorry, byHero && VisitsFormerClub()},
        {Occasion::lastwinning, level.Time > 85 && TurnsMatch(level)},
        {Occasion::super, byHero && (entry.ReplayGoalType == 1 || isFromFar || TurnsMatch(level))},
        {Occasion::lastgoal, MatchLevels::Entries().size() >= 3 && IsLastLevel() &&
                                 scene.MyScore >= scene.OppoScore && scene.MyScore != 0},
        {Occasion::behind, byHero && level.MyScore + 1 < level.OppoScore},
        {byHero                                             ? Occasion::goal
         : match.LastAssistPlayerId == match.HeroDatabaseId ? Occasion::assist
                                                            : Occasion::normal,
         true}};
    std::vector<Occasion> suitable;
    for (const auto& [occasion, holds] : rules)
        if (holds) suitable.push_back(occasion);
    return suitable;
}

std::vector<const Celebration*> CelebrationChoice::Unplayed(EngineMessages::CelebrationType type) const {
    auto all = GameData::GetCelebrationsByType(rt::ToLower(EngineMessages::CelebrationType_Name(type)));
    std::erase_if(all, [this](const Celebration* one) { return playedCelebrations.contains(one->Timeline); });
    return all;
}

CelebrationChoice::Choice CelebrationChoice::Choose(const Match& match, bool isFemale, bool isLegend) {
    EngineMessages::CelebrationType type = MoodOfGoal();
    std::vector<const Celebration*> candidates = Unplayed(type);
    if (candidates.empty()) candidates = Unplayed(type = EngineMessages::Excited);
    if (isLegend || rt::Random::Shared().Int(0, 2) == 0)
        std::erase_if(candidates, [](const Celebration* one) { return one->Timeline == "coachkneeling"; });

    // A table in which every celebration names its occasion is asked by that instead
    if (GameData::GetCelebrationsByNewType(Occasion::none).empty()) {
        candidates.clear();
        for (const Occasion occasion : GetSuitableTypes(match))
            if (candidates.empty()) candidates = GameData::GetCelebrationsByNewType(occasion);
    }
    constexpr int onlyMen = 1, onlyWomen = 2;
    std::erase_if(candidates,
                  [&](const Celebration* one) { return one->Gender == (isFemale ? onlyMen : onlyWomen); });

    std::vector<const Celebration*> fresh = candidates;
    std::erase_if(fresh,
                  [](const Celebration* one) { return std::ranges::count(*lastOnes, one->Timeline) > 0; });
    const Celebration* chosen = rt::Random::Shared().Pick(fresh.empty() ? candidates : fresh);
    if (!chosen) return {type, nullptr};
    playedCelebrations.insert(chosen->Timeline);
    lastOnes->push_back(chosen->Timeline);
    if (lastOnes->size() > 3) lastOnes->pop_front();
    return {type, chosen};
}

}   // namespace PZ
