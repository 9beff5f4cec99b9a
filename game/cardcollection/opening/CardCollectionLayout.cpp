#include "game/cardcollection/opening/CardCollectionLayout.h"

#include <algorithm>

#include "runtime/scene/Object.h"

CardCollectionLayout::Result CardCollectionLayout::Compute(int count, const rt::Object* root,
                                                           float columnSpacing, float rowSpacing,
                                                           float globalScale) {
    if (count <= 0) return {{}, globalScale};
    int columns = count < 3 ? count : std::min(3, (count + 1) / 2);
    const auto rowsFor = [count](int across) { return (count + across - 1) / across; };
    const auto shrinkFor = [&](int across) {
        return std::min({1.f, 3 / float(across), RowsOfThree / float(rowsFor(across))});
    };
    while (shrinkFor(columns + 1) > shrinkFor(columns)) ++columns;
    const int rows = rowsFor(columns);
    Result layout{{}, globalScale * (columns < 3 ? ScaleTwoColumns : ScaleThreeColumns * shrinkFor(columns))};
    for (int card = 0; card < count; ++card) {
        const int row = card / columns, inRow = std::min(columns, count - row * columns);
        const rt::Vec3 local = rt::Vec3{columnSpacing * (card % columns + (1 - inRow) / 2.f),
                                        rowSpacing * ((rows - 1) / 2.f - row), 0} *
                               layout.Scale;
        layout.Positions.push_back(root ? root->Place().TransformPoint(local) : local);
    }
    return layout;
}
