#pragma once

#include "runtime/tween/Tween.h"
#include "runtime/ui/ScrollView.h"

/// Scrolls an item into the middle of the window.
class ScrollViewNevigation : public rt::Component {   // sic
public:
    static void Describe(rt::Fields<ScrollViewNevigation>& saved);

    /// Fills in what the template has not named.
    void Init();
    void NevigateImmed(const rt::UiBox& item);
    /// With the motions of this frame, or within some seconds.
    rt::Tween Nevigate(const rt::UiBox& item, float seconds = 0);
    /// Whether its middle lies in the window.
    bool IsInSight(const rt::UiBox& item) const;
    /// At the end of this frame, or with `delay` of the next.
    void SetStartPage(rt::UiBox& item) { start = item; }
    static rt::Vec3 ConvertLocalPosToWorldPos(const rt::UiBox& box);   // of its middle

    bool delay = false;

private:
    void Created() override { Init(); }
    void LateUpdate() override;
    rt::Vec2 PositionFor(const rt::UiBox& item) const;

    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::UiBox> viewport, content, start;
};
