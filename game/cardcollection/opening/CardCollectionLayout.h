#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace rt {
class Object;
}

/// Where the cards of a pack come to lie: rows of up to three, each in the middle. Those of several packs lie
/// closer, or in a wide window in longer rows.
struct CardCollectionLayout {
    static constexpr float Largest = 1.76f, ScaleOfThree = 1.42f;    // in rows of two, and of three
    static constexpr float ColumnsOfThree = 3, RowsOfThree = 2.7f;   // for which the screen has room

    struct Result {
        std::vector<rt::Vec3> Positions;   // in the world
        float Scale = 1;
    };
    static Result Compute(int count, const rt::Object* root, float columnSpacing, float rowSpacing,
                          float globalScale, float columnsOfThree = ColumnsOfThree);
};
