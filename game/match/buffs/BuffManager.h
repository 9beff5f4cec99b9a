#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/remoteconfig/RewardPlans.h"

namespace rt {
class Sprite;
}

/// The values stand in plans. Of the levels of one buff the highest that is on counts.
enum class BuffID : int {
    None,
    SightStrengthen1,
    SightStrengthen2,
    SightStrengthen3,
    LastDitch1,
    LastDitch2,
    LastDitch3,
    HeroStrengthen,
    AutoForceShoot,
    ExtraHeroStar,
    AutoRewind,   // only as a bonus item
    Count,
};

/// Advantages for wins in a row. While a buff event runs, each win switches the next of its three slots on,
/// and a lost level switches all off. The match asks here what is on.
class BuffManager : public Common::Singleton<BuffManager> {
public:
    using BuffID = ::BuffID;
    static constexpr int MAX_BUFF_COUNT = 3;
    static constexpr bool SINGLE_BUFF = false;
    static constexpr std::array<float, 3> SightAngleDelta{5, 10, 15};   // degrees
    static constexpr std::array<unsigned, 3> LastDitchTimeMS{3500, 4000, 4500};
    static constexpr unsigned DefaultLastDitchTimeMS = 3000;

    void Init() { CheckUpdate(true); }
    /// Looks for the event that runs now. Unless forced, a new one begins with its first slot on.
    void CheckUpdate(bool force);
    /// In place of the flag's plan, from the next `CheckUpdate` on.
    void UsePlan(BuffPlan plan) { ownPlan = std::move(plan); }

    bool Available() const;   // an event runs, and it has something to give
    int WinCombo() const { return std::min(winCombo, MAX_BUFF_COUNT); }
    void SetWinCombo(int wins);   // does nothing unless `Available`

    bool HasBuff(BuffID id) const;
    bool HasAnyBuff() const;
    /// Degrees, with the best sight buff that is on.
    float SightAngle() const;
    /// The time of the best last-ditch buff that is on.
    std::optional<unsigned> BuffedLastDitchTimeMS() const;

    /// One forced shot in each match.
    bool AutoForceShootAvailable() const { return autoForceShootAvailable; }
    void SetAutoForceShootAvailable(bool available);

    std::shared_ptr<rt::Sprite> GetIcon(BuffID id);
    std::shared_ptr<rt::Sprite> GetBuffItemIcon();   // of `BonusItemBuff`

    /// An event runs that has not been announced yet.
    bool CheckPrompt();
    void SetPrompted();

    float DefaultSightAngle = 35;
    std::vector<BuffID> BuffSet{MAX_BUFF_COUNT, BuffID::None};   // by slot; never shorter than that
    std::optional<::BuffConfig> BuffConfig;                      // the event that runs
    BuffID BonusItemBuff = BuffID::None;   // on for the next match, whatever the slots say

private:
    using Icons = std::array<std::shared_ptr<rt::Sprite>, static_cast<size_t>(BuffID::Count)>;
    static std::shared_ptr<rt::Sprite> IconOf(Icons& known, const char* prefix, BuffID id);
    /// 0 to 2, of the three buffs that begin with `first`.
    std::optional<int> LevelOf(BuffID first) const;

    std::optional<BuffPlan> ownPlan;
    std::array<bool, MAX_BUFF_COUNT> Buff{};   // by slot: it is on
    int winCombo = 0;
    bool autoForceShootAvailable = false;
    Icons icons, itemIcons;
};
