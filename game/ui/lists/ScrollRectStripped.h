#pragma once

#include "runtime/ui/ScrollView.h"

namespace PZ {

/// The scroll view of the career map: no bars, and a fling that loses half its speed in a second.
class ScrollRectStripped : public rt::ScrollView {
public:
    ScrollRectStripped() { slowing = 0.5f; }

    void StopMovement() { Stop(); }
    bool hScrollingNeeded() const { return Hidden().x > 0.01f; }
    bool vScrollingNeeded() const { return Hidden().y > 0.01f; }

    /// 0 = left or bottom. A fling along that axis ends, unless the content stands there already.
    void SetHorizontalNormalizedPosition(float value) { SetNormalizedPosition(value, &rt::Vec2::x); }
    void SetVerticalNormalizedPosition(float value) { SetNormalizedPosition(value, &rt::Vec2::y); }

private:
    rt::Vec2 Hidden() const;   // by how much the content exceeds the window
    void SetNormalizedPosition(float value, float rt::Vec2::*axis);
};

}   // namespace PZ
