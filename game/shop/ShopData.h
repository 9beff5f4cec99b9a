#pragma once

#include <string_view>

#include "game/foundation/Singleton.h"
#include "runtime/core/Delegate.h"

/// The wallet: the only writer of medals and energy. Every change reaches balance, save and analytics
/// together.
///
/// `usage` tells why; analytics gets it as the name of the amount: `medal_gain {shop: 500}`.
class ShopData : public Common::Singleton<ShopData> {
public:
    /// A new player gets his first hour of endless energy here.
    ShopData();

    static int RewindPrice();   // medals

    int Medal = 0;                      // setting it changes only this copy
    rt::Callbacks<int> OnMedalChange;   // with the new balance

    /// False, and nothing changes, for a negative count or more than there is.
    [[nodiscard]] bool UseMedal(int count, std::string_view usage);
    bool BuyMedal(int count, std::string_view usage);

    /// The simple style never runs short: there it reads as `maxEnergy`, whatever is stored.
    int Energy() const;
    void SetEnergy(int energy);
    static int maxEnergy();
    static int timePerEnergy();   // seconds, at least 1
    bool InfiniteEnergy() const;
    bool NeedsEnergy() const { return !InfiniteEnergy() && Energy() < maxEnergy(); }

    /// Spends one. False when there is none.
    [[nodiscard]] bool UseEnergy();
    void AddEnergy(int count, std::string_view usage);   // also beyond the maximum
    /// A period that runs gets longer.
    void GainInfinitEnergy(int seconds, std::string_view usage);   // sic
    /// Adds what has grown back since it was last called, also while the game was closed.
    void RecoverEnergy();

    // Seconds since 1970
    int NextAddenergyTime() const;   // 0 while it is full
    void SetNextAddenergyTime(int time);
    int InfinitEnergyTime() const;   // the end of endless energy
};
