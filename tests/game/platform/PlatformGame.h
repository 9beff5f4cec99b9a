#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "runtime/services/Script.h"
#include "runtime/ui/TextField.h"
#include "tests/game/OpenedGame.h"

namespace WindowID = Common::WindowID;

/// The game at its start page, for windows that are opened over it.
class PlatformGame : public testing::Test, public OpenedGame {
protected:
    PlatformGame() : OpenedGame({.width = 547, .height = 972}) {}
    void SetUp() override { ReachStartPage(); }

    void Open(std::string_view id, std::any parameter = {}) {
        ASSERT_TRUE(Common::ViewManager::Instance().OpenWindow(id, std::move(parameter)));
        Wait(0.6);
    }
    static std::string Window() { return Common::ViewManager::Instance().CurrentWindowId().value_or(""); }
    /// The whole path of a node of the newest window.
    static std::string In(std::string_view path) {
        return Common::ViewManager::Instance().GetCurrentWindow()->Owner().Path().append("/").append(path);
    }
    void Press(std::string_view path) {
        Click(In(path));
        Wait(0.6);
    }
    void Write(std::string_view path, std::string_view text) {
        Find(In(path)).Get<rt::TextField>()->SetText(text);
    }

public:
    /// What went to a service, in order.
    static std::vector<std::string> Sent(std::string_view operation) {
        std::vector<std::string> details;
        for (const auto& call : rt::ServiceScript::Calls())
            if (call.operation == operation) details.push_back(call.details);
        return details;
    }
};
