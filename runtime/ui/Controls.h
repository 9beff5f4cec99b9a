#pragma once

#include <string>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/PointerEvents.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {

class UiText;

struct ControlColors {
    Color normal, highlighted, pressed, selected;
    Color disabled{1, 1, 1, 0.5f};
    static void Describe(Fields<ControlColors>& saved);
};

/// Common part of everything the player can operate.
class Control : public Component,
                public PointerDownHandler,
                public PointerUpHandler,
                public HoverHandler,
                public SelectHandler {
public:
    static void Describe(Fields<Control>& saved);

    /// Its own switch and those of the groups around it.
    bool IsInteractable() const;
    /// What costs something takes no press that may have been meant for what lay there before.
    bool AwaitsRest() const { return costs && PointerEvents::IsUnderBusyHand(Owner()); }
    /// A press would do nothing now, and it shows.
    bool IsDark() const { return !IsInteractable() || AwaitsRest(); }
    void SetInteractable(bool value) { isInteractable = value; }
    bool IsPressed() const { return isPressed; }

    ControlColors colors;     // multiply the graphic's own
    Ref<UiGraphic> graphic;   // none: the one on the same object
    bool costs = false;       // a press pays for something, or binds the player for long
    bool closes = false;      // the X of a page: whoever clicks on there wants to leave those below it, too

    void PointerDown(PointerEvent& event) override;
    void PointerUp(PointerEvent& event) override;
    void PointerEnter() override { isHovered = true; }
    void PointerExit() override { isHovered = false; }

protected:
    void LateUpdate() override;

private:
    bool isInteractable = true;
    bool isPressed = false;
    bool isHovered = false;
};

class Button : public Control, public PointerClickHandler {
public:
    static void Describe(Fields<Button>& saved);

    /// Listeners of the game.
    Callbacks<> Clicked;
    /// As if the player had clicked: nothing while it is not interactable.
    void Click();

    void PointerClick(PointerEvent& event) override;

private:
    std::vector<BoundCall> calls;   // of the template; they run first
};

class ToggleGroup;

class Toggle : public Control, public PointerClickHandler {
public:
    static void Describe(Fields<Toggle>& saved);

    bool IsOn() const { return isOn; }
    void SetOn(bool value);
    void SetGroup(ToggleGroup* value);
    Callbacks<bool> Changed;

    void PointerClick(PointerEvent& event) override;

private:
    friend class ToggleGroup;
    void Enabled() override;
    void Disabled() override;
    void Show();

    bool isOn = false;
    Ref<ToggleGroup> group;
    Ref<Object> mark;   // shown while on
    Ref<Object> offMark;
    std::vector<BoundCall> calls;
};

/// At most one of its toggles is on.
class ToggleGroup : public Component {
public:
    static void Describe(Fields<ToggleGroup>& saved);

    bool allowsAllOff = false;
    Toggle* Active() const;
    void SetAllOff();

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

class Slider : public Control, public DragHandler {
public:
    enum class Direction { LeftToRight, RightToLeft, Upwards, Downwards };
    static void Describe(Fields<Slider>& saved);

    float Value() const { return value; }
    void SetValue(float value);   // clamped; an event only on a real change
    void SetRange(float least, float most);
    Direction Way() const { return direction; }
    void SetDirection(Direction value);
    Callbacks<float> Changed;

    void PointerDown(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;

private:
    void Created() override { Show(); }
    void Follow(const PointerEvent& event);
    void Show();

    float value = 0;
    float least = 0;
    float most = 1;
    bool isWhole = false;
    Direction direction = Direction::LeftToRight;
    Ref<UiBox> fill;   // its anchors follow the value
    Ref<UiBox> handle;
    std::vector<BoundCall> calls;
};

class Dropdown : public Control, public PointerClickHandler {
public:
    static void Describe(Fields<Dropdown>& saved);

    const std::vector<std::string>& Options() const { return options; }
    void SetOptions(std::vector<std::string> texts);
    int Index() const { return index; }
    void SetIndex(int value);
    const std::string& ShownText() const;
    Callbacks<int> Changed;

    void Open();
    void Close();
    void PointerClick(PointerEvent& event) override;

private:
    void Created() override { Show(); }
    void Show();

    std::vector<std::string> options;
    int index = 0;
    Ref<UiText> label;
    Ref<Object> list;   // hidden until opened
    Ref<Object> row;    // inside the list: copied for each option
    std::vector<Ref<Object>> rows;
};

}   // namespace rt
