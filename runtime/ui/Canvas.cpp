/*
 * Paints the tree of objects below a canvas and finds which graphics a touch meets. Both walks
 * take the parent first, then its children in order, and hand down what groups set; the hits are
 * turned round at the end, so what is painted last is met first. Branches with an enabled canvas
 * of their own are left to that one. `FitScreen` or `FitView` has to set the scale before painting
 * uses it.
 */
#include "runtime/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/CarryOn.h"
#include "runtime/ui/WindowSides.h"

namespace rt {
namespace {

Static<std::vector<Canvas*>> canvases;

struct Inherited {
    float alpha = 1;
    bool blocksRays = true;
};

Inherited Below(const Object& object, Inherited above) {
    const UiGroup* group = object.Get<UiGroup>();
    if (!group || !group->IsEnabled()) return above;
    // Cleared before the group's own values come in, so those still count: alpha 0.5 below 0.5
    // gives 0.25, but 0.5 with this set.
    if (group->ignoresGroupsAbove) above = {};
    return {above.alpha * group->alpha, above.blocksRays && group->blocksRays};
}

bool AcceptsRay(const Object& object, Vec2 point) {
    for (Component* component : object.Components())
        if (const auto* filter = dynamic_cast<UiRayFilter*>(component); filter && component->IsEnabled())
            if (!filter->AcceptsRay(point)) return false;
    return true;
}

/// A part of the tree with a canvas of its own is painted by that one.
bool IsOtherCanvas(const Object& object) {
    const Canvas* canvas = object.Get<Canvas>();
    return canvas && canvas->IsEnabled();
}

/// For what uses the whole picture: nothing ends where the screen does.
ScreenPlace WithoutEnds(const ScreenPlace& screen) {
    // With width and whole equal, `CarryOn` returns at once and `PaintTree` makes no second
    // exchange further down.
    return {screen.zoom, 0, screen.whole, screen.whole};
}

class Painter {
public:
    Painter(Batch& batch, const Matrix& fromWorld, float scale, const ScreenPlace& screen, Canvas::Part part)
        : batch(batch), fromWorld(fromWorld), scale(scale), screen(screen), part(part) {}

    void Paint(const Object& canvas) {
        part == Canvas::Part::Unfilmed ? PaintUnfilmed(canvas, {}) : PaintTree(canvas, {});
    }

private:
    void PaintUnfilmed(const Object& object, Inherited above) {
        // Hands on `above` without this object's own group: `PaintNode` adds that itself, and an
        // alpha of 0.5 would otherwise count twice.
        if (object.Get<UiUnfilmed>()) return PaintTree(object, above);
        const Inherited now = Below(object, above);
        for (const Object* child : object.Children())
            if (child->IsActive() && !IsOtherCanvas(*child)) PaintUnfilmed(*child, now);
    }

    void PaintTree(const Object& object, Inherited above) {
        if (part == Canvas::Part::Filmed && object.Get<UiUnfilmed>()) return;
        if (screen.whole <= screen.width || !EndsInks(object)) return PaintNode(object, above);
        const ScreenPlace around = std::exchange(screen, WithoutEnds(screen));
        PaintNode(object, above);
        screen = around;
    }

    static bool EndsInks(const Object& object) {
        const auto* sides = object.Get<WindowSides>();
        return sides && sides->EndsInks();
    }

    void PaintNode(const Object& object, Inherited above) {
        const Inherited now = Below(object, above);
        if (now.alpha <= 0) return;
        const UiMask* mask = EnabledPart<UiMask>(object);
        const UiClip* clip = EnabledPart<UiClip>(object);
        if (mask) batch.BeginMask();
        // The shape gets full alpha, so a fading group does not thin out the mask. What is seen of
        // the graphic is painted separately below.
        if (mask) PaintGraphics(object, {1, true});
        if (mask) batch.UseMask();
        if (!mask || mask->showsGraphic) PaintGraphics(object, now);
        // Comes after the object's own graphics, so the clip cuts only the children.
        if (clip) PushClip(object);

        for (const Object* child : object.Children())
            if (child->IsActive() && !IsOtherCanvas(*child)) PaintTree(*child, now);

        if (clip) batch.PopClip();
        if (mask) batch.PopMask();
    }

    template <class T>
    static const T* EnabledPart(const Object& object) {
        const T* part = object.Get<T>();
        return part && part->IsEnabled() ? part : nullptr;
    }

    void PaintGraphics(const Object& object, Inherited now) {
        for (Component* component : object.Components()) {
            auto* graphic = dynamic_cast<UiGraphic*>(component);
            if (!graphic || !graphic->IsEnabled()) continue;
            UiPaint paint{batch, fromWorld, scale, Color{1, 1, 1, now.alpha}, screen};
            graphic->Paint(paint);
        }
    }

    void PushClip(const Object& object) {
        const Matrix toBatch = fromWorld * object.Place().LocalToWorld();
        const UiGraphic* graphic = object.Get<UiGraphic>();
        const Rect area = UiBox::Of(object).Area();
        std::array<Vec2, 4> outline{
            Vec2{area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}};
        // The graphic's outline goes before the box, the same choice `UiClip::AcceptsRay` makes
        // for touches.
        if (graphic) outline = graphic->Outline();
        for (Vec2& corner : outline) {
            const Vec3 at = TransformPoint(toBatch, {corner.x, corner.y, 0});
            corner = {at.x, at.y};
        }
        CarryOn(outline, screen, graphic);
        batch.PushClip(outline);
    }

    Batch& batch;
    const Matrix fromWorld;
    const float scale;
    ScreenPlace screen;
    const Canvas::Part part;
};

/// A touch, and where it meets the canvas.
struct Place {
    Vec2 pixel;
    Vec3 point;
};

/// Beside the screen there are only sides of the window, and what reaches from edge to edge of the screen:
/// that is met at the edge next to the touch.
struct Meeting {
    Place real, onScreen;
    bool isBeside = false;

    bool Hits(const UiGraphic& graphic, bool isAtSides) const {
        const UiBox& box = graphic.Box();
        // Beside the screen the real point counts only for what hangs on the window's sides; the
        // point at the edge counts for what spans the screen.
        if ((isAtSides || !isBeside) && graphic.IsHit(box.WorldToLocal(real.point))) return true;
        return isBeside && ReachesAcross(box) && graphic.IsHit(box.WorldToLocal(onScreen.point));
    }
    static bool ReachesAcross(const UiBox& box) {
        const auto corners = box.WorldCorners();
        const auto [left, right] = std::ranges::minmax(corners, {}, &Vec3::x);
        // Allows one pixel at each edge: on a screen 1242 wide, from 1 or less to 1241 or more.
        return left.x <= 1 && right.x >= Canvas::ScreenSize().x - 1;
    }
};

void CollectHits(const Object& object, const Meeting& touch, bool isAtSides, Inherited above,
                 std::vector<UiGraphic*>& hits) {
    const auto* sides = object.Get<WindowSides>();
    isAtSides |= sides && sides->Hangs();
    if (!AcceptsRay(object, isAtSides ? touch.real.pixel : touch.onScreen.pixel)) return;
    const Inherited now = Below(object, above);
    // Only this object's graphics are passed over. The walk goes on, as a group further down may
    // ignore those above. Alpha is not asked.
    if (now.blocksRays)
        for (Component* component : object.Components()) {
            auto* graphic = dynamic_cast<UiGraphic*>(component);
            if (!graphic || !graphic->IsEnabled() || !graphic->takesRays) continue;
            if (touch.Hits(*graphic, isAtSides)) hits.push_back(graphic);
        }
    for (const Object* child : object.Children())
        if (child->IsActive() && !IsOtherCanvas(*child)) CollectHits(*child, touch, isAtSides, now, hits);
}

}   // namespace

void Canvas::Describe(Fields<Canvas>& saved) {
    saved("mode", &Canvas::mode);
    saved("order", &Canvas::order);
    saved("reference", &Canvas::reference);
    saved("match", &Canvas::match);
    saved("wideMatch", &Canvas::wideMatch);
    saved("beside", &Canvas::beside);
}

Vec2 Canvas::ScreenSize() {
    const Profile& profile = Profile::Current();
    // Without a known screen the default design size is used, which keeps zero out of the
    // logarithms in `ScaleFor` and the division in `IsWide`.
    if (profile.screenWidth <= 0 || profile.screenHeight <= 0) return {1242, 2208};
    return {static_cast<float>(profile.screenWidth), static_cast<float>(profile.screenHeight)};
}

float Canvas::ScaleFor(Vec2 screen, Vec2 reference, float match) {
    // Blends the two ratios by their logarithms: twice the width at equal height gives 2 for match
    // 0, 1 for match 1 and about 1.41 for 0.5. All sizes must be above zero.
    return std::exp2((1 - match) * std::log2(screen.x / reference.x) +
                     match * std::log2(screen.y / reference.y));
}

std::vector<Canvas*> Canvas::All() {
    std::vector<Canvas*> all = *canvases;
    // False sorts before true, so a world canvas of order 5 still lies below a screen canvas of
    // order -1. The stable sort keeps equal ones in the order they were enabled.
    std::ranges::stable_sort(
        all, {}, [](const Canvas* canvas) { return std::pair(canvas->mode == Mode::Screen, canvas->order); });
    return all;
}

Canvas* Canvas::Above(const Object& object) {
    return object.GetAbove<Canvas>();
}

/// The boxes below read their sizes when they wake, and whether they hang on the window's sides.
void Canvas::Created() {
    // Taken before `FitScreen`, which may read the space beside the screen. `Enabled` emplaces
    // again and replaces this one, so a canvas holds one at most.
    if (beside != Beside::Nothing && IsEnabled()) widened.emplace();
    FitScreen();
}

void Canvas::Enabled() {
    canvases->push_back(this);
    if (beside != Beside::Nothing) widened.emplace();
}

void Canvas::Disabled() {
    std::erase(*canvases, this);
    widened.reset();
}

void Canvas::FitScreen() {
    if (mode != Mode::Screen) return;
    const Vec2 screen = ScreenSize();
    scale = ScaleFor(screen, reference, IsWide() ? wideMatch : match);
    UiBox& box = UiBox::Of(Owner());
    box.SetAnchors({0, 0}, {0, 0});
    const float more = beside == Beside::All ? 2 * Screen::Current().Beside() : 0;
    // Divided by the scale because the local scale set below multiplies it back to pixels. The
    // extra width counts both sides, as the position stays at the middle of the screen.
    box.SetSizeDelta(Vec2{screen.x + more, screen.y} / scale);
    // This runs in every UI step, so position and scale are written only when they differ.
    if (box.AnchoredPosition() != screen / 2) box.SetAnchoredPosition(screen / 2);
    if (Place().LocalScale() != Vec3{scale, scale, scale}) Place().SetLocalScale({scale, scale, scale});
}

void Canvas::Paint(Batch& batch, const ScreenPlace& screen, Part part) const {
    if (mode == Mode::World)
        return Painter(batch, Place().WorldToLocal(), scale, screen, part).Paint(Owner());
    const float zoom = screen.zoom;
    const Matrix toPixels{{{zoom, 0, 0, 0}, {0, zoom, 0, 0}, {0, 0, 1, 0}, {screen.left, 0, 0, 1}}};
    // The matrix above keeps the real left offset: with zoom 2 and left 50, pixel 100 lands at
    // 250. Only the painter is told that nothing ends.
    const ScreenPlace own = beside == Beside::All ? WithoutEnds(screen) : screen;
    Painter(batch, toPixels, scale * zoom, own, part).Paint(Owner());
}

void Canvas::FitView(const View& view) {
    // Held at the near plane or beyond, for a canvas at or behind the camera. With 800 pixels per
    // metre there and units of 0.01 m, the scale is 8.
    const float depth = std::max(view.ToPixels(Place().Position()).z, view.near);
    scale = view.PixelsPerMetre(depth) * Length(TransformDirection(Place().LocalToWorld(), {1, 0, 0}));
}

Vec3 Canvas::PixelToWorld(Vec2 pixel) const {
    if (mode == Mode::Screen) return {pixel.x, pixel.y, 0};
    constexpr Vec3 nowhere{1e9f, 1e9f, 1e9f};
    const Camera* camera = Camera::Main();
    if (!camera) return nowhere;
    const Ray ray = camera->PixelRay(pixel);
    const Vec3 across = TransformDirection(Place().LocalToWorld(), {0, 0, 1});
    const float distance = Dot(Place().Position() - ray.origin, across) / Dot(ray.direction, across);
    // A ray along the plane divides by zero and gives no finite distance; a canvas behind the
    // camera gives a negative one. Both end far from any box.
    return distance > 0 && std::isfinite(distance) ? ray.At(distance) : nowhere;
}

std::vector<UiGraphic*> Canvas::HitsAt(Vec2 screenPoint) const {
    const float width = ScreenSize().x;
    const bool isBeside =
        mode == Mode::Screen && beside != Beside::All && (screenPoint.x < 0 || screenPoint.x > width);
    // One pixel inside the edge: on a width of 1242, x = -40 becomes 1 and 1300 becomes 1241, so
    // graphics spanning the screen are still met.
    const Vec2 onScreen = isBeside ? Vec2{Clamp(screenPoint.x, 1, width - 1), screenPoint.y} : screenPoint;
    const Meeting touch{
        {screenPoint, PixelToWorld(screenPoint)}, {onScreen, PixelToWorld(onScreen)}, isBeside};
    std::vector<UiGraphic*> hits;
    if (Owner().IsActiveInScene()) CollectHits(Owner(), touch, false, {}, hits);
    std::ranges::reverse(hits);
    return hits;
}

void UiGroup::Describe(Fields<UiGroup>& saved) {
    saved("alpha", &UiGroup::alpha);
    saved("isInteractable", &UiGroup::isInteractable);
    saved("blocksRays", &UiGroup::blocksRays);
    saved("ignoresGroupsAbove", &UiGroup::ignoresGroupsAbove);
}

bool UiGroup::IsInteractable(const Object& object) {
    for (const Object* at = &object; at; at = at->Parent()) {
        const UiGroup* group = at->Get<UiGroup>();
        if (!group || !group->IsEnabled()) continue;
        // Asked before `ignoresGroupsAbove`: a group that is off blocks even when it ignores those
        // above, and one that is on ends the climb only with that flag.
        if (!group->isInteractable) return false;
        if (group->ignoresGroupsAbove) return true;
    }
    return true;
}

bool UiClip::AcceptsRay(Vec2 screenPoint) const {
    const UiBox& box = UiBox::Of(Owner());
    const Vec2 local = box.PixelToLocal(screenPoint);
    const UiGraphic* graphic = Get<UiGraphic>();
    return graphic ? graphic->IsHit(local) : box.Area().Contains(local);
}

void UiMask::Describe(Fields<UiMask>& saved) {
    saved("showsGraphic", &UiMask::showsGraphic);
}

bool UiMask::AcceptsRay(Vec2 screenPoint) const {
    const UiGraphic* shape = Get<UiGraphic>();
    // Without a graphic every touch passes. The shape counts also when `showsGraphic` is off.
    return !shape || shape->IsHit(shape->Box().PixelToLocal(screenPoint));
}

}   // namespace rt
