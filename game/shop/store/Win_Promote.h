#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// Recommends another game. The map stops offering it once he has followed the link.
class Win_Promote : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Promote>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    void Download();

    rt::Ref<rt::Button> btnClose, btnDownload;
};
