/*
 * Keeps the player's standing in each activity, spread over three stores: announcements and rank
 * in the local save, totals in the sync data, and paid ranks as single keys in EasySave. A tag is
 * turned by Find into a row of accessors, through which the methods reach the right protobuf
 * fields. Changes to the totals go through GetProgressByID, which leaves one record per activity
 * and mode. It returns a reference into the save, so whoever changes the record must mark the sync
 * data dirty afterwards.
 */
#include "game/net/activities/ActivitySave.h"

#include <algorithm>
#include <string>

#include "game/net/activities/ActivityConfig.h"
#include "game/net/activities/ActivityRequests.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"

namespace {

using Ids = google::protobuf::RepeatedField<int>;
using Totals = google::protobuf::RepeatedPtrField<Srv::CommonActivityProgress>;

// One activity's accessors as pointers to members, so that the same code serves all four. The
// announcements and the rank have no debug twin; only the totals do.
struct ActivityFields {
    std::string_view tag;
    Ids* (Srv::LocalSave::*prompted)();
    int (Srv::LocalSave::*rank)() const;
    void (Srv::LocalSave::*setRank)(int);
    Totals* (Srv::SyncData::*totals)();
    Totals* (Srv::SyncData::*debugTotals)();
};

const ActivityFields& Find(std::string_view tag) {
    using Local = Srv::LocalSave;
    using Sync = Srv::SyncData;
    // A new activity needs a row here with the same tag as its config, or every lookup for it
    // throws. The array is static, so the reference that Find returns stays valid.
    static constexpr ActivityFields activities[] = {
        {"carnival", &Local::mutable_carnival_prompted_ids, &Local::carnival_leaderboard_rank,
         &Local::set_carnival_leaderboard_rank, &Sync::mutable_carnival, &Sync::mutable_carnival_dev},
        {"legendary_match", &Local::mutable_legendary_match_prompted_ids,
         &Local::legendary_match_leaderboard_rank, &Local::set_legendary_match_leaderboard_rank,
         &Sync::mutable_legendary_match, &Sync::mutable_legendary_match_dev},
        {"star_tournament", &Local::mutable_star_tournament_prompted_ids,
         &Local::star_tournament_leaderboard_rank, &Local::set_star_tournament_leaderboard_rank,
         &Sync::mutable_star_tournament, &Sync::mutable_star_tournament_dev},
        {"team_tournament", &Local::mutable_team_tournament_prompted_ids,
         &Local::team_tournament_leaderboard_rank, &Local::set_team_tournament_leaderboard_rank,
         &Sync::mutable_team_tournament, &Sync::mutable_team_tournament_dev},
    };
    const auto found = std::ranges::find(activities, tag, &ActivityFields::tag);
    if (found == std::end(activities)) throw rt::Error("no activity " + std::string(tag));
    return *found;
}

// The mode is part of the key, so a test round never marks a real one as paid: round 12 of
// carnival gives activity_paid_carnival_12_0, and in mode 1 activity_paid_carnival_12_1.
std::string KeyOfPaidRank(std::string_view tag, int activityId) {
    return rt::Format("activity_paid_{0}_{1}_{2}", tag, activityId, ActivityConfig::DebugMode());
}

}   // namespace

bool ActivitySave::HasPrompted(std::string_view tag, int activityId) {
    const Ids& ids = *(Data().*Find(tag).prompted)();
    return std::ranges::find(ids, activityId) != ids.end();
}

void ActivitySave::SetPrompted(std::string_view tag, int activityId) {
    // Keeps each id in the list once and spares a needless save.
    if (HasPrompted(tag, activityId)) return;
    (Data().*Find(tag).prompted)()->Add(activityId);
    MarkDirty(false);
}

int ActivitySave::GetLeaderboardRank(std::string_view tag) {
    return (Data().*Find(tag).rank)();
}

void ActivitySave::SaveLeaderboardRank(std::string_view tag, int position) {
    // Must come before the setter: the argument tells whether the rank is unchanged, and
    // afterwards the two would always be equal.
    MarkDirty(position == GetLeaderboardRank(tag));
    (Data().*Find(tag).setRank)(position);
}

Srv::CommonActivityProgress& ActivitySave::GetProgressByID(std::string_view tag, int activityId, bool debug) {
    const ActivityFields& activity = Find(tag);
    Srv::SyncData& save = *PlayerSetting::setting().mutable_syncdata();
    Totals& totals = *(save.*(debug ? activity.debugTotals : activity.totals))();
    const auto found = std::ranges::find(totals, activityId, &Srv::CommonActivityProgress::id);
    // The usual case, with nothing to tidy and nothing to mark. A lone record of another round, or
    // several records, go on to the rebuild below.
    if (totals.size() == 1 && found != totals.end()) return totals[0];

    // The record is copied out before Clear, which would wipe what found points to. With records 7
    // and 8, asking for 8 keeps its totals and drops 7; asking for 9 drops both, starts from zero
    // and sets the rank to -1, since the old rank belonged to another board.
    Srv::CommonActivityProgress current;
    current.set_id(activityId);
    current.set_debug(debug);
    if (found != totals.end())
        current = *found;
    else
        (Data().*activity.setRank)(-1);
    totals.Clear();
    *totals.Add() = current;
    PlayerSetting::MarkSyncDirtyFlag();
    return totals[0];
}

Srv::CommonActivityProgress& ActivitySave::GetProgressByID(const ActivityConfig& config) {
    return GetProgressByID(config.Tag, config.id, ActivityConfig::DebugMode() == 1);
}

void ActivitySave::CollectionChanged(const ActivityConfig& config, int more) {
    if (!config.Collecting) return;
    Srv::CommonActivityProgress& totals = GetProgressByID(config);
    totals.set_collection(totals.collection() + more);
    // GetProgressByID marks the save only when it rebuilds the record, so the new amount needs its
    // own mark.
    PlayerSetting::MarkSyncDirtyFlag();
}

void ActivitySave::RewardStepChanged(const ActivityConfig& config) {
    if (!config.Collecting) return;
    Srv::CommonActivityProgress& totals = GetProgressByID(config);
    totals.set_reward_step(totals.reward_step() + 1);
    PlayerSetting::MarkSyncDirtyFlag();
}

// Adds to the score first and then sends the whole record, so the server receives totals and not
// the difference.
void ActivitySave::ScoreChanged(const ActivityConfig& config, int more) {
    if (!config.Ranking) return;
    Srv::CommonActivityProgress& totals = GetProgressByID(config);
    totals.set_score(totals.score() + more);
    PlayerSetting::MarkSyncDirtyFlag();
    ActivityRequests::ActivityScoreChange(config, totals);
}

bool ActivitySave::IsRankPaid(std::string_view tag, int activityId) {
    // The key's presence is what counts; the stored 1 is not read.
    return EasySave::HasInt(KeyOfPaidRank(tag, activityId));
}

void ActivitySave::SetRankPaid(std::string_view tag, int activityId) {
    EasySave::SetInt(KeyOfPaidRank(tag, activityId), 1);
}

// Only the totals are chosen by debug; announcements and rank go in either case. Both parts of the
// save are touched, hence both marks. The paid ranks in EasySave stay.
void ActivitySave::Forget(std::string_view tag, bool debug) {
    const ActivityFields& fields = Find(tag);
    (PlayerSetting::setting().mutable_syncdata()->*(debug ? fields.debugTotals : fields.totals))()->Clear();
    (Data().*fields.prompted)()->Clear();
    (Data().*fields.setRank)(-1);
    PlayerSetting::MarkSyncDirtyFlag();
    PlayerSetting::MarkLocalDirtyFlag();
}
