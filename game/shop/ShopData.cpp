/*
 * Keeps medals and energy, with the medal balance cached in Medal and energy read from the save
 * each time. Energy grows back without a timer of its own: UseEnergy stores when the next point is
 * due, and RecoverEnergy later works out from the clock how many points have come due. Endless
 * energy is a stored end time, and while it lasts UseEnergy takes nothing.
 */
#include "game/shop/ShopData.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"

using PZ::ABTest;

ShopData::ShopData() : Medal(GameProgress::Medal()) {
    const bool isNew = LocalIntSave::GetInt(Srv::initial_pack) == 0;
    if (isNew) SetEnergy(maxEnergy());   // his save holds far more
    if (!ABTest::SimpleStyle()) {
        EventLog::SetPlayerInfo(EventLog::PropertyEnergy, Energy());
        EventLog::SetPlayerInfo(EventLog::PropertyMedal, Medal);
    }
    // What follows happens once per save: the flag set here makes isNew false at the next start.
    if (!isNew) return;
    LocalIntSave::SetInt(Srv::initial_pack, 1);
    GainInfinitEnergy(ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::InitInfinitEnergy), "initial");
}

int ShopData::RewindPrice() {
    return PZ::GameDataEffective::Now().CountStep() ? 100 : 30;
}

bool ShopData::UseMedal(int count, std::string_view usage) {
    // A negative count would otherwise add medals.
    if (count < 0 || count > Medal) return false;
    Medal -= count;
    EventLog::SetPlayerInfo(EventLog::PropertyMedal, Medal);
    GameProgress::SetMedal(Medal);
    EventLog::LogEvent("medal_use", usage, count);
    // Raised last, so listeners find the new balance in both Medal and the save.
    OnMedalChange.RaiseGuarded(Medal);
    return true;
}

bool ShopData::BuyMedal(int count, std::string_view usage) {
    Medal += count;
    EventLog::SetPlayerInfo(EventLog::PropertyMedal, Medal);
    EventLog::LogEvent("medal_gain", usage, count);
    GameProgress::SetMedal(Medal);
    OnMedalChange.RaiseGuarded(Medal);
    return true;
}

int ShopData::Energy() const {
    return ABTest::SimpleStyle() ? maxEnergy() : LocalIntSave::GetInt(Srv::energy);
}

void ShopData::SetEnergy(int energy) {
    if (!ABTest::SimpleStyle()) EventLog::SetPlayerInfo(EventLog::PropertyEnergy, energy);
    LocalIntSave::SetInt(Srv::energy, energy);
}

int ShopData::maxEnergy() {
    // At least 1, so a configured 0 does not leave the player unable to hold energy.
    return std::max(1, ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::EnergyMax));
}

int ShopData::timePerEnergy() {
    constexpr int year = 365 * 86400;
    // RecoverEnergy divides by this, so it must not be 0. The upper end keeps the sum with the
    // present time within an int.
    return std::clamp(ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::EnergyRecoveryTime), 1, year);
}

int ShopData::NextAddenergyTime() const {
    return LocalIntSave::GetInt(Srv::next_addenergy_time);
}

void ShopData::SetNextAddenergyTime(int time) {
    LocalIntSave::SetInt(Srv::next_addenergy_time, time);
}

int ShopData::InfinitEnergyTime() const {
    return LocalIntSave::GetInt(Srv::infinit_energy_time);
}

bool ShopData::InfiniteEnergy() const {
    return PZ::Utils::GetUtcTime() < InfinitEnergyTime();
}

bool ShopData::UseEnergy() {
    const bool isEndless = InfiniteEnergy();
    EventLog::LogEvent("use_energy", "infinite", isEndless ? 1 : 0);
    if (isEndless) return true;
    const int energy = Energy();
    if (energy < 1) return false;
    // Only the step down from full starts the clock; below that it already runs and must not be
    // put back. Full at time 1000 with 600 seconds per point, the next one is due at 1600.
    if (energy == maxEnergy())
        LocalIntSave::SetInt(Srv::next_addenergy_time, PZ::Utils::GetUtcTime() + timePerEnergy());
    SetEnergy(energy - 1);
    return true;
}

void ShopData::AddEnergy(int count, std::string_view usage) {
    SetEnergy(Energy() + count);
    EventLog::LogEvent("energy_add", usage, count);
}

void ShopData::GainInfinitEnergy(int seconds, std::string_view usage) {
    // Starts from the later of the old end and now: with now at 4000 and 60 seconds, an end of
    // 5000 becomes 5060, and an expired 3000 becomes 4060. The sum has 64 bits and is capped
    // before it is stored as an int.
    const int64_t end = int64_t{std::max(InfinitEnergyTime(), PZ::Utils::GetUtcTime())} + seconds;
    LocalIntSave::SetInt(Srv::infinit_energy_time, static_cast<int>(std::min<int64_t>(end, INT32_MAX)));
    // Only fills up, so energy beyond the maximum stays.
    if (Energy() < maxEnergy()) SetEnergy(maxEnergy());
    EventLog::LogEvent("energy_infinite", usage, seconds);
}

void ShopData::RecoverEnergy() {
    const int now = PZ::Utils::GetUtcTime(), latest = now + timePerEnergy();
    // No point can be further off than one interval. Without this, a clock that was set back would
    // stop the growth until the old time came round again.
    if (NextAddenergyTime() > latest) SetNextAddenergyTime(latest);   // the clock was ahead
    const int due = NextAddenergyTime();
    if (due > now) return;
    // The point that is due counts as well, hence + 1. With 1 of 5, due at 1000, now 2300 and 600
    // seconds per point, 1300 / 600 + 1 gives 3. Energy becomes 4 and the next point is due at
    // 1000 + 3 * 600 = 2800. Energy above the maximum gains 0.
    const int gain = std::max(0, std::min(maxEnergy() - Energy(), (now - due) / timePerEnergy() + 1));
    const int energy = Energy() + gain;
    // By whole intervals, so that the rest of a begun one is kept.
    LocalIntSave::SetInt(Srv::next_addenergy_time, energy == maxEnergy() ? 0 : due + gain * timePerEnergy());
    SetEnergy(energy);
    EventLog::LogEvent("energy_add", "time", gain);
}
