#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Tells, once, that guilds are open. Its parameter is the `rt::Delegate<>` that leads to their tab.
class Win_TeamUnlokced : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_TeamUnlokced>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void GoToGuild();

    rt::Ref<rt::Button> closeBtn, jumpToGuild;
    rt::Delegate<> showTab;
};
