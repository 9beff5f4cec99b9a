#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>

#include "game/avatar/collection/ChestRecords.h"
#include "game/cardcollection/rules/CardRecords.h"
#include "game/foundation/data/Csv.h"

/// The tables of the running card event, as the flags choose them. A bad table or row is logged and left out;
/// the rest loads. What a look-up gives is good until the next `Load`.
class CardCollectionConfig {
public:
    static constexpr const char* LogTag = "[CardCollection]";
    static constexpr int BagTypeCommon = 1, BagTypeRare = 2, BagTypeEpic = 3, BagTypeLegendary = 4;
    static constexpr int DifficultyHard = 1, DifficultySuperHard = 2;
    /// With the whole album they make the ten steps of a round.
    static constexpr int BindersPerRound = 9;
    static constexpr int LastRoundFirstRow = 21, LastBonusRow = 30;   // these repeat from round 3 on

    using Cards = std::vector<CardCollectionBinderCard>;
    using Binders = PZ::GameData::TableMap<int, Cards>;
    /// Texts of tables by file name.
    using Files = std::map<std::string, std::string>;

    /// `instead` holds tables to be taken in place of those that ship.
    static void Load(const Files& instead = {});
    static bool Loaded();
    static int CurrentEventId();

    // Bags and the store

    static const std::optional<CardCollectionBagPlanRow>& CurrentBagPlan();
    /// Empty for a type without a drop table.
    static std::span<const CardCollectionBagSlot> GetBagDrop(int bagType);
    /// So many duplicates of a star in a row, and the next one is new. 0: never.
    static int GetPityRepeat(int cardStar);
    static const std::map<int, CardCollectionStoreBag>& StoreBags();
    static const CardCollectionStoreBag* GetStoreBag(int storeBag);
    static int MinStoreBagStars();   // the largest int when nothing is sold

    // Binders

    static const Binders& BinderCards();   // in the table's order
    static std::vector<int> BinderIds();   // rising
    static int BinderCount() { return static_cast<int>(BinderCards().Size()); }
    static std::span<const CardCollectionBinderCard> GetBinderCards(int binderId);
    static int GetBinderCardCount(int binderId) { return static_cast<int>(GetBinderCards(binderId).size()); }
    static const CardCollectionBinderCard* TryGetBinderCard(int binderId, int cardId);
    static const CardCollectionBonus* GetBonus(int progress);
    /// In the player's language, or in English where the table lacks that.
    static std::string GetCardString(const std::string& id);

    // Bags on the career's road: those of the table, and one at each hard match

    static std::optional<CardCollectionTourChestPoint> GetTourChestPoint(int sceneId);
    static int GetNextTourChestScene(int sceneIdInclusive);   // -1 after the last
    static std::vector<CardCollectionTourChestPoint> GetTourChestScenesInRange(int exclusiveStart,
                                                                               int exclusiveEnd);
    static void RebuildTourChestPoints();

    // What the bonus chests pay from

    struct CardBonusPool {
        std::vector<CollectionConfig> Items;
        bool Loaded = false;                  // one whose file is missing is never exhausted
        ChestType Bucket = ChestType::None;   // where its pieces are counted
        std::string Label;
    };
    static const CardBonusPool& BasicCardPool();
    static const CardBonusPool& HeroCardPool();
    static const CardBonusPool& ActivityCardPool();
    static const CardBonusPool& SpecialCardPool();   // only for rows that name their item
    static const CollectionConfig* FindInCardPool(const CardBonusPool& pool, int id);
    static const CollectionConfig* FindCardPoolCollection(int id);
    static const CollectionConfig* TryGetSpecialCard(int id) { return FindInCardPool(SpecialCardPool(), id); }

private:
    class Loader;

    struct Tables {
        std::map<int, std::vector<CardCollectionBagSlot>> bagDrops;
        std::map<int, CardCollectionStoreBag> storeBags;
        std::map<int, int> pityRepeats;
        Binders binderCards;
        std::map<int, CardCollectionBonus> bonuses;
        std::map<int, CardCollectionTourChestPoint> tourChestPoints, tableTourChestPoints;
        std::map<std::string, CardCollectionString> eventTexts;
        CardBonusPool cardBasicPool{.Label = "basic"}, cardHeroPool{.Label = "hero"};
        CardBonusPool cardActivityPool{.Bucket = ChestType::Activity, .Label = "activity"};
        CardBonusPool cardSpecialPool{.Label = "special"};
        std::optional<CardCollectionBagPlanRow> currentBagPlan;
        int currentEventId = 0;
        bool loaded = false;
    };
    static Tables& Now();
};
