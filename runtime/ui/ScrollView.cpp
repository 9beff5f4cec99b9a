/*
 * Moves a content box behind a window by drag, wheel or code, and lets it glide on or spring back
 * afterwards. Drag and Scroll place the content directly, while LateUpdate measures the speed
 * during a drag and spends it once the finger is gone. Overhang is the shared rule for the edges,
 * and MoveTo keeps the axes that may not move. Listeners hear of a change through TellMoves, which
 * compares with the last areas told.
 */
#include "runtime/ui/ScrollView.h"

#include <cmath>

#include "runtime/core/Clock.h"
#include "runtime/scene/Fields.h"

namespace rt {
namespace {

constexpr float slowest = 30;   // units a second: half a pixel in a frame

/// The further beyond the edge, the harder it pulls.
float Rubber(float over, float room) {
    // The result stays below `room`, however far the finger goes. With a room of 550, 100 beyond
    // the edge becomes 50, and 1000 becomes 275.
    return (1 - 1 / (std::abs(over) * 0.55f / room + 1)) * room * (over < 0 ? -1.f : 1.f);
}

}   // namespace

void ScrollView::Describe(Fields<ScrollView>& saved) {
    saved("content", &ScrollView::content);
    saved("window", &ScrollView::window);
    saved("movesAcross", &ScrollView::movesAcross);
    saved("movesUp", &ScrollView::movesUp);
    saved("edges", &ScrollView::edges);
    saved("hasInertia", &ScrollView::hasInertia);
    saved("slowing", &ScrollView::slowing);
    saved("elasticity", &ScrollView::elasticity);
    saved("acceleration", &ScrollView::acceleration);
    saved("wheelStep", &ScrollView::wheelStep);
}

/// The content's rectangle in the window's coordinates.
Rect ScrollView::ContentArea() const {
    const auto corners = content->WorldCorners();
    const Vec2 low = Window().WorldToLocal(corners[0]), high = Window().WorldToLocal(corners[2]);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

/// How far the content would have to come back after that step.
Vec2 ScrollView::Overhang(Vec2 step) const {
    if (edges == Edges::Free) return {};
    const Rect room = Window().Area(), area = ContentArea();
    const auto back = [](float low, float high, float roomLow, float roomHigh, bool fromTop) {
        // Content that fits has one resting place: at the top, or at the left for the across axis.
        if (high - low <= roomHigh - roomLow)
            return fromTop ? roomHigh - high : roomLow - low;   // smaller than the window
        // Larger content can leave a gap at one end only. In a window from 0 to 500, content from
        // -350 to 450 has to come back by 50.
        if (low > roomLow) return roomLow - low;
        if (high < roomHigh) return roomHigh - high;
        return 0.f;
    };
    return {movesAcross ? back(area.x + step.x, area.Right() + step.x, room.x, room.Right(), false) : 0,
            movesUp ? back(area.y + step.y, area.Top() + step.y, room.y, room.Top(), true) : 0};
}

void ScrollView::MoveTo(Vec2 place) {
    const Vec2 now = content->AnchoredPosition();
    if (!movesAcross) place.x = now.x;
    if (!movesUp) place.y = now.y;
    if (place != now) content->SetAnchoredPosition(place);
}

Vec2 ScrollView::Position() const {
    if (!content) return {};
    const Rect room = Window().Area(), area = ContentArea();
    // 0 is left or bottom, 1 is right or top. Content 800 wide in a window of 500 hides 300; moved
    // left by 150 it stands at 0.5. When nothing is hidden the answer is just 0 or 1.
    const auto share = [](float start, float hidden) {
        return hidden <= 0 ? (start > 0 ? 1.f : 0.f) : start / hidden;
    };
    return {share(room.x - area.x, area.width - room.width),
            share(room.y - area.y, area.height - room.height)};
}

void ScrollView::SetPosition(Vec2 value) {
    if (!content) return;
    const Rect room = Window().Area(), area = ContentArea();
    const Vec2 hidden{area.width - room.width, area.height - room.height};
    const Vec2 step{room.x - value.x * hidden.x - area.x, room.y - value.y * hidden.y - area.y};
    // An axis with nothing hidden stays where it is, whatever value is asked for.
    MoveTo(content->AnchoredPosition() + Vec2{hidden.x > 0 ? step.x : 0, hidden.y > 0 ? step.y : 0});
    TellMoves();
}

/// A touch stops it. While it glides nobody can aim at what it carries, so that touch does nothing else.
void ScrollView::PotentialDrag(PointerEvent& event) {
    // Test the speed before it is cleared. The press reads `mayClick` right after this call.
    if (Length(velocity) > slowest) event.mayClick = false;
    velocity = {};
}

void ScrollView::BeginDrag(PointerEvent& event) {
    if (!content) return;
    isDragging = true;
    // Measured where the drag began, not where the finger came down, so the content does not jump
    // by the drag threshold.
    dragStart = Window().PixelToLocal(event.position);
    contentStart = content->AnchoredPosition();
}

void ScrollView::Drag(PointerEvent& event) {
    if (!isDragging || !content) return;
    const Vec2 at = Window().PixelToLocal(event.position);
    // Counted from the start of the drag, so the damping at the edge does not add up from event to
    // event.
    Vec2 place = contentStart + at - dragStart;
    const Vec2 over = Overhang(place - content->AnchoredPosition());
    // First back to the edge, then beyond it again by the damped part. Hard edges stop after the
    // first step.
    place += over;
    if (edges == Edges::Elastic) {
        const Vec2 room = Window().Size();
        if (over.x != 0) place.x -= Rubber(over.x, room.x);
        if (over.y != 0) place.y -= Rubber(over.y, room.y);
    }
    MoveTo(place);
}

void ScrollView::EndDrag(PointerEvent&) {
    isDragging = false;
}

/// A row inside a list leaves the wheel to that: by wheel one reads on, downwards.
void ScrollView::Scroll(PointerEvent& event) {
    ScrollView* list = movesUp || !Owner().Parent() ? nullptr : Owner().Parent()->GetAbove<ScrollView>();
    if (list && list->movesUp) return list->Scroll(event);
    if (!content) return;
    const float step = -event.scroll * wheelStep;
    const Vec2 place = content->AnchoredPosition() + (movesUp ? Vec2{0, step} : Vec2{-step, 0});
    // The wheel stops at the edge, even an elastic one.
    MoveTo(place + Overhang(place - content->AnchoredPosition()));
}

void ScrollView::Glide(float seconds) {
    const Vec2 over = Overhang({});
    if (over == Vec2{} && velocity == Vec2{}) return;
    Vec2 place = content->AnchoredPosition();
    const auto glide = [&](float& at, float& speed, float beyond) {
        if (edges == Edges::Elastic && beyond != 0) {
            // The spring takes over the glide's speed and changes it, so the turn at the edge is
            // smooth.
            at = SmoothDamp(at, at + beyond, speed, elasticity, seconds);
        } else if (hasInertia) {
            // `slowing` is the share of speed left after a second, whatever the frame rate: at
            // 0.25, half a second leaves 0.5.
            speed *= std::pow(slowing, seconds);
            at += speed * seconds;
            if (std::abs(speed) < slowest) speed = 0;
        } else {
            speed = 0;
        }
        if (std::abs(speed) < 1) speed = 0;
    };
    glide(place.x, velocity.x, over.x);
    glide(place.y, velocity.y, over.y);
    // Also brings content back that has no speed, for instance after it has shrunk.
    if (edges == Edges::Hard) place += Overhang(place - content->AnchoredPosition());
    MoveTo(place);
}

void ScrollView::LateUpdate() {
    if (!content) return;
    const float seconds = Clock::UnscaledDeltaTime();
    if (seconds > 0 && !isDragging) Glide(seconds);
    // Moves part of the way to the newest speed: 0.02 s at an acceleration of 10 gives a fifth. A
    // finger that rests before it lifts thus lets the speed die down. It needs `lastPlace` from
    // the frame before, so TellMoves comes after.
    if (seconds > 0 && isDragging && hasInertia)
        velocity = Lerp(velocity, (content->AnchoredPosition() - lastPlace) / seconds,
                        Clamp01(seconds * acceleration));
    TellMoves();
}

void ScrollView::Disabled() {
    // A disabled component is not sent EndDrag, and a drag left open would keep it from gliding
    // later.
    velocity = {};
    isDragging = false;
}

void ScrollView::TellMoves() {
    const Rect area = ContentArea();
    const Vec2 room = Window().Size();
    lastPlace = content->AnchoredPosition();
    if (area == lastArea && room == lastWindow) return;
    // Stored before listeners are told: one that calls SetPosition comes back here, and must be
    // compared with the new areas.
    lastArea = area;
    lastWindow = room;
    Moved.RaiseGuarded(Position());
}

}   // namespace rt
