/*
 * Decides which levels of a match carry stars and keeps that decision across sessions. Draw takes
 * the stars that level data places and fills up with levels chosen by lot, whose stars stay
 * unplaced. PlaceDrawn gives those a position once the ball and the mates of the starting level
 * are known. Save and Load pass the plan through LocalDataBase as parallel lists, and Fits
 * compares a plan with the level data. A plan has to be saved again after PlaceDrawn for the drawn
 * places to last.
 */
#include "game/match/stars/StarPlan.h"

#include <algorithm>
#include <cmath>

#include "game/engine/LoadLevelData.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Random.h"

namespace {

constexpr int starsOfAMatch = 2;
constexpr size_t numbersOfASpot = 4;

constexpr rt::Vec3 goalCentre{55, 0, 0};

int TypeOf(StarPlace place) {
    return static_cast<int>(place);
}

// A level without a stored position gives a default vector instead of reading through null.
StarPlan::Spot DesignedSpot(int anchor, const PZLevel::Vector3* position) {
    return {anchor, position ? rt::Vec3{position->X(), position->Y(), position->Z()} : rt::Vec3{}};
}
StarPlan::LevelStar DesignedStar(int levelId, const PZLevel::LevelData& level) {
    // Only a star on a tool is anchored to Star0Id; for other places the anchor is the hero.
    const bool isOnTool = level.Star0Type() == TypeOf(StarPlace::Tool);
    return {levelId, level.Star0Type(),
            DesignedSpot(isOnTool ? level.Star0Id() : level.HeroId(), level.Star0Position())};
}
StarPlan::LevelStar DesignedExtra(int levelId, const PZLevel::LevelData& level) {
    return {levelId, level.Star1Type(), DesignedSpot(level.Star1Player(), level.Star1Position())};
}

/// Near a post.
rt::Vec3 DrawInGoalMouth() {
    rt::Random& chance = rt::Random::Shared();
    // The side is a coin toss and only flips the sign of z: side -1 with 3 gives z -3, so the
    // middle of the goal is never drawn.
    const float height = chance.Float(0.6f, 2.01f), side = chance.Float() < 0.5f ? 1 : -1;
    return {goalCentre.x, height, side * chance.Float(2.33125f, 3.23f)};
}

/// Slots of those who may carry a star, nearest to the goal first: not far behind the ball, not on it, not
/// the hero.
std::vector<int> MatesForAStar(std::span<const StarPlan::Mate> all, rt::Vec3 ball) {
    const auto toGoal = [](const StarPlan::Mate& mate) { return Length(mate.place - goalCentre); };
    std::vector<StarPlan::Mate> mates(all.begin(), all.end());
    // The margin is measured by distance to the goal: with the ball 20 away, a mate at 30 stays
    // and one at 31 goes.
    std::erase_if(mates, [&](const auto& mate) { return toGoal(mate) > Length(ball - goalCentre) + 10; });
    // The mate nearest to the ball goes before the hero does, so when the hero is the nearest no
    // one else is lost. On an empty list min_element gives end(), which must not be erased.
    if (!mates.empty())
        mates.erase(
            std::ranges::min_element(mates, {}, [&](const auto& mate) { return Length(mate.place - ball); }));
    std::erase_if(mates, &StarPlan::Mate::isHero);
    std::ranges::stable_sort(mates, {}, toGoal);
    std::vector<int> slots;
    for (const StarPlan::Mate& mate : mates) slots.push_back(mate.slot);
    return slots;
}

/// Ends early at numbers that are no spot.
std::vector<StarPlan::Spot> ReadSpots(const std::vector<float>& numbers) {
    std::vector<StarPlan::Spot> spots;
    // One NaN or huge number rejects the whole list, because casting such a value to int is
    // undefined. NaN fails the comparison too.
    if (!std::ranges::all_of(numbers, [](float number) { return std::abs(number) < 1e6f; })) return spots;
    // Leftover numbers are ignored: nine of them make two spots.
    for (size_t at = 0; at + numbersOfASpot <= numbers.size(); at += numbersOfASpot)
        spots.push_back({static_cast<int>(numbers[at]), {numbers[at + 1], numbers[at + 2], numbers[at + 3]}});
    return spots;
}

// Four numbers for each spot, anchor first, in the order ReadSpots takes them apart.
std::vector<float> WriteSpots(const std::vector<StarPlan::Spot>& spots) {
    std::vector<float> numbers;
    for (const auto& [anchor, position] : spots)
        numbers.insert(numbers.end(), {static_cast<float>(anchor), position.x, position.y, position.z});
    return numbers;
}

}   // namespace

bool StarPlan::MayHaveStars(int levelId) {
    return levelId > 0 && !PZ::GameData::IsKeeperLevel(levelId);
}

StarPlan StarPlan::Load() {
    using Saved = LocalDataBase;
    StarPlan plan{.sceneId = Saved::HeroStarSceneId(),
                  .extra = {Saved::HeroStarLevelIdExtra(), Saved::HeroStarTypeExtra(),
                            ReadSpots(Saved::HeroStarPositionsExtra())},
                  .buff = {Saved::HeroStarLevelIdExtra1(), Saved::HeroStarTypeExtra1(),
                           ReadSpots(Saved::HeroStarPositionsExtra1())}};
    const std::vector<int> ids = Saved::HeroStarLevelIds(), types = Saved::HeroStarTypes();
    const std::vector<Spot> spots = ReadSpots(Saved::HeroStarPositions());
    // Level id 0 means no star and passes whatever else is stored. Otherwise the level must be one
    // that may have stars and there must be at least one spot.
    const auto isWhole = [](const ExtraStar& star) {
        return star.levelId == 0 || (MayHaveStars(star.levelId) && !star.spots.empty());
    };
    // The three lists are joined by index, so unequal lengths would pair a level with another's
    // spot. The empty plan returned has sceneId 0.
    if (types.size() != ids.size() || spots.size() != ids.size() || !isWhole(plan.extra) ||
        !isWhole(plan.buff))
        return {};
    for (size_t place = 0; place < ids.size(); ++place)
        plan.levelStars.push_back({ids[place], types[place], spots[place]});
    return plan;
}

void StarPlan::Save() const {
    using Saved = LocalDataBase;
    std::vector<int> ids, types;
    std::vector<Spot> spots;
    // Dropped stars are written as well, with id 0, which keeps the three lists equally long.
    for (const LevelStar& star : levelStars) {
        ids.push_back(star.levelId);
        types.push_back(star.type);
        spots.push_back(star.spot);
    }
    Saved::SetHeroStarSceneId(sceneId);
    Saved::SetHeroStarLevelIds(ids);
    Saved::SetHeroStarTypes(types);
    Saved::SetHeroStarPositions(WriteSpots(spots));
    Saved::SetHeroStarLevelIdExtra(extra.levelId);
    Saved::SetHeroStarTypeExtra(extra.type);
    Saved::SetHeroStarPositionsExtra(WriteSpots(extra.spots));
    Saved::SetHeroStarLevelIdExtra1(buff.levelId);
    Saved::SetHeroStarTypeExtra1(buff.type);
    Saved::SetHeroStarPositionsExtra1(WriteSpots(buff.spots));
}

StarPlan StarPlan::Draw(std::span<const LevelView> levels, Rules rules) {
    StarPlan plan;
    std::vector<int> candidates;
    int designed = 0;
    const auto countDesigned = [&] {
        // The increment comes first, so stars of a daily challenge are counted too, though there
        // the answer is always false.
        return ++designed >= starsOfAMatch && !rules.isDaily;
    };   // true: enough
    for (const LevelView& view : levels) {
        const PZLevel::LevelData* level = view ? view.Level() : nullptr;
        if (!level || !MayHaveStars(view.Id())) continue;
        // No designed star: the level only enters the lot.
        if (level->Star0Type() < 0) {
            candidates.push_back(view.Id());
            continue;
        }
        plan.levelStars.push_back(DesignedStar(view.Id(), *level));
        if (countDesigned()) break;
        if (level->Star1Type() < 0) {
            // A placeholder keeps the extra spots in step with the designed level stars: a level
            // with two stars followed by a level with one gives two spots, the second all -1.
            if (rules.isDaily) plan.extra.spots.push_back({-1, {-1, -1, -1}});
            continue;
        }
        const LevelStar other = DesignedExtra(view.Id(), *level);
        plan.extra.levelId = other.levelId;
        plan.extra.type = other.type;
        plan.extra.spots.push_back(other.spot);
        if (countDesigned()) break;
    }

    // Two designed stars make the excess equal to the candidates, so all of those go. One designed
    // and three candidates give 2, which leaves one candidate. A lone star gives -1, which calls
    // for an extra below.
    int excess = designed + static_cast<int>(candidates.size()) - starsOfAMatch;
    for (; excess > 0 && !candidates.empty() && !rules.isDaily; --excess)
        candidates.erase(candidates.begin() +
                         rt::Random::Shared().Int(0, static_cast<int>(candidates.size())));
    // Type stays unplaced, which is the mark PlaceDrawn looks for.
    for (const int levelId : candidates) plan.levelStars.push_back({.levelId = levelId});

    const auto first = std::ranges::find_if(levels, MayHaveStars, &LevelView::Id);
    if (first != levels.end()) {
        if (excess < 0) plan.extra = {first->Id(), unplaced, {Spot{}}};
        if (rules.withBuff) plan.buff = {first->Id(), unplaced, {Spot{}}};
    }
    // Runs last, since the choice must include the extra and the buff star.
    if (rules.onlyOne) plan.KeepOne();
    return plan;
}

// Levels that are not loaded pass, and so do drawn stars in levels without a designed one, as
// there is nothing to compare them with.
bool StarPlan::Fits(std::span<const LevelView> levels) const {
    return std::ranges::all_of(levels, [&](const LevelView& view) {
        const PZLevel::LevelData* level = view ? view.Level() : nullptr;
        if (!level) return true;
        const auto star = std::ranges::find(levelStars, view.Id(), &LevelStar::levelId);
        if (star != levelStars.end() && level->Star0Type() >= 0 && *star != DesignedStar(view.Id(), *level))
            return false;
        if (extra.levelId != view.Id() || level->Star1Type() < 0) return true;
        const LevelStar other = DesignedExtra(view.Id(), *level);
        // Equality with a list of one means that an extra with several spots never fits here.
        return extra.type == other.type && extra.spots == std::vector{other.spot};
    });
}

// The level star is settled first, because whether it holds the goal decides where the extra may
// go. Stars that already have a type are left alone, so a repeated call keeps earlier places.
void StarPlan::PlaceDrawn(int levelId, rt::Vec3 ball, std::span<const Mate> mates) {
    bool isGoalTaken = false;
    if (const auto star = std::ranges::find(levelStars, levelId, &LevelStar::levelId);
        star != levelStars.end()) {
        if (star->type == unplaced) {
            const bool hasCompany = extra.levelId != 0 || buff.levelId != 0;   // that one gets the goal
            star->type = TypeOf(hasCompany ? StarPlace::Player : StarPlace::Goal);
            star->spot.position = hasCompany ? rt::Vec3{0, HeroStarManager::PLAYER_Y, 0} : DrawInGoalMouth();
        }
        // Counts for a designed star in the goal as well as for one just drawn there.
        isGoalTaken = star->type == TypeOf(StarPlace::Goal);
    }
    if (extra.levelId == levelId && extra.type == unplaced)
        extra = DrawExtra(levelId, isGoalTaken, ball, mates);
    if (buff.levelId == levelId && buff.type == unplaced)
        buff = {levelId, TypeOf(StarPlace::Pitch), {{0, {ball.x, HeroStarManager::PLAYER_Y, ball.z}}}};
}

// Tries the goal, then a mate, then open pitch, so a place is always found even without mates.
StarPlan::ExtraStar StarPlan::DrawExtra(int levelId, bool isGoalTaken, rt::Vec3 ball,
                                        std::span<const Mate> mates) {
    rt::Random& chance = rt::Random::Shared();
    if (!isGoalTaken) return {levelId, TypeOf(StarPlace::Goal), {{0, DrawInGoalMouth()}}};
    const std::vector<int> slots = MatesForAStar(mates, ball);
    if (!slots.empty()) {
        // The slots are sorted by distance to the goal, so the choice is among the nearest four at
        // most.
        const int slot = slots[chance.Int(0, std::min(static_cast<int>(slots.size()), 4))];
        return {levelId, TypeOf(StarPlace::Player), {{slot, {0, HeroStarManager::PLAYER_Y, 0}}}};
    }
    // In front of the goal: with its centre at x 55, the star lies 2.5 to 5.5 away along x.
    const float x = chance.Float(49.5f, 52.5f), z = chance.Float(-9.16f, 9.16f);
    return {levelId, TypeOf(StarPlace::Pitch), {{0, {x, HeroStarManager::GROUND_Y, z}}}};
}

// Stars are dropped by setting their level id to 0, not by erasing them. The pointers lead into
// levelStars, which must not grow or shrink meanwhile.
void StarPlan::KeepOne() {
    std::vector<int*> levelIds;
    for (LevelStar& star : levelStars) levelIds.push_back(&star.levelId);
    for (ExtraStar* star : {&extra, &buff})
        if (star->levelId > 0) levelIds.push_back(&star->levelId);
    const int* kept = rt::Random::Shared().Pick(levelIds);
    for (int* levelId : levelIds)
        if (levelId != kept) *levelId = 0;
}
