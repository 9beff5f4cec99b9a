#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/tween/Tween.h"

/// The rules of the jigsaw: its children pop in one after another, and a tap anywhere closes it.
class Win_JigsawActivityInfo : public Common::WindowBase {
public:
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    rt::Tween sequence;
};
