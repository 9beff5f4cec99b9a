// Which chests there are, what they offer and what they pay.

#include "game/avatar/collection/TourChestManager.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using PZ::ABTest;

namespace {

bool OwnsItem(int id) {
    return AvatarManager::Instance().IsItemUnLocked(id, false);
}

// An empty collection counts as owned in full, so `GetConfig` won't turn a chest to it.
bool OwnsAll(const Collection& collection) {
    return std::ranges::all_of(collection, OwnsItem, &Collection::Entry::first);
}

// The count is asked for by item and chest type together, so pass the type that the pieces were
// paid under.
int PiecesHeld(int id, ChestType type) {
    return LocalDataBase::GetAvatarJigsawQuantity(id, int(type));
}

/// Chests hold whole items, which the player may keep for a video.
bool IsPreviewMode() {
    return !ABTest::CollectionAvatarJigsaw() && ABTest::BonusTourChest();
}

// Chests of these types offer just the item named by `avatarId`; the others fill up from their
// collection in its order.
bool GivesOneChosenItem(ChestType type) {
    using enum ChestType;
    return type == Activity || type == DailyChallenge || type == Instance || type == PvPSpecial ||
           type == Minigame || type == OuterBuild;
}

// Looks up the amount at the item's current claim index without moving it; `FillSlots` moves it
// when it pays.
int NextPieces(const CollectionConfig& item, ChestType type) {
    return item.PiecesOfClaim(LocalDataBase::GetAvatarJigsawClaimIndex(item.Id, int(type)));
}

// A bonus scales the plain amount by the slot's rating and rounds up: 5 pieces at 0.5 give 2.5, so
// 3 are paid. A slot without a rating pays the plain amount.
int NextPieces(const TourChestConfig& chest, const TourChestManager::Offer& offer, size_t slot,
               bool isBonus) {
    const int pieces = NextPieces(offer.items[slot], offer.type);
    if (!isBonus || slot >= chest.BonusItemRating.size()) return pieces;
    return static_cast<int>(std::ceil(chest.BonusItemRating[slot] * pieces));
}

enum class Overflow { IsKept, GoesToNextSlot };

// Pays the offer into the save and writes what was paid into the chest, for its screen to show.
// Each slot adds its pieces first and then checks whether the item has become whole.
void FillSlots(TourChestConfig& chest, const TourChestManager::Offer& offer, bool isBonus,
               Overflow overflow) {
    const bool hasPieces = ABTest::CollectionAvatarJigsaw();
    const int map = int(offer.type);
    // A career chest is the plan's shared record, so ids of an earlier claim have to go before new
    // ones are written.
    chest.JigsawId = {};
    int carry = 0;
    for (size_t slot = 0; slot < std::min(offer.items.size(), chest.JigsawId.size()); ++slot) {
        const CollectionConfig& item = offer.items[slot];
        int pieces = hasPieces ? NextPieces(chest, offer, slot, isBonus) + carry : item.Quantity;
        carry = 0;
        // A bonus leaves the index where it is, so it doesn't use up a step of the item's plain
        // claims. The clamp keeps the sum from overflowing and turns a negative index into 0
        // before the 1 is added.
        if (hasPieces && !isBonus)
            LocalDataBase::SetAvatarJigsawClaimIndex(
                item.Id, std::clamp(LocalDataBase::GetAvatarJigsawClaimIndex(item.Id, map), 0, 1 << 30) + 1,
                map);
        LocalDataBase::AddAvatarJigsawQuantity(item.Id, pieces, map);

        const int held = PiecesHeld(item.Id, offer.type);
        // Taken before `Unlock`, since afterwards the item is owned and the check below would no
        // longer see that this claim completed it.
        const bool isCompleted = !OwnsItem(item.Id) && held >= item.Quantity;
        // In preview mode the item stays locked here; `KeepPreview` or `GiveUpPreview` settles it
        // later.
        if (isCompleted && !IsPreviewMode()) {
            TourChestManager::Unlock(item);
            if (overflow == Overflow::GoesToNextSlot) {
                // With 8 of 10 held and 5 paid, 13 are held: 3 move on and this slot shows 2. The
                // minimum keeps a surplus from before this claim out of the carry, which can't
                // exceed what was just paid.
                carry = std::min(held - item.Quantity, pieces);
                LocalDataBase::AddAvatarJigsawQuantity(item.Id, -carry, map);
                pieces -= carry;
            }
        }
        rt::Log::Info("avatar claimed: {0}, {1}", item.Id, pieces);
        // Where chests hold whole items, one that was not completed now leaves its slot at 0,
        // which the screen's helpers pass over.
        if (!isCompleted && !hasPieces) continue;
        chest.JigsawId[slot] = item.Id;
        chest.Amount[slot] = pieces;
    }
}

// Pays the ids and amounts already in the chest, with no offer involved. Slots whose id is not in
// the collection are passed over.
void PayPlayerPieces(const TourChestConfig& chest, const Collection& players) {
    for (int slot = 0; slot < TourChestConfig::Slots; ++slot) {
        const CollectionConfig* player = players.Find(chest.JigsawId[slot]);
        if (!player) continue;
        const bool wasWhole = LocalDataBase::GetJigsawQuantity(player->Id) >= player->Quantity;
        LocalDataBase::AddJigsawQuantity(player->Id, chest.Amount[slot]);
        // The marks are set just by the payment that crosses the threshold: going from 8 to 11 of
        // 10 sets them, going from 11 to 14 doesn't.
        if (wasWhole || LocalDataBase::GetJigsawQuantity(player->Id) < player->Quantity) continue;
        rt::Settings::SetInt(rt::Format("new_player_collected_{0}", player->Id), 1);
        rt::Settings::SetInt("new_player_collected", 1);
    }
}

// A new record for each call, so what a claim writes into it never reaches the career plan. The
// basic daily chest has two slots, and its ratings of 1 make the bonus equal to the plain amount.
TourChestManager::Chest EventChest(int sceneId, ChestType type) {
    const auto chest = std::make_shared<TourChestConfig>();
    chest->SceneId = sceneId;
    chest->ChestType = type;
    chest->ItemCount = 1;
    if (type == ChestType::DailyChallengeBasic) {
        chest->ItemCount = chest->BonusItemCount = 2;
        chest->BonusItemRating = {1, 1};
    }
    return chest;
}

}   // namespace

// --- Tables

void TourChestManager::Init() {
    // Reading goes into a local first, because it may throw; the old tables are replaced after the
    // steps that can fail.
    ChestTables read = Read();
    InitAchievement();
    static_cast<ChestTables&>(*this) = std::move(read);
    // Goes through `CollectionOf`, so the new tables must already be in place.
    ConvertJigsawQuantity();
    NeedReload = false;
}

void TourChestManager::ReloadIfNeeded() {
    // The flag is cleared before the attempt, so a bad table is not read again until something
    // sets the flag anew.
    if (!std::exchange(NeedReload, false)) return;
    try {
        Init();
    } catch (const rt::DataError& error) {
        rt::Log::Error("the chests keep their tables: {0}", error.what());
    }
}

void TourChestManager::EnsureLoaded() {
    // An empty career collection stands for "not read yet".
    if (Collections.Empty()) Init();
}

// Returns a copy, so a pointer found in it lives no longer than that copy. Types without a case of
// their own, `None` and `Avatar` among them, get the career's items.
Collection TourChestManager::CollectionOf(ChestType type) const {
    switch (type) {
        case ChestType::Player:
            return CollectionsHero;
        case ChestType::Activity:
            return ActivityCollections;
        case ChestType::ActivityBasic:
            return ActivityBasicCollections;
        case ChestType::DailyChallenge:
            return ChallengeCollections;
        case ChestType::DailyChallengeBasic:
            return ChallengeBasicCollections;
        case ChestType::Instance:
            return InstanceCollections;
        case ChestType::InstanceRotation:
            return InstanceRotationCollections;
        case ChestType::PvPSpecial:
            return PvPSpecialCollections;
        case ChestType::Minigame:
            return MinigameCollections;
        case ChestType::OuterBuild:
            return ChestSources::Now().outerBuildCollection();
        default:
            return Collections;
    }
}

// The pointer leads into the manager's own tables, so don't keep it across an `Init`.
const CollectionConfig* TourChestManager::GetMainCollectionConfig(int avatarId) {
    const CollectionConfig* item = Instance().Collections.Find(avatarId);
    return item ? item : Instance().CollectionsHero.Find(avatarId);
}

void TourChestManager::ConvertJigsawQuantity() {
    constexpr const char* mark = "convert_jigsaw_quantity";
    if (EasySave::HasInt(mark)) return;
    for (const ChestType type : {ChestType::Activity, ChestType::DailyChallenge})
        for (const auto& [id, item] : Instance().CollectionOf(type))
            if (const int held = PiecesHeld(id, ChestType::Avatar); held > 0)
                LocalDataBase::AddAvatarJigsawQuantity(id, -held, int(type));
    EasySave::SetInt(mark, 1);
}

// --- Chests

TourChestManager::Chest TourChestManager::GetConfig(int sceneId, ChestType type) {
    EnsureLoaded();
    const PZ::MatchMode& mode = PZ::CurrentMode();
    // Here the requested type is used as given. In the career it is ignored, and the plan's record
    // decides.
    if (type == ChestType::Minigame || type == ChestType::OuterBuild ||
        type == ChestType::DailyChallengeBasic || mode.DailyLevels() || mode.JigsawActivity)
        return EventChest(sceneId, type);

    const Chest* planned = localPlan.Find(sceneId);
    if (!planned) return nullptr;
    // A reference into the plan: a change of kind stays there for later calls.
    ChestType& kind = (*planned)->ChestType;
    const bool hasItems = !OwnsAll(Collections), hasHeroes = !OwnsAll(CollectionsHero);
    if (!hasItems && !hasHeroes) return nullptr;
    // Any kind but `Avatar` is treated as a hero chest. An `Avatar` chest with all items owned and
    // heroes left becomes `Player`; the reverse turns it back.
    if (kind == ChestType::Avatar ? !hasItems : !hasHeroes)
        kind = hasItems ? ChestType::Avatar : ChestType::Player;
    return *planned;
}

bool TourChestManager::IsNextConfig(int sceneId) {
    EnsureLoaded();
    // Relies on the plan being walked in ascending scene order. With progress 12 and chests at 10,
    // 15 and 20, the answer is true for 15 alone.
    for (const auto& [scene, chest] : localPlan)
        if (scene > LocalDataBase::TourChestProgress()) return scene == sceneId;
    return false;
}

TourChestManager::Offer TourChestManager::IsChestAvailable(int sceneId, bool isBonus, int avatarId,
                                                           Chest chest, int skipCount) {
    if (!chest) chest = GetConfig(sceneId, ChestType::None);
    if (!chest) return {};
    const ChestType type = chest->ChestType;
    // In this mode chests pay the player pieces listed in their own record, so the offer names a
    // type but no items.
    if (ABTest::CollectionPlayer()) return {type, {}};

    Offer offer;
    const int capacity = isBonus ? chest->BonusItemCount : chest->ItemCount;
    int passedOver = 0;
    for (const auto& [id, item] : CollectionOf(type)) {
        // Owned items and those ranked below the best one unlocked so far drop out before any
        // skipping is counted.
        if (OwnsItem(id) || RankMap(item.Rank) < LocalDataBase::UnlockedAvatarMinRank()) continue;
        // Of the items that are begun, the jigsaw's plain chest passes over every second one.
        if (PiecesHeld(id, type) >= 1 && type == ChestType::ActivityBasic) ++skipCount;
        // The division halves the count. A `skipCount` of 4 passes over the first two candidates.
        // For begun items in the plain jigsaw chest it grows 1, 2, 3, 4, so the second and fourth
        // are passed over and the first and third stay.
        if (passedOver < skipCount / 2) {
            ++passedOver;
            continue;
        }
        if (IsPreviewMode() && AvatarSave::IsGivenUp(id)) continue;
        if (!GivesOneChosenItem(type) || id == std::abs(avatarId)) offer.items.push_back(item);
        if (std::ssize(offer.items) >= capacity) break;
    }
    if (!offer.items.empty()) offer.type = type;
    return offer;
}

TourChestManager::Pieces TourChestManager::PiecesOf(ChestType type, int itemId) const {
    // Keep this copy in a local: `item` points into it.
    const Collection items = CollectionOf(type);
    const CollectionConfig* item = items.Find(itemId);
    if (!item) return {};
    return {ABTest::CollectionAvatarJigsaw() ? NextPieces(*item, type) : item->Quantity, item->Quantity};
}

// Leaves the claim indexes alone, so the amount can be shown ahead of the claim without changing
// it.
int TourChestManager::BonusPieces(const TourChestConfig& chest, const Offer& offer) {
    int pieces = 0;
    for (size_t slot = 0; slot < offer.items.size(); ++slot) pieces += NextPieces(chest, offer, slot, true);
    return pieces;
}

TourChestManager::Chest TourChestManager::ClaimReward(int sceneId, bool isBonus) {
    const Chest chest = GetConfig(sceneId, ChestType::None);
    // Callers get a blank record instead of null, and the tour progress stays put.
    if (!chest) {
        rt::Log::Error("ClaimReward: scene {0} has no chest", sceneId);
        return std::make_shared<TourChestConfig>();
    }
    if (ABTest::CollectionPlayer())
        PayPlayerPieces(*chest, Collections);
    else
        FillSlots(*chest, IsChestAvailable(sceneId, isBonus, 0, chest), isBonus, Overflow::GoesToNextSlot);
    LocalDataBase::SetTourChestProgress(sceneId);
    return chest;
}

TourChestManager::Chest TourChestManager::ClaimChallengeReward(int sceneId, bool isBonus, ChestType type) {
    EnsureLoaded();
    // The change of type comes first, since it also decides the chest's slots, the ladder step,
    // the collection and where pieces are counted.
    if (type == ChestType::DailyChallengeBasic && !ABTest::DailyChallengeBonusBasic())
        type = ChestType::DailyChallenge;
    const Chest chest = EventChest(sceneId, type);
    const std::optional<DailyChallengeBonus> step = StepOfClaim(sceneId, isBonus, type);
    // Without a step nothing is paid and nothing is noted as taken.
    if (!step) {
        rt::Log::Error("ClaimChallengeReward: chests of type {0} have no step for {1}", type, sceneId);
        return chest;
    }
    // The bonus follows a chest that may have brought the step's look a moment ago.
    if (const int card = step->IdCard;
        !isBonus && step->UseIdCard() && (card == -2 || (card >= 1 && card <= 4)))
        rt::Log::Error("ClaimChallengeReward: card reward {0} should be granted directly, not via chest",
                       card);
    const Offer offer = IsChestAvailable(sceneId, isBonus, step->Id, chest);
    // The bonus of the chest that repeats must not take that step once more, unpaid.
    if (!isBonus || step->Level != 0) NoteStepTaken(*step, type);
    FillSlots(*chest, offer, isBonus, Overflow::IsKept);
    // With nothing left to give, for instance when the step's item is already owned, its count
    // becomes tickets. They are just recorded here; `PayTickets` credits them.
    if (offer.items.empty()) chest->TicketCount = step->Count;
    return chest;
}

// Also raises the mark that `JigsawEvent::JigsawActivity` clears when the player has no term to
// join.
void TourChestManager::PayTickets(int count) {
    RewindCoinData::SetCount(RewindCoinData::Count() + count);
    EasySave::SetInt(saveKey::gainedRewindTicket, 1);
}

void TourChestManager::KeepPreview(const TourChestConfig& chest) {
    for (const int id : chest.JigsawId)
        if (id > 0) AvatarManager::Instance().AddNewItem(id, true);
}

// In preview mode `IsChestAvailable` leaves these items out from then on.
void TourChestManager::GiveUpPreview(const TourChestConfig& chest) {
    for (const int id : chest.JigsawId)
        if (id > 0) AvatarSave::GiveUp(id);
}

// --- Items

void TourChestManager::Unlock(const CollectionConfig& item) {
    AvatarManager::Instance().AddNewItem(item.Id, true);
    // The rank never falls: with 3 stored, unlocking an item of rank 2 keeps 3, while one of rank
    // 4 raises it and hides ranks 1 to 3 from later offers.
    LocalDataBase::SetUnlockedAvatarMinRank(
        std::max(LocalDataBase::UnlockedAvatarMinRank(), RankMap(item.Rank)));
}

void TourChestManager::GiveMembersLooks() {
    EnsureLoaded();
    // Doesn't go through `Unlock`, so club looks leave the minimum rank alone and hide nothing
    // from the chests.
    for (const int id : VIPAvatars)
        if (!OwnsItem(id)) AvatarManager::Instance().AddNewItem(id, false);
}

void TourChestManager::CheckAcquiredAvatars() {
    EnsureLoaded();
    if (LocalIntSave::GetInt(Srv::subscription) == 1) GiveMembersLooks();   // some are younger than his card
    // In preview mode a full count doesn't mean ownership, as the player may have given the item
    // up; unlocking here would override his choice.
    if (IsPreviewMode() || ABTest::CollectionPlayer()) return;
    for (const auto& [id, item] : Collections)
        if (!OwnsItem(id) && PiecesHeld(id, ChestType::None) >= item.Quantity) Unlock(item);
}

// Doesn't load the tables, and an empty collection answers true, so ask after `Init`.
bool TourChestManager::IsAllActivityClaimed() const {
    return OwnsAll(ActivityCollections);
}

bool TourChestManager::IsAllCollectionsClaimed() const {
    return OwnsAll(Collections);
}
