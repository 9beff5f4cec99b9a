/*
 * Picks the men who play a special part in a level from plain lists of one side. Order carries the
 * meaning: once a side is sorted by distance to the goal, the draw of a legendary hero and the
 * filling of the legends simply read its front. The captain among the mates depends on the
 * legends, so they have to be chosen before him. A drawn hero is kept in the settings, and later
 * calls read him from there.
 */
#include "game/match/scene/MatchRoles.h"

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/Court.h"
#include "game/level/activities/Activities.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/SaveKeys.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"

namespace PZ::MatchRoles {

namespace {

auto DistanceTo(rt::Vec3 point) {
    return [point](const PlayerInfo* man) { return rt::Length(man->Place().Position() - point); };
}

/// One of the four front men, but not he who is on the ball.
int DrawLegendaryHero(Men own, rt::Vec3 ball) {
    const int count = std::min(static_cast<int>(own.size()), 4);
    int drawn = rt::Random::Shared().Int(0, count);
    // The nearest to the ball counts as the one on it. If he was drawn, the choice steps back one
    // place and wraps round: with four men, 0 becomes 3 and 2 becomes 1. A side of one keeps its
    // only man.
    if (own[drawn] == std::ranges::min(own, {}, DistanceTo(ball))) drawn = (drawn + count - 1) % count;
    return own[drawn]->PlayerId;
}

int LegendaryHero(Men own, rt::Vec3 ball) {
    const Activity& activity = LegendaryMatchManager::Instance();
    // The key changes with the activity, its total score and the level, so each combination has a
    // draw of its own. A stored 0 counts as not drawn yet.
    const std::string key = rt::Format("legendary_match_{0}_{1}_{2}_hero_id", activity.Config.id,
                                       activity.GetTotalScore(), MatchLevels::CurrentLevelId());
    if (rt::Settings::GetInt(key) == 0) rt::Settings::SetInt(key, DrawLegendaryHero(own, ball));
    return rt::Settings::GetInt(key);
}

}   // namespace

void SortByWayToGoal(std::vector<PlayerInfo*>& men) {
    std::ranges::stable_sort(men, {}, DistanceTo(Court::GoalCenter));
}

int ChooseHero(int named, Men own, rt::Vec3 ball) {
    if (own.empty()) throw rt::Error("the level has nobody on the player's side");
    const int hero = CurrentMode().IsLegendaryMatch ? LegendaryHero(own, ball) : named;
    // An id is accepted when it lies below the size of the side: with 11 men, 10 passes, while 11
    // and -1 go on to the replacement below.
    if (hero >= 0 && hero < std::ssize(own)) return hero;

    const auto keeperLast = [&](const PlayerInfo* man) {
        // False sorts before true, so the man with id 0 is taken only when nobody else is there,
        // however near the ball he is.
        return std::pair(man->PlayerId == 0, DistanceTo(ball)(man));
    };
    const int nearest = std::ranges::min(own, {}, keeperLast)->PlayerId;
    rt::Log::Warning("level {0} has no player {1} to be the hero: it is {2}", MatchLevels::CurrentLevelId(),
                     hero, nearest);
    return nearest;
}

void AddLegends(std::vector<int>& legendIds, Men men, const std::set<int>& taken) {
    constexpr size_t wanted = 3;
    for (size_t place = 1; place < men.size(); ++place) {
        // Both limits are checked again as the list grows. Two men cannot fill an empty list,
        // since 2 < 3, and nobody is added; with one legend already named, 2 < 2 fails and the man
        // at place 1 may join.
        if (legendIds.size() >= wanted || men.size() < wanted - legendIds.size()) return;
        const int id = men[place]->PlayerId;
        if (!taken.contains(id) && std::ranges::count(legendIds, id) == 0) legendIds.push_back(id);
    }
}

/// He is when the story says so, when he wears the number of the club's legend, or when he was made it.
bool IsHeroCaptain() {
    const GameDataEffective& context = GameDataEffective::Now();
    if (context.IsLegendaryMatch || (context.Scene && context.Scene->Captain)) return true;
    const GameData::Season* season = GameData::GetSeasonByProgress(GameProgress::Progress(), {});
    if (context.DailyLevels() || !context.Scene || !season) return false;

    if (GameData::IsNationalMatch(*context.Scene))
        return PlayerSeasonDataSave::GetNationNumberInSeason(season->Id) == season->LegendaryNationNumber ||
               EasySave::GetInt(saveKey::isNationalCaptainS + std::to_string(season->Id), 0) == 1;
    return PlayerSeasonDataSave::GetClubNumberInSeason(season->Id) == season->LegendaryNumber ||
           EasySave::GetInt(saveKey::isClubCaptainS + std::to_string(season->Id), 0) == 1;
}

// The first legend leads. Without legends it is the highest id that is not taken: of 0, 4, 9 and
// 10 with 10 taken, 9. If all are taken the answer is 0.
int OtherCaptain(const std::vector<int>& legendIds, Men mates, const std::set<int>& taken) {
    if (!legendIds.empty()) return legendIds.front();
    int captain = 0;
    for (const PlayerInfo* mate : mates)
        if (!taken.contains(mate->PlayerId)) captain = std::max(captain, mate->PlayerId);
    return captain;
}

}   // namespace PZ::MatchRoles
