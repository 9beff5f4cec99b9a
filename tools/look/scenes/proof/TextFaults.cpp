#include "tools/look/scenes/proof/TextFaults.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "runtime/core/Text.h"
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

constexpr float hides = 0.6f;   // from this alpha on
constexpr float slack = 4;      // pixels of a screen that is at least 1080 wide: a serif may stand out

/// Of a label, in pixels: the ink, without the room that the font keeps around it.
struct Line {
    rt::Rect ink;
    std::vector<rt::Rect> letters;
};

using Corners = std::array<rt::Vec2, 4>;

/// The screen in the window's picture, as far as that goes on beside it.
rt::ScreenPlace WholePlace() {
    const float width = rt::Canvas::ScreenSize().x,
                beside = rt::Screen::ShowsWorld() ? rt::Screen::Current().Beside() : 0;
    return {1, beside, width, width + 2 * beside};
}

/// What a clip leaves or a sheet covers, in the screen's pixels: as it is painted, also beside the screen.
struct Shape {
    Corners corners;

    Shape(const rt::Object& object, rt::ScreenPlace place, bool endsThere) {
        const auto* graphic = object.Get<rt::UiGraphic>();
        const rt::Rect area = rt::UiBox::Of(object).Area();
        corners = graphic ? graphic->Outline()
                          : Corners{{{area.x, area.y},
                                     {area.Right(), area.y},
                                     {area.Right(), area.Top()},
                                     {area.x, area.Top()}}};
        for (rt::Vec2& corner : corners) {
            const rt::Vec3 pixel = rt::TransformPoint(object.Place().LocalToWorld(), {corner.x, corner.y, 0});
            corner = {pixel.x + place.left, pixel.y};
        }
        if (!endsThere) rt::CarryOn(corners, place, graphic);
        for (rt::Vec2& corner : corners) corner.x -= place.left;
    }
    /// All of that lies to one side of it: another page, which will be pushed here.
    bool Misses(const Shape& other) const {
        const auto [left, right] = std::ranges::minmax(corners, {}, &rt::Vec2::x);
        const auto [first, last] = std::ranges::minmax(other.corners, {}, &rt::Vec2::x);
        return last.x <= left.x + 1 || first.x >= right.x - 1;
    }
    bool Contains(rt::Vec2 pixel) const {
        int sides = 0;
        for (size_t at = 0; at < corners.size(); ++at) {
            const rt::Vec2 edge = corners[(at + 1) % 4] - corners[at], way = pixel - corners[at];
            sides += edge.x * way.y >= edge.y * way.x ? 1 : -1;
        }
        return std::abs(sides) == 4;
    }
};

/// One graphic as it is painted.
struct Mark {
    const rt::UiGraphic* graphic;
    const rt::UiText* text;    // none: it is no label
    std::vector<Shape> cuts;   // by clips above it
    bool scrolls;
    std::vector<Line> lines;
    std::optional<Shape> paper;   // a plate or a plain sheet: its outline is what one sees of it

    bool IsUncutAt(rt::Vec2 pixel) const {
        return std::ranges::all_of(cuts, [&](const Shape& cut) { return cut.Contains(pixel); });
    }
    bool IsPaperAt(rt::Vec2 pixel) const { return paper && paper->Contains(pixel) && IsUncutAt(pixel); }
};

bool IsPaper(const rt::UiGraphic& graphic) {
    const auto* plate = dynamic_cast<const rt::UiPlate*>(&graphic);
    const auto* image = dynamic_cast<const rt::UiImage*>(&graphic);
    return (plate && plate->line == 0) || (image && !image->Sprite());
}

Corners CornersOf(const rt::Rect& rect, float inset = 0) {
    const float left = rect.x + inset, right = rect.Right() - inset, low = rect.y + inset,
                high = rect.Top() - inset;
    return {{{left, low}, {left, high}, {right, high}, {right, low}}};
}

std::vector<Line> LinesOf(const rt::UiText& label) {
    const rt::TextLayout& layout = label.LaidOut();
    const rt::Rect area = label.Box().Area();
    const auto around = [&](std::span<const rt::Rect> parts, bool isOnLabel) {
        rt::Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const rt::Rect& part : parts)
            for (rt::Vec2 corner : CornersOf(part)) {
                if (isOnLabel) {
                    const rt::Vec3 pixel = rt::TransformPoint(label.Place().LocalToWorld(),
                                                              {area.x + corner.x, area.y + corner.y, 0});
                    corner = {pixel.x, pixel.y};
                }
                low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
                high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
            }
        return rt::Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    };
    std::vector<Line> found;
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

/// An accent may reach the line above, or a foot the one below.
bool Touch(const Line& one, const Line& other) {
    const auto areNear = [](const rt::Rect& a, const rt::Rect& b) {
        constexpr float gap = 1;
        return a.x < b.Right() + gap && b.x < a.Right() + gap && a.y < b.Top() + gap && b.y < a.Top() + gap;
    };
    return areNear(one.ink, other.ink) && std::ranges::any_of(one.letters, [&](const rt::Rect& letter) {
               return std::ranges::any_of(other.letters,
                                          [&](const rt::Rect& near) { return areNear(letter, near); });
           });
}

class Marks {
public:
    Marks() {
        for (const rt::Canvas* canvas : rt::Canvas::All())
            if (canvas->mode == rt::Canvas::Mode::Screen && canvas->Owner().IsActiveInScene())
                Collect(canvas->Owner(), 1, {}, false, canvas->beside == rt::Canvas::Beside::All);
    }

    std::vector<Mark> all;   // back to front

private:
    const rt::ScreenPlace place = WholePlace();

    /// `ends`: what is as wide as the screen ends where it does.
    void Collect(const rt::Object& object, float alpha, std::vector<Shape> cuts, bool scrolls, bool ends) {
        const auto* sides = object.Get<rt::WindowSides>();
        ends |= sides && sides->EndsInks();
        scrolls |= !cuts.empty() && object.ChildCount() > 0 && cuts.back().Misses(Shape(object, place, ends));
        if (const auto* group = object.Get<rt::UiGroup>(); group && group->IsEnabled())
            alpha = (group->ignoresGroupsAbove ? 1 : alpha) * group->alpha;
        for (rt::Component* component : object.Components()) {
            const auto* graphic = dynamic_cast<const rt::UiGraphic*>(component);
            if (!graphic || !graphic->IsEnabled() || graphic->Alpha() * alpha < hides) continue;
            const auto* text = dynamic_cast<const rt::UiText*>(graphic);
            all.push_back({graphic, text, cuts, scrolls, text ? LinesOf(*text) : std::vector<Line>(), {}});
            if (IsPaper(*graphic)) all.back().paper.emplace(object, place, ends);
        }
        scrolls |= object.Get<rt::ScrollView>() != nullptr;
        if (const auto* clip = object.Get<rt::UiClip>(); clip && clip->IsEnabled())
            cuts.emplace_back(object, place, ends);
        for (const rt::Object* child : object.Children()) {
            const auto* canvas = child->Get<rt::Canvas>();
            if (child->IsActive() && !(canvas && canvas->IsEnabled()))
                Collect(*child, alpha, cuts, scrolls, ends);
        }
    }
};

bool IsInWindow(rt::Vec2 pixel) {
    const rt::ScreenPlace place = WholePlace();
    return pixel.x >= -place.left && pixel.y >= 0 && pixel.x <= place.whole - place.left &&
           pixel.y <= rt::Canvas::ScreenSize().y;
}

/// In the way in which one would tell it.
std::string FaultOf(const std::vector<Mark>& marks, size_t place) {
    const Mark& mark = marks[place];
    const auto above = std::span(marks).subspan(place + 1);
    const auto isCovered = [](rt::Vec2 pixel, std::span<const Mark> covers) {
        return std::ranges::any_of(covers, [&](const Mark& cover) { return cover.IsPaperAt(pixel); });
    };
    const rt::TextStyle& style = mark.text->Style();
    for (const Line& line : mark.lines) {
        // What lies beside the window, outside its list or below another window is not there to be read.
        const rt::Vec2 middle = line.ink.Center();
        if (!IsInWindow(middle) || isCovered(middle, above)) continue;
        const Corners corners = CornersOf(line.ink, slack);
        const auto each = [&](const auto& holds) { return std::ranges::all_of(corners, holds); };
        if (!mark.IsUncutAt(middle)) {
            if (mark.scrolls) continue;
            return "is cut off";
        }
        if (mark.text->LaidOut().FontSize() < style.smallestSize - 0.5f)
            return rt::Format("is smaller than its least size, {0:F0} of {1:F0}",
                              mark.text->LaidOut().FontSize(), style.smallestSize);
        if (mark.scrolls) continue;
        if (!each(IsInWindow)) return "leaves the screen";
        if (!each([&](rt::Vec2 pixel) { return mark.IsUncutAt(pixel); })) return "is cut";
        for (const rt::Rect& letter : line.letters)
            if (std::ranges::any_of(CornersOf(letter, 1), [&](rt::Vec2 at) { return isCovered(at, above); }))
                return "is partly covered";
        for (size_t under = place; under-- > 0;) {
            const Mark& ground = marks[under];
            const bool isPattern = ground.cuts.size() > mark.cuts.size();   // a stripe of the lawn below it
            if (isPattern || !ground.IsPaperAt(middle)) continue;
            if (!each([&](rt::Vec2 pixel) { return ground.IsPaperAt(pixel); }))
                return "leaves its ground, " + ground.graphic->Owner().Name();
            break;
        }
    }
    for (size_t line = 1; line < mark.lines.size(); ++line)
        if (Touch(mark.lines[line - 1], mark.lines[line])) return "has lines that touch";
    for (size_t other = place + 1; other < marks.size(); ++other)
        for (const Line& line : mark.lines)
            for (const Line& upper : marks[other].lines) {
                if (!Touch(line, upper)) continue;
                const float left = std::max(line.ink.x, upper.ink.x),
                            right = std::min(line.ink.Right(), upper.ink.Right()),
                            low = std::max(line.ink.y, upper.ink.y),
                            high = std::min(line.ink.Top(), upper.ink.Top());
                const rt::Vec2 middle{(left + right) / 2, (low + high) / 2};
                if (mark.IsUncutAt(middle) && marks[other].IsUncutAt(middle) &&
                    !isCovered(middle, above.first(other - place - 1)) &&
                    !isCovered(middle, std::span(marks).subspan(other)))
                    return "touches '" + marks[other].text->Text() + "'";
            }
    return "";
}

}   // namespace

std::vector<std::string> TextFaults() {
    const std::vector<Mark> marks = Marks().all;
    std::vector<std::string> faults;
    for (size_t place = 0; place < marks.size(); ++place)
        if (const std::string fault = marks[place].lines.empty() ? "" : FaultOf(marks, place); !fault.empty())
            faults.push_back(rt::Format("{0}: '{1}' {2}", marks[place].graphic->Owner().Path(),
                                        marks[place].text->Text(), fault));
    return faults;
}
