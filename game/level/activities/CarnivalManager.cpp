/*
 * Puts one mask into a level, moves it to where the current decision can reach it, and counts it
 * once for a won match. GenerateForLevel makes a hidden copy, and PlaceFor draws a place in the
 * goal, on the field or over a mate, where Init shows it. A free mask is taken in Update when the
 * ball comes near, a carried one through TryCollect. Both end in DoCollect, which lets the mask
 * rise and then hides it, while ApplyCollection adds it to the count.
 */
#include "game/level/activities/CarnivalManager.h"

#include <algorithm>
#include <optional>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/scene/Template.h"

using PZ::PlayerInfo;
using PZ::RunningMatch;

// --- The mask

void CarnivalMask::Describe(rt::Fields<CarnivalMask>& saved) {
    saved("animation", &CarnivalMask::animation);
}

void CarnivalMask::Init(rt::Vec3 localPosition, PlayerInfo* carrier) {
    // Kept for Restore, and relative to the parent set below, so the parent must be in place
    // before Restore runs.
    position = localPosition;
    StickToPlayer = carrier;
    Owner().SetParent(carrier ? carrier->Owner() : RunningMatch::Current()->Root());
    const float size = carrier ? 0.7f : 1;
    Place().SetLocalScale({size, size, size});
    Restore();
}

// A hidden mask is never within range, which is how a new one gets its first place. A carried one
// is judged by its carrier, a free one by its own position.
bool CarnivalMask::IsWithin(const AimRange& range) const {
    if (!Owner().IsActive()) return false;
    return StickToPlayer ? std::ranges::count(range.mates, StickToPlayer, &AimRange::Mate::info) > 0
                         : range.holds(Place().Position());
}

// Undoes a collection, including a pending hide, but leaves IsCounted as it is, so a mask that has
// been counted is not counted again.
void CarnivalMask::Restore() {
    hiding.Stop();
    Collected = false;
    animation->speed = 1;
    Place().SetLocalPosition(position);
    Owner().SetActive(true);
}

void CarnivalMask::Update() {
    const rt::Vec3 here = Place().Position();
    // Only a free mask reacts to the ball, and a distance of exactly 1.5 still takes it.
    if (!Collected && !StickToPlayer && BallTransform &&
        Length(BallTransform->Place().Position() - here) <= reach)
        DoCollect();
    if (Collected)
        Place().SetPosition(here + rt::Vec3{0, 10 - here.y, 0} * rt::Clamp01(rt::Clock::DeltaTime()));
}

void CarnivalMask::DoCollect() {
    Collected = true;
    animation->speed = 10;
    hiding.Stop();
    // The routine is started only while the object is active in the scene. Collected is set either
    // way, so the mask counts even when nothing is seen of it.
    if (Owner().IsActiveInScene()) hiding = StartCoroutine(AutoHide());
}

rt::Routine CarnivalMask::AutoHide() {
    const float seconds = StickToPlayer ? 0.75f : 1.5f;
    co_await rt::Seconds(seconds);
    Owner().SetActive(false);
}

// --- Where it stands

namespace {

constexpr float maskOnGrass = 0.35f;   // m

struct MaskPlace {
    rt::Vec3 local;
    PlayerInfo* carrier = nullptr;
};

/// A draw may fall outside the range.
std::optional<MaskPlace> DrawWithin(const AimRange& range, auto&& draw) {
    // The number of tries is bounded, since a range may hold no such place at all; PlaceFor then
    // turns to another kind.
    constexpr int draws = 20;
    for (int count = 0; count < draws; ++count)
        if (const rt::Vec3 place = draw(); range.holds(place)) return MaskPlace{place};
    return std::nullopt;
}

/// Clear of post and bar, which are half a mask further out; above it stand its feathers.
std::optional<MaskPlace> DrawInGoal(const AimRange& range) {
    rt::Random& chance = rt::Random::Shared();
    return DrawWithin(range, [&] {
        // The depth is fixed to the goal's, the height runs from 0.35 to 1.75, and z is drawn from
        // the positive side only.
        return rt::Vec3{Court::GoalCenter.x, chance.Float(maskOnGrass, 1.75f), chance.Float(1.865f, 3.1f)};
    });
}

/// Where an attack goes: between the ball and the front of the goal.
std::optional<MaskPlace> DrawInField(const AimRange& range) {
    constexpr rt::Vec3 beforeGoal{48, 0, 0};
    rt::Random& chance = rt::Random::Shared();
    return DrawWithin(range, [&] {
        // With the ball at x 20 and a draw of 0.5 this gives x 34, which is then scattered by up
        // to 3 along x and 5 along z.
        const rt::Vec3 way = rt::Lerp(range.ball, beforeGoal, chance.Float(0.2f, 1));
        return rt::Vec3{way.x + chance.Float(-3, 3), maskOnGrass, way.z + chance.Float(-5, 5)};
    });
}

/// One of the four front men, but not the hero.
std::optional<MaskPlace> DrawOnMate(const AimRange& range) {
    std::vector<AimRange::Mate> mates = range.mates;
    std::erase_if(mates, [](const AimRange::Mate& mate) { return mate.info->IsHero; });
    // Checked before the pick below, which needs at least one man to choose from.
    if (mates.empty()) return std::nullopt;
    std::ranges::stable_sort(
        mates, {}, [](const AimRange::Mate& mate) { return Length(Court::GoalCenter - mate.place); });
    // After the sort the nearest to the goal come first, so the cut keeps those; with fewer than
    // four all stay.
    mates.resize(std::min<size_t>(mates.size(), 4));
    return MaskPlace{AimRange::aboveHead, rt::Random::Shared().Pick(mates).info.Get()};
}

bool HasRoomForAMask(const RunningMatch& match, EngineMessages::MatchState state) {
    using namespace EngineMessages;
    // Active men of both teams count together: four against four makes 8 and leaves room, 7 does
    // not.
    int men = 0;
    for (int team = 0; team < RunningMatch::teamCount; ++team)
        for (int slot = 0; slot < RunningMatch::teamPlayerCount; ++slot)
            men += match.GetPlayer(team, slot)->Owner().IsActive();
    return state != Placement_FreeKick && state != Placement_Penalty && state != Placement_FreeKick_NoWall &&
           men > 7;
}

}   // namespace

void CarnivalManager::GenerateForLevel(const RunningMatch& match, const EngineMessages::MatchConfig& level) {
    // Comes before the check on the activity, so the mask of the last level goes even when no new
    // one follows.
    Clear();
    if (!Available()) return;
    // Kept after the first success; a load that failed is tried again at the next level.
    if (!itemTemplate)
        itemTemplate = Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/mask");
    if (!itemTemplate) return;
    rt::Object& object = itemTemplate->Copy(match.Root());
    object.SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));
    // Stays hidden until PlaceFor finds a place and Init switches it on.
    object.SetActive(false);
    mask = object.Get<CarnivalMask>();
    mask->BallTransform = match.GetBall();
    hasRoomInField = HasRoomForAMask(match, level.matchstate());
}

void CarnivalManager::PlaceFor(const AimRange& range) {
    // A mask that can still be aimed at stays where it is, so it does not jump between decisions.
    if (!mask || mask->Collected || mask->IsWithin(range)) return;
    using Draw = std::optional<MaskPlace> (*)(const AimRange&);
    Draw draws[] = {DrawInGoal, DrawInField, DrawOnMate};
    // The kinds are shuffled and the first that finds a place wins, so each has the same chance to
    // be tried first.
    rt::Random::Shared().Shuffle<Draw>(draws);
    for (const Draw draw : draws) {
        if (draw == DrawInField && !hasRoomInField) continue;
        if (const auto place = draw(range)) return mask->Init(place->local, place->carrier);
    }
    // Being inactive, it fails IsWithin at the next decision and is drawn again there.
    mask->Owner().SetActive(false);   // for once there is no such place
}

// --- Counting

bool CarnivalManager::IsMaskStickToPlayer(const PlayerInfo* player) const {
    return player && mask && !mask->Collected && mask->StickToPlayer == player;
}

void CarnivalManager::TryCollect(int databaseId) {
    const PlayerInfo* carrier = mask && !mask->Collected ? mask->StickToPlayer.Get() : nullptr;
    if (carrier && carrier->PlayerData && static_cast<int>(carrier->PlayerData->playerid()) == databaseId)
        mask->DoCollect();
}

void CarnivalManager::ApplyCollection() {
    // The exchange marks the mask as counted in the same step as it asks.
    if (mask && mask->Collected && !std::exchange(mask->IsCounted, true)) ++CollectionCount;
}

bool CarnivalManager::CheckCollection() const {
    // Also true for a mask that was taken but not yet added by ApplyCollection.
    return CollectionCount > 0 || (mask && mask->Collected);
}

/// A goal is celebrated without the one that was left.
void CarnivalManager::HideLeftOne() {
    if (mask && !mask->Collected) mask->Owner().SetActive(false);
}

void CarnivalManager::Clear() {
    // The member is emptied before the object is destroyed, so the other methods find no mask from
    // here on. CollectionCount is not touched.
    const auto old = std::exchange(mask, nullptr);
    if (!old) return;
    old->Owner().SetActive(false);
    old->Owner().Destroy();
}
