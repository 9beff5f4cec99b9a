#pragma once

#include "runtime/ui/LayoutParts.h"

namespace rt {

/// Children side by side as long as they have room, then one line lower. They are as wide as they wish, and
/// share out what is left.
class WrapLayout : public LayoutGroup {
public:
    static void Describe(Fields<WrapLayout>& saved);

    Vec2 spacing;
    int most = 0;   // in a line; 0 = as many as fit
    bool isEven =
        true;   // all lines hold about as much and are full; else those of the last one are as wide as above
    float largest = 1;   // scale up to which the children grow while all of them fit into what holds the box

private:
    using Line = std::vector<UiBox*>;

    void Measure(int axis) override;
    void Arrange(int axis) override;
    std::vector<Line> LinesWithin(float room) const;
    std::vector<Line> Lines(float room) const;
    float WidthOf(const Line& line) const;
    float HeightOf(const std::vector<Line>& lines) const;
    float Room() const;
    void ChooseScale();
    void PutScaled(UiBox& item, int axis, float start, float size) const;

    float scale = 1;
};

}   // namespace rt
