#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// Explains the system's question about tracking before it comes. Its template binds the buttons.
class Win_ShareIDFA : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ShareIDFA>& saved);

    void OnOpen(const std::any& parameter) override;

    void OnAllowIDFA();
    void OnDenyIDFA() { Close(); }
    void HideClose();

    rt::Callbacks<> OnAllow;

private:
    rt::Ref<rt::Object> people, closeDlg;
    rt::Ref<rt::UiRawImage> uniform;
};
