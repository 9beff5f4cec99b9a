/*
 * Answers look-ups on one shared Tables object, which the loader fills and assigns as a whole. A
 * miss gives null, an empty span, 0 or -1 instead of an error, so callers test the result. The
 * scene look-ups read a merged map that RebuildTourChestPoints makes from the table's own points
 * and the scenes' difficulty, so it has to run after a load and before they are asked.
 */
#include "game/cardcollection/rules/CardCollectionConfig.h"

#include <limits>

#include "game/gamedata/GameData.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

using CardTables = CardCollectionConfig;

template <class Map>
static const typename Map::mapped_type* EntryOf(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

CardTables::Tables& CardTables::Now() {
    static rt::Static<Tables> tables;
    return *tables;
}

bool CardTables::Loaded() {
    return Now().loaded;
}
int CardTables::CurrentEventId() {
    return Now().currentEventId;
}

// --- Bags and the store

const std::optional<CardCollectionBagPlanRow>& CardTables::CurrentBagPlan() {
    return Now().currentBagPlan;
}

std::span<const CardCollectionBagSlot> CardTables::GetBagDrop(int bagType) {
    const auto& plan = CurrentBagPlan();
    if (!plan || bagType < BagTypeCommon || bagType > BagTypeLegendary) return {};
    // Ordered as the BagType constants, so type 3 reads index 2, the epic table. A column that
    // could not be read holds -1, for which no drop table is loaded, and the look-up ends in an
    // empty span.
    const int tables[] = {plan->Common, plan->Rare, plan->Epic, plan->Legendary};
    const auto* slots = EntryOf(Now().bagDrops, tables[bagType - 1]);
    if (!slots) return {};
    return *slots;
}

int CardTables::GetPityRepeat(int cardStar) {
    const int* repeat = EntryOf(Now().pityRepeats, cardStar);
    return repeat ? *repeat : 0;
}

const std::map<int, CardCollectionStoreBag>& CardTables::StoreBags() {
    return Now().storeBags;
}
const CardCollectionStoreBag* CardTables::GetStoreBag(int storeBag) {
    return EntryOf(StoreBags(), storeBag);
}

int CardTables::MinStoreBagStars() {
    int least = std::numeric_limits<int>::max();
    // Rows with negative stars are passed over, or one of them would become the minimum: 30, -1
    // and 50 give 30.
    for (const auto& [id, bag] : StoreBags())
        if (bag.Stars >= 0) least = std::min(least, bag.Stars);
    return least;
}

// --- Binders

const CardTables::Binders& CardTables::BinderCards() {
    return Now().binderCards;
}

std::vector<int> CardTables::BinderIds() {
    std::vector<int> ids;
    for (const auto& [id, cards] : BinderCards()) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

std::span<const CardCollectionBinderCard> CardTables::GetBinderCards(int binderId) {
    const Cards* cards = BinderCards().Find(binderId);
    if (!cards) return {};
    return *cards;
}

const CardCollectionBinderCard* CardTables::TryGetBinderCard(int binderId, int cardId) {
    const auto cards = GetBinderCards(binderId);
    const auto found = std::ranges::find(cards, cardId, &CardCollectionBinderCard::CardId);
    return found == cards.end() ? nullptr : &*found;
}

const CardCollectionBonus* CardTables::GetBonus(int progress) {
    return EntryOf(Now().bonuses, progress);
}

std::string CardTables::GetCardString(const std::string& id) {
    if (id.empty()) return {};
    const CardCollectionString* text = EntryOf(Now().eventTexts, id);
    if (!text) {
        rt::Log::Warning("{0} missing string {1} (event {2})", LogTag, id, CurrentEventId());
        return id;
    }
    // LoadTexts sizes Contents to TOTAL_COUNT, so a row with few columns still has a place, if an
    // empty one, for each language.
    const std::string& own = text->Contents[LanguageSetting::TableOf(LanguageSetting::Language())];
    return own.empty() ? text->Contents[LanguageSetting::EN] : own;
}

// --- The road

std::optional<CardCollectionTourChestPoint> CardTables::GetTourChestPoint(int sceneId) {
    const auto* point = EntryOf(Now().tourChestPoints, sceneId);
    return point ? std::optional(*point) : std::nullopt;
}

int CardTables::GetNextTourChestScene(int sceneIdInclusive) {
    // The bound is inclusive and never below scene 1. With points at 5 and 12, asking for 5 gives
    // 5, 6 gives 12 and 13 gives -1.
    const auto next = Now().tourChestPoints.lower_bound(std::max(sceneIdInclusive, 1));
    return next == Now().tourChestPoints.end() ? -1 : next->first;
}

std::vector<CardCollectionTourChestPoint> CardTables::GetTourChestScenesInRange(int exclusiveStart,
                                                                                int exclusiveEnd) {
    const auto& all = Now().tourChestPoints;
    std::vector<CardCollectionTourChestPoint> points;
    // Both ends are left out: with points at 5, 12 and 20, the range 5 to 20 gives just 12. An end
    // at or below the start gives an empty list.
    for (auto at = all.upper_bound(std::max(exclusiveStart, 0)); at != all.end() && at->first < exclusiveEnd;
         ++at)
        points.push_back(at->second);
    return points;
}

void CardTables::RebuildTourChestPoints() {
    Tables& tables = Now();
    // Starting again from the table's own copy drops what an earlier run added, so the rebuild can
    // be repeated when the scenes change.
    tables.tourChestPoints = tables.tableTourChestPoints;
    // Without table points the scenes add none either, so an empty table turns the road's bags off
    // altogether.
    if (tables.tourChestPoints.empty()) return;
    int count = 0;
    for (const PZ::GameData::Scene& scene : PZ::GameData::GetScenes()) {
        const int tag = scene.DifficultyTag;
        if (scene.Id <= 0 || (tag != DifficultyHard && tag != DifficultySuperHard)) continue;
        // Assignment, not insertion: a hard scene's bag replaces the one the table gives for the
        // same scene.
        tables.tourChestPoints[scene.Id] = {scene.Id, tag == DifficultyHard ? BagTypeEpic : BagTypeLegendary};
        ++count;
    }
    if (count > 0) rt::Log::Info("{0} difficulty bag points: {1}", LogTag, count);
}

// --- Pools

const CardTables::CardBonusPool& CardTables::BasicCardPool() {
    return Now().cardBasicPool;
}
const CardTables::CardBonusPool& CardTables::HeroCardPool() {
    return Now().cardHeroPool;
}
const CardTables::CardBonusPool& CardTables::ActivityCardPool() {
    return Now().cardActivityPool;
}
const CardTables::CardBonusPool& CardTables::SpecialCardPool() {
    return Now().cardSpecialPool;
}

const CollectionConfig* CardTables::FindInCardPool(const CardBonusPool& pool, int id) {
    const auto found = std::ranges::find(pool.Items, id, &CollectionConfig::Id);
    return found == pool.Items.end() ? nullptr : &*found;
}

const CollectionConfig* CardTables::FindCardPoolCollection(int id) {
    // The first pool wins for an id held by several, which the loader allows as long as they share
    // a bucket.
    for (const auto pool : {BasicCardPool, HeroCardPool, ActivityCardPool, SpecialCardPool})
        if (const CollectionConfig* item = FindInCardPool(pool(), id)) return item;
    return nullptr;
}
