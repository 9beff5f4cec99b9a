#include "runtime/ui/PointerEvents.h"

#include <algorithm>
#include <map>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/Panels.h"

namespace rt {
namespace {

// Seconds
constexpr double longestRow = 3;   // after which nobody waits for what his press has opened
constexpr double timeToSee = 0.5;
constexpr double doubleClick = 0.55;   // by mouse its halves lie up to half a second apart
constexpr double impatience = 0.8;     // of who clicks again, since the game was slow to show anything
constexpr double rest = 1.5;           // who goes through pages clicks about once a second
constexpr double timeToMeanIt = 3;     // by then whoever still clicks there wants what he sees
constexpr double nextPage = 0.35;      // from one X to that of the page below, which needs no reading
constexpr double timeToSeeX = 0.2;

/// Where the last press counted, and what lies there since.
struct PressedPlace {
    Ref<Object> meant, shown;   // none: nothing that takes a click
    Ref<Object> nextX;          // that of the page below the one whose X was meant
    Vec2 position;
    double time = 0;   // s, without what long frames take: a press may have waited for the end of one
    double pressed = -1, shownSince = 0;
    double tapped = -1;          // also by a press that did not count
    double pause = longestRow;   // before the last press, when it meant the same control
};

struct PointerState {
    std::map<int, PointerEvent> fingers;
    PressedPlace place;
    Ref<Object> selected;
    Ref<Object> hovered;
    Vec2 mouse{-1, -1};
};
Static<PointerState> pointerState;

template <class Handler>
Object* FindHandler(Object* from) {
    for (Object* object = from; object; object = object->Parent())
        for (Component* component : object->Components())
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component)) return object;
    return nullptr;
}

/// Every handler on the object gets the event; one that fails does not stop the others.
template <class Handler, class Call>
void Send(const Ref<Object>& target, const Call& call) {
    if (!target) return;
    std::vector<Ref<Component>> chosen;   // beforehand: a button that hides itself still makes its sound
    for (Component* component : target->Components())
        if (component->IsActiveAndEnabled()) chosen.emplace_back(component);
    for (const Ref<Component>& component : chosen) {
        auto* handler = dynamic_cast<Handler*>(component.Get());
        if (!handler) continue;
        try {
            call(*handler);
        } catch (...) {
            detail::LogListenerError();
        }
    }
}

void Find(PointerEvent& event) {
    const auto hits = PointerEvents::HitsAt(event.position);
    event.hit = hits.empty() ? nullptr : &hits.front()->Owner();
}

Object* ClickTargetAt(Vec2 position) {
    const auto hits = PointerEvents::HitsAt(position);
    return hits.empty() ? nullptr : FindHandler<PointerClickHandler>(&hits.front()->Owner());
}

bool IsRowOver(const PressedPlace& place) {
    return place.pressed < 0 || place.time - place.tapped > longestRow;
}

void WatchPressedPlace() {
    PressedPlace& place = pointerState->place;
    place.time += std::min(Clock::UnscaledDeltaTime(), 0.1f);
    if (Input::WentDown(Key::Back)) place.pressed = -1;   // he goes on by will, not by the row
    if (IsRowOver(place)) return;
    Object* now = ClickTargetAt(place.position);
    if (place.shown == now) return;
    place.shown = now;
    place.shownSince = place.time;
}

bool IsX(const Object* object) {
    const auto* control = object ? object->Get<Control>() : nullptr;
    return control && control->closes;
}

/// Of a page that lies covered there, and not of one that a close will bring.
Object* FindNextX(const PointerEvent& event, const Object* first) {
    if (!IsX(first)) return nullptr;
    for (const Ref<Object>& hit : event.found)
        if (Object* object = FindHandler<PointerClickHandler>(hit.Get()); object != first && IsX(object))
            return object;
    return nullptr;
}

/// Whoever presses one place again means what he has seen there, not what has just come under his finger.
bool IsStrayTap(const PointerEvent& event, Object* target) {
    const float fingertip = 4 * PointerEvents::DragThreshold();
    PressedPlace& place = pointerState->place;
    const double now = place.time;
    const bool goesOn = !IsRowOver(place) && Length(event.position - place.position) < fingertip;
    const auto* control = target ? target->Get<Control>() : nullptr;
    const bool goesBack = target && place.nextX == target;
    const bool isUnseen = goesOn && place.shown != place.meant &&
                          (now - place.pressed < (goesBack ? nextPage : impatience) ||
                           now - place.shownSince < (goesBack ? timeToSeeX : timeToSee));
    place.pause = goesOn && place.meant == target ? now - place.tapped : longestRow;
    const bool paysUnseen =
        control && control->costs && (PointerEvents::IsDoubleClick() || control->AwaitsRest());
    place.tapped = now;
    if (isUnseen || paysUnseen) return true;
    place.meant = place.shown = target;
    place.nextX = FindNextX(event, target);
    place.position = event.position;
    place.pressed = now;
    return false;
}

void Press(PointerEvent& event) {
    event.pressPosition = event.position;
    for (const UiGraphic* hit : PointerEvents::HitsAt(event.position)) event.found.emplace_back(hit->Owner());
    event.dragged = FindHandler<DragHandler>(event.hit.Get());
    Send<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.PotentialDrag(event); });
    Object* clicked = FindHandler<PointerClickHandler>(event.hit.Get());
    const bool isStray = IsStrayTap(event, clicked);
    if (!isStray && event.mayClick) {
        event.clickTarget = clicked;
        event.pressed = FindHandler<PointerDownHandler>(event.hit.Get());
        if (!event.pressed) event.pressed = clicked;
    }

    Object* selectable = FindHandler<SelectHandler>(event.hit.Get());
    if (!isStray && selectable != PointerEvents::Selected()) PointerEvents::Select(selectable);
    Send<PointerDownHandler>(event.pressed, [&](PointerDownHandler& handler) { handler.PointerDown(event); });
}

void LetGo(PointerEvent& event) {
    Send<PointerUpHandler>(event.pressed, [&](PointerUpHandler& handler) { handler.PointerUp(event); });
    event.pressed = nullptr;
}

void Move(PointerEvent& event) {
    if (!event.dragged) return;
    if (!event.isDragging) {
        if (Length(event.position - event.pressPosition) < PointerEvents::DragThreshold()) return;
        event.isDragging = true;
        pointerState->place.pressed = -1;       // he looks for what a list brings there
        if (event.dragged != event.pressed) {   // a list moves under a button: no click
            LetGo(event);
            event.mayClick = false;
        }
        Send<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.BeginDrag(event); });
    }
    Send<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.Drag(event); });
}

/// What is pressed may sink away from under a finger at its edge. Only what has come over it since takes the
/// click away.
bool IsStillOnTarget(const PointerEvent& event) {
    if (event.clickTarget == FindHandler<PointerClickHandler>(event.hit.Get())) return true;
    return Length(event.position - event.pressPosition) < PointerEvents::DragThreshold() &&
           (!event.hit || std::ranges::count(event.found, event.hit) > 0);
}

void Release(PointerEvent& event, bool isCancelled) {
    LetGo(event);
    if (!isCancelled && event.mayClick && event.clickTarget && IsStillOnTarget(event))
        Send<PointerClickHandler>(event.clickTarget,
                                  [&](PointerClickHandler& handler) { handler.PointerClick(event); });
    if (event.isDragging)
        Send<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.EndDrag(event); });
}

void Follow(const Touch& touch) {
    if (touch.phase == Touch::Phase::Began) pointerState->fingers[touch.id] = PointerEvent{};
    const auto found = pointerState->fingers.find(touch.id);
    if (found == pointerState->fingers.end()) return;
    PointerEvent event = found->second;   // a handler may end the game's state
    event.id = touch.id;
    event.movement = touch.phase == Touch::Phase::Began ? Vec2{} : touch.position - event.position;
    event.position = touch.position;
    Find(event);
    Input::SetOverUi(touch.id, event.hit || Panels::Covers(event.position));

    switch (touch.phase) {
        case Touch::Phase::Began:
            Press(event);
            break;
        case Touch::Phase::Moved:
        case Touch::Phase::Stationary:
            if (event.movement != Vec2{}) Move(event);
            break;
        case Touch::Phase::Ended:
        case Touch::Phase::Cancelled:
            if (event.movement != Vec2{}) Move(event);
            Release(event, touch.phase == Touch::Phase::Cancelled);
            pointerState->fingers.erase(touch.id);
            return;
    }
    pointerState->fingers[touch.id] = event;
}

void FollowMouse() {
    const Vec2 mouse = Input::Pointer();
    if (mouse == pointerState->mouse || !Input::Touches().empty()) return;
    pointerState->mouse = mouse;
    const auto hits = PointerEvents::HitsAt(mouse);
    Object* now = hits.empty() ? nullptr : FindHandler<HoverHandler>(&hits.front()->Owner());
    if (pointerState->hovered == now) return;
    Send<HoverHandler>(pointerState->hovered, [](HoverHandler& handler) { handler.PointerExit(); });
    pointerState->hovered = now;
    Send<HoverHandler>(pointerState->hovered, [](HoverHandler& handler) { handler.PointerEnter(); });
}

void FollowBackKey() {
    if (!pointerState->selected) return;
    for (Component* component : pointerState->selected->Components()) {
        const auto* handler = dynamic_cast<SelectHandler*>(component);
        if (handler && component->IsActiveAndEnabled() && handler->EndsByBackKey() && Input::TakeBack())
            return PointerEvents::Select(nullptr);
    }
}

void FollowWheel() {
    const float notches = Input::Wheel();
    if (notches == 0) return;
    pointerState->place.pressed = -1;
    PointerEvent event;
    event.position = Input::Pointer();
    event.scroll = notches;
    Find(event);
    Send<ScrollHandler>(FindHandler<ScrollHandler>(event.hit.Get()),
                        [&](ScrollHandler& handler) { handler.Scroll(event); });
}

}   // namespace

std::vector<UiGraphic*> PointerEvents::HitsAt(Vec2 screenPoint) {
    std::vector<UiGraphic*> hits;
    // Beside the picture no window covers what a list has scrolled out of it
    const Vec2 screen = Canvas::ScreenSize();
    const float beside = Screen::ShowsWorld() ? Screen::Current().Beside() : 0;
    const bool isOutside = screenPoint.x < -beside || screenPoint.y < 0 ||
                           screenPoint.x > screen.x + beside || screenPoint.y > screen.y;
    if (isOutside || Panels::Covers(screenPoint)) return hits;
    const auto canvases = Canvas::All();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        const auto own = (*canvas)->HitsAt(screenPoint);
        hits.insert(hits.end(), own.begin(), own.end());
    }
    return hits;
}

Object* PointerEvents::Selected() {
    return pointerState->selected.Get();
}

void PointerEvents::Select(Object* object) {
    const Ref<Object> before = pointerState->selected;
    if (before == object) return;
    Send<SelectHandler>(before, [](SelectHandler& handler) { handler.Deselected(); });
    pointerState->selected = object;
    Send<SelectHandler>(pointerState->selected, [](SelectHandler& handler) { handler.Selected(); });
}

bool PointerEvents::IsDoubleClick() {
    return pointerState->place.pause < doubleClick;
}

bool PointerEvents::IsBusyHand() {
    return pointerState->place.pause < rest;
}

bool PointerEvents::IsUnderBusyHand(const Object& object) {
    const PressedPlace& place = pointerState->place;
    const double seen = place.time - place.shownSince;
    return !IsRowOver(place) && place.shown == &object && place.meant != &object &&
           (seen < timeToSee || (place.time - place.tapped < rest && seen < timeToMeanIt));
}

float PointerEvents::DragThreshold() {
    return std::max(10.f, Profile::Current().dpi / 16);
}

void PointerEvents::Process() {
    WatchPressedPlace();
    const auto now = Input::Touches();
    const std::vector<Touch> touches(now.begin(), now.end());
    for (const Touch& touch : touches) Follow(touch);
    FollowMouse();
    FollowWheel();
    FollowBackKey();
}

}   // namespace rt
