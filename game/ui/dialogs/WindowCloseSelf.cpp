/*
 * Turns a click on the background button or the back key into one way out, Leave. PointerDown
 * notes whether the press fell on the page, and OnClick, which comes after it, uses that note
 * once. Enabled hooks up both inputs and Disabled unhooks them.
 */
#include "game/ui/dialogs/WindowCloseSelf.h"

#include <utility>

#include "game/foundation/windows/ViewManager.h"
#include "game/ui/controls/ParentClickBlocker.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowShape.h"

void WindowCloseSelf::Enabled() {
    window = Get<Common::WindowBase>();
    if (auto* background = Get<rt::Button>()) {
        background->Clicked.Add(this, &WindowCloseSelf::OnClick);
        background->colors.disabled = {1, 1, 1, 1};   // while the window waits, nothing shows through
    }
    if (window) window->LeaveOnBack({this, &WindowCloseSelf::Leave});
    if (Owner().ChildCount() > 0) Owner().Child(0).GetOrAdd<ParentClickBlocker>();
}

void WindowCloseSelf::Disabled() {
    if (auto* background = Get<rt::Button>()) background->Clicked.Clear();
    if (window) window->LeaveOnBack({});
}

void WindowCloseSelf::PointerDown(rt::PointerEvent& event) {
    isOnPage = rt::WindowShape::IsOnPage(event.position) && Owner().ChildCount() > 0 &&
               Owner().Child(0).GetBelow<rt::WideForm>();
}

void WindowCloseSelf::OnClick() {
    if (!std::exchange(isOnPage, false) && window && window->IsSeen()) Leave();
}

void WindowCloseSelf::Leave() {
    const auto* background = Get<rt::Button>();
    // A window without a background button never counts as waiting, so the back key still works
    // there. One that takes no input holds back both ways.
    const bool isWaiting = background && !background->IsInteractable();
    if (isWaiting || !window->IsOpen()) return;
    if (closeBtn)
        closeBtn->Click();
    else
        Common::ViewManager::Instance().CloseWindow(window.Get());
}
