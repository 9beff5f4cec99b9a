#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiGraphic.h"
#include "runtime/ui/UiText.h"

// Motions that templates carry. They start when their object appears.

/// Pops in from below.
class Tween_Prompt : public rt::Component {
public:
    static constexpr float DT = 0.15f;

protected:
    void Created() override { localScale = Place().LocalScale(); }
    void Start() override {}
    void Enabled() override;
    virtual rt::Routine DelayPrompt();

    rt::Vec3 localScale;
};

/// Pops in by growing, well beyond its size and back.
class Tween_PromptButton : public rt::Component {
public:
    static constexpr float DT = 0.45f;
    static constexpr float overshoot = 3.2f;
    static void Describe(rt::Fields<Tween_PromptButton>& saved) {
        saved("onlyOnce", &Tween_PromptButton::onlyOnce);
    }

private:
    void Enabled() override;
    void Disabled() override;
    rt::Routine DelayPrompt();

    bool onlyOnce = false;
    rt::Vec3 localScale{1, 1, 1};
};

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

/// A slow pulse without end.
class Tween_Breathing : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_Breathing>& saved);

private:
    void Start() override;
    void Enabled() override { Shrink(); }
    void Disabled() override;
    void Shrink();
    void Grow();

    float max = 1, min = 0.95f;
    float bigDur = 1.4f, littleDur = 2;   // seconds
    rt::Vec3 scale{1, 1, 1};
};

/// Turns for ever.
class Tween_Wheeling : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_Wheeling>& saved) { saved("speed", &Tween_Wheeling::speed); }

private:
    void Enabled() override;
    void Disabled() override;

    float speed = 1;   // seconds a turn
    rt::Tween tween;
};

/// Tells who waits for it when a fading screen is covered and when it is over. Each listener hears it once.
class OnFade : public rt::Component {
public:
    static void Describe(rt::Fields<OnFade>& saved);

    rt::Callbacks<> FadeinCallback;    // covered: change what lies below now
    rt::Callbacks<> FadeoutCallback;   // over

    // Called by the clip
    void OnFadeinUI() { TellOnce(FadeinCallback); }
    void OnFadeoutUI() { TellOnce(FadeoutCallback); }

private:
    static void TellOnce(rt::Callbacks<>& callbacks);
};
