/*
 * Walks the object trees of the active screen canvases and lists the graphics that are opaque
 * enough, each with the clips above it, its letters or its paper outline. Collector carries alpha,
 * clips and scroll state down the tree by value, so that siblings do not affect each other.
 * PaintedShape turns an object's outline into pixels, and the queries of Painted then test single
 * pixels against these stored shapes. The entries point to live graphics, so they must not outlive
 * the scene's objects.
 */
#include "tools/common/Painted.h"

#include <algorithm>
#include <cmath>

#include "runtime/device/Screen.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/CarryOn.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WindowSides.h"

namespace {

using Corners = std::array<rt::Vec2, 4>;

// The corners go round the shape in order, as Contains needs them to.
Corners CornersOf(const rt::Rect& area) {
    return {{{area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Top()}, {area.x, area.Top()}}};
}

// A plate without a line, or an image without a sprite.
bool IsPaper(const rt::UiGraphic& graphic) {
    const auto* plate = dynamic_cast<const rt::UiPlate*>(&graphic);
    const auto* image = dynamic_cast<const rt::UiImage*>(&graphic);
    return (plate && plate->line == 0) || (image && !image->Sprite());
}

bool IsPicture(const rt::UiGraphic& graphic) {
    return dynamic_cast<const rt::UiImage*>(&graphic) || dynamic_cast<const rt::UiRawImage*>(&graphic);
}

std::vector<Painted::Line> LinesOf(const rt::UiText& label) {
    const rt::TextLayout& layout = label.LaidOut();
    const rt::Rect area = label.Box().Area();
    const auto around = [&](std::span<const rt::Rect> parts, bool isOnLabel) {
        // The reversed extremes let the first corner set both. Without parts the size would come
        // out negative, which is why lines without visible letters are skipped below.
        rt::Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const rt::Rect& part : parts)
            for (rt::Vec2 corner : CornersOf(part)) {
                if (isOnLabel) {
                    // A letter's quad is relative to the label's area. On a turned label the
                    // result is the upright box around the turned letter.
                    const rt::Vec3 pixel = rt::TransformPoint(label.Place().LocalToWorld(),
                                                              {area.x + corner.x, area.y + corner.y, 0});
                    corner = {pixel.x, pixel.y};
                }
                low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
                high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
            }
        return rt::Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    };
    std::vector<Painted::Line> found;
    for (const rt::TextLine& line : layout.Lines()) {
        std::vector<rt::Rect> letters;
        for (const rt::TextCharacter& letter : layout.Characters().subspan(line.first, line.count))
            if (letter.isVisible) letters.push_back(around({&letter.quad, 1}, true));
        if (letters.empty()) continue;
        const rt::Rect ink = around(letters, false);
        found.push_back({ink, std::move(letters)});
    }
    return found;
}

/// All of `other` lies to one side of the clip: another page, which will be pushed here.
bool Misses(const PaintedShape& clip, const PaintedShape& other) {
    // Only x counts, with a pixel of tolerance: for a clip from 0 to 1080, a page that starts at
    // 1079 already misses it.
    const auto [left, right] = std::ranges::minmax(clip.corners, {}, &rt::Vec2::x);
    const auto [first, last] = std::ranges::minmax(other.corners, {}, &rt::Vec2::x);
    return last.x <= left.x + 1 || first.x >= right.x - 1;
}

class Collector {
public:
    explicit Collector(float leastAlpha) : leastAlpha(leastAlpha) {
        for (const rt::Canvas* canvas : rt::Canvas::All())
            if (canvas->mode == rt::Canvas::Mode::Screen && canvas->Owner().IsActiveInScene())
                Collect(canvas->Owner(), 1, {}, false, canvas->beside == rt::Canvas::Beside::All);
    }

    std::vector<Painted> all;

private:
    /// `ends`: what is as wide as the screen ends where it does.
    void Collect(const rt::Object& object, float alpha, std::vector<PaintedShape> cuts, bool scrolls,
                 bool ends) {
        const auto* sides = object.Get<rt::WindowSides>();
        ends |= sides && sides->EndsInks();
        scrolls |= !cuts.empty() && object.ChildCount() > 0 &&
                   Misses(cuts.back(), PaintedShape(object, place, ends));
        // A group at 0.5 below another at 0.5 gives 0.25, or 0.5 if it ignores the groups above.
        if (const auto* group = object.Get<rt::UiGroup>(); group && group->IsEnabled())
            alpha = (group->ignoresGroupsAbove ? 1 : alpha) * group->alpha;
        for (rt::Component* component : object.Components()) {
            const auto* graphic = dynamic_cast<const rt::UiGraphic*>(component);
            // Too faint a graphic is left out, but the object's children are still visited.
            if (!graphic || !graphic->IsEnabled() || graphic->Alpha() * alpha < leastAlpha) continue;
            const auto* text = dynamic_cast<const rt::UiText*>(graphic);
            all.push_back(
                {graphic, text, cuts, scrolls, text ? LinesOf(*text) : std::vector<Painted::Line>(), {}});
            if (IsPaper(*graphic)) all.back().paper.emplace(object, place, ends);
        }
        // From here on, the scroll view and the clip count for the children only; this object's
        // own graphics are already listed.
        scrolls |= object.Get<rt::ScrollView>() != nullptr;
        if (const auto* clip = object.Get<rt::UiClip>(); clip && clip->IsEnabled())
            cuts.emplace_back(object, place, ends);
        for (const rt::Object* child : object.Children()) {
            // A child with an enabled canvas of its own is left to the constructor's loop, which
            // starts afresh with alpha 1 and no cuts.
            const auto* canvas = child->Get<rt::Canvas>();
            if (child->IsActive() && !(canvas && canvas->IsEnabled()))
                Collect(*child, alpha, cuts, scrolls, ends);
        }
    }

    // Members are set before the constructor's body runs, so Collect can rely on this.
    const rt::ScreenPlace place = PaintedShape::OfScreen();
    const float leastAlpha;
};

}   // namespace

rt::ScreenPlace PaintedShape::OfScreen() {
    const float width = rt::Canvas::ScreenSize().x,
                beside = rt::Screen::ShowsWorld() ? rt::Screen::Current().Beside() : 0;
    // With a width of 1080 and 100 beside it, the screen starts at 100 in a picture 1280 wide.
    return {1, beside, width, width + 2 * beside};
}

PaintedShape::PaintedShape(const rt::Object& object, rt::ScreenPlace place, bool endsThere) {
    const auto* graphic = object.Get<rt::UiGraphic>();
    corners = graphic ? graphic->Outline() : CornersOf(rt::UiBox::Of(object).Area());
    for (rt::Vec2& corner : corners) {
        const rt::Vec3 pixel = rt::TransformPoint(object.Place().LocalToWorld(), {corner.x, corner.y, 0});
        // CarryOn gets the corners in the window's picture, which starts left of the screen.
        // Afterwards they are shifted back, so x is 0 at the screen's left edge and negative
        // beside it.
        corner = {pixel.x + place.left, pixel.y};
    }
    if (!endsThere) rt::CarryOn(corners, place, graphic);
    for (rt::Vec2& corner : corners) corner.x -= place.left;
}

bool PaintedShape::Contains(rt::Vec2 pixel) const {
    int sides = 0;
    for (size_t at = 0; at < corners.size(); ++at) {
        const rt::Vec2 edge = corners[(at + 1) % 4] - corners[at], way = pixel - corners[at];
        // Each edge votes for the side on which the pixel lies. Inside, all four agree, whichever
        // way round the corners go; a pixel just right of an upright square gets three votes
        // against one, a sum of 2.
        sides += edge.x * way.y >= edge.y * way.x ? 1 : -1;
    }
    return std::abs(sides) == 4;
}

bool Painted::IsUncutAt(rt::Vec2 pixel) const {
    return std::ranges::all_of(cuts, [&](const PaintedShape& cut) { return cut.Contains(pixel); });
}

bool Painted::Hides(rt::Vec2 pixel) const {
    if (paper) return IsPaperAt(pixel);
    if (!IsUncutAt(pixel)) return false;
    if (!text) return IsPicture(*graphic) && graphic->IsHit(graphic->Box().PixelToLocal(pixel));
    // Tests the letters and not the line's ink, so the gaps between letters hide nothing.
    return std::ranges::any_of(lines, [&](const Line& line) {
        return std::ranges::any_of(line.letters,
                                   [&](const rt::Rect& letter) { return letter.Contains(pixel); });
    });
}

std::vector<Painted> Painted::OnScreen(float leastAlpha) {
    return std::move(Collector(leastAlpha).all);
}
