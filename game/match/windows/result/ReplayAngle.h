#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// In a wide window a result's page has room for the button that shows the replay from elsewhere: it stands
/// there beside "Next", and no longer on the picture.
class ReplayAngle : public rt::Component {
public:
    static void Describe(rt::Fields<ReplayAngle>& saved) { saved("button", &ReplayAngle::button); }

private:
    void Created() override;
    void Update() override;

    rt::Ref<rt::Button> button;
};
