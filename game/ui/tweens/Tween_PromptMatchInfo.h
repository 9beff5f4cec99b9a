#pragma once

#include "game/ui/tweens/Tween_Prompt.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiGraphic.h"

/// The two sides of a match run into each other before it begins.
class Tween_PromptMatchInfo : public Tween_Prompt {
public:
    static constexpr float DT = 0.3f;
    static void Describe(rt::Fields<Tween_PromptMatchInfo>& saved);

private:
    void Start() override;
    void Enabled() override {}
    rt::Routine DelayPrompt() override;

    rt::Ref<rt::UiGraphic> bg;
    rt::Ref<rt::UiBox> left, right, V;
    bool PromptBG = true;
};
