/*
 * Declares the rules window: its close button, the parent of the rules, and the tween that
 * `OnOpen` keeps so that `OnClose` can stop it even when it has not finished.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"

/// The rules of the jigsaw: they pop in one after another.
class Win_JigsawActivityInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_JigsawActivityInfo>& saved) {
        saved("closeBtn", &Win_JigsawActivityInfo::closeBtn);
        saved("steps", &Win_JigsawActivityInfo::steps);
    }
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::Object> steps;
    rt::Tween sequence;
};
