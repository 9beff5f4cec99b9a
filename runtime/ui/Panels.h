#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "runtime/core/Delegate.h"
#include "runtime/math/Vec.h"

namespace rt {

class Batch;
class Texture;
struct ScreenPlace;

/// Panels for developers, made anew each frame by plain calls:
///
///     rt::Panels::Drawing().Add(this, &Cheats::Draw);
///     void Cheats::Draw() {
///         rt::Panels::Window("Cheats", place, [&] {
///             if (rt::Panels::Button("Win")) Win();
///         });
///     }
///
/// Lengths are units of a screen 1242 wide, from its upper left corner. Items stand one below the other. The
/// calls may run several times in a frame; a button is pressed once all the same.
class Panels {
public:
    /// Raised once a frame, above everything else.
    static Callbacks<>& Drawing();

    /// Can be moved by its title, which changes `place`. Touches on it do not reach the game.
    static void Window(std::string_view title, Rect& place, const std::function<void()>& content);
    static void Text(std::string_view text);
    static bool Button(std::string_view text);
    /// True when the player has just changed it.
    static bool Toggle(std::string_view text, bool& isOn);
    static void Picture(const std::shared_ptr<Texture>& texture, float height);
    /// A part of its own height whose content moves; `position` is how far.
    static void ScrollArea(float height, float& position, const std::function<void()>& content);

    static bool Covers(Vec2 screenPoint);                         // where panels stood in the last frame
    static void Paint(Batch& batch, const ScreenPlace& screen);   // the frame calls it
};

}   // namespace rt
