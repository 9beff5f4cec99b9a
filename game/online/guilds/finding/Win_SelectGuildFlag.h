/*
 * Offers flags in a window and hands the chosen one to whoever listens on OnSelectFlag.
 */
#pragma once

#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// All flags that a guild may fly.
class Win_SelectGuildFlag : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_SelectGuildFlag>& saved);
    void OnOpen(const std::any& parameter) override;

    // Gets the name of the tapped badge; leaving by CloseBtn does not raise it.
    rt::Callbacks<std::string> OnSelectFlag;

private:
    void OnClickFlg(const std::string& name);   // sic

    rt::Ref<rt::Object> orign, content;   // sic
    rt::Ref<rt::Button> CloseBtn;
};
