/*
 * Moves a box outward as if its holder were as wide as the window, for as long as the node's
 * WideForm holds. Follow works out the missing width and Spread applies only the difference to
 * what it applied before, so repeated calls don't add up. The node must have a WideForm, which
 * Follow reads without a check.
 */
#include "runtime/ui/WindowSides.h"

#include <utility>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/scene/Registry.h"
#include "runtime/ui/BoxChanges.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/WideForm.h"

namespace rt {
namespace {

struct Hung {
    std::vector<WindowSides*> all;
    uint32_t seenChanges = 0;
};
Static<Hung> hung;

}   // namespace

void WindowSides::Describe(Fields<WindowSides>& saved) {
    saved("widest", &WindowSides::widest);
    saved("spread", &WindowSides::spread);   // a copy is not moved twice
}

void WindowSides::Created() {
    hung->all.push_back(this);
}

void WindowSides::Destroyed() {
    std::erase(hung->all, this);
}

bool WindowSides::Hold(const Object& object) {
    for (const Object* at = &object; at; at = at->Parent())
        if (const auto* sides = at->Get<WindowSides>(); sides && sides->hangs) return true;
    return false;
}

void WindowSides::FollowBoxes() {
    if (hung->seenChanges == detail::BoxChanges()) return;
    for (WindowSides* sides : hung->all)
        if (sides->Owner().IsActiveInScene()) sides->Follow();   // others change a box when they come back
    // Read again after the loop, so that changes made by Follow itself don't start another round
    // in the next frame.
    hung->seenChanges = detail::BoxChanges();
}

void WindowSides::Follow() {
    const auto& form = *Get<WideForm>();
    hangs = form.Holds();
    endsInks = hangs && form.room < 0;
    Spread(hangs ? MoreThanHolder() : 0);
}

float WindowSides::MoreThanHolder() const {
    const Canvas* canvas = Canvas::Above(Owner());
    const UiBox* holder = UiBox::Of(Owner()).ParentBox();
    const float width = WindowShape::WidthTo(widest);
    if (width <= Canvas::ScreenSize().x || !canvas || !holder) return 0;
    for (const Object* above = &holder->Owner(); above; above = above->Parent())
        if (const auto* form = above->Get<WideForm>(); form && form->Holds()) return 0;
    // Pixels become units first: 1600 pixels at scale 2 are 800 units, 200 more than a holder of
    // 600.
    return width / canvas->Scale() - holder->Size().x;
}

/// Each anchor moves out with the sides. What else has moved the box meanwhile stays.
void WindowSides::Spread(float wanted) {
    // Going from 0 to 200 moves an edge anchored at 0 by -100 and one anchored at 1 by 100; one at
    // 0.5 stays. Going back to 0 reverses just that.
    const float more = wanted - std::exchange(spread, wanted);
    if (more == 0) return;
    UiBox& box = UiBox::Of(Owner());
    box.SetOffsets(box.OffsetMin() + Vec2{(box.AnchorMin().x - 0.5f) * more, 0},
                   box.OffsetMax() + Vec2{(box.AnchorMax().x - 0.5f) * more, 0});
}

}   // namespace rt
