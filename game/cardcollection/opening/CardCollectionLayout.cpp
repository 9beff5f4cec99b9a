/*
 * Works out rows, scale and positions for a number of cards: it picks the column count that allows
 * the largest scale, then centres each row and the block of rows around the root.
 */
#include "game/cardcollection/opening/CardCollectionLayout.h"

#include <algorithm>

#include "runtime/scene/Object.h"

CardCollectionLayout::Result CardCollectionLayout::Compute(int count, const rt::Object* root,
                                                           float columnSpacing, float rowSpacing,
                                                           float globalScale, float columnsOfThree) {
    if (count <= 0) return {{}, globalScale};
    int columns = count < 3 ? count : std::min(3, (count + 1) / 2);
    const auto rowsFor = [count](int across) { return (count + across - 1) / across; };
    const auto scaleFor = [&](int across) {
        const float room = std::min(columnsOfThree / float(across), RowsOfThree / float(rowsFor(across)));
        return std::min(Largest, ScaleOfThree * room);
    };
    // More columns win only if they are strictly larger. Twelve cards in 3 columns need 4 rows and
    // get 1.42 * 0.675; 4 columns need 3 rows and get 1.42 * 0.75, so 4 it is.
    for (int across = columns + 1; across <= count; ++across)
        if (scaleFor(across) > scaleFor(columns)) columns = across;
    const int rows = rowsFor(columns);
    Result layout{{}, globalScale * scaleFor(columns)};
    for (int card = 0; card < count; ++card) {
        // A short last row is centred by its own length: of 5 cards in 3 columns, the last two lie
        // at -0.5 and 0.5 spacings.
        const int row = card / columns, inRow = std::min(columns, count - row * columns);
        const rt::Vec3 local = rt::Vec3{columnSpacing * (card % columns + (1 - inRow) / 2.f),
                                        rowSpacing * ((rows - 1) / 2.f - row), 0} *
                               layout.Scale;
        layout.Positions.push_back(root ? root->Place().TransformPoint(local) : local);
    }
    return layout;
}
