/*
 * Makes the developer components known to the engine by name and hooks the developer mode into the
 * game. Registration happens at once, while the two hooks run later: one when the splash screen
 * reports its start-up as sent, the other at the pointer step of the frame. Both ask CheatingTool
 * at that moment whether they have anything to do.
 */
#include "game/devtools/Register.h"

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/devtools/checker/BallDestAutoInput.h"
#include "game/devtools/checker/LevelChecker.h"
#include "game/devtools/checker/UI_CheckTools.h"
#include "game/devtools/overlays/CheckResource.h"
#include "game/devtools/overlays/Overlays.h"
#include "game/devtools/panel/CheatingTool.h"
#include "game/devtools/panel/LineEditor.h"
#include "game/devtools/scenes/DebugCameras.h"
#include "game/devtools/scenes/TestScenes.h"
#include "game/devtools/scenes/UI_ClothViewer.h"
#include "game/foundation/AppState.h"
#include "game/match/scene/Match.h"
#include "game/ui/Splash.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Registry.h"

namespace {

/// From the save, which comes after the game's root.
void TakeUpTheMode() {
    // The flag is written in both cases, so it also goes off when the mode is off.
    PZ::AppState::Instance().ShowDebugInfo = PZ::CheatingTool::IsOn();
    if (PZ::CheatingTool::IsOn()) GlobalFPS::Show();
}

// Runs again and again, so it must be cheap and repeatable: it leaves early unless the shooter is
// wanted, does nothing between matches, and GetOrAdd keeps a match from getting a second one.
void AddAutoShooter() {
    if (!PZ::CheatingTool::WantsAutoShooter()) return;
    if (const PZ::Match* match = PZ::Match::GetMatch()) match->Owner().GetOrAdd<BallDestAutoInput>();
}

}   // namespace

void RegisterDevTools() {
    // Each type goes by its bare name, without its namespace, so two tools of the same name in
    // different namespaces would claim the same entry.
    rt::Register<BallDestAutoInput>("BallDestAutoInput");
    rt::Register<LevelChecker>("LevelChecker");
    rt::Register<UI_CheckTools>("UI_CheckTools");
    rt::Register<CheckResource>("CheckResource");
    rt::Register<CpuInfo>("CpuInfo");
    rt::Register<MatchDebugInfo>("MatchDebugInfo");
    rt::Register<GlobalFPS>("GlobalFPS");
    rt::Register<PZ::DisplayFPS>("DisplayFPS");
    rt::Register<PZ::FpsDisplay>("FpsDisplay");
    rt::Register<PZ::CheatingTool>("CheatingTool");
    rt::Register<LineEditor>("LineEditor");
    rt::Register<CustomCamera>("CustomCamera");
    rt::Register<PZ::DebugCamera>("DebugCamera");
    rt::Register<BannerTest>("BannerTest");
    rt::Register<LoadStadiumTest>("LoadStadiumTest");
    rt::Register<TestExplode>("TestExplode");
    rt::Register<UI_ClothViewer>("UI_ClothViewer");

    // On no template that ships, and added by no code:
    rt::Register<DebugMessage>("DebugMessage");
    rt::Register<DisplayDebugInfo>("DisplayDebugInfo");
    rt::Register<PlayerDebugInfoProp>("PlayerDebugInfoProp");

    // The mode cannot be read here yet, as it depends on the save, so reading it is put off until
    // this signal.
    Splash::OnStartUpSent().Add(TakeUpTheMode);
    rt::Frame::On(rt::Step::PointerEvents, AddAutoShooter);
}
