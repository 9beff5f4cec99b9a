/*
 * Reads the tables of chests, collections and bonus ladders into one `ChestTables`.
 * `ChestTables::Read` takes either the collected players or the avatar collections, by a test
 * flag, and then the VIP items and the ladders, which both cases share. Test plans and the save
 * decide which files are read, mostly with a plainer file to fall back on. Rows are checked as
 * they are read, and one that breaks a rule is reported with its column through `row.Fail`.
 */
#include "game/avatar/collection/ChestTables.h"

#include <algorithm>
#include <map>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/data/TableRow.h"
#include "game/gamedata/FeatureTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ThemeManager.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

using Common::Util::IsCsvExist;
using Common::Util::TableFile;
using Common::Util::TableRow;
using PZ::ABTest;

ChestSources& ChestSources::Now() {
    static rt::Static<ChestSources> sources;
    return *sources;
}

// The list repeats: with 3, 2, 1 the claim 4 lands on place 1 and gives 2. Without a list each
// claim gives one piece. Negative numbers count as 0, since the remainder is taken unsigned and
// would otherwise pick an arbitrary place.
int CollectionConfig::PiecesOfClaim(int claim) const {
    return JigsawCount.empty() ? 1 : JigsawCount[std::max(claim, 0) % JigsawCount.size()];
}

// An `Id` below -1 names an item, and the card replaces it only once the career's hero owns that
// item. With -20001 the step keeps its own reward until 20001 is unlocked. A plain chest, -1, or a
// badge gives way as soon as the card event runs.
bool DailyChallengeBonus::UseIdCard() const {
    const bool hasOwnLook = Id < -1;
    return HasIdCard && ChestSources::Now().areCardsRunning() &&
           (!hasOwnLook || AvatarManager::Instance().IsItemUnLocked(-Id, false));
}

namespace {

constexpr int plainShoe = 10001;

CollectionConfig CollectedItemOf(const TableRow& row) {
    CollectionConfig item;
    item.Id = row.NeedInt(0);
    item.Rank = row.Text(1);
    item.Quantity = row.NeedInt(2);
    if (ChestTables::RankMap(item.Rank) == 0) row.Fail(1, "no rank");
    if (item.Quantity < 1) row.Fail(2, "an item has at least one piece");
    return item;
}

/// Reads collections, and sees to it that no item lies in two of the save's three maps of pieces: those of
/// one would hide those of the other.
class CollectionReader {
public:
    // Tells which map of the save counts the pieces. Several collections may share one, as those
    // of the career, the champion road, the minigame and the duels share `Normal`.
    enum class Pieces { Normal, Activity, Challenge };

    /// The item `replaced` is entered as the plain shoe.
    Collection Read(const std::string& file, Pieces pieces, int replaced = plainShoe) {
        Collection collection;
        for (const TableRow row : TableFile(file)) {
            CollectionConfig item = CollectedItemOf(row);
            // An empty column leaves the list empty, which `PiecesOfClaim` takes as one piece for
            // each claim.
            if (!row.Text(3).empty()) item.JigsawCount = row.NeedInts(3);
            // Must come before the checks, so that they see the id under which the item is really
            // entered.
            if (item.Id == replaced) item.Id = plainShoe;
            if (collection.Has(item.Id)) row.Fail(0, "stands here twice");
            // `try_emplace` leaves an existing entry alone, so this is the home that the first
            // file gave the item. The same item may stand in several files as long as they share a
            // map. This works only if one reader reads all the files.
            const auto& [map, firstFile] = homes.try_emplace(item.Id, pieces, file).first->second;
            if (map != pieces) row.Fail(0, "its pieces are counted elsewhere, for " + firstFile);
            collection.Put(item.Id, item);
        }
        return collection;
    }

private:
    std::map<int, std::pair<Pieces, std::string>> homes;
};

// Items with equally many pieces keep the order of the table: counts of 0, 4, 4, 1 come out as 4,
// 4, 1, 0. The order is that of the moment of reading; pieces won later do not move an item. A new
// collection is filled because it keeps the order of insertion.
Collection MostPiecesFirst(const Collection& collection) {
    std::vector<Collection::Entry> entries(collection.begin(), collection.end());
    std::ranges::stable_sort(entries, std::greater(), [](const Collection::Entry& entry) {
        return LocalDataBase::GetAvatarJigsawQuantity(entry.first, int(ChestType::ActivityBasic));
    });
    Collection sorted;
    for (const auto& [id, item] : entries) sorted.Put(id, item);
    return sorted;
}

// The chest is entered with its scene alone and the caller fills in the rest. The reference stays
// valid because the plan shares ownership of the same object. A scene can have one chest only.
TourChestConfig& AddChest(ChestTables& tables, const TableRow& row) {
    const auto chest = std::make_shared<TourChestConfig>();
    chest->SceneId = row.NeedInt(0);
    if (tables.localPlan.Has(chest->SceneId)) row.Fail(0, "has a chest already");
    tables.localPlan.Put(chest->SceneId, chest);
    return *chest;
}

void ReadTourChests(ChestTables& tables, const std::string& file) {
    for (const TableRow row : TableFile(file)) {
        TourChestConfig& chest = AddChest(tables, row);
        chest.ItemCount = row.NeedInt(1);
        chest.BonusItemCount = row.NeedInt(2);
        for (const std::string& rating : row.List(3))
            if (!rt::TryParse(rating, chest.BonusItemRating.emplace_back())) row.Fail(3, "no number");
        chest.ChestType = static_cast<ChestType>(row.NeedInt(4));
    }
}

void ReadCollectedPlayers(ChestTables& tables) {
    const std::string file = "collection_player.csv";
    // The file is read twice: as checked rows for the simple columns, and as raw cells for
    // `ParsePlayerInfo`, which takes a whole line from column 9 on. Row numbers start at 1 and the
    // cells at 0, hence the - 1 below.
    const Common::Util::CsvRows cells = Common::Util::ReadCsv(file, false);
    for (const TableRow row : TableFile(file)) {
        // Column 8 switches a player on. Rows without "true", in any case of letters, are passed
        // over before their other columns are checked.
        if (rt::ToLower(row.Text(8)) != "true") continue;
        CollectionConfig player = CollectedItemOf(row);
        player.Name = row.Text(3);
        player.Height = row.NeedFloat(4) / 100;
        player.SPE = row.Text(5);
        player.REA = row.Text(6);
        player.STR = row.Text(7);
        player.PathInfo = TeamAvatarHelper::ParsePlayerInfo(cells[row.Number() - 1], {}, false, -1, 9);
        tables.Collections.Put(player.Id, player);
    }
    for (const TableRow row : TableFile("tourchest_player.csv")) {
        TourChestConfig& chest = AddChest(tables, row);
        // Item and pieces alternate in the columns. The third slot is left at 0 and so stays
        // empty.
        chest.JigsawId = {row.NeedInt(1), row.NeedInt(3)};
        chest.Amount = {row.NeedInt(2), row.NeedInt(4)};
        chest.ChestType = ChestType::Player;
    }
}

std::string TourChestFile(int number) {
    return rt::Format("tourchest_avatar_jigsaw{0}.csv", number);
}

std::string TrailFile(int number) {
    return rt::Format("collection_avatar_jigsaw_trail{0}.csv", "_" + rt::ToText(number));
}

void ReadAvatarCollections(ChestTables& tables) {
    const auto& plans = PZ::GameData::Features().AvatarNewPlan;
    int key = ABTest::CollectionAvatarNewPlan(), number = ABTest::CollectionAvatarNewPlanLevel();
    // Both numbers fall back together, so that the plan and the chest file still belong to each
    // other. Plan 1 is therefore the one that the table cannot do without.
    if (!plans.Has(key) || !IsCsvExist(TourChestFile(number))) key = number = 1;
    const std::array<int, 5>* plan = plans.Find(key);
    if (!plan) throw rt::DataError("collection_avatar_new_plan.csv", "has no plan 1");

    const bool hasPieces = ABTest::CollectionAvatarJigsaw(), isPlanB = ABTest::CollectionAvatarPlanB();
    // The plan's first number matters only for a male hero with pieces; the other cases have fixed
    // files.
    const std::string main = !hasPieces ? (isPlanB ? "collection_avatar_B.csv" : "collection_avatar.csv")
                             : LocalDataBase::FemaleHero() ? "collection_avatar_jigsaw_female.csv"
                                                           : TrailFile((*plan)[0]);
    using enum CollectionReader::Pieces;
    CollectionReader reader;
    // The shoe that the save names as default is entered as the plain shoe, in this collection
    // alone. Without such an entry in the save nothing is replaced.
    tables.Collections = reader.Read(main, Normal, EasySave::GetInt(saveKey::defaultShoe, plainShoe));
    // A -1 in the plan means no such collection, and it stays empty.
    if ((*plan)[1] != -1) tables.CollectionsHero = reader.Read(TrailFile((*plan)[1]), Normal);
    tables.ActivityCollections = reader.Read("collection_avatar_jigsaw_activity.csv", Activity);
    tables.ActivityBasicCollections =
        MostPiecesFirst(reader.Read("collection_avatar_jigsaw_activity_basic.csv", Activity));
    tables.ChallengeCollections = reader.Read("collection_avatar_jigsaw_challenge.csv", Challenge);
    tables.ChallengeBasicCollections = reader.Read("collection_avatar_jigsaw_challenge_basic.csv", Challenge);
    tables.InstanceCollections = reader.Read("collection_avatar_jigsaw_champion_road.csv", Normal);
    tables.MinigameCollections = reader.Read("collection_avatar_jigsaw_minigame.csv", Normal);
    tables.InstanceRotationCollections =
        reader.Read("collection_avatar_jigsaw_champion_road_rotation.csv", Normal);
    tables.PvPSpecialCollections = reader.Read("collection_avatar_jigsaw_pvp_special.csv", Normal);

    // Even after the fallback to 1 the numbered chest file may be absent, and then the one without
    // a number is read.
    if (!hasPieces)
        ReadTourChests(tables, isPlanB ? "tourchest_avatar_B.csv" : "tourchest_avatar.csv");
    else
        ReadTourChests(tables, IsCsvExist(TourChestFile(number)) ? TourChestFile(number)
                                                                 : "tourchest_avatar_jigsaw.csv");
}

/// The first `needed` columns must be there.
BonusLadder ReadLadder(const std::string& file, int needed) {
    BonusLadder ladder;
    for (const TableRow row : TableFile(file)) {
        // The columns fill the first four fields in the order of their declaration, so moving a
        // field in the struct would shift the values silently.
        DailyChallengeBonus& step = ladder.emplace_back(row.Int(0), row.Int(1), row.Int(2), row.Int(3));
        // With `needed` at 5 the event is read in every row; with 4 only where the row has it, and
        // otherwise it stays 0.
        if (needed > 4 || row.Has(4)) step.EventId = row.Int(4);
        // A step has a card exactly when this column holds a number.
        step.HasIdCard = Common::IntUS::TryParse(row.TextIfAny(5), step.IdCard);
    }
    return ladder;
}

// Goes from the most special file to the plainest. For the theme "instance" and variant 2 it tries
// daily_challenge_bonus_instance_2.csv, daily_challenge_bonus_instance.csv,
// daily_challenge_bonus2.csv and at last daily_challenge_bonus.csv. The theme `DailyChallenge`
// starts at the third of these.
std::string DailyLadderFile() {
    // Indexed by the theme's number, so the names must stand in the order of the enum. The
    // assertion below notices a missing name, but not two that are swapped.
    constexpr const char* themes[] = {"common",        "instance",   "dailychallenge", "thanksgiving2026",
                                      "christmas2026", "placeholde", "placeholder1"};
    static_assert(std::size(themes) == size_t(ThemeManager::Theme::Count));
    const int variant = PZ::GameData::GetDailyChallengeLevelPlanConfig();
    const auto fileOf = [](const rt::FormatValue& end) {
        return rt::FormatList("daily_challenge_bonus{0}.csv", {end});
    };
    if (const auto theme = ABTest::DailyChallengeUIPlan(); theme != ThemeManager::Theme::DailyChallenge) {
        const std::string name = themes[int(theme)];
        const std::string ofVariant = rt::Format("daily_challenge_bonus_{0}_{1}.csv", name, variant);
        if (variant >= 1 && IsCsvExist(ofVariant)) return ofVariant;
        if (IsCsvExist(fileOf("_" + name))) return fileOf("_" + name);
        rt::Log::Warning("the theme {0} has no ladder of its own and takes the plain one", name);
    }
    return variant != 0 && IsCsvExist(fileOf(variant)) ? fileOf(variant) : fileOf("");
}

}   // namespace

// C is 1 and SS is 5. Any other text, lower case included, gives 0, which `CollectedItemOf`
// refuses.
int ChestTables::RankMap(const std::string& rank) {
    constexpr std::array<std::string_view, 5> ranks{"C", "B", "A", "S", "SS"};
    const auto found = std::ranges::find(ranks, rank);
    return found == ranks.end() ? 0 : static_cast<int>(found - ranks.begin()) + 1;
}

ChestTables ChestTables::Read() {
    ChestTables tables;
    // Exactly one of the two runs. Both enter their chests in `localPlan`, where a scene may stand
    // only once.
    ABTest::CollectionPlayer() ? ReadCollectedPlayers(tables) : ReadAvatarCollections(tables);
    for (const TableRow row : TableFile("vip_avatar.csv")) tables.VIPAvatars.push_back(row.NeedInt(0));
    tables.dailyChallengeBonuses = ReadLadder(DailyLadderFile(), 5);
    tables.InstanceBonuses = ReadLadder("champion_road_bonus.csv", 5);
    tables.InstanceRotationBonuses = ReadLadder("champion_road_rotation_bonus.csv", 5);
    tables.jigsawActivityBonuses = ReadLadder("jigsaw_activity_bonus.csv", 5);
    tables.MinigameBonuses = ReadLadder("minigame_bonus.csv", 4);
    tables.PvpBonuses = ReadLadder("pvp_level_bonus.csv", 4);
    tables.PvPSpecialBonuses = ReadLadder("pvp_rank_bonus.csv", 4);
    return tables;
}
