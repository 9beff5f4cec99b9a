#pragma once

#include <utility>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/WindowShape.h"

/// On a plate that comes out of the screen's edge. A wide window has none there: the plate loses what only
/// led to it.
class FromTheEdge : public rt::Component {
public:
    static void Describe(rt::Fields<FromTheEdge>& saved) { saved("way", &FromTheEdge::way); }

private:
    void Created() override {
        rt::WindowShape::Changed().Add(this, &FromTheEdge::Follow);
        Follow();
    }
    void Follow() {
        const float now = rt::Canvas::IsWide() ? way : 0, more = now - std::exchange(cut, now);
        if (more == 0) return;
        rt::UiBox& box = rt::UiBox::Of(Owner());
        const bool fromLeft = box.AnchorMin().x < 0.5f;
        box.SetOffsets(box.OffsetMin() + rt::Vec2{fromLeft ? more : 0, 0},
                       box.OffsetMax() - rt::Vec2{fromLeft ? 0 : more, 0});
    }

    float way = 0;   // units
    float cut = 0;
};
