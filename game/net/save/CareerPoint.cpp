/*
 * Reads three numbers from a save without changing it; a missing key gives 0, which for the first
 * day means that IsReachedBy accepts any career.
 */
#include "game/net/save/CareerPoint.h"

#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"

CareerPoint CareerPoint::Of(const Srv::AllSettings& save) {
    const auto& numbers = save.localdata().easyint();
    const auto number = [&](const char* key) {
        const auto found = numbers.find(key);
        return found == numbers.end() ? 0 : found->second;
    };
    return {save.syncdata().progress(), number(saveKey::dailyLoginCount), number(saveKey::installDate)};
}
