#include "game/net/PlayerSetting.h"

#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"

namespace {

struct Instance {
    rt::Ref<PlayerSetting> inst;
    bool isiPad = false;
};
rt::Static<Instance> instance;

}   // namespace

PlayerSetting* PlayerSetting::inst() {
    return instance->inst.Get();
}
bool PlayerSetting::isiPad() {
    return instance->isiPad;
}

void PlayerSetting::Created() {
    if (inst()) return Owner().Destroy();
    instance->inst = this;
    Owner().Persist();
    const rt::Profile& device = rt::Profile::Current();
    if (device.screenWidth >= device.screenHeight * 0.625) instance->isiPad = true;
    StartCoroutine(AsyncLoadSavePath());
}

/// Goes on within this call when the folder is known already.
rt::Routine PlayerSetting::AsyncLoadSavePath() {
    co_await rt::Until([] { return !rt::Folders::Save().empty(); });
    LoadSavePath();
}

void PlayerSetting::LoadSavePath() {
    if (!Load()) {
        // Whoever listens tells the player and ends the game; without anybody it ends at once
        if (OnTrouble().Count() == 0) rt::AppLife::Quit();
        return;
    }
    PZ::ABTest::ParseOnNewValue();
    PZ::CheckAndFixFirebaseDependencies();
    Schedule(&PlayerSetting::SaveChanges, 0, 0.5f);   // not before: what reads flags may still throw
}

void PlayerSetting::Update() {
    PZ::RemoteAnswers::Deliver();
}

void PlayerSetting::Paused(bool paused) {
    if (paused && inst() == this) SaveBeforeLeaving();
}

void PlayerSetting::Quitting() {
    if (inst() == this) SaveBeforeLeaving();
}
