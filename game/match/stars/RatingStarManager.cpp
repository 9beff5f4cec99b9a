/*
 * Adds up points for what happens in a match and turns them into stars when the match is saved. A
 * second source is a single star above the hero: TryCollect picks it up and ApplyCollection counts
 * it. Both end in CollectionCount, which SaveCollection adds to the career total and passes to the
 * tournaments. Init must run first, as it loads the points and the star's template.
 * ApplyCollection has to come before SaveCollection, which destroys the star, and ClearCollection
 * resets the counters between matches.
 */
#include "game/match/stars/RatingStarManager.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/data/TableRow.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/level/activities/Activities.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Template.h"

void RatingStarManager::Init() {
    // The order must follow the Term enum, because the position of a name is its index in Terms:
    // high_pass is found at 2 and fills Terms[2].
    constexpr std::array<std::string_view, TermCount> names{
        "goal",      "short_pass", "high_pass", "special_shoot_bonus", "hero_goal_bonus", "hero_pass_bonus",
        "step_score"};
    starTemplate =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/herostar_player");
    // Names match in any letter case. A term without a row keeps its 0 points, while an unknown
    // name is reported as a failure of that row.
    for (const Common::Util::TableRow row : Common::Util::TableFile("star_score_terms.csv")) {
        const auto name = std::ranges::find(names, rt::ToLower(row.Text(0)));
        if (name == names.end()) row.Fail(0, "no such term");
        Terms[name - names.begin()] = row.NeedInt(1);
    }
}

bool RatingStarManager::Available() const {
    return PZ::ABTest::RatingStarRule() && !PZ::CurrentMode().Minigame;
}

void RatingStarManager::GenerateForLevel(PZ::Match& match) {
    // Comes before the checks, so a level that gets no star also loses the one left from before.
    Clear();
    if (!Available() || !BuffManager::Instance().HasBuff(BuffID::ExtraHeroStar) ||
        PZ::MatchLevels::LevelIndex() != PZ::MatchLevels::FirstPlayableLevelIndex() || !starTemplate ||
        !match.heroBoneHolder)
        return;
    rt::Object& hero = match.heroBoneHolder->Owner();
    star = starTemplate->Copy(hero).Add<HeroStar>();
    star->BallTransform = match.GetBall();
    star->Init(StarPlace::Player, 0, {0, HeroStarManager::PLAYER_Y, 0}, hero.GetBelow<PZ::PlayerInfo>(true));
    star->Place().SetLocalScale(rt::Vec3{1, 1, 1} * HeroStarManager::PLAYER_STAR_SCALE);
}

void RatingStarManager::Clear() {
    // The member is emptied before the object is destroyed, which also makes a repeated call
    // harmless.
    if (const auto old = std::exchange(star, nullptr)) old->Owner().Destroy();
}

// True means that this call took the star. The id must be that of the player the star sticks to; a
// star already collected, or one without a player or player data, gives false.
bool RatingStarManager::TryCollect(int databaseId) {
    if (!Available() || !star || star->Collected || !star->StickToPlayer) return false;
    const auto& carrier = star->StickToPlayer->PlayerData;
    if (!carrier || static_cast<int>(carrier->playerid()) != databaseId) return false;
    star->Owner().SetActive(true);
    star->DoCollect();
    return true;
}

bool RatingStarManager::IsStarStickToPlayer(const PZ::PlayerInfo* player) const {
    return player && star && !star->Collected && star->StickToPlayer == player;
}

// Bonuses add up: with goal 10, special 5 and hero goal 3, a special goal by the hero gives 18.
// Passing a bonus term as the term itself adds nothing, yet listeners are still told the score.
void RatingStarManager::AddScore(Term term, bool special, bool hero) {
    if (term == goal || term == short_pass || term == high_pass) {
        Score += Terms[term];
        if (special) Score += Terms[special_shoot_bonus];
        if (hero) Score += Terms[term == goal ? hero_goal_bonus : hero_pass_bonus];
    } else if (term == step_score) {
        Score += Terms[step_score];
    }
    OnScoreChanged.RaiseGuarded(term, Score);
}

// Tested from the top, so thresholds must ascend. With {10, 20, 30}, 25 gives 2 and exactly 30
// gives 3.
int RatingStarManager::StarsFor(int score, const std::array<int, 3>& thresholds) {
    return score >= thresholds[2] ? 3 : score >= thresholds[1] ? 2 : score >= thresholds[0] ? 1 : 0;
}

void RatingStarManager::ApplyCollection() {
    // The exchange is reached only for a collected star, so IsCounted is set by the call that
    // counts it and later calls return here.
    if (!star || !star->Collected || std::exchange(star->IsCounted, true)) return;
    ++CollectionCount;
    ExtraStarEverCollected = true;
}

void RatingStarManager::SaveCollection(const std::array<int, 3>& thresholds) {
    if (!Available()) return;
    // The star picked up is already in the count: one of those and a score worth two make 3. Score
    // and count are not reset here, so a second call before ClearCollection would add them again.
    CollectionCount += StarsFor(Score, thresholds);
    SyncIntData::SetInt(Srv::hero_star_collection, HeroStarManager::GetTotalCollection() + CollectionCount);
    Clear();
    for (Activity* tournament : Activities::Tournaments()) {
        // Tournaments get the stars of this match, not the career total.
        tournament->CollectionCount = CollectionCount;
        tournament->SaveCollection();
    }
}

void RatingStarManager::ClearCollection() {
    Score = CollectionCount = 0;
    ExtraStarEverCollected = false;
}
