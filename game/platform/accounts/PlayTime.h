#pragma once

#include <optional>

#include "game/foundation/Singleton.h"

/// Limits for the edition that wants a real name: a guest has an hour in 15 days, a minor an hour and a half
/// a day, between 8:00 and 21:59. No edition starts `LoopCheckTime` yet.
class PlayTime : public MonoSingleton<PlayTime> {
public:
    rt::Routine LoopCheckTime();   // once a second, for ever
    void CheckTime();

    static bool MayMinorsPlayNow();
    // Seconds
    static int LeftForGuest();
    static int LeftForAccount();

    std::optional<bool> IsAdult;   // none: a guest

private:
    void Initial() override { Owner().Persist(); }
    void RefreshRemainTimeForGuest();
    void RefreshRemainTime();
    void Charge(const std::string& key, int allowance, const char* timeUpTip);
    void Block(const char* tip);

    int lastPlayTime = 0;    // seconds since the start, at the last check
    bool restrict = false;   // a tip that blocks has been shown in this run
};
