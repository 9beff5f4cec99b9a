#pragma once

#include "runtime/draw/Renderer.h"
#include "runtime/tween/Tween.h"

/// Lets the mark at the ball's target pulse while it is shown: the alpha of "_Color" on its renderer.
class Tween_BallMark : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_BallMark>& saved);

private:
    void Enabled() override;
    void Disabled() override;
    void SetAlpha(float alpha);

    rt::Ref<rt::Renderer> spriteRenderer;
    rt::Tween seq;
};

/// Spins it, once a second.
class Tween_BallMark2 : public rt::Component {
private:
    void Update() override;
};
