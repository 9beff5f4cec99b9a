// The bags that the stars of a career earn.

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

std::optional<HeroStarConfig> HeroStarManager::GetConfigById(int id) const {
    return LaterRow(PZ::ABTest::HeroStarPlan().GetConfig(id), localPlan.GetConfig(id));
}

std::optional<HeroStarConfig> HeroStarManager::GetPreviousConfig() const {
    const auto next = GetConfigById(LastRewardedId());
    return next && next->id != 1 ? GetConfigById(next->id - 2) : std::nullopt;
}

std::optional<HeroStarConfig> HeroStarManager::LastConfig() const {
    return LaterRow(PZ::ABTest::HeroStarPlan().GetLastConfig(), localPlan.GetLastConfig());
}

int HeroStarManager::GetCollectionProgress() const {
    const int total = GetTotalCollection(), rewarded = LastRewardedId();
    if (GetConfigById(rewarded)) return total - GetPreviousConfig().value_or(HeroStarConfig()).Count;
    const auto last = LastConfig();
    return last ? total - (rewarded - last->id) * ENDLESS_COLLECTION_OBJECTIVE - last->Count : 0;
}

int HeroStarManager::GetCollectionObjective() const {
    if (const auto next = GetConfigById(LastRewardedId()))
        return next->Count - GetPreviousConfig().value_or(HeroStarConfig()).Count;
    return LastConfig() ? ENDLESS_COLLECTION_OBJECTIVE : 0;
}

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
    reward->id = newId;
    SyncIntData::SetInt(Srv::hero_star_rewarded, newId);
    OnRewardClaimed.RaiseGuarded("medal", reward->medal);
    return reward;
}
