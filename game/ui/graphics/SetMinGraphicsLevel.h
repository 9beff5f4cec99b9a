#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Raises the graphics of a screen that needs it. The last one to go puts back what was before the first.
class SetMinGraphicsLevel : public rt::Component {
public:
    static void Describe(rt::Fields<SetMinGraphicsLevel>& saved) {
        saved("qualityLevel", &SetMinGraphicsLevel::qualityLevel);
    }

private:
    void Enabled() override;
    void Disabled() override;

    int qualityLevel = 0;
};
