#pragma once

#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/ui/UiBox.h"

namespace rt {

/// What something wants along one axis. Below 0 = no wish.
struct LayoutSize {
    float least = -1;
    float preferred = -1;
    float flexible = -1;   // share of the room that is left over
};

/// Implemented by components that know how large their object wants to be: labels, pictures, groups.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual LayoutSize PreferredSize(int axis) const = 0;   // 0 = width, 1 = height
    virtual int LayoutPriority() const { return 0; }        // the highest wish counts
};

/// Puts sizes into order. Runs once per frame for what has changed; forced where a size is read at once.
class Layout {
public:
    /// Something below or at this object wants another size.
    static void Changed(const Object& object);
    /// Now, for this rectangle and all below.
    static void RebuildNow(Object& object);
    /// Now, for everything that has changed.
    static void RebuildAll();

    /// Wish of a whole object: the highest priority of its sources for each value, never below 0.
    static LayoutSize WishOf(const Object& object, int axis);
};

/// Sets the places or sizes of boxes. Width first, then height: the height of a text depends on its width.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void Measure(int /*axis*/) {}
    virtual void Arrange(int axis) = 0;
    virtual bool RulesChildren() const { return true; }
};

/// Wishes that an object states by itself, before those of its pictures and labels.
class LayoutItem : public Component, public LayoutSource {
public:
    static void Describe(Fields<LayoutItem>& saved);

    Vec2 least{-1, -1};
    Vec2 preferred{-1, -1};
    Vec2 flexible{-1, -1};
    bool isIgnored = false;   // the group neither counts nor moves it

    LayoutSize PreferredSize(int axis) const override;
    int LayoutPriority() const override { return 1; }

private:
    void Enabled() override { Layout::Changed(Owner()); }
    void Disabled() override { Layout::Changed(Owner()); }
};

/// Common part of everything that lines up its active children.
class LayoutGroup : public Component, public LayoutSource, public LayoutController {
public:
    static void Describe(Fields<LayoutGroup>& saved);

    Rect padding;       // left, bottom, right, top
    Vec2 align{0, 1};   // where the children stand in spare room; 0, 1 = upper left

    LayoutSize PreferredSize(int axis) const override { return measured[axis]; }
    /// Everything as in a mirror: the first child stands at the right.
    void SetFromRight(bool value);

protected:
    std::vector<UiBox*> Items() const;
    float Padding(int axis) const { return axis ? padding.y + padding.height : padding.x + padding.width; }
    /// `start` counts from the left or from the top.
    void Put(UiBox& item, int axis, float start, float size) const;
    void Put(UiBox& item, int axis, float start) const;
    float StartOf(int axis, float needed) const;

    LayoutSize measured[2];

private:
    bool fromRight = false;

    void Enabled() override { Layout::Changed(Owner()); }
    void Disabled() override { Layout::Changed(Owner()); }
    void Resized() override { Layout::Changed(Owner()); }
};

/// Children side by side (row) or one below the other (column).
class LineLayout : public LayoutGroup {
public:
    static void Describe(Fields<LineLayout>& saved);

    float spacing = 0;
    bool setsWidth = false;   // else children keep their own
    bool setsHeight = false;
    bool expandsWidth = false;   // spare room is shared out
    bool expandsHeight = false;

protected:
    explicit LineLayout(int axis) : line(axis) {}

private:
    void Measure(int axis) override;
    void Arrange(int axis) override;
    void ArrangeLine(int axis);
    LayoutSize WishOf(const UiBox& item, int axis) const;

    int line;
};

class RowLayout : public LineLayout {
public:
    RowLayout() : LineLayout(0) {}
};

class ColumnLayout : public LineLayout {
public:
    ColumnLayout() : LineLayout(1) {}
};

/// Children in equal cells. Once switched off it leaves them where they are.
class GridLayout : public LayoutGroup {
public:
    static void Describe(Fields<GridLayout>& saved);

    Vec2 cell{100, 100};
    Vec2 spacing;
    int columns = 0;            // 0 = as many as fit
    int rows = 0;               // with columns 0: fixed number of rows, filled column by column
    bool fillsHeight = false;   // the lines share the box's height; `cell` tells only the width

private:
    void Measure(int axis) override;
    void Arrange(int axis) override;
    int ColumnsFor(int items) const;
    float HeightOfCell(int lines) const;
};

/// Makes a box as large as its own content wishes.
class FitContent : public Component, public LayoutController {
public:
    enum class Fit { Off, Least, Preferred };
    static void Describe(Fields<FitContent>& saved);

    Fit width = Fit::Off;
    Fit height = Fit::Off;

private:
    void Enabled() override { Layout::Changed(Owner()); }
    void Arrange(int axis) override;
    bool RulesChildren() const override { return false; }
};

/// Holds width / height.
class KeepAspect : public Component, public LayoutController {
public:
    enum class Mode { WidthRules, HeightRules, FitInParent, CoverParent };
    static void Describe(Fields<KeepAspect>& saved);

    float ratio = 1;
    Mode mode = Mode::WidthRules;

private:
    void Enabled() override { Layout::Changed(Owner()); }
    void Resized() override { Layout::Changed(Owner()); }
    void Arrange(int axis) override;
    bool RulesChildren() const override { return false; }
};

}   // namespace rt
