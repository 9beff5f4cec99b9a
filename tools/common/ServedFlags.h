#pragma once

#include <string>

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Asset.h"

/// Gives the game its flags as a player gets them, but for what changes with the month.
inline void ServeFlags() {
    for (const std::string& line : rt::Split(rt::ReadContentText("data/remote_values.txt"), '\n'))
        if (const size_t mark = line.find('=');
            mark != line.npos && !line.starts_with('#') && line.find('{') == line.npos)
            PZ::ABTest::SetRemoteValue(line.substr(0, mark), line.substr(mark + 1));
}
