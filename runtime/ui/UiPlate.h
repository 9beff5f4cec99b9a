#pragma once

#include <array>

#include "runtime/ui/UiGraphic.h"

namespace rt {

/// A flat piece of printed paper with slanted ends or edges, on a hard shadow: buttons, rows, slices, sheets.
/// Drawn as a shape, so it is sharp at every size and its slant never stretches.
class UiPlate : public UiGraphic {
public:
    static constexpr float Slope = 1 / 7.f;   // the one slope of every screen
    static void Describe(Fields<UiPlate>& saved);

    float lean = Slope;     // sides: across for each unit up
    float riseTop = 0;      // upper edge: up for each unit across
    float riseBottom = 0;   // lower edge
    float drop = 0;         // length of the shadow, right and down; 0 = a plate that cannot be pressed
    rt::Color shadow = Color::Hex(0x1B1A3A);
    float line = 0;        // above 0: only an outline of that width
    bool goesOn = false;   // part of a slice: beside the screen it has no end

    bool IsHit(Vec2 local) const override;
    std::array<Vec2, 4> Outline() const override;
    bool GoesOn() const override { return goesOn; }

protected:
    void FillMesh(UiMesh& mesh, float pixelsPerUnit) override;
};

}   // namespace rt
