#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math/Vec.h"
#include "runtime/scene/Ref.h"

namespace rt {
class Control;
}

namespace robot {

/// All that the robot can do to the game: touch it, type, press the back key, and let frames pass. Pixels of
/// the game's screen, from its lower left corner.
class Hand {
public:
    /// `step` runs one frame.
    explicit Hand(std::function<void()> step) : step(std::move(step)) {}

    void Wait(float seconds);
    void Step() { step(); }

    void Tap(rt::Vec2 place);
    void TapTwo(rt::Vec2 first, rt::Vec2 second);   // in the same frame
    /// Down on the first point, one frame for each further one, up on the last.
    void Draw(std::span<const rt::Vec2> points);
    void Drag(rt::Vec2 from, rt::Vec2 to, int frames);
    /// With the bend that the game reads as `curve`, -1 to 1.
    void Swipe(rt::Vec2 from, rt::Vec2 to, float curve = 0);
    /// Two fingers left and right of `center`, from one distance to another.
    void Pinch(rt::Vec2 center, float from, float to);
    void PressBack();
    void Type(std::string_view words);

    static rt::Vec2 Screen();

    int touches = 0;   // fingers that have come down
    /// As many click: each tap is followed by others on the same place, each so many seconds later.
    int tapsAgain = 0;
    float tapsAgainAfter = 0;
    /// What those have pressed though it had only come since the first, and each time for how many seconds it
    /// had been there; and what they have paid for.
    std::map<std::string, std::vector<float>> pressedUnseen, paidUnseen;
    /// He clicks again, so many seconds later, on what has not answered. 0: he waits until it is lit.
    float insistsAfter = 0;
    /// How many clicks each control has left without an answer, each time that he wanted something of it.
    std::map<std::string, std::vector<int>> unanswered;

private:
    void Insist(rt::Vec2 place, const rt::Ref<rt::Control>& meant, const std::string& name);
    void TapOn(rt::Vec2 place, const rt::Ref<rt::Control>& meant, const std::string& first);

    std::function<void()> step;
    rt::Vec2 lastTap;
};

}   // namespace robot
