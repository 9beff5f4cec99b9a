/*
 * Turns pointer events into the states of buttons, toggles, sliders and dropdowns, and tells
 * others about each change. A setter drops a wish that changes nothing, stores the new value,
 * redraws through Show, and only then reports. Buttons, toggles and sliders first run the calls
 * saved with the template and then raise the listeners of the game. As such a call may destroy the
 * control, they hold a Ref to themselves and test it before they go on. Tints are not part of this
 * path: LateUpdate derives them from the current flags.
 */
#include "runtime/ui/Controls.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"

namespace rt {

namespace {

// Each call is guarded by itself, so one that throws is logged and the ones after it still run.
void RunAll(const std::vector<BoundCall>& calls, const Value& given = {}) {
    for (const BoundCall& call : std::vector(calls)) {   // a call may end the control
        try {
            call(given);
        } catch (...) {
            detail::LogListenerError();
        }
    }
}

}   // namespace

void ControlColors::Describe(Fields<ControlColors>& saved) {
    saved("normal", &ControlColors::normal);
    saved("highlighted", &ControlColors::highlighted);
    saved("pressed", &ControlColors::pressed);
    saved("selected", &ControlColors::selected);
    saved("disabled", &ControlColors::disabled);
}

void Control::Describe(Fields<Control>& saved) {
    saved("isInteractable", &Control::isInteractable);
    saved("colors", &Control::colors);
    saved("graphic", &Control::graphic);
    saved("costs", &Control::costs);
    saved("closes", &Control::closes);
}

bool Control::IsInteractable() const {
    return isInteractable && UiGroup::IsInteractable(Owner());
}

void Control::PointerDown(PointerEvent&) {
    isPressed = IsInteractable();
}

void Control::PointerUp(PointerEvent&) {
    isPressed = false;
}

// The first condition that holds wins: a dark control shows as disabled even while pressed or
// hovered. A control that costs something also goes dark while AwaitsRest holds, although
// IsInteractable is still true then.
void Control::LateUpdate() {
    UiGraphic* shown = graphic ? graphic.Get() : Get<UiGraphic>();
    if (!shown) return;
    shown->SetTint(IsDark()                                ? colors.disabled
                   : isPressed                             ? colors.pressed
                   : PointerEvents::Selected() == &Owner() ? colors.selected
                   : isHovered                             ? colors.highlighted
                                                           : colors.normal);
}

void Button::Describe(Fields<Button>& saved) {
    saved.Inherit<Control>();
    // The saved field fills the template's calls; listeners in Clicked are not saved and have to
    // be added again at run time.
    saved("clicked", &Button::calls);
}

void Button::Click() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    const Ref<Button> self = this;
    RunAll(calls);
    if (self) Clicked.RaiseGuarded();
}

void Button::PointerClick(PointerEvent&) {
    Click();
}

void Toggle::Describe(Fields<Toggle>& saved) {
    saved.Inherit<Control>();
    saved("isOn", &Toggle::isOn);
    saved("group", &Toggle::group);
    saved("mark", &Toggle::mark);
    saved("offMark", &Toggle::offMark);
    saved("changed", &Toggle::calls);
}

// Only enabled toggles stand in the group's list, so Active and the switching off of others pass
// over disabled ones.
void Toggle::Enabled() {
    if (group) group->toggles.push_back(this);
    Show();
}

void Toggle::Disabled() {
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
}

// Disabled runs while `group` still names the old group, otherwise the entry there would stay
// behind. A toggle that is not active joins the new group later, through Enabled.
void Toggle::SetGroup(ToggleGroup* value) {
    Disabled();
    group = value;
    if (IsActiveAndEnabled()) Enabled();
}

void Toggle::Show() {
    if (mark) mark->SetActive(isOn);
    if (offMark) offMark->SetActive(!isOn);
}

// Switching off the only toggle that is on is refused unless the group allows it. Example: A is on
// and B gets SetOn(true). B is stored as on first, so Active finds two and returns null, and A may
// go off. A reports false, then B reports true.
void Toggle::SetOn(bool value) {
    if (isOn == value) return;
    if (!value && group && !group->allowsAllOff && group->Active() == this) return;
    isOn = value;
    Show();
    const Ref<Toggle> self = this;
    // The chosen one is on before the old one tells that it is off.
    if (value && group) {
        // A copy, because the listeners of the others run inside this loop and may add or remove
        // toggles of the group.
        const auto others = group->toggles;
        for (const Ref<Toggle>& other : others)
            if (other && other != this && other->isOn) other->SetOn(false);
    }
    if (!self) return;
    RunAll(calls, value);
    if (self) Changed.RaiseGuarded(value);
}

// In a group that must keep one on, a click on the toggle that is on gets as far as SetOn and is
// refused there.
void Toggle::PointerClick(PointerEvent&) {
    const bool isChoice = isOn && group;   // whoever clicks on takes none back
    if (IsInteractable() && !(isChoice ? PointerEvents::IsBusyHand() : PointerEvents::IsDoubleClick()))
        SetOn(!isOn);
}

void ToggleGroup::Describe(Fields<ToggleGroup>& saved) {
    saved("allowsAllOff", &ToggleGroup::allowsAllOff);
}

// Null means either that none is on or that more than one is; SetOn relies on the second case
// while the choice moves.
Toggle* ToggleGroup::Active() const {
    Toggle* found = nullptr;
    for (const Ref<Toggle>& toggle : toggles)
        if (toggle && toggle->isOn) {
            if (found) return nullptr;   // in the middle of a change
            found = toggle.Get();
        }
    return found;
}

void ToggleGroup::SetAllOff() {
    // Without this leave SetOn would refuse to switch off the last one. The former setting comes
    // back after the loop.
    const bool allowed = std::exchange(allowsAllOff, true);
    const auto all = toggles;
    for (const Ref<Toggle>& toggle : all)
        if (toggle) toggle->SetOn(false);
    allowsAllOff = allowed;
}

void Slider::Describe(Fields<Slider>& saved) {
    saved.Inherit<Control>();
    saved("value", &Slider::value);
    saved("least", &Slider::least);
    saved("most", &Slider::most);
    saved("isWhole", &Slider::isWhole);
    saved("direction", &Slider::direction);
    saved("fill", &Slider::fill);
    saved("handle", &Slider::handle);
    saved("changed", &Slider::calls);
}

void Slider::SetValue(float wanted) {
    // Rounding comes before clamping, so the result never leaves the range: 2.6 becomes 3 on a
    // whole slider from 0 to 10, and 12.4 becomes 10. NaN equals nothing, hence its own test
    // below.
    const float next = Clamp(isWhole ? std::round(wanted) : wanted, least, most);
    if (next == value || std::isnan(wanted)) return;
    value = next;
    Show();
    const Ref<Slider> self = this;
    RunAll(calls, value);
    if (self) Changed.RaiseGuarded(value);
}

void Slider::SetRange(float from, float to) {
    least = from;
    most = to;
    SetValue(value);
    // Needed even if the value stayed the same, since its share moves: 5 is half of 0 to 10 but a
    // quarter of 0 to 20.
    Show();
}

void Slider::SetDirection(Direction way) {
    direction = way;
    Show();
}

/// The fill reaches from its start to the value; the handle sits there.
void Slider::Show() {
    // An empty or reversed range counts as share 0, which also avoids a division by zero.
    const float share = most > least ? (value - least) / (most - least) : 0;
    const bool isUpright = direction == Direction::Upwards || direction == Direction::Downwards;
    const bool isTurned = direction == Direction::RightToLeft || direction == Direction::Downwards;
    const float at = isTurned ? 1 - share : share;
    // Moves the anchors along the slider's direction only; those across it stay as the template
    // set them.
    const auto along = [&](float from, float to, UiBox& box) {
        Vec2 min = box.AnchorMin(), max = box.AnchorMax();
        (isUpright ? min.y : min.x) = from;
        (isUpright ? max.y : max.x) = to;
        box.SetAnchors(min, max);
    };
    // Example: value 3 in 0 to 10 gives share 0.3. From left to right the fill spans 0 to 0.3;
    // from right to left `at` is 0.7 and the fill spans 0.7 to 1.
    if (fill) along(isTurned ? at : 0, isTurned ? 1 : at, *fill);
    if (handle) along(at, at, *handle);
}

// The inverse of Show. The handle's anchors are shares of its parent box, so the pointer is
// measured in that same box. Example: a track 200 wide with its left edge at -100 and the pointer
// at -50 gives 0.25; turned, 0.75. Beyond the ends the value stays at least or most.
void Slider::Follow(const PointerEvent& event) {
    if (!IsInteractable()) return;
    const UiBox* track = handle && handle->ParentBox() ? handle->ParentBox() : &UiBox::Of(Owner());
    const Rect area = track->Area();
    const Vec2 at = track->PixelToLocal(event.position);
    const bool isUpright = direction == Direction::Upwards || direction == Direction::Downwards;
    float share = isUpright ? (at.y - area.y) / area.height : (at.x - area.x) / area.width;
    if (direction == Direction::RightToLeft || direction == Direction::Downwards) share = 1 - share;
    SetValue(Lerp(least, most, Clamp01(share)));
}

// The value jumps to the pressed spot at once, without waiting for a drag.
void Slider::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    Follow(event);
}

void Slider::Drag(PointerEvent& event) {
    Follow(event);
}

void Dropdown::Describe(Fields<Dropdown>& saved) {
    saved.Inherit<Control>();
    saved("options", &Dropdown::options);
    saved("index", &Dropdown::index);
    saved("label", &Dropdown::label);
    saved("list", &Dropdown::list);
    saved("row", &Dropdown::row);
}

// Returns a reference, so an index outside the options needs a string that outlives the call.
const std::string& Dropdown::ShownText() const {
    static const std::string none;
    return index >= 0 && index < static_cast<int>(options.size()) ? options[static_cast<size_t>(index)]
                                                                  : none;
}

void Dropdown::Show() {
    if (label) label->SetText(ShownText());
}

// Keeps the index within the new list without raising Changed: index 4 becomes 2 when three
// options are left. An empty list gives index 0 and an empty label.
void Dropdown::SetOptions(std::vector<std::string> texts) {
    options = std::move(texts);
    index = std::clamp(index, 0, std::max(0, static_cast<int>(options.size()) - 1));
    Show();
}

void Dropdown::SetIndex(int value) {
    value = std::clamp(value, 0, std::max(0, static_cast<int>(options.size()) - 1));
    if (value == index) return;
    index = value;
    Show();
    Changed.RaiseGuarded(index);
}

void Dropdown::Open() {
    // Filled `rows` mean that the list is already open; a second call would double the entries.
    if (!list || !row || !rows.empty()) return;
    list->SetActive(true);   // first: the words of a hidden row are not found
    for (int i = 0; i < static_cast<int>(options.size()); ++i) {
        Object& copy = row->Copy(row->Parent());
        copy.SetName(Format("Item {0}", i));
        // From the second opening on the row is already hidden, and its copies have to be switched
        // on themselves.
        copy.SetActive(true);
        if (UiText* text = copy.GetBelow<UiText>()) text->SetText(options[static_cast<size_t>(i)]);
        // Choosing the current option raises no Changed but still closes the list. Close destroys
        // the row whose button is just reporting, which works because Button::Click does nothing
        // after raising Clicked.
        copy.GetOrAdd<Button>().Clicked.Add(Delegate<>(this, [this, i] {
            SetIndex(i);
            Close();
        }));
        rows.push_back(&copy);
    }
    row->SetActive(false);
}

void Dropdown::Close() {
    if (list) list->SetActive(false);
    for (const Ref<Object>& copy : rows)
        if (copy) copy->Destroy();
    rows.clear();
}

void Dropdown::PointerClick(PointerEvent&) {
    if (!IsInteractable()) return;
    rows.empty() ? Open() : Close();
}

}   // namespace rt
