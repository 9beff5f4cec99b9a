#include "runtime/ui/WindowSides.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "runtime/core/Json.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Registry.h"
#include "runtime/ui/BoxChanges.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiText.h"

namespace rt {
namespace {

struct InUse {
    std::vector<WindowSides*> all;
    std::array<int, 4> seen{};   // of window and boxes, when they last followed
};
Static<InUse> inUse;

/// How far the window goes on to either side of the screen, up to that shape, in pixels.
float Beside(float widest) {
    const Vec2 screen = Canvas::ScreenSize();
    const float most = std::max((widest * screen.y - screen.x) / 2, 0.f);
    return Screen::ShowsWorld() ? std::min(Screen::Current().Beside(), most) : 0;
}

void ExchangeValue(void* own, const ValueType& type, std::string& other) {
    std::string now = detail::WriteJson(own, type, false);
    detail::ReadJson(other, own, type, "wide");
    other = std::move(now);
}

/// `path`: "align", or "style.align" in a record.
void ExchangeField(void* owner, const FieldList& list, std::string_view path, std::string& other) {
    const size_t dot = path.find('.');
    for (const Field& field : list.fields) {
        if (field.name != path.substr(0, dot)) continue;
        void* own = static_cast<char*>(owner) + field.offset;
        if (dot == std::string_view::npos) return ExchangeValue(own, *field.type, other);
        if (field.type->record) ExchangeField(own, *field.type->record(), path.substr(dot + 1), other);
    }
}

/// A label only hears of a new style from who sets it.
void LayOutAnew(UiText& label) {
    const TextStyle style = label.Style();
    TextStyle other = style;
    ++other.size;
    label.SetStyle(other);
    label.SetStyle(style);
}

}   // namespace

void WindowSides::Value::Describe(Fields<Value>& saved) {
    saved("field", &Value::field);
    saved("value", &Value::value);
}

void WindowSides::Describe(Fields<WindowSides>& saved) {
    saved("room", &WindowSides::room);
    saved("widest", &WindowSides::widest);
    saved("values", &WindowSides::values);
    saved("holds", &WindowSides::holds);   // a copy is not changed twice
    saved("staysNarrow", &WindowSides::staysNarrow);
    saved("spread", &WindowSides::spread);
}

bool WindowSides::AreUsed() {
    const Screen& screen = Screen::Current();
    return Screen::ShowsWorld() && float(screen.world.width) >= PageShape * float(screen.windowHeight);
}

bool WindowSides::IsOnPage(Vec2 pixel) {
    const float beside = Beside(WindowSides().widest);
    return AreUsed() && pixel.x >= -beside && pixel.x <= Canvas::ScreenSize().x + beside;
}

const WindowSides* WindowSides::Above(const Object& object) {
    for (const Object* at = &object; at; at = at->Parent())
        if (const auto* sides = at->Get<WindowSides>(); sides && sides->Hangs()) return sides;
    return nullptr;
}

void WindowSides::StayNarrow(bool stays) {
    staysNarrow = stays;
    Follow();
}

bool WindowSides::HasBox() const {
    return std::ranges::any_of(values, [](const Value& one) { return one.field.starts_with("UiBox."); });
}

bool WindowSides::HasRoom() const {
    if (room < 0) return AreUsed();
    const Canvas* canvas = Canvas::Above(Owner());
    return canvas && Canvas::ScreenSize().x + 2 * Beside(widest) >= room * canvas->Scale();
}

void WindowSides::Enabled() {
    inUse->all.push_back(this);
    Follow();
}

void WindowSides::Disabled() {
    std::erase(inUse->all, this);
}

void WindowSides::FollowAll() {
    const Screen& screen = Screen::Current();
    const std::array now{screen.windowWidth, screen.windowHeight, int(Screen::ShowsWorld()),
                         int(detail::BoxChanges())};
    if (std::exchange(inUse->seen, now) == now) return;
    for (WindowSides* sides : std::vector(inUse->all)) sides->Follow();
}

void WindowSides::Follow() {
    const bool now = !staysNarrow && HasRoom();
    if (now != holds) {
        Spread(0);
        Exchange();
        holds = now;
    }
    Spread(Hangs() ? MoreThanHolder() : 0);
}

float WindowSides::MoreThanHolder() const {
    const float beside = Beside(widest);
    const Canvas* canvas = Canvas::Above(Owner());
    const UiBox* holder = UiBox::Of(Owner()).ParentBox();
    if (beside == 0 || !canvas || !holder) return 0;
    for (const Object* above = &holder->Owner(); above; above = above->Parent())
        if (const auto* sides = above->Get<WindowSides>(); sides && sides->holds) return 0;
    return (Canvas::ScreenSize().x + 2 * beside) / canvas->Scale() - holder->Size().x;
}

/// Each anchor moves out with the sides. What else has moved the box meanwhile stays.
void WindowSides::Spread(float wanted) {
    const float more = wanted - std::exchange(spread, wanted);
    if (more == 0) return;
    UiBox& box = UiBox::Of(Owner());
    box.SetOffsets(box.OffsetMin() + Vec2{(box.AnchorMin().x - 0.5f) * more, 0},
                   box.OffsetMax() + Vec2{(box.AnchorMax().x - 0.5f) * more, 0});
}

void WindowSides::Exchange() {
    if (HasBox()) (void)UiBox::Of(Owner()).AnchoredPosition();   // knows now how it has been moved
    for (Value& one : values) {
        if (one.field == "scale") {
            Vec3 scale = Place().LocalScale();
            ExchangeValue(&scale, TypeOf<Vec3>(), one.value);
            Place().SetLocalScale(scale);
            continue;
        }
        const size_t dot = one.field.find('.');
        for (Component* component : Owner().Components()) {
            if (component->Type().name != one.field.substr(0, dot)) continue;
            ExchangeField(component, component->Type(), std::string_view(one.field).substr(dot + 1),
                          one.value);
            component->FieldsMoved();
            if (auto* label = dynamic_cast<UiText*>(component)) LayOutAnew(*label);
        }
    }
    Layout::Changed(Owner());
}

void WindowSides::ChangeBoxes(const std::function<void()>& change) {
    change();
    if (!HasBox()) return;
    const float kept = spread;
    Spread(0);
    Exchange();
    change();
    Exchange();
    Spread(kept);
}

}   // namespace rt
