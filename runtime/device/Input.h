#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "runtime/math/Vec.h"

namespace rt {

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int id = 0;
    Phase phase = Phase::Began;
    Vec2 position;   // pixels from the bottom left corner
    Vec2 movement;   // since the last frame
    bool isOverUi = false;
};

enum class Key {
    Back,   // Escape, or the phone's own key
    Return,
    Space,
    Tab,
    Backspace,
    Delete,
    Home,
    End,
    Left,
    Right,
    Up,
    Down,
    Control,
    Shift,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Count
};

/// A key that went down, or repeats while it is held; or a text that was written.
struct Stroke {
    std::optional<Key> key;
    std::string text;   // UTF-8, where there is no key
    bool withShift = false, withControl = false;
};

/// Touches and keys of this frame. Constant within a frame, except for the back key.
class Input {
public:
    /// An ended touch is listed for one frame.
    static std::span<const Touch> Touches();
    /// What the interface listens to: the touches and, off the mobile profile, the left mouse button as touch
    /// 0.
    static std::span<const Touch> Pointers();
    /// The pointers without hands that only hold the screen: what came down at its edge does not count beside
    /// others, nor when they have gone.
    static std::span<const Touch> Playing();
    /// Follows the first touch, else the mouse.
    static Vec2 Pointer();

    static bool WentDown(Key key);
    static bool IsHeld(Key key);

    /// True for the first who asks in a frame with a press; later ones see nothing. Otherwise one press would
    /// close two windows. Ask only when you act on it.
    static bool TakeBack();

    // The mouse itself, for the game off the mobile profile
    enum class Button { Left, Right, Middle };
    static bool WentDown(Button button);
    static bool WentUp(Button button);
    static bool IsHeld(Button button);
    static float Wheel();   // notches, up is positive

    /// All that was typed in this frame, in its order, for text fields. A slow frame has several.
    static std::span<const Stroke> Strokes();

    /// Where the caret is, in pixels: an input method shows beside it what is being composed.
    static void SetCaret(Rect place);
    static Rect Caret();

    /// The interface tells which touches it has taken (frame step 5).
    static void SetOverUi(int touchId, bool isOver);
};

/// What feeds the input: the window, a test, a recorded session. Positions as in `Touch`.
/// Down and up within one frame are spread over two, so that no tap is lost.
class InputFeed {
public:
    static void TouchDown(int id, Vec2 position);
    static void TouchMove(int id, Vec2 position);
    static void TouchUp(int id, Vec2 position);

    /// Under the mobile profile the left button is touch 0. The wheel touches nothing.
    static void MouseMove(Vec2 position);
    static void MouseDown(Input::Button button, Vec2 position);
    static void MouseUp(Input::Button button, Vec2 position);
    static void MouseWheel(float notches);

    static void KeyDown(Key key);   // again while it is held = repeated
    static void KeyUp(Key key);
    static void Text(std::string_view utf8);

    /// Everything held is let go, touches are cancelled: the focus went away.
    static void ReleaseAll();
};

}   // namespace rt
