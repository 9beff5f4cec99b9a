#pragma once

#include <optional>
#include <vector>

#include "runtime/ui/UiGraphic.h"

// What is drawn on a pitch of the career map. Shapes, not pictures: they are sharp at every size.

/// A way along a chain of Bézier curves: point, control, control, point, ...
class UI_Route : public rt::UiGraphic {
public:
    enum class Look { Plain, Brush, Dashes };
    UI_Route() { takesRays = false; }
    static void Describe(rt::Fields<UI_Route>& saved);

    void Draw(std::vector<rt::Vec2> chain, Look look, int segmentsPerCurve);
    const std::vector<rt::Vec2>& Way() const { return samples; }

protected:
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

private:
    void Build(float feather);

    float width = 14;
    std::vector<rt::Vec2> samples;
    Look look = Look::Plain;
    rt::UiMesh built;
    float builtFor = 0;   // pixels per unit
};

/// Mown bands and chalk lines. They lean like everything else.
class UI_PitchMarkings : public rt::UiGraphic {
public:
    UI_PitchMarkings() { takesRays = false; }
    static void Describe(rt::Fields<UI_PitchMarkings>& saved);

    std::optional<rt::Color> hardCourt;   // in the place of the grass
    rt::Color grassColor, bandColor;
    bool hasLines = true;

protected:
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

private:
    float band = 165;   // two of them fit a whole number of times into the height, so pitches join
    float circle = 300;
    rt::Vec2 penaltyBox{600, 350};
    float penaltyArc = 0;   // radius; 0: none
    float cornerArc = 0;
};

/// Lays the picture beside it on the ground, away from the sun.
class UI_LongShadow : public rt::Component, public rt::UiMeshEditor {
public:
    void EditMesh(rt::UiMesh& mesh, const rt::UiBox& box) override;
};
