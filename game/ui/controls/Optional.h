#pragma once

#include <string_view>
#include <type_traits>
#include <vector>

#include "game/ui/texts/StringLoader.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// For windows whose templates may leave out any of their widgets: each of these does nothing for a missing
/// one.
namespace ui {

template <class T>
rt::Object* ObjectOf(const rt::Ref<T>& widget) {
    if constexpr (std::is_same_v<T, rt::Object>)
        return widget.Get();
    else
        return widget ? &widget->Owner() : nullptr;
}

template <class T>
rt::Ref<rt::Object> ParentOf(const rt::Ref<T>& widget) {
    return widget ? ObjectOf(widget)->Parent() : nullptr;
}

template <class T>
void Show(const rt::Ref<T>& widget, bool shown) {
    if (widget) ObjectOf(widget)->SetActive(shown);
}

template <class T>
void Show(const std::vector<rt::Ref<T>>& widgets, bool shown) {
    for (const auto& widget : widgets) Show(widget, shown);
}

template <class T>
bool IsShown(const rt::Ref<T>& widget) {
    return widget && ObjectOf(widget)->IsActive();
}

inline void SetText(const rt::Ref<rt::UiText>& label, std::string_view text) {
    if (label) label->SetText(text);
}

/// For names and stories of the career. A player may have typed a part of them, so nothing in them is taken
/// for a tag.
inline void SetWritten(const rt::Ref<rt::UiText>& label, std::string_view written) {
    if (label && label->Style().rich) {
        rt::TextStyle plain = label->Style();
        plain.rich = false;
        label->SetStyle(plain);
    }
    SetText(label, written);
}

template <class T, class Method>
void OnClick(const rt::Ref<rt::Button>& button, T* target, Method method) {
    if (button) button->Clicked.Add(target, method);
}

}   // namespace ui
