/*
 * Turns raw events into one steady picture per frame. The feed queues touch events by finger and
 * collects keys, buttons, wheel and strokes for later; the input step then moves them over in
 * `Devices::NextFrame`, and the touch, key and button getters read that result. Fingers step
 * through their own queues, so a quick tap still gets a frame to begin and one to end. The touches
 * stand in a row, a separate mouse first and holding hands last, and the getters cut their spans
 * from it.
 */
#include "runtime/device/Input.h"

#include <algorithm>
#include <array>
#include <deque>
#include <utility>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Frame.h"

namespace rt {

namespace {

enum class Source { Finger, Mouse };

struct TouchEvent {
    enum class Kind { Down, Move, Up, Cancel };
    Kind kind;
    Vec2 position;
    Source source = Source::Finger;
};

/// One finger, with what it did since it was last looked at.
struct Finger {
    Touch touch;
    std::deque<TouchEvent> waiting;
    bool isDown = false;
    bool mayHold = false;   // it came down at an edge
    bool isHolding = false;
    Source source = Source::Finger;

    /// One step of the waiting events: a beginning and an end each have a frame of their own.
    bool Advance();
};

// A queue of Down, Move, Up takes two calls: the first gives Began at the place of Down, the
// second runs through the rest and gives Ended with the whole movement. False means there is
// nothing to show, so an ended touch is gone a frame later unless a new Down waits.
bool Finger::Advance() {
    const Vec2 before = touch.position;
    // Whatever comes without a beginning is thrown away, such as the cancel that `ReleaseAll`
    // queues for fingers that are up.
    if (!isDown) {
        while (!waiting.empty() && waiting.front().kind != TouchEvent::Kind::Down) waiting.pop_front();
        if (waiting.empty()) return false;
        touch.position = waiting.front().position;
        source = waiting.front().source;
        touch.movement = {};
        touch.phase = Touch::Phase::Began;
        touch.isOverUi = false;
        mayHold = source == Source::Finger && !Screen::IsAwayFromEdges(touch.position);
        isHolding = false;
        waiting.pop_front();
        return isDown = true;
    }
    touch.phase = Touch::Phase::Stationary;
    while (!waiting.empty() && isDown) {
        const TouchEvent event = waiting.front();
        // The Down stays in the queue, so this frame reports the old touch as cancelled and the
        // next one begins the new.
        if (event.kind == TouchEvent::Kind::Down) {   // nobody told how the last touch ended
            touch.phase = Touch::Phase::Cancelled;
            isDown = false;
            break;
        }
        waiting.pop_front();
        if (event.kind != TouchEvent::Kind::Cancel) touch.position = event.position;
        if (event.kind == TouchEvent::Kind::Up) touch.phase = Touch::Phase::Ended;
        if (event.kind == TouchEvent::Kind::Cancel) touch.phase = Touch::Phase::Cancelled;
        isDown = event.kind == TouchEvent::Kind::Move;
    }
    touch.movement = touch.position - before;
    if (isDown && touch.movement != Vec2{}) touch.phase = Touch::Phase::Moved;
    return true;
}

// Events change `next` and readers see `now`, so answers stay constant within a frame. A press and
// release between two frames leave both wentDown and wentUp set with isHeld false, so the press is
// not missed.
template <class E, size_t count>
class Buttons {
public:
    void Down(E button) {
        const auto place = static_cast<size_t>(button);
        // Only a change from up to down counts, so a repeating key does not go down again.
        next[place].wentDown |= !next[place].isHeld;
        next[place].isHeld = true;
    }
    void Up(E button) {
        const auto place = static_cast<size_t>(button);
        next[place].wentUp |= next[place].isHeld;
        next[place].isHeld = false;
    }
    void NextFrame() {
        now = next;
        for (State& state : next) state = {.isHeld = state.isHeld};
    }
    void ReleaseAll() {
        for (size_t place = 0; place < count; ++place) Up(static_cast<E>(place));
    }
    struct State {
        bool isHeld = false, wentDown = false, wentUp = false;
    };
    bool WillBeHeld(E button) const { return next[static_cast<size_t>(button)].isHeld; }
    const State& operator[](E button) const { return now[static_cast<size_t>(button)]; }

private:
    std::array<State, count> now, next;
};

struct Devices {
    Devices() {
        Frame::On(Step::Input, [this] { NextFrame(); });
    }

    Finger& FingerOf(int id);
    void Add(int id, TouchEvent event) { FingerOf(id).waiting.push_back(event); }
    void FindHolding(Finger& newest);
    void NextFrame();

    std::vector<Finger> fingers;   // by id
    std::vector<Touch> touches;
    size_t mouseTouches = 0;   // at the front of `touches`, off the mobile profile
    size_t holding = 0;        // at their end
    Vec2 mouse;
    bool isMouseDown = false;
    Vec2 pointer;
    Buttons<Key, static_cast<size_t>(Key::Count)> keys;
    Buttons<Input::Button, 3> buttons;
    bool isBackTaken = false;
    float wheel = 0, nextWheel = 0;
    std::vector<Stroke> strokes, nextStrokes;
    Rect caret;
};
Static<Devices> devices;

// Keeps `fingers` sorted by id and makes a missing one on the spot. The insert may move the
// others, so a reference lasts only until the next call.
Finger& Devices::FingerOf(int id) {
    const auto place =
        std::find_if(fingers.begin(), fingers.end(), [id](const Finger& f) { return f.touch.id >= id; });
    if (place != fingers.end() && place->touch.id == id) return *place;
    Finger finger;
    finger.touch.id = id;
    return *fingers.insert(place, std::move(finger));
}

/// A hand that takes hold of the screen, or has done so before anybody played.
void Devices::FindHolding(Finger& newest) {
    bool isAlone = true;
    // An edge touch turns into a holding one when another begins, and stays so until it comes down
    // anew. Of two edge touches the earlier holds and the newer still plays; beside a touch in the
    // middle, the newer one at the edge holds.
    for (Finger& other : fingers) {
        if (&other == &newest || !other.isDown) continue;
        other.isHolding |= other.mayHold;
        isAlone &= other.isHolding;
    }
    newest.isHolding = newest.mayHold && !isAlone;
}

void Devices::NextFrame() {
    touches.clear();
    mouseTouches = 0;
    const bool isMobile = Profile::Current().isMobile;
    std::vector<Finger*> seen;
    for (Finger& finger : fingers)
        if (finger.Advance()) seen.push_back(&finger);
    // All fingers must have advanced first, since `FindHolding` looks at which others are down
    // now.
    for (Finger* finger : seen)
        if (finger->touch.phase == Touch::Phase::Began) FindHolding(*finger);
    // Stable, so that fingers keep their order by id within both groups.
    std::ranges::stable_sort(seen, {}, &Finger::isHolding);
    holding = size_t(std::ranges::count(seen, true, &Finger::isHolding));
    for (const Finger* finger : seen) {
        // A mouse touch never holds, as `mayHold` asks for a finger; so the front part and the
        // holding end cannot overlap.
        const bool isApart = finger->source == Source::Mouse && !isMobile;
        touches.insert(isApart ? touches.begin() : touches.end(), finger->touch);
        mouseTouches += isApart;
    }
    // A separate mouse touch stands at the front, so it wins over fingers while it is listed.
    pointer = touches.empty() ? mouse : touches[0].position;
    keys.NextFrame();
    buttons.NextFrame();
    isBackTaken = false;
    wheel = std::exchange(nextWheel, 0);
    strokes = std::exchange(nextStrokes, {});
}

}   // namespace

std::span<const Touch> Input::Touches() {
    return std::span(devices->touches).subspan(devices->mouseTouches);
}
std::span<const Touch> Input::Pointers() {
    return devices->touches;
}
std::span<const Touch> Input::Playing() {
    return std::span(devices->touches).first(devices->touches.size() - devices->holding);
}
Vec2 Input::Pointer() {
    return devices->pointer;
}
bool Input::WentDown(Key key) {
    return devices->keys[key].wentDown;
}
bool Input::IsHeld(Key key) {
    return devices->keys[key].isHeld;
}
bool Input::TakeBack() {
    return WentDown(Key::Back) && !std::exchange(devices->isBackTaken, true);
}
bool Input::WentDown(Button button) {
    return devices->buttons[button].wentDown;
}
bool Input::WentUp(Button button) {
    return devices->buttons[button].wentUp;
}
bool Input::IsHeld(Button button) {
    return devices->buttons[button].isHeld;
}
float Input::Wheel() {
    return devices->wheel;
}
std::span<const Stroke> Input::Strokes() {
    return devices->strokes;
}

void Input::SetCaret(Rect place) {
    devices->caret = place;
}
Rect Input::Caret() {
    return devices->caret;
}

void Input::SetOverUi(int touchId, bool isOver) {
    // Set on the finger, which later frames copy, and below on this frame's copies, so that
    // readers see it at once.
    devices->FingerOf(touchId).touch.isOverUi = isOver;
    for (Touch& touch : devices->touches)
        if (touch.id == touchId) touch.isOverUi = isOver;
}

void InputFeed::TouchDown(int id, Vec2 position) {
    devices->Add(id, {TouchEvent::Kind::Down, position});
}
void InputFeed::TouchMove(int id, Vec2 position) {
    devices->Add(id, {TouchEvent::Kind::Move, position});
}
void InputFeed::TouchUp(int id, Vec2 position) {
    devices->Add(id, {TouchEvent::Kind::Up, position});
}

void InputFeed::MouseMove(Vec2 position) {
    devices->mouse = position;
    if (devices->isMouseDown) devices->Add(0, {TouchEvent::Kind::Move, position, Source::Mouse});
}

void InputFeed::MouseDown(Input::Button button, Vec2 position) {
    devices->mouse = position;
    devices->buttons.Down(button);
    if (button != Input::Button::Left) return;
    devices->isMouseDown = true;
    devices->Add(0, {TouchEvent::Kind::Down, position, Source::Mouse});
}

void InputFeed::MouseUp(Input::Button button, Vec2 position) {
    devices->mouse = position;
    devices->buttons.Up(button);
    // After `ReleaseAll` the button no longer counts as down, so its late release adds no touch
    // event.
    if (button == Input::Button::Left && std::exchange(devices->isMouseDown, false))
        devices->Add(0, {TouchEvent::Kind::Up, position, Source::Mouse});
}

void InputFeed::MouseWheel(float notches) {
    devices->nextWheel += notches;
}

void InputFeed::KeyDown(Key key) {
    devices->keys.Down(key);
    // Read from the pending state, so that a Shift pressed earlier in the same frame already
    // counts.
    devices->nextStrokes.push_back({.key = key,
                                    .withShift = devices->keys.WillBeHeld(Key::Shift),
                                    .withControl = devices->keys.WillBeHeld(Key::Control)});
}
void InputFeed::KeyUp(Key key) {
    devices->keys.Up(key);
}
void InputFeed::Text(std::string_view utf8) {
    devices->nextStrokes.push_back({.text = std::string(utf8)});
}

void InputFeed::ReleaseAll() {
    devices->isMouseDown = false;
    devices->keys.ReleaseAll();
    devices->buttons.ReleaseAll();
    // Queued behind what waits: a tap's Down is still shown for a frame before the cancel ends it.
    for (Finger& finger : devices->fingers) finger.waiting.push_back({TouchEvent::Kind::Cancel, {}});
}

}   // namespace rt
