/*
 * Computes sizes and places of boxes for a tree of objects. Layout::Changed climbs to the highest
 * object whose group is affected and queues it; RebuildAll empties that queue and rebuilds each
 * entry. A rebuild handles the width of the whole tree before its height, and for each axis
 * measures from the children up, then arranges from the parent down. Groups keep the result of
 * measuring in `measured` and arrange from it, so Arrange needs a Measure of the same axis before
 * it. While a rebuild runs, a shared depth counter silences the reports that its own resizing
 * causes.
 */
#include "runtime/ui/LayoutParts.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Statics.h"
#include "runtime/scene/Fields.h"

namespace rt {
namespace {

struct LayoutState {
    // Roots waiting for RebuildAll, each listed once.
    std::vector<Ref<Object>> changed;
    int depth = 0;
};
Static<LayoutState> layoutState;

// A disabled LayoutItem does not count, so its object is lined up like any other.
bool IsIgnored(const Object& object) {
    const LayoutItem* item = object.Get<LayoutItem>();
    return item && item->IsEnabled() && item->isIgnored;
}

template <class Visit>
void EachController(const Object& object, const Visit& visit) {
    for (Component* component : object.Components())
        if (auto* controller = dynamic_cast<LayoutController*>(component);
            controller && component->IsEnabled())
            visit(*controller);
}

// One enabled controller that rules the children is enough. FitContent and KeepAspect set only
// their own box and answer false.
bool RulesItsChildren(const Object& object) {
    bool rules = false;
    EachController(object, [&](LayoutController& controller) { rules |= controller.RulesChildren(); });
    return rules;
}

// Children come first, because a group adds up wishes that nested groups have only after their own
// Measure.
void Measure(Object& object, int axis) {
    for (Object* child : object.Children())
        if (child->IsActive()) Measure(*child, axis);
    EachController(object, [&](LayoutController& controller) { controller.Measure(axis); });
}

// The object comes before its children, because they divide the room it has just been given.
void Arrange(Object& object, int axis) {
    EachController(object, [&](LayoutController& controller) { controller.Arrange(axis); });
    for (Object* child : object.Children())
        if (child->IsActive()) Arrange(*child, axis);
}

/// The highest group whose sizes hang on this object.
Object& RootOf(Object& object) {
    Object* root = &object;
    // Stops below the first parent that does not line up its children. A label in a row in a
    // column on a plain panel leads to the column.
    for (Object* parent = object.Parent(); parent && RulesItsChildren(*parent); parent = parent->Parent())
        root = parent;
    return *root;
}

}   // namespace

void Layout::Changed(const Object& object) {
    if (layoutState->depth) return;   // its own work
    auto& changed = layoutState->changed;
    Object& root = RootOf(const_cast<Object&>(object));
    bool hasController = false;
    EachController(root, [&](LayoutController&) { hasController = true; });
    if (!hasController) return;   // nobody cares
    if (std::ranges::find(changed, &root, [](const Ref<Object>& entry) { return entry.Get(); }) ==
        changed.end())
        changed.push_back(&root);
}

// Widths are final throughout the tree before any height is measured, so texts and wrapping grids
// can derive their height from them. The depth is a count rather than a flag, so a rebuild within
// another does not end the silence early.
void Layout::RebuildNow(Object& object) {
    ++layoutState->depth;
    for (const int axis : {0, 1}) {
        Measure(object, axis);
        Arrange(object, axis);
    }
    --layoutState->depth;
}

void Layout::RebuildAll() {
    // The queue is emptied before the work starts, so the loop walks a list that nobody else
    // changes. Roots that are gone or inactive by now are dropped, not kept for later.
    const auto changed = std::exchange(layoutState->changed, {});
    for (const Ref<Object>& root : changed)
        if (root && root->IsActiveInScene()) RebuildNow(*root);
}

// The three values are settled independently, each with its own priority. Example: a LayoutItem
// (priority 1) states only preferred 200, a label (priority 0) has least 50 and preferred 120. The
// result is least 50 and preferred 200.
LayoutSize Layout::WishOf(const Object& object, int axis) {
    LayoutSize wish;
    int priorities[3] = {INT32_MIN, INT32_MIN, INT32_MIN};
    for (Component* component : object.Components()) {
        const auto* source = dynamic_cast<const LayoutSource*>(component);
        if (!source || !component->IsEnabled()) continue;
        const LayoutSize part = source->PreferredSize(axis);
        const int priority = source->LayoutPriority();
        const auto take = [&](float value, float& best, int& bestPriority) {
            // A negative value is no wish and must not displace one of lower priority. Between
            // equal priorities the larger value wins.
            if (value < 0 || priority < bestPriority) return;
            best = priority == bestPriority ? std::max(best, value) : value;
            bestPriority = priority;
        };
        take(part.least, wish.least, priorities[0]);
        take(part.preferred, wish.preferred, priorities[1]);
        take(part.flexible, wish.flexible, priorities[2]);
    }
    // From here on 0 <= least <= preferred holds, which the clamping and blending in LineLayout
    // need. Least 80 with preferred 50 gives 80 for both.
    wish.least = std::max(wish.least, 0.f);
    wish.preferred = std::max(wish.preferred, wish.least);
    wish.flexible = std::max(wish.flexible, 0.f);
    return wish;
}

void LayoutItem::Describe(Fields<LayoutItem>& saved) {
    saved("least", &LayoutItem::least);
    saved("preferred", &LayoutItem::preferred);
    saved("flexible", &LayoutItem::flexible);
    saved("isIgnored", &LayoutItem::isIgnored);
}

LayoutSize LayoutItem::PreferredSize(int axis) const {
    if (axis) return {least.y, preferred.y, flexible.y};
    return {least.x, preferred.x, flexible.x};
}

void LayoutGroup::Describe(Fields<LayoutGroup>& saved) {
    saved("padding", &LayoutGroup::padding);
    saved("align", &LayoutGroup::align);
    saved("fromRight", &LayoutGroup::fromRight);
}

// No size changes here, only places, so nothing else would ask for the rebuild.
void LayoutGroup::SetFromRight(bool value) {
    fromRight = value;
    Layout::Changed(Owner());
}

// Both Measure and Arrange of the groups start from this list, so they agree on which children
// count and in which order.
std::vector<UiBox*> LayoutGroup::Items() const {
    std::vector<UiBox*> items;
    for (Object* child : Owner().Children())
        if (UiBox* box = child->Get<UiBox>(); box && child->IsActive() && !IsIgnored(*child))
            items.push_back(box);
    return items;
}

// The size has to be set first, since the place computed from it depends on size and pivot.
void LayoutGroup::Put(UiBox& item, int axis, float start, float size) const {
    const Vec2 now = item.Size();
    item.SetSize(axis ? Vec2{now.x, size} : Vec2{size, now.y});
    Put(item, axis, start);
}

// Pins the item to one edge and turns `start` into a pivot position. Example: start 20, width 100,
// pivot 0.5 gives x = 70 from the left, or -70 from the right edge with fromRight. Vertically y
// points up from the top edge, so start 10 with height 40 gives -30.
void LayoutGroup::Put(UiBox& item, int axis, float start) const {
    const Vec2 size = item.Size();
    Vec2 min = item.AnchorMin(), max = item.AnchorMax(), at = item.AnchoredPosition();
    if (axis) {
        min.y = max.y = 1;
        at.y = -start - size.y * (1 - item.Pivot().y);
    } else {
        min.x = max.x = fromRight ? 1 : 0;
        at.x = fromRight ? -start - size.x * (1 - item.Pivot().x) : start + size.x * item.Pivot().x;
    }
    if (min != item.AnchorMin() || max != item.AnchorMax()) {
        item.SetAnchors(min, max);
        // The size of a box with stretched anchors hangs on its parent; writing back the size read
        // above keeps it through the change of anchors.
        item.SetSize(size);
    }
    item.SetAnchoredPosition(at);
}

/// Where the first child begins when all together need `needed`.
float LayoutGroup::StartOf(int axis, float needed) const {
    const Vec2 size = UiBox::Of(Owner()).Size();
    // Example: a box 500 wide with padding 10 on both sides and 300 needed has 180 spare; align.x
    // 0.5 starts at 100. Vertically the count runs from the top, hence 1 - align.y. If the
    // children need more than there is, spare is negative and they stick out according to the
    // alignment.
    const float spare = (axis ? size.y : size.x) - Padding(axis) - needed;
    return axis ? padding.height + spare * (1 - align.y) : padding.x + spare * align.x;
}

void LineLayout::Describe(Fields<LineLayout>& saved) {
    saved.Inherit<LayoutGroup>();
    saved("spacing", &LineLayout::spacing);
    saved("setsWidth", &LineLayout::setsWidth);
    saved("setsHeight", &LineLayout::setsHeight);
    saved("expandsWidth", &LineLayout::expandsWidth);
    saved("expandsHeight", &LineLayout::expandsHeight);
}

LayoutSize LineLayout::WishOf(const UiBox& item, int axis) const {
    LayoutSize wish;
    // A child whose size is not set here wishes exactly what it has, as least and preferred alike,
    // so blending between the two leaves it unchanged.
    if (axis ? setsHeight : setsWidth) {
        wish = Layout::WishOf(item.Owner(), axis);
    } else {
        const float own = axis ? item.Size().y : item.Size().x;
        wish = {own, own, 0};
    }
    if (axis ? expandsHeight : expandsWidth) wish.flexible = std::max(wish.flexible, 1.f);
    return wish;
}

// Along the line the wishes add up, across it the largest counts. Example: a row with children of
// 50 and 70, spacing 10 and padding 5 on both sides measures 140; the height is that of the
// tallest child plus padding.
void LineLayout::Measure(int axis) {
    LayoutSize all{0, 0, 0};
    const auto items = Items();
    for (const UiBox* item : items) {
        const LayoutSize wish = WishOf(*item, axis);
        const auto join = [&](float& sum, float part) {
            sum = axis == line ? sum + part : std::max(sum, part);
        };
        join(all.least, wish.least);
        join(all.preferred, wish.preferred);
        join(all.flexible, wish.flexible);
    }
    // The test for an empty list matters: size() - 1 is unsigned and would wrap to a huge number.
    const float gaps = axis == line && !items.empty() ? spacing * static_cast<float>(items.size() - 1) : 0;
    all.least += gaps + Padding(axis);
    all.preferred += gaps + Padding(axis);
    measured[axis] = all;
}

void LineLayout::Arrange(int axis) {
    if (axis == line) return ArrangeLine(axis);
    const Vec2 size = UiBox::Of(Owner()).Size();
    const float room = (axis ? size.y : size.x) - Padding(axis);
    for (UiBox* item : Items()) {
        const LayoutSize wish = WishOf(*item, axis);
        // Across the line each child is fitted alone. With room 200, least 50 and preferred 120 it
        // gets 120, or all 200 if it is flexible; with room 30 it gets 50 and sticks out.
        const float wanted =
            std::clamp(room, wish.least, wish.flexible > 0 ? std::max(room, wish.least) : wish.preferred);
        if (axis ? setsHeight : setsWidth)
            Put(*item, axis, StartOf(axis, wanted), wanted);
        else
            Put(*item, axis, StartOf(axis, wish.preferred));
    }
}

// Below the preferred total all children shrink by the same share towards their least; above it
// the spare room goes to the flexible ones. `room` is the full box, because `measured` already
// contains padding and gaps.
void LineLayout::ArrangeLine(int axis) {
    const auto items = Items();
    const LayoutSize& all = measured[axis];
    const Vec2 box = UiBox::Of(Owner()).Size();
    const float room = axis ? box.y : box.x;
    const float spare = std::max(0.f, room - all.preferred);
    // Example: least 100, preferred 200 and room 150 give 0.5, so a child with 40 and 80 gets 60.
    // With too little room even for the least, the share is 0 and the line overflows.
    const float share =
        all.preferred > all.least ? Clamp01((room - all.least) / (all.preferred - all.least)) : 1;
    const bool sets = axis ? setsHeight : setsWidth;

    // Flexible children use up the spare room, so the line begins right at the padding; otherwise
    // the whole block is aligned. StartOf takes off the padding itself, hence the subtraction
    // here.
    float at = spare > 0 && all.flexible > 0 ? (axis ? padding.height : padding.x)
                                             : StartOf(axis, std::min(room, all.preferred) - Padding(axis));
    for (UiBox* item : items) {
        const LayoutSize wish = WishOf(*item, axis);
        float size = Lerp(wish.least, wish.preferred, share);
        // With 90 spare, children of flexible 1 and 2 get 30 and 60 more.
        if (all.flexible > 0) size += spare * wish.flexible / all.flexible;
        if (sets)
            Put(*item, axis, at, size);
        else   // it keeps its size and stands in the room it was given
            Put(*item, axis, at + (size - wish.preferred) * (axis ? 1 - align.y : align.x));
        // Moves on by the room given, not by the child's own size, so that a child keeping its
        // size does not pull the next one closer.
        at += size + spacing;
    }
}

void GridLayout::Describe(Fields<GridLayout>& saved) {
    saved.Inherit<LayoutGroup>();
    saved("cell", &GridLayout::cell);
    saved("spacing", &GridLayout::spacing);
    saved("columns", &GridLayout::columns);
    saved("rows", &GridLayout::rows);
    saved("fillsHeight", &GridLayout::fillsHeight);
}

// Fixed columns go before fixed rows; 7 items in 3 rows need 3 columns. Otherwise n cells take n *
// cell + (n - 1) * spacing, so one spacing is added to the room before dividing: 320 with cells of
// 100 and spacing 10 gives 330 / 110 = 3. The small extra keeps rounding from losing a column that
// just fits.
int GridLayout::ColumnsFor(int items) const {
    if (columns > 0) return columns;
    if (rows > 0) return std::max(1, (items + rows - 1) / rows);
    const float room = UiBox::Of(Owner()).Size().x - Padding(0) + spacing.x + 0.001f;
    return std::max(1, static_cast<int>(std::floor(room / (cell.x + spacing.x))));
}

float GridLayout::HeightOfCell(int lines) const {
    if (!fillsHeight || lines == 0) return cell.y;
    // Example: 320 of height for 3 lines with spacing 10 gives 330 / 3 - 10 = 100 for each cell.
    return (UiBox::Of(Owner()).Size().y - Padding(1) + spacing.y) / static_cast<float>(lines) - spacing.y;
}

void GridLayout::Measure(int axis) {
    const int items = static_cast<int>(Items().size());
    const int across = ColumnsFor(items);
    // Fixed columns claim their full width even with fewer items; otherwise the width covers only
    // the columns that have items. The number of lines follows from ColumnsFor, which may read the
    // box's width, so that must be arranged before.
    const int count = axis ? (items + across - 1) / across : std::min(across, std::max(items, columns));
    const float step = axis ? cell.y + spacing.y : cell.x + spacing.x;
    const float size =
        Padding(axis) + (count ? static_cast<float>(count) * step - (axis ? spacing.y : spacing.x) : 0);
    const bool isFree = !axis && columns == 0 && rows == 0;   // wraps at any width
    // A freely wrapping grid can shrink to a single cell, so only that is its least width, while
    // it prefers the columns it has now.
    measured[axis] = {isFree ? Padding(0) + cell.x : size, size, 0};
}

void GridLayout::Arrange(int axis) {
    const auto items = Items();
    const int count = static_cast<int>(items.size());
    // No more columns than items, so that a short line is aligned by what it really holds. An
    // empty grid counts one column, which keeps the division below valid.
    const int across = std::min(ColumnsFor(count), std::max(1, count));
    const int down = (count + across - 1) / across;
    const float size = axis ? HeightOfCell(down) : cell.x, gap = axis ? spacing.y : spacing.x,
                step = size + gap;
    const float start = StartOf(axis, static_cast<float>(axis ? down : across) * step - gap);
    for (int i = 0; i < count; ++i) {
        const bool byColumn = columns == 0 && rows > 0;
        // Example for item 3: with 2 fixed rows it stands in column 1, row 1; filled line by line
        // with 3 columns it stands in column 0, row 1.
        const int column = byColumn ? i / rows : i % across;
        const int row = byColumn ? i % rows : i / across;
        Put(*items[static_cast<size_t>(i)], axis, start + static_cast<float>(axis ? row : column) * step,
            size);
    }
}

void FitContent::Describe(Fields<FitContent>& saved) {
    saved("width", &FitContent::width);
    saved("height", &FitContent::height);
}

// Reads the wishes of its own object, which are up to date because the whole tree has been
// measured for this axis before any Arrange.
void FitContent::Arrange(int axis) {
    const Fit fit = axis ? height : width;
    if (fit == Fit::Off) return;
    const LayoutSize wish = Layout::WishOf(Owner(), axis);
    const float size = fit == Fit::Least ? wish.least : wish.preferred;
    UiBox& box = UiBox::Of(Owner());
    axis ? box.SetHeight(size) : box.SetWidth(size);
}

void KeepAspect::Describe(Fields<KeepAspect>& saved) {
    saved("ratio", &KeepAspect::ratio);
    saved("mode", &KeepAspect::mode);
}

// A ratio of 0 or less leaves the box alone, which also rules out dividing by zero. WidthRules
// acts in the height pass, when the width is settled; the other modes act in the width pass.
void KeepAspect::Arrange(int axis) {
    if (ratio <= 0) return;
    UiBox& box = UiBox::Of(Owner());
    const Vec2 size = box.Size();
    if (mode == Mode::WidthRules) {
        if (axis) box.SetHeight(size.x / ratio);
        return;
    }
    if (mode == Mode::HeightRules) {
        if (!axis) box.SetWidth(size.y * ratio);
        return;
    }
    const UiBox* parent = box.ParentBox();
    if (axis || !parent) return;
    const Vec2 room = parent->Size();
    // Example: a parent of 400 x 200 and ratio 1. Taking the full width would need a height of
    // 400, which does not fit, so FitInParent goes by height and gives 200 x 200, while
    // CoverParent goes by width and gives 400 x 400.
    const bool byWidth = (room.x / ratio <= room.y) == (mode == Mode::FitInParent);
    box.SetAnchors({0, 0}, {1, 1});   // so that it hears when the parent gets another size
    box.SetAnchoredPosition({});
    box.SetSize(byWidth ? Vec2{room.x, room.x / ratio} : Vec2{room.y * ratio, room.y});
}

}   // namespace rt
