#pragma once

#include "game/net/save/SyncDataBase.h"

namespace Srv {
class BuffData;
}

/// The buff event that runs, and the wins in a row within it.
class BuffSave : public SyncDataBase {
public:
    static int WinCombo();
    static void SetWinCombo(int wins);
    static int BuffConfigId();   // -1: none runs
    static void SetBuffConfigId(int id);
    /// Events are announced once, in the order of their ids.
    static bool HasBuffPrompted(int id);
    static void OnBuffPrompted(int id);

private:
    static Srv::BuffData& Data();
};
