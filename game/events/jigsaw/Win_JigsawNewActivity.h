#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// Announces the jigsaw, once a term. Parameter: the `rt::Delegate<>` that its main button runs.
class Win_JigsawNewActivity : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_JigsawNewActivity>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, continueBtn;
};
