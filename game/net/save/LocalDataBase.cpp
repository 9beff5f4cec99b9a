/*
 * Typed access to the part of the save that stays on the device, working directly on the record.
 * Setters work out whether a value differs before they overwrite it and hand the answer to
 * MarkDirty, which raises the flag for the next save. Counts by id and the energy slots come into
 * being at their first look, so some getters change the record too. ItemSave's item counts are the
 * exception: they lie in the synced part and raise the sync flag.
 */
#include "game/net/save/LocalDataBase.h"

#include <algorithm>
#include <array>

#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveViews.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

Srv::LocalSave& LocalDataBase::Data() {
    return *PlayerSetting::setting().mutable_localdata();
}

// Callers must find out `same` before they write; afterwards old and new would always be equal.
void LocalDataBase::MarkDirty(bool same) {
    if (!same) PlayerSetting::MarkLocalDirtyFlag();
}

// A row names the class, the value type (text rows have none), the method and the record's field.
// Method and field can differ: LegendarySeasonId is kept in legendary_match_id.
SAVED_LIST(LocalDataBase, int, LevelStarRecords, level_star_records)
SAVED_LIST(LocalDataBase, int, HeroGoalRecords, hero_goal_records)
SAVED_LIST(LocalDataBase, int, HeroAssistRecords, hero_assist_records)
SAVED_LIST(LocalDataBase, int, MeetLegendRecords, meet_legend_records)

SAVED_NUMBER(LocalDataBase, int, LegendarySeasonId, legendary_match_id)
SAVED_NUMBER(LocalDataBase, int, LegendaryMatchIndex, legendary_match_index)
SAVED_NUMBER(LocalDataBase, int, LegendaryMatchSceneId, legendary_match_scene_id)
SAVED_TEXT(LocalDataBase, LegendaryMatchLevelIds, legendary_match_level_ids)
SAVED_TEXT(LocalDataBase, LegendaryMatchClubId, legendary_match_club_id)

SAVED_NUMBER(LocalDataBase, int, HeroStarSceneId, hero_star_scene_id)
SAVED_LIST(LocalDataBase, int, HeroStarLevelIds, hero_star_level_ids)
SAVED_LIST(LocalDataBase, int, HeroStarTypes, hero_star_level_types)
SAVED_LIST(LocalDataBase, float, HeroStarPositions, hero_star_positions)
SAVED_NUMBER(LocalDataBase, int, HeroStarLevelIdExtra, hero_star_level_id_extra)
SAVED_NUMBER(LocalDataBase, int, HeroStarTypeExtra, hero_star_level_type_extra)
SAVED_LIST(LocalDataBase, float, HeroStarPositionsExtra, hero_star_positions_extra)
SAVED_NUMBER(LocalDataBase, int, HeroStarLevelIdExtra1, hero_star_level_id_extra1)
SAVED_NUMBER(LocalDataBase, int, HeroStarTypeExtra1, hero_star_level_type_extra1)
SAVED_LIST(LocalDataBase, float, HeroStarPositionsExtra1, hero_star_positions_extra1)

SAVED_NUMBER(LocalDataBase, int, TourChestProgress, tour_chest_progress)
SAVED_NUMBER(LocalDataBase, int, UnlockedAvatarMinRank, unlocked_avatar_min_rank)
SAVED_NUMBER(LocalDataBase, int, CurrentCollectionPlayer, current_collection_player)

SAVED_NUMBER(LocalDataBase, int, NeedPickNumber, need_pick_number)
SAVED_NUMBER(LocalDataBase, int, PickNumber3X3Progress, pick_number_3x3_progress)
SAVED_NUMBER(LocalDataBase, bool, PickNumberDoubled, pick_number_doubled)
SAVED_LIST(LocalDataBase, int, PickNumberRefreshed, pick_number_refreshed)
SAVED_NUMBER(LocalDataBase, bool, PickNumberAllCaped, pick_number_all_caped)

SAVED_NUMBER(LocalDataBase, int, RewindCoinUnrecorded, rewind_coin_unrecorded)
SAVED_NUMBER(LocalDataBase, int, GoldCoinUnrecorded, gold_coin_unrecorded)
SAVED_NUMBER(LocalDataBase, bool, ChooseClubWatchedVideo, choose_club_watched_video)
SAVED_NUMBER(LocalDataBase, bool, ChooseClubRefreshed, choose_club_refreshed)
SAVED_NUMBER(LocalDataBase, bool, ChooseClubAdded, choose_club_added)

bool LocalDataBase::FemaleHero() {
    return false;
}
void LocalDataBase::SetFemaleHero(bool value) {
    // Compares with the stored field, not with FemaleHero(): that tells false even for a stored
    // true, so a change back to false would go unmarked.
    MarkDirty(value == Data().female_hero());
    Data().set_female_hero(value);
}

int LocalDataBase::GetCineCamera(int level) {
    // Uses find, because asking for a level must not add an entry. That also keeps "none chosen"
    // (-1) apart from a stored camera 0.
    const auto found = Data().cine_cameras().find(level);
    return found == Data().cine_cameras().end() ? -1 : found->second;
}
void LocalDataBase::SetCineCamera(int level, int camera) {
    MarkDirty(false);
    (*Data().mutable_cine_cameras())[level] = camera;
}

namespace {

using Ids = google::protobuf::RepeatedField<int>;
using Counts = google::protobuf::Map<int, int>;

bool Contains(const Ids& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}

/// True when the id is new.
bool AddOnce(Ids& ids, int id) {
    if (Contains(ids, id)) return false;
    ids.Add(id);
    return true;
}

/// Counts of chests exist from the first look at them.
int& CountOf(Counts& counts, int id) {
    // Has to run before the [] below, which inserts a 0 for an unknown id. The new entry is a
    // change, so even a mere read can mark the save.
    if (!counts.contains(id)) PlayerSetting::MarkLocalDirtyFlag();
    return counts[id];
}

bool HasAny(const Counts& counts, int id) {
    const auto found = counts.find(id);
    // An entry of 0 may stem from a mere look through CountOf, so being in the map is not enough.
    return found != counts.end() && found->second >= 1;
}

bool IsActivityChest(int chestType) {
    return chestType == 3 || chestType == 4;
}
bool IsChallengeChest(int chestType) {
    return chestType == 5 || chestType == 6;
}

// Chooses the map by the type of chest alone: 3 and 4 go to the activity, 5 and 6 to the
// challenge, any other number to the common pieces.
Counts& PiecesOf(Srv::LocalSave& save, int chestType) {
    return IsActivityChest(chestType)    ? *save.mutable_avatar_jigsaws_activity()
           : IsChallengeChest(chestType) ? *save.mutable_avatar_jigsaws_challenge()
                                         : *save.mutable_avatar_jigsaws();
}

// Must split the types exactly as PiecesOf does, so that a claim index goes with the pieces of its
// own kind.
Counts& ClaimsOf(Srv::LocalSave& save, int chestType) {
    return IsActivityChest(chestType)    ? *save.mutable_avatar_jigsaw_claim_indices_activity()
           : IsChallengeChest(chestType) ? *save.mutable_avatar_jigsaw_claim_indices_challenge()
                                         : *save.mutable_avatar_jigsaw_claim_indices();
}

}   // namespace

bool LocalDataBase::IsItemUnlockPrompted(int item) {
    return Contains(Data().item_unlock_prompted_ids(), item);
}
void LocalDataBase::SetItemUnlockPrompted(int item) {
    // AddOnce tells true for a new id, hence the negation: only a first prompt marks the save.
    MarkDirty(!AddOnce(*Data().mutable_item_unlock_prompted_ids(), item));
}
bool LocalDataBase::IsItemUnlockGuided(int item) {
    return Contains(Data().item_unlock_guided_ids(), item);
}
void LocalDataBase::SetItemUnlockGuided(int item) {
    MarkDirty(!AddOnce(*Data().mutable_item_unlock_guided_ids(), item));
}

int LocalDataBase::GetJigsawQuantity(int player) {
    return CountOf(*Data().mutable_jigsaws(), player);
}
void LocalDataBase::AddJigsawQuantity(int player, int quantity) {
    MarkDirty(false);
    CountOf(*Data().mutable_jigsaws(), player) += quantity;
}

// The chest type is only a preference here. With 2 challenge pieces and 5 common ones of an
// avatar, a common chest shows 2; once the challenge and activity maps hold none of it, the same
// call shows 5.
int LocalDataBase::GetAvatarJigsawQuantity(int avatar, int chestType) {
    // Pieces won in an event are shown everywhere, those of the daily challenge first
    if (IsChallengeChest(chestType) || HasAny(Data().avatar_jigsaws_challenge(), avatar))
        return CountOf(*Data().mutable_avatar_jigsaws_challenge(), avatar);
    if (IsActivityChest(chestType) || HasAny(Data().avatar_jigsaws_activity(), avatar))
        return CountOf(*Data().mutable_avatar_jigsaws_activity(), avatar);
    return CountOf(*Data().mutable_avatar_jigsaws(), avatar);
}
void LocalDataBase::AddAvatarJigsawQuantity(int avatar, int quantity, int chestType) {
    MarkDirty(false);
    // Adds to the map of this chest type only, without the fallback that GetAvatarJigsawQuantity
    // uses for display.
    CountOf(PiecesOf(Data(), chestType), avatar) += quantity;
}

int LocalDataBase::GetAvatarJigsawClaimIndex(int avatar, int chestType) {
    return CountOf(ClaimsOf(Data(), chestType), avatar);
}
void LocalDataBase::SetAvatarJigsawClaimIndex(int avatar, int index, int chestType) {
    MarkDirty(false);
    // Plain [] will do instead of CountOf: the value is overwritten at once and the flag is
    // already raised.
    ClaimsOf(Data(), chestType)[avatar] = index;
}

namespace {

// The position is the slot number: slot 0 starts with 1000, the others with 0. More values than
// Srv::Count would not compile.
constexpr std::array<int, Srv::Count> localDefaults = {1000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};

bool Exists(Srv::EnergyData slot) {
    // The slot is used directly as an index into a repeated field, so one outside 0 to Srv::Count
    // - 1 must be stopped here. It is logged, then reads give 0 and writes do nothing.
    const bool exists = slot >= 0 && slot < Srv::Count;
    if (!exists) rt::Log::Error("no energy counter has slot {0}", static_cast<int>(slot));
    return exists;
}

}   // namespace

int LocalIntSave::GetInt(Srv::EnergyData slot) {
    if (!Exists(slot)) return 0;
    // Comes before the read, since a list from an older or new save may be too short to have this
    // slot. Filling it counts as a change.
    if (FillSlots(*Data().mutable_energyint(), localDefaults)) MarkDirty(false);
    return Data().energyint(slot);
}

void LocalIntSave::SetInt(Srv::EnergyData slot, int value) {
    if (!Exists(slot)) return;
    // GetInt does two jobs: it gives the old value to compare with, and it fills the list, so that
    // the set below finds an element to overwrite.
    MarkDirty(value == GetInt(slot));
    Data().set_energyint(slot, value);
}

const Srv::AccoutInfo* AccountInfoSave::GetAccountInfo() {
    return Data().has_accountinfo() ? &Data().accountinfo() : nullptr;
}
void AccountInfoSave::RefreshAccountInfo(const Srv::AccoutInfo& info) {
    *Data().mutable_accountinfo() = info;
    MarkDirty(false);
}

bool TimelinePrizeRecord::HavePrized(int scene) {
    return Contains(Data().timeline_prized_scenes(), scene);
}
void TimelinePrizeRecord::RecordPrized(int scene) {
    MarkDirty(!AddOnce(*Data().mutable_timeline_prized_scenes(), scene));
}

int ItemSave::GetItemCount(int item) {
    const auto& counts = SyncDataBase::Data().itemcount();
    // An item without an entry gets its starting amount, 0 with the SimpleBonusItem flag and 1
    // without, and this is stored. `counts` refers to the record's own map, so the read below
    // finds the new entry.
    if (!counts.contains(item)) SetItemCount(item, PZ::ABTest::SimpleBonusItem() ? 0 : 1);
    return counts.at(item);
}

void ItemSave::SetItemCount(int item, int count) {
    // Names SyncDataBase because the inherited Data() would lead to the local part.
    auto& counts = *SyncDataBase::Data().mutable_itemcount();
    // A count of 0 is still written when there is no entry. Without it, the next GetItemCount
    // would take the item for unseen and hand out the starting amount.
    if (counts.contains(item) && counts.at(item) == count) return;
    counts[item] = count;
    // MarkDirty would raise the local flag only, but this count belongs to the synced part.
    PlayerSetting::MarkSyncDirtyFlag();
}

SAVED_NUMBER(ItemSave, int, GainBonusItemCount, gain_bonus_item_count)
