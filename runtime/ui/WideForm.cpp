/*
 * Swaps a node's values for those of its wide form when the window gets wide enough, and back when
 * it no longer is. Follow compares what HasRoom finds with holds and, if they differ, has Exchange
 * trade every entry of values with the node's own, so one call serves both directions. A box that
 * WindowSides has shifted is put back before a trade and shifted again after it; otherwise the
 * shift would end up among the stored values.
 */
#include "runtime/ui/WideForm.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "runtime/core/Error.h"
#include "runtime/core/Json.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Registry.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WindowSides.h"

namespace rt {
namespace {

Static<std::vector<WideForm*>> forms;   // also hidden ones: a page that comes back shows its right form

// The JSON is read on the first trade only; from then on the bytes count. If the node has 10 and
// the entry 20, one call leaves 20 in the node and 10 in the entry, and the next reverses that.
// Types must be plain, because they are copied as raw memory, and at most 16 bytes long.
void ExchangeValue(void* own, const ValueType& type, WideForm::Other& other) {
    if (!type.isPlain || type.size > sizeof other.bytes) throw Error(other.field + " is no plain value");
    if (!std::exchange(other.isRead, true)) detail::ReadJson(other.value, other.bytes.data(), type, "wide");
    std::array<int32_t, 4> now{};
    std::memcpy(now.data(), own, type.size);
    std::memcpy(own, other.bytes.data(), type.size);
    other.bytes = now;
}

void ExchangeField(void* owner, const FieldList& list, std::string_view name, WideForm::Other& other) {
    const auto field = std::ranges::find(list.fields, name, &Field::name);
    if (field == list.fields.end()) throw Error("no field " + other.field);
    ExchangeValue(static_cast<char*>(owner) + field->offset, *field->type, other);
}

/// A label hears of a new style only from who sets it.
void ExchangeStyle(UiText& label, std::string_view name, WideForm::Other& other) {
    UiTextStyle style;
    // Only the TextStyle part can be copied from the label; the derived type is needed because its
    // record lists the fields by name.
    static_cast<TextStyle&>(style) = label.Style();
    ExchangeField(&style, *TypeOf<UiTextStyle>().record(), name, other);
    label.SetStyle(style);
}

}   // namespace

void WideForm::Other::Describe(Fields<Other>& saved) {
    saved("field", &Other::field);
    saved("value", &Other::value);
    saved("bytes", &Other::bytes);
    saved("isRead", &Other::isRead);
}

void WideForm::Describe(Fields<WideForm>& saved) {
    saved("room", &WideForm::room);
    saved("values", &WideForm::values);
    saved("holds", &WideForm::holds);   // a copy is not changed twice
}

void WideForm::Created() {
    forms->push_back(this);
    Follow();
}

void WideForm::Destroyed() {
    std::erase(*forms, this);
}

void WideForm::FollowWindow() {
    for (WideForm* form : *forms) form->Follow();
}

bool WideForm::HasRoom() const {
    if (room < 0) return WindowShape::HasSides();
    const Canvas* canvas = Canvas::Above(Owner());
    const auto* sides = Get<WindowSides>();
    const float width = WindowShape::WidthTo(sides ? sides->widest : WindowShape::Widest);
    // Room is in units and the width in pixels: 800 units at a canvas scale of 1.5 ask for 1200
    // pixels. Without a canvas the usual form stays.
    return canvas && width >= room * canvas->Scale();
}

void WideForm::Follow() {
    auto* sides = Get<WindowSides>();
    if (const bool now = HasRoom(); now != holds) {
        if (sides) sides->LetGo();
        Exchange();
        holds = now;
    }
    // Comes after holds is set, since WindowSides reads it through Holds. It also runs when the
    // form stays the same, as the window's width may still have changed.
    if (sides) sides->Follow();
}

void WideForm::Exchange() {
    if (const UiBox* box = Get<UiBox>()) (void)box->AnchoredPosition();   // knows now how it has been moved
    for (Other& other : values) {
        if (other.field == "scale") {
            Vec3 scale = Place().LocalScale();
            ExchangeValue(&scale, TypeOf<Vec3>(), other);
            Place().SetLocalScale(scale);
            continue;
        }
        const std::vector<std::string> names = Split(other.field, '.');
        // The first word names the component, the last one its field. A component that the node
        // lacks is passed over, but an unknown field throws.
        for (Component* component : Owner().Components()) {
            if (component->Type().name != names[0]) continue;
            auto* label = dynamic_cast<UiText*>(component);
            if (label && names[1] == "style")
                ExchangeStyle(*label, names.back(), other);
            else
                ExchangeField(component, component->Type(), names.back(), other);
            component->FieldsMoved();
        }
    }
    Layout::Changed(Owner());
}

void WideForm::ChangeBoth(const std::function<void(bool isWide)>& change) {
    auto* sides = Get<WindowSides>();
    if (sides) sides->LetGo();
    // Two trades cancel each other out, so the node ends in the form it began with. Since holds
    // stays the same throughout, the callback must go by its argument and not by Holds.
    change(holds);
    Exchange();
    change(!holds);
    Exchange();
    if (sides) sides->Follow();
}

}   // namespace rt
