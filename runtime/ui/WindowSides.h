#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/ui/UiBox.h"

namespace rt {

/// What a node has instead while the window is wide: `"wide"` in a layout, which tells its words.
///
/// A box that it names hangs on the window's sides, in the middle of whatever holds it, and is touched there.
/// Below a node that has such values everything stands as usual, on the box that holds it.
class WindowSides : public Component {
public:
    /// One value of the node. Between the two shapes of the window it is exchanged with the node's own.
    struct Value {
        std::string field;   // "scale", "GridLayout.align", "UiText.style.align"
        std::string value;   // as JSON
        static void Describe(Fields<Value>& saved);
    };
    static void Describe(Fields<WindowSides>& saved);

    /// Width by height from which pages use the window's sides: below it two halves side by side don't fit.
    static constexpr float PageShape = 1.58f;
    static bool AreUsed();

    /// Width of the window that it asks for, in units; below 0: the shape for pages.
    float room = -1;
    /// Shape up to which the sides follow the window: farther out one would miss what hangs there.
    float widest = 16.f / 9;

    /// The window is wide enough now.
    bool Holds() const { return holds; }
    /// Its box hangs on the window's sides now.
    bool Hangs() const { return holds && HasBox(); }
    /// What is wider than the screen goes on beside it, but not on such a page: it has things there.
    bool EndsInks() const { return room < 0 && Hangs(); }

    /// Keeps what it has in a narrow window.
    void StayNarrow(bool stays);
    /// Whoever changes the box changes both that it may have.
    void ChangeBoxes(const std::function<void()>& change);

    /// The nearest one, from that object upwards, whose box hangs there now.
    static const WindowSides* Above(const Object& object);
    /// Whether that pixel lies on a page that uses the window's sides.
    static bool IsOnPage(Vec2 pixel);

    /// When the window or any box has changed. The UI step of the frame calls it.
    static void FollowAll();

private:
    void Created() override { Follow(); }
    void Enabled() override;
    void Disabled() override;
    void Follow();
    bool HasRoom() const;
    bool HasBox() const;
    float MoreThanHolder() const;
    void Spread(float more);
    void Exchange();

    std::vector<Value> values;   // those that the node doesn't have now
    bool holds = false, staysNarrow = false;
    float spread = 0;   // units by which the window is wider than what holds the box
};

}   // namespace rt
