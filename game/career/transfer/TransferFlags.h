#pragma once

#include "game/foundation/data/Numbers.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"

/// The flags that only transfers read, and that need the career's progress besides their text.
namespace TransferFlags {

/// Always, never, or from a progress on.
inline bool RecommendMotherClub() {
    const std::string text = PZ::ABTest::ReadFromPrefs(PZ::ABTest::CONFIG_NAME::RecommendMotherClub);
    int from = 0;
    return text == "true" || (Common::IntUS::TryParse(text, from) && GameProgress::Progress() >= from);
}

/// Transfers are reported between two matches, both left out.
inline bool RemoteTransfer() {
    const auto bound = [](int part) {
        return PZ::ABTest::IntPart(PZ::ABTest::CONFIG_NAME::RemoteTransfer, ';', 2, part, 0);
    };
    return bound(0) < GameProgress::Progress() && GameProgress::Progress() < bound(1);
}

}   // namespace TransferFlags
