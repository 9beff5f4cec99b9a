#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/WindowShape.h"

namespace rt {

/// Hangs the node's box on the sides of the window while its `WideForm` holds: in the middle of whatever
/// holds the box, which it follows, too. Below a node in its wide form everything stands as usual, on the box
/// that holds it.
///
/// The canvas asks it what can be touched beside the screen, and where inks end.
class WindowSides : public Component {
public:
    static void Describe(Fields<WindowSides>& saved);

    /// Shape up to which they follow the window: farther out one would miss what hangs there.
    float widest = WindowShape::Widest;

    bool Hangs() const { return hangs; }
    /// What is wider than the screen goes on beside it, but not on a page that has things there.
    bool EndsInks() const { return endsInks; }
    /// Whether it, or what holds it, hangs there.
    static bool Hold(const Object& object);

    void Follow();
    /// Until it follows again the box stands as its layout says.
    void LetGo() { Spread(0); }
    /// All, when any box has changed. The UI step of the frame calls it.
    static void FollowBoxes();

private:
    void Created() override;
    void Destroyed() override;
    float MoreThanHolder() const;
    void Spread(float more);

    bool hangs = false, endsInks = false;
    float spread = 0;   // units by which the window is wider than what holds the box
};

}   // namespace rt
