#pragma once

#include "game/net/save/PlayerSetting.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/scene/Frame.h"

/// A new player's save, in a folder of its own, without the game around it.
struct OwnSave {
    OwnSave() {
        rt::Folders::UseRoot(folder.path);
        rt::Folders::SupplySave(folder.path + "/save");
        if (!PlayerSetting::Load()) throw rt::Error("no save");
    }
    ~OwnSave() { rt::Frame::End(); }
    OwnSave(const OwnSave&) = delete;

private:
    const rt::TemporaryFolder folder;
};
