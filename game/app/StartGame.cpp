/*
 * Boots the game along two paths. `Created` raises the splash and starts `Begin`, which waits for
 * the condition given to `WaitFor`, switches the player's objects on, creates the engine and runs
 * the boot steps. `SplashCopied` reaches the same component through a static and starts the
 * routine that loads the start scene once `frameDelay` is 0.
 */
#include "game/app/StartGame.h"

#include "game/app/Pitchcraft.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/start/StartSteps.h"
#include "game/ui/Splash.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Scene.h"

namespace {
rt::Static<rt::Ref<StartGame>> current;
rt::Static<std::function<bool()>> isPlaceFree;
}   // namespace

void StartGame::Describe(rt::Fields<StartGame>& saved) {
    saved("splash", &StartGame::splash);
    saved("player", &StartGame::player);
    saved("frameDelay", &StartGame::frameDelay);
}

void StartGame::WaitFor(std::function<bool()> condition) {
    *isPlaceFree = std::move(condition);
}

void StartGame::Created() {
    *current = this;
    Splash::Raise(splash.Get());
    StartCoroutine(Begin());
}

/// Goes on within this call when nobody has the place.
rt::Routine StartGame::Begin() {
    co_await rt::Until([] { return !*isPlaceFree || (*isPlaceFree)(); });
    for (const rt::Ref<rt::Object>& part : player) part->SetActive(true);
    PZ::Pitchcraft::Instantiate();   // also ends the engine when the player leaves at once
    Common::StartSteps::Run(Common::StartSteps::Boot);
}

void StartGame::SplashCopied() {
    if (*current) (*current)->StartCoroutine((*current)->OpenStartScene());
}

void StartGame::Update() {
    // A delay of 3 without a network lasts three updates; with a network it drops to 0 at the
    // first.
    if (frameDelay < 1) return;
    frameDelay = rt::Profile::Current().network == rt::Profile::Network::None ? frameDelay - 1 : 0;
}

rt::Routine StartGame::OpenStartScene() {
    co_await rt::Until([this] { return frameDelay == 0; });
    // After a start error the boot scene stays.
    if (!Common::HasStartError()) rt::Scenes::Load(ScenePath::Start, rt::Scenes::Mode::Only);
}
