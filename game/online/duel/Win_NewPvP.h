#pragma once

#include "game/foundation/windows/WindowBase.h"

class SpecialPic;

/// Announces the duels on the map. With the parameter true its button leads to the lobby; else it only
/// closes.
class Win_NewPvP : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NewPvP>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, playBtn;
    rt::Ref<SpecialPic> pic;
};
