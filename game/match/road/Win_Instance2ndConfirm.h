#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// The last question before a run on the champion road is given up. Its parameter is the `rt::Delegate<>`
/// that rewinds after all: for a video, unless rewinds are free. The back key does nothing: a run is given up
/// by its button alone.
class Win_Instance2ndConfirm : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Instance2ndConfirm>& saved);
    void OnOpen(const std::any& parameter) override;

    rt::Delegate<> OnExitGame;

private:
    void GiveUp();

    rt::Ref<rt::Button> quitBtn, rewindBtn, videoBtn;
};
