#pragma once

#include <memory>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class Tween_Breathing;

/// One card of the shirt number choice: a locker, and behind it the back of a shirt.
class UI_NumberCard : public rt::Component {
public:
    static void Describe(rt::Fields<UI_NumberCard>& saved);

    /// `wall`: behind the shirt.
    void Dress(rt::Color numberColor, rt::Color cloth, rt::Color wall);
    void SetShirt(const std::shared_ptr<rt::Texture>& picture);
    /// At once.
    void TurnUp(int value, bool isCaptain);
    /// It cannot be chosen until it has turned; that takes `FlipSeconds` after the delay.
    void Flip(float delay, int value, bool isCaptain);
    static constexpr float FlipSeconds = 0.36f;
    /// Answers a tap on the closed locker: 1 it shakes, 2 it swells, else nothing.
    void Rattle(int kind);
    void Breathe(bool isBreathing);
    /// It is the hero's now, and no choice any more.
    void Present(std::string_view name);

    rt::Toggle& Choice() const { return *Get<rt::Toggle>(); }
    int Number() const { return shownNumber; }

private:
    rt::Routine Turn(float delay, int value, bool isCaptain);

    rt::Ref<rt::Object> leaf;   // what turns
    rt::Ref<rt::Object> lock, locker, armband, tick;
    rt::Ref<rt::UiGraphic> face;
    rt::Ref<rt::UiRawImage> jersey;
    rt::Ref<rt::UiText> number, heroName;
    rt::Ref<Tween_Breathing> breathing;

    int shownNumber = 0;
    rt::RoutineHandle turning;
};
