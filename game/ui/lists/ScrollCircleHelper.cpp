#include "game/ui/lists/ScrollCircleHelper.h"

#include <utility>

#include <algorithm>
#include <cmath>

#include "runtime/core/Log.h"

ScrollCircleHelper::ScrollCircleHelper(rt::Object& scroll, rt::Object& itemTemplate, Factory factory)
    : scrollRect(scroll.Get<rt::ScrollView>()),
      content(rt::UiBox::Of(scroll.Child(0).Child(0))),
      item(itemTemplate),
      dataHandler(std::move(factory)),
      itemSize(rt::UiBox::Of(itemTemplate).Size()),
      viewPortSize(rt::UiBox::Of(scroll.Child(0)).Size()) {
    const rt::Ref<rt::GridLayout> grid = content->Get<rt::GridLayout>();
    grid->SetEnabled(false);
    ChooseMode();
    CountItems(*grid);
    scrollRect->movesUp = IsVertical();
    scrollRect->movesAcross = !IsVertical();
    scrollRect->Moved.Add(this, &ScrollCircleHelper::OnScrolled);
}

ScrollCircleHelper::~ScrollCircleHelper() {
    if (scrollRect) scrollRect->Moved.Remove(this, &ScrollCircleHelper::OnScrolled);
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
        if (content->AnchorMin() != stretch.min || content->AnchorMax() != stretch.max) continue;
        mode = stretch.mode;
        content->SetPivot(stretch.pivot);
        return;
    }
    rt::Log::Error("Cotent需要设置正确的Stretch");   // sic
}

void ScrollCircleHelper::CountItems(const rt::GridLayout& grid) {
    const auto [left, bottom, right, top] = grid.padding;
    cellSize = grid.cell;
    spacing = grid.spacing;
    const rt::Vec2 step = itemSize + spacing;
    const auto fitting = [](float room, float each) { return each > 0 ? std::max(0, int(room / each)) : 0; };
    firstPlace = {mode == ScrollMode::RightToLeft ? -right : left,
                  mode == ScrollMode::BottomToTop ? bottom : -top};
    if (IsVertical()) {
        singleOffest = {step.x, 0};
        groupOffset = {0, mode == ScrollMode::BottomToTop ? step.y : -step.y};
        paddingAlong = top + bottom;
        maxColumn = std::max(1, fitting(viewPortSize.x - left - right + spacing.x, step.x));
        maxRow = step.y > 0 ? fitting(viewPortSize.y, step.y) + 2 : 0;
    } else {
        singleOffest = {0, -step.y};
        groupOffset = {mode == ScrollMode::RightToLeft ? -step.x : step.x, 0};
        paddingAlong = left + right;
        maxColumn = step.x > 0 ? fitting(viewPortSize.x, step.x) + 8 : 0;
        maxRow = fitting(viewPortSize.y - top - bottom + spacing.y, step.y);
    }
    if (MaxNum() == 0) rt::Log::Error("行列可以包含的最大个数不能是0");
}

void ScrollCircleHelper::Start() {
    if (MaxNum() == 0) return;
    const int entries = static_cast<int>(dataSet.size());
    const auto groups = static_cast<float>((entries + GroupSize() - 1) / GroupSize());
    const float length = Along(itemSize) * groups + paddingAlong + Along(spacing) * (groups - 1);
    IsVertical() ? content->SetHeight(length) : content->SetWidth(length);

    isRoll = entries >= MaxNum();
    for (int entry = 0; entry < std::min(entries, MaxNum()); ++entry) {
        ItemBase& made = *pool.emplace_back(dataHandler());
        made.self = item->Copy(content->Owner());
        made.self->SetActive(true);
        rt::UiBox& box = rt::UiBox::Of(*made.self);
        box.SetAnchors(content->Pivot(), content->Pivot());
        box.SetPivot(content->Pivot());
        box.SetSizeDelta(cellSize);
        made.InitComponents();
        Assign(entry);
    }
}

void ScrollCircleHelper::Clear() {
    dataSet.clear();
    for (const auto& made : pool)
        if (made->self) made->self->DestroyNow();
    pool.clear();
    dataIdx = 0;
}

/// Puts its item where this entry belongs. Beyond the last entry the item waits unseen.
void ScrollCircleHelper::Assign(int entry) {
    ItemBase& shown = *pool[static_cast<size_t>(entry % MaxNum())];
    const bool exists = entry < static_cast<int>(dataSet.size());
    rt::UiBox::Of(*shown.self)
        .SetAnchoredPosition(firstPlace + groupOffset * static_cast<float>(entry / GroupSize()) +
                             singleOffest * static_cast<float>(entry % GroupSize()));
    shown.self->Place().SetLocalScale(exists ? rt::Vec3{1, 1, 1} : rt::Vec3{});
    if (exists) shown.UpdateView(dataSet[static_cast<size_t>(entry)]);
}

float ScrollCircleHelper::Passed() const {
    return Along(content->AnchoredPosition()) * (Along(groupOffset) > 0 ? -1 : 1);
}

bool ScrollCircleHelper::IsSeen(int entry) const {
    const float start =
        std::abs(Along(firstPlace)) + std::abs(Along(groupOffset)) * static_cast<float>(entry / GroupSize());
    const float middle = start + Along(itemSize) / 2 - Passed();
    return middle >= 0 && middle <= Along(content->ParentBox()->Size());   // what lies below it may go
}

void ScrollCircleHelper::OnScrolled(rt::Vec2) {
    if (!isRoll || pool.empty()) return;
    const float step = std::abs(Along(groupOffset)), lead = std::abs(Along(firstPlace));
    const float passed = Passed();
    if (passed < -1 || passed + Along(viewPortSize) > Along(content->Size()) + 1) return;   // pulled too far

    int head = dataIdx / GroupSize();
    const auto startOf = [&](int group) { return lead + step * static_cast<float>(group); };
    while (passed > startOf(head) + Along(itemSize)) ++head;
    while (head > 0 && passed < startOf(head) - Along(spacing)) --head;

    const int before = std::exchange(dataIdx, head * GroupSize());
    for (int entry = dataIdx; entry < dataIdx + MaxNum(); ++entry)
        if (entry < before || entry >= before + MaxNum()) Assign(entry);
    if (OnRefresh) OnRefresh(dataIdx, MaxNum());
}
