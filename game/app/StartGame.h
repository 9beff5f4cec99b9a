#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// First component of the game, in the boot scene: starts the match engine and opens the loading screen as
/// soon as the engine's data and the splash are in place.
class StartGame : public rt::Component {
public:
    static void Describe(rt::Fields<StartGame>& saved);

    /// The package of the engine calls it when the splash file is there.
    static void SplashCopied();

private:
    void Created() override;
    void Update() override;
    rt::Routine OpenStartScene();

    rt::Ref<rt::Object> splash;   // stands where the loading screen will show it
    int frameDelay = 0;           // frames that the loading screen waits while there is no network
};
