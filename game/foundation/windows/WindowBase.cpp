/*
 * Gives windows their shared behaviour: signals on opening and closing, ways to close through
 * `ViewManager`, and an answer to the back key. The current window asks for a press in its frame
 * update; a press it may use clicks `wayBack` if the player could, else runs `leaveOnBack`. Each
 * press used also starts a short span in which `TakeBackBelow` refuses the next.
 */
#include "game/foundation/windows/WindowBase.h"

#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/MenuMode.h"
#include "game/foundation/windows/ViewManager.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/ui/Controls.h"

namespace Common {

static rt::Static<double> secondPressEnds;   // s; of a quick one

void WindowBase::OnOpen(const std::any&) {
    MenuModeChanged().RaiseGuarded(true);
}

void WindowBase::OnClose() {
    OnWindowClose.RaiseGuarded();
    MenuModeChanged().RaiseGuarded(false);
}

void WindowBase::Close() {
    ViewManager::Instance().CloseWindow(WindowId, true);
}

void WindowBase::CloseWithoutAnim() {
    ViewManager::Instance().CloseWindow(WindowId, false);
}

void WindowBase::CloseOnClick(const rt::Ref<rt::Button>& button) {
    if (!button) return;
    button->Clicked.Add(this, &WindowBase::Close);
    if (!wayBack) wayBack = button;
}

void WindowBase::OnCurrentWindowUpdate(float) {
    const bool hasButton = wayBack && wayBack->IsActiveAndEnabled() && wayBack->IsInteractable();
    if ((hasButton || leaveOnBack) && TakeBack()) hasButton ? wayBack->Click() : leaveOnBack();
}

bool WindowBase::IsSeen() const {
    constexpr float untilSeen = 0.2f;
    return secondsOnTop >= untilSeen;
}

bool WindowBase::TakeBack() const {
    // Input is asked first, so that a press made too early is taken and dropped. With the tests
    // swapped it would stay there for others to take.
    if (!rt::Input::TakeBack() || !IsSeen()) return false;
    constexpr double quick = 0.8;
    *secondPressEnds = rt::Clock::UnscaledTime() + quick;
    return true;
}

bool TakeBackBelow() {
    // The time is tested first, so a refused press is not taken. A window's press at 10.0 s blocks
    // until 10.8 s.
    return rt::Clock::UnscaledTime() >= *secondPressEnds && rt::Input::TakeBack();
}

rt::Routine WindowBase::UntilClosed(rt::Ref<WindowBase> window) {
    // `window` is a by-value parameter and lives in the coroutine, so the reference in the lambda
    // stays valid while waiting.
    co_await rt::Until([&window] { return !window || window->hasClosed; });
}

void WindowBase::FailParameter(const std::type_info& wanted, const std::type_info& given) const {
    throw rt::Error(rt::Format("window {0} needs a parameter of type {1}, not {2}", WindowId,
                               rt::NameOf(wanted), rt::NameOf(given)));
}

void WindowBase::DelayClick(rt::Button& button) {
    StartCoroutine(ClickLater(&button));
}

rt::Routine WindowBase::ClickLater(rt::Ref<rt::Button> button) {
    co_await rt::NextFrame();
    if (button) button->Click();
}

}   // namespace Common
