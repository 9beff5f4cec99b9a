/*
 * Turns an item's place into the scroll position that brings its middle to the window's middle,
 * then sets it at once or animates to it. `Init` has to run before, as it fills in scroll view,
 * window and content; a start item waits for `LateUpdate`.
 */
#include "game/ui/lists/ScrollViewNevigation.h"

#include <utility>

#include "runtime/scene/Fields.h"

void ScrollViewNevigation::Describe(rt::Fields<ScrollViewNevigation>& saved) {
    saved("scrollRect", &ScrollViewNevigation::scrollRect);
    saved("viewport", &ScrollViewNevigation::viewport);
    saved("content", &ScrollViewNevigation::content);
    saved("delay", &ScrollViewNevigation::delay);
    saved("start", &ScrollViewNevigation::start);
}

void ScrollViewNevigation::Init() {
    if (!scrollRect) scrollRect = Get<rt::ScrollView>();
    if (!viewport) viewport = scrollRect->window ? scrollRect->window.Get() : scrollRect->Get<rt::UiBox>();
    if (!content) content = scrollRect->content;
}

rt::Vec3 ScrollViewNevigation::ConvertLocalPosToWorldPos(const rt::UiBox& box) {
    const auto corners = box.WorldCorners();
    return (corners[0] + corners[2]) / 2;
}

rt::Vec2 ScrollViewNevigation::PositionFor(const rt::UiBox& item) const {
    const rt::Vec2 away = viewport->WorldToLocal(ConvertLocalPosToWorldPos(item)) - viewport->Area().Center();
    // An item 200 units right of the middle, with 1000 hidden, raises the position from 0.3 to
    // 0.5. Near the ends the clamp wins and the item stays off the middle; an axis with nothing
    // hidden keeps its position.
    const rt::Vec2 now = scrollRect->Position(), hidden = content->Size() - viewport->Size();
    return {hidden.x > 0 ? rt::Clamp01(now.x + away.x / hidden.x) : now.x,
            hidden.y > 0 ? rt::Clamp01(now.y + away.y / hidden.y) : now.y};
}

void ScrollViewNevigation::NevigateImmed(const rt::UiBox& item) {
    scrollRect->SetPosition(PositionFor(item));
}

rt::Tween ScrollViewNevigation::Nevigate(const rt::UiBox& item, float seconds) {
    scrollRect->Stop();   // of a fling
    return rt::Animate(*scrollRect, &rt::ScrollView::Position, &rt::ScrollView::SetPosition,
                       PositionFor(item), seconds);
}

bool ScrollViewNevigation::IsInSight(const rt::UiBox& item) const {
    return viewport->Area().Contains(viewport->WorldToLocal(ConvertLocalPosToWorldPos(item)));
}

void ScrollViewNevigation::LateUpdate() {
    // A set `delay` uses up one call and is cleared by it; the next call scrolls. The start item
    // is emptied too, so it acts once.
    if (!std::exchange(delay, false) && start) NevigateImmed(*std::exchange(start, {}));
}
