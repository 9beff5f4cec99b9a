#pragma once

#include "runtime/scene/Component.h"

namespace PZ {

/// On a plate that lies over the picture of a match. While the ball flies behind it one sees through it.
class SeeThrough : public rt::Component {
private:
    void LateUpdate() override;
    bool HidesBall() const;

    float share = 1;        // of its opacity, now
    float sinceBall = 10;   // s
};

}   // namespace PZ
