#pragma once

#include <string>
#include <string_view>

namespace Srv {
class SyncData;
enum IntUsage : int;
}   // namespace Srv

/// Views of the save: typed access to one part, without state of their own. They look up the record at every
/// call, because a load, a reset or a copy from elsewhere replaces it whole. A setter marks the save as
/// changed when the value differs, and the autosave writes it soon after. Main thread only.
///
/// This is the part that the server backs up.
class SyncDataBase {
public:
    static int GoldCoinDailyTimestamp();
    static void SetGoldCoinDailyTimestamp(int value);
    static int GoldCoinDailyProgress();
    static void SetGoldCoinDailyProgress(int value);

    static Srv::SyncData& Data();

protected:
    static void MarkDirty(bool same);
};

/// Counters by slot. A short list is filled up with the defaults at first use.
class SyncIntData : public SyncDataBase {
public:
    /// 0 for a slot that does not exist.
    static int GetInt(Srv::IntUsage slot);
    static void SetInt(Srv::IntUsage slot, int value);
};

class GoldCoinData : public SyncDataBase {
public:
    static int Count();
    static void SetCount(int count);
};

/// Tickets that pay for a rewind or stand in for a video.
class RewindCoinData : public SyncDataBase {
public:
    static int Count();
    /// A gain is reported.
    static void SetCount(int count);
};

class VersionData : public SyncDataBase {
public:
    static std::string InstallVersion();   // of the game that made this save
    static void SetInstallVersion(std::string_view version);
};
