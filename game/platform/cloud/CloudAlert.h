#pragma once

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/ui/dialogs/Win_AlertBox.h"

/// A message without a title. With a callback its button does that instead of closing it.
inline void ShowCloudAlert(const char* content, rt::Delegate<> callback = {}) {
    const Win_AlertBox::AlertBoxParameter message{.Content = content, .Callback = std::move(callback)};
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox, message);
}
