#pragma once

#include <chrono>
#include <optional>

#include "game/avatar/collection/ChestTables.h"
#include "game/foundation/Singleton.h"

/// The rules of all chests: what each offers, what a claim pays, where the player stands on the ladders of
/// the events, and the achievements. It shows nothing; `UI_OpenTourChest` shows what a claim has paid.
///
/// A claim changes pieces, items and its own mark in one call, so a save holds all of it or nothing.
class TourChestManager : public Common::Singleton<TourChestManager>, public ChestTables {
public:
    using Chest = std::shared_ptr<TourChestConfig>;

    // Tables

    /// Reads all anew. Throws `rt::DataError` for a bad table, and then everything is as it was.
    void Init();
    /// `Init` when `NeedReload` is set; a bad table is only logged.
    void ReloadIfNeeded();
    bool NeedReload = false;   // a flag that chooses tables has changed

    /// The collection that a chest of this type pays from.
    Collection CollectionOf(ChestType type) const;
    Collection OuterBuildCollections() const { return CollectionOf(ChestType::OuterBuild); }
    /// Of the two collections of the career; none for another item.
    static const CollectionConfig* GetMainCollectionConfig(int avatarId);

    // Chests

    /// In the career the plan's own record, or none when the scene has no chest or nothing is left to win.
    /// A chest whose collection is complete turns to the other one. In an event a new record.
    Chest GetConfig(int sceneId, ChestType type);
    /// The scene holds the next chest still to come.
    bool IsNextConfig(int sceneId);

    struct Offer {
        ChestType type = ChestType::None;   // `None` when there is nothing
        std::vector<CollectionConfig> items;
    };
    /// What a claim would pay from. `avatarId`, of either sign, is the one item that the chest of an event's
    /// step may give.
    Offer IsChestAvailable(int sceneId, bool isBonus, int avatarId = 0, Chest chest = {}, int skipCount = 0);
    struct Pieces {
        int paid = 0, whole = 0;
    };
    /// Of the item, by the next chest of this type that gives it, and how many there are.
    Pieces PiecesOf(ChestType type, int itemId) const;
    /// Pieces that the bonus claim of this offer will pay.
    static int BonusPieces(const TourChestConfig& chest, const Offer& offer);

    /// The chest of a career scene. What completes one item and is left over goes to the next slot.
    Chest ClaimReward(int sceneId, bool isBonus);
    /// The chest of an event, whose match context must be set up. Also notes that its step is taken.
    Chest ClaimChallengeReward(int sceneId, bool isBonus, ChestType type);

    // Paid by the chest's screen, in the frame of the claim

    static void PayTickets(int count);
    /// After the last chest of a ladder that repeats it, so that it can be earned again.
    void StepCoinsBack(bool isActivity);
    /// Where chests hold whole items, these are only shown, and then kept or given up for good.
    static void KeepPreview(const TourChestConfig& chest);
    static void GiveUpPreview(const TourChestConfig& chest);

    // Items

    /// Unlocks the items of the career whose pieces are all there, and for a member those of his club.
    void CheckAcquiredAvatars();
    void GiveMembersLooks();
    bool IsAllActivityClaimed() const;
    bool IsAllCollectionsClaimed() const;
    /// Owned from now on, marked as new; items of a lower rank are no longer offered.
    static void Unlock(const CollectionConfig& item);
    static void ConvertJigsawQuantity();

    // Ladders. `isActivity`: the jigsaw's, else the daily challenge's. `total`: with the coins that wait.
    // Where there is no such step, they give a blank one with `Id` 1.

    BonusLadder DailyChallengeBonuses() const;   // of the running event, or all when it has none
    BonusLadder JigsawActivityBonuses() const;   // of the running event
    DailyChallengeBonus GetCollectingDailyChallengeBonus(bool isActivity, bool total) const;
    DailyChallengeBonus GetLastCollectedDailyChallengeBonus(bool isActivity, bool total) const;
    DailyChallengeBonus GetLastDailyChallengeBonus(bool isActivity) const;
    int GetLastBonusIdForLog(bool isActivity, bool total) const;
    /// Adds the badges that the coins have reached and the list lacks.
    void SupplementChallengeBonus(bool isActivity) const;
    static const char* CoinKey(bool isActivity);   // in `EasySave`
    static const char* UncollectedCoinKey(bool isActivity);

    DailyChallengeBonus GetPvpBonus(int level) const;
    std::optional<DailyChallengeBonus> GetNextPvpBonus(int level) const;
    bool HasPvpLevelBonus(bool /*next*/) const { return false; }
    bool HasPvpRankBonus() const;

    // Achievements

    struct AchievementStep {
        int level = -1;        // index of the highest threshold reached
        float fraction = 0;    // from there to the next; 0 before the first and after the last
        bool isLast = false;   // there is no next one, or it can't be reached any more
        int count = 0, target = 0;
    };
    using AchievementTimes = PZ::GameData::TableMap<int, std::chrono::sys_days>;   // by id

    std::vector<AchievementItem> AchievementItems;
    void InitAchievement();
    static AchievementStep CheckAchievement(const AchievementItem& item);
    /// The levels that were announced, in the order of the items; -1 for none.
    std::vector<int> GetAchievementState() const;
    static void SetAchievementState(const std::vector<int>& levels);
    /// When each last rose.
    static AchievementTimes GetAchievementTime();
    static void SetAchievementTime(const AchievementTimes& times);

private:
    void EnsureLoaded();
    BonusLadder LadderOf(bool isActivity) const;
    std::optional<DailyChallengeBonus> StepOfClaim(int sceneId, bool isBonus, ChestType type) const;
    void NoteStepTaken(const DailyChallengeBonus& step, ChestType type) const;
};
