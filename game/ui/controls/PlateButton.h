#pragma once

#include <utility>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiPlate.h"

/// A button as a piece of paper on its hard shadow: held or chosen, it sits where the shadow was; switched
/// off, only its outline is left. Sits beside the button and moves the plate below it, which carries words
/// and icon.
class PlateButton : public rt::Component {
public:
    static void Describe(rt::Fields<PlateButton>& saved);

    /// The one of several that is shown now, like a tab, or one that has been used up and still works. It
    /// keeps its look also while it takes no taps.
    void SetChosen(bool chosen);

private:
    void Created() override;
    void LateUpdate() override;
    void Colour();

    rt::Ref<rt::UiPlate> plate;
    bool isChosen = false;

    rt::Vec2 home;
    float drop = 0;
    rt::Color ink;
    std::vector<std::pair<rt::Ref<rt::UiGraphic>, rt::Color>> contents;   // with their own inks
    float depth = 0;                                                      // 0 = at rest, 1 = on its shadow
    bool isOff = false;
};
