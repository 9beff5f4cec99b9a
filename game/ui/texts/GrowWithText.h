#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Makes its label, and the paper that it stands on, higher when the words need it. Beyond `most` they
/// shrink.
class GrowWithText : public rt::Component {
public:
    static void Describe(rt::Fields<GrowWithText>& saved) { saved("most", &GrowWithText::most); }

private:
    void LateUpdate() override;

    float most = 800;   // canvas units, like the next
    float grown = 0;
    std::string measured;
};
