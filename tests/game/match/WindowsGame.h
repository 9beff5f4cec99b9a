/*
 * Opens the game at its start page with one career match set up, then opens windows there, reads
 * them and presses their buttons. The constructor chooses the first scene, and GoTo moves on to
 * later ones. The helpers that take a path search the current window, so one must be open, and
 * with several open they act on the newest.
 */
#pragma once

#include <gtest/gtest.h>

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "tests/game/OpenedGame.h"

/// The start page with a career match set up, for the windows of a match without the match.
class WindowsGame : public OpenedGame {
public:
    explicit WindowsGame(int scene, const Device& device = {.width = 547, .height = 972})
        : OpenedGame(device) {
        ReachStartPage();
        for (const char* on : {"plot_text", "show_match_info_title"}) PZ::ABTest::SetRemoteValue(on, "true");
        rt::Clock::SetTimeScale(1);
        GoTo(scene);
    }

    /// Forwards only.
    void GoTo(int scene) {
        // Passes through each scene on the way: from progress 7 to scene 9 it sets 7, 8 and 9 and
        // signs the first offer at each. With progress already beyond the scene the loop does
        // nothing.
        for (int progress = GameProgress::Progress(); progress <= scene; ++progress) {
            GameProgress::SetProgress(progress);
            SceneHelper::SignFirstOffer();
        }
        EXPECT_TRUE(PZ::GameDataEffective::SetupForSeason(scene));
    }

    static Common::ViewManager& Windows() { return Common::ViewManager::Instance(); }

    /// Returns when it has come to rest.
    template <class T = Common::WindowBase>
    rt::Ref<T> Open(const char* id, std::any parameter = {}) {
        const rt::Ref<T> window = Windows().OpenWindow<T>(id, {.parameter = std::move(parameter)});
        Wait(0.4);
        return window;
    }

    // Nodes of the newest window
    static rt::Object& Node(std::string_view path) {
        // A missing node throws with its path, so the helpers below need no check of their own.
        rt::Object* node = Windows().GetCurrentWindow()->Owner().Find(path);
        if (!node) throw rt::Error("no node " + std::string(path));
        return *node;
    }
    static bool Shows(std::string_view path) { return Node(path).IsActiveInScene(); }
    // Hidden text gives an empty string, so it cannot be told from a shown node without text.
    std::string Says(std::string_view path) const { return Shows(path) ? TextOf(Node(path).Path()) : ""; }
    void Press(std::string_view path) { Click(Node(path).Path()); }
};
