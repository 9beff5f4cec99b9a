#pragma once

#include <any>
#include <functional>
#include <memory>
#include <vector>

#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/ScrollView.h"

/// One row or cell of a recycling list. Each screen derives its own.
class ItemBase {
public:
    virtual ~ItemBase() = default;
    virtual void InitComponents() = 0;                   // once: finds its labels below `self`
    virtual void UpdateView(const std::any& data) = 0;   // whenever it is given another entry

    rt::Ref<rt::Object> self;
};

/// Shows a long list with a few items: a row that leaves the window at one end comes back at the other.
///
/// The scroll object's first child is the window, and that one's first child the content with a
/// `GridLayout`. The edge that the content is stretched along is where the list begins. Its screen owns it:
/// make it, `Add` the entries, `Start`.
class ScrollCircleHelper {
public:
    enum class ScrollMode { TopToBottom, BottomToTop, LeftToRight, RightToLeft };
    using Factory = std::function<std::unique_ptr<ItemBase>()>;

    ScrollCircleHelper(rt::Object& scroll, rt::Object& itemTemplate, Factory factory);
    ~ScrollCircleHelper();
    ScrollCircleHelper(const ScrollCircleHelper&) = delete;
    ScrollCircleHelper& operator=(const ScrollCircleHelper&) = delete;

    void Add(std::any data) { dataSet.push_back(std::move(data)); }
    void Start();
    /// Forgets the entries and destroys the items.
    void Clear();
    const std::vector<std::any>& GetDataSet() const { return dataSet; }

    /// Whether at least half of that entry lies in the window.
    bool IsSeen(int entry) const;

    /// After each move of a list that recycles: the entry of the first item, and the number of items.
    std::function<void(int head, int items)> OnRefresh;

private:
    void ChooseMode();
    void CountItems(const rt::GridLayout& grid);
    void OnScrolled(rt::Vec2);
    void Assign(int entry);
    float Passed() const;   // of the content, before the window
    bool IsVertical() const { return mode == ScrollMode::TopToBottom || mode == ScrollMode::BottomToTop; }
    float Along(rt::Vec2 value) const { return IsVertical() ? value.y : value.x; }
    int GroupSize() const { return IsVertical() ? maxColumn : maxRow; }
    int MaxNum() const { return maxRow * maxColumn; }

    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::UiBox> content;
    rt::Ref<rt::Object> item;
    Factory dataHandler;
    std::vector<std::any> dataSet;
    std::vector<std::unique_ptr<ItemBase>> pool;   // entry n is always shown by item n % size

    ScrollMode mode = ScrollMode::TopToBottom;
    rt::Vec2 itemSize, cellSize, spacing, viewPortSize;
    rt::Vec2 firstPlace, singleOffest, groupOffset;   // sic; steps within a row, and from row to row
    float paddingAlong = 0;                           // both ends together
    int maxRow = 0, maxColumn = 0;
    int dataIdx = 0;   // entry of the first item in the window
    bool isRoll = true;
};
