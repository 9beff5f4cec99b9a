/*
 * Draws developer panels that callers rebuild in each frame, with one shared state carrying the
 * finger, the layout cursor and the batch from call to call. Paint sets the scale, reads the first
 * touch and raises the drawing callbacks; in them Window places the cursor and its items take room
 * downwards from there. A press is remembered by an id, not by an object, so an item is recognised
 * when a later frame makes it again. Lengths stay in units until ToPixels turns them into pixels.
 */
#include "runtime/ui/Panels.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/Texture.h"
#include "runtime/text/TextDraw.h"
#include "runtime/ui/Canvas.h"

namespace rt {
namespace {

constexpr float line = 64, gap = 8, letters = 38;
constexpr Color back = Color::Hex(0x1B1A3A, 0.92f), plate = Color::Hex(0x45437A),
                chalk = Color::Hex(0xFFF6E4), sun = Color::Hex(0xFFC01E), night = Color::Hex(0x1B1A3A);

struct PanelState {
    ScreenPlace screen;
    Callbacks<> drawing;
    std::vector<Rect> covered, coveredBefore;   // panel units

    // Where the next item goes
    float x = 0, y = 0, width = 0;
    float scrolled = 0;
    std::optional<Rect> visible;   // of the scroll area
    std::string window;
    int item = 0;

    // The finger. `held` survives frames, `released` is there for one.
    std::string held, released;
    // Both in units, y downwards; `step` is the way since the last touch read, until a window uses
    // it up.
    Vec2 finger, step;
    bool isDown = false, wentDown = false, wentUp = false;

    // Set only while Paint runs. Window checks it; the items do not, so they belong inside a
    // window's content.
    Batch* batch = nullptr;
    float scale = 1;
    float height = 0;   // of the screen, in units
};
Static<PanelState> panelState;

// Units count down from the top, pixels up from the bottom, hence the flip. At scale 2, zoom 1 and
// a height of 1344, an area at y 100 and 64 high starts at pixel (1344 - 100 - 64) * 2 = 2360.
Rect ToPixels(const Rect& area) {
    const float scale = panelState->scale * panelState->screen.zoom;
    return {panelState->screen.left + area.x * scale, (panelState->height - area.y - area.height) * scale,
            area.width * scale, area.height * scale};
}

void Fill(const Rect& area, Color ink) {
    panelState->batch->Quad(nullptr, ToPixels(area), ink);
}

void Write(const Rect& area, std::string_view text, Color ink, TextAlign align) {
    TextStyle style;
    style.size = letters;
    style.align = align;
    style.anchor = TextAnchor::Middle;
    style.wrap = false;
    const Rect pixels = ToPixels(area);
    DrawText(*panelState->batch, TextLayout(text, style, {area.width, area.height}),
             TextPlace::At({pixels.x, pixels.y}, panelState->scale * panelState->screen.zoom),
             {.color = ink});
}

/// Takes the room for one item and moves on.
Rect Next(float height) {
    PanelState& s = *panelState;
    const Rect area{s.x, s.y, s.width, height};
    s.y += height + gap;
    return area;
}

// An item scrolled out of its area keeps its rectangle, so the visible part must hold the finger
// too.
bool IsUnderFinger(const Rect& area) {
    return area.Contains(panelState->finger) &&
           (!panelState->visible || panelState->visible->Contains(panelState->finger));
}

/// Pressed and let go on the same item. Only the first call of a frame learns it.
bool IsClicked(const Rect& area, std::string_view text) {
    PanelState& s = *panelState;
    // A button "Win" that comes third in "Cheats" gets "Cheats/3Win". If its number or text
    // changes between press and release, the click is lost.
    const std::string id = s.window + "/" + std::to_string(++s.item) + std::string(text);
    if (s.wentDown && s.held.empty() && IsUnderFinger(area)) s.held = id;
    if (!s.wentUp || s.released != id || !IsUnderFinger(area)) return false;
    s.released.clear();
    return true;
}

void ReadFinger() {
    PanelState& s = *panelState;
    const auto touches = Input::Touches();
    s.wentDown = s.wentUp = false;
    if (touches.empty()) return;
    const Touch& touch = touches.front();
    const Vec2 at{touch.position.x / s.scale, s.height - touch.position.y / s.scale};
    s.wentDown = touch.phase == Touch::Phase::Began;
    s.wentUp = touch.phase == Touch::Phase::Ended;
    s.isDown = !s.wentUp;
    // On a new touch `finger` still holds where the former one was; that difference would make a
    // window jump.
    s.step = s.wentDown ? Vec2{} : at - s.finger;
    s.finger = at;
    if (s.wentDown) s.held.clear();
    // The item's own call, later in this frame, compares `released` with its id.
    if (s.wentUp) s.released = std::exchange(s.held, {});
}

}   // namespace

Callbacks<>& Panels::Drawing() {
    return panelState->drawing;
}

void Panels::Window(std::string_view title, Rect& place, const std::function<void()>& content) {
    PanelState& s = *panelState;
    if (!s.batch) return;
    s.window = title;
    // Numbers start anew, so a second run in the same frame gives the items the same ids.
    s.item = 0;
    const std::string id = s.window + "/title";
    const Rect bar{place.x, place.y, place.width, line};
    if (s.wentDown && s.held.empty() && bar.Contains(s.finger)) s.held = id;
    if (s.isDown && s.held == id) {
        place.x += s.step.x;
        place.y += s.step.y;
        // Used up, or a second run in this frame would move the window again, and a scroll area
        // would take the same step.
        s.step = {};
    }
    s.covered.push_back(place);
    Fill(place, back);
    Fill({place.x, place.y, place.width, line}, plate);
    Write({place.x + gap, place.y, place.width, line}, title, chalk, TextAlign::Left);
    s.x = place.x + gap;
    s.y = place.y + line + gap;
    s.width = place.width - 2 * gap;
    content();
}

void Panels::Text(std::string_view text) {
    TextStyle style;
    style.size = letters;
    // One short line still takes 64 * 0.75 = 48 units.
    const float height = std::max(line * 0.75f, TextLayout::PreferredHeight(text, style, panelState->width));
    Write(Next(height), text, chalk, TextAlign::Left);
}

bool Panels::Button(std::string_view text) {
    const Rect area = Next(line);
    const bool isClicked = IsClicked(area, text);
    Fill(area, chalk);
    Write(area, text, night, TextAlign::Center);
    return isClicked;
}

bool Panels::Toggle(std::string_view text, bool& isOn) {
    const Rect area = Next(line);
    const bool isClicked = IsClicked(area, text);
    if (isClicked) isOn = !isOn;
    // A box of 64 - 20 = 44 units, with 10 left above and below.
    Fill({area.x, area.y + 10, line - 20, line - 20}, isOn ? sun : plate);
    Write({area.x + line, area.y, area.width - line, line}, text, chalk, TextAlign::Left);
    return isClicked;
}

void Panels::Picture(const std::shared_ptr<Texture>& texture, float height) {
    // Without a texture it takes no room, and what follows moves up.
    if (texture) panelState->batch->Quad(texture.get(), ToPixels(Next(height)));
}

void Panels::ScrollArea(float height, float& position, const std::function<void()>& content) {
    PanelState& s = *panelState;
    const Rect area = Next(height);
    const std::string id = s.window + "/scroll" + std::to_string(++s.item);
    const auto before = std::exchange(s.visible, area);
    s.batch->PushClip(ToPixels(area));
    // Content starts above the area by what is scrolled away; the clip hides that part.
    s.y = area.y - position;
    content();
    // The cursor now stands below the content. Three buttons take 3 * 72 = 216 units, so an area
    // of 200 hides 16.
    const float hidden = std::max(0.f, s.y + position - area.y - height);
    s.batch->PopClip();
    s.visible = before;
    s.y = area.y + height + gap;
    // A finger going up has a negative step, which raises `position`. The content shows it from
    // the next run on.
    if (s.isDown && area.Contains(s.finger)) position -= s.step.y;
    position = Clamp(position, 0, hidden);
}

bool Panels::Covers(Vec2 screenPoint) {
    const PanelState& s = *panelState;
    const Vec2 at{screenPoint.x / s.scale, s.height - screenPoint.y / s.scale};
    // Asks the finished list of the last painting, since `covered` is still growing while panels
    // are drawn.
    return std::ranges::any_of(s.coveredBefore, [&](const Rect& area) { return area.Contains(at); });
}

void Panels::Paint(Batch& batch, const ScreenPlace& screen) {
    PanelState& s = *panelState;
    s.screen = screen;
    s.scale = Canvas::ScreenSize().x / 1242;
    s.height = Canvas::ScreenSize().y / s.scale;
    s.batch = &batch;
    ReadFinger();
    s.drawing.RaiseGuarded();
    s.coveredBefore = std::exchange(s.covered, {});
    s.batch = nullptr;
}

}   // namespace rt
