#pragma once

#include <any>

#include "game/foundation/windows/WindowBase.h"

namespace Common {

/// A full screen below all windows. No screen of the game is one.
class ViewBase : public rt::Component, public IMessageReceiver, public IUpdate {
public:
    virtual void OnOpen(const std::any& /*parameter*/) {}
    void ReceiveMessage(const GameMessage& /*message*/) override {}
    void OnUpdate(float /*deltaTime*/) override {}
    virtual void OnClose() {}
};

struct ViewID {
    static constexpr const char* Invalid = "";
    static constexpr const char* MainView = "";
};

}   // namespace Common
