/*
 * Goes through what is painted on the screen, lowest first, and tells at most one fault for each
 * mark that has lines of text. A mark's own lines are tried first, then its neighbouring lines
 * against each other, then its lines against those of marks above it; the first fault found ends
 * the search. Marks without text are not judged, but still serve as covers above a text and as the
 * ground below it.
 */
#include "tools/look/scenes/proof/TextFaults.h"

#include <algorithm>
#include <array>
#include <span>

#include "runtime/core/Text.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"
#include "tools/common/Painted.h"

namespace {

constexpr float hides = 0.6f;   // from this alpha on
constexpr float slack = 4;      // pixels of a screen that is at least 1080 wide: a serif may stand out

using Corners = std::array<rt::Vec2, 4>;
using Line = Painted::Line;

// The box is drawn in by `inset` on each side, which is the tolerance: with `slack`, ink may stand
// out four pixels before a corner is found outside.
Corners CornersOf(const rt::Rect& rect, float inset) {
    const float left = rect.x + inset, right = rect.Right() - inset, low = rect.y + inset,
                high = rect.Top() - inset;
    return {{{left, low}, {left, high}, {right, high}, {right, low}}};
}

/// An accent may reach the line above, or a foot the one below.
bool Touch(const Line& one, const Line& other) {
    // Less than one pixel apart is near, a full pixel is not. The boxes of whole lines are
    // compared first; only if these are near does it come to the letters, pair by pair.
    const auto areNear = [](const rt::Rect& a, const rt::Rect& b) {
        constexpr float gap = 1;
        return a.x < b.Right() + gap && b.x < a.Right() + gap && a.y < b.Top() + gap && b.y < a.Top() + gap;
    };
    return areNear(one.ink, other.ink) && std::ranges::any_of(one.letters, [&](const rt::Rect& letter) {
               return std::ranges::any_of(other.letters,
                                          [&](const rt::Rect& near) { return areNear(letter, near); });
           });
}

// The screen's own x starts at 0, but the window may reach further to both sides. With `left` 100
// and `whole` 1400, x may run from -100 to 1300.
bool IsInWindow(rt::Vec2 pixel) {
    const rt::ScreenPlace place = PaintedShape::OfScreen();
    return pixel.x >= -place.left && pixel.y >= 0 && pixel.x <= place.whole - place.left &&
           pixel.y <= rt::Canvas::ScreenSize().y;
}

/// In the way in which one would tell it.
std::string FaultOf(const std::vector<Painted>& marks, size_t place) {
    const Painted& mark = marks[place];
    // Later marks lie over earlier ones, so whatever follows `place` can cover it.
    const auto above = std::span(marks).subspan(place + 1);
    const auto isCovered = [](rt::Vec2 pixel, std::span<const Painted> covers) {
        return std::ranges::any_of(covers, [&](const Painted& cover) { return cover.IsPaperAt(pixel); });
    };
    const rt::TextStyle& style = mark.text->Style();
    for (const Line& line : mark.lines) {
        // What lies beside the window, outside its list or below another window is not there to be read.
        const rt::Vec2 middle = line.ink.Center();
        if (!IsInWindow(middle) || isCovered(middle, above)) continue;
        const Corners corners = CornersOf(line.ink, slack);
        const auto each = [&](const auto& holds) { return std::ranges::all_of(corners, holds); };
        // A line whose middle is cut away is out of sight. In a scrolled list that is normal;
        // elsewhere the text is lost.
        if (!mark.IsUncutAt(middle)) {
            if (mark.scrolls) continue;
            return "is cut off";
        }
        // Half a unit is left for rounding: with a least size of 20, 19.5 passes and 19.4 is told.
        // This stands before the next skip, so scrolled text is held to its least size too, though
        // not to the tests of edges and covers.
        if (mark.text->LaidOut().FontSize() < style.smallestSize - 0.5f)
            return rt::Format("is smaller than its least size, {0:F0} of {1:F0}",
                              mark.text->LaidOut().FontSize(), style.smallestSize);
        if (mark.scrolls) continue;
        if (!each(IsInWindow)) return "leaves the screen";
        if (!each([&](rt::Vec2 pixel) { return mark.IsUncutAt(pixel); })) return "is cut";
        // Asked letter by letter: a cover that lies in the space between two words hides nothing.
        for (const rt::Rect& letter : line.letters)
            if (std::ranges::any_of(CornersOf(letter, 1), [&](rt::Vec2 at) { return isCovered(at, above); }))
                return "is partly covered";
        // Goes down from the mark to the nearest paper under the line's middle, which is its
        // ground, and looks no further. The decrement sits in the condition because the index is
        // unsigned; for place 0 the body never runs.
        for (size_t under = place; under-- > 0;) {
            const Painted& ground = marks[under];
            const bool isPattern = ground.cuts.size() > mark.cuts.size();   // a stripe of the lawn below it
            if (isPattern || !ground.IsPaperAt(middle)) continue;
            if (!each([&](rt::Vec2 pixel) { return ground.IsPaperAt(pixel); }))
                return "leaves its ground, " + ground.graphic->Owner().Name();
            break;
        }
    }
    for (size_t line = 1; line < mark.lines.size(); ++line)
        if (Touch(mark.lines[line - 1], mark.lines[line])) return "has lines that touch";
    // Looks only upwards, so a pair of marks is compared once, from the lower one.
    for (size_t other = place + 1; other < marks.size(); ++other)
        for (const Line& line : mark.lines)
            for (const Line& upper : marks[other].lines) {
                if (!Touch(line, upper)) continue;
                const float left = std::max(line.ink.x, upper.ink.x),
                            right = std::min(line.ink.Right(), upper.ink.Right()),
                            low = std::max(line.ink.y, upper.ink.y),
                            high = std::min(line.ink.Top(), upper.ink.Top());
                // Also right when the boxes do not quite meet: `left` may then exceed `right` by
                // under a pixel, and the middle falls between them.
                const rt::Vec2 middle{(left + right) / 2, (low + high) / 2};
                // The spot must be visible in both texts. With `place` 2 and `other` 5, marks 3
                // and 4 are asked first, then 5 and those above it: a window with paper of its own
                // under its words hides the lower text.
                if (mark.IsUncutAt(middle) && marks[other].IsUncutAt(middle) &&
                    !isCovered(middle, above.first(other - place - 1)) &&
                    !isCovered(middle, std::span(marks).subspan(other)))
                    return "touches '" + marks[other].text->Text() + "'";
            }
    return "";
}

}   // namespace

std::vector<std::string> TextFaults() {
    const std::vector<Painted> marks = Painted::OnScreen(hides);
    std::vector<std::string> faults;
    for (size_t place = 0; place < marks.size(); ++place)
        if (const std::string fault = marks[place].lines.empty() ? "" : FaultOf(marks, place); !fault.empty())
            faults.push_back(rt::Format("{0}: '{1}' {2}", marks[place].graphic->Owner().Path(),
                                        marks[place].text->Text(), fault));
    return faults;
}
