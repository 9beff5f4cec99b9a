#pragma once

#include "runtime/scene/Component.h"

/// The hero from the thighs up, in his nation's kit and a pose, on the raw image of its object.
class SpecialPic : public rt::Component {
public:
    static void Describe(rt::Fields<SpecialPic>& saved) { saved("pose", &SpecialPic::pose); }

    /// The picture may come some frames later; until the first one the image is not drawn.
    void Refresh();

private:
    int pose = 6;   // hands on his hips
};
