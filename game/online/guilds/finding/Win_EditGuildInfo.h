#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// The leader changes his guild. Its parameter is the `Srv::GuildBaseInfo` that fills the form.
class Win_EditGuildInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_EditGuildInfo>& saved) { saved("close", &Win_EditGuildInfo::close); }
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> close;
};
