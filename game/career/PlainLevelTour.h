#pragma once

#include "runtime/scene/Component.h"

/// Stands in the scene "LevelTour" until there is a career map: whenever no window is open it offers the next
/// match, and starts it.
class PlainLevelTour : public rt::Component {
private:
    void Enabled() override;
    void Update() override;
    void OfferNextMatch();
    void OnLevelStart();

    float emptySeconds = 0;   // without a window
};
