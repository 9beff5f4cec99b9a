#pragma once

#include <any>
#include <cmath>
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
/// make it, `Add` the entries, `Start`. When window or grid get another shape it is laid out anew, and begins
/// with the same entry.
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

    /// 0 shows the first entry, 1 the last. A whole item stands at the window's top; in a list across, at its
    /// end.
    void ScrollTo(float share);
    /// In units a second; below 0: back to the first entry.
    float Speed() const;
    /// Whether at least half of that entry lies in the window.
    bool IsSeen(int entry) const;

    /// After each move of a list that recycles: the entry of the first item, and the number of items.
    std::function<void(int head, int items)> OnRefresh;

private:
    /// All that places and number of the items follow from.
    struct Shape {
        rt::Vec2 anchorMin, anchorMax;   // of the content
        rt::Vec2 viewPortSize, cellSize, spacing;
        rt::Rect padding;
        bool operator==(const Shape&) const = default;
    };
    Shape ShapeNow() const;
    void TakeShape();
    void ChooseMode();
    void CountItems();
    void FitLength();
    void MakeItems();
    void DropItems();
    void LayOutAnew();
    void OnScrolled(rt::Vec2);
    void Assign(int entry);
    int GroupAt(float passed, int from) const;
    float Step() const { return std::abs(Along(groupOffset)); }   // from group to group
    float Unseen() const;
    void MoveTo(float passed);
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
    Shape shape;
    rt::Vec2 firstPlace, singleOffest, groupOffset;   // sic; steps within a row, and from row to row
    float paddingAlong = 0;                           // both ends together
    int maxRow = 0, maxColumn = 0;
    int dataIdx = 0;           // entry of the first item in the window
    float entriesPassed = 0;   // before the window, with parts of one
    bool isRoll = true;
};
