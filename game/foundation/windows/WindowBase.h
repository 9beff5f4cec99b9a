#pragma once

#include <any>
#include <optional>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class Tween_Close;
namespace rt {
class Button;
}

namespace Common {

class GameMessage;

struct IMessageReceiver {
    virtual ~IMessageReceiver() = default;
    virtual void ReceiveMessage(const GameMessage& message) = 0;
};
struct IUpdate {
    virtual ~IUpdate() = default;
    virtual void OnUpdate(float deltaTime) = 0;
};

/// A window: what `ViewManager` needs to stack it, and what a window answers to.
///
/// Its life: the template is copied, `OnOpen`, then every frame `OnUpdate` and, while it is the newest,
/// `OnCurrentWindowUpdate`. A close takes it off the stack at once; `OnClose` comes after its closing motion,
/// just before its objects go. An override calls the base, which tells those who listen to `OnWindowClose`.
class WindowBase : public rt::Component, public IMessageReceiver, public IUpdate {
public:
    virtual void OnOpen(const std::any& parameter);
    void ReceiveMessage(const GameMessage& /*message*/) override {}
    void OnUpdate(float /*deltaTime*/) override {}
    virtual void OnCurrentWindowUpdate(float deltaTime);   // an override calls the base for the back key
    virtual void OnClose();

    /// Closes the newest window of this id. Three ids may be open several times.
    void Close();
    void CloseWithoutAnim();
    /// Lets a button close this window, and the first such button the back key; there may be none.
    void CloseOnClick(const rt::Ref<rt::Button>& button);
    /// The back key clicks this one instead, as long as the player could.
    void ClickOnBack(const rt::Ref<rt::Button>& button) { wayBack = button; }
    /// Else it does this; empty: nothing.
    void LeaveOnBack(rt::Delegate<> leave) { leaveOnBack = std::move(leave); }
    /// Clicks in the next frame.
    void DelayClick(rt::Button& button);

    /// The one way to wait for a window: `co_await WindowBase::UntilClosed(window);`. One that never opened
    /// or has ended counts as closed. Its fields may be gone by then: take results in a listener.
    static rt::Routine UntilClosed(rt::Ref<WindowBase> window);
    /// False from the moment it is told to close, while it still moves away.
    bool IsOpen() const { return isOpen; }
    /// The player can have seen it on top. What he pressed or tapped before was meant for another window.
    bool IsSeen() const;

    rt::Callbacks<> OnWindowClose;

    rt::Ref<Tween_Close> TweenClose;   // none: the window vanishes
    std::string WindowId;
    rt::Ref<rt::Object> WinParent;   // the layer it was opened in

protected:
    /// Asks for the back key as `Input::TakeBack` does. A press that comes before `IsSeen` is used up.
    bool TakeBack() const;

    /// What the window was opened with; none when it is something else. A literal counts as a text, a double
    /// or an int as a float.
    template <class T>
    static std::optional<T> TryParameterAs(const std::any& parameter) {
        if (const T* given = std::any_cast<T>(&parameter)) return *given;
        if constexpr (std::is_same_v<T, std::string>) {
            if (const auto* given = std::any_cast<const char*>(&parameter)) return *given;
            if (const auto* given = std::any_cast<std::string_view>(&parameter)) return T(*given);
        } else if constexpr (std::is_same_v<T, float>) {
            if (const auto* given = std::any_cast<double>(&parameter)) return T(*given);
            if (const auto* given = std::any_cast<int>(&parameter)) return T(*given);
        }
        return std::nullopt;
    }
    /// The same for a window that cannot do without: throws, and a window whose `OnOpen` throws is closed.
    template <class T>
    T ParameterAs(const std::any& parameter) const {
        if (auto given = TryParameterAs<T>(parameter)) return std::move(*given);
        FailParameter(typeid(T), parameter.type());
    }

private:
    friend class ViewManager;
    static rt::Routine ClickLater(rt::Ref<rt::Button> button);
    [[noreturn]] void FailParameter(const std::type_info& wanted, const std::type_info& given) const;

    rt::Ref<rt::Button> wayBack;
    rt::Delegate<> leaveOnBack;
    float secondsOnTop = 0;
    bool isOpen = false;
    bool hasClosed = false;   // `OnClose` has run
};

/// A window without behaviour of its own.
class DummyWindow : public WindowBase {};

}   // namespace Common
