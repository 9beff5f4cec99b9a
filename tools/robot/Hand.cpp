/*
 * Turns gestures into touch, text and key events and runs frames between them, so that the game
 * sees each state. Drag and Swipe only compute points and leave the feeding to Draw. Tap has three
 * courses: with insistsAfter set it goes to Insist, otherwise it waits for the control and draws
 * one tap, which TapOn follows with more if tapsAgain is set. Each gesture lifts its fingers and
 * runs a frame before it returns, so the next one starts with none down.
 */
#include "tools/robot/Hand.h"

#include "game/match/input/Yaw.h"
#include "runtime/device/Input.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "tools/robot/Eyes.h"

namespace robot {

using rt::InputFeed;

rt::Vec2 Hand::Screen() {
    return rt::Canvas::ScreenSize();
}

void Hand::Wait(float seconds) {
    // Counts 60 frames a second and cuts off the rest: 0.25 s are 15 frames, and less than 1/60 s
    // is none.
    for (int frames = static_cast<int>(seconds * 60); frames > 0; --frames) step();
}

static rt::Control* ControlAt(rt::Vec2 place) {
    const auto hits = rt::PointerEvents::HitsAt(place);
    return hits.empty() ? nullptr : hits.front()->Owner().GetAbove<rt::Control>();
}

static std::string NameOf(const rt::Ref<rt::Control>& control) {
    return control ? WindowName() + "/" + control->Name() : "nothing";
}

void Hand::Tap(rt::Vec2 place) {
    const rt::Ref<rt::Control> meant = ControlAt(place);
    // Taken before the touch, since the name includes the window, which the tap may change.
    const std::string first = NameOf(meant);
    if (tapsAgain > 0 && ControlAt(lastTap) == meant) place = lastTap;   // it moves no further than it must
    lastTap = place;
    // Insist neither waits for rest nor is followed by TapOn.
    if (insistsAfter > 0 && meant) return Insist(place, meant, first);
    while (meant && meant->AwaitsRest()) step();
    Draw({&place, 1});
    if (tapsAgain > 0) TapOn(place, meant, first);
}

/// Nothing tells him to wait.
void Hand::Insist(rt::Vec2 place, const rt::Ref<rt::Control>& meant, const std::string& name) {
    constexpr int most = 8;
    int lost = 0;
    // Ends when a click is answered, when eight are lost, or when something else lies at the
    // place. If the third click is the first to be answered, 2 is noted.
    for (bool answers = false; !answers && lost < most && ControlAt(place) == meant; lost += !answers) {
        if (lost > 0) Wait(insistsAfter);
        ++touches;
        InputFeed::TouchDown(0, place);
        step();
        // Asked between down and up, while the finger still holds the control. If the control has
        // gone by then, that counts as an answer too.
        answers = !meant || meant->IsPressed();
        InputFeed::TouchUp(0, place);
        step();
    }
    unanswered[name].push_back(lost);
}

void Hand::TapOn(rt::Vec2 place, const rt::Ref<rt::Control>& meant, const std::string& first) {
    constexpr int tap = 2;   // frames
    rt::Ref<rt::Control> shown = meant;
    int shownFor = 0;
    const auto watch = [&] {
        step();
        ++shownFor;
        // Another control under the finger starts the count of frames anew.
        if (const rt::Ref<rt::Control> now = ControlAt(place); now != shown) shown = now, shownFor = 0;
    };
    for (int taps = 0; taps < tapsAgain; ++taps) {
        // The two frames of the tap itself are part of the interval: 0.5 s are 28 frames of
        // waiting and 2 of tapping.
        for (int frame = static_cast<int>(tapsAgainAfter * 60); frame > tap; --frame) watch();
        // Both values are kept from before the touch, because the frames of the tap may already
        // bring up another control.
        const rt::Ref<rt::Control> found = shown;
        const float seconds = static_cast<float>(shownFor) / 60;
        ++touches;
        InputFeed::TouchDown(0, place);
        watch();
        // Noted only if the control differs from the one first meant and really took the press.
        if (found && found != meant && found->IsPressed())
            (found->costs ? paidUnseen : pressedUnseen)[first + " > " + NameOf(found)].push_back(seconds);
        InputFeed::TouchUp(0, place);
        watch();
    }
}

// Needs at least one point; a single one makes a tap of two frames.
void Hand::Draw(std::span<const rt::Vec2> points) {
    ++touches;
    InputFeed::TouchDown(0, points.front());
    step();
    for (const rt::Vec2 point : points.subspan(1)) {
        InputFeed::TouchMove(0, point);
        step();
    }
    InputFeed::TouchUp(0, points.back());
    step();
}

void Hand::TapTwo(rt::Vec2 first, rt::Vec2 second) {
    touches += 2;
    InputFeed::TouchDown(0, first);
    InputFeed::TouchDown(1, second);
    step();
    InputFeed::TouchUp(0, first);
    InputFeed::TouchUp(1, second);
    step();
}

void Hand::Drag(rt::Vec2 from, rt::Vec2 to, int frames) {
    std::vector<rt::Vec2> points;
    // Gives one point more than frames, both ends included; frames must be above 0, as it divides.
    for (int frame = 0; frame <= frames; ++frame)
        points.push_back(Lerp(from, to, static_cast<float>(frame) / static_cast<float>(frames)));
    Draw(points);
}

/// The game measures the angle at the top of the arc: 160 degrees are no bend, 125 the whole.
void Hand::Swipe(rt::Vec2 from, rt::Vec2 to, float curve) {
    constexpr int frames = 12;
    const float beside = rt::Screen::ShowsWorld() ? rt::Screen::Current().Beside() : 0;
    // A curve of 0.5 gives 142.5 degrees and 1 gives 125. Zero gives 180, whose half has so large
    // a tangent that the bulge vanishes.
    const float angle = curve == 0 ? 180 : 160 - 35 * std::min(std::abs(curve), 1.f);
    const rt::Vec2 way = to - from;
    // Perpendicular to the way, on the side that the sign of the curve picks. At 125 degrees the
    // arc rises by 0.5 / tan(62.5°), about 0.26 of the way's length.
    const rt::Vec2 bulge =
        rt::Vec2{-way.y, way.x} * std::copysign(0.5f / std::tan(angle / 2 * Yaw::Radians), curve);
    std::vector<rt::Vec2> points{from - way * 0.001f};   // the point of coming down is not part of a swipe
    for (int frame = 0; frame <= frames; ++frame) {
        const float share = static_cast<float>(frame) / frames;
        // The factor is 0 at both ends and 1 in the middle, so the arc starts and ends exactly on
        // the given points.
        const rt::Vec2 point = from + way * share + bulge * (4 * share * (1 - share));
        points.push_back(
            {rt::Clamp(point.x, 1 - beside, Screen().x + beside - 1), rt::Clamp(point.y, 1, Screen().y - 1)});
    }
    Draw(points);
}

void Hand::Pinch(rt::Vec2 center, float from, float to) {
    touches += 2;
    constexpr int frames = 6;
    for (int frame = 0; frame <= frames + 1; ++frame) {
        // The extra round lifts the fingers; the cap at 1 keeps them at the last distance while
        // they do.
        const float half = rt::Lerp(from, to, std::min(static_cast<float>(frame) / frames, 1.f)) / 2;
        const auto feed = frame == 0       ? InputFeed::TouchDown
                          : frame > frames ? InputFeed::TouchUp
                                           : InputFeed::TouchMove;
        feed(0, center - rt::Vec2{half, 0});
        feed(1, center + rt::Vec2{half, 0});
        step();
    }
    step();
}

void Hand::Type(std::string_view words) {
    InputFeed::Text(words);
    step();
}

void Hand::PressBack() {
    Wait(0.25f);   // until he has seen what he leaves
    InputFeed::KeyDown(rt::Key::Back);
    step();
    InputFeed::KeyUp(rt::Key::Back);
    step();
}

}   // namespace robot
