#pragma once

#include "runtime/ui/ScrollView.h"

namespace PZ {

/// The scroll view of the career map: no bars, and a fling that loses half its speed in a second.
class ScrollRectStripped : public rt::ScrollView {
public:
    ScrollRectStripped() { slowing = 0.5f; }

    void StopMovement() { Stop(); }
};

}   // namespace PZ
