// Reading the tables. Columns are found by their names, except in the texts and the pools.

#include <numeric>
#include <set>

#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using Common::Util::CsvRow;
using Common::Util::CsvTable;

// Reads one full set of tables into its own Tables and is then spent. The loading methods share
// file and table, which a successful Open replaces, so a method has to finish with its rows before
// it opens another file. A bad file or row is logged and the rest goes on.
class CardCollectionConfig::Loader {
public:
    explicit Loader(const Files& instead) : instead(instead) {}

    Tables Read() {
        // Set before anything is read, so it tells that a load took place and not that the tables
        // were complete.
        tables.loaded = true;
        tables.currentEventId = PZ::ABTest::CardCollectionEventId();
        LoadStorePlan();
        LoadPityPlan();
        LoadBagPlan();
        // Binders, bonuses and texts have a file per event, so without an event they stay empty,
        // while the other tables are still read.
        if (tables.currentEventId >= 1) {
            LoadBinders();
            LoadBonuses();
            LoadTexts();
        }
        LoadTourChestPlan();
        LoadCardPools();
        return std::move(tables);
    }

private:
    // A negative plan names the file without a number: store plan 2 reads
    // card_collection_store_plan2.csv, -1 reads card_collection_store_plan.csv.
    static std::string ResolvePlanFile(const std::string& base, int plan) {
        return base + (plan < 0 ? "" : rt::ToText(plan)) + ".csv";
    }
    static bool IsPercent(int value) { return value >= 0 && value <= 100; }
    static bool IsPoolWeight(float value) { return value >= 0 && value <= 100; }

    bool Exists(const std::string& name) const {
        return instead.contains(name) || Common::Util::IsCsvExist(name);
    }

    /// It becomes the table that the calls below work on.
    bool Open(const std::string& name) try {
        file = name;
        const auto other = instead.find(name);
        table = other == instead.end() ? Common::Util::ReadCsvTable(name)
                                       : Common::Util::MakeCsvTable(name, other->second, true, true);
        return true;
    } catch (const rt::Error&) {
        // The assignment did not happen, so table still holds the rows of the file before; callers
        // must stop on false.
        return false;
    }

    bool ReadTable(const std::string& name, bool required, std::initializer_list<const char*> columns) {
        if (!Exists(name)) {
            required ? rt::Log::Error("{0} csv not exist: {1}", LogTag, name)
                     : rt::Log::Info("{0} csv not exist (not required): {1}", LogTag, name);
            return false;
        }
        if (!Open(name)) {
            rt::Log::Error("{0} csv read failed: {1}", LogTag, name);
            return false;
        }
        for (const char* column : columns) {
            if (table.HasField(column)) continue;
            Refuse("{0} {1}: missing column {2}", column);
            return false;
        }
        return true;
    }

    /// The message's first two places are the tag and the file.
    template <class... Values>
    void Refuse(const char* message, const Values&... values) const {
        rt::Log::Error(message, LogTag, file, values...);
    }
    /// As an editor shows it.
    int NumberOf(const CsvRow& row) const { return static_cast<int>(&row - table.Rows.data()) + 2; }

    template <class Number>
    bool TryGet(const CsvRow& row, std::string_view column, Number& value) const {
        return rt::TryParse(table.Get(row, column, ""), value);
    }
    int GetInt(const CsvRow& row, std::string_view column, int missing) const {
        int value = 0;
        return TryGet(row, column, value) ? value : missing;
    }

    void LoadStorePlan() {
        int plan = PZ::ABTest::CardCollectionStorePlan();
        // Captures plan by reference, so after the fallback sets it to 0 the same call names the
        // plan 0 file.
        const auto name = [&plan] { return ResolvePlanFile("card_collection_store_plan", plan); };
        if (!Exists(name())) {
            rt::Log::Warning("{0} store plan file not exist: {1}, fallback to plan0", LogTag, name());
            plan = 0;
        }
        if (!ReadTable(name(), true, {"storebag", "stars"})) return;
        for (const CsvRow& row : table.Rows) {
            CardCollectionStoreBag bag;
            // Reward columns are numbered from 1 and the first gap in the header ends the search:
            // with reward1_id, reward2_id and reward4_id, the last is not read. An unreadable id
            // adds no reward; a count that is missing, unreadable or below 1 becomes 1.
            for (int n = 1, id = 0; table.HasField(rt::Format("reward{0}_id", n)); ++n)
                if (TryGet(row, rt::Format("reward{0}_id", n), id))
                    bag.Rewards.push_back(
                        {id, std::max(1, GetInt(row, rt::Format("reward{0}_count", n), 1))});
            // emplace leaves an existing entry alone, so the first valid row of a bag id wins.
            if (!TryGet(row, "storebag", bag.StoreBag) || !TryGet(row, "stars", bag.Stars))
                Refuse("{0} {1}: invalid storebag/stars, skip row");
            else if (!tables.storeBags.emplace(bag.StoreBag, bag).second)
                Refuse("{0} {1}: duplicate storebag {2}, skip row", bag.StoreBag);
        }
        if (plan >= 0 && tables.storeBags.empty()) Refuse("{0} {1}: no valid store bag config");
    }

    void LoadPityPlan() {
        const int plan = PZ::ABTest::CardCollectionPitySystemPlan();
        // A negative plan opens no file at all, and GetPityRepeat then gives 0 for every star.
        if (plan < 0 || !ReadTable(ResolvePlanFile("card_collection_pitysystem_plan", plan), true,
                                   {"card_star", "repeat"}))
            return;
        for (const CsvRow& row : table.Rows) {
            int star = 0, repeat = 0;
            if (!TryGet(row, "card_star", star) || !TryGet(row, "repeat", repeat))
                Refuse("{0} {1}: invalid card_star/repeat, skip row");
            else if (!tables.pityRepeats.emplace(star, repeat).second)
                Refuse("{0} {1}: duplicate card_star {2}, skip row", star);
        }
    }

    void LoadBagPlan() {
        const int plan = PZ::ABTest::CardCollectionBagPlan();
        if (!ReadTable("card_collection_bag_plan.csv", plan >= 0,
                       {"plan", "common", "rare", "epic", "legendary"}))
            return;
        std::set<int> seen;
        for (const CsvRow& row : table.Rows) {
            int number = 0;
            if (!TryGet(row, "plan", number))
                Refuse("{0} {1}: invalid plan, skip row");
            else if (!seen.insert(number).second)
                Refuse("{0} {1}: duplicate plan {2}, skip row", number);
            else if (number == plan)
                tables.currentBagPlan = {plan, GetInt(row, "common", -1), GetInt(row, "rare", -1),
                                         GetInt(row, "epic", -1), GetInt(row, "legendary", -1)};
        }
        // The loop over the rows has to be over by now, since LoadBagDrop opens other files into
        // the same table. The plan itself was copied out of it.
        if (const auto& own = tables.currentBagPlan)
            for (const int drop : {own->Common, own->Rare, own->Epic, own->Legendary}) LoadBagDrop(drop);
        else if (plan < 0)
            rt::Log::Info("{0} {1}: invalid bag plan {2}", LogTag, file, plan);
        else
            Refuse("{0} {1}: no plan {2} row", plan);
    }

    void LoadBagDrop(int number) {
        // Bag types may share a drop table: a plan of 1, 1, 2 and -1 opens tables 1 and 2 once
        // each and leaves the last type without drops. Reading table 1 again would add its slots a
        // second time.
        if (number < 0 || tables.bagDrops.contains(number) ||
            !ReadTable(ResolvePlanFile("card_collection_bag_drop", number), true,
                       {"card_slot", "drop_star_1", "drop_star_2", "drop_star_3"}))
            return;
        auto& slots = tables.bagDrops[number];
        for (const CsvRow& row : table.Rows) {
            CardCollectionBagSlot slot;
            if (!TryGet(row, "card_slot", slot.CardSlot) || !TryGet(row, "drop_star_1", slot.DropStar1) ||
                !TryGet(row, "drop_star_2", slot.DropStar2) || !TryGet(row, "drop_star_3", slot.DropStar3))
                Refuse("{0} {1}: invalid slot/drop value, skip row");
            else if (!IsPercent(slot.DropStar1) || !IsPercent(slot.DropStar2) || !IsPercent(slot.DropStar3))
                Refuse("{0} {1}: drop_star out of [0,100], skip slot {2}", slot.CardSlot);
            else
                slots.push_back(slot);
        }
        // Slots with the same number are kept, in the order of the table.
        std::ranges::stable_sort(slots, {}, &CardCollectionBagSlot::CardSlot);
    }

    void LoadBinders() {
        if (!ReadTable(ResolvePlanFile("card_collection_binder_", tables.currentEventId), true,
                       {"binder_id", "card_id", "card_star", "drop_pool1", "drop_pool2"}))
            return;
        int lastBinderRow = 0;
        for (const CsvRow& row : table.Rows) {
            CardCollectionBinderCard card;
            if (!TryGet(row, "binder_id", card.BinderId) || !TryGet(row, "card_id", card.CardId) ||
                !TryGet(row, "card_star", card.CardStar) || !TryGet(row, "drop_pool1", card.DropPool1) ||
                !TryGet(row, "drop_pool2", card.DropPool2)) {
                Refuse("{0} {1}: invalid field, skip row");
            } else if (!IsPoolWeight(card.DropPool1) || !IsPoolWeight(card.DropPool2)) {
                Refuse("{0} {1}: drop_pool out of [0,100], skip card {2}-{3}", card.BinderId, card.CardId);
            } else {
                // Asked before AddCard, which makes the binder known. Binders that start at rows
                // 2, 14 and 26 leave 26, the row that the count message points to.
                if (!tables.binderCards.Has(card.BinderId)) lastBinderRow = NumberOf(row);
                AddCard(card);
            }
        }
        const int count = static_cast<int>(tables.binderCards.Size());
        // An unexpected count is reported but the binders stay in use. None at all makes
        // CardCollectionManager::Activate stop before it touches the save.
        if (count == 0)
            Refuse("{0} {1}: no valid binder config");
        else if (count != BindersPerRound)
            Refuse("{0} {1}, row {2}: binder {3} is the last; the bonus rows count on {4}", lastBinderRow,
                   count, BindersPerRound);
    }

    void AddCard(const CardCollectionBinderCard& card) {
        const Cards* known = tables.binderCards.Find(card.BinderId);
        // Find gives a read-only list, so the change is made on a copy and put back. A refused
        // card returns before that and leaves the stored list as it was.
        Cards cards = known ? *known : Cards{};
        // Keeps the cards sorted by id, whatever the table's order: with 1 and 4 known, 3 goes
        // before 4. A duplicate can thus stand at this one place alone.
        const auto place =
            std::ranges::lower_bound(cards, card.CardId, {}, &CardCollectionBinderCard::CardId);
        if (place != cards.end() && place->CardId == card.CardId)
            return Refuse("{0} {1}: duplicate card {2}-{3}, skip row", card.BinderId, card.CardId);
        cards.insert(place, card);
        tables.binderCards.Put(card.BinderId, std::move(cards));
    }

    void LoadBonuses() {
        if (!ReadTable(ResolvePlanFile("card_collection_bonus_", tables.currentEventId), true,
                       {"progress", "item_id", "item_count", "video_bonus_num", "badge"}))
            return;
        for (const CsvRow& row : table.Rows) {
            CardCollectionBonus bonus;
            if (!TryGet(row, "progress", bonus.Progress) || !TryGet(row, "item_id", bonus.ItemId) ||
                !TryGet(row, "item_count", bonus.ItemCount) ||
                !TryGet(row, "video_bonus_num", bonus.VideoBonusNum) || !TryGet(row, "badge", bonus.Badge)) {
                Refuse("{0} {1}: invalid field, skip row");
            } else if (tables.bonuses.contains(bonus.Progress)) {
                Refuse("{0} {1}: duplicate progress {2}, skip row", bonus.Progress);
            } else {
                bonus.BonusRating = RatingsOf(table.Get(row, "bonus_rating", ""), bonus.Progress);
                tables.bonuses[bonus.Progress] = bonus;
            }
        }
        if (tables.bonuses.empty()) return Refuse("{0} {1}: no valid bonus config");
        // Three rounds of ten steps, nine binders and the album, need rows 1 to 30. A gap gives a
        // warning that names the first missing row, and GetBonus gives null there.
        for (int progress = 1; progress <= LastBonusRow; ++progress)
            if (!tables.bonuses.contains(progress))
                return rt::Log::Warning("{0} {1}: progress {2} has no row", LogTag, file, progress);
    }

    std::vector<float> RatingsOf(const std::string& cell, int progress) const {
        std::vector<float> ratings;
        if (cell.empty()) return ratings;
        int index = 0;
        // An unreadable piece is left out and the ones after it move up: 1|x|3 gives two ratings,
        // 1 and 3. The index counts pieces, not ratings, so the message names place 1.
        for (const std::string& piece : rt::Split(cell, '|')) {
            float rating = 0;
            rt::TryParse(piece, rating)
                ? ratings.push_back(rating)
                : Refuse("{0} {1}: invalid bonus_rating at progress {2}, index {3}", progress, index);
            ++index;
        }
        return ratings;
    }

    void LoadTourChestPlan() {
        const int plan = PZ::ABTest::CardCollectionTourChestPlan();
        if (!ReadTable(ResolvePlanFile("card_collection_tourchest_plan", plan), plan >= 0,
                       {"scene_id", "type"}))
            return;
        for (const CsvRow& row : table.Rows) {
            CardCollectionTourChestPoint point;
            // Good rows go to the table's own map, not to the one that the look-ups read;
            // RebuildTourChestPoints copies them over. The first valid row of a scene wins.
            if (!TryGet(row, "scene_id", point.SceneId) || !TryGet(row, "type", point.BagType))
                Refuse("{0} {1}: invalid field, skip row");
            else if (point.BagType < BagTypeCommon || point.BagType > BagTypeLegendary)
                Refuse("{0} {1}: invalid bag type {2} at scene {3}, skip row", point.BagType, point.SceneId);
            else if (!tables.tableTourChestPoints.emplace(point.SceneId, point).second)
                Refuse("{0} {1}: duplicate scene_id {2}, skip row", point.SceneId);
        }
    }

    void LoadTexts() {
        // No column names are asked for, since the cells are taken by position: the id first, then
        // the languages.
        if (!ReadTable(ResolvePlanFile("card_collection_event_", tables.currentEventId), true, {})) return;
        for (const CsvRow& row : table.Rows) {
            if (row.empty() || row[0].empty()) continue;
            CardCollectionString text{row[0], {row.begin() + 1, row.end()}};
            // Pads short rows with empty texts, which GetCardString answers with English, and cuts
            // surplus columns.
            text.Contents.resize(LanguageSetting::TOTAL_COUNT);
            if (!tables.eventTexts.emplace(row[0], text).second)
                Refuse("{0} {1}: duplicate id {2}, skip row", row[0]);
        }
    }

    // --- Pools

    struct PoolPlan {
        int plan, basicSuffix, heroSuffix;
    };

    // Searches the table that is open now, so collection_avatar_new_plan.csv must be the last file
    // opened. Of several rows for a plan the first counts.
    std::optional<PoolPlan> TryReadCardPoolPlanRow(int plan) const {
        for (const CsvRow& row : table.Rows)
            if (int number = 0; TryGet(row, "plan", number) && number == plan)
                return PoolPlan{plan, GetInt(row, "basic", -1), GetInt(row, "hero", -1)};
        return std::nullopt;
    }

    std::optional<PoolPlan> TryResolveCardPoolPlan() {
        const int plan = PZ::ABTest::CardCollectionAvatarPlan();
        if (!ReadTable("collection_avatar_new_plan.csv", true, {"plan", "basic", "hero"}))
            return std::nullopt;
        if (const auto own = TryReadCardPoolPlanRow(plan)) return own;
        rt::Log::Warning(
            "{0} card pool plan {1} not found in collection_avatar_new_plan.csv, fallback to plan 1", LogTag,
            plan);
        const auto first = TryReadCardPoolPlanRow(1);
        if (!first)
            rt::Log::Error("{0} card pool plan 1 not found in collection_avatar_new_plan.csv", LogTag);
        return first;
    }

    void LoadCardPools() {
        const std::optional<PoolPlan> plan = TryResolveCardPoolPlan();
        // Without a plan none of the four pools is read, not even the two whose file names do not
        // depend on it, and Loaded stays false for them.
        if (!plan)
            return rt::Log::Error(
                "{0} card reward pools skipped: cannot resolve collection_avatar_new_plan.csv", LogTag);
        if (plan->basicSuffix < 0)
            rt::Log::Warning("{0} card basic pool disabled by plan {1} (basic=-1)", LogTag, plan->plan);
        if (plan->heroSuffix < 0)
            rt::Log::Info("{0} card hero pool disabled by plan {1} (hero=-1)", LogTag, plan->plan);
        for (auto [pool, suffix] : {std::pair{&tables.cardBasicPool, plan->basicSuffix},
                                    {&tables.cardHeroPool, plan->heroSuffix}}) {
            pool->Loaded = suffix < 0;   // empty, and so exhausted
            if (suffix >= 0)
                LoadCardPoolCsv(ResolvePlanFile("collection_avatar_jigsaw_trail_", suffix), *pool);
        }
        // The order decides who keeps an id: basic and hero come first, and as the activity pool
        // counts its pieces in another bucket, its row for an id of theirs is refused. The special
        // pool shares their bucket and may repeat their ids, but not those of the activity pool.
        LoadCardPoolCsv("collection_avatar_jigsaw_activity_basic.csv", tables.cardActivityPool);
        LoadCardPoolCsv("collection_avatar_jigsaw_card.csv", tables.cardSpecialPool);
    }

    void LoadCardPoolCsv(const std::string& name, CardBonusPool& pool) {
        if (!Exists(name))
            return rt::Log::Error("{0} card {1} pool csv not exist: {2}", LogTag, pool.Label, name);
        if (!Open(name))
            return rt::Log::Error("{0} card {1} pool csv read failed: {2}", LogTag, pool.Label, name);
        for (const CsvRow& row : table.Rows) {
            const std::optional<CollectionConfig> item = PoolItemOf(row);
            if (!item) continue;
            const int sum = std::reduce(item->JigsawCount.begin(), item->JigsawCount.end());
            // An id may come up again in another pool, but not twice in one. The test after this
            // relies on emplace returning the old entry when there is one, so it compares this
            // pool's bucket with the one under which the id was first seen.
            if (FindInCardPool(pool, item->Id)) {
                Refuse("{0} {1}: duplicate avatar id {2}, skip", item->Id);
            } else if (buckets.emplace(item->Id, pool.Bucket).first->second != pool.Bucket) {
                // The pieces in one map of the save would hide those in the other.
                Refuse("{0} {1}, row {2}: the pieces of {3} are counted elsewhere, skip", NumberOf(row),
                       item->Id);
            } else {
                // A wrong sum is reported and the item still kept: pieces 2|3 with an amount of 6
                // log 5 != 6.
                if (sum != item->Quantity)
                    Refuse("{0} {1}: avatar {2} jigsaw sum {3} != amount {4}", item->Id, sum, item->Quantity);
                pool.Items.push_back(*item);
            }
        }
        // A file without rows counts as loaded and empty. One whose rows were all refused does
        // not, so a broken file is not taken for an exhausted pool.
        pool.Loaded = !pool.Items.empty() || table.Rows.empty();
    }

    std::optional<CollectionConfig> PoolItemOf(const CsvRow& row) const {
        const int index = NumberOf(row) - 2;
        if (row.size() < 4) {
            Refuse("{0} {1}: row {2} has {3} columns, skip", index, int(row.size()));
            return std::nullopt;
        }
        CollectionConfig item{.Id = rt::ToInt(row[0]), .Rank = row[1], .Quantity = rt::ToInt(row[2])};
        if (item.Id <= 0 || item.Quantity <= 0) {
            Refuse("{0} {1}: invalid id/quantity at row {2}, skip", index);
            return std::nullopt;
        }
        // One bad piece rejects the item. The number of pieces accepted so far is also the place
        // of the bad one, as none is skipped.
        for (const std::string& piece : rt::Split(row[3], '|')) {
            if (rt::ToInt(piece) <= 0) {
                Refuse("{0} {1}: invalid jigsaw at row {2}, index {3}, skip", index,
                       int(item.JigsawCount.size()));
                return std::nullopt;
            }
            item.JigsawCount.push_back(rt::ToInt(piece));
        }
        return item;
    }

    const Files& instead;
    Tables tables;
    std::string file;
    CsvTable table;
    std::map<int, ChestType> buckets;   // of the items read so far
};

void CardCollectionConfig::Load(const Files& instead) {
    // Read builds the new set apart, and the look-ups see the old one until it is assigned.
    Now() = Loader(instead).Read();
    // Has to follow the assignment: it works on the shared tables, and Read fills just the table's
    // own chest points.
    RebuildTourChestPoints();
}
