#pragma once

#include <functional>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// First component of the game, in the boot scene: shows the splash, opens the save, starts the match engine
/// and opens the loading screen as soon as the engine's data is in place.
class StartGame : public rt::Component {
public:
    static void Describe(rt::Fields<StartGame>& saved);

    /// Before the game opens: it touches nothing of the player's until this is true. Asked in each frame.
    static void WaitFor(std::function<bool()> isPlaceFree);

    /// The package of the engine calls it when the splash file is there.
    static void SplashCopied();

private:
    void Created() override;
    void Update() override;
    rt::Routine Begin();
    rt::Routine OpenStartScene();

    rt::Ref<rt::Object> splash;                // stands where the loading screen will show it
    std::vector<rt::Ref<rt::Object>> player;   // off until his files are free
    int frameDelay = 0;   // frames that the loading screen waits while there is no network
};
