#pragma once

#include <array>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/gamedata/TableMap.h"
#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"

/// Where a chest comes from. It chooses the collection that the chest pays from, and the map of the save in
/// which the pieces lie. Tables hold the numbers.
enum class ChestType : int {
    None,
    Avatar,     // on the career's road
    Player,     // the same, with whole heroes
    Activity,   // jigsaw
    ActivityBasic,
    DailyChallenge,
    DailyChallengeBasic,
    Instance,   // champion road
    InstanceRotation,
    PvP,
    PvPSpecial,
    Minigame,
    OuterBuild,
};

constexpr bool IsActivityChest(ChestType type) {
    return type == ChestType::Activity || type == ChestType::ActivityBasic;
}
constexpr bool IsChallengeChest(ChestType type) {
    return type == ChestType::DailyChallenge || type == ChestType::DailyChallengeBasic;
}
constexpr bool IsInstanceChest(ChestType type) {
    return type == ChestType::Instance || type == ChestType::InstanceRotation;
}

/// An item of the catalogue that is collected in pieces.
struct CollectionConfig {
    int Id = 0;
    std::string Rank;               // C, B, A, S or SS
    int Quantity = 0;               // pieces that make it whole
    std::vector<int> JigsawCount;   // what one claim after the other gives, round and round

    /// Pieces of the claim with this number, from 0.
    int PiecesOfClaim(int claim) const;

    // Only for collected players
    std::string Name;
    float Height = 0;   // m
    std::string SPE, REA, STR;
    std::pair<PlayerKitPathInfo, PlayerAppearancePathInfo> PathInfo;
};

/// By id, in the order of the table: chests offer them in that order.
using Collection = PZ::GameData::TableMap<int, CollectionConfig>;

/// One chest, and what its last claim has paid.
struct TourChestConfig {
    static constexpr int Slots = 3;
    static constexpr int RewardKindNone = 0, RewardKindAvatar = 1, RewardKindTicket = 2, RewardKindBadge = 3;

    int SceneId = 0;
    std::array<int, Slots> JigsawId{};   // 0: an empty slot, whose `Amount` means nothing
    std::array<int, Slots> Amount{};
    int ItemCount = 0, BonusItemCount = 0;   // slots that a claim and a bonus claim fill
    std::vector<float> BonusItemRating;      // by slot: factor on the pieces of a bonus claim
    ::ChestType ChestType = ::ChestType::None;
    int TicketCount = 0;   // stand in for items when none is left to give

    // Only in the bonus chests of the card collection
    std::array<int, Slots> RewardKind{};
    std::array<::ChestType, Slots> RewardChestType{};
    std::array<std::shared_ptr<const CollectionConfig>, Slots> RewardCollection;
    int BadgeId = 0;
    bool Success = false, Claimed = false;
};

/// A step of a ladder that turns an event's progress into rewards.
struct DailyChallengeBonus {
    int Level = 0;      // by which its event looks it up
    int Progress = 0;   // coins that reach it
    int Id = 0;         // above 0 a badge; else a chest, perhaps with the item -Id
    int Count = 0;
    int EventId = 0;
    bool HasIdCard = false;
    int IdCard = 0;   // stands in for `Id` while the card collection runs

    bool UseIdCard() const;
    int RewardId() const { return UseIdCard() ? IdCard : Id; }
    bool IsBadge() const { return RewardId() > (UseIdCard() ? 4 : 0); }   // 1 to 4 are card bags
};
using BonusLadder = std::vector<DailyChallengeBonus>;

struct AchievementItem {
    int Id = 0;                  // also chooses the counter
    std::vector<int> Progress;   // thresholds, rising; never empty
};
