/*
 * Places a pool of items on a content box as long as the whole list and hands them other entries
 * as the list moves. The shape of window and grid gives the direction and the number of rows and
 * columns; `Start` then sets the content's length and makes the items. Moves of the scroll view
 * arrive in `OnScrolled`, which finds the first group in the window and reassigns the items that
 * fell out. Entries have to be added before `Start`, since length and pool follow from their
 * number.
 */
#include "game/ui/lists/ScrollCircleHelper.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Log.h"

ScrollCircleHelper::ScrollCircleHelper(rt::Object& scroll, rt::Object& itemTemplate, Factory factory)
    : scrollRect(scroll.Get<rt::ScrollView>()),
      content(rt::UiBox::Of(scroll.Child(0).Child(0))),
      item(itemTemplate),
      dataHandler(std::move(factory)) {
    // The grid just supplies cell, spacing and padding; left enabled, it would place the children
    // itself.
    content->Get<rt::GridLayout>()->SetEnabled(false);
    TakeShape();
    scrollRect->Moved.Add(this, &ScrollCircleHelper::OnScrolled);
}

ScrollCircleHelper::~ScrollCircleHelper() {
    // The scroll view may go first. If it outlives this object, its callback must not point here
    // any more.
    if (scrollRect) scrollRect->Moved.Remove(this, &ScrollCircleHelper::OnScrolled);
}

ScrollCircleHelper::Shape ScrollCircleHelper::ShapeNow() const {
    const auto& grid = *content->Get<rt::GridLayout>();
    return {content->AnchorMin(), content->AnchorMax(), content->ParentBox()->Size(), grid.cell,
            grid.spacing,         grid.padding};
}

void ScrollCircleHelper::TakeShape() {
    shape = ShapeNow();
    // The mode comes first: `CountItems` and `IsVertical` read it.
    ChooseMode();
    CountItems();
    scrollRect->movesUp = IsVertical();
    scrollRect->movesAcross = !IsVertical();
}

void ScrollCircleHelper::ChooseMode() {
    struct Stretch {
        rt::Vec2 min, max, pivot;
        ScrollMode mode;
    };
    constexpr Stretch stretches[] = {{{0, 1}, {1, 1}, {0, 1}, ScrollMode::TopToBottom},
                                     {{0, 0}, {1, 0}, {0, 0}, ScrollMode::BottomToTop},
                                     {{0, 0}, {0, 1}, {0, 1}, ScrollMode::LeftToRight},
                                     {{1, 0}, {1, 1}, {1, 1}, ScrollMode::RightToLeft}};
    for (const Stretch& stretch : stretches) {
        if (shape.anchorMin != stretch.min || shape.anchorMax != stretch.max) continue;
        mode = stretch.mode;
        content->SetPivot(stretch.pivot);
        return;
    }
    rt::Log::Error("Cotent需要设置正确的Stretch");   // sic
}

void ScrollCircleHelper::CountItems() {
    const auto [left, bottom, right, top] = shape.padding;
    const auto [width, height] = shape.viewPortSize;
    const rt::Vec2 spacing = shape.spacing, step = shape.cellSize + spacing;
    const auto fitting = [](float room, float each) { return each > 0 ? std::max(0, int(room / each)) : 0; };
    firstPlace = {mode == ScrollMode::RightToLeft ? -right : left,
                  mode == ScrollMode::BottomToTop ? bottom : -top};
    if (IsVertical()) {
        singleOffest = {step.x, 0};
        groupOffset = {0, mode == ScrollMode::BottomToTop ? step.y : -step.y};
        paddingAlong = top + bottom;
        // The last cell needs no spacing after it, so one spacing is added to the room: 320 wide
        // without padding, with cells of 100 and spacing 10, gives (320 + 10) / 110 = 3 columns.
        maxColumn = std::max(1, fitting(width - left - right + spacing.x, step.x));
        // Two spare rows cover those cut off at the edges: 500 / 110 gives 4, so there are 6.
        maxRow = step.y > 0 ? fitting(height, step.y) + 2 : 0;
    } else {
        singleOffest = {0, -step.y};
        groupOffset = {mode == ScrollMode::RightToLeft ? -step.x : step.x, 0};
        paddingAlong = left + right;
        maxColumn = step.x > 0 ? fitting(width, step.x) + 8 : 0;
        maxRow = fitting(height - top - bottom + spacing.y, step.y);
    }
    if (MaxNum() == 0) rt::Log::Error("行列可以包含的最大个数不能是0");
}

void ScrollCircleHelper::Start() {
    if (MaxNum() == 0) return;
    FitLength();
    MakeItems();
}

void ScrollCircleHelper::FitLength() {
    const int entries = static_cast<int>(dataSet.size());
    // Rounds up: 10 entries in rows of 3 give (10 + 2) / 3 = 4 groups, with 3 spacings between
    // them.
    const auto groups = static_cast<float>((entries + GroupSize() - 1) / GroupSize());
    const float length = Along(shape.cellSize) * groups + paddingAlong + Along(shape.spacing) * (groups - 1);
    IsVertical() ? content->SetHeight(length) : content->SetWidth(length);
    // With fewer entries than places, each entry has an item of its own and none needs to move
    // round.
    isRoll = entries >= MaxNum();
}

void ScrollCircleHelper::MakeItems() {
    const int entries = static_cast<int>(dataSet.size());
    for (int place = 0; place < std::min(entries, MaxNum()); ++place) {
        ItemBase& made = *pool.emplace_back(dataHandler());
        made.self = item->Copy(content->Owner());
        made.self->SetActive(true);
        rt::UiBox& box = rt::UiBox::Of(*made.self);
        box.SetAnchors(content->Pivot(), content->Pivot());
        box.SetPivot(content->Pivot());
        box.SetSizeDelta(shape.cellSize);
        made.InitComponents();
    }
    for (int entry = dataIdx; entry < dataIdx + std::ssize(pool); ++entry) Assign(entry);
}

void ScrollCircleHelper::Clear() {
    dataSet.clear();
    DropItems();
    dataIdx = 0;
}

void ScrollCircleHelper::DropItems() {
    for (const auto& made : pool)
        if (made->self) made->self->DestroyNow();
    pool.clear();
}

void ScrollCircleHelper::LayOutAnew() {
    Shape resized = shape;
    const std::pair items(maxRow, maxColumn);
    TakeShape();
    // The old shape with the new window size: if that equals the new shape and the counts are the
    // same, the items still fit. A window growing from 500 to 520 with a step of 110 keeps its 6
    // rows.
    resized.viewPortSize = shape.viewPortSize;
    const bool isFilled = resized == shape && std::pair(maxRow, maxColumn) == items;
    if (isFilled || MaxNum() == 0) return;

    DropItems();
    FitLength();
    // The order matters: `MoveTo` clamps by the new length, `GroupAt` needs the new place, and
    // `MakeItems` starts from `dataIdx`. With 12 entries passed and now 4 in a row, the content
    // goes to 3 steps from its beginning.
    MoveTo(entriesPassed / static_cast<float>(GroupSize()) * Step());
    dataIdx = isRoll ? GroupAt(Passed(), 0) * GroupSize() : 0;
    MakeItems();
}

float ScrollCircleHelper::Unseen() const {
    return std::max(Along(content->Size()) - Along(shape.viewPortSize), 0.f);
}

void ScrollCircleHelper::MoveTo(float passed) {
    const float place = std::clamp(passed, 0.f, Unseen()) * (Along(groupOffset) > 0 ? -1.f : 1.f);
    content->SetAnchoredPosition(IsVertical() ? rt::Vec2{0, place} : rt::Vec2{place, 0});
}

void ScrollCircleHelper::ScrollTo(float share) {
    const auto whole = [this](float way) { return std::round(way / Step()) * Step(); };
    // Upright it counts whole steps from the beginning, across from the end: with 435 unseen, a
    // step of 100 and a share of 0.5, that is 200 or 435 - 200 = 235.
    MoveTo(IsVertical() ? whole(share * Unseen()) : Unseen() - whole((1 - share) * Unseen()));
    // Calls the listeners, so that `OnScrolled` refills the items for the new place.
    scrollRect->Moved(scrollRect->Position());
}

float ScrollCircleHelper::Speed() const {
    return Along(scrollRect->Velocity()) * (Along(groupOffset) > 0 ? -1.f : 1.f);
}

/// Puts its item where this entry belongs. Beyond the last entry the item waits unseen.
void ScrollCircleHelper::Assign(int entry) {
    // With 12 items in rows of 3, entry 25 goes to item 1, at row 8 and column 1, counted from 0.
    ItemBase& shown = *pool[static_cast<size_t>(entry % MaxNum())];
    const bool exists = entry < static_cast<int>(dataSet.size());
    rt::UiBox::Of(*shown.self)
        .SetAnchoredPosition(firstPlace + groupOffset * static_cast<float>(entry / GroupSize()) +
                             singleOffest * static_cast<float>(entry % GroupSize()));
    shown.self->Place().SetLocalScale(exists ? rt::Vec3{1, 1, 1} : rt::Vec3{});
    if (exists) shown.UpdateView(dataSet[static_cast<size_t>(entry)]);
}

float ScrollCircleHelper::Passed() const {
    return Along(content->AnchoredPosition()) * (Along(groupOffset) > 0 ? -1.f : 1.f);
}

bool ScrollCircleHelper::IsSeen(int entry) const {
    const float start =
        std::abs(Along(firstPlace)) + std::abs(Along(groupOffset)) * static_cast<float>(entry / GroupSize());
    const float middle = start + Along(shape.cellSize) / 2 - Passed();
    return middle >= 0 && middle <= Along(content->ParentBox()->Size());   // what lies below it may go
}

/// Of the first group that the window shows. `from`: where it was before.
int ScrollCircleHelper::GroupAt(float passed, int from) const {
    const float lead = std::abs(Along(firstPlace));
    const auto startOf = [&](int group) { return lead + Step() * static_cast<float>(group); };
    // Starting at the old head, a small move takes few steps. Both loops turn at the same place:
    // with cells of 100, spacing 10 and no padding, group 1 is the head above 100 and group 0
    // below it.
    int head = from;
    while (passed > startOf(head) + Along(shape.cellSize)) ++head;
    while (head > 0 && passed < startOf(head) - Along(shape.spacing)) --head;
    return head;
}

void ScrollCircleHelper::OnScrolled(rt::Vec2) {
    if (pool.empty()) return;
    if (ShapeNow() != shape) LayOutAnew();
    if (MaxNum() == 0) return;
    const float passed = Passed();
    // Noted before the check for recycling, as `LayOutAnew` needs it for short lists too.
    entriesPassed = passed / Step() * static_cast<float>(GroupSize());
    if (!isRoll) return;
    const float after = Along(content->Size()) - Along(shape.viewPortSize) - passed;
    if (std::min(passed, after) < -1) return;   // pulled too far

    const int before = std::exchange(dataIdx, GroupAt(passed, dataIdx / GroupSize()) * GroupSize());
    // Entries in both the old and the new range keep their items. With 12 items in rows of 3,
    // going from entry 0 to 3 assigns entries 12 to 14 to the items that showed 0 to 2.
    for (int entry = dataIdx; entry < dataIdx + MaxNum(); ++entry)
        if (entry < before || entry >= before + MaxNum()) Assign(entry);
    if (OnRefresh) OnRefresh(dataIdx, MaxNum());
}
