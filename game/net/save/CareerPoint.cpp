#include "game/net/save/CareerPoint.h"

#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"

CareerPoint CareerPoint::Of(const Srv::AllSettings& save) {
    const auto& numbers = save.localdata().easyint();
    const auto begun = numbers.find(saveKey::installDate);
    return {save.syncdata().progress(), begun == numbers.end() ? 0 : begun->second};
}
