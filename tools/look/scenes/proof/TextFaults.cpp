#include "tools/look/scenes/proof/TextFaults.h"

#include <algorithm>
#include <array>

#include "runtime/core/Text.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace {

constexpr float hides = 0.6f;   // from this alpha on
constexpr float slack = 4;      // pixels of a screen that is at least 1080 wide: a serif may stand out

/// One graphic as it is painted.
struct Mark {
    const rt::UiGraphic* graphic;
    const rt::UiText* text;                // none: it is no label
    std::vector<const rt::UiClip*> cuts;   // above it
    bool scrolls;
    std::vector<rt::Rect> lines;   // where its letters are, in pixels

    bool IsUncutAt(rt::Vec2 pixel) const {
        return std::ranges::all_of(cuts, [&](const rt::UiClip* cut) { return cut->AcceptsRay(pixel); });
    }
    /// A plate or a plain sheet: its outline is what one sees of it.
    bool IsPaperAt(rt::Vec2 pixel) const {
        const auto* plate = dynamic_cast<const rt::UiPlate*>(graphic);
        const auto* image = dynamic_cast<const rt::UiImage*>(graphic);
        return ((plate && plate->line == 0) || (image && !image->Sprite())) &&
               graphic->IsHit(graphic->Box().PixelToLocal(pixel)) && IsUncutAt(pixel);
    }
};

using Corners = std::array<rt::Vec2, 4>;

Corners CornersOf(const rt::Rect& rect, float inset = 0) {
    const float left = rect.x + inset, right = rect.Right() - inset, low = rect.y + inset,
                high = rect.Top() - inset;
    return {{{left, low}, {left, high}, {right, high}, {right, low}}};
}

/// The ink of each line, without the room that the font keeps around it.
std::vector<rt::Rect> LinesOf(const rt::UiText& label) {
    const rt::TextLayout& layout = label.LaidOut();
    const rt::Rect area = label.Box().Area();
    std::vector<rt::Rect> found;
    for (const rt::TextLine& line : layout.Lines()) {
        rt::Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const rt::TextCharacter& letter : layout.Characters().subspan(line.first, line.count)) {
            if (!letter.isVisible) continue;
            for (const rt::Vec2 corner : CornersOf(letter.quad)) {
                const rt::Vec3 pixel = rt::TransformPoint(label.Place().LocalToWorld(),
                                                          {area.x + corner.x, area.y + corner.y, 0});
                low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
                high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
            }
        }
        if (low.x < high.x) found.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
    }
    return found;
}

class Marks {
public:
    Marks() {
        for (const rt::Canvas* canvas : rt::Canvas::All())
            if (canvas->mode == rt::Canvas::Mode::Screen && canvas->Owner().IsActiveInScene())
                Collect(canvas->Owner(), 1, {}, false);
    }

    std::vector<Mark> all;   // back to front

private:
    void Collect(const rt::Object& object, float alpha, std::vector<const rt::UiClip*> cuts, bool scrolls) {
        if (const auto* group = object.Get<rt::UiGroup>(); group && group->IsEnabled())
            alpha = (group->ignoresGroupsAbove ? 1 : alpha) * group->alpha;
        for (rt::Component* component : object.Components()) {
            const auto* graphic = dynamic_cast<const rt::UiGraphic*>(component);
            if (!graphic || !graphic->IsEnabled() || graphic->Alpha() * alpha < hides) continue;
            const auto* text = dynamic_cast<const rt::UiText*>(graphic);
            all.push_back({graphic, text, cuts, scrolls, text ? LinesOf(*text) : std::vector<rt::Rect>()});
        }
        scrolls |= object.Get<rt::ScrollView>() != nullptr;
        if (const auto* clip = object.Get<rt::UiClip>(); clip && clip->IsEnabled()) cuts.push_back(clip);
        for (const rt::Object* child : object.Children()) {
            const auto* canvas = child->Get<rt::Canvas>();
            if (child->IsActive() && !(canvas && canvas->IsEnabled())) Collect(*child, alpha, cuts, scrolls);
        }
    }
};

bool IsOnScreen(rt::Vec2 pixel) {
    const rt::Vec2 size = rt::Canvas::ScreenSize();
    return pixel.x >= 0 && pixel.y >= 0 && pixel.x <= size.x && pixel.y <= size.y;
}

/// In the way in which one would tell it.
std::string FaultOf(const std::vector<Mark>& marks, size_t place) {
    const Mark& mark = marks[place];
    const auto above = std::span(marks).subspan(place + 1);
    const auto isCovered = [](rt::Vec2 pixel, std::span<const Mark> covers) {
        return std::ranges::any_of(covers, [&](const Mark& cover) { return cover.IsPaperAt(pixel); });
    };
    const rt::TextStyle& style = mark.text->Style();
    for (const rt::Rect& line : mark.lines) {
        // What lies beside the screen, outside its list or below another window is not there to be read.
        const rt::Vec2 middle = line.Center();
        if (!IsOnScreen(middle) || !mark.IsUncutAt(middle) || isCovered(middle, above)) continue;
        const Corners corners = CornersOf(line, slack);
        const auto each = [&](const auto& holds) { return std::ranges::all_of(corners, holds); };
        if (mark.text->LaidOut().FontSize() < style.smallestSize - 0.5f)
            return rt::Format("is smaller than its least size, {0:F0} of {1:F0}",
                              mark.text->LaidOut().FontSize(), style.smallestSize);
        if (mark.scrolls) continue;
        if (!each(IsOnScreen)) return "leaves the screen";
        if (!each([&](rt::Vec2 pixel) { return mark.IsUncutAt(pixel); })) return "is cut";
        if (!each([&](rt::Vec2 pixel) { return !isCovered(pixel, above); })) return "is partly covered";
        for (size_t under = place; under-- > 0;) {
            const Mark& ground = marks[under];
            const bool isPattern = ground.cuts.size() > mark.cuts.size();   // a stripe of the lawn below it
            if (isPattern || !ground.IsPaperAt(middle)) continue;
            if (!each([&](rt::Vec2 pixel) { return ground.IsPaperAt(pixel); }))
                return "leaves its ground, " + ground.graphic->Owner().Name();
            break;
        }
    }
    for (size_t other = place + 1; other < marks.size(); ++other)
        for (const rt::Rect& line : mark.lines)
            for (const rt::Rect& upper : marks[other].lines) {
                const float left = std::max(line.x, upper.x), right = std::min(line.Right(), upper.Right()),
                            low = std::max(line.y, upper.y), high = std::min(line.Top(), upper.Top());
                const float touch = 0.2f * std::min(line.height, upper.height);   // Arabic signs reach far
                if (right - left < slack || high - low < std::max(slack, touch)) continue;
                const rt::Vec2 middle{(left + right) / 2, (low + high) / 2};
                if (mark.IsUncutAt(middle) && marks[other].IsUncutAt(middle) &&
                    !isCovered(middle, above.first(other - place - 1)) &&
                    !isCovered(middle, std::span(marks).subspan(other)))
                    return "lies below '" + marks[other].text->Text() + "'";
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
