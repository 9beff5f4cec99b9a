// The bags that the stars of a career earn.

#include <algorithm>

#include "game/foundation/data/TableRow.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/Rewards.h"
#include "runtime/core/Random.h"

namespace {

int LastRewardedId() {
    return SyncIntData::GetInt(Srv::hero_star_rewarded);
}

// The remote row wins a tie, so remote id 5 against local id 5 gives the remote one, while remote
// 4 against local 5 gives the local one. With neither present the result is empty.
std::optional<HeroStarConfig> LaterRow(std::optional<HeroStarConfig> remote,
                                       std::optional<HeroStarConfig> local) {
    return remote && (!local || remote->id >= local->id) ? remote : local;
}

}   // namespace

void HeroStarManager::LoadLocalPlan() {
    HeroStarPlan plan;
    for (const Common::Util::TableRow row : Common::Util::TableFile("herostar.csv"))
        plan.HeroStarConfig.push_back({BaseRewardConfig::Read(row, 2), row.NeedInt(0), row.NeedInt(1)});
    localPlan = std::move(plan);
}

// Callers pass the id of the last bag paid and treat the row they get as the next bag to earn; an
// empty result means the table has run out.
std::optional<HeroStarConfig> HeroStarManager::GetConfigById(int id) const {
    return LaterRow(PZ::ABTest::HeroStarPlan().GetConfig(id), localPlan.GetConfig(id));
}

std::optional<HeroStarConfig> HeroStarManager::GetPreviousConfig(int rewardedId) const {
    return LaterRow(PZ::ABTest::HeroStarPlan().GetLastConfig(rewardedId),
                    localPlan.GetLastConfig(rewardedId));
}

// Counts are career totals, so the stretch is the difference of two rows: with 100 behind, 150
// ahead and 120 stars in total it is 20 of 50. Past the last row each bag costs
// ENDLESS_COLLECTION_OBJECTIVE, and bags already paid there are taken off: rewarded id 12 after
// last row 10 takes off two.
HeroStarManager::Stretch HeroStarManager::StretchAfter(int rewardedId) const {
    const auto next = GetConfigById(rewardedId), last = GetPreviousConfig(rewardedId);
    if (!next && !last) return {};
    const HeroStarConfig since = last.value_or(HeroStarConfig());
    const int endless = next ? 0 : (rewardedId - since.id) * ENDLESS_COLLECTION_OBJECTIVE;
    return {std::max(0, GetTotalCollection() - endless - since.Count),
            next ? std::max(1, next->Count - since.Count)   // a served plan may not rise
                 : ENDLESS_COLLECTION_OBJECTIVE};
}

int HeroStarManager::GetCollectionProgress() const {
    return StretchAfter(LastRewardedId()).progress;
}

int HeroStarManager::GetCollectionObjective() const {
    return StretchAfter(LastRewardedId()).objective;
}

// Plays the claims forward without saving anything. The id must advance exactly as in ClaimReward,
// or the count would differ from the bags that can really be claimed.
int HeroStarManager::WaitingBags() const {
    int count = 0, rewardedId = LastRewardedId();
    // A zero objective has to end the loop, as 0 >= 0 would otherwise count as a reached bag.
    for (Stretch next = StretchAfter(rewardedId); next.objective > 0 && next.progress >= next.objective;
         next = StretchAfter(rewardedId)) {
        const auto row = GetConfigById(rewardedId);
        rewardedId = row ? row->id : rewardedId + 1;
        ++count;
    }
    return count;
}

// Progress is not tested here, so the caller must know that a bag is waiting. With no next row and
// no rows to pick from, nothing is paid or saved.
std::optional<HeroStarConfig> HeroStarManager::ClaimReward() {
    std::optional<HeroStarConfig> reward = GetConfigById(LastRewardedId());
    const int newId = reward ? reward->id : LastRewardedId() + 1;
    if (!reward) {
        const auto& remote = PZ::ABTest::HeroStarPlan().HeroStarConfig;
        const auto& rows = remote.empty() ? localPlan.HeroStarConfig : remote;
        if (rows.empty()) return std::nullopt;
        reward = rt::Random::Shared().Pick(rows);
    }
    reward->avatar = PayReward(*reward, rt::Format("chest_{0}_reward", reward->id), "herostar", false);
    // A row picked at random keeps its own id for the payment label, then takes the running
    // number: after id 12, picked row 4 pays as chest_4_reward and is returned as 13.
    reward->id = newId;
    // Stored before the callback, so a listener that asks for progress already gets the next
    // stretch.
    SyncIntData::SetInt(Srv::hero_star_rewarded, newId);
    OnRewardClaimed.RaiseGuarded("medal", reward->medal);
    return reward;
}
