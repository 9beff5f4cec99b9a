#pragma once

#include "runtime/scene/Component.h"

/// Pops in from below. When it first shows, the dimmed backdrop behind it fades in.
class Tween_Prompt : public rt::Component {
public:
    static constexpr float DT = 0.15f;

protected:
    void Created() override { localScale = Place().LocalScale(); }
    void Start() override;
    void Enabled() override;
    virtual rt::Routine DelayPrompt();

    rt::Vec3 localScale;
};
