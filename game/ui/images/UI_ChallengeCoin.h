#pragma once

#include "runtime/scene/Component.h"

/// Gives the image beside it the coin of the daily challenge that runs. Without the events' pack the
/// template's own sprite stays.
class UI_ChallengeCoin : public rt::Component {
    void Created() override;
};
