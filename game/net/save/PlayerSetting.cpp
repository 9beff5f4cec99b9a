/*
 * Ties the save to the life of the game: the first component becomes the instance, waits for the
 * save folder, loads the record and starts the loop that writes changes. Opened is raised before
 * the load and Loaded after it. If loading fails, the chain stops there, with neither loop nor
 * Loaded. Pausing and quitting save at once instead of waiting for the loop.
 */
#include "game/net/save/PlayerSetting.h"

#include <cerrno>
#include <cstring>

#include "game/foundation/Guarded.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace {

// Lives apart from the component, so listeners can register before one exists.
struct Instance {
    rt::Ref<PlayerSetting> inst;
    rt::Callbacks<PlayerSetting&> opened, loaded;
    rt::Callbacks<const std::string&> newPlayer;
    bool isiPad = false;
    bool hideUI = false, hideDebug = false;
};
rt::Static<Instance> instance;

}   // namespace

PlayerSetting* PlayerSetting::inst() {
    return instance->inst.Get();
}
rt::Callbacks<PlayerSetting&>& PlayerSetting::Opened() {
    return instance->opened;
}
rt::Callbacks<PlayerSetting&>& PlayerSetting::Loaded() {
    return instance->loaded;
}
rt::Callbacks<const std::string&>& PlayerSetting::NewPlayer() {
    return instance->newPlayer;
}
bool PlayerSetting::isiPad() {
    return instance->isiPad;
}
bool& PlayerSetting::hideUI() {
    return instance->hideUI;
}
bool& PlayerSetting::hideDebug() {
    return instance->hideDebug;
}

void PlayerSetting::Created() {
    // A second component removes itself before it touches any shared state.
    if (inst()) return Owner().Destroy();
    instance->inst = this;
    Owner().Persist();
    Opened().Raise(*this);
    const rt::Profile& device = rt::Profile::Current();
    // Width against 5/8 of the height: 768 x 1024 passes (640 needed), 1080 x 1920 does not (1200
    // needed).
    if (device.screenWidth >= device.screenHeight * 0.625) instance->isiPad = true;
    // Comes last: with the folder known, loading runs inside this call, and Opened must precede
    // Loaded.
    StartCoroutine(AsyncLoadSavePath());
}

/// Goes on within this call when the folder is known already.
rt::Routine PlayerSetting::AsyncLoadSavePath() {
    co_await rt::Until([] { return !rt::Folders::Save().empty(); });
    LoadSavePath();
}

void PlayerSetting::TellPlayer(const Trouble& trouble) {
    if (trouble == Trouble::AlreadyRunning)
        return Common::ShowStartError(Common::StartTrouble::AlreadyRunning);
    if (trouble == Trouble::CannotOpen)
        return Common::ShowStartError(Common::StartTrouble::NoSave, TroubleReason());
    // A full disk or used-up quota is recognised by the system's own text, so the reason must end
    // with it.
    const bool isFull =
        TroubleReason().ends_with(std::strerror(ENOSPC)) || TroubleReason().ends_with(std::strerror(EDQUOT));
    const Win_AlertBox::AlertBoxParameter message{
        .Title = "alert_title",
        .Content = isFull ? "save_write_failed" : "save_write_refused",
        .ContentParam = TroubleReason()};
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox,
                                               {.parameter = message, .onTop = true});
}

void PlayerSetting::LoadSavePath() {
    // Before Load, so that trouble met while loading reaches the player.
    OnTrouble().Add(this, &PlayerSetting::TellPlayer);
    if (!Load()) return;
    PZ::ABTest::AddOwnEffects();
    PZ::ABTest::ParseOnNewValue();
    PZ::CheckAndFixFirebaseDependencies();
    StartCoroutine(SaveChanges());   // not before: what reads flags may still throw
    // Last, so listeners find the flags parsed and the saving loop started.
    Loaded().Raise(*this);
}

/// Also while the game is paused.
rt::Routine PlayerSetting::SaveChanges() {
    for (;;) {
        co_await rt::RealSeconds(0.5f);
        Common::Guarded(CheckDirtyFlag);
        // The stored settings are apart from the record and are flushed even when it has not
        // changed.
        rt::Settings::FlushSoon();
    }
}

void PlayerSetting::Paused(bool paused) {
    // A surplus component on its way out must not save. Coming back from a pause needs nothing.
    if (paused && inst() == this) SaveBeforeLeaving();
}

void PlayerSetting::Quitting() {
    if (inst() == this) SaveBeforeLeaving();
}
