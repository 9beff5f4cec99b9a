#pragma once

#include <any>
#include <string>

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
    virtual void OnCurrentWindowUpdate(float /*deltaTime*/) {}   // the back key belongs here
    virtual void OnClose();

    /// Closes the newest window of this id. Three ids may be open several times.
    void Close();
    void CloseWithoutAnim();
    /// Lets a button close this window; there may be none.
    void CloseOnClick(const rt::Ref<rt::Button>& button);
    /// Clicks in the next frame.
    void DelayClick(rt::Button& button);

    rt::Callbacks<> OnWindowClose;

    rt::Ref<Tween_Close> TweenClose;   // none: the window vanishes
    std::string WindowId;
    rt::Ref<rt::Object> WinParent;   // the layer it was opened in

private:
    static rt::Routine ClickLater(rt::Ref<rt::Button> button);
};

/// A window without behaviour of its own.
class DummyWindow : public WindowBase {};

}   // namespace Common
