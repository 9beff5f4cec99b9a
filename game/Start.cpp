/*
 * Brings the game up from nothing to its first scene: drawing, then the registrations of the
 * runtime and of the game, then the UI, and last the boot scene. Two listeners hooked up on the
 * way turn trouble reported later, by the match engine or by the save, into messages for the
 * player.
 */
#include "game/Start.h"

#include "game/career/Register.h"
#include "game/engine/Register.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Register.h"
#include "game/foundation/ScenePath.h"
#include "game/foundation/StartError.h"
#include "game/foundation/ViewManager.h"
#include "game/foundation/WindowID.h"
#include "game/gamedata/Register.h"
#include "game/match/Register.h"
#include "game/net/PlayerSetting.h"
#include "game/net/Register.h"
#include "game/ui/Dialogs.h"
#include "game/ui/Register.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/audio/Audio.h"
#include "runtime/draw/Renderer.h"
#include "runtime/motion/Animator.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"

namespace {

void TellEngineError(const std::string& reason) {
    Common::ShowStartError(reason);
}

// Everything but `CannotOpen` ends in the alert box, so a new kind of trouble would be told there
// as a failed write until it gets a branch of its own.
void TellSaveTrouble(const PlayerSetting::Trouble& trouble) {
    if (trouble == PlayerSetting::Trouble::CannotOpen) {
        Common::ShowStartError("Your saved career cannot be opened. It has not been changed.");
    } else {
        const Win_AlertBox::AlertBoxParameter message{.Title = "alert_title", .Content = "save_cannot_write"};
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox,
                                                   {.parameter = message, .onTop = true});
    }
}

}   // namespace

void OpenGame() {
    rt::StartDrawing();   // before the UI, which lies above
    rt::RegisterUi();
    rt::RegisterAudio();
    rt::RegisterMotion();
    rt::RegisterPhysics();
    RegisterFoundation();
    RegisterNet();
    RegisterGameData();
    RegisterEngine();
    RegisterGameUi();
    RegisterCareer();
    RegisterMatch();

    rt::Ui::Start();
    // Both listeners are in place before the boot scene loads, so that trouble raised during the
    // load is told too.
    Common::VurireMatchAI::OnStartFailed.AddListener(&TellEngineError);
    PlayerSetting::OnTrouble().Add(&TellSaveTrouble);
    // Asked before the load, so that missing files end in a message naming the data folder.
    if (!rt::Content::Has(ScenePath::Boot)) {
        Common::ShowStartError("The game's files are missing in " + rt::Folders::Data());
        return;
    }
    rt::Scenes::LoadNow(ScenePath::Boot, rt::Scenes::Mode::Only);
}
