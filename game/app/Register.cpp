/*
 * Registers the application's components by name and provides two steps of the start-up chain,
 * which run later and not during registration.
 */
#include "game/app/Register.h"

#include "game/app/Pitchcraft.h"
#include "game/app/SplashLoader.h"
#include "game/app/StartGame.h"
#include "game/app/UI_Load.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/start/StartSteps.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Registry.h"

void RegisterApp() {
    rt::Register<StartGame>("StartGame");
    rt::Register<UI_Load>("UI_Load");
    rt::Register<PZ::Pitchcraft>("Pitchcraft");

    // On no template that ships, and added by no code:
    rt::Register<SplashLoader>("SplashLoader");

    using Common::StartSteps;
    // The engine gets callbacks instead of values: the style test is asked when the engine wants
    // to know.
    StartSteps::Provide(StartSteps::Engine, [] {
        Common::VurireMatchAI::StartEngine({.fileCopy = "data/splash.dat",
                                            .onFileCopy = StartGame::SplashCopied,
                                            .until = PZ::ABTest::IsReady,
                                            .parameters = {}});
    });
    // Instance() is first reached inside the step, so registering does not create the application
    // root.
    StartSteps::Provide("PZ::Pitchcraft::Init", [] { PZ::Pitchcraft::Instance().Init(); });
}
