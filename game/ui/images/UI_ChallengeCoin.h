#pragma once

#include <memory>

#include "runtime/scene/Component.h"
#include "runtime/ui/Sprite.h"

/// Gives the image beside it the coin of the daily challenge that runs. Without the events' pack the
/// template's own sprite stays.
class UI_ChallengeCoin : public rt::Component {
public:
    /// None until the pack has arrived.
    static std::shared_ptr<rt::Sprite> Today();

private:
    void Created() override;
};
