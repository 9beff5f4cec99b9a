#pragma once

#include <array>

#include "game/career/map/Strokes.h"
#include "runtime/scene/Component.h"

class UI_ClubSide;

/// Above the last season: there the road ends, at a cup. It has no ink until the last match is won. Then the
/// hero lifts it, in the kit of his last club.
class UI_RoadEnd : public rt::Component {
public:
    static void Describe(rt::Fields<UI_RoadEnd>& saved);

    void Show(bool isReached);
    /// `wayOut`: the road's last curve on the pitch below, from the middle of its upper edge.
    void DrawRoad(const std::array<rt::Vec2, 4>& wayOut);
    /// Of the cup that the hero lifts, above this sheet's foot.
    float CupHeight() const;

private:
    rt::Ref<rt::Object> ahead, reached;
    rt::Ref<UI_Route> lines, linesFinished;   // of either
    rt::Ref<UI_ClubSide> club;
    rt::Ref<rt::UiBox> cup;
    rt::Vec2 foot;   // of the cup: where the road ends
};
