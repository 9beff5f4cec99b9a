#include <gtest/gtest.h>

#include "game/avatar/BodyModel.h"
#include "game/avatar/FigureLook.h"
#include "game/avatar/SheetLayout.h"

TEST(Bodies, AreClosedFormsWithinTheirBudget) {
    const size_t mostTriangles[BodyLevels] = {6500, 2600, 800};
    for (int level = 0; level < BodyLevels; ++level) {
        const rt::MeshData body = BuildBody(level);
        EXPECT_LT(body.indexes.size() / 3, mostTriangles[level]);
        rt::Bounds bounds;
        double sidesDiffer = 0;   // what the left has, the right has too
        for (size_t i = 0; i < body.positions.size(); ++i) {
            bounds.Add(body.positions[i]);
            sidesDiffer += body.positions[i].x;
            EXPECT_NEAR(rt::Length(body.normals[i]), 1, 0.01f);
            EXPECT_EQ(body.bones[i].weights[0] + body.bones[i].weights[1], 255);
            EXPECT_TRUE((rt::Rect{0, 0, 1, 1}.Contains(body.uv[i])));
        }
        EXPECT_NEAR(bounds.most.y, 1.77f, 0.03f);
        EXPECT_NEAR(bounds.least.y, 0, 0.01f);
        EXPECT_NEAR(sidesDiffer / static_cast<double>(body.positions.size()), 0, 0.002);
        size_t inwards = 0;   // only a few, where one part of the shirt lies inside another
        for (size_t i = 0; i < body.indexes.size(); i += 3) {
            const auto at = [&](size_t corner) { return body.positions[body.indexes[i + corner]]; };
            inwards += Dot(Cross(at(1) - at(0), at(2) - at(0)), body.normals[body.indexes[i]]) < -1e-5f;
        }
        EXPECT_LT(inwards, body.indexes.size() / 3 / 20);
    }
}

TEST(Bodies, SheetsCarryTheKit) {
    FigureLook look{.kit = {.pattern = KitPattern::Halves}, .number = 8};
    const rt::Image sheet = PaintSheet(look);
    const auto at = [&](rt::Vec3 p, bool isFront) {
        const rt::Vec2 uv = sheet::OnShirt(p, isFront);
        return *sheet.At(static_cast<int>(uv.x * sheet.width), static_cast<int>(uv.y * sheet.height));
    };
    EXPECT_EQ(at({-0.1f, 1.05f, 0}, true), sheet::Shirt);
    EXPECT_EQ(at({0.1f, 1.05f, 0}, true), sheet::Second);   // his own left
    EXPECT_EQ(at({0.1f, 1.05f, 0}, false), sheet::Second);
    EXPECT_EQ(at({0.37f, 1.44f, 0}, true), sheet::Trim);
    int letters = 0;
    for (float x = -0.12f; x < 0.12f; x += 0.01f) letters += at({x, 1.17f, 0}, false) == sheet::Number;
    EXPECT_GT(letters, 4);
}
