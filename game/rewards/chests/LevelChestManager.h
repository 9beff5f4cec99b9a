#pragma once

#include "game/foundation/Singleton.h"
#include "game/remoteconfig/RewardPlans.h"

/// Fixed rewards for reaching career scenes, in the other style of the game. They come in the order of their
/// ids, from the table or from a flag.
class LevelChestManager : public Common::Singleton<LevelChestManager> {
public:
    void Init();
    /// The next one, whether its scene is reached or not; none after the last.
    std::optional<LevelChestConfig> GetCurrentConfig() const;
    /// How many of them he has reached.
    int WaitingCount() const;

    struct Claim {
        bool granted = false;
        int avatar = -1;   // the item unlocked: another than the chest's when that was owned
    };
    Claim ClaimReward();

private:
    std::optional<LevelChestConfig> ConfigAfter(int lastId) const;

    LevelChestPlan localPlan;
};
