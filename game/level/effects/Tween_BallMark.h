#pragma once

#include "runtime/draw/Renderer.h"
#include "runtime/tween/Tween.h"

/// Lets the mark at the ball pulse while it is shown.
class Tween_BallMark : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_BallMark>& saved);

private:
    void Enabled() override;
    void Disabled() override;
    void SetShare(float share);

    rt::Ref<rt::Renderer> spriteRenderer;
    rt::Tween seq;
};

/// Spins it, once a second.
class Tween_BallMark2 : public rt::Component {
private:
    void Update() override;
};
